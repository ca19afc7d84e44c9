#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "platform/core/Alive.h"
#include "platform/core/Delegate.h"
#include "platform/motion/Between.h"
#include "platform/motion/Curve.h"
#include "platform/motion/Ease.h"

namespace Platform {

enum class LoopMode { Restart = 0, BackAndForth = 1, Incremental = 2 };

}

// What an animation handle stands for.
namespace Platform::Details {

class SequenceMotion;

// Something that runs by a time of its own: a delay, then one or more plays.
class Motion : public std::enable_shared_from_this<Motion> {
  public:
    double delay = 0;
    double duration = 0;
    int32_t loops = 1;
    LoopMode loopMode = LoopMode::Restart;
    Ease ease = Ease::Default;
    std::unique_ptr<const Curve> curve;
    bool realTime = false;
    bool paused = false;
    // It ends with either: what it writes into, and who else has made it his own.
    Life target, owner;
    Delegate<void()> onStart, onComplete;

    virtual ~Motion() = default;

    double Length() const { return delay + duration * loops; }
    bool IsActive() const;
    bool HasBegun() const { return _begun; }
    bool IsOver() const { return _over; }
    bool IsJoined() const { return _sequence; }

    // One turn of what stands in no sequence: the first shows its start, the others go on by this time.
    void Advance(double seconds);

    // Takes the state of this moment of its time, calling back what has come about on the way.
    void Show(double time);
    // Back to the start, to be played again.
    void Rewind();
    void Restart();
    void Complete(bool silent);
    // For good, as it stands.
    void End();
    virtual void EndAllOf(const Life& object) {
        if (target == object || owner == object) End();
    }

  protected:
    enum class Phase : uint8_t { Waiting, Playing, Finished };

    // Takes note of where it starts.
    virtual void Begin() {}
    // Progress is 0 at the start of a play and 1 at its end, eased; a play back runs from 1 to 0.
    virtual void Apply([[maybe_unused]] int32_t play, [[maybe_unused]] double progress) {}
    virtual void ApplyStart() {}
    virtual void EndParts() {}
    virtual void Silence() { _silent = true; }

    // Whether a callback has ended, restarted or moved what is being shown.
    bool WasChanged(uint32_t run) const { return _over || run != _run; }
    uint32_t Run() const { return _run; }

  private:
    friend class SequenceMotion;

    void EndIfTargetIsGone();
    void Call(const Delegate<void()>& callback);
    double Eased(int32_t play, double part) const;

    SequenceMotion* _sequence = nullptr;
    double _time = 0;
    uint32_t _run = 0;
    Phase _phase = Phase::Waiting;
    bool _shown = false;
    bool _begun = false;
    bool _over = false;
    bool _silent = false;
    bool _completing = false;
};

class SequenceMotion final : public Motion {
  public:
    SequenceMotion() { ease = Ease::Linear; }
    ~SequenceMotion() override;

    double LastStart() const { return _lastStart; }
    void Insert(double start, std::shared_ptr<Motion> motion);
    void Prepend(double seconds);
    void AddInterval(double seconds) {
        _lastStart = duration;
        duration += seconds;
    }

    void EndAllOf(const Life& object) override;

  protected:
    void Apply(int32_t play, double progress) override;
    void ApplyStart() override;
    void EndParts() override;
    void Silence() override;

  private:
    struct Part {
        double Start;
        std::shared_ptr<Motion> What;
    };
    void Go(double to);

    std::vector<Part> _parts;  // by their start
    double _lastStart = 0;
    double _place = 0;
    int32_t _play = 0;
};

template <class T>
class ValueMotion : public Motion {
  public:
    T from{}, to{};
    bool hasFrom = false;
    Delegate<void(const T&)> onStep;
    // Another way from start to end than the straight one.
    std::function<T(const T& from, const T& to, double progress)> way;

  protected:
    virtual T Get() = 0;
    virtual void Set(const T& value) = 0;

    void Begin() override {
        if (!hasFrom) from = Get();
    }
    void ApplyStart() override { Apply(0, 0); }
    void Apply(int32_t play, double progress) override {
        const uint32_t run = Run();
        const T value = At(play, progress);
        Set(value);
        if (onStep && !WasChanged(run)) onStep(value);
    }

  private:
    T At(int32_t play, double progress) const {
        if (loopMode == LoopMode::Incremental && play > 0) progress += play;
        if (way) return way(from, to, progress);
        if (progress == 0) return from;
        return progress == 1 ? to : Between(from, to, progress);
    }
};

template <class T, class Getter, class Setter>
class AccessedMotion final : public ValueMotion<T> {
  public:
    AccessedMotion(Getter get, Setter set) : _get(std::move(get)), _set(std::move(set)) {}

  private:
    T Get() override { return _get(); }
    void Set(const T& value) override { _set(value); }

    Getter _get;
    Setter _set;
};

// Gives it its turns from the next one on.
void Play(std::shared_ptr<Motion> motion);

void EndAllOf(const Life& target);
void DropAll();

}
