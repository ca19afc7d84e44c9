/*
 * Raises the knocked-out window after the player's death, delayed until the fall has been seen or
 * the waits have run out. One task at a time does the waiting; a revival cancels it and hides the
 * window. What the window shows comes from the first quest in progress, and without such a quest
 * it does not appear.
 */
#include "data/masterdata/Quests.h"
#include "platform/core/Waits.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/QuestEntities.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/UnitDeadSequencer.h"
#include "world/ecs/sequencers/UnitReviveSequencer.h"
#include "world/mediators/hud/KnockedOutWindowMediator.h"
#include "world/views/LegacyUnit.h"

namespace World {

namespace {

// Game seconds, for the fall to begin and again for it to end.
constexpr double LongestWait = 3;

// Offers to continue a quest once the player has been seen to fall.
class KnockedOutWindowEngine : public Engine, public Steps<UnitDeadInfo, UnitReviveInfo> {
  public:
    using Engine::Engine;

    // A second death notice during the wait starts no second task, so the window is not raised
    // twice for one fall.
    void Step(UnitDeadInfo& unit, int) override {
        if (unit.UnitId == PlayerId() && _showTask.IsCompleted())
            _showTask = StartTask(DelayedShowKnockedOutWindow());
    }

    void Step(UnitReviveInfo& unit, int) override {
        if (unit.UnitId != PlayerId()) return;
        // Cancelling comes before hiding, or a task still waiting could raise the window after the
        // revival.
        if (_showTask) std::exchange(_showTask, {}).Cancel();
        _window.NotifyHideKnockedOutWindow.Raise();
    }

  private:
    Routine<> DelayedShowKnockedOutWindow() {
        const auto* const player = nodesDB.TryQueryNode<UnitViewNode>(PlayerId());
        // Without a view there is no fall to wait for, so the window is offered at once.
        if (!player) co_return Show();
        const Ref<LegacyUnit> view = player->View->UnitView.Get();
        const auto isFalling = [&] { return view->CurrentStateIs(UnitControllerState::Dead); };

        // The first wait is for the Dead state to begin. An inactive model or a lost view ends it
        // early.
        double deadline = Clock::GameTime() + LongestWait;
        co_await Until(
            [&] { return !view || !view->IsActiveModel() || isFalling() || Clock::GameTime() >= deadline; });
        // The deadline starts afresh for the second wait, so both together take at most about 6
        // game seconds. A normalized time of 1 means the state's animation has played through
        // once.
        deadline = Clock::GameTime() + LongestWait;
        co_await Until([&] {
            return !view || (isFalling() && view->GetCurrentStateNormalizedTime() >= 1) ||
                   Clock::GameTime() >= deadline;
        });
        // The player may have come back to life during the waits. A missing status counts as still
        // dead.
        const auto* const status = nodesDB.TryQueryNode<BattleStatusDeathNode>(PlayerId());
        if (!status || status->Death->IsDead) Show();
    }

    void Show() const {
        const NodeRange<QuestInProgressNode> inProgress = nodesDB.QueryNodes<QuestInProgressNode>();
        if (inProgress.empty()) return;
        const IAcceptedQuestComponent& quest = *inProgress[0].AcceptedQuest;
        if (quest.IsLostByFalling()) return;
        _window.NotifyShowKnockedOutWindow.Raise(
            quest.AcceptedMasterQuestId, quest.QuestContinueCount, quest.QuestContinueCountLimit,
            Need(quest.QuestData).QuestContinueCount != 0, quest.QuestContinueResourcesIds);
    }

    KnockedOutWindowMediator& _window = Get<KnockedOutWindowMediator>();
    Task _showTask;
};

ENGINE(KnockedOutWindowEngine);

}

}
