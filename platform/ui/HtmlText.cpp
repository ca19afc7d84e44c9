/*
 * Turns HTML into a flat list of text blocks, each with its heading level and link, and makes
 * links of a page absolute. The reader takes text and tags in turn: text gathers in _text, and a
 * tag that starts or ends a block, heading or link first closes what has been gathered. The
 * heading and link in force at that moment go with the block, so they may change only after
 * EndBlock.
 */
#include "platform/ui/HtmlText.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <charconv>

#include "platform/core/Text.h"
#include "platform/core/Words.h"
#include "platform/system/Url.h"

namespace Platform {

namespace {

bool IsOneOf(std::string_view name, std::initializer_list<std::string_view> names) {
    return std::ranges::find(names, name) != names.end();
}

// What stands for a character, from behind the ampersand to before the semicolon.
std::string Entity(std::string_view name) {
    if (name.starts_with('#')) {
        // Setting bit 32 makes an X small, so both ways of writing hexadecimal numbers are
        // understood.
        const bool hex = name.size() > 1 && (name[1] | 32) == 'x';
        uint32_t character = 0;
        std::from_chars(name.data() + (hex ? 2 : 1), name.data() + name.size(), character, hex ? 16 : 10);
        if (character < 0x10000) return ToUtf8(std::u16string(1, char16_t(character)));
        if (character > 0x10ffff) return "";
        // Splits a character beyond 16 bits into a surrogate pair; 0xd7c0 is 0xd800 less the 0x40
        // that 0x10000 leaves after the shift. 0x1f600 becomes 0xd83d and 0xde00.
        return ToUtf8(
            std::u16string{char16_t(0xd7c0 + (character >> 10)), char16_t(0xdc00 + (character & 0x3ff))});
    }
    constexpr std::array<std::pair<std::string_view, std::string_view>, 6> known{
        {{"amp", "&"}, {"lt", "<"}, {"gt", ">"}, {"quot", "\""}, {"apos", "'"}, {"nbsp", "\u00a0"}}};
    const auto found = std::ranges::find(known, name, [](const auto& pair) { return pair.first; });
    // An unknown name is given back as it was written, with ampersand and semicolon.
    return found == known.end() ? "&" + std::string(name) + ";" : std::string(found->second);
}

std::string Unescaped(std::string_view text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        // The semicolon must come within 12 characters, counted from the ampersand, or the
        // ampersand is plain text. What has been replaced is not read again: "&amp;lt;" becomes
        // "&lt;".
        const size_t end = text[i] == '&' ? text.substr(i, 12).find(';') : std::string_view::npos;
        plain +=
            end == std::string_view::npos ? std::string(1, text[i]) : Entity(text.substr(i + 1, end - 1));
        if (end != std::string_view::npos) i += end;
    }
    return plain;
}

std::string Attribute(std::string_view tag, std::string_view name) {
    // The small copy is only for searching and has the same length, so positions in it also fit
    // the tag, from which the value is taken with its case kept.
    std::string lower = LowerAscii(tag);
    std::ranges::replace_if(lower, [](uint8_t c) { return std::isspace(c); }, ' ');
    // The space in front keeps "data-href" from being taken for "href".
    size_t at = lower.find(" " + std::string(name) + "=");
    if (at == std::string::npos) return "";
    // Steps over the space, the name and the equals sign: in a href="x" it goes from 1 to 7, the
    // opening quote.
    at += name.size() + 2;
    if (at >= tag.size()) return "";
    const bool quoted = tag[at] == '"' || tag[at] == '\'';
    // A quote that is never closed lets the value run to the end of the tag.
    const size_t end = quoted ? tag.find(tag[at], at + 1) : tag.find_first_of(" \t\r\n>", at);
    const size_t start = at + quoted;
    return Unescaped(tag.substr(start, std::min(end, tag.size()) - start));
}

class HtmlReader {
  public:
    explicit HtmlReader(std::string_view html) : _rest(html) {}

    // Each tag takes at least its opening bracket from _rest, so the loop ends even with broken
    // input.
    std::vector<HtmlBlock> Read() {
        while (!_rest.empty()) {
            const size_t tag = std::min(_rest.find('<'), _rest.size());
            AddText(_rest.substr(0, tag));
            _rest.remove_prefix(tag);
            if (!_rest.empty()) TakeTag();
        }
        // Text behind the last tag has nothing else to close it.
        EndBlock();
        return std::move(_blocks);
    }

