#pragma once

#include "network/records/Quests.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/sequencers/UIQueueingSequencer.h"

namespace World {

// These are over without the player's leaving the quest board.
constexpr bool AbleToCompleteInQuestBoard(Types::QuestKind kind) {
    using enum Types::QuestKind;
    return kind == Skit || kind == Reward || kind == Box;
}

// A base of the engines that present a quest on the screen.
class QuestPresenter : public Engine {
  public:
    using Engine::Engine;

  protected:
    static constexpr float FadeInDuration = 0.25f;

    // At the board it runs at once; elsewhere it waits for its turn, behind menus and the loading screen.
    void ExecuteQuestAction(Types::QuestKind kind, Routine<> routine) {
        if (AbleToCompleteInQuestBoard(kind)) {
            StartTask(std::move(routine));
        } else {
            _uiQueueingSequencer.Next(this, UIQueueingInfo{std::move(routine)});
        }
    }

  private:
    UIQueueingSequencer& _uiQueueingSequencer = Get<UIQueueingSequencer>();
};

}
