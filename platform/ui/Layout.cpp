/*
 * Collects the tops of changed layouts and arranges each of them once, all widths from the top
 * down before all heights. MarkForLayout climbs to the highest group around an object and stores
 * it in s_marked; ArrangeMarked empties that list and runs LayoutNow on each entry. On the way
 * down a fitted object and the groups both take their lengths from WishOf, which merges what the
 * components of one object wish. CallAfter serves the callbacks that AfterLayout has gathered in
 * s_after.
 */
#include "platform/ui/Layout.h"

#include <algorithm>

#include "platform/core/GiveBack.h"
#include "platform/core/Guarded.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/LayoutGroup.h"
#include "platform/ui/LayoutTurn.h"
#include "platform/ui/Rectangle.h"

namespace Platform {

COMPONENT(LayoutElement);
COMPONENT(FitToContents);

namespace {

// The tops of what is to be laid out.
std::vector<Ref<SceneObject>> s_marked;
std::vector<Delegate<void()>> s_after;
// Above 0 while LayoutNow runs. It counts, so that the end of a nested call does not let marks
// through while the outer one still works.
int s_arranging = 0;

template <class T>
T* Enabled(const SceneObject& object) {
    T* const component = object.Get<T>();
    return component && component->IsEnabled() ? component : nullptr;
}

// An object settles its own length first, then its group divides that among the children, and only
// then do they do the same. A fitted child may thus still change the length its group has just
// given it.
void ArrangeBelow(SceneObject& object, int axis) {
    const FitToContents* const fit = Enabled<FitToContents>(object);
    if (fit && (axis ? fit->height : fit->width)) {
        const SizeWish wish = WishOf(object, axis);
        const float length = std::max(wish.Min, wish.Preferred);
        Rectangle* const area = object.Get<Rectangle>();
        // Below 0 no component had an opinion, and the rectangle keeps its size.
        if (area && length >= 0) {
            if (axis) {
                area->SetHeight(length);
            } else {
                area->SetWidth(length);
            }
        }
    }
    LayoutGroup* const group = Enabled<LayoutGroup>(object);
    if (group) group->Arrange(axis);
    for (int i = 0; i < object.ChildCount(); ++i)
        if (SceneObject* const child = object.Child(i); child->IsActive()) ArrangeBelow(*child, axis);
    // Only after the height pass, and after everything below, are the size and the tree final that
    // IsOutdated compares with.
    if (group && axis) group->Arranged();
}

}

// Each part is merged by itself. If a component of priority 1 prefers 200 and has no minimum, and
// one of priority 0 wishes 50 and 300, the result is a minimum of 50 and a preferred 200.
SizeWish WishOf(const SceneObject& object, int axis) {
    SizeWish wish;
    int priorities[3] = {INT32_MIN, INT32_MIN, INT32_MIN};
    for (Component* component : object.Components()) {
        if (!component->IsEnabled() || component->IsDying()) continue;
        WishesSize* const wishes = ComponentAs<WishesSize>(component);
        if (!wishes) continue;
        const SizeWish one = wishes->Wish(axis);
        // A fixed wish is returned whole, whatever its priority and whatever was gathered before;
        // of two the first in the order of components counts.
        if (one.Fixed) return one;
        const int priority = wishes->WishPriority();
        const auto take = [&](float SizeWish::* part, int& known) {
            if (one.*part < 0 || priority < known) return;
            wish.*part = priority > known ? one.*part : std::max(wish.*part, one.*part);
            known = priority;
        };
        take(&SizeWish::Min, priorities[0]);
        take(&SizeWish::Preferred, priorities[1]);
        take(&SizeWish::Flexible, priorities[2]);
    }
    return wish;
}

glm::vec2 PreferredSize(const SceneObject& object) {
    const auto along = [&](int axis) {
        const SizeWish wish = WishOf(object, axis);
        return std::max({wish.Min, wish.Preferred, 0.0f});
    };
    return {along(0), along(1)};
}

void LayoutNow(SceneObject& root) {
    ++s_arranging;
    const GiveBack done([] { --s_arranging; });
    ArrangeBelow(root, 0);
    ArrangeBelow(root, 1);
}

void MarkForLayout(const SceneObject& object) {
    // Marks made during a pass are dropped, so it cannot queue itself again.
    if (s_arranging || !object.IsActiveInHierarchy() || object.IsDying()) return;
    const SceneObject* top =
        Enabled<LayoutGroup>(object) || Enabled<FitToContents>(object) ? &object : nullptr;
    // The climb ends at the first parent without an enabled group. An element in a row in a column
    // marks the column, as its new size may move everything there.
    for (const SceneObject* at = object.Parent(); at && Enabled<LayoutGroup>(*at); at = at->Parent())
        top = at;
    if (!top || std::find(s_marked.begin(), s_marked.end(), top) != s_marked.end()) return;
    s_marked.emplace_back(const_cast<SceneObject*>(top));
}

void AfterLayout(Delegate<void()> callback) {
    if (std::ranges::find(s_after, callback) == s_after.end()) s_after.push_back(std::move(callback));
}

bool LayoutTurn::ArrangeMarked() {
    if (s_marked.empty()) return false;
    // The list is taken out before the loop. A top may have gone or been switched off since it was
    // marked, hence the test.
    for (const Ref<SceneObject>& top : std::exchange(s_marked, {}))
        if (top && top->IsActiveInHierarchy()) LayoutNow(*top);
    return true;
}

bool LayoutTurn::CallAfter() {
    if (s_after.empty()) return false;
    // A callback that calls AfterLayout again goes into the new list and waits for the next
    // CallAfter, so the loop never runs over a growing vector.
    for (const Delegate<void()>& callback : std::exchange(s_after, {})) Guarded("After the layout", callback);
    return true;
}

SizeWish LayoutElement::Wish(int axis) {
    // 0 is a fixed length too. The flag set here makes WishOf stop at this element.
    if (_fixed[axis] >= 0) return {_fixed[axis], _fixed[axis], 0, true};
    return {_min[axis], _preferred[axis], _flexible[axis]};
}

void LayoutElement::SetFixed(int axis, float length) {
    if (std::exchange(_fixed[axis], length) != length) MarkForLayout(Object());
}

void LayoutElement::SetGrowth(float share) {
    if (std::exchange(_grow, share) != share) MarkForLayout(Object());
}

void LayoutElement::Set(glm::vec2& field, const glm::vec2& value) {
    if (std::exchange(field, value) != value) MarkForLayout(Object());
}

void LayoutElement::SetIgnored(bool ignored) {
    if (std::exchange(_ignore, ignored) != ignored) MarkForLayout(Object());
}

}
