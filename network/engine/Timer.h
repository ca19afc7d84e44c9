#pragma once

#include <atomic>
#include <cstdint>
#include <vector>

namespace ixengine::foundation {

// A clock in milliseconds that moves only when it is updated. Any thread may read it.
class Timer {
  public:
    explicit Timer(bool isStart = true, float magnification = 1);
    // Follows another timer instead of the game's clock.
    Timer(const Timer& baseTimer, bool isStart, float magnification);

    void Start();
    // Answers the time since the last update, before magnification.
    int64_t Update();

    int64_t TotalTime() const { return _totalTime; }
    // As the last update answered, for the thread that updates. Nothing uses it yet.
    int64_t ElapsedTime() const { return _elapsedTime; }

  private:
    int64_t Now() const;

    const Timer* _baseTimer = nullptr;
    const float _magnification;
    bool _active = false;
    int64_t _prevTime = 0;
    int64_t _elapsedTime = 0;
    std::atomic<int64_t> _totalTime = 0;
};

// Is ready once in a period of a timer: always with a period of 0, never with one below.
class Regulator {
  public:
    // Each period is longer by a random part of the variator.
    Regulator(const Timer& timer, int64_t updatePeriod, int64_t updatePeriodVariator = 0);

    void Restart();
    // Unless told not to, a check that finds it ready starts the next period.
    bool IsReady(bool isClear = true);

  private:
    const Timer& _timer;
    const int64_t _updatePeriod;
    const int64_t _updatePeriodVariator;
    int64_t _nextUpdateTime;
};

// The mean of the last values. Those that have not come yet count as 0.
class Smoother {
  public:
    explicit Smoother(size_t sampleSize) : _history(sampleSize) {}

    int64_t Update(int64_t mostRecentValue);
    int64_t SmoothedValue() const;

  private:
    std::vector<int64_t> _history;
    size_t _nextUpdateSlot = 0;
};

}
