/*
 * Announces the start of a quest and, at a later step, runs the banner with its clear condition as
 * a quest action. The performance state is ClearCondition from that step until the banner ends,
 * which other engines can read to stay quiet. The view ends the wait by reporting that its
 * animation is over.
 */
#include "features/quest/progress/QuestPresenter.h"
#include "platform/core/Waits.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/QuestEntities.h"
#include "world/ecs/sequencers/QuestProgressSequencer.h"
#include "world/mediators/quests/QuestClearConditionViewMediator.h"

namespace World {

namespace {

// Shows what a quest asks for, once, and holds back all else until the banner has gone.
class QuestClearConditionViewEngine : public QuestPresenter,
                                      public Follows<QuestInProgressNode>,
                                      public Steps<QuestProgressInfo> {
  public:
    using QuestPresenter::QuestPresenter;

    void RegisterMediators() override {
        _view.RequestEndQuestClearConditionAnimation = [this] { _isAnimationEnd = true; };
    }

    void AddNode(QuestInProgressNode& node) override { _quest = node; }

    void Step(QuestProgressInfo& info, int condition) override {
        if (condition == QuestProgressStep::Start) _view.NotifyQuestStart.Raise(info.MasterQuestId);
        if (condition != QuestProgressStep::ShowQuestClearCondition || !_quest) return;
        // Set before the action is handed over, so the quest already counts as performing if the
        // banner has to wait its turn.
        _quest->QuestPerformance->SetQuestPerformanceState(QuestPerformanceState::ClearCondition);
        ExecuteQuestAction(_quest->AcceptedQuest->GetQuestKind(), ShowBanner(_quest));
    }

  private:
    Routine<> ShowBanner(Ref<QuestInProgressNode> quest) {
        // The quest may be gone by the time the routine runs.
        if (!quest) co_return;
        // Reset before the notice: an end left over from the last banner would finish this one at
        // once, and a view that answers immediately must not have its answer erased.
        _isAnimationEnd = false;
        _view.NotifyShowQuestClearConditionView.Raise(quest->AcceptedQuest->GetAcceptedMasterQuestId());
        // Besides the end of the animation, a vanished quest or a view without listeners also ends
        // the wait, which would otherwise last forever.
        co_await Until(
            [&] { return _isAnimationEnd || !quest || _view.NotifyShowQuestClearConditionView.Empty(); });
        if (quest) quest->QuestPerformance->SetQuestPerformanceState(QuestPerformanceState::None);
    }

    QuestClearConditionViewMediator& _view = Get<QuestClearConditionViewMediator>();
    Ref<QuestInProgressNode> _quest;
    bool _isAnimationEnd = false;
};

ENGINE(QuestClearConditionViewEngine);

}

}
