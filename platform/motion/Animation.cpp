/*
 * Controls motions through handles that do not keep them alive. Each call locks the handle's
 * pointer: when the motion has gone, the controls do nothing and the queries answer false, but
 * Made throws. CallAfter and MakeSequence create a motion, give it to Play and return a handle,
 * and a Sequence can be filled only until it has begun.
 */
#include "platform/motion/Animation.h"

#include "platform/core/Error.h"

namespace Platform {

std::shared_ptr<Details::Motion> Animation::Made() const {
    auto motion = _motion.lock();
    if (!motion) throw InvalidOperation("An animation that has ended takes no more options");
    return motion;
}

void Animation::Kill() const {
    if (const auto motion = _motion.lock()) motion->End();
}

void Animation::Complete() const {
    if (const auto motion = _motion.lock()) motion->Complete(false);
}

void Animation::Complete(SilentType) const {
    if (const auto motion = _motion.lock()) motion->Complete(true);
}

void Animation::Pause() const {
    if (const auto motion = _motion.lock()) motion->paused = true;
}

void Animation::Resume() const {
    if (const auto motion = _motion.lock()) motion->paused = false;
}

void Animation::Restart() const {
    if (const auto motion = _motion.lock()) motion->Restart();
}

// A paused animation still counts as active; IsPlaying leaves it out.
bool Animation::IsActive() const {
    const auto motion = _motion.lock();
    return motion && motion->IsActive();
}

bool Animation::IsPlaying() const {
    const auto motion = _motion.lock();
    return motion && motion->IsActive() && !motion->paused;
}

void Animation::ResetForTests() { Details::DropAll(); }

DelayedCall CallAfter(double seconds, Delegate<void()> callback) {
    auto motion = std::make_shared<Details::Motion>();
    // A negative delay or NaN becomes 0. The motion has nothing to animate, only a length and a
    // callback for its end.
    motion->duration = seconds > 0 ? seconds : 0;
    motion->onComplete = std::move(callback);
    Details::Play(motion);
    return DelayedCall(motion);
}

Sequence MakeSequence() {
    auto motion = std::make_shared<Details::SequenceMotion>();
    Details::Play(motion);
    return Sequence(motion);
}

Details::SequenceMotion& Sequence::Parts() const {
    // The cast is not checked: a Sequence must hold a SequenceMotion, as the one from MakeSequence
    // does.
    auto& sequence = static_cast<Details::SequenceMotion&>(*Made());
    if (sequence.HasBegun()) throw InvalidOperation("A sequence that has begun takes no more animations");
    return sequence;
}

Sequence& Sequence::Append(const Animation& animation) {
    // Placed at the sequence's present length: with 3 s in it, the new part starts at 3. An
    // animation that has ended reaches Insert as a null pointer.
    Parts().Insert(Parts().duration, animation._motion.lock());
    return *this;
}

Sequence& Sequence::Join(const Animation& animation) {
    // Takes the sequence's last start instead of its length, so the part runs beside the one
    // before it rather than after it.
    Parts().Insert(Parts().LastStart(), animation._motion.lock());
    return *this;
}

Sequence& Sequence::JoinAtStart(const Animation& animation) {
    Parts().Insert(0, animation._motion.lock());
    return *this;
}

Sequence& Sequence::AppendInterval(double seconds) {
    Parts().AddInterval(seconds);
    return *this;
}

Sequence& Sequence::PrependInterval(double seconds) {
    Parts().Prepend(seconds);
    return *this;
}

Sequence& Sequence::AppendCallback(Delegate<void()> callback) {
    // The callback becomes a motion of no length, placed like any other part at the present end.
    return Append(CallAfter(0, std::move(callback)));
}

void KillAllOf(const Alive& target) { Details::EndAllOf(target.GetLife()); }

}
