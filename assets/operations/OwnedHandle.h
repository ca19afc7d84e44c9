/*
 * Ties one reference to an operation to the lifetime of an object. Moving hands the reference on
 * and leaves the source empty, so that one holder alone releases it.
 */
#pragma once

#include <utility>

#include "assets/operations/AsyncOperationHandle.h"

namespace Foundation {

// A handle that is released with its holder, or when another takes its place.
template <class T = void>
class OwnedHandle {
  public:
    OwnedHandle() = default;
    OwnedHandle(AsyncOperationHandle<T> handle) : _handle(handle) {}
    OwnedHandle(OwnedHandle&& other) noexcept : _handle(std::exchange(other._handle, {})) {}
    // Taken by value: after the swap the old handle lies in the parameter, whose destructor
    // releases it.
    OwnedHandle& operator=(OwnedHandle other) noexcept {
        std::swap(_handle, other._handle);
        return *this;
    }
    ~OwnedHandle() { Release(); }

    const AsyncOperationHandle<T>& operator*() const { return _handle; }
    const AsyncOperationHandle<T>* operator->() const { return &_handle; }
    bool HasSucceeded() const {
        return _handle.IsValid() && _handle.Status() == AsyncOperationStatus::Succeeded;
    }

    void Release() {
        // Emptied first, so that a second call does nothing.
        AsyncOperationHandle<T> handle = std::exchange(_handle, {});
        if (handle.IsValid()) handle.Release();
    }

  private:
    AsyncOperationHandle<T> _handle;
};

}
