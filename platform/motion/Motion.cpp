/*
 * Once a frame, the registered turn advances each listed motion that stands in no sequence, then
 * takes ended and joined ones off the list. A motion turns its time into a play and a part of that
 * play, and Show brings value and callbacks to that moment; a sequence does the same by showing
 * its parts. Callbacks may end or rewind the very motion that calls them, so code that goes on
 * afterwards first compares the run number it noted before.
 */
#include "platform/motion/Motion.h"

#include <algorithm>
#include <cmath>

#include "platform/core/Error.h"
#include "platform/core/Log.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"
#include "platform/scene/Search.h"

namespace Platform {

glm::quat Between(const glm::quat& from, const glm::quat& to, double part) {
    glm::quat way = glm::inverse(from) * to;
    // q and -q are the same rotation, but the one with negative w is the long way round.
    if (way.w < 0) way = -way;
    const float angle = glm::angle(way);
    // A rotation this small has no dependable axis.
    if (angle < 1e-6f) return from;
    return from * glm::angleAxis(angle * static_cast<float>(part), glm::axis(way));
}

}

namespace Platform::Details {

namespace {

// Frame times add up to a little more or less than the whole.
constexpr double Tiny = 1e-9;

std::vector<std::shared_ptr<Motion>> s_playing;

// An animation knows only the life of its object: that is searched for, which is slow and seldom needed.
void LogFailure(const Motion& motion, std::string what) {
    const auto isIts = [&](const Alive& one) {
        return one.GetLife() == motion.target || one.GetLife() == motion.owner;
    };
    for (const Component* component : FindAll<Component>()) {
        if (!isIts(*component) && !isIts(component->Object())) continue;
        what = component->Object().Path() + ": " + what;
        break;
    }
    // Needs the exception in flight, so LogFailure may only be called from within a catch block.
    Log::Exception(std::current_exception(), what);
}

void Advance() {
    size_t i = 0;
    // What a callback begins has its first turn in the same frame, so that nobody sees it unbegun. What that
    // begins in turn waits: a call that sets itself up anew without a pause runs once a frame.
    for (int round = 0; round < 2; ++round) {
        for (const size_t count = s_playing.size(); i < count; ++i) {
            Motion& motion = *s_playing[i];
            if (!motion.IsJoined())
                motion.Advance(motion.realTime ? Clock::UnscaledDelta() : Clock::GameDelta());
        }
    }
    // Freed when the list is in order again: what they hold may begin others when it goes.
    std::vector<std::shared_ptr<Motion>> ended;
    size_t kept = 0;
    for (auto& motion : s_playing) {
        // A joined motion is held and timed by its sequence from now on; left here it would only
        // be skipped each frame.
        if (motion->IsOver() || motion->IsJoined()) {
            ended.push_back(std::move(motion));
        } else {
            if (&s_playing[kept] != &motion) s_playing[kept] = std::move(motion);
            ++kept;
        }
    }
    s_playing.resize(kept);
}

const Loop::Turn s_turn(Stage::Motion, &Advance);
// What they hold ends while all that it belongs to is still there.
const Loop::Turn s_end(Stage::Join, &DropAll);

}

void EndAllOf(const Life& target) {
    for (size_t i = 0; i < s_playing.size(); ++i) s_playing[i]->EndAllOf(target);
}

// The list is emptied before its motions are freed, so a Play from a destructor does not touch a
// list that is being cleared.
void DropAll() { std::exchange(s_playing, {}).clear(); }

void Play(std::shared_ptr<Motion> motion) { s_playing.push_back(std::move(motion)); }

bool Motion::IsActive() const {
    return !_over && _phase != Phase::Finished && (!_sequence || _sequence->IsActive());
}

void Motion::EndIfTargetIsGone() {
    if (!target || !owner) End();
}

void Motion::Advance(double seconds) {
    EndIfTargetIsGone();
    if (_over || paused) return;
    // The first turn shows time 0 whatever the frame took: with frames of 0.1 the turns show 0,
    // 0.1, 0.2.
    if (_shown) _time += seconds;
    _shown = true;
    Show(_time);
}

void Motion::Show(double time) {
    EndIfTargetIsGone();
    if (_over) return;
    const double played = time - delay;
    if (played < -Tiny) {
        // A sequence running backwards can come to a time before the delay; the start value is
        // then put back.
        if (_phase != Phase::Waiting) Rewind();
        return;
    }
    const uint32_t run = _run;
    // With a duration of 0 this is true as soon as the delay is over, so the divisions below never
    // see a 0.
    const bool finished = played >= duration * loops - Tiny;
    try {
        if (_phase == Phase::Waiting) {
            _phase = Phase::Playing;
            Call(onStart);
            if (WasChanged(run)) return;
            // The start is noted once and kept through rewinds, so a restart goes back to the
            // first start value, not to where the value is by then.
            if (!_begun) Begin();
            _begun = true;
        }
        // With duration 2 and 3 loops, 3 seconds played are play 1, part 0.5; at 6 it is play 2,
        // part 1, not the start of a fourth.
        const int32_t play = finished ? loops - 1 : static_cast<int32_t>(std::max(played, 0.0) / duration);
        const double part = finished ? 1 : std::max(played, 0.0) / duration - play;
        Apply(play, Eased(play, part));
    } catch (...) {
        LogFailure(*this, "animating a value");
        End();
    }
    if (WasChanged(run)) return;
    if (!finished) {
        _phase = Phase::Playing;
    } else if (_phase != Phase::Finished) {
        _phase = Phase::Finished;
        // Set before the callback, which may already look at this handle or begin the next
        // animation. A part of a sequence is not over, since a later play may need it again.
        if (!_sequence) _over = true;
        Call(onComplete);
    }
}

double Motion::Eased(int32_t play, double part) const {
    // Odd plays run back, so with an even number of loops the value ends where it started.
    if (loopMode == LoopMode::BackAndForth && play % 2 == 1) part = 1 - part;
    return curve ? curve->At(static_cast<float>(part)) : EaseAt(ease, part);
}

void Motion::Call(const Delegate<void()>& callback) {
    if (_silent || !callback) return;
    try {
        callback();
    } catch (...) {
        LogFailure(*this, "a callback of an animation");
    }
}

void Motion::Rewind() {
    EndIfTargetIsGone();
    // Tells every Show or Go still on the stack that its moment is out of date.
    ++_run;
    _phase = Phase::Waiting;
    // Before Begin no start value is known, and writing one would overwrite the object's value
    // with a default.
    if (!_begun || _over) return;
    try {
        ApplyStart();
    } catch (...) {
        LogFailure(*this, "animating a value");
        End();
    }
}

void Motion::Restart() {
    if (_over) return;
    Rewind();
    _time = 0;
    _shown = paused = false;
}

// Works on a paused motion too, as Show does not ask for the pause. The flag keeps a callback from
// completing it a second time from inside.
void Motion::Complete(bool silent) {
    if (_over || _completing) return;
    if (silent) Silence();
    _completing = true;
    Show(Length());
    _completing = false;
    // Still not over if it is part of a sequence or a callback has restarted it.
    if (!_over) End();
}

void Motion::End() {
    if (_over) return;
    _over = true;
    EndParts();
}

SequenceMotion::~SequenceMotion() {
    for (const Part& part : _parts) {
        part.What->End();
        // Handles or the playing list may keep a part longer than the sequence, and it must not
        // keep a pointer to it.
        part.What->_sequence = nullptr;
    }
}

void SequenceMotion::Insert(double start, std::shared_ptr<Motion> motion) {
    if (!motion || motion->_over) return;
    if (motion->_sequence) throw InvalidOperation("The animation stands in another sequence");
    motion->_sequence = this;
    _lastStart = start;
    // The length is read only here: a part with delay 0.5, duration 2 and 2 loops put in at 1
    // stretches the sequence to at least 5.5.
    duration = std::max(duration, start + motion->Length());
    // Parts with the same start stay in the order they were put in.
    const auto after = std::upper_bound(_parts.begin(), _parts.end(), start,
                                        [](double time, const Part& part) { return time < part.Start; });
    _parts.insert(after, {start, std::move(motion)});
}

void SequenceMotion::Prepend(double seconds) {
    for (Part& part : _parts) part.Start += seconds;
    _lastStart += seconds;
    duration += seconds;
}

void SequenceMotion::EndAllOf(const Life& object) {
    Motion::EndAllOf(object);
    for (size_t i = 0; i < _parts.size(); ++i) _parts[i].What->EndAllOf(object);
}

void SequenceMotion::Apply(int32_t play, double progress) {
    const uint32_t run = Run();
    // Plays that a long frame has passed over still make their calls, unless there is no end to them.
    constexpr int32_t MostPlaysAtOnce = 1000;
    // Going from play 0 to 3 runs plays 0, 1 and 2 to their ends first. A gap above 1000 plays
    // jumps straight to the wanted one.
    while (play != _play) {
        const bool back = loopMode == LoopMode::BackAndForth && _play % 2 == 1;
        const int32_t next = play > _play && play - _play <= MostPlaysAtOnce ? _play + 1 : play;
        Go(back ? 0 : duration);
        if (WasChanged(run)) return;
        // There and back needs no rewind: the next play begins where this one ended.
        if (loopMode != LoopMode::BackAndForth) ApplyStart();
        if (WasChanged(run)) return;
        _play = next;
    }
    Go(progress * duration);
}

void SequenceMotion::ApplyStart() {
    _play = 0;
    _place = 0;
    // Last part first: if two parts move the same value, the start of the earlier one must be
    // written last.
    for (size_t i = _parts.size(); i-- > 0;) _parts[i].What->Rewind();
}

void SequenceMotion::EndParts() {
    for (size_t i = 0; i < _parts.size(); ++i) _parts[i].What->End();
}

void SequenceMotion::Silence() {
    Motion::Silence();
    for (const Part& part : _parts) part.What->Silence();
}

void SequenceMotion::Go(double to) {
    const uint32_t run = Run();
    const bool forth = to >= _place;
    _place = to;
    if (forth) {
        // In order of start, so an earlier part has reached its end before a later one notes its
        // start value from it. Finished parts are not shown again.
        for (size_t i = 0; i < _parts.size() && _parts[i].Start <= to + Tiny; ++i) {
            if (_parts[i].What->_phase != Phase::Finished) _parts[i].What->Show(to - _parts[i].Start);
            if (WasChanged(run)) return;
        }
        return;
    }
    // Backwards to 2 with parts at 0-1, 1-3 and 3-4: the last is rewound, the middle one shown at
    // its second 1, the first left finished.
    for (size_t i = _parts.size(); i-- > 0;) {
        const Part& part = _parts[i];
        if (part.What->_phase != Phase::Waiting && part.Start + part.What->Length() > to) {
            part.What->Show(to - part.Start);
        }
        if (WasChanged(run)) return;
    }
}

}
