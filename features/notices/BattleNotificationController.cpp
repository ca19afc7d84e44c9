/*
 * Queues the growth banners and plays them one by one in the order of TaskKind. Events and the
 * power mediator's notices become tasks in _taskList, with one slot for each kind, and RunTasks
 * takes the first filled slot until none is left. AddTask may break off the running banner for one
 * that is as urgent or more so. _currentTask is set just while a banner runs, and
 * ForceEndCurrentTask relies on it to find the banner to hide.
 */
#include <array>
#include <deque>

#include "features/notices/Banners.h"
#include "foundation/EventBus.h"
#include "platform/core/Waits.h"
#include "platform/scene/Template.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/widgets/Announcement.h"
#include "world/mediators/hud/OverallPowerStatusNotificationMediator.h"

namespace Tovanel::UI {

namespace {

using namespace Events;
using namespace Foundation;
using PowerMediator = World::OverallPowerStatusNotificationMediator;

// Shows the banners of the character's growth one at a time, the most urgent first. Of each kind only the
// latest waits.
class BattleNotificationController final : public UIBehaviour {
    using Self = BattleNotificationController;

  public:
    void OnStart() override {
        EventBus::Subscribe<PlayerJobLevelUpEvent>(Bind<&Self::OnLevelUp>(this));
        EventBus::Subscribe<PlayerJobLevelUpRewardObtainEvent>(Bind<&Self::OnRewards>(this));
        _registration.Start(*this, RegisterWhenPublished());
    }

    void OnEnd() override {
        EventBus::Unsubscribe<PlayerJobLevelUpEvent>(Bind<&Self::OnLevelUp>(this));
        EventBus::Unsubscribe<PlayerJobLevelUpRewardObtainEvent>(Bind<&Self::OnRewards>(this));
        // Stopped before Unregister, so that the routine cannot add hearers after it.
        _registration.Stop();
        _power.Unregister();
        ForceEndCurrentTask();
    }

    FIELDS_AFTER(UIBehaviour, AS(_levelUpPrefab, "levelUpNotificationViewPrefab"),
                 AS(_rewardPrefab, "levelUpRewardNotificationViewPrefab"),
                 AS(_powerPrefab, "overallPowerStatusNotificationViewPrefab"), _safeArea);

  private:
    // The order carries meaning: a smaller value is more urgent, and the value is also the index
    // into _taskList and into the banners of ForceEndCurrentTask. A new kind has to fit in all
    // three.
    enum TaskKind { LevelUp, LevelUpReward, OverallPowerStatus, TaskKindCount };
    using Task = std::function<Routine<>()>;

    Routine<> RegisterWhenPublished() {
        // The handlers are added once the mediator is registered, which may be later than OnStart.
        co_await _power.Registered();
        _power.Hear(&PowerMediator::NotifyOverallPowerStatusUpdated,
                    Bind<&Self::OnReceiveOverallPowerStatusUpdatedNotify>(this));
        _power.Hear(&PowerMediator::NotifyShowOverallPowerStatusUpdate,
                    Bind<&Self::OnReceiveShowOverallPowerStatusUpdateNotify>(this));
        _power.Hear(&PowerMediator::NotifyClearViewInstances,
                    Bind<&Self::OnReceiveClearViewInstancesNotify>(this));
    }

    // The servers send the rewards at once; the level waits for its gauge.
    bool OnRewards(PlayerJobLevelUpRewardObtainEvent& event) {
        if (!event.Rewards.empty()) _rewardQueue.push_back(event.Rewards);
        return true;
    }

    bool OnLevelUp(PlayerJobLevelUpEvent& event) {
        // The view is made when the task runs and not here, so a task that waits through a
        // clearing gets a new view.
        AddTask(LevelUp, [this, event] {
            return Made(_levelUpView, _levelUpPrefab).Show(event.ToLevel, event.MasterJobId);
        });
        if (_rewardQueue.empty()) return true;
        // Takes the oldest batch of rewards that waits. This second AddTask does not break off the
        // level banner, as LevelUpReward is greater than LevelUp.
        AddTask(LevelUpReward, [this, rewards = _rewardQueue.front()] {
            return Made(_rewardView, _rewardPrefab).Show(rewards);
        });
        _rewardQueue.pop_front();
        return true;
    }

