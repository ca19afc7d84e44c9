/*
 * Starts operations and returns their handles; joining is just one more started operation, a group
 * that takes over the handles moved into it.
 */
#include "assets/OperationManager.h"

#include "assets/manager/ResourceManager.h"

namespace Foundation::OperationManager {

AsyncOperationHandle<> StartOperationAsync(std::unique_ptr<AsyncOperation> operation,
                                           AsyncOperationHandle<> dependency, bool trackHandle) {
    const auto handle = AsyncOperation::StartAsync(std::move(operation), dependency);
    // Tracking needs the handle that the start returns, so it comes second.
    if (trackHandle) ResourceManager::Get().TrackHandle(handle);
    return handle;
}

AsyncOperationHandle<GroupMembers::Handles> JoinOperations(GroupMembers::Handles handles) {
    return StartOperationAsync(std::make_unique<GroupOperation>(std::move(handles)))
        .Convert<GroupMembers::Handles>();
}

}
