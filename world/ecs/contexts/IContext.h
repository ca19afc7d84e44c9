#pragma once

namespace World {

// The service through which scenes find the present world.
class IContext {
  public:
    virtual bool IsInitialized() const = 0;
    // It will never be initialized, and has left for the error scene.
    virtual bool HasFailed() const = 0;
    // Nobody finds the world from now on; it ends with this frame.
    virtual void Dispose() = 0;

  protected:
    ~IContext() = default;
};

}
