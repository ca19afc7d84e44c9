#pragma once

#include <memory>
#include <type_traits>
#include <utility>

#include "platform/motion/Motion.h"

// Values that move by themselves:
//
//     _fade = Animate([this] { return _alpha; }, [this](float alpha) { _alpha = alpha; }, 0.0f, 0.3)
//                 .Target(this).Ease(Ease::OutSine).OnComplete(Bind<&Window::Close>(this));
//
// Nothing moves inside the call. The first turn, after the updates of the frame, shows the start; time runs
// from the next frame on. A sequence holds several of them. The forms for scene objects are in
// platform/motion/ObjectAnimations.h.
namespace Platform {

inline constexpr struct SilentType {
} Silent;

// A handle to what plays, or did: on something that has ended all of this does nothing.
class Animation {
  public:
    Animation() = default;

    // Values stay where they are, and nobody hears of the end.
    void Kill() const;
    // Jumps to the end.
    void Complete() const;
    void Complete(SilentType) const;

    void Pause() const;
    void Resume() const;
    void Restart() const;

    // From the making to the end, however that comes; playing means active and not paused.
    bool IsActive() const;
    bool IsPlaying() const;

    // co_await animation;
    bool Ready() const { return !IsActive(); }
    static constexpr bool IsHandle = true;

    static void ResetForTests();

  protected:
    friend class Sequence;
    explicit Animation(const std::shared_ptr<Details::Motion>& motion) : _motion(motion) {}
    // For the options: throws when the animation has ended.
    std::shared_ptr<Details::Motion> Made() const;

    std::weak_ptr<Details::Motion> _motion;
};

// What can be said of every animation while it is being made.
template <class Self>
class AnimationOptions : public Animation {
  public:
    // Once this object is gone, the animation ends in silence. Switching it off changes nothing.
    template <class T>
    Self& Target(T* object) {
        if (object) {
            const auto motion = Made();
            (motion->target == Life() ? motion->target : motion->owner) = Details::AliveOf(object).GetLife();
        } else {
            Kill();
        }
        return This();
    }
    Self& Target(const auto& ref)
        requires requires { ref.Get(); }
    {
        return Target(ref.Get());
    }

    Self& Delay(double seconds) {
        Made()->delay = seconds > 0 ? seconds : 0;
        return This();
    }
    Self& Ease(Platform::Ease ease) {
        Made()->ease = ease;
        return This();
    }
    Self& Ease(Curve curve) {
        const auto motion = Made();
        motion->ease = Platform::Ease::Custom;
        motion->curve = std::make_unique<const Curve>(std::move(curve));
        return This();
    }
    // 0 is one play, a negative number plays without end.
    Self& Loops(int32_t count, LoopMode mode = LoopMode::Restart) {
        const auto motion = Made();
        motion->loops = count < 0 ? 2'147'483'647 : count == 0 ? 1 : count;
        motion->loopMode = mode;
        return This();
    }
    // Goes on while the game's time stands still.
    Self& RealTime() {
        Made()->realTime = true;
        return This();
    }

    // After the delay, before the start value is taken.
    Self& OnStart(Delegate<void()> callback) {
        Made()->onStart = std::move(callback);
        return This();
    }
    // The animation has ended when this is called: the callback may start the next one in the same field.
    Self& OnComplete(Delegate<void()> callback) {
        Made()->onComplete = std::move(callback);
        return This();
    }

  protected:
    using Animation::Animation;

  private:
    Self& This() { return static_cast<Self&>(*this); }
};

template <class T>
class ValueAnimation : public AnimationOptions<ValueAnimation<T>> {
  public:
    explicit ValueAnimation(const std::shared_ptr<Details::ValueMotion<T>>& motion)
        : AnimationOptions<ValueAnimation<T>>(motion) {}

    // Otherwise the value starts from where it is when the animation begins: after its delay, and in its
    // place in a sequence.
    ValueAnimation& From(const T& value) {
        auto& motion = Values();
        motion.from = value;
        motion.hasFrom = true;
        return *this;
    }
    // Another way than the straight one.
    ValueAnimation& Along(std::function<T(const T& from, const T& to, double progress)> way) {
        Values().way = std::move(way);
        return *this;
    }
    ValueAnimation& OnStep(Delegate<void(const T&)> callback) {
        Values().onStep = std::move(callback);
        return *this;
    }

  private:
    Details::ValueMotion<T>& Values() { return static_cast<Details::ValueMotion<T>&>(*this->Made()); }
};

// For numbers, vectors, colours and rotations, which turn the short way.
template <class Getter, class Setter, class T = std::decay_t<std::invoke_result_t<Getter&>>>
ValueAnimation<T> Animate(Getter getter, Setter setter, const std::type_identity_t<T>& to, double seconds) {
    auto motion =
        std::make_shared<Details::AccessedMotion<T, Getter, Setter>>(std::move(getter), std::move(setter));
    motion->to = to;
    motion->duration = seconds > 0 ? seconds : 0;
    Details::Play(motion);
    return ValueAnimation<T>(motion);
}

class DelayedCall : public AnimationOptions<DelayedCall> {
  public:
    explicit DelayedCall(const std::shared_ptr<Details::Motion>& motion) : AnimationOptions(motion) {}
};

// Can be killed unrun.
DelayedCall CallAfter(double seconds, Delegate<void()> callback);

// Animations one after another and side by side, which then live by the sequence's time. An empty sequence
// completes at its first turn. Its loops are Restart or BackAndForth; callbacks run on the way forth only.
class Sequence : public AnimationOptions<Sequence> {
  public:
    // None; MakeSequence begins one.
    Sequence() = default;

    Sequence& Append(const Animation& animation);
    // Beside the one that was put in before.
    Sequence& Join(const Animation& animation);
    Sequence& JoinAtStart(const Animation& animation);
    Sequence& AppendInterval(double seconds);
    Sequence& PrependInterval(double seconds);
    Sequence& AppendCallback(Delegate<void()> callback);

  private:
    friend Sequence MakeSequence();
    explicit Sequence(const std::shared_ptr<Details::SequenceMotion>& motion) : AnimationOptions(motion) {}
    Details::SequenceMotion& Parts() const;
};

Sequence MakeSequence();

// Ends all that have this object as their target.
void KillAllOf(const Alive& target);

}
