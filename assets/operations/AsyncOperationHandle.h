#pragma once

#include <cstdint>
#include <exception>
#include <memory>
#include <string>
#include <vector>

#include "assets/diagnostics/DiagnosticEventType.h"
#include "platform/core/Delegate.h"
#include "platform/core/Enum.h"

// Whoever asks the asset system for something gets a handle of the work at once, waits for it, reads what it
// brought, and releases the handle once:
//
//     auto load = AssetSystem::LoadAssetAsync<Sprite>(path);
//     co_await load;
//     if (load.Status() == AsyncOperationStatus::Succeeded) _icon->SetSprite(load.Result());
//     …
//     load.Release();
namespace Foundation {

using namespace Platform;

ENUM(AsyncOperationStatus, (None, 0), (Succeeded, 1), (Failed, 2));

class AsyncOperation;
template <class T = void>
class AsyncOperationHandle;

// What all handles can do. A handle is the number of its operation and no more: copies are the same, and all
// of them become invalid with the release of the last reference, whoever held it.
class OperationHandle {
  public:
    bool IsValid() const;
    // True of an invalid handle too, so that nobody waits for it.
    bool IsCompleted() const;
    bool Ready() const { return IsCompleted(); }
    static constexpr bool IsHandle = true;
    std::string DebugName() const;

    // All that follows throws when the handle is invalid.
    AsyncOperationStatus Status() const;
    // Why it failed. Some failures have no reason to give.
    std::exception_ptr Exception() const;
    float Progress() const;
    int32_t Id() const;
    int32_t ReferenceCount() const;

    // Called once, on the main thread: during the completion or, where that is over, in a later frame.
    void Completed(Delegate<void(AsyncOperationHandle<>)> callback) const;
    void Destroyed(Delegate<void(AsyncOperationHandle<>)> callback) const;
    // The first equal one.
    void RemoveCompleted(const Delegate<void(AsyncOperationHandle<>)>& callback) const;
    void RemoveDestroyed(const Delegate<void(AsyncOperationHandle<>)>& callback) const;

    void PostDiagnosticEvent(DiagnosticEventType type, int32_t value) const;

    // Gives one reference back; this copy is invalid from then on.
    void Release();

    AsyncOperation& Operation() const;

    bool operator==(const OperationHandle&) const = default;

  protected:
    friend class AsyncOperation;
    OperationHandle() = default;
    explicit OperationHandle(int32_t id) : _id(id) {}
    void Retain() const;
    const void* AnyResult() const;
    void NeedResultOf(const std::type_info& type) const;
    // A typed callback is called through another, and found again by what it was.
    void AddTyped(std::shared_ptr<const void> typed, Delegate<void(AsyncOperationHandle<>)> through) const;
    void RemoveTyped(const Delegate<bool(const void* typed)>& isMeant) const;

    int32_t _id = 0;
};

// The handle of any operation.
template <>
class AsyncOperationHandle<void> : public OperationHandle {
  public:
    AsyncOperationHandle() = default;
    AsyncOperationHandle(const OperationHandle& other) : OperationHandle(other) {}

    // One more reference, for another holder.
    AsyncOperationHandle Acquire() const {
        Retain();
        return *this;
    }

    // This operation as one that must bring a T.
    template <class T>
    AsyncOperationHandle<T> Convert() const;

    std::vector<AsyncOperationHandle> GetDependencies() const;
};

// The handle of an operation that brings a T: an Asset<Sprite>, a Ref<SceneObject>, a list, a number.
template <class T>
class AsyncOperationHandle : public OperationHandle {
  public:
    AsyncOperationHandle() = default;

    // An empty T until there is one. Good as long as the handle is valid.
    const T& Result() const {
        static const T none{};
        const void* const result = AnyResult();
        return result ? *static_cast<const T*>(result) : none;
    }

    // const Asset<Sprite> icon = co_await load; goes on also when the handle has become invalid meanwhile.
    T AwaitedResult() const { return IsValid() ? Result() : T(); }

    using Callback = Delegate<void(AsyncOperationHandle)>;
    // As Completed, and before all that were added there.
    void CompletedT(Callback callback) const {
        const std::shared_ptr<const void> typed(new Callback(std::move(callback)));
        AddTyped(typed, [typed](AsyncOperationHandle<> handle) {
            (*static_cast<const Callback*>(typed.get()))(AsyncOperationHandle(handle));
        });
    }
    void RemoveCompletedT(const Callback& callback) const {
        RemoveTyped([&](const void* typed) { return *static_cast<const Callback*>(typed) == callback; });
    }

    AsyncOperationHandle Acquire() const {
        Retain();
        return *this;
    }

  private:
    friend class AsyncOperationHandle<void>;
    template <class, class>
    friend class AsyncOperationBase;
    explicit AsyncOperationHandle(const OperationHandle& other) : OperationHandle(other) {}
};

template <class T>
AsyncOperationHandle<T> AsyncOperationHandle<void>::Convert() const {
    if (!IsValid()) return {};
    NeedResultOf(typeid(T));
    return AsyncOperationHandle<T>(*this);
}

}
