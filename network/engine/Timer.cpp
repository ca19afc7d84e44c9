/*
 * Turns a clock into steps: a timer adds the time since its last update to a total, scaled by its
 * magnification, and a regulator compares that total with the moment it next falls due. Neither
 * moves until somebody calls Update, and a timer that follows another sees new time only after
 * that one has been updated. A smoother stands apart and averages a ring of values.
 */
#include "network/engine/Timer.h"

#include <algorithm>
#include <numeric>
#include <random>

#include "platform/frame/Clock.h"

namespace ixengine::foundation {

Timer::Timer(bool isStart, float magnification) : _magnification(magnification) {
    if (isStart) Start();
}

Timer::Timer(const Timer& baseTimer, bool isStart, float magnification)
    : _baseTimer(&baseTimer), _magnification(magnification) {
    if (isStart) Start();
}

int64_t Timer::Now() const {
    return _baseTimer ? _baseTimer->TotalTime() : Platform::Clock::RealMilliseconds();
}

void Timer::Start() {
    _active = true;
    _prevTime = Now();
}

int64_t Timer::Update() {
    if (!_active) return _elapsedTime;
    const int64_t now = Now();
    // A clock that has gone back counts as no time, so the total never shrinks by it.
    _elapsedTime = std::max<int64_t>(now - _prevTime, 0);
    _prevTime = now;
    // The fraction is dropped at each update, not carried on: 33 ms at 0.5 add 16.
    _totalTime += static_cast<int64_t>(_magnification * static_cast<float>(_elapsedTime));
    return _elapsedTime;
}

Regulator::Regulator(const Timer& timer, int64_t updatePeriod, int64_t updatePeriodVariator)
    : _timer(timer), _updatePeriod(updatePeriod), _updatePeriodVariator(updatePeriodVariator) {
    Restart();
}

void Regulator::Restart() {
    // Counts from now, not from the moment that was due: a period of 100 due at 100 but checked at
    // 130 is next due at 230.
    _nextUpdateTime = _timer.TotalTime() + _updatePeriod;
    if (_updatePeriodVariator > 0) {
        thread_local std::minstd_rand random(std::random_device{}());
        _nextUpdateTime += std::uniform_int_distribution<int64_t>(0, _updatePeriodVariator)(random);
    }
}

bool Regulator::IsReady(bool isClear) {
    if (_updatePeriod <= 0) return _updatePeriod == 0;
    if (_timer.TotalTime() < _nextUpdateTime) return false;
    if (isClear) Restart();
    return true;
}

int64_t Smoother::Update(int64_t mostRecentValue) {
    _history[_nextUpdateSlot] = mostRecentValue;
    _nextUpdateSlot = (_nextUpdateSlot + 1) % _history.size();
    return SmoothedValue();
}

int64_t Smoother::SmoothedValue() const {
    return std::accumulate(_history.begin(), _history.end(), int64_t{0}) /
           static_cast<int64_t>(_history.size());
}

}
