#pragma once

#include <any>
#include <deque>
#include <stop_token>
#include <vector>

#include "foundation/tasks/Task.h"
#include "platform/scene/Component.h"

namespace World {

// Runs the tasks of a world as routines of its own object, so that they end with it.
class TaskRunner : public Platform::Component, public Foundation::ITaskScheduler {
  public:
    Foundation::Task StartTask(Platform::Routine<> routine, std::stop_token cancelToken = {},
                               std::any userData = {});
    // Among the tasks of the whole game; it still ends with this runner.
    Foundation::Task StartUntickedTask(Platform::Routine<> routine, std::stop_token cancelToken);

    // A runner that is switched off, or has ended, drops the task.
    void EnqueueTask(Foundation::Task task) override;

    void OnDisabled() override;

  protected:
    // Starts what was queued, and forgets what has ended.
    void UpdateTasks();
    // Frees the routines of all tasks; none of their handlers is called.
    void EndTasks();

  private:
    std::deque<Foundation::Task> _pendingTasks;
    std::vector<Foundation::Task> _activeTasks;
    bool _hasEnded = false;
};

}
