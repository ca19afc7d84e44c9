/*
 * Registers the words of templates, most with a function that adds the component they need and one
 * that reads the authored value into it. Words of place and size meet in AreaOf(), which finds or
 * makes the rectangle, and lengths in SetLength(), which keeps rectangle, layout element and
 * fitting in step. Readers such as those of "grow" and "picture" use what their adder left without
 * a check, so the adder has to run first. Imply() gives a rectangle to objects that need one
 * without having been given a word for it.
 */
#include "platform/scene/ComponentFields.h"
#include "platform/scene/GetOrAdd.h"
#include "platform/scene/ShortForm.h"
#include "platform/text/TextElement.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/LayoutGroup.h"
#include "platform/ui/Mask.h"
#include "platform/ui/Plate.h"
#include "platform/ui/Rectangle.h"

// The words by which templates place and fill what stands on a canvas.
namespace Platform {

namespace {

// A new one fills its parent.
Rectangle& AreaOf(SceneObject& object) {
    if (Rectangle* const known = object.Get<Rectangle>()) return *known;
    Rectangle& area = *object.Add<Rectangle>();
    area.SetAnchors({0, 0}, {1, 1});
    // A new rectangle has a difference of 100 by 100, which would make it that much larger than
    // its parent.
    area.SetSizeDelta({0, 0});
    return area;
}

void AddArea(SceneObject& object, const JsonValue&) { AreaOf(object); }

void Imply(SceneObject& object) {
    if (object.Get<Rectangle>()) return;
    const auto isOnCanvas = [](const SceneObject* child) {
        return child->Get<Rectangle>() && !child->Get<Canvas>();
    };
    const bool needsOne =
        object.Get<Graphic>() || object.Get<WishesSize>() || object.Get<Mask>() || object.Get<CanvasGroup>();
    // An object that merely holds parts gets a rectangle if it sits at its parent's origin.
    // Children with a canvas of their own do not count.
    const bool holdsSome =
        object.LocalPosition() == glm::vec3(0) && std::ranges::any_of(object.Children(), isOnCanvas);
    if (needsOne || holdsSome) AreaOf(object);
}

template <class T>
T Value(const JsonValue& from, AuthoredReader& reader) {
    // A value the reader does not write stays at the default of its type.
    T value{};
    reader.Read(from, value);
    return value;
}

bool IsStretched(const Rectangle& area, int axis) { return area.AnchorMin()[axis] != area.AnchorMax()[axis]; }

// Gives up being stretched, and hangs where its pivot is.
void Hang(Rectangle& area, int axis) {
    // The size difference is left as it is and from here on means the whole length, so after a
    // stretched state the caller has to set it.
    glm::vec2 min = area.AnchorMin(), max = area.AnchorMax();
    min[axis] = max[axis] = area.Pivot()[axis];
    area.SetAnchors(min, max);
}

// The top of a template may come to stand in a row or column.
void Float(SceneObject& object) {
    if (!object.Parent() || object.Parent()->Get<LayoutGroup>())
        GetOrAdd<LayoutElement>(object).SetIgnored(true);
}

void ReadFill(SceneObject& object, const JsonValue& from, AuthoredReader& reader) {
    const auto inset = Value<Padding>(from, reader);
    Rectangle& area = AreaOf(object);
    area.SetAnchors({0, 0}, {1, 1});
    // With the anchors in the parent's corners, offsets are distances from its sides, negative at
    // the right and top. Insets of 10 left and 20 right give 10 and -20, a difference of -30, and
    // 270 in a parent of 300.
    area.SetOffsetMin({inset.left, inset.bottom});
    area.SetOffsetMax({-inset.right, -inset.top});
    Float(object);
    // Fitting to the contents would compete with filling the parent.
    if (FitToContents* const fit = object.Get<FitToContents>()) fit->width = fit->height = false;
}

void SetLength(SceneObject& object, int axis, const JsonValue& from, AuthoredReader& reader) {
    std::string word;
    const bool fits = from.Get(word) && word == "fit";
    const float length = fits ? 0 : Value<float>(from, reader);
    Rectangle& area = AreaOf(object);
    // Must come before the size: while stretched, a width of 80 would mean 80 more than the
    // parent.
    if (IsStretched(area, axis)) Hang(area, axis);
    glm::vec2 size = area.SizeDelta();
    size[axis] = length;
    area.SetSizeDelta(size);
    if (object.Get<WishesSize>()) GetOrAdd<LayoutElement>(object).SetFixed(axis, fits ? -1 : length);
    // The height is switched off on a new one, so that a fitting width does not bring a fitting
    // height along.
    if (fits && !object.Get<FitToContents>()) object.Add<FitToContents>()->height = false;
    // Runs for plain numbers too: a given length ends the fitting in its own direction and leaves
    // the other as it was.
    if (FitToContents* const fit = object.Get<FitToContents>()) (axis ? fit->height : fit->width) = fits;
}

template <int axis>
void ReadLength(SceneObject& object, const JsonValue& from, AuthoredReader& reader) {
    // The other way it takes what a row or column gives it.
    if (!object.Get<WishesSize>() && IsStretched(AreaOf(object), 1 - axis))
        object.Add<LayoutElement>()->SetMin({0, 0});
    SetLength(object, axis, from, reader);
}

void ReadSize(SceneObject& object, const JsonValue& from, AuthoredReader& reader) {
    if (!from.IsList() || from.Size() != 2) return reader.Fail("a width and a height were expected");
    for (const int axis : {0, 1}) SetLength(object, axis, from.Element(size_t(axis)), reader);
}

void ReadAt(SceneObject& object, const JsonValue& from, AuthoredReader& reader) {
    if (from.IsList() && from.Size() != 3) return reader.Fail("a place and two distances were expected");
    const int place = int(Value<TextAnchor>(from.IsList() ? from.Element(0) : from, reader));
    // Places count along rows of three from the top. Place 5 is column 2 of row 1, which gives the
    // pivot 1, 0.5.
    const glm::vec2 pivot{float(place % 3) / 2, 1 - float(place / 3) / 2};
    // From the middle the distances go to the right and down.
    glm::vec2 position{pivot.x == 1 ? -1 : 1, pivot.y == 0 ? 1 : -1};
    Rectangle& area = AreaOf(object);
    // Read before the pivot changes, as the offset is reckoned from the pivot. Hang() in turn
    // needs the new pivot to be set.
    const glm::vec2 min = area.OffsetMin();
    area.SetPivot(pivot);
    for (const int axis : {0, 1}) {
        position[axis] *= from.IsList() ? Value<float>(from.Element(size_t(axis) + 1), reader) : 0;
        if (IsStretched(area, axis)) {
            // A stretched direction keeps its sides where they were: the position just makes up
            // for the new pivot, and the distance has no effect.
            position[axis] = min[axis] + area.SizeDelta()[axis] * pivot[axis];
        } else {
            Hang(area, axis);
        }
    }
    area.SetAnchoredPosition(position);
    Float(object);
}

void AddElement(SceneObject& object, const JsonValue&) { GetOrAdd<LayoutElement>(object); }
void ReadGrow(SceneObject& object, const JsonValue& from, AuthoredReader& reader) {
    object.Get<LayoutElement>()->SetGrowth(Value<float>(from, reader));
    // Takes back what Float() may have set, since an ignored element could not grow in its row or
    // column.
    object.Get<LayoutElement>()->SetIgnored(false);
}

template <class Line>
void AddLine(SceneObject& object, const JsonValue&) {
    // An existing layout is kept. If it is of the other kind, ReadLine() does not find its own and
    // reports that.
    if (object.Get<LayoutGroup>()) return;
    // What stands side by side is mostly of different heights.
    object.Add<Line>()->alignment =
        std::is_same_v<Line, RowLayout> ? TextAnchor::MiddleLeft : TextAnchor::UpperCenter;
}
template <class Line>
void ReadLine(SceneObject& object, const JsonValue& from, AuthoredReader& reader) {
    Line* const line = object.Get<Line>();
    if (line) {
        reader.Read(from, line->spacing);
    } else {
        reader.Fail("it has another layout already");
    }
}

void ReadPadding(SceneObject& object, const JsonValue& from, AuthoredReader& reader) {
    LayoutGroup* const group = object.Get<LayoutGroup>();
    if (group) {
        reader.Read(from, group->padding);
    } else {
        reader.Fail("only a row, a column or a grid has a padding");
    }
}

void ReadAlign(SceneObject& object, const JsonValue& from, AuthoredReader& reader) {
    // On an object with both, the layout wins and the text keeps its anchor.
    if (LayoutGroup* const group = object.Get<LayoutGroup>()) return reader.Read(from, group->alignment);
    TextElement* const text = object.Get<TextElement>();
    if (text) {
        text->SetAnchor(Value<TextAnchor>(from, reader));
    } else {
        reader.Fail("there is no layout or text to align");
    }
}

// Its own image or, of a part, its icon's.
Image* ImageOf(SceneObject& object) {
    if (Image* const own = object.Get<Image>()) return own;
    // Inactive icons are searched too, because ReadPicture() switches on the one it fills.
    for (Image* image : object.GetAllBelow<Image>(Inactive::Include))
        if (image->Object().Name() == "Icon") return image;
    return nullptr;
}

void AddPicture(SceneObject& object, const JsonValue&) {
    if (!ImageOf(object)) object.Add<Image>()->SetKeepsProportions(true);
}

void ReadPicture(SceneObject& object, const JsonValue& from, AuthoredReader& reader) {
    Image& image = *ImageOf(object);
    std::string address;
    // An empty address clears the sprite and is not looked up as an asset.
    const bool isLeftToCode = from.Get(address) && address.empty();
    image.SetSprite(isLeftToCode ? nullptr : Value<Asset<Sprite>>(from, reader).Shared());
    if (&image.Object() != &object) image.Object().SetActive(true);
}

void ReadColor(SceneObject& object, const JsonValue& from, AuthoredReader& reader) {
    // A plate is a graphic too, so it has to be asked first. Here the word sets its fill, which
    // may be a gradient, and not the colour that tints the whole.
    if (Plate* const plate = object.Get<Plate>()) return plate->SetFill(Value<Shades>(from, reader));
    Graphic* const graphic = object.Get<Graphic>();
    if (graphic) {
        graphic->SetColor(Value<Color>(from, reader));
    } else {
        reader.Fail("there is nothing to colour");
    }
}

// Words without an adder change what other words or components have brought, and fail where there
// is nothing.
const ShortForm::Register s_forms({
    {"column", &AddLine<ColumnLayout>, &ReadLine<ColumnLayout>},
    {"row", &AddLine<RowLayout>, &ReadLine<RowLayout>},
    {"padding", nullptr, &ReadPadding},
    {"align", nullptr, &ReadAlign},
    {"fill", &AddArea, &ReadFill},
    {"size", &AddArea, &ReadSize},
    {"width", &AddArea, &ReadLength<0>},
    {"height", &AddArea, &ReadLength<1>},
    {"at", &AddArea, &ReadAt},
    {"grow", &AddElement, &ReadGrow},
    {"picture", &AddPicture, &ReadPicture},
    {"color", nullptr, &ReadColor},
});
// The comma sets the hook while static values are initialised; the constant exists to carry that
// out.
const bool s_implies = (ShortForm::Imply = &Imply, true);

}

}