  private:
    void TakeTag() {
        if (_rest.starts_with("<!--")) return Skip("-->");
        const size_t end = std::min(_rest.find('>'), _rest.size());
        const std::string_view tag = _rest.substr(1, end - 1);
        _rest.remove_prefix(std::min(end + 1, _rest.size()));
        const bool closes = tag.starts_with('/');
        // The search starts at 1 so that the slash of a closing tag does not end the name: "/p"
        // gives "p", and "br/" gives "br".
        const std::string name = LowerAscii(tag.substr(closes, tag.find_first_of(" \t\r\n/", 1) - closes));
        // The contents of these are no text to read, so everything up to and including the closing
        // tag is dropped.
        if (!closes && IsOneOf(name, {"script", "style", "title", "noscript"})) return Skip("</" + name);
        if (name == "a") {
            EndBlock();
            _link = closes ? "" : Attribute(tag, "href");
        } else if (name.size() == 2 && name[0] == 'h' && name[1] >= '1' && name[1] <= '6') {
            EndBlock();
            _heading = closes ? 0 : name[1] - '0';
        } else if (IsOneOf(name, {"p", "br", "div", "li", "tr", "ul", "ol", "table", "section", "body", "hr",
                                  "dt", "dd", "header", "footer", "article"})) {
            EndBlock();
            if (name == "li" && !closes) _text = "・";
        }
    }

    // Up to the end of the tag that begins like this.
    void Skip(const std::string& end) {
        const std::string lower = LowerAscii(_rest);
        const size_t found = lower.find(end);
        // If the end is missing, all the rest is skipped.
        const size_t last = found == std::string::npos ? found : lower.find('>', found);
        _rest.remove_prefix(last == std::string::npos ? _rest.size() : last + 1);
    }

    void AddText(std::string_view text) {
        // Runs of white space become one space, also across tags, because the last character of
        // _text is looked at. None is kept at the start of a block.
        for (const char c : Unescaped(text)) {
            if (!std::isspace(uint8_t(c))) {
                _text += c;
            } else if (!_text.empty() && _text.back() != ' ') {
                _text += ' ';
            }
        }
    }

    void EndBlock() {
        while (_text.ends_with(' ')) _text.pop_back();
        // A lone bullet is no block yet. In a list item that begins with a link, it waits through
        // the EndBlock of the "a" tag and then stands before the link's text.
        if (!IsBlank(_text) && _text != "・") _blocks.push_back({_text, _heading, _link});
        // A bullet stays for the link behind it.
        if (_text != "・") _text.clear();
    }

    std::string_view _rest;
    std::vector<HtmlBlock> _blocks;
    std::string _text, _link;
    int _heading = 0;
};

}

std::vector<HtmlBlock> ReadHtml(std::string_view html) { return HtmlReader(html).Read(); }

std::string ResolveLink(const std::string& page, const std::string& link) {
    const size_t colon = link.find(':');
    // A colon before any slash, question mark or hash ends a scheme. Only http and https pass;
    // "mailto:" gives an empty string.
    if (colon != std::string::npos && colon < link.find_first_of("/?#")) {
        const std::string scheme = LowerAscii(link.substr(0, colon));
        return scheme == "http" || scheme == "https" ? link : "";
    }
    const auto base = Url::Parse(page);
    if (!base || !base->Scheme.starts_with("http") || link.empty() || link[0] == '#') return "";
    const size_t host = page.find("://") + 3;
    if (link.starts_with("//")) return base->Scheme + ":" + link;
    const std::string origin = page.substr(0, page.find_first_of("/?#", host));
    if (link[0] == '/') return origin + link;
    // Replaces what follows the last slash of the path: "a.html" on a page with the path
    // "/news/today.html" leads to "/news/a.html". Without a slash in the path the link goes
    // directly below the origin. Dots in the link stay as they are.
    return origin + base->Path.substr(0, base->Path.rfind('/') + 1 ? base->Path.rfind('/') : 0) + "/" + link;
}

}
