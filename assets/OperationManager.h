#pragma once

#include <memory>
#include <utility>

#include "assets/operations/GroupOperation.h"

// For operations that are written outside the asset system. The caller gets the one reference of each.
namespace Foundation::OperationManager {

// What a tracked one brings can be released by itself.
AsyncOperationHandle<> StartOperationAsync(std::unique_ptr<AsyncOperation> operation,
                                           AsyncOperationHandle<> dependency = {}, bool trackHandle = false);

// Takes the handles over.
AsyncOperationHandle<GroupMembers::Handles> JoinOperations(GroupMembers::Handles handles);

// Failed exactly where there is an exception.
template <class T>
AsyncOperationHandle<T> CreateCompletedOperation(T result, std::exception_ptr exception = nullptr) {
    return StartOperationAsync(
               std::make_unique<CompletedOperation<T>>(std::move(result), std::move(exception)))
        .template Convert<T>();
}

}
