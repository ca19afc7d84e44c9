#pragma once

#include <memory>
#include <string>
#include <typeinfo>
#include <utility>

#include "assets/operations/AsyncOperationHandle.h"
#include "assets/operations/DelegateList.h"
#include "assets/operations/ResultKey.h"
#include "platform/core/Routine.h"

namespace Foundation {

// Work that brings something, shared by all who hold a handle of it and gone with the last of them. It lives
// until then, and to the end of the frame, so that its own code may still be running when it is released.
// Derive from AsyncOperationBase<T>.
class AsyncOperation : public Alive {
  public:
    AsyncOperation(const AsyncOperation&) = delete;
    virtual ~AsyncOperation() = default;

    // Begins at once or, where there is something to wait for, after that. The caller gets the one reference.
    // With a failed dependency it fails without having begun.
    static AsyncOperationHandle<> StartAsync(std::unique_ptr<AsyncOperation> operation,
                                             AsyncOperationHandle<> dependency = {});

    int32_t Id() const { return _id; }
    AsyncOperationStatus Status() const { return _status; }
    const std::exception_ptr& Exception() const { return _exception; }
    int32_t ReferenceCount() const { return _refCount; }
    AsyncOperationHandle<> Handle() const { return OperationHandle(_id); }

    virtual std::string DebugName() const;
    // With its state.
    virtual std::string ToString() const;
    // A path as names show it.
    static std::string ShortenPath(const std::string& path, bool keepExtension);
    virtual float Progress() const { return IsCompleted() ? 1 : 0; }
    bool IsCompleted() const { return _status != AsyncOperationStatus::None; }
    virtual void GetDependencies(std::vector<AsyncOperationHandle<>>& list) const;

    // What it brings, and how that is told from other things that can be released by themselves.
    virtual const std::type_info& ResultType() const = 0;
    virtual const void* Result() const = 0;
    virtual ResultKey Key() const { return {}; }
    // It has brought an object of a scene, which somebody has destroyed since.
    virtual bool IsResultDestroyed() const { return false; }

    void Completed(Delegate<void(AsyncOperationHandle<>)> callback);
    void CompletedFirst(Delegate<void(AsyncOperationHandle<>)> callback);
    void Destroyed(Delegate<void(AsyncOperationHandle<>)> callback) { _destroyed.Add(std::move(callback)); }

    void Retain();
    void Release(int32_t count = 1);
    void ReleaseAll() { Release(_refCount); }

    // Called when others may no longer be given this operation: it has failed or ends.
    void WhenUnfit(Delegate<void(const AsyncOperation&)> callback) { _unfit = std::move(callback); }

    // Who hears of failures, instead of the log.
    using ExceptionHandler = Delegate<void(AsyncOperationHandle<>, std::exception_ptr)>;
    static void SetExceptionHandler(ExceptionHandler handler);

    // Who hears of all that happens to operations.
    using DiagnosticHandler = Delegate<void(const AsyncOperation&, DiagnosticEventType, int32_t value)>;
    static void SetDiagnosticHandler(DiagnosticHandler handler);
    void PostDiagnosticEvent(DiagnosticEventType type, int32_t value = 0) const;

    static AsyncOperation* Find(int32_t id);
    // How many somebody holds.
    static size_t Count();
    // For the loop.
    static void RunLateCallbacks();
    static void ResetForTests();

  protected:
    AsyncOperation() = default;

    virtual void Execute() = 0;
    virtual void OnComplete() {}
    // With the last reference: gives back what it holds.
    virtual void Destroy() {}

    // Exactly once, when the result is in place.
    void Complete(bool success, std::exception_ptr exception = nullptr);

    // For a routine that completes the operation: what it throws fails it, or nobody would ever hear more.
    Routine<> Guarded(Routine<> routine);

    // Executes also when what it waited for has failed.
    void IgnoreDependencyFailure() { _ignoresFailure = true; }

  private:
    friend class OperationHandle;
    struct TypedCallback {
        std::shared_ptr<const void> Typed;
        Delegate<void(AsyncOperationHandle<>)> Through;
    };

    void FailWithCaught();
    void OnDependencyCompleted(AsyncOperationHandle<> dependency);
    void TellCompleted();
    void TellLater();

    AsyncOperationHandle<> _dependency;
    AsyncOperationStatus _status = AsyncOperationStatus::None;
    bool _ignoresFailure = false;
    bool _tellsLater = false;
    int32_t _id = -1;
    int32_t _refCount = 1;
    std::exception_ptr _exception;
    DelegateList<AsyncOperationHandle<>> _completedFirst, _completed, _destroyed;
    std::vector<TypedCallback> _typed;
    Delegate<void(const AsyncOperation&)> _unfit;
};

// The base of operations that bring a T. Base adds to AsyncOperation what does not depend on T.
template <class T, class Base = AsyncOperation>
class AsyncOperationBase : public Base {
  public:
    using Base::Base;
    using ResultOf = T;
    AsyncOperationHandle<T> Handle() const { return AsyncOperationHandle<T>(AsyncOperation::Handle()); }
    const std::type_info& ResultType() const override { return typeid(T); }
    const void* Result() const override { return &_result; }
    ResultKey Key() const override { return KeyOrNone(_result); }
    bool IsResultDestroyed() const override { return IsDestroyed(_result); }

  protected:
    void Complete(T result, bool success, std::exception_ptr exception = nullptr) {
        _result = std::move(result);
        AsyncOperation::Complete(success, std::move(exception));
    }
    void Fail(std::exception_ptr exception) { AsyncOperation::Complete(false, std::move(exception)); }

  private:
    T _result{};
};

// One that is over when it starts.
template <class T>
class CompletedOperation : public AsyncOperationBase<T> {
  public:
    CompletedOperation(T result, std::exception_ptr exception)
        : _result(std::move(result)), _exception(std::move(exception)) {}
    std::string DebugName() const override {
        return "Completed<" + ShortTypeName(typeid(T)) + ">(" + NameOf(this->Status()) + ")";
    }

  private:
    void Execute() override { this->Complete(std::move(_result), !_exception, _exception); }

    T _result;
    std::exception_ptr _exception;
};

}
