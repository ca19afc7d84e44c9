/*
 * Resolves a handle's id to its operation and passes the call on. The lookup is made afresh for
 * each call, so a handle by itself keeps nothing alive and works only while references remain.
 * IsValid, IsCompleted and DebugName answer for an invalid handle too; the other calls go through
 * Operation, which throws. A typed callback is kept together with the untyped delegate that calls
 * it, so that it can be found and removed again.
 */
#include "assets/operations/AsyncOperationHandle.h"

#include "assets/operations/AsyncOperation.h"
#include "platform/core/Error.h"

namespace Foundation {

AsyncOperation& OperationHandle::Operation() const {
    AsyncOperation* const operation = AsyncOperation::Find(_id);
    if (!operation) throw InvalidOperation(DebugName() + ": Invalid handle");
    return *operation;
}

bool OperationHandle::IsValid() const { return AsyncOperation::Find(_id); }

bool OperationHandle::IsCompleted() const {
    const AsyncOperation* const operation = AsyncOperation::Find(_id);
    return !operation || operation->IsCompleted();
}

std::string OperationHandle::DebugName() const {
    const AsyncOperation* const operation = AsyncOperation::Find(_id);
    return operation ? operation->DebugName() : "<invalid handle>";
}

AsyncOperationStatus OperationHandle::Status() const { return Operation().Status(); }
std::exception_ptr OperationHandle::Exception() const { return Operation().Exception(); }
float OperationHandle::Progress() const { return Operation().Progress(); }
int32_t OperationHandle::Id() const { return Operation().Id(); }
int32_t OperationHandle::ReferenceCount() const { return Operation().ReferenceCount(); }

void OperationHandle::Completed(Delegate<void(AsyncOperationHandle<>)> callback) const {
    Operation().Completed(std::move(callback));
}
void OperationHandle::Destroyed(Delegate<void(AsyncOperationHandle<>)> callback) const {
    Operation().Destroyed(std::move(callback));
}
void OperationHandle::RemoveCompleted(const Delegate<void(AsyncOperationHandle<>)>& callback) const {
    Operation()._completed.Remove(callback);
}
void OperationHandle::RemoveDestroyed(const Delegate<void(AsyncOperationHandle<>)>& callback) const {
    Operation()._destroyed.Remove(callback);
}

void OperationHandle::AddTyped(std::shared_ptr<const void> typed,
                               Delegate<void(AsyncOperationHandle<>)> through) const {
    AsyncOperation& operation = Operation();
    // Through is copied into both lists: the typed entry identifies the callback for RemoveTyped,
    // and its copy of the delegate tells what to take out of _completedFirst.
    operation._typed.push_back({std::move(typed), through});
    operation.CompletedFirst(std::move(through));
}

void OperationHandle::RemoveTyped(const Delegate<bool(const void*)>& isMeant) const {
    AsyncOperation& operation = Operation();
    const auto found =
        std::ranges::find_if(operation._typed, [&](const auto& entry) { return isMeant(entry.Typed.get()); });
    // Nothing matches once the callbacks have been told, when the typed entries are gone; that is
    // no error.
    if (found == operation._typed.end()) return;
    // Must come before the erase, which destroys the entry that Through is read from.
    operation._completedFirst.Remove(found->Through);
    operation._typed.erase(found);
}

void OperationHandle::PostDiagnosticEvent(DiagnosticEventType type, int32_t value) const {
    Operation().PostDiagnosticEvent(type, value);
}

void OperationHandle::Retain() const { Operation().Retain(); }

void OperationHandle::Release() {
    AsyncOperation& operation = Operation();
    // Cleared after the lookup, which needs the id, and before the release, which may run
    // callbacks; they already find this copy invalid.
    _id = 0;
    operation.Release();
}

void OperationHandle::NeedResultOf(const std::type_info& type) const {
    const std::type_info& brought = Operation().ResultType();
    // The types must be the same, not merely related, because Result casts an untyped pointer
    // straight to T.
    if (brought != type) {
        throw InvalidOperation("Invalid type; expected " + TypeName(type) + ", got " + TypeName(brought) +
                               ".");
    }
}

const void* OperationHandle::AnyResult() const { return Operation().Result(); }

std::vector<AsyncOperationHandle<>> AsyncOperationHandle<>::GetDependencies() const {
    std::vector<AsyncOperationHandle<>> list;
    Operation().GetDependencies(list);
    return list;
}

}
