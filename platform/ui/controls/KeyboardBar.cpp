/*
 * Draws a keyboard's text along the bottom of the screen, with caret, selection and what the input
 * method has not finished. Make builds the canvas with a panel, a window that masks and the lines
 * that move behind it. OnLateUpdate then copies the keyboard's state into the text, fits the
 * heights and places the marks and the caret, in that order, since each step reads the layout or
 * size that an earlier one has set. The keyboard owns text and caret; a press only sends it a new
 * selection.
 */
#include "platform/ui/controls/KeyboardBar.h"

#include <algorithm>
#include <cmath>

#include "platform/core/Text.h"
#include "platform/frame/Clock.h"
#include "platform/scene/Scene.h"
#include "platform/system/Device.h"
#include "platform/text/PlainText.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "platform/ui/Mask.h"
#include "platform/ui/controls/ScreenKeyboard.h"

namespace Platform {

namespace {

constexpr float EdgeWidth = 40, MostHeight = 500, UnderlineHeight = 4;
constexpr Color PaperColor{0.97f, 0.97f, 0.95f, 1}, InkColor{0.13f, 0.13f, 0.16f, 1},
    MarkedColor{0.66f, 0.81f, 1, 1};

template <class T>
T& AddTo(Rectangle& parent, const char* name) {
    return *Create(name, &parent.Object())->Add<T>();
}

// Anchor and pivot are the parent's and the mark's upper left corners, so Cover can place it with
// the layout's own coordinates, where y falls from line to line.
Image& AddMark(Rectangle& parent, const Color& color) {
    Image& mark = AddTo<Image>(parent, "Mark");
    mark.SetColor(color);
    mark.SetTakesHits(false);
    mark.GetRectangle().SetAnchors({0, 1}, {0, 1});
    mark.GetRectangle().SetPivot({0, 1});
    return mark;
}

}

KeyboardBar* KeyboardBar::Make(ScreenKeyboard& keyboard) {
    SceneObject& object = *Create("ScreenKeyboard");
    KeepAcrossScenes(object);
    Canvas& canvas = *object.Add<Canvas>();
    canvas.sortingOrder = INT32_MAX;
    object.Add<CanvasScaler>();

    Image& panel = AddTo<Image>(*object.Get<Rectangle>(), "Panel");
    panel.SetColor(PaperColor);
    KeyboardBar& bar = *object.Add<KeyboardBar>();
    bar._keyboard = &keyboard;
    bar._panel = &panel.GetRectangle();
    bar._panel->SetAnchors({0, 0}, {1, 0});
    bar._panel->SetPivot({0.5f, 0});
    bar._panel->SetSizeDelta({0, 0});
    bar._window = &AddTo<Rectangle>(*bar._panel, "Window");
    bar._window->SetAnchors({0, 0}, {1, 1});
    // What the screen has beyond the safe area's yMax widens the lower margin, in units of the
    // canvas. With a screen 2400 high, a yMax of 2340 and 2 pixels per unit it is 30, and the
    // margin 70.
    const float safe = (float(Device::ScreenHeight()) - Device::SafeArea().yMax) / canvas.PixelsPerUnit();
    bar._window->SetOffsetMin({EdgeWidth, EdgeWidth + safe});
    bar._window->SetOffsetMax({-EdgeWidth, -EdgeWidth});
    bar._window->Object().Add<Mask>();

    bar._lines = &AddTo<Rectangle>(*bar._window, "Lines");
    // Hangs from the window's upper edge and grows downward, so that ShowCaret need only lift it.
    bar._lines->SetAnchors({0, 1}, {1, 1});
    bar._lines->SetPivot({0, 1});
    bar._lines->SetSizeDelta({0, 0});
    bar._text = &AddTo<PlainText>(*bar._lines, "Text");
    bar._text->SetFontSize(44);
    bar._text->SetColor(InkColor);
    bar._text->SetTakesHits(false);
    bar._text->GetRectangle().SetAnchors({0, 0}, {1, 1});
    bar._text->GetRectangle().SetPivot({0, 1});
    bar._text->GetRectangle().SetSizeDelta({0, 0});
    bar._caret = &AddMark(*bar._lines, InkColor);
    // Fills in text and heights at once rather than at the next late update. It reads the keyboard
    // and all the parts, so it must come last.
    bar.OnLateUpdate();
    return &bar;
}

bool KeyboardBar::Contains(const glm::vec2& screen) const {
    // The qualified name reaches the free function, which this method's own name hides.
    return Platform::Contains(*_panel, screen, nullptr);
}

// Puts the unfinished text in at the caret: "abc" with the caret at 1 and "xy" unfinished gives
// "axybc". A secure text has one star for each 16-bit unit, so that places in it are the same as
// in the real text.
std::u16string KeyboardBar::ShownText(std::string_view unfinished) const {
    std::u16string shown = _keyboard->_text;
    shown.insert(size_t(_keyboard->_caret), ToUtf16(unfinished));
    return _keyboard->_options.Secure ? std::u16string(shown.size(), u'*') : shown;
}

void KeyboardBar::OnLateUpdate() {
    std::pair<int, std::u16string> now{_keyboard->_caret, ShownText(Input::Composition())};
    // A change of caret or text starts the blinking anew, with the caret on.
    if (_seen != now) {
        _seen = std::move(now);
        _moved = Clock::UnscaledTime();
    }
    _text->SetText(ToUtf8(_seen.second));
    _lines->SetHeight(_text->PreferredHeight());
    // The window's margins above and below, which come on top of the text's height. With 80 of
    // them, a text 700 high gives a panel of 580 and a window of 500.
    const float around = _window->OffsetMin().y - _window->OffsetMax().y;
    _panel->SetHeight(std::min(_text->PreferredHeight(), MostHeight) + around);
    ShowSelection();
    ShowCaret();
}

// The range must lie within one line, for only the line of its start is looked up. The layout is
// in pixels, hence the division by the scale. An empty range gets a width of 0, which ShowCaret
// then replaces.
void KeyboardBar::Cover(Image& mark, int from, int to) {
    const TextLayout& layout = _text->Layout();
    const TextLine& line = layout.Lines[size_t(layout.LineOf(from))];
    const float scale = _text->PixelsPerUnit();
    const float left = layout.CaretX(from);
    const TextCharacter last = to > from ? layout.Characters[size_t(to) - 1] : TextCharacter{left, 0};
    Rectangle& area = mark.GetRectangle();
    area.SetAnchoredPosition(glm::vec2(left, line.Top) / scale);
    area.SetSize(glm::vec2(last.X + last.Width - left, line.Height) / scale);
}

void KeyboardBar::ShowCaret() {
    const int place = _keyboard->_caret + Utf16Length(Input::Composition());
    Cover(*_caret, place, place);
    Rectangle& area = _caret->GetRectangle();
    area.SetWidth(3);
    // Half a second on, half a second off, and on while it moves.
    _caret->SetEnabled(std::fmod(Clock::UnscaledTime() - _moved, 1.0) < 0.5);

    // What is too high moves up behind its window until the caret is seen.
    const float bottom = area.Height() - area.AnchoredPosition().y, room = _window->Height();
    _lines->SetAnchoredPosition({0, std::max(bottom - room, 0.0f)});
    // Read after the lines have moved, so that the input method gets the place where the caret is
    // really seen.
    const auto corners = area.WorldCorners();
    Input::SetCaret(Rect::Between(corners[0], corners[2]));
}

// What the input method has not finished is underlined; it will take the place of the selection.
void KeyboardBar::ShowSelection() {
    const int unfinished = Utf16Length(Input::Composition());
    const ScreenKeyboard::Range selection =
        unfinished ? ScreenKeyboard::Range{_keyboard->_caret, unfinished} : _keyboard->Selection();
    const TextLayout& layout = _text->Layout();
    size_t count = 0;
    // One mark for each line that the range touches. With lines that begin at 0, 5 and 10, a range
    // from 3 to 12 gives 3 to 5, 5 to 10 and 10 to 12.
    for (int from = selection.Start, end = from + selection.Length; from < end; ++count) {
        const auto next = size_t(layout.LineOf(from)) + 1;
        const int to = next < layout.Lines.size() ? std::min(end, layout.Lines[next].First) : end;
        if (count == _marks.size()) {
            _marks.emplace_back(&AddMark(*_lines, MarkedColor));
            // Drawn before its siblings, so that it lies behind the text.
            _marks.back()->Object().MoveToFirst();
        }
        Image& mark = *_marks[count];
        Cover(mark, from, to);
        mark.SetColor(unfinished ? InkColor : MarkedColor);
        if (Rectangle& area = mark.GetRectangle(); unfinished) {
            // Lowers the mark's top until only the underline's height is left above the line's
            // lower edge: in a line of 50 by 46.
            area.SetAnchoredPosition(area.AnchoredPosition() - glm::vec2(0, area.Height() - UnderlineHeight));
            area.SetHeight(UnderlineHeight);
        }
        from = to;
    }
    // Marks left over from a longer selection stay for later use and are only switched off.
    for (size_t i = 0; i < _marks.size(); ++i) _marks[i]->SetEnabled(i < count);
}

void KeyboardBar::OnPointerDown(PointerEvent& event) {
    const auto place = ScreenToLocal(_text->GetRectangle(), event.Position, nullptr);
    if (!place) return;
    const TextLayout& layout = _text->Layout();
    // The text's pivot is its upper left corner, so y is 0 at the top and negative below, as the
    // lines' Top is.
    const glm::vec2 at = *place * _text->PixelsPerUnit();
    size_t line = 0;
    while (line + 1 < layout.Lines.size() && at.y < layout.Lines[line + 1].Top) ++line;
    _keyboard->SetSelection({NearestIn(line, at.x), 0});
}

int KeyboardBar::NearestIn(size_t line, float x) const {
    const TextLayout& layout = _text->Layout();
    const int first = layout.Lines[line].First;
    // The place at the next line's start belongs to that line, so this one ends a place earlier.
    // The last line also has the place behind its last character.
    const int end =
        line + 1 < layout.Lines.size() ? layout.Lines[line + 1].First - 1 : int(layout.Characters.size());
    int nearest = first;
    for (int i = first; i <= end; ++i)
        if (std::abs(layout.CaretX(i) - x) < std::abs(layout.CaretX(nearest) - x)) nearest = i;
    return nearest;
}

// The unfinished text is taken out first, so that places in the layout are places in the
// keyboard's own text. The next late update puts it back.
int KeyboardBar::InLineBeside(int place, int way) {
    _text->SetText(ToUtf8(ShownText({})));
    const TextLayout& layout = _text->Layout();
    const int line = layout.LineOf(place) + way;
    if (line < 0) return 0;
    if (line >= int(layout.Lines.size())) return int(layout.Characters.size());
    return NearestIn(size_t(line), layout.CaretX(place));
}

}
