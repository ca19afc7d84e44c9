#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "platform/core/Routine.h"
#include "platform/frame/Clock.h"

// What a routine waits for: co_await Seconds(0.5); co_await Until([&] { return _ready; });
namespace Platform {

// Frames and times always suspend, by at least a frame.
class Frames {
  public:
    explicit Frames(int64_t count) : _count(count > 1 ? count : 1) {}
    Details::Poll Begin() {
        _until = Clock::Frame() + _count;
        return Details::Poll::NextFrame;
    }
    bool Ready() const { return Clock::Frame() >= _until; }

  private:
    int64_t _count, _until = 0;
};

inline Frames NextFrame() { return Frames(1); }

class Seconds {
  public:
    explicit Seconds(double gameSeconds) : _seconds(gameSeconds) {}
    Details::Poll Begin() {
        _frame = Clock::Frame();
        _until = Clock::GameTime() + _seconds - 1e-9;
        return Details::Poll::NextFrame;
    }
    bool Ready() const { return Clock::Frame() > _frame && Clock::GameTime() >= _until; }

  private:
    double _seconds, _until = 0;
    int64_t _frame = 0;
};

class RealSeconds {
  public:
    explicit RealSeconds(double seconds) : _seconds(seconds) {}
    Details::Poll Begin() {
        _frame = Clock::Frame();
        _until = Clock::RealTime() + _seconds - 1e-9;
        return Details::Poll::NextFrame;
    }
    bool Ready() const { return Clock::Frame() > _frame && Clock::RealTime() >= _until; }

  private:
    double _seconds, _until = 0;
    int64_t _frame = 0;
};

// After drawing; asked for while the frame is ending already, after the next frame's drawing.
class EndOfFrame {
  public:
    Details::Poll Begin() {
        _ends = Clock::EndsOfFrame();
        return Details::Poll::EndOfFrame;
    }
    Details::Poll NextPoll() const {
        return Clock::EndsOfFrame() > _ends ? Details::Poll::Now : Details::Poll::EndOfFrame;
    }

  private:
    int64_t _ends = 0;
};

// Looks at the condition now, then once a frame.
template <class Condition>
class Until {
  public:
    explicit Until(Condition condition) : _condition(std::move(condition)) {}
    bool Ready() { return _condition(); }

  private:
    Condition _condition;
};

// Ends with the last of several routines; Any ends with the first and stops the others.
class All {
  public:
    explicit All(std::vector<Routine<>> routines) : _routines(std::move(routines)) {}
    template <class... More>
    explicit All(Routine<> first, More... more) {
        _routines.push_back(std::move(first));
        (_routines.push_back(std::move(more)), ...);
    }
    Details::Poll NextPoll() { return Step(_routines.size()); }

  protected:
    // Steps them all until `enough` have ended.
    Details::Poll Step(size_t enough);

    std::vector<Routine<>> _routines;
    size_t _ended = 0;
};

class Any : public All {
  public:
    using All::All;
    Details::Poll NextPoll() { return Step(1); }
};

}
