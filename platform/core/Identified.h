#pragma once

#include <cstdint>

#include "platform/core/Alive.h"

namespace Platform {

// A scene object, component, template or loaded asset: all share one series of ids, which starts at 1 and
// never repeats in a run.
class Identified : public Alive {
  public:
    int32_t InstanceId() const { return _id; }

  protected:
    Identified() : _id(NextId()) {}
    Identified(const Identified& other) : Alive(other), _id(NextId()) {}
    Identified& operator=(const Identified&) { return *this; }
    ~Identified() = default;

  private:
    static int32_t NextId();

    const int32_t _id;
};

}
