/*
 * Turns the wishes of children into lengths and places, one axis for each call. The base class
 * picks the children that take part and measures the room inside the padding; LineLayout shares
 * out what is left or missing along its line, and GridLayout computes places from the index of a
 * child. Wish and Arrange have to count alike, since the size wished for is later divided here, so
 * both use WishOfChild or CountAlong and LengthOf. Widths must be arranged before heights are
 * asked for, because a grid without a limit counts its columns from its width.
 */
#include "platform/ui/LayoutGroup.h"

#include <algorithm>
#include <cmath>

#include "platform/scene/ComponentFields.h"
#include "platform/ui/Rectangle.h"

namespace Platform {

COMPONENT(RowLayout);
COMPONENT(ColumnLayout);
COMPONENT(GridLayout);

namespace {

float GrowthOf(const Rectangle& child) {
    const LayoutElement* const element = child.Object().Get<LayoutElement>();
    return element && element->IsEnabled() ? element->Growth() : 0;
}

// Whether it is no larger than its contents, also where there is room.
bool Fits(const Rectangle& child, int axis) {
    const FitToContents* const fit = child.Object().Get<FitToContents>();
    return fit && fit->IsEnabled() && (axis ? fit->height : fit->width);
}

}

void Padding::ReadAuthored(const JsonValue& from, AuthoredReader& reader) {
    if (from.IsObject()) return reader.ReadFields(from, *this);
    std::vector<float> n(1);
    if (from.IsList()) {
        reader.Read(from, n);
    } else {
        reader.Read(from, n[0]);
    }
    // The empty list is refused before it could be a divisor, and three numbers fail because they
    // do not divide 4. Fewer than four wrap round: [10, 20] gives 10 left and right, 20 at the top
    // and bottom.
    if (n.empty() || 4 % n.size()) return reader.Fail("one, two or four numbers were expected");
    *this = {.left = n[0], .right = n[2 % n.size()], .top = n[1 % n.size()], .bottom = n[3 % n.size()]};
}

void LayoutGroup::OnEnabled() { MarkForLayout(Object()); }

// Before the first Arranged the remembered size is empty and equals no size, so a group with a
// rectangle counts as outdated.
bool LayoutGroup::IsOutdated() const {
    const Rectangle* const area = Object().Get<Rectangle>();
    return _arrangedTree != Object().TreeChanges() || (area && _arrangedSize != area->Size());
}

void LayoutGroup::Arranged() {
    _arrangedTree = Object().TreeChanges();
    if (const Rectangle* const area = Object().Get<Rectangle>()) _arrangedSize = area->Size();
}

// Leaves out children that are inactive, have no rectangle or are ignored; a disabled
// LayoutElement cannot ignore.
std::vector<Rectangle*> LayoutGroup::Children() const {
    std::vector<Rectangle*> children;
    const SceneObject& object = Object();
    for (int i = 0; i < object.ChildCount(); ++i) {
        const SceneObject& child = *object.Child(i);
        Rectangle* const area = child.IsActive() ? child.Get<Rectangle>() : nullptr;
        if (!area) continue;
        const LayoutElement* const element = child.Get<LayoutElement>();
        if (!element || !element->IsEnabled() || !element->IsIgnored()) children.push_back(area);
    }
    return children;
}

// Below 0 when the padding is larger than the rectangle.
float LayoutGroup::Inner(int axis) const {
    const Rectangle* const area = Object().Get<Rectangle>();
    return area ? area->Size()[axis] - PaddingOf(axis) : 0;
}

void LayoutGroup::Put(Rectangle& child, int axis, float place, float length) {
    child.SetInset(axis ? Edge::Top : Edge::Left, place, length);
}

SizeWish LineLayout::WishOfChild(const Rectangle& child, int axis) const {
    // Growth and own wishes do not count here. The minimum of 0 lets all shrink alike: four
    // children of 100 in a room of 300 become 75 each.
    if (axis == _along && even > 0) return {0, even, 0};
    SizeWish wish = WishOf(child.Object(), axis);
    const float growth = GrowthOf(child);
    // A child without wishes keeps the size it has.
    if (wish.Preferred < 0 && wish.Min < 0 && growth <= 0)
        wish.Min = wish.Preferred = std::max(child.Size()[axis], 0.0f);
    // Growths of 1 and 3 in a row with 400 to share give 100 and 300, because the preferred width
    // is dropped; a minimum is still kept.
    if (axis == _along && growth > 0) {
        wish.Flexible = growth;
        // Side by side they share the whole width; below each other, what their contents leave.
        if (axis == 0) wish.Preferred = 0;
    }
    // From here on nothing is below 0 and the preferred length is at least the minimum. The sums
    // in Wish and the shrinking in ArrangeAlong rely on that.
    wish.Min = std::max(wish.Min, 0.0f);
    wish.Preferred = std::max(wish.Preferred, wish.Min);
    wish.Flexible = std::max(wish.Flexible, 0.0f);
    return wish;
}

SizeWish LineLayout::Wish(int axis) {
    SizeWish all{0, 0, 0};
    const std::vector<Rectangle*> children = Children();
    for (const Rectangle* child : children) {
        const SizeWish wish = WishOfChild(*child, axis);
        if (axis == _along) {
            all.Min += wish.Min;
            all.Preferred += wish.Preferred;
            all.Flexible += wish.Flexible;
        } else {
            all.Min = std::max(all.Min, wish.Min);
            all.Preferred = std::max(all.Preferred, wish.Preferred);
            all.Flexible = std::max(all.Flexible, wish.Flexible);
        }
    }
    float around = PaddingOf(axis);
    // One gap fewer than children; without the test for none the unsigned subtraction would wrap
    // round.
    if (axis == _along && !children.empty()) around += spacing * float(children.size() - 1);
    all.Min += around;
    all.Preferred += around;
    return all;
}

void LineLayout::Arrange(int axis) {
    if (axis == _along) {
        ArrangeAlong(axis);
    } else {
        ArrangeAcross(axis);
    }
}

void LineLayout::ArrangeAlong(int axis) {
    const std::vector<Rectangle*> children = Children();
    std::vector<SizeWish> wishes;
    for (const Rectangle* child : children) wishes.push_back(WishOfChild(*child, axis));
    const SizeWish all = Wish(axis);
    // The padding is added back because the sums from Wish contain it too.
    const float inner = Inner(axis) + PaddingOf(axis);
    // At most one of the two is above 0.
    const float left = std::max(inner - all.Preferred, 0.0f), missing = std::max(all.Preferred - inner, 0.0f);
    const float canShrink = all.Preferred - all.Min;

    float at = PaddingBefore(axis);
    // Flexible children use up all that is left, so alignment only matters without them.
    if (all.Flexible == 0) at += left * ShareBefore(axis);
    for (size_t i = 0; i < children.size(); ++i) {
        float length = wishes[i].Preferred;
        if (all.Flexible > 0) length += left * wishes[i].Flexible / all.Flexible;
        // Each child gives up the same part of what it can spare. With 100 and 60 preferred,
        // minimums of 40 and 60 and 30 missing, the first shrinks by half of its 60 to 70 and the
        // second stays. The limit of 1 keeps all at their minimum, and the line then runs past the
        // rectangle.
        if (canShrink > 0)
            length -= std::min(missing / canShrink, 1.0f) * (wishes[i].Preferred - wishes[i].Min);
        Put(*children[i], axis, at, length);
        at += length + spacing;
    }
}

void LineLayout::ArrangeAcross(int axis) {
    const float inner = Inner(axis);
    for (Rectangle* child : Children()) {
        // The child's own wishes are needed as well, since WishOfChild puts the present size in
        // place of missing ones.
        const SizeWish own = WishOf(child->Object(), axis), wish = WishOfChild(*child, axis);
        const bool hasWish = own.Preferred >= 0 || own.Min >= 0 || GrowthOf(*child) > 0;
        // A fixed length or a fit to contents prevents stretching; a flexible child fills the room
        // even without fillAcross.
        const bool fills =
            !own.Fixed && !Fits(*child, axis) && (wish.Flexible > 0 || (fillAcross && hasWish));
        // The minimum wins over the room: 300 preferred in 200 becomes 200, but 250 with a minimum
        // of 250.
        const float length = std::max(fills ? inner : std::min(wish.Preferred, inner), wish.Min);
        Put(*child, axis, PaddingBefore(axis) + (inner - length) * ShareBefore(axis), length);
    }
}

int GridLayout::CountAlong(int axis, int children) const {
    const int count = std::max(limitCount, 1);
    int columns;
    if (limit == GridLimit::Columns) {
        columns = count;
    } else if (limit == GridLimit::Rows) {
        // Rounded up, so there are never more rows than the limit, though there may be fewer: 5
        // children in 4 rows take 2 columns and fill 3.
        columns = (children + count - 1) / count;
    } else {
        // The last column needs no gap after it, so one is added to the room: 320 with cells of
        // 100 and gaps of 10 gives 330 / 110 = 3. The small addition keeps an exact fit from
        // losing a column to rounding.
        columns = int(std::floor((Inner(0) + spacing.x + 0.001f) / std::max(cellSize.x + spacing.x, 1e-3f)));
    }
    // At least 1, as it is a divisor below, and no more than there are children, so that alignment
    // sees only the columns in use.
    columns = std::clamp(columns, 1, std::max(children, 1));
    return axis ? (children + columns - 1) / columns : columns;
}

float GridLayout::LengthOf(int axis, int count) const {
    return count ? float(count) * (cellSize[axis] + spacing[axis]) - spacing[axis] : 0;
}

SizeWish GridLayout::Wish(int axis) {
    const float length = LengthOf(axis, CountAlong(axis, int(Children().size()))) + PaddingOf(axis);
    // Without a limit a narrower grid has more rows.
    const bool canNarrow = axis == 0 && limit == GridLimit::None;
    return {canNarrow ? cellSize.x + PaddingOf(0) : length, length, -1};
}

void GridLayout::Arrange(int axis) {
    const std::vector<Rectangle*> children = Children();
    const int columns = CountAlong(0, int(children.size()));
    // The cells are aligned as one block; a last row that is not full starts where the others do.
    const float start =
        PaddingBefore(axis) +
        (Inner(axis) - LengthOf(axis, CountAlong(axis, int(children.size())))) * ShareBefore(axis);
    for (int i = 0; i < int(children.size()); ++i) {
        // With 3 columns, child 5 lands in column 2 of row 1, both counted from 0.
        const int place = axis ? i / columns : i % columns;
        Put(*children[size_t(i)], axis, start + float(place) * (cellSize[axis] + spacing[axis]),
            cellSize[axis]);
    }
}

}
