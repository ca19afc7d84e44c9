/*
 * Turns the markup of a web page into a flat list of paragraphs and pictures, and makes a page's
 * links whole. ReadHtml first alters the markup in Tamed, then has gumbo parse it with memory from
 * an Arena, and a BlockReader walks the tree. The reader gathers text in one buffer and closes a
 * block where an element stands apart, with the heading and link in force at that moment. The
 * blocks own their strings, so the tree may go with its arena once the walk is done.
 */
#include "platform/ui/controls/HtmlText.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <curl/curl.h>
#include <gumbo.h>
#include <memory>
#include <memory_resource>
#include <strings.h>

#include "platform/core/Text.h"

namespace Platform {

namespace {

// The parser's time and memory grow with the square of a page's depth.
constexpr size_t MostTags = 10'000, MostMemory = 64 << 20;

// All the parser's memory, given back at once: its own way of freeing a tree overflows the stack on a deep
// one.
class Arena {
  public:
    struct Exhausted {};

    // Counts before it takes, so the request that would pass MostMemory throws, and ReadHtml
    // returns an empty list. What the parser frees isn't subtracted, as nothing goes back before
    // the arena dies.
    static void* Allocate(void* arena, size_t size) {
        Arena& self = *static_cast<Arena*>(arena);
        if ((self._used += size) > MostMemory) throw Exhausted();
        return self._memory.allocate(std::max<size_t>(size, 1));
    }

  private:
    std::pmr::monotonic_buffer_resource _memory;
    size_t _used = 0;
};

// The parser aborts the program on some damaged drawings and formulas, so they become elements that it
// doesn't know.
std::string Tamed(std::string_view html) {
    std::string tamed(html);
    size_t tags = 0;
    for (size_t at = tamed.find('<'); at != tamed.npos; at = tamed.find('<', at + 1)) {
        // Closing tags count too, as does a stray '<'. What stands before the one that passes the
        // limit is still read.
        if (++tags > MostTags) return tamed.substr(0, at);
        // Steps over a slash, so "<svg" becomes "<xvg" and "</svg" becomes "</xvg", and the pair
        // still matches. With '<' as the last character this points at the string's closing zero,
        // which matches neither name.
        char* const name = &tamed[at + 1 + (tamed[at + 1] == '/')];
        if (!strncasecmp(name, "svg", 3) || !strncasecmp(name, "math", 4)) *name = 'x';
    }
    return tamed;
}

bool IsOneOf(GumboTag tag, std::initializer_list<GumboTag> tags) { return std::ranges::count(tags, tag); }

bool IsUnseen(GumboTag tag) {
    return IsOneOf(tag, {GUMBO_TAG_SCRIPT, GUMBO_TAG_STYLE, GUMBO_TAG_TITLE, GUMBO_TAG_NOSCRIPT,
                         GUMBO_TAG_IFRAME, GUMBO_TAG_NOFRAMES, GUMBO_TAG_NOEMBED});
}

int HeadingOf(GumboTag tag) {
    // The parser's tags from H1 to H6 follow one another, so H3 gives 3.
    return tag >= GUMBO_TAG_H1 && tag <= GUMBO_TAG_H6 ? tag - GUMBO_TAG_H1 + 1 : 0;
}

bool StandsApart(GumboTag tag) {
    return HeadingOf(tag) ||
           IsOneOf(tag, {GUMBO_TAG_A, GUMBO_TAG_P, GUMBO_TAG_BR, GUMBO_TAG_DIV, GUMBO_TAG_LI, GUMBO_TAG_TR,
                         GUMBO_TAG_UL, GUMBO_TAG_OL, GUMBO_TAG_TABLE, GUMBO_TAG_SECTION, GUMBO_TAG_HR,
                         GUMBO_TAG_DT, GUMBO_TAG_DD, GUMBO_TAG_HEADER, GUMBO_TAG_FOOTER, GUMBO_TAG_ARTICLE});
}

std::string AttributeOf(const GumboElement& element, const char* name) {
    const GumboAttribute* const attribute = gumbo_get_attribute(&element.attributes, name);
    return attribute ? attribute->value : "";
}

// Takes the digits at the start: "120px" gives 120. A missing attribute, "auto", a negative number
// and one too large for an int give 0.
int LengthOf(const GumboElement& element, const char* name) {
    const std::string text = AttributeOf(element, name);
    int length = 0;
    std::from_chars(text.data(), text.data() + text.size(), length);
    return std::max(length, 0);
}

// Makes paragraphs of a page's tree.
class BlockReader {
  public:
    std::vector<HtmlBlock> Read(const GumboNode& top) {
        // Without recursion, for the page chooses the depth.
        std::vector<std::pair<const GumboElement*, unsigned>> open{{&top.v.element, 0}};
        while (!open.empty()) {
            // Copied out, because emplace_back below may move the stack's memory. The number is
            // the index of the child to visit next.
            const auto [element, next] = open.back();
            if (next == element->children.length) {
                Close(*element);
                open.pop_back();
                continue;
            }
            ++open.back().second;
            const GumboNode& node = *static_cast<const GumboNode*>(element->children.data[next]);
            if (node.type == GUMBO_NODE_TEXT || node.type == GUMBO_NODE_WHITESPACE) {
                AddText(node.v.text.text);
            } else if (node.type == GUMBO_NODE_ELEMENT && !IsUnseen(node.v.element.tag)) {
                Open(node.v.element);
                open.emplace_back(&node.v.element, 0);
            }
        }
        EndBlock();
        return std::move(_blocks);
    }

