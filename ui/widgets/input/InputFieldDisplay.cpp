/*
 * Chooses which part of the text is shown, draws caret, selection and composition underline behind
 * it, and turns presses and drags into text positions. UpdateLabel lays out the text together with
 * an open composition into _whole, moves the window from _drawStart to _drawEnd until the caret
 * lies in it, and hands only that part to the text component. Code that reads the component's own
 * layout therefore has to add or subtract _drawStart. The mesh follows later, after layout,
 * through MarkGeometryAsDirty and UpdateGeometry. Pointer methods only move _anchor and _focus,
 * which the next drawing reads.
 */
#include <cmath>

#include "platform/core/GiveBack.h"
#include "platform/core/Text.h"
#include "platform/core/Waits.h"
#include "platform/drawing/Camera.h"
#include "platform/frame/Clock.h"
#include "platform/text/Signs.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Rectangle.h"
#include "ui/widgets/input/InputField.h"

namespace Tovanel::UI::Utility {

namespace {

// Between two steps of a selection that is dragged out of the field.
constexpr double SidewaysSeconds = 0.05, LineSeconds = 0.1;
constexpr float UnderlineHeight = 3;

// Gives -1 for a layout without lines; LineAt does not check its index, so callers have to stay in
// range.
int LastLine(const TextLayout& layout) { return int(layout.Lines.size()) - 1; }
const TextLine& LineAt(const TextLayout& layout, int line) { return layout.Lines[size_t(line)]; }

// The last position on a line at which a caret still belongs to it. With lines that begin at 0 and
// 6 this is 5 for the first, since 6 already counts to the second. On the last line it is the
// text's length, one past the last character.
int LineEnd(const TextLayout& layout, int line) {
    return line < LastLine(layout) ? LineAt(layout, line + 1).First - 1 : int(layout.Characters.size());
}

// Heights grow upwards, so the bottom is Top less Height. The last line gets its leading back, as
// no line follows that would need the gap.
float LineBottom(const TextLayout& layout, int line) {
    const TextLine& at = LineAt(layout, line);
    return at.Top - at.Height + (line == LastLine(layout) ? at.Leading : 0);
}

float WidthOf(const TextLayout& layout, int character) { return layout.Characters[size_t(character)].Width; }

}

void InputField::UpdateLabel() {
    // A call that comes back in while the label is being updated returns at once. Without a text
    // component the flag is not touched, so it cannot stay set.
    if (!_textComponent || std::exchange(_updatingLabel, true)) return;
    const GiveBack done([this] { _updatingLabel = false; });
    // The composition is not part of _text yet; it is only shown at the anchor.
    std::u16string shown = Units().insert(size_t(Clamped(_anchor)), _composition);
    // Masked unit for unit, so positions in the shown text stay those of the real one.
    if (_inputType == InputType::Password) shown.assign(shown.size(), AsteriskChar());
    if (_placeholder) _placeholder->SetEnabled(shown.empty());
    // Without focus the window is opened to the full text; the caret then counts as 0.
    if (!IsFocused()) {
        _drawStart = 0;
        _drawEnd = int(shown.size());
    }

    TextSettings settings = _textComponent->Settings();
    settings.Outside = true;
    _whole = TextLayout::Make(shown, settings, _textComponent->GetRectangle().Size());
    const int length = int(shown.size()),
              caret = IsFocused() ? std::min(SelectionFocusPosition(), length) : 0;
    // The text may have become shorter since the last call, and the window must not reach past its
    // end.
    _drawStart = std::min(_drawStart, length);
    _drawEnd = std::min(_drawEnd, length);
    if (MultiLine()) {
        KeepInLines(caret);
    } else {
        KeepInLine(caret);
    }
    _drawStart = PlaceBeside(shown, _drawStart - 1, 1);
    // A line feed at the end would begin a line more.
    if (_drawEnd < length && _drawEnd > _drawStart && shown[size_t(_drawEnd) - 1] == '\n') --_drawEnd;
    SetCaretVisible();
    // The start was moved after the window was chosen and may lie behind the end, hence the floor
    // of 0.
    _textComponent->SetText(
        ToUtf8(shown.substr(size_t(_drawStart), size_t(std::max(_drawEnd - _drawStart, 0)))));
    MarkGeometryAsDirty();
}

// Keeps the window where it is if it can. A caret beyond its end makes the window end there and
// fill backwards; otherwise it begins at the old start or at the caret, whichever is first, and
// fills forwards. With characters 10 wide, room for 35, a window of 0 to 3 and the caret at 5, the
// start goes back to 2 and the remaining 5 hold no further character, so 2 to 5 is shown.
void InputField::KeepInLine(int caret) {
    // Layout widths are in pixels, the rectangle in canvas units.
    float room = _textComponent->GetRectangle().Width() * _textComponent->PixelsPerUnit();
    if (caret > _drawEnd || (caret == _drawEnd && _drawStart > 0)) {
        _drawStart = _drawEnd = caret;
        while (_drawStart > 0 && WidthOf(_whole, _drawStart - 1) <= room)
            room -= WidthOf(_whole, --_drawStart);
    } else {
        _drawEnd = _drawStart = std::min(_drawStart, caret);
    }
    while (_drawEnd < int(_whole.Characters.size()) && WidthOf(_whole, _drawEnd) <= room)
        room -= WidthOf(_whole, _drawEnd++);
}

// Whole lines only.
void InputField::KeepInLines(int caret) {
    const float room = _textComponent->GetRectangle().Height() * _textComponent->PixelsPerUnit();
    const auto fits = [&](int first, int last) {
        return LineAt(_whole, first).Top - LineBottom(_whole, last) <= room;
    };
    int first = _whole.LineOf(std::min(_drawStart, caret)), last = first;
    while (last < LastLine(_whole) && fits(first, last + 1)) ++last;
    if (_whole.LineOf(caret) > last) first = last = _whole.LineOf(caret);
    while (first > 0 && fits(first - 1, last)) --first;
    _drawStart = LineAt(_whole, first).First;
    _drawEnd = last < LastLine(_whole) ? LineAt(_whole, last + 1).First : int(_whole.Characters.size());
}

// Past the first or the last line is that end of the text.
int InputField::InLineBeside(int position, int way) const {
    // Measured in _whole, so the caret can reach lines that are not shown at the moment. It lands
    // on the first place that is not left of the old one: with places at 0, 12 and 24 and the
    // caret at 15, that is 24. A shorter line stops it at its end.
    const int line = _whole.LineOf(position) + way;
    if (line < 0 || line > LastLine(_whole)) return line < 0 ? 0 : Utf16Length(_text);
    int at = LineAt(_whole, line).First;
    while (at < LineEnd(_whole, line) && _whole.CaretX(at) < _whole.CaretX(position)) ++at;
    return at;
}

Color InputField::CaretColor() const {
    return _customCaretColor || !_textComponent ? _caretColor : _textComponent->GetColor();
}

// Starts the blinking anew, so the caret stays visible for half a cycle after each update of the
// label, as while typing.
void InputField::SetCaretVisible() {
    if (!IsFocused()) return;
    _caretVisible = true;
    _blinkStartTime = Clock::UnscaledTime();
}

void InputField::Blink() {
    // The rate is in cycles per second, and the caret shows during the first half of each. At a
    // rate of 2 it is visible after 0.2 seconds (phase 0.4) and hidden after 0.3 (phase 0.6). A
    // rate of 0 or less leaves it on.
    const double phase = std::fmod((Clock::UnscaledTime() - _blinkStartTime) * _caretBlinkRate, 1);
    const bool visible = !(_caretBlinkRate > 0) || phase < 0.5;
    // A selection hides the caret, so a change of phase then needs no new mesh.
    if (std::exchange(_caretVisible, visible) != visible && !HasSelection()) MarkGeometryAsDirty();
}

void InputField::MarkGeometryAsDirty() {
    // Once there is a caret object it is also updated without focus, because that is how its old
    // mesh gets replaced by an empty one.
    if (_caret || IsFocused()) AfterLayout(Bind<&InputField::UpdateGeometry>(this));
}

// Behind the text, in the same place.
void InputField::MakeCaretObject() {
    SceneObject& object = *Create(Object().Name() + " Input Caret", _textComponent->Object().Parent());
    // Siblings are drawn in order, so the first lies behind the text.
    object.MoveToFirst();
    object.SetLayer(Object().Layer());
    object.Add<LayoutElement>()->SetIgnored(true);
    _caret = object.Add<CanvasRenderer>();
    // Presses must reach the field and not end at the caret.
    _caret->SetTakesHits(false);
}

void InputField::UpdateGeometry() {
    if (!ShouldHideMobileInput() || !_textComponent || !IsActiveAndEnabled()) return;
    if (!_caret) MakeCaretObject();
    const Rectangle& text = _textComponent->GetRectangle();
    Rectangle& area = _caret->GetRectangle();
    // Copied at each update, since the mesh is built in the text's own coordinates and fits only
    // while both rectangles agree.
    area.SetAnchors(text.AnchorMin(), text.AnchorMax());
    area.SetPivot(text.Pivot());
    area.SetAnchoredPlace(text.AnchoredPlace());
    area.SetSizeDelta(text.SizeDelta());
    area.Object().SetLocalRotation(text.Object().LocalRotation());
    area.Object().SetLocalScale(text.Object().LocalScale());

    GraphicMesh mesh;
    if (IsFocused()) {
        // Infinite height means the full line, as AddBand takes the smaller of the two. The second
        // band underlines the composition; where both ends are equal, AddBand adds nothing.
        AddBand(mesh, std::min(_anchor, _focus), std::max(_anchor, _focus), _selectionColor, INFINITY);
        AddBand(mesh, _anchor, SelectionAnchorPosition(), CaretColor(), UnderlineHeight);
        AddCaret(mesh);
    }
    _caret->SetMesh(std::move(mesh));
}

void InputField::AddCaret(GraphicMesh& mesh) const {
    const TextLayout& layout = _textComponent->Layout();
    const float scale = _textComponent->PixelsPerUnit();
    // The component's layout holds only the shown part, so its positions begin at _drawStart.
    const int at = std::max(SelectionAnchorPosition() - _drawStart, 0);
    const TextLine& line = LineAt(layout, layout.LineOf(at));
    // A caret behind the last character may not start beyond the right edge of the field.
    const float x = std::min(layout.CaretX(at) / scale, _textComponent->GetRectangle().Own().XMax());
    const Rect caret{x, (line.Top - line.Height) / scale, float(_caretWidth), line.Height / scale};
    if (_caretVisible && !HasSelection()) mesh.AddRect(caret, {}, DrawList::Pack(CaretColor()));

    // The input method shows its candidates beside it.
    const Canvas* const canvas = _textComponent->GetCanvas();
    const auto toScreen = [&](glm::vec2 corner) -> glm::vec2 {
        const glm::vec3 place = _textComponent->Object().ToWorld({corner, 0});
        return canvas && canvas->TouchCamera() ? canvas->TouchCamera()->ToScreen(place) : glm::vec2(place);
    };
    // Told even while the caret is blinked off or a selection hides it, so the candidates keep
    // their place.
    Input::SetCaret(Rect::Between(toScreen(caret.Min()), toScreen(caret.Max())));
}

// Over these characters of each line, from its bottom and at most this high.
void InputField::AddBand(GraphicMesh& mesh, int from, int to, const Color& color, float height) const {
    const TextLayout& layout = _textComponent->Layout();
    const float scale = _textComponent->PixelsPerUnit(), edge = _textComponent->GetRectangle().Own().XMax();
    // The end is exclusive in the arguments and inclusive here. With _drawStart 10, a band from 12
    // to 15 covers the shown characters 2 to 4.
    const int last = std::min(to - _drawStart, int(layout.Characters.size())) - 1;
    for (int first = std::max(from - _drawStart, 0); first <= last;) {
        // One rectangle per line. With lines that begin at 0 and 6, a band over characters 3 to 8
        // becomes 3 to 5 and then 6 to 8. The clamp never goes below first, so the loop moves on
        // in any case.
        const int number = layout.LineOf(first), end = std::clamp(LineEnd(layout, number), first, last);
        const TextLine& line = LineAt(layout, number);
        const float left = layout.CaretX(first) / scale;
        const float right = std::min((layout.CaretX(end) + WidthOf(layout, end)) / scale, edge);
        mesh.AddRect(
            {left, (line.Top - line.Height) / scale, right - left, std::min(line.Height / scale, height)}, {},
            DrawList::Pack(color));
        first = end + 1;
    }
}

glm::vec2 InputField::ScreenToLocal(const glm::vec2& screenPoint) const {
    const Canvas* const canvas = _textComponent ? _textComponent->GetCanvas() : nullptr;
    if (!canvas) return screenPoint;
    // A canvas that needs a camera but has none gives the origin, as does a point that cannot be
    // projected.
    if (!canvas->IsOverlay() && !canvas->TouchCamera()) return {};
    return Platform::ScreenToLocal(_textComponent->GetRectangle(), screenPoint, canvas->TouchCamera())
        .value_or(glm::vec2(0));
}

// A position in the shown text. Points below the last line give its end; in a field of one line
// the height does not matter.
int InputField::CharacterAt(const glm::vec2& place) const {
    const TextLayout& layout = _textComponent->Layout();
    const glm::vec2 point = ScreenToLocal(place) * _textComponent->PixelsPerUnit();
    int line = 0;
    while (MultiLine() && line <= LastLine(layout) &&
           point.y < LineAt(layout, line).Top - LineAt(layout, line).Height)
        ++line;
    if (line > LastLine(layout)) return _drawStart + int(layout.Characters.size());
    // The middle of a character decides: for one from 20 to 30, a point at 24 falls before it and
    // one at 25 behind it.
    int at = LineAt(layout, line).First;
    while (at < LineEnd(layout, line) && point.x >= layout.CaretX(at) + WidthOf(layout, at) / 2) ++at;
    return _drawStart + at;
}

// While a composition is open, shown positions are not those of _text, so the pointer may not move
// the caret.
bool InputField::MayDrag(const PointerEvent& event) const {
    return IsActiveAndEnabled() && IsInteractable() && event.Button == 0 && _textComponent && !_keyboard &&
           _composition.empty();
}

void InputField::OnPointerDown(PointerEvent& event) {
    if (!MayDrag(event)) return;
    // Read before the base class handles the press, which may give the focus.
    const bool hadFocus = IsFocused();
    Selectable::OnPointerDown(event);
    if (Input::HasScreenKeyboard()) return OnSelect();
    // The press that begins an edit of one line leaves all selected.
    if (hadFocus || MultiLine()) MoveTo(CharacterAt(event.Position), false);
    UpdateLabel();
}

void InputField::OnBeginDrag(PointerEvent& event) {
    if (!MayDrag(event)) return;
    _updateDrag = true;
    // The selection begins where the button went down, not where the pointer was when the drag was
    // recognized.
    MoveTo(CharacterAt(event.PressPosition), false);
}

void InputField::OnEndDrag(PointerEvent& event) {
    // Not tied to MayDrag, so a drag also ends in a field that was disabled meanwhile. The
    // scrolling routine sees the flag at its next step.
    if (event.Button == 0) _updateDrag = false;
}

void InputField::OnDrag(PointerEvent& event) {
    if (!MayDrag(event)) return;
    MoveTo(CharacterAt(event.Position), true);
    MarkGeometryAsDirty();
    _dragIsOutside = !_textComponent->GetRectangle().Own().Contains(ScreenToLocal(event.Position));
    // One routine at a time; it holds the event, so the event outlives this call.
    if (_dragIsOutside && !_dragScroll.Running())
        _dragScroll.Start(*this, ScrollWhileOutside(event.shared_from_this()));
}

// Moves the focus end one step at a time for as long as the pointer stays outside, even if it
// rests and no further OnDrag comes. UpdateLabel then brings the window after it.
Routine<> InputField::ScrollWhileOutside(std::shared_ptr<PointerEvent> event) {
    while (_updateDrag && _dragIsOutside && _textComponent) {
        const Rect area = _textComponent->GetRectangle().Own();
        const glm::vec2 point = ScreenToLocal(event->Position);
        if (MultiLine()) {
            // 1 below the field, -1 above it, and 0 if the pointer has only left it sideways; the
            // routine then waits without moving.
            if (const int way = (point.y < area.YMin()) - (point.y > area.YMax())) MoveByLine(way, true);
        } else if (const int way = (point.x > area.XMax()) - (point.x < area.XMin())) {
            MoveSideways(way, true, false);
        }
        UpdateLabel();
        co_await RealSeconds(MultiLine() ? LineSeconds : SidewaysSeconds);
    }
}

SizeWish InputField::Wish(int axis) {
    if (!_textComponent) return {.Min = 0, .Preferred = 0};
    // The height depends on how the text wraps, so it is measured at the present width.
    const float width = axis ? _textComponent->GetRectangle().Width() : 0;
    const TextLayout layout = TextLayout::Make(_text, _textComponent->Settings(), {width, 0});
    return {.Min = 0,
            .Preferred =
                (axis ? layout.PreferredHeight : layout.PreferredWidth) / _textComponent->PixelsPerUnit()};
}

}
