/*
 * Starts queued tasks as routines of its own object and abandons what is left when it ends. A task
 * waits in _pendingTasks until UpdateTasks() moves it to _activeTasks. EndTasks() empties both
 * lists and sets _hasEnded, after which newcomers are abandoned at once.
 */
#include "world/ecs/core/TaskRunner.h"

#include "platform/frame/Loop.h"
#include "platform/scene/SceneObject.h"

namespace World {

using namespace Platform;
using Foundation::Task;

Task TaskRunner::StartTask(Routine<> routine, std::stop_token cancelToken, std::any userData) {
    if (!routine) return {};
    return Task::Create(std::move(cancelToken), std::move(routine), std::move(userData)).Start(*this);
}

Task TaskRunner::StartUntickedTask(Routine<> routine, std::stop_token cancelToken) {
    if (!routine) return {};
    const Task task = Task::Start(std::move(cancelToken), std::move(routine));
    if (_hasEnded) {
        task.Abandon();
    } else {
        _activeTasks.push_back(task);
    }
    return task;
}

void TaskRunner::EnqueueTask(Task task) {
    if (IsEnabled() && !_hasEnded) {
        _pendingTasks.push_back(std::move(task));
    } else {
        task.Abandon();
    }
}

void TaskRunner::UpdateTasks() {
    // Tests the queue afresh each time, so tasks queued while another starts are started in the
    // same pass.
    while (!_pendingTasks.empty()) {
        // A copy, because a task that starts others can make _activeTasks grow and move its
        // elements.
        const Task task = _activeTasks.emplace_back(std::move(_pendingTasks.front()));
        _pendingTasks.pop_front();
        Start(task.Run());
    }
    std::erase_if(_activeTasks, [](const Task& task) { return !task.IsRunning(); });
}

void TaskRunner::OnDisabled() {
    // The scene stops the routines right after this hook, which the tasks' handlers would hear of.
    if (Object().IsDying() || Loop::IsQuitting()) EndTasks();
}

void TaskRunner::EndTasks() {
    _hasEnded = true;
    // The list is emptied before the loop, so nothing that Abandon() sets off can change what is
    // being walked.
    for (const Task& task : std::exchange(_pendingTasks, {})) task.Abandon();
    for (const Task& task : std::exchange(_activeTasks, {})) task.Abandon();
}

}
