/*
 * Moves a content rectangle behind a viewport by finger, wheel, scroll bar or code, and lets it
 * coast and spring back. Seen and WayInside measure in the viewport's space where the content is
 * and how far it must go to leave no gap; the drag, the wheel and Coast build on them.
 * OnLateUpdate measures the speed during a drag, coasts without one, and then tells the bars and
 * listeners of a new position. PageView adds pages of the viewport's width and comes to rest on
 * one of them.
 */
#include "platform/ui/controls/ScrollView.h"

#include <algorithm>
#include <cmath>

#include "platform/core/VectorRules.h"
#include "platform/drawing/Camera.h"
#include "platform/frame/Clock.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/GetOrAdd.h"
#include "platform/ui/controls/Slider.h"
#include "platform/ui/touch/Dispatch.h"

namespace Platform {

COMPONENT(ScrollView);
COMPONENT(PageView);

namespace {

// What is left of the speed after a second of coasting.
constexpr float KeptSpeed = 0.135f;
// Until stretched contents are back, in seconds.
constexpr float SpringTime = 0.1f;

// The further a finger pulls, the less follows.
float Stretched(float beyond, float view) {
    // Comes near the view's size but doesn't reach it, and keeps the sign. In a view of 1000, a
    // pull of 100 beyond the edge shows as about 52.
    return (1 - 1 / (std::abs(beyond) * 0.55f / view + 1)) * view * (beyond < 0 ? -1 : 1);
}

}

Rectangle* ScrollView::Viewport() const { return viewport ? viewport.Get() : Object().Get<Rectangle>(); }

// The content's area in the viewport's space, widened to at least the viewport's size. The pivot
// shares out what is missing: a content of 600 in a view of 1000 gets 200 on each side with a
// pivot of 0.5, and all 400 at the upper end with 0.
Rect ScrollView::Seen() const {
    const Rectangle* const view = Viewport();
    if (!view || !content) return {};
    const Rectangle* const areas[] = {content.Get()};
    const Bounds3 bounds = BoundsFrom(view->Object(), areas);
    const glm::vec2 missing = glm::max(view->Size() - glm::vec2(bounds.Size()), 0.0f);
    const glm::vec2 min = glm::vec2(bounds.Min()) - missing * content->Pivot();
    return Rect::Between(min, glm::vec2(bounds.Max()) + missing * (1.0f - content->Pivot()));
}

// How far the content must still go, once moved this way, to leave no gap. With a view from 0 to
// 1000 and contents from -200 to 1300, a move of 300 gives -100. Seen is at least as large as the
// view, so there is never a gap at both ends.
glm::vec2 ScrollView::WayInside(const glm::vec2& moved) const {
    const Rectangle* const view = Viewport();
    if (!view || !content) return {};
    const Rect own = view->Own(), seen = Seen();
    glm::vec2 way{};
    for (int axis = 0; axis < 2; ++axis) {
        if (!Scrolls(axis)) continue;
        const float low = own.Min()[axis] - seen.Min()[axis] - moved[axis];
        const float high = own.Max()[axis] - seen.Max()[axis] - moved[axis];
        way[axis] = low < 0 ? low : std::max(high, 0.0f);
        // What rounding leaves is no way.
        if (std::abs(way[axis]) < 0.001f) way[axis] = 0;
    }
    return way;
}

// 0 with the lower edges together, 1 with the upper ones, and beyond these while stretched. A view
// from 0 to 1000 over contents from -250 to 1250 is at 0.5. An axis with nothing hidden gives 0,
// which also avoids a division by zero.
glm::vec2 ScrollView::NormalizedPosition() const {
    const Rectangle* const view = Viewport();
    if (!view || !content) return {};
    const Rect own = view->Own(), seen = Seen();
    const glm::vec2 hidden = seen.Size() - own.Size();
    glm::vec2 position{};
    for (int axis = 0; axis < 2; ++axis)
        if (hidden[axis] > 0.001f) position[axis] = (own.Min()[axis] - seen.Min()[axis]) / hidden[axis];
    return position;
}

// The reverse of NormalizedPosition for one axis: it brings the content's lower edge to the
// view's, less the hidden part times the position. The speed goes, or coasting would carry it on
// from there.
void ScrollView::Put(int axis, float position) {
    const Rectangle* const view = Viewport();
    if (!view || !content) return;
    const Rect own = view->Own(), seen = Seen();
    // One that fits, and was longer before, may still be far from its place.
    const float hidden = std::max(seen.Size()[axis] - own.Size()[axis], 0.0f);
    glm::vec2 place = content->AnchoredPosition();
    place[axis] += own.Min()[axis] - position * hidden - seen.Min()[axis];
    _velocity[axis] = 0;
    content->SetAnchoredPosition(place);
}

// Shifts the start of a drag and the last frame's place as well. Otherwise the next OnDrag would
// undo the shift, and OnLateUpdate would take it for speed.
void ScrollView::ShiftContent(const glm::vec2& way) {
    if (!content) return;
    content->SetAnchoredPosition(content->AnchoredPosition() + way);
    _contentStart += way;
    _before += way;
}

void ScrollView::OnPotentialDrag(PointerEvent& event) {
    if (event.Button == 0) Stop();
}

void ScrollView::OnBeginDrag(PointerEvent& event) {
    const Rectangle* const view = Viewport();
    // The first finger keeps the drag until it ends; further ones are ignored.
    if (event.Button != 0 || !IsActiveAndEnabled() || _finger || !view || !content) return;
    const auto place = ScreenToLocal(*view, event.Position, event.PressCamera.Get());
    if (!place) return;
    _finger = event.Id;
    _fingerStart = *place;
    _contentStart = content->AnchoredPosition();
}

void ScrollView::OnDrag(PointerEvent& event) {
    const Rectangle* const view = Viewport();
    if (event.Id != _finger || !view || !content) return;
    const auto place = ScreenToLocal(*view, event.Position, event.PressCamera.Get());
    if (!place) return;
    const glm::vec2 now = content->AnchoredPosition();
    // Reckoned from where the drag began and not from the last event, so that a stretched content
    // returns exactly with the finger.
    glm::vec2 way = _contentStart + *place - _fingerStart - now;
    const glm::vec2 back = WayInside(way);
    // Now at the edge. An elastic one is let out again by the stretched part: 100 too far in a
    // view of 1000 has a way back of -100 and ends about 52 beyond the edge.
    way += back;
    for (int axis = 0; axis < 2; ++axis) {
        if (!Scrolls(axis)) way[axis] = 0;
        if (movement == ScrollMovement::Elastic && back[axis] != 0)
            way[axis] -= Stretched(back[axis], view->Size()[axis]);
    }
    content->SetAnchoredPosition(now + way);
}

void ScrollView::OnEndDrag(PointerEvent& event) {
    if (event.Id == _finger) _finger = 0;
}

void ScrollView::OnWheel(float notches) {
    constexpr float notch = 160;
    if (IsDragging() || !content || !Viewport() || (!vertical && !horizontal)) return;
    Stop();
    const glm::vec2 wanted = vertical ? glm::vec2(0, -notches * notch) : glm::vec2(notches * notch, 0);
    const glm::vec2 along = vertical ? glm::vec2(0, 1) : glm::vec2(1, 0);
    // WayInside may ask for a way on the other axis too, which the product drops. With 50 left, a
    // notch of 160 moves 50, and the next one goes to the parent.
    const glm::vec2 way = (wanted + WayInside(wanted)) * along;
    content->SetAnchoredPosition(content->AnchoredPosition() + way);
    // At its end it leaves the wheel to what scrolls around it.
    if (std::abs(way.x + way.y) < 1)
        Dispatch::Send<TakesWheel>(Dispatch::FindTaker<TakesWheel>(Object().Parent()),
                                   [&](TakesWheel& taker) { taker.OnWheel(notches); });
}

void ScrollView::OnEnabled() {
    if (horizontalBar)
        _bars[0] = horizontalBar->Moved.Add([this](float value) { SetHorizontalPosition(value); });
    if (verticalBar) _bars[1] = verticalBar->Moved.Add([this](float value) { SetVerticalPosition(value); });
}

void ScrollView::OnDisabled() {
    for (Subscription& bar : _bars) bar.End();
    _finger = 0;
    Stop();
}

void ScrollView::OnLateUpdate() {
    if (!content || !Viewport()) return;
    // Fingers do not wait for the game's own time.
    const float seconds = float(Clock::UnscaledDelta());
    // Without time there is no speed to measure, and the division would fail.
    if (seconds > 0) {
        if (IsDragging()) {
            const glm::vec2 speed = (content->AnchoredPosition() - _before) / seconds;
            // Goes only part of the way to the new speed, a sixth at 60 frames a second, so that
            // one uneven frame doesn't decide how it coasts.
            _velocity = Lerp(_velocity, speed, seconds * 10);
        } else {
            Coast(seconds);
        }
    }
    // Taken after coasting, so that the next frame measures only what moves the content from here
    // on.
    _before = content->AnchoredPosition();
    FollowBars();
    const glm::vec2 position = NormalizedPosition();
    if (_told == position) return;
    // The first position is only noted, since nothing has changed yet.
    const bool first = !_told;
    _told = position;
    if (!first) ValueChanged.RaiseSafely(position);
}

// Each axis either springs toward its rest or coasts. While there is a way to rest, the spring
// takes over the speed, so a flick past the edge runs on into it.
void ScrollView::Coast(float seconds) {
    const glm::vec2 rest = WayToRest();
    if (rest == glm::vec2(0) && _velocity == glm::vec2(0)) return;
    glm::vec2 place = content->AnchoredPosition();
    for (int axis = 0; axis < 2; ++axis) {
        if (rest[axis] != 0) {
            if (movement == ScrollMovement::Clamped) {
                place[axis] += rest[axis];
                _velocity[axis] = 0;
                continue;
            }
            const float goal = place[axis] + rest[axis];
            place[axis] = SmoothDamp(place[axis], goal, _velocity[axis], SpringTime, seconds);
            // The spring only creeps up to its goal, so the last bit is a jump that brings it to a
            // full stop.
            if (std::abs(goal - place[axis]) < 0.1f && std::abs(_velocity[axis]) < 10) {
                place[axis] = goal;
                _velocity[axis] = 0;
            }
        } else {
            // The power makes the loss the same at every frame rate: of 1000, about 367 are left
            // after half a second.
            _velocity[axis] *= std::pow(KeptSpeed, seconds);
            if (std::abs(_velocity[axis]) < 1 || !Scrolls(axis)) _velocity[axis] = 0;
            place[axis] += _velocity[axis] * seconds;
        }
    }
    // Coasting may have passed the edge within this frame, so a clamped content is brought back
    // before it is placed.
    if (movement == ScrollMovement::Clamped) place += WayInside(place - content->AnchoredPosition());
    content->SetAnchoredPosition(place);
}

void ScrollView::FollowBars() {
    const Rectangle* const view = Viewport();
    if (!horizontalBar && !verticalBar) return;
    // The part is the share of the content that is in view, 1 where all of it fits. The lower
    // bound keeps empty areas from dividing by zero.
    const glm::vec2 position = NormalizedPosition(), part = view->Size() / glm::max(Seen().Size(), 1e-3f);
    if (horizontalBar) horizontalBar->Set(position.x, part.x);
    if (verticalBar) verticalBar->Set(position.y, part.y);
}

int PageView::PageCount() const { return content ? content->Object().ChildCount() : 0; }

int PageView::CurrentPage() const { return std::clamp(_page, 0, std::max(PageCount() - 1, 0)); }

// The page is a child before the count is read, so its index is the count less one. The third page
// at a width of 800 reaches from 1600 to 2400.
void PageView::Append(SceneObject& page) {
    if (!content || !Viewport()) return;
    const float width = Viewport()->Width();
    page.SetParent(&content->Object(), Keep::Local);
    Rectangle& area = GetOrAdd<Rectangle>(page);
    area.SetAnchors({0, 0}, {0, 1});
    area.SetOffsetMin({float(PageCount() - 1) * width, 0});
    area.SetOffsetMax({float(PageCount()) * width, 0});
    content->SetWidth(float(PageCount()) * width);
    // The longer content changes what a normalized position means, so the page is sought again.
    GoTo(_page);
}

void PageView::GoTo(int page) {
    // Kept as asked, even beyond the last page: page 2 can be asked for first and is shown once a
    // third page is appended.
    _page = page;
    if (PageCount() > 1) SetHorizontalPosition(float(CurrentPage()) / float(PageCount() - 1));
}

void PageView::OnBeginDrag(PointerEvent& event) {
    // Brought into range, so that OnEndDrag counts its one page from a page that exists.
    _page = CurrentPage();
    ScrollView::OnBeginDrag(event);
}

void PageView::OnEndDrag(PointerEvent& event) {
    // Must run before the base class, which forgets the finger.
    if (IsDragging() && PageCount() > 1) {
        const float at = NormalizedPosition().x * float(PageCount() - 1);
        // A flick turns the page too.
        const float flick = std::abs(Velocity().x) > 500 ? (Velocity().x < 0 ? 0.5f : -0.5f) : 0;
        // Content moving left means the next page: from page 1 at 1.2, a flick gives 1.7 and so
        // page 2, while a slow end goes back to 1. However far the drag went, it turns one page at
        // most.
        _page = std::clamp(int(std::lround(at + flick)), _page - 1, _page + 1);
        _page = CurrentPage();
    }
    ScrollView::OnEndDrag(event);
}

// Leads to the current page instead of the nearest edge. At 1.25 with page 1 current and a width
// of 800, the content goes 200 to the right. With fewer than two pages the usual way inside holds.
glm::vec2 PageView::WayToRest() const {
    if (PageCount() < 2 || !Viewport()) return WayInside({});
    const float off = NormalizedPosition().x * float(PageCount() - 1) - float(CurrentPage());
    return {std::abs(off) < 1e-4f ? 0 : off * Viewport()->Width(), 0};
}

}
