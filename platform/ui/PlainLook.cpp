/*
 * Builds a simple look from plates, labels and columns. Dress is hooked into PlainTemplate and
 * walks down an object with DressPart, which gives each bare part a rectangle and a look by the
 * components it finds, before the top itself becomes a screen or a row. The MakePlain methods
 * create the children that a control works with and keep pointers to them in its fields. A
 * rectangle is the sign that a part is drawn already, so controls that have made theirs before
 * Dress comes keep their look.
 */
#include "platform/drawing/Renderer.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/GetOrAdd.h"
#include "platform/text/PlainText.h"
#include "platform/text/RichText.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "platform/ui/LayoutGroup.h"
#include "platform/ui/Mask.h"
#include "platform/ui/controls/ScrollView.h"
#include "platform/ui/controls/Slider.h"
#include "platform/ui/controls/Toggle.h"
#include "platform/ui/controls/VirtualList.h"
#include "platform/ui/touch/PointerEvent.h"

// How screens look that nobody has drawn yet: every part below the other, with its name.
namespace Platform {

namespace {

constexpr Color s_screen{0.08f, 0.1f, 0.16f, 0.95f}, s_panel{1, 1, 1, 0.08f}, s_plate{0.24f, 0.36f, 0.58f, 1},
    s_picture{0.55f, 0.6f, 0.68f, 1}, s_ink{0.94f, 0.95f, 1, 1};

// With its anchors in the corners of the parent and nothing added to the size, the rectangle
// follows the parent.
void Stretch(SceneObject& object) {
    Rectangle& area = GetOrAdd<Rectangle>(object);
    area.SetAnchors({0, 0}, {1, 1});
    area.SetSizeDelta({0, 0});
}

Image& AddPlate(SceneObject& object, const Color& color) {
    Image& plate = *object.Add<Image>();
    plate.SetColor(color);
    return plate;
}

void Name(SceneObject& object) {
    SceneObject& label = *PlainTemplate::MakeChild(object, "Label");
    Stretch(label);
    PlainText& text = *label.Add<PlainText>();
    text.SetText(object.Name());
    text.SetFontSize(32);
    text.SetColor(s_ink);
    text.SetAnchor(TextAnchor::MiddleCenter);
    // The label covers its whole object and would otherwise take the hits meant for that.
    text.SetTakesHits(false);
}

void Arrange(SceneObject& object, float padding) {
    ColumnLayout& column = GetOrAdd<ColumnLayout>(object);
    column.padding = {padding, padding, padding, padding};
    column.spacing = 12;
    column.alignment = TextAnchor::UpperCenter;
}

// Parts that are switched off count too, so a screen that starts hidden is recognised.
bool IsForCanvas(const SceneObject& object) {
    return object.GetBelow<Graphic>(Inactive::Include) || object.GetBelow<Canvas>(Inactive::Include) ||
           object.GetBelow<Rectangle>(Inactive::Include) ||
           object.GetBelow<TakesPointerDown>(Inactive::Include) ||
           object.GetBelow<TakesPointerClick>(Inactive::Include);
}

// Whether the part has a rectangle is asked before one is added, or every part would look drawn.
// Children come first, so a label made further down is not itself dressed.
void DressPart(SceneObject& part) {
    // Widgets have drawn themselves.
    const bool isDrawn = part.Get<Rectangle>();
    GetOrAdd<Rectangle>(part);
    // A child with a rectangle is passed over with all that is below it. So only the part where
    // the walk begins can be drawn already, and its bare children are still dressed.
    for (SceneObject* child : part.Children())
        if (!child->Get<Rectangle>()) DressPart(*child);
    if (isDrawn) return;

    if (TextElement* const text = part.Get<TextElement>()) {
        // Text that was set stays; only an empty one shows the name of its object.
        if (text->Text().empty()) text->SetText(part.Name());
        text->SetColor(s_ink);
        if (auto* const plain = part.Get<PlainText>()) plain->SetFontSize(36);
        if (auto* const rich = part.Get<RichText>()) rich->SetFontSize(48);
    } else if (part.Get<Graphic>()) {
        part.Get<Graphic>()->SetColor(s_picture);
        GetOrAdd<Rectangle>(part).SetSize({96, 96});
    } else if (part.Get<TakesPointerClick>() || part.Get<TakesPointerDown>()) {
        AddPlate(part, s_plate);
        // Returns early because the new label is now a child, and the last step would put it into
        // a column. The preferred size tells the column above how much room to give.
        if (part.ChildCount() == 0) {
            Name(part);
            GetOrAdd<LayoutElement>(part).SetPreferred({400, 88});
            return;
        }
    }
    // A layout group that is there already is kept, whichever kind it is.
    if (part.ChildCount() > 0 && !part.Get<LayoutGroup>()) Arrange(part, 12);
}

void Dress(SceneObject& top, bool isRow) {
    if (!IsForCanvas(top)) return;
    // Only the canvases are dressed, each from its own object; the top gets neither a rectangle
    // nor a plate.
    if (top.GetBelow<Renderer>(Inactive::Include)) {
        // It stands in the world and carries canvases.
        for (const Canvas* canvas : top.GetAllBelow<Canvas>(Inactive::Include)) DressPart(canvas->Object());
        return;
    }
    DressPart(top);
    if (top.Get<Canvas>()) GetOrAdd<CanvasScaler>(top);
    // Has to come after DressPart, which would take the plate for a picture, recolour it and make
    // it 96 by 96. A top that takes clicks may have its plate from there and keeps it.
    if (!top.Get<Graphic>()) AddPlate(top, isRow ? s_panel : s_screen);
    Arrange(top, isRow ? 12 : 40);
    Rectangle& area = GetOrAdd<Rectangle>(top);
    if (!isRow) return Stretch(top);
    // A row spans the width of its parent. Its height of 100 holds until FitToContents, which by
    // default fits the height alone, sets it from the column.
    area.SetAnchors({0, 1}, {1, 1});
    area.SetSizeDelta({0, 100});
    GetOrAdd<FitToContents>(top);
}

// The variable exists only so that its initialiser sets the hook at program start, before anybody
// calls for it by name.
const bool s_dresses = (PlainTemplate::Dress = &Dress, true);

}

void Toggle::MakePlain(PlainTemplate&) {
    AddPlate(Object(), s_plate);
    GetOrAdd<Rectangle>(Object()).SetSize({400, 72});
    Name(Object());
    // The check is a square of 48, 12 from the left edge, and _check points to its image, not to
    // its rectangle.
    SceneObject& check = *PlainTemplate::MakeChild(Object(), "Check");
    GetOrAdd<Rectangle>(check).SetInset(Edge::Left, 12, 48);
    GetOrAdd<Rectangle>(check).SetHeight(48);
    _check = &AddPlate(check, s_ink);
}

void Slider::MakePlain(PlainTemplate&) {
    AddPlate(Object(), s_panel);
    GetOrAdd<Rectangle>(Object()).SetSize({600, 64});
    SceneObject& fill = *PlainTemplate::MakeChild(Object(), "Fill");
    Stretch(fill);
    AddPlate(fill, s_plate);
    _fill = fill.Get<Rectangle>();
    SceneObject& handle = *PlainTemplate::MakeChild(Object(), "Handle");
    Stretch(handle);
    AddPlate(handle, s_ink);
    _handle = handle.Get<Rectangle>();
    // Comes after Stretch, which sets the size delta to 0. The 24 is added to whatever width the
    // anchors span.
    _handle->SetSizeDelta({24, 0});
}

void ScrollBar::MakePlain(PlainTemplate&) {
    AddPlate(Object(), s_panel);
    GetOrAdd<Rectangle>(Object()).SetSize({16, 200});
    SceneObject& handle = *PlainTemplate::MakeChild(Object(), "Handle");
    // Until its rectangle is changed the handle covers the whole bar.
    Stretch(handle);
    AddPlate(handle, s_ink);
    _handle = handle.Get<Rectangle>();
}

void ScrollView::MakePlain(PlainTemplate&) {
    AddPlate(Object(), s_panel);
    GetOrAdd<Mask>(Object());
    GetOrAdd<Rectangle>(Object()).SetSize({600, 600});
    LayoutElement& element = GetOrAdd<LayoutElement>(Object());
    // The -1 leaves the width without an opinion. In a column the view asks for a height of 600,
    // can be pressed down to 200 and takes a share of what is left.
    element.SetMin({-1, 200});
    element.SetPreferred({-1, 600});
    element.SetFlexible({1, 1});
    SceneObject& inside = *PlainTemplate::MakeChild(Object(), "Content");
    content = &GetOrAdd<Rectangle>(inside);
    content->SetAnchors({0, 1}, {1, 1});
    // With the pivot on the edge where the anchors lie, the content keeps that edge in place when
    // its height changes.
    content->SetPivot({0.5f, 1});
    content->SetSizeDelta({0, 0});
}

void VirtualList::MakePlain(PlainTemplate&) {
    // A ScrollView that is there already is kept as it is; otherwise a new one is added and handed
    // on to be filled.
    if (Object().Get<ScrollView>()) return;
    PlainTemplate().FillAll(*Object().Add<ScrollView>());
}

}
