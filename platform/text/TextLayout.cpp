#include "platform/text/TextLayout.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <string>
#include <utility>

#include "platform/core/Text.h"
#include "platform/text/FontFace.h"
#include "platform/text/LineBreaks.h"
#include "platform/text/Shaping.h"
#include "platform/text/SpriteSheet.h"

namespace Platform {

namespace {

// Full-width punctuation has its ink in one half of its square. Beside other punctuation, and at the end of a
// full line, it gives up the empty half.
enum class Ink : uint8_t { Whole, Left, Right, Middle };

Ink InkOf(char16_t unit) {
    // clang-format off
    switch (unit) {
        case u'「': case u'『': case u'（': case u'［': case u'｛': case u'〈': case u'《': case u'【':
        case u'〔': case u'〖': case u'〘':
            return Ink::Right;
        case u'」': case u'』': case u'）': case u'］': case u'｝': case u'〉': case u'》': case u'】':
        case u'〕': case u'〗': case u'〙': case u'、': case u'。': case u'，': case u'．':
            return Ink::Left;
        case u'・': case u'：': case u'；':
            return Ink::Middle;
        default:
            return Ink::Whole;
    }
    // clang-format on
}

bool IsSpace(char16_t unit) { return unit == u' ' || unit == u'\u3000' || unit == u'\t'; }
bool EndsLine(char16_t unit) { return unit == u'\n' || unit == u'\u2028' || unit == u'\u2029'; }

// What fits by a hair fits: a width that was measured, divided and multiplied again must not wrap.
constexpr float c_hair = 0.05f;
constexpr float c_mostShrunk = 0.8f, c_smallestSize = 26;
// A line ends with a phrase if that leaves it at least so full. A last line that would be shorter than this
// looks lost, and gets a phrase more.
constexpr float c_leastFull = 0.5f, c_leastLastLine = 0.2f;
constexpr float c_unbounded = std::numeric_limits<float>::max();

// All lengths in pixels.
struct Unit {
    float Width = 0;    // with what follows
    float Spacing = 0;  // the part of it that only separates
    float Half = 0;     // the empty half of punctuation
    bool Closed = false;

    void Close() {
        if (!Closed) Width -= Half;
        Closed = true;
    }
    void Open() {
        if (Closed) Width += Half;
        Closed = false;
    }
};

struct Row {
    int Begin, End;  // shown units, with the spaces and the line feed behind them
    float Width;
};

class Composer {
  public:
    Composer(std::u16string_view text, const TextSettings& settings, glm::vec2 size)
        : _settings(settings),
          _size(size * settings.Scale),
          _font(settings.Font ? *settings.Font : *Font::Default()),
          _text(ReadMarkup(text, settings.Markup, settings.FontSize, settings.CharacterSpacing)),
          _length(int(_text.Shown.size())) {
        _layout.Characters.resize(text.size());
    }

    TextLayout Compose() {
        Measure();
        CloseGaps();
        BreakRows();
        PlaceRows();
        return std::move(_layout);
    }

  private:
    bool Has(FontStyle part) const { return int(_settings.Style) & int(part); }

    // Steps through the styles while units go by in order.
    const MarkedStyle& StyleAt(int unit, size_t& index) const {
        while (index + 1 < _text.Styles.size() && _text.Styles[index + 1].Start <= unit) ++index;
        return _text.Styles[index];
    }

    // In one piece for as long as the weight stays the same.
    void Shape() {
        const std::vector<MarkedStyle>& styles = _text.Styles;
        for (size_t first = 0, next = 0; first < styles.size(); first = next) {
            while (next < styles.size() && styles[next].Bold == styles[first].Bold) ++next;
            ShapeText(_text.Shown, styles[first].Start, next < styles.size() ? styles[next].Start : _length,
                      _font, styles[first].Bold || Has(FontStyle::Bold), _glyphs);
        }
    }

