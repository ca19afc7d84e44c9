/*
 * Turns requests from the mediator and clicks on the board into open and close steps of the quest
 * board sequencer. The asker's responses travel with the open step, and whoever handles that step
 * answers through them. The engine also follows the quest in progress, so that it can report its
 * state on request.
 */
#include "foundation/EventBus.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/QuestEntities.h"
#include "world/ecs/sequencers/QuestBoardSequencer.h"
#include "world/mediators/quests/QuestBoardMediator.h"

namespace World {

namespace {

// Opens the quest board for whoever asks, and passes its closing on.
class QuestBoardEngine : public Engine, public Follows<QuestInProgressNode> {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        _menus.RequestOpenQuestBoard = [this](SuccessResponse success, FailedResponse failed) {
            // The board needs no quest, so the id is left at 0; only a request for the map carries
            // a real one.
            Open({false, 0, success, failed});
        };
        _menus.RequestOpenQuestMap = [this](int32_t questId, SuccessResponse success, FailedResponse failed) {
            Open({true, questId, success, failed});
        };
        _menus.NotifyCloseQuestBoard = [this](bool acceptedQuest) {
            _questBoardSequencer.Next(this, QuestBoardCloseInfo{acceptedQuest}, QuestBoardStep::Close);
        };
        _menus.RequestTryGetCurrentQuestState = Bind<&QuestBoardEngine::TryGetCurrentQuestStateRequest>(this);
        Foundation::EventBus::Subscribe<Tovanel::Events::QuestBoardClickEvent>(
            Bind<&QuestBoardEngine::OnQuestBoardClick>(this));
    }

    void Dispose() override {
        // The handler is bound to this engine, so it has to leave the bus before the engine goes
        // away.
        Foundation::EventBus::Unsubscribe<Tovanel::Events::QuestBoardClickEvent>(
            Bind<&QuestBoardEngine::OnQuestBoardClick>(this));
    }

    void AddNode(QuestInProgressNode& node) override { _quest = node; }

  private:
    void Open(QuestBoardOpenInfo info) { _questBoardSequencer.Next(this, info, QuestBoardStep::Open); }

    bool OnQuestBoardClick(Tovanel::Events::QuestBoardClickEvent&) {
        // A click has no asker behind it, so the request carries no responses of its own.
        Open({});
        return true;
    }

    std::optional<CurrentQuestState> TryGetCurrentQuestStateRequest() {
        // An empty answer means that there is no quest, so callers must check it before they read
        // a state.
        if (!_quest) return {};
        // Until he knows how it has ended, nothing leads the player out of it.
        const IQuestStateComponent& quest = *_quest->QuestState;
        // As long as UntoldResult holds a value, it is reported in place of CurrentState.
        return CurrentQuestState{quest.UntoldResult.value_or(quest.CurrentState),
                                 _quest->AcceptedQuest->AcceptedMasterQuestId};
    }

    QuestBoardMediator& _menus = Get<QuestBoardMediator>();
    QuestBoardSequencer& _questBoardSequencer = Get<QuestBoardSequencer>();
    Ref<QuestInProgressNode> _quest;
};

ENGINE(QuestBoardEngine);

}

}
