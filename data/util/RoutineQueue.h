#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "platform/core/Routine.h"

namespace Data {

// Lets only so many routines run at a time, the others in the order given:
// RoutineQueue _queue{1, [this](Routine<> routine) { Start(std::move(routine)); }};
class RoutineQueue {
  public:
    using RoutineStarter = std::function<void(Platform::Routine<>)>;

    RoutineQueue(uint32_t maxActive, RoutineStarter routineStarter);
    // What waits is dropped; what runs ends with whoever runs it.
    ~RoutineQueue();
    RoutineQueue(const RoutineQueue&) = delete;

    void Run(Platform::Routine<> routine);

  private:
    struct State;
    static Platform::Routine<> RunOne(std::shared_ptr<State> state, Platform::Routine<> routine);

    const std::shared_ptr<State> _state;
};

}