    void Measure() {
        Shape();
        _units.resize(size_t(_length));
        size_t style = 0;
        for (const ShapedGlyph& glyph : _glyphs) {
            _units[size_t(glyph.Unit)].Width +=
                glyph.Advance * StyleAt(glyph.Unit, style).Size * _settings.Scale;
        }
        style = 0;
        for (int i = 0; i < _length; ++i) {
            Unit& unit = _units[size_t(i)];
            const MarkedStyle& marked = StyleAt(i, style);
            const float size = marked.Size * _settings.Scale;
            if (marked.Sprite >= 0)
                unit.Width = size * SpriteSheet::Proportion(_settings.Sprites.get(), marked.Sprite);
            if (_text.Shown[size_t(i)] == u'\t') unit.Width = 2 * size;
            if (unit.Width <= 0) continue;
            if (InkOf(_text.Shown[size_t(i)]) != Ink::Whole && unit.Width > size * 0.95f)
                unit.Half = size / 2;
            unit.Spacing = marked.Spacing * _settings.Scale;
            unit.Width += unit.Spacing;
        }
    }

    // Two marks in a row would leave a hole as wide as a character.
    void CloseGaps() {
        Ink former = Ink::Whole;
        for (int i = 0; i < _length; ++i) {
            const Ink ink = _units[size_t(i)].Half > 0 ? InkOf(_text.Shown[size_t(i)]) : Ink::Whole;
            if (ink == Ink::Right && former != Ink::Whole) _units[size_t(i)].Close();
            if (former == Ink::Left && (ink == Ink::Left || ink == Ink::Middle))
                _units[size_t(i - 1)].Close();
            former = ink;
        }
    }

    void BreakRows() {
        for (int begin = 0; begin <= _length;) {
            int end = begin;
            float width = 0;
            while (end < _length && !EndsLine(_text.Shown[size_t(end)])) width += _units[size_t(end++)].Width;
            if (end > begin) width -= _units[size_t(end - 1)].Spacing;
            _layout.PreferredWidth = std::max(_layout.PreferredWidth, width);

            const float most = _settings.Wrap && _size.x > 0 ? _size.x + c_hair : c_unbounded;
            if (width <= most) {
                _rows.push_back({begin, end, width});
            } else {
                BreakParagraph(begin, end, most);
            }
            if (end == _length) break;
            _rows.back().End = end + 1;  // the line feed ends this line
            begin = end + 1;
        }
    }

    void BreakParagraph(int begin, int end, float most) {
        if (_starts.empty()) FindLineStarts(_text.Shown, _starts);
        while (begin < end) {
            const Row row = TakeRow(begin, end, most);
            _rows.push_back(row);
            begin = row.End;
        }
    }

    bool IsShorter(int begin, int end, float length) const {
        for (float width = 0; begin < end; ++begin) {
            width += _units[size_t(begin)].Width;
            if (width >= length) return false;
        }
        return true;
    }

    // The longest row that fits, at least one character.
    Row TakeRow(int begin, int end, float most) {
        if (InkOf(_text.Shown[size_t(begin)]) == Ink::Right) _units[size_t(begin)].Open();
        // Up to the last place where it may end, and to the last two where a phrase does.
        Row row{begin, begin, 0}, phrases = row, fewer = row;
        float width = 0;  // up to here
        float inked = 0;  // without the spaces at the end
        int at = begin;
        for (; at < end; ++at) {
            if (at > begin && _starts[size_t(at)] != LineStart::Never) row = {begin, at, inked};
            if (at > begin && _starts[size_t(at)] == LineStart::BeforePhrase)
                fewer = std::exchange(phrases, row);
            Unit& unit = _units[size_t(at)];
            if (IsSpace(_text.Shown[size_t(at)])) {
                width += unit.Width;  // hangs over the edge
                continue;
            }
            const float reach = width + unit.Width - unit.Spacing;
            if (reach > most && unit.Width > 0 && at > begin) {
                const bool mayEnd = at + 1 == end || _starts[size_t(at + 1)] != LineStart::Never;
                if (!mayEnd || unit.Closed || reach - unit.Half > most ||
                    InkOf(_text.Shown[size_t(at)]) != Ink::Left)
                    break;
                unit.Close();
                return {begin, at + 1, reach - unit.Half};
            }
            width += unit.Width;
            inked = width - unit.Spacing;
        }
        if (at == end) return {begin, end, inked};
        // A word that is longer than the line is cut where the line ends.
        const Row fullest = row.End > begin ? row : Row{begin, at, inked};
        if (!_settings.Phrases) return fullest;
        const float bits = c_leastLastLine * most;
        if (phrases.Width >= c_leastFull * most) {
            return IsShorter(phrases.End, end, bits) && fewer.Width >= c_leastFull * most ? fewer : phrases;
        }
        return phrases.Width >= bits && IsShorter(row.End, end, bits) ? phrases : fullest;
    }

