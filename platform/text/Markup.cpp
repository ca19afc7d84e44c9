/*
 * Turns a text with tags into the units to show, a list of styles, and the place each unit had in
 * the written text. Reader goes through the text once: ReadTag tries each '<', Open and Close
 * change the running style, and StyleFromHere records it from the next shown unit on. What is not
 * understood as a tag is shown like other text. Each kind of tag that can be closed has its own
 * stack of earlier styles, so different tags may overlap.
 */
#include "platform/text/Markup.h"

#include <algorithm>
#include <cstdint>
#include <optional>

#include "platform/core/ParseNumber.h"

namespace Platform {

namespace {

struct NamedColor {
    std::string_view Name;
    uint32_t Rgb;
};
constexpr NamedColor s_colors[] = {
    {"black", 0x000000}, {"white", 0xffffff},   {"red", 0xff0000},    {"green", 0x008000},
    {"blue", 0x0000ff},  {"yellow", 0xffff00},  {"orange", 0xffa500}, {"purple", 0x800080},
    {"cyan", 0x00ffff},  {"magenta", 0xff00ff}, {"lime", 0x00ff00},   {"grey", 0x808080},
    {"gray", 0x808080},  {"silver", 0xc0c0c0},  {"brown", 0xa52a2a},
};

Color FromRgba(uint32_t rgba) {
    return Color(rgba >> 24, rgba >> 16 & 255, rgba >> 8 & 255, rgba & 255) / 255.f;
}

// Names must match exactly, in small letters. Six digits are shifted up to make room for full
// alpha: #ff8000 becomes 0xff8000ff. With eight digits the alpha is the last pair.
std::optional<Color> ReadColor(std::string_view value) {
    if (value.starts_with('#')) {
        const auto number = ParseNumber<uint32_t>(value.substr(1), 16);
        if (number && value.size() == 7) return FromRgba(*number << 8 | 255);
        if (number && value.size() == 9) return FromRgba(*number);
        return std::nullopt;
    }
    const auto* named = std::ranges::find(s_colors, value, &NamedColor::Name);
    if (named == std::end(s_colors)) return std::nullopt;
    return FromRgba(named->Rgb << 8 | 255);
}

// The limits themselves are left out, and a NaN fails the comparisons, so it is refused too.
std::optional<float> ReadNumber(std::string_view value) {
    const auto number = ParseNumber<float>(value);
    // Texts come from data: sizes stay in a range that can be drawn.
    return number && *number > -10000 && *number < 10000 ? number : std::nullopt;
}

class Reader {
  public:
    Reader(std::u16string_view text, Markup markup, float size, float spacing)
        : _text(text), _rich(markup == Markup::Rich), _size(size) {
        _style.Size = size;
        _style.Spacing = spacing;
    }

    MarkedText Read() {
        _read.Styles.push_back(_style);
        _read.Shown.reserve(_text.size());
        for (size_t i = 0; i < _text.size();) {
            if (_text[i] == '<') {
                if (const size_t length = ReadTag(i)) {
                    i += length;
                    continue;
                }
            }
            Show(_text[i], i);
            ++i;
        }
        _read.Places.push_back(int(_text.size()));
        return std::move(_read);
    }

  private:
    void Show(char16_t unit, size_t place) {
        _read.Shown += unit;
        _read.Places.push_back(int(place));
    }

    void StyleFromHere() {
        _style.Start = int(_read.Shown.size());
        // Where nothing was shown since the last style, the new one replaces it, so no two styles
        // share a start: after a bold and a colour tag before the first letter, a single style is
        // left at 0.
        if (_read.Styles.back().Start == _style.Start) _read.Styles.pop_back();
        _read.Styles.push_back(_style);
    }

    // The length of the tag that begins here, 0 for none.
    size_t ReadTag(size_t start) {
        char tag[32];
        size_t length = 0;
        size_t end = start + 1;
        for (; end < _text.size() && _text[end] != '>'; ++end) {
            // At most 32 ASCII units may stand between the brackets, which bounds the search for
            // an end when '<' is an ordinary sign.
            if (length == sizeof tag || _text[end] >= 128) return 0;
            tag[length++] = char(_text[end]);
        }
        if (end == _text.size()) return 0;
        const std::string_view inside(tag, length);
        const size_t equals = inside.find('=');
        const bool known = inside.starts_with('/')
                               ? Close(inside)
                               : Open(inside.substr(0, equals),
                                      equals == inside.npos ? "" : inside.substr(equals + 1), start);
        return known ? end + 1 - start : 0;
    }

    bool Open(std::string_view name, std::string_view value, size_t place) {
        if (name == "color") {
            const auto color = ReadColor(value);
            if (!color) return false;
            // Saved only once the value is known to be good, since a refused tag is shown as text
            // and must change nothing.
            _colors.push_back(_style);
            _style.HasColor = true;
            _style.Color = *color;
        } else if (name == "b" && value.empty()) {
            _weights.push_back(_style);
            _style.Bold = true;
        } else if (name == "size") {
            const bool percent = _rich && value.ends_with('%');
            const auto size = ReadNumber(percent ? value.substr(0, value.size() - 1) : value);
            if (!size || *size < 0) return false;
            _sizes.push_back(_style);
            // A percentage is of the size given for the whole text, not of the enclosing tag: 150%
            // of 20 is 30, however deep it stands.
            _style.Size = std::min(percent ? _size * *size / 100 : *size, 1000.f);
        } else if (name == "cspace" && _rich) {
            const auto spacing = ReadNumber(value);
            if (!spacing) return false;
            _spacings.push_back(_style);
            _style.Spacing = *spacing;
        } else if (name == "sprite" && _rich) {
            const auto sprite = ReadNumber(value);
            if (!sprite || *sprite < 0) return false;
            // The sprite number is for one character: this style starts at the mark, and the one
            // recorded after the branches ends it.
            _style.Sprite = int(*sprite);
            StyleFromHere();
            Show(MarkedText::SpriteMark, place);
            _style.Sprite = -1;
        } else {
            return false;
        }
        StyleFromHere();
        return true;
    }

    // Only the fields of the closed tag go back. If bold is opened before a colour and closed
    // before it, the rest stays coloured but is no longer bold. A closing tag with none open
    // changes nothing and is not shown either.
    bool Close(std::string_view name) {
        const auto back = [&](std::vector<MarkedStyle>& before, auto... fields) {
            if (before.empty()) return true;
            ((_style.*fields = before.back().*fields), ...);
            before.pop_back();
            StyleFromHere();
            return true;
        };
        if (name == "/color") return back(_colors, &MarkedStyle::HasColor, &MarkedStyle::Color);
        if (name == "/b") return back(_weights, &MarkedStyle::Bold);
        if (name == "/size") return back(_sizes, &MarkedStyle::Size);
        if (name == "/cspace" && _rich) return back(_spacings, &MarkedStyle::Spacing);
        return false;
    }

    const std::u16string_view _text;
    const bool _rich;
    const float _size;
    MarkedText _read;
    MarkedStyle _style;
    // What held before each open tag.
    std::vector<MarkedStyle> _colors, _weights, _sizes, _spacings;
};

}

MarkedText ReadMarkup(std::u16string_view text, Markup markup, float size, float spacing) {
    if (markup != Markup::Off && text.find(u'<') != text.npos)
        return Reader(text, markup, size, spacing).Read();
    // Places stays empty, so PlaceOf gives each index back as it is.
    MarkedText plain;
    plain.Shown = text;
    plain.Styles.push_back({.Size = size, .Spacing = spacing});
    return plain;
}

}
