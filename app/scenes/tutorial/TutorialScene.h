#pragma once

#include "assets/operations/OwnedHandle.h"
#include "network/records/Schedules.h"
#include "platform/states/StateMachine.h"

namespace Data {
struct TutorialParameterTable;
}

// Where a new player begins. Each state raises the progress that the servers keep, and every entry goes on
// from there.
namespace App::TutorialScene {

using namespace Platform;

inline constexpr float FadeDuration = 0.25f;

// Gets ready what the states need, and takes the error path for content that can't be loaded.
class TutorialSceneController final : public Component {
  public:
    static constexpr const char* UIList[] = {
        "FieldUI",   "GeneralInformationWindow", "CommunicationInputBar", "ContentsUI",
        "OverlayUI", "BattleNotification",       "SimpleNotification",    "FieldQuestUI",
        "TutorialUI"};

    void UnsubscribeEvents();

    void OnEnabled() override;
    void OnStart() override;
    void OnDisabled() override { UnsubscribeEvents(); }

  private:
    Routine<> Prepare();

    Foundation::OwnedHandle<> _preloaded;
    bool _handlesExceptions = false;
};

const Data::TutorialParameterTable& Parameter();
bool HasReached(Types::TutorialProgress progress);

// None for an id of 0 or less.
Routine<> ShowSkit(int32_t masterSkitId);

// False where the servers refuse it or do not answer, which the log tells.
Routine<bool> UpdateProgress(Types::TutorialProgress progress);

}