  private:
    void Open(const GumboElement& element) {
        // The text so far belongs to the heading and link in force before this element, so its
        // block ends before they change.
        if (StandsApart(element.tag)) EndBlock();
        if (element.tag == GUMBO_TAG_LI) _text = HtmlBlock::Bullet;
        if (HeadingOf(element.tag)) _heading = HeadingOf(element.tag);
        if (element.tag == GUMBO_TAG_A) _link = AttributeOf(element, "href");
        if (element.tag == GUMBO_TAG_IMG) AddPicture(element);
    }

    void Close(const GumboElement& element) {
        // Here too the block ends first, or it would lose the link or heading that is cleared
        // below.
        if (StandsApart(element.tag)) EndBlock();
        // An item without text has left its bullet, which must not pass to what follows.
        if (element.tag == GUMBO_TAG_LI) _text.clear();
        if (HeadingOf(element.tag)) _heading = 0;
        if (element.tag == GUMBO_TAG_A) _link.clear();
    }

    // Folds a run of white space into one space, across calls too, since it looks at the end of
    // _text: "a " and " b" become "a b". Space at the start of a block is dropped. The cast is
    // there because isspace takes no negative character.
    void AddText(std::string_view text) {
        for (const char c : text) {
            if (!std::isspace(uint8_t(c))) {
                _text += c;
            } else if (!_text.empty() && _text.back() != ' ') {
                _text += ' ';
            }
        }
    }

    void AddPicture(const GumboElement& element) {
        EndBlock();
        const std::string source = AttributeOf(element, "src");
        if (source.empty()) return;
        _blocks.push_back({.Link = _link,
                           .Picture = source,
                           .Width = LengthOf(element, "width"),
                           .Height = LengthOf(element, "height")});
    }

    // Spaces at the end go first, so that a bullet with only white space behind it is still known
    // as a bullet alone. In an item that holds just a link "One", the bullet waits when the link
    // opens, and the block is "・One" when it closes.
    void EndBlock() {
        while (_text.ends_with(' ')) _text.pop_back();
        // A bullet stays for the link behind it.
        if (_text == HtmlBlock::Bullet) return;
        if (!IsBlank(_text)) _blocks.push_back({.Text = _text, .Heading = _heading, .Link = _link});
        _text.clear();
    }

    std::vector<HtmlBlock> _blocks;
    std::string _text, _link;
    int _heading = 0;
};

}

std::vector<HtmlBlock> ReadHtml(std::string_view html) {
    const std::string tamed = Tamed(html);
    Arena arena;
    GumboOptions options = kGumboDefaultOptions;
    options.allocator = &Arena::Allocate;
    // Nothing is freed piece by piece; the arena gives it all back when this function ends.
    options.deallocator = [](void*, void*) {};
    options.userdata = &arena;
    options.max_errors = 0;
    try {
        return BlockReader().Read(*gumbo_parse_with_options(&options, tamed.data(), tamed.size())->root);
    } catch (const Arena::Exhausted&) {
        return {};
    }
}

// Lets curl resolve the link against the page: "c.html" on a page at "/a/b.html" leads to
// "/a/c.html". A link that begins with '#' stays on its page and gives nothing, as do schemes such
// as mailto.
std::string ResolveLink(const std::string& page, const std::string& link) {
    if (link.empty() || link[0] == '#') return "";
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> url(curl_url(), &curl_url_cleanup);
    // Without a page only a whole URL leads anywhere.
    curl_url_set(url.get(), CURLUPART_URL, page.c_str(), 0);
    char* text = nullptr;
    if (curl_url_set(url.get(), CURLUPART_URL, link.c_str(), CURLU_ALLOW_SPACE | CURLU_URLENCODE) ||
        curl_url_get(url.get(), CURLUPART_URL, &text, 0))
        return "";
    const std::string target = text;
    curl_free(text);
    return target.starts_with("http://") || target.starts_with("https://") ? target : "";
}

}
