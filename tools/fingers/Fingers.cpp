/*
 * Operates the program's interface as a finger would: finds things by what they show, waits until
 * they can be touched, then presses, drags or types. Every wait advances frames through one
 * replaceable step function, while its limit is measured in real time. A touch is aimed at a point
 * where the thing really is on top, so covered, clipped or disabled controls are not pressed by
 * mistake. When a wait fails, the error carries the tree of what is on the screen.
 */
#include "tools/fingers/Fingers.h"

#include <optional>

#include "platform/drawing/Camera.h"
#include "platform/drawing/Graphics.h"
#include "platform/drawing/pictures/PictureFile.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"
#include "platform/system/Device.h"
#include "platform/ui/Graphic.h"
#include "platform/ui/Mask.h"
#include "platform/ui/Sight.h"
#include "platform/ui/controls/Pressable.h"
#include "platform/ui/touch/Dispatch.h"
#include "platform/ui/touch/Pointers.h"

namespace Fingers {

using namespace Platform;

namespace {

constexpr double Patience = 10;  // seconds

// While this is empty, a step is one frame of a sixtieth of a second.
std::function<void()> s_step;

void Step() {
    if (s_step) {
        s_step();
    } else {
        Loop::Step(1.0 / 60);
    }
}

[[noreturn]] void Fail(const std::string& what) { throw Error(what + ". On the screen:\n" + Sight::Tree()); }

bool StepUntil(const std::function<bool()>& condition, double seconds) {
    // The condition is tested before the first step and again before giving up, so something
    // already true costs no frame, and a limit of 0 still tests once. Real time is used because a
    // frame may take longer or shorter than the time it stands for.
    const double latest = Clock::RealTime() + seconds;
    while (!condition()) {
        if (Clock::RealTime() >= latest) return false;
        Step();
    }
    return true;
}

// A caption takes no hits itself, but the button around it does.
bool Reaches(glm::vec2 point, const SceneObject& object) {
    // The first hit is the topmost graphic. It counts when it lies below the object, when the
    // object lies below it, or when the object is part of whatever would take the click or press
    // from that graphic.
    const std::vector<Graphic*> hits = Hits(point);
    if (hits.empty()) return false;
    SceneObject* const top = &hits.front()->Object();
    if (top->IsBelow(object) || object.IsBelow(*top)) return true;
    for (const SceneObject* taker :
         {Dispatch::FindTaker<TakesPointerClick>(top), Dispatch::FindTaker<TakesPointerDown>(top)}) {
        if (taker && object.IsBelow(*taker)) return true;
    }
    return false;
}

std::optional<glm::vec2> Reachable(const SceneObject& object) {
    const std::optional<Rect> whole = Sight::PlaceOf(object);
    if (!whole) return {};
    // Cut to the screen first and then to each enabled mask above, so the points tried below lie
    // in the part that can be seen. If a mask shows nothing of it, there is no point at all.
    Rect place = whole->Cut({0, 0, float(Device::ScreenWidth()), float(Device::ScreenHeight())});
    // What has scrolled out of its list leaves the finger to the window behind it.
    for (const SceneObject* above = object.Parent(); above; above = above->Parent()) {
        if (const Mask* const mask = above->Get<Mask>(); !mask || !mask->IsEnabled()) continue;
        const std::optional<Rect> opening = Sight::PlaceOf(*above);
        if (!opening || !opening->Overlaps(place)) return {};
        place = place.Cut(*opening);
    }
    // Its middle, or an edge that looks out from behind something.
    for (const glm::vec2& part :
         {glm::vec2(0.5f), {0.5f, 0.95f}, {0.5f, 0.05f}, {0.05f, 0.5f}, {0.95f, 0.5f}}) {
        // The edge points lie 5% inside. For a place that starts at x = 200 and is 100 wide, they
        // are at 205 and 295.
        const glm::vec2 point = place.Min() + place.Size() * part;
        if (Reaches(point, object)) return point;
    }
    return {};
}

std::optional<glm::vec2> Reachable(std::string_view what, size_t number) {
    for (const SceneObject* object : Sight::Find(what)) {
        // The number counts only matches that can be touched: it goes down when a point was found,
        // and 0 means the first of them.
        if (const auto point = Reachable(*object); point && number-- == 0) return point;
    }
    return {};
}

// Whether a finger there would press something that is off.
bool IsOff(glm::vec2 point) {
    // Where nothing is hit, or what takes the click is not a Pressable, the answer is no, so a tap
    // there is not held back.
    const std::vector<Graphic*> hits = Hits(point);
    const SceneObject* const taker =
        hits.empty() ? nullptr : Dispatch::FindTaker<TakesPointerClick>(&hits.front()->Object());
    const auto* const control = taker ? taker->Get<Pressable>() : nullptr;
    return control && !control->IsInteractable();
}

void Lift(int64_t finger) {
    Input::Release(finger);
    Step();
    Step();
}

void PressKey(Key key) {
    Input::PressKey({key});
    Step();
    Step();
}

}

bool Shows(std::string_view what) { return !Sight::Find(what).empty(); }

void WaitUntil(const std::function<bool()>& condition, std::string_view what, double seconds) {
    if (!StepUntil(condition, seconds)) Fail("Waited in vain for " + std::string(what));
}

SceneObject& WaitFor(std::string_view what, double seconds) {
    WaitUntil([&] { return Shows(what); }, what, seconds);
    // No frame passes between the last test and this search, so there is at least one match to
    // return.
    return *Sight::Find(what).front();
}

void WaitUntilGone(std::string_view what, double seconds) {
    WaitUntil([&] { return !Shows(what); }, "the end of " + std::string(what), seconds);
}

void Wait(double seconds) {
    // The condition never holds, so this steps until the time is up, and the result can be
    // ignored.
    StepUntil([] { return false; }, seconds);
}

glm::vec2 PlaceOf(std::string_view what, size_t number) {
    std::optional<glm::vec2> place;
    const auto standsStill = [&] {
        // Keeps the place of the former frame and looks for the new one. Both must exist and be
        // less than 1 apart, so a window still sliding in is not touched where it was a moment
        // ago. This takes at least one step.
        const std::optional<glm::vec2> before = std::exchange(place, Reachable(what, number));
        return before && place && glm::distance(*before, *place) < 1;
    };
    StepUntil(standsStill, Patience);
    // Something that never comes to rest is still given, at its latest place. Only what cannot be
    // reached at the end goes on to the errors below, which tell apart what is missing, what takes
    // no touch and what is covered.
    if (place) return *place;
    const std::vector<SceneObject*> seen = Sight::Find(what);
    if (seen.size() <= number) Fail(std::string(what) + " is not to be seen");
    const std::vector<Graphic*> hits = Hits(Sight::PlaceOf(*seen[number])->Center());
    Fail(std::string(what) +
         (hits.empty() ? " takes no finger" : " is covered by " + hits[0]->Object().Path()));
}

glm::vec2 PlaceOf(const SceneObject& thing, float height) {
    return Need(Camera::Main()).ToScreen(thing.WorldPosition() + glm::vec3(0, height, 0));
}

std::vector<Touchable> Touchables() {
    std::vector<Touchable> all;
    for (const SceneObject* object : Sight::All()) {
        const bool drags = Dispatch::Takes<TakesDrag>(*object);
        if (!drags && !Dispatch::Takes<TakesPointerClick>(*object) &&
            !Dispatch::Takes<TakesPointerDown>(*object))
            continue;
        // Things that are covered or scrolled away are left out, so every entry can be tapped at
        // its point right now.
        if (const auto point = Reachable(*object)) all.push_back({object->Path(), *point, drags});
    }
    return all;
}

void Tap(std::string_view what, size_t number) {
    glm::vec2 place(0);
    // The place is looked up again on each try, since a control may move while it is off. PlaceOf
    // has its own wait and its own errors, so the total can exceed the patience given here.
    const bool isOn = StepUntil([&] { return !IsOff(place = PlaceOf(what, number)); }, Patience);
    if (!isOn) Fail(std::string(what) + " is off");
    Tap(place);
}

void Tap(glm::vec2 place) {
    // A frame passes between pressing and lifting, so the two do not arrive in the same frame.
    const int64_t finger = Input::Press(place);
    Step();
    Lift(finger);
}

bool TryTap(std::string_view what) {
    // Looks once, without waiting or failing, for things that may or may not be there.
    const std::optional<glm::vec2> place = Reachable(what, 0);
    if (place) Tap(*place);
    return place.has_value();
}

void Hold(std::string_view what, double seconds, const std::function<void()>& beforeLifting) {
    const int64_t finger = Input::Press(PlaceOf(what));
    Wait(seconds);
    // Runs while the finger is still down, for checks of what shows only during the hold.
    if (beforeLifting) beforeLifting();
    Lift(finger);
}

void Drag(glm::vec2 from, glm::vec2 to, double seconds) {
    const int64_t finger = Input::Press(from);
    Step();
    // Half a second gives 30 moves. At least one is made, so a drag of no duration still arrives,
    // and the last move lands on the end itself.
    const int frames = std::max(1, int(seconds * 60));
    for (int i = 1; i <= frames; ++i) {
        Input::Move(finger, glm::mix(from, to, float(i) / float(frames)));
        Step();
    }
    Lift(finger);
}

void TurnWheel(float notches) {
    Input::Turn(notches, glm::vec2(Device::ScreenWidth(), Device::ScreenHeight()) / 2.0f);
    Step();
    Step();
}

void Type(std::string_view text) {
    Input::Type(text);
    Step();
    Step();
}

void Return() { PressKey(Key::Return); }
void Back() { PressKey(Key::Escape); }

void SavePicture(const std::string& file) {
    // Draws a frame without stepping, so the picture shows the present state and no time passes
    // for it.
    Graphics::DrawFrame();
    const Result<> written = WritePng(file, Graphics::ReadPixels(PixelFormat::Rgb));
    if (!written) throw Error(written.Error());
}

// An empty function brings back the ordinary frame step.
void SetStep(std::function<void()> step) { s_step = std::move(step); }

}
