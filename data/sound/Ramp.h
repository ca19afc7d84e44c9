/*
 * Moves a level in a straight line from one value to another as time is fed to it. Start begins a
 * move, Advance carries it on, and Set ends it without reporting an end.
 */
#pragma once

#include <algorithm>

namespace Tovanel::Sound {

// A level, perhaps on its way to another one.
class Ramp {
  public:
    float Level() const { return _level; }
    bool IsRunning() const { return _isRunning; }

    void Set(float level) {
        _level = level;
        _isRunning = false;
    }
    void Start(float from, float to, float duration) {
        *this = {};
        _level = _from = from;
        _to = to;
        _duration = duration;
        _isRunning = true;
    }
    // True when this step has reached the end.
    bool Advance(float seconds) {
        if (!_isRunning) return false;
        _time += seconds;
        // From 1 to 0.2 in 0.7 seconds, the level is 0.6 after 0.35. Without a duration, the first
        // step longer than zero ends it.
        const float part = _duration > 0 ? std::min(_time / _duration, 1.0f) : float(_time > 0);
        _level = part == 1 ? _to : _from + (_to - _from) * part;
        _isRunning = part < 1;
        return !_isRunning;
    }

  private:
    float _from = 1, _to = 1, _duration = 0, _time = 0, _level = 1;
    bool _isRunning = false;
};

}
