#include "platform/system/Url.h"

#include <algorithm>
#include <charconv>

#include "platform/core/ParseNumber.h"
#include "platform/core/Words.h"

namespace Platform {

namespace {

bool IsLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
bool IsDigit(char c) { return c >= '0' && c <= '9'; }
bool IsUnreserved(char c) {
    return IsLetter(c) || IsDigit(c) || std::string_view("-._~").find(c) != std::string_view::npos;
}
bool IsSchemeChar(char c) { return IsLetter(c) || IsDigit(c) || c == '+' || c == '-' || c == '.'; }

int UsualPort(std::string_view scheme) { return scheme == "http" ? 80 : scheme == "https" ? 443 : 0; }

// Cuts off and gives what stands before the first of the marks.
std::string_view TakeUntil(std::string_view& rest, std::string_view marks) {
    const std::string_view taken = rest.substr(0, rest.find_first_of(marks));
    rest.remove_prefix(taken.size());
    return taken;
}

bool ReadAuthority(std::string_view authority, Url& url) {
    if (authority.find('@') != authority.npos) return false;
    const size_t hostEnd = authority.starts_with('[') ? authority.find(']') + 1 : authority.find(':');
    if (authority.starts_with('[') && hostEnd == 0) return false;
    url.Host = LowerAscii(authority.substr(0, hostEnd));
    if (hostEnd >= authority.size()) return true;
    const std::string_view port = authority.substr(hostEnd);
    if (port[0] != ':') return false;
    if (port.size() == 1) return true;
    url.Port = ParseNumber<int>(port.substr(1)).value_or(0);
    return url.Port > 0 && url.Port <= 65535;
}

}

std::string PercentEncode(std::string_view text) {
    static constexpr char digits[] = "0123456789ABCDEF";
    std::string encoded;
    encoded.reserve(text.size());
    for (const char c : text) {
        if (IsUnreserved(c)) {
            encoded += c;
        } else {
            encoded += {'%', digits[uint8_t(c) >> 4], digits[uint8_t(c) & 15]};
        }
    }
    return encoded;
}

std::string PercentDecode(std::string_view text) {
    std::string decoded;
    decoded.reserve(text.size());
    for (size_t i = 0; i < text.size(); ++i) {
        uint8_t byte = 0;
        const char* const digits = text.data() + i + 1;
        if (text[i] == '%' && i + 2 < text.size() &&
            std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2) {
            decoded += char(byte);
            i += 2;
        } else {
            decoded += text[i];
        }
    }
    return decoded;
}

UrlQuery::UrlQuery(std::string_view text) {
    while (!text.empty()) {
        std::string_view element = TakeUntil(text, "&");
        text.remove_prefix(text.empty() ? 0 : 1);
        if (element.empty()) continue;
        const std::string_view key = TakeUntil(element, "=");
        std::string value(element.substr(element.empty() ? 0 : 1));
        std::replace(value.begin(), value.end(), '+', ' ');
        _elements.emplace_back(PercentDecode(key), PercentDecode(value));
    }
}

void UrlQuery::Set(std::string_view key, std::string value) {
    for (auto& [name, held] : _elements) {
        if (name != key) continue;
        held = std::move(value);
        return;
    }
    _elements.emplace_back(key, std::move(value));
}

const std::string* UrlQuery::Find(std::string_view key) const {
    for (const auto& [name, held] : _elements) {
        if (name == key) return &held;
    }
    return nullptr;
}

std::string UrlQuery::Text() const {
    std::string text;
    for (const auto& [key, value] : _elements) {
        if (!text.empty()) text += '&';
        text += PercentEncode(key) + '=' + PercentEncode(value);
    }
    return text;
}

std::optional<Url> Url::Parse(std::string_view text) {
    const bool isPlain =
        std::none_of(text.begin(), text.end(), [](char c) { return uint8_t(c) <= ' ' || c == 127; });
    const size_t colon = text.find(':');
    if (!isPlain || text.empty() || colon == text.npos || !IsLetter(text[0])) return std::nullopt;

    Url url;
    url.Scheme = LowerAscii(text.substr(0, colon));
    if (!std::all_of(url.Scheme.begin(), url.Scheme.end(), IsSchemeChar)) return std::nullopt;
    url.Port = UsualPort(url.Scheme);
    text.remove_prefix(colon + 1);
    if (text.starts_with("//")) {
        text.remove_prefix(2);
        if (!ReadAuthority(TakeUntil(text, "/?#"), url)) return std::nullopt;
    }
    // Only these cannot do without a host.
    if (url.Host.empty() && UsualPort(url.Scheme) != 0) return std::nullopt;
    url.Path = TakeUntil(text, "?#");
    if (text.starts_with('?')) url.Query = TakeUntil(text, "#").substr(1);
    if (text.starts_with('#')) url.Fragment = text.substr(1);
    return url;
}

std::string Url::Text() const {
    std::string text = Scheme + ':';
    if (!Host.empty() || Path.starts_with('/')) text += "//" + Host;
    if (Port != 0 && Port != UsualPort(Scheme)) text += ':' + std::to_string(Port);
    text += Path;
    if (!Query.empty()) text += '?' + Query;
    if (!Fragment.empty()) text += '#' + Fragment;
    return text;
}

Url Url::Resolve(std::string_view path) const {
    Url resolved = *this;
    resolved.Path += path;
    resolved.Query.clear();
    resolved.Fragment.clear();
    return resolved;
}

}
