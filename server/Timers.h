#pragma once

#include <functional>
#include <map>
#include <memory>

namespace Server {

// What the servers do later, by the clock of the game.
class Timers {
  public:
    // Forgotten when the owner is gone by then.
    void After(double seconds, std::weak_ptr<const void> owner, std::function<void()> action);

    // Does what is due.
    void Pass();
    // Seconds until something is due, at most this long.
    double Left(double longest) const;

  private:
    struct Action {
        std::weak_ptr<const void> Owner;
        std::function<void()> Do;
    };
    std::multimap<double, Action> _actions;
};

// One thing to do later. It is called off when another is started, and when its holder goes.
class Timer {
  public:
    void Start(Timers& timers, double seconds, std::function<void()> action) {
        _owner = std::make_shared<char>();
        timers.After(seconds, _owner, std::move(action));
    }
    void Stop() { _owner = nullptr; }

  private:
    std::shared_ptr<char> _owner;
};

}
