/*
 * Plays the game with random input: taps, drags, holds, typing and going back. A call of
 * DoSomething, LookForTheWayOut or FollowTheLesson looks at what can be touched at that moment and
 * picks a deed by chance. Choose remembers what it picked, so that later picks lean towards what
 * was touched less. The deeds are noted in a short list, which LastDeeds gives back as text.
 */
#include "tests/whole/Monkey.h"

#include "platform/core/Format.h"
#include "platform/frame/Clock.h"
#include "platform/system/Device.h"
#include "platform/ui/Sight.h"
#include "platform/window/Input.h"
#include "ui/widgets/input/InputField.h"

using namespace Platform;
using Fingers::Touchable;
using Tovanel::UI::Utility::InputField;

namespace {

constexpr size_t DeedsKept = 25;

// Includes a number too large for 64 bits, a lone blank, markup left open, format placeholders,
// joined emoji and a very long word.
const std::string Texts[] = {
    "こんにちは", "ミナ",     "1",        "-1",         "99999999999999999999", " ",
    "<b>太</b>",  "<color=#", "{0}{1}%s", "🐉\u200d🔥", std::string(400, 'W'),
};

// What leads a new player on, beside the hands of the lessons.
constexpr const char* WaysOn[] = {
    "StartGameButton", "同意する", "AgreementCheckBox", "決定",         "Naming/InputField",
    "SkipSkit",        "出発する", "ダウンロード",      "ReviveButton",
};

}

// The chances apply in turn. With things to touch and no field being edited, about 6% of the calls
// go back, 78% touch something and 16% use a free place.
void Monkey::DoSomething() {
    const std::vector<Touchable> all = Fingers::Touchables();
    if (InputField::IsAnyEdited() && OneIn(2)) return Write();
    if (OneIn(16)) return GoBack();
    if (!all.empty() && !OneIn(6)) return Touch(Choose(all), all);

    const glm::vec2 place = Anywhere();
    Note(Format("finger at {0},{1}", int(place.x), int(place.y)));
    if (OneIn(5)) return Fingers::Drag(place, Anywhere(), 0.05);
    // Turns by -3 to 3, with 0 among them.
    if (OneIn(10)) return Input::Turn(float(Below(7) - 3), place);
    Fingers::Tap(place);
}

// With nothing to touch it always goes back, as Choose needs at least one thing.
void Monkey::LookForTheWayOut() {
    const std::vector<Touchable> all = Fingers::Touchables();
    if (all.empty() || OneIn(2)) return GoBack();
    const Touchable& thing = Choose(all);
    Note("tap, to get out: " + thing.Path);
    Fingers::Tap(thing.Place);
}

void Monkey::FollowTheLesson() {
    // In between anything else: a window may lie over the hand.
    if (!OneIn(4) && FollowTheHand()) return;
    if (InputField::IsAnyEdited() && OneIn(2)) return Write();
    // Tried in order, each with an even chance, so the earlier names come first more often. The
    // note follows the tap, since only then is it known whether there was something to tap.
    for (const char* way : WaysOn) {
        if (OneIn(2) && Fingers::TryTap(way)) return Note(std::string("goes on with ") + way);
    }
    // The ground and the map's places are no buttons.
    const std::vector<Touchable> all = Fingers::Touchables();
    // Two times in three it taps anywhere, even if there are things to touch.
    const bool isAnywhere = all.empty() || !OneIn(3);
    const Touchable thing = isAnywhere ? Touchable{"anywhere", Anywhere(), false} : Choose(all);
    Note("tap, to get on: " + thing.Path);
    Fingers::Tap(thing.Place);
}

// Returns false without doing anything if no hand is seen, so the caller tries something else. The
// ring goes before the swipe, and the swipe before the pinch.
bool Monkey::FollowTheHand() {
    const auto placeOf = [](const char* hand) {
        const std::vector<SceneObject*> seen = Sight::Find(hand);
        return seen.empty() ? std::nullopt : Sight::PlaceOf(*seen.front());
    };
    if (const auto ring = placeOf("FrameRect")) {
        Note("taps where the hand points");
        Fingers::Tap(ring->Center());
    } else if (const auto way = placeOf("SwipeCursor/Way")) {
        Note("swipes as the hand does");
        Fingers::Drag(way->Center(), way->Center() - glm::vec2(400, 0));
    } else if (placeOf("PinchCursor/Way")) {
        Note("zooms as the hands do");
        Fingers::TurnWheel(2);
    } else {
        return false;
    }
    return true;
}

void Monkey::Touch(const Touchable& thing, const std::vector<Touchable>& all) {
    if (thing.CanBeDragged && OneIn(2)) {
        Note("drag " + thing.Path);
        Fingers::Drag(thing.Place, OneIn(2) ? AnyOf(all).Place : Anywhere(), 0.1);
    } else if (OneIn(12)) {
        const Touchable& other = AnyOf(all);
        Note("two fingers: " + thing.Path + " and " + other.Path);
        // The first finger stays down during the tap, and its id is needed to lift it again.
        const int64_t second = Input::Press(other.Place);
        Fingers::Tap(thing.Place);
        Input::Release(second);
    } else if (OneIn(15)) {
        Note("hold " + thing.Path);
        const int64_t finger = Input::Press(thing.Place);
        Fingers::Wait(0.8);
        // Either branch ends the press, so no finger stays down for the next deed.
        if (OneIn(4)) {
            Input::CancelAll();
        } else {
            Input::Release(finger);
        }
    } else {
        const int times = OneIn(8) ? 2 : 1;
        Note((times == 2 ? "tap twice " : "tap ") + thing.Path);
        for (int i = 0; i < times; ++i) Fingers::Tap(thing.Place);
    }
}

void Monkey::Write() {
    const std::string& text = AnyOf(Texts);
    // Cuts after 20 bytes, which shortens only the long word among these texts.
    Note("type " + text.substr(0, 20));
    // Selecting everything first lets the text replace the old one; otherwise it joins what is
    // there.
    if (OneIn(2)) Input::PressKey({.Key = Key::A, .Control = true});
    Fingers::Type(text);
    if (!OneIn(4)) Fingers::Return();
}

void Monkey::GoBack() {
    Note("back");
    Fingers::Back();
}

// The list may not be empty, and the result points into it. Fifty untouched cards of one path
// weigh 1/50 each, so together they weigh as much as one untouched button. Once touched, the
// button weighs 1/2 and comes up one time in three.
const Touchable& Monkey::Choose(const std::vector<Touchable>& all) {
    // Fifty cards of one list count as one thing.
    std::map<std::string_view, int> alike;
    for (const Touchable& thing : all) ++alike[thing.Path];
    std::vector<double> weights;
    for (const Touchable& thing : all) {
        const auto before = _touched.find(thing.Path);
        weights.push_back(1.0 / alike[thing.Path] / (before == _touched.end() ? 1 : 1 + before->second));
    }
    const Touchable& chosen =
        all[std::discrete_distribution<size_t>(weights.begin(), weights.end())(_random)];
    ++_touched[chosen.Path];
    return chosen;
}

glm::vec2 Monkey::Anywhere() {
    const int x = Below(Device::ScreenWidth());
    return {x, Below(Device::ScreenHeight())};
}

void Monkey::Note(const std::string& deed) {
    _deeds.push_back(Format("{0:F1} s: {1}\n", Clock::RealTime(), deed));
    // Drops the oldest deed once there are more than 25.
    if (_deeds.size() > DeedsKept) _deeds.pop_front();
}

std::string Monkey::LastDeeds() const {
    std::string lines;
    for (const std::string& deed : _deeds) lines += deed;
    return lines;
}
