#pragma once

#include "platform/core/Event.h"

namespace World {

class IMemoryManager {
  public:
    Platform::Event<> NotifyLowMemory;

    // One clean-up runs at a time: a wish that comes meanwhile is dropped.
    virtual void CleanUpMemory() = 0;

  protected:
    ~IMemoryManager() = default;
};

}