    // Whole pixels, so that strokes stay sharp and all lines are equally far apart.
    void PlaceRows() {
        const FontFace& face = _font.Regular();
        const int anchor = int(_settings.Anchor);
        const bool all = _settings.Outside || _size.y <= 0;
        std::vector<float> baselines;
        float depth = 0;   // of this row below the first one's top
        float bottom = 0;  // of the last row that is visible
        size_t style = 0;
        size_t visible = 0;
        for (const Row& row : _rows) {
            float size = StyleAt(row.Begin, style).Size;
            while (style + 1 < _text.Styles.size() && _text.Styles[style + 1].Start < row.End)
                size = std::max(size, _text.Styles[++style].Size);
            size *= _settings.Scale;
            const float height = std::round((face.Ascent() + face.Descent()) * size);
            const float ascent = std::round(face.Ascent() * size);
            // A row counts as inside while the squares of its characters are; the first always does.
            const float square = depth + std::min(height, ascent + face.SquareDescent() * size);
            if (visible == _layout.Lines.size() && (all || visible == 0 || square <= _size.y + c_hair)) {
                ++visible;
                bottom = std::max(bottom, depth + height);
            }
            _layout.PreferredHeight = std::max(_layout.PreferredHeight, depth + height);
            const float leading = std::round((_settings.LineSpacing - 1) * height);
            _layout.Lines.push_back({_text.PlaceOf(row.Begin), -depth, height + leading, leading});
            baselines.push_back(-depth - ascent);
            depth += height + leading;
        }

        const float left = -_settings.Pivot.x * _size.x;
        const float top =
            std::round((1 - _settings.Pivot.y) * _size.y - (_size.y - bottom) * float(anchor / 3) / 2);
        for (size_t i = 0; i < _rows.size(); ++i) {
            _layout.Lines[i].Top += top;
            const float x = std::round(left + (_size.x - _rows[i].Width) * float(anchor % 3) / 2);
            PlaceUnits(_rows[i], {x, top + baselines[i]}, i < visible);
        }
        while (_place < int(_layout.Characters.size())) _layout.Characters[size_t(_place++)].X = _layout.EndX;
        _layout.Lines[0].First = 0;
        _layout.VisibleCharacters =
            visible < _rows.size() ? _layout.Lines[visible].First : int(_layout.Characters.size());
    }