    void OnReceiveOverallPowerStatusUpdatedNotify(int64_t before, int64_t after) {
        // Changes the numbers alone; the banner is queued by the show notice. The view is made
        // here because it is what holds the numbers.
        Made(_powerView, _powerPrefab).Set(before, after);
    }

    void OnReceiveShowOverallPowerStatusUpdateNotify() {
        if (_powerView && _powerView->AbleToShow())
            AddTask(OverallPowerStatus, [this] { return _powerView->Show(); });
    }

    void OnReceiveClearViewInstancesNotify() {
        // Ends the routine that uses the views before they are destroyed. The power banner is not
        // affected and plays on.
        if (_currentTask == LevelUp || _currentTask == LevelUpReward) {
            ForceEndCurrentTask();
            // Ending the current task stopped the whole queue, so it is started again for the
            // tasks that still wait.
            _tasksRoutine.Start(*this, RunTasks());
        }
        if (_levelUpView) Destroy(&_levelUpView->Object());
        if (_rewardView) Destroy(&_rewardView->Object());
        // Cleared, so that Made builds a new view for the next level.
        _levelUpView = nullptr;
        _rewardView = nullptr;
    }

    template <class Banner>
    Banner& Made(Ref<Banner>& banner, const Asset<Banner>& prefab) {
        if (!banner) banner = Instantiate(prefab, _safeArea.Get());
        return *banner;
    }

    void AddTask(TaskKind kind, Task task) {
        // A level-up (0) breaks off the power banner (2), and a second level-up breaks off the
        // first. Power during a level-up waits, since 2 is not <= 0. The banner that was broken
        // off does not come back.
        if (_currentTask && kind <= *_currentTask) ForceEndCurrentTask();
        _taskList[kind] = std::move(task);
        if (!_tasksRoutine.Running()) _tasksRoutine.Start(*this, RunTasks());
    }

    void ForceEndCurrentTask() {
        // Tasks in _taskList survive this, but nothing runs them until RunTasks is started again.
        _tasksRoutine.Stop();
        if (!_currentTask) return;
        NotificationBanner* const banners[] = {_levelUpView.Get(), _rewardView.Get(), _powerView.Get()};
        // The stopped routine can no longer hide its banner itself.
        if (NotificationBanner* const banner = banners[*_currentTask]) banner->ForceHide();
        _currentTask.reset();
    }

    Routine<> RunTasks() {
        // All that this frame brings is there before the most urgent is chosen.
        co_await NextFrame();
        while (true) {
            // Slots are in order of urgency, so the first filled one is the most urgent.
            const auto next = std::ranges::find_if(_taskList, [](const Task& task) { return bool(task); });
            if (next == _taskList.end()) co_return;
            // The aims of a quest that begins stand there first.
            if (Announcement::IsAnyInTheBannersPlace()) {
                co_await NextFrame();
                // Chooses anew after the wait, as something more urgent may have come in.
                continue;
            }
            _currentTask = TaskKind(next - _taskList.begin());
            // The slot is emptied before the banner starts, so the same task is not found again,
            // while the task itself lives until the await is over.
            co_await std::exchange(*next, nullptr)();
            _currentTask.reset();
        }
    }

    Asset<PlayerJobLevelUpNotificationView> _levelUpPrefab;
    Asset<PlayerJobLevelUpRewardNotificationView> _rewardPrefab;
    Asset<OverallPowerStatusNotificationView> _powerPrefab;
    Ref<SceneObject> _safeArea;

    Ref<PlayerJobLevelUpNotificationView> _levelUpView;
    Ref<PlayerJobLevelUpRewardNotificationView> _rewardView;
    Ref<OverallPowerStatusNotificationView> _powerView;
    World::Receiver<PowerMediator> _power;
    std::deque<std::vector<JobLevelUpRewardInfo>> _rewardQueue;
    std::array<Task, TaskKindCount> _taskList;
    std::optional<TaskKind> _currentTask;
    RoutineSlot _registration, _tasksRoutine;
};

COMPONENT(BattleNotificationController);

}

}
