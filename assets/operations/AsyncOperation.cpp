/*
 * Keeps operations in one table by id and counts their references. StartAsync enters an operation
 * there with a reference of its own and executes it once its dependency is over; Complete fixes
 * the status, tells the callbacks and gives that reference back. The release that brings the count
 * to zero takes the operation out of the table and parks it until the next loop turn, which also
 * serves callbacks added after completion. The table has no lock, so calls belong on one thread.
 */
#include "assets/operations/AsyncOperation.h"

#include <filesystem>
#include <unordered_map>

#include "assets/operations/AssetErrors.h"
#include "foundation/Logger.h"
#include "foundation/bytes/ToStringBuilder.h"
#include "platform/core/Error.h"
#include "platform/core/Format.h"
#include "platform/frame/Loop.h"

namespace Foundation {

namespace {

struct Operations {
    std::unordered_map<int32_t, std::unique_ptr<AsyncOperation>> living;
    std::vector<std::unique_ptr<AsyncOperation>> ended;
    std::vector<int32_t> late;  // with callbacks added after their completion
    // Above the 0 of an empty handle and the -1 of an operation not yet started, so neither is
    // ever found.
    int32_t nextId = 100;
    AsyncOperation::ExceptionHandler exceptionHandler;
    AsyncOperation::DiagnosticHandler diagnosticHandler;
};

Operations& All() {
    // Never destroyed: static objects of other files may hold handles.
    static Operations& all = *new Operations;
    return all;
}

// Others derive from operations: what their parts throw must not keep references from coming back.
template <class F>
void Guard(const AsyncOperation& operation, const char* what, F part) {
    try {
        part();
    } catch (...) {
        Log::Exception(std::current_exception(), what + (' ' + operation.DebugName()));
    }
}

void Report(const AsyncOperation& operation) {
    if (!operation.Exception()) return;
    if (const auto handler = All().exceptionHandler)
        return handler(operation.Handle(), operation.Exception());
    // "InvalidKeyException: Invalid key, Key=x"
    const std::string error = Describe(operation.Exception());
    // In this example the colon is at 19, so the name is the first 19 characters and the message
    // starts at 21. Without a colon the whole text becomes the name and the message is empty.
    const size_t colon = std::min(error.find(": "), error.size());
    Logger::Get("ResourceManager")
        .LogError(Format("{0} encountered in operation {1}: {2}", error.substr(0, colon),
                         operation.DebugName(), error.substr(std::min(colon + 2, error.size()))));
}

}

AsyncOperationHandle<> AsyncOperation::StartAsync(std::unique_ptr<AsyncOperation> started,
                                                  AsyncOperationHandle<> dependency) {
    AsyncOperation& operation = Need(started);
    operation._id = All().nextId++;
    All().living.emplace(operation._id, std::move(started));
    operation._dependency = dependency;
    operation.PostDiagnosticEvent(DiagnosticEventType::AsyncOperationCreate);
    operation.PostDiagnosticEvent(DiagnosticEventType::AsyncOperationProgress, 0);
    operation.Retain();  // until it completes
    // An empty or invalid handle counts as completed, so an operation without a dependency
    // executes before this returns. If it also completes there, the count goes from 2 back to 1,
    // the caller's.
    if (dependency.IsCompleted()) {
        operation.OnDependencyCompleted(dependency);
    } else {
        dependency.Completed(Bind<&AsyncOperation::OnDependencyCompleted>(&operation));
    }
    return operation.Handle();
}

void AsyncOperation::OnDependencyCompleted(AsyncOperationHandle<> dependency) {
    // Status throws on an invalid handle, hence the check before it; a dependency that is gone
    // does not stop the work.
    if (!_ignoresFailure && dependency.IsValid() && dependency.Status() == AsyncOperationStatus::Failed) {
        return Complete(false, std::make_exception_ptr(DependencyFailedException(dependency.Exception())));
    }
    try {
        Execute();
    } catch (...) {
        FailWithCaught();
    }
}

Routine<> AsyncOperation::Guarded(Routine<> routine) {
    try {
        co_await std::move(routine);
    } catch (...) {
        FailWithCaught();
    }
}

// To be called inside a catch block, where the current exception is. A completed operation keeps
// its result, so a later exception is only logged.
void AsyncOperation::FailWithCaught() {
    if (!IsCompleted()) return Complete(false, std::current_exception());
    Log::Exception(std::current_exception(), "After completing " + DebugName());
}

void AsyncOperation::Complete(bool success, std::exception_ptr exception) {
    if (IsCompleted()) throw InvalidOperation(ToString() + " completed twice");
    // Set before others are told, so that handlers and callbacks find the operation completed and
    // a second completion from within them throws.
    _status = success ? AsyncOperationStatus::Succeeded : AsyncOperationStatus::Failed;
    PostDiagnosticEvent(DiagnosticEventType::AsyncOperationProgress, 1);
    PostDiagnosticEvent(DiagnosticEventType::AsyncOperationCompleted);
    if (!success) {
        PostDiagnosticEvent(DiagnosticEventType::AsyncOperationFail);
        TakeOut(_unfit)(*this);
        _exception = std::move(exception);
        Guard(*this, "Reporting the failure of", [&] { Report(*this); });
    }
    Guard(*this, "Completing", [&] { OnComplete(); });
    TellCompleted();
    // Somebody may have released more than was his.
    if (_refCount > 0) Release();
}

void AsyncOperation::TellCompleted() {
    // The callbacks of CompletedFirst go before the others. Each list is cleared once told, since
    // a callback is called once; the typed entries go with the first list, through which they are
    // called.
    for (auto* callbacks : {&_completedFirst, &_completed}) {
        callbacks->Invoke(Handle());
        callbacks->Clear();
        if (callbacks == &_completedFirst) _typed.clear();
    }
    _tellsLater = false;
}

void AsyncOperation::Completed(Delegate<void(AsyncOperationHandle<>)> callback) {
    _completed.Add(std::move(callback));
    TellLater();
}

void AsyncOperation::CompletedFirst(Delegate<void(AsyncOperationHandle<>)> callback) {
    _completedFirst.Add(std::move(callback));
    TellLater();
}

void AsyncOperation::TellLater() {
    // Before completion there is nothing to do, as Complete will tell the callback. After it the
    // operation is queued just once, however many callbacks come, with a reference that
    // RunLateCallbacks gives back.
    if (!IsCompleted() || std::exchange(_tellsLater, true)) return;
    Retain();
    All().late.push_back(_id);
}

void AsyncOperation::Retain() {
    if (_refCount <= 0) throw InvalidOperation("Operation has been already destroyed.");
    PostDiagnosticEvent(DiagnosticEventType::AsyncOperationReferenceCount, ++_refCount);
}

void AsyncOperation::Release(int32_t count) {
    if (_refCount < count) throw InvalidOperation("Operation has been already destroyed.");
    _refCount -= count;
    // ReleaseAll passes 0 when no reference is left, and the ending below must not run twice.
    if (count == 0) return;
    PostDiagnosticEvent(DiagnosticEventType::AsyncOperationReferenceCount, _refCount);
    if (_refCount > 0) return;
    PostDiagnosticEvent(DiagnosticEventType::AsyncOperationDestroyed);
    TakeOut(_unfit)(*this);
    // Destroy and the callbacks run with the operation still in the table, so its handle works for
    // them; the extraction below makes all its handles invalid.
    Guard(*this, "Ending", [&] { Destroy(); });
    _destroyed.Invoke(Handle());
    auto self = All().living.extract(_id);
    All().ended.push_back(std::move(self.mapped()));
}

void AsyncOperation::GetDependencies(std::vector<AsyncOperationHandle<>>& list) const {
    if (_dependency.IsValid()) list.push_back(_dependency);
}

std::string AsyncOperation::DebugName() const {
    constexpr std::string_view end = "Operation";
    std::string name = ShortTypeName(typeid(*this));
    // A type shown as LoadOperation with id 101 gives Load<101>.
    if (name.ends_with(end)) name.resize(name.size() - end.size());
    return name + '<' + std::to_string(_id) + '>';
}

std::string AsyncOperation::ToString() const {
    return ToStringBuilder(*this, ToStringStyle::Compact)
        .Append("Id", _id)
        .Append("Result", ShortTypeName(ResultType()))
        .Append("Status", NameOf(_status))
        .Append("ReferenceCount", _refCount)
        .ToString();
}

std::string AsyncOperation::ShortenPath(const std::string& path, bool keepExtension) {
    if (path.empty()) return "<invalid path>";
    const std::filesystem::path file(path);
    return keepExtension ? file.filename() : file.stem();
}

void AsyncOperation::SetExceptionHandler(ExceptionHandler handler) {
    All().exceptionHandler = std::move(handler);
}

void AsyncOperation::SetDiagnosticHandler(DiagnosticHandler handler) {
    All().diagnosticHandler = std::move(handler);
}

void AsyncOperation::PostDiagnosticEvent(DiagnosticEventType type, int32_t value) const {
    if (All().diagnosticHandler)
        Guard(*this, "Watching", [&] { All().diagnosticHandler(*this, type, value); });
}

AsyncOperation* AsyncOperation::Find(int32_t id) {
    const auto found = All().living.find(id);
    return found == All().living.end() ? nullptr : found->second.get();
}

size_t AsyncOperation::Count() { return All().living.size(); }

void AsyncOperation::RunLateCallbacks() {
    // Taken out first and freed at the return; an operation that ends during this turn goes to the
    // new list and lives until the next.
    const auto ended = std::exchange(All().ended, {});
    // By index, with the size read afresh, as a callback may add to the list while it runs.
    for (size_t i = 0; i < All().late.size(); ++i) {
        AsyncOperation* const operation = Find(All().late[i]);
        if (!operation) continue;
        operation->TellCompleted();
        if (operation->_refCount > 0) operation->Release();
    }
    All().late.clear();
}

void AsyncOperation::ResetForTests() {
    // What goes may still ask for others.
    const Operations gone = std::exchange(All(), {});
}

namespace {

const Loop::Turn s_late(Stage::Update, &AsyncOperation::RunLateCallbacks);

}

}