    void PlaceUnits(const Row& row, glm::vec2 pen, bool visible) {
        for (int i = row.Begin; i < row.End; ++i) {
            const Unit& unit = _units[size_t(i)];
            const int place = _text.PlaceOf(i);
            // Tags stand where the character behind them begins.
            while (_place < place) _layout.Characters[size_t(_place++)].X = pen.x;
            const bool continues = unit.Width <= 0 && place > 0 && _text.Shown[size_t(i)] >= 32 &&
                                   (_glyph == _glyphs.size() || _glyphs[_glyph].Unit != i);
            _layout.Characters[size_t(_place++)] = {
                continues ? _layout.Characters[size_t(place - 1)].X : pen.x, unit.Width};
            const float next = pen.x + unit.Width;
            const MarkedStyle& style = StyleAt(i, _style);
            TextGlyph drawn{.Character = place,
                            .Size = style.Size * _settings.Scale,
                            .HasColor = style.HasColor,
                            .Color = style.Color};
            if (style.Sprite >= 0 && visible) {
                drawn.Glyph = uint32_t(style.Sprite);
                drawn.Pen = pen - glm::vec2(0, _font.Regular().SquareDescent() * drawn.Size);
                _layout.Glyphs.push_back(drawn);
            }
            // An opening mark that gave up its empty half begins with its ink.
            if (unit.Closed && InkOf(_text.Shown[size_t(i)]) == Ink::Right) pen.x -= unit.Half;
            for (; _glyph < _glyphs.size() && _glyphs[_glyph].Unit == i; ++_glyph) {
                const ShapedGlyph& glyph = _glyphs[_glyph];
                drawn.Face = glyph.Face;
                drawn.Bolder = glyph.Bolder;
                drawn.Slanted = Has(FontStyle::Italic);
                drawn.Glyph = glyph.Glyph;
                drawn.Pen = pen + glm::vec2(glyph.X, glyph.Y) * drawn.Size;
                if (visible) _layout.Glyphs.push_back(drawn);
                pen.x += glyph.Advance * drawn.Size;
            }
            pen.x = next;
        }
        _layout.EndX = pen.x;
    }

    const TextSettings& _settings;
    const glm::vec2 _size;
    const Font& _font;
    const MarkedText _text;
    const int _length;
    std::vector<ShapedGlyph> _glyphs;
    std::vector<Unit> _units;
    std::vector<LineStart> _starts;
    std::vector<Row> _rows;
    TextLayout _layout;

    // How far placing has come.
    size_t _style = 0, _glyph = 0;
    int _place = 0;
};

}

TextLayout TextLayout::Make(std::u16string_view text, const TextSettings& settings, glm::vec2 size) {
    return Composer(text, settings, size).Compose();
}

TextLayout TextLayout::Make(std::string_view text, const TextSettings& settings, glm::vec2 size) {
    return Make(ToUtf16(text), settings, size);
}

TextLayout TextLayout::MakeFitting(std::string_view written, TextSettings settings, glm::vec2 size) {
    const std::u16string text = ToUtf16(written);
    const auto fits = [&](const TextLayout& layout) {
        return layout.VisibleCharacters == int(layout.Characters.size()) &&
               (settings.Wrap || size.x <= 0 || layout.PreferredWidth <= size.x * settings.Scale + c_hair);
    };
    const TextLayout whole = Make(text, settings, size);
    TextLayout layout = whole;
    const float smallest =
        std::max(settings.FontSize * c_mostShrunk, std::min(settings.FontSize, c_smallestSize));
    while (!fits(layout) && settings.FontSize > smallest) {
        settings.FontSize = std::max(settings.FontSize - 2, smallest);
        layout = Make(text, settings, size);
    }
    if (!fits(layout)) {
        // Only before a character that has a width of its own, so never inside a pair or a tag.
        std::vector<size_t> ends{0};
        for (size_t i = 1; i < text.size(); ++i)
            if (layout.Characters[i].Width > 0) ends.push_back(i);
        const auto cutAt = [&](size_t end) { return Make(text.substr(0, end) + u'…', settings, size); };
        layout = cutAt(*(
            std::partition_point(ends.begin() + 1, ends.end(), [&](size_t end) { return fits(cutAt(end)); }) -
            1));
    }
    layout.PreferredWidth = whole.PreferredWidth;
    layout.PreferredHeight = whole.PreferredHeight;
    return layout;
}

float TextLayout::CaretX(int character) const {
    return character >= 0 && character < int(Characters.size()) ? Characters[size_t(character)].X : EndX;
}

int TextLayout::LineOf(int character) const {
    const auto after = std::ranges::upper_bound(Lines, character, {}, &TextLine::First);
    return std::max(0, int(after - Lines.begin()) - 1);
}

}
