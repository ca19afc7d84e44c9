/*
 * Splits URLs into parts, puts them together again, and translates query text to and from decoded
 * pairs. Url::Parse() works from left to right on a view that TakeUntil() shortens, and leaves
 * just the host and port to libcurl, through ReadAuthority(). UrlQuery cuts its text at the marks
 * first and decodes afterwards, so an encoded & or = stays part of its key or value.
 */
#include "platform/system/Url.h"

#include <algorithm>
#include <cstdint>
#include <curl/curl.h>
#include <memory>

#include "platform/core/Words.h"

namespace Platform {

namespace {

bool IsLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
bool IsDigit(char c) { return c >= '0' && c <= '9'; }
bool IsSchemeChar(char c) { return IsLetter(c) || IsDigit(c) || c == '+' || c == '-' || c == '.'; }

bool IsPlain(std::string_view text) {
    // Taken as unsigned: bytes of UTF-8 text above 127 would be negative as signed chars and count
    // as control characters.
    return std::ranges::none_of(text, [](uint8_t c) { return c <= ' ' || c == 127; });
}

int UsualPort(std::string_view scheme) { return scheme == "http" ? 80 : scheme == "https" ? 443 : 0; }

// Cuts off and gives what stands before the first of the marks.
std::string_view TakeUntil(std::string_view& rest, std::string_view marks) {
    // Without a mark all of the rest is taken. The mark itself stays at the front of rest, where
    // callers look for it.
    const std::string_view taken = rest.substr(0, rest.find_first_of(marks));
    rest.remove_prefix(taken.size());
    return taken;
}

using CurlText = std::unique_ptr<char, decltype([](char* text) { curl_free(text); })>;

// Empty where the URL has none.
std::string PartOf(CURLU* url, CURLUPart part) {
    char* text = nullptr;
    // The temporary owner lives until the returned string has copied the text, and then frees it.
    return curl_url_get(url, part, &text, 0) == CURLUE_OK ? CurlText(text).get() : "";
}

// By the library that connects, so that both mean the same machine.
bool ReadAuthority(std::string_view authority, Url& url) {
    if (authority.empty()) return true;
    // A host that is read from an encoded one may be another when it is read again.
    if (authority.find_first_of("@%") != authority.npos) return false;
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> read(curl_url(), &curl_url_cleanup);
    // The scheme here merely lets libcurl read the authority; the URL keeps its own.
    if (curl_url_set(read.get(), CURLUPART_URL, ("http://" + std::string(authority)).c_str(), 0))
        return false;
    url.Host = LowerAscii(PartOf(read.get(), CURLUPART_HOST));
    const std::string port = PartOf(read.get(), CURLUPART_PORT);
    // Without a port in the text, the one that Parse() set for the scheme stays.
    if (!port.empty()) url.Port = std::stoi(port);
    // Port 0 is refused because Url uses 0 for a port that is not known.
    return IsPlain(url.Host) && port != "0";
}

}

// The library takes a length of 0 for "up to the first NUL".
std::string PercentEncode(std::string_view text) {
    return text.empty() ? "" : CurlText(curl_easy_escape(nullptr, text.data(), int(text.size()))).get();
}

std::string PercentDecode(std::string_view text) {
    if (text.empty()) return "";
    int size = 0;
    const CurlText decoded(curl_easy_unescape(nullptr, text.data(), int(text.size()), &size));
    // The size is passed along because decoded text may hold a NUL: "a%00b" gives three bytes.
    return {decoded.get(), size_t(size)};
}

UrlQuery::UrlQuery(std::string_view text) {
    while (!text.empty()) {
        std::string_view element = TakeUntil(text, "&");
        text.remove_prefix(text.empty() ? 0 : 1);
        if (element.empty()) continue;
        const std::string_view key = TakeUntil(element, "=");
        // Just the first = divides: "a=b=c" gives the key "a" and the value "b=c". A lone "a" has
        // an empty value.
        std::string value(element.substr(element.empty() ? 0 : 1));
        // Before decoding, so that an encoded plus survives: "1+1%2B" becomes "1 1+".
        std::replace(value.begin(), value.end(), '+', ' ');
        _elements.emplace_back(PercentDecode(key), PercentDecode(value));
    }
}

// When a key stands there more than once, the first is replaced and the others stay. Find() looks
// at the first as well.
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
        // Each element writes at least its =, so the text is empty before the first one alone.
        if (!text.empty()) text += '&';
        text += PercentEncode(key) + '=' + PercentEncode(value);
    }
    return text;
}

// The parts are told apart here: the library refuses "mailto:a@b" and "app://", and rewrites paths.
std::optional<Url> Url::Parse(std::string_view text) {
    const size_t colon = text.find(':');
    if (!IsPlain(text) || text.empty() || colon == text.npos || !IsLetter(text[0])) return std::nullopt;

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
