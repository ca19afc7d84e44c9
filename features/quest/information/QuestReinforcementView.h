#pragma once

#include "features/quest/information/QuestInformationView.h"
#include "ui/framework/graph/Door.h"
#include "world/mediators/social/PartyCacheMediator.h"
#include "world/mediators/talk/TalkAgencyMediator.h"

namespace Tovanel::UI {

// Calls for help with the quest that the player is on: sees to a party, and posts to the recruitment chat.
// That shares the waiting time of the world's chat, during which the button is off.
class QuestReinforcementView final : public UIBehaviour {
  public:
    static std::string CreateReinforcementText(const QuestRow& quest, const QuestGroupRow& group);
    static std::string CreateReinforcementTextLine3(const QuestRow& quest);
    // Of the party that such a call founds.
    static std::string PartyName(const QuestRow& quest, const QuestGroupRow& group);
    static std::string PartyComment(const QuestRow& quest);

    // From now on the button follows the waiting time.
    void GuardButton();
    // Until the window for the message has closed.
    Routine<> OnOpenReinforcementWindowButtonClicked(int32_t masterQuestId, int32_t masterQuestGroupId);
    // Tells how long there is still to wait.
    void OnOpenInterval();

    FIELDS_AFTER(UIBehaviour, _messageWindow, _button, AS(_intervalDialogBodyTemplate, "intervalDialogBody"),
                 _questInformationView);

  private:
    void OnChangedRestriction(int64_t until);
    Routine<> WaitForReuse(int64_t until);
    Routine<> StartReinforcementTalkRoutine(QuestRow quest, QuestGroupRow group, std::string message,
                                            bool allowsDirectJoin);
    // None where the servers gave none.
    Routine<std::optional<Types::PartyGroup>> PrepareParty(QuestRow quest, QuestGroupRow group,
                                                           Types::PartyGroupRecruitmentState state);

    Door _messageWindow;
    Ref<UIButton> _button;
    Asset<SceneObject> _intervalDialogBodyTemplate;
    Ref<QuestInformationView> _questInformationView;
    World::Receiver<World::TalkAgencyMediator> _talk;
    RoutineSlot _waitReuseButton;
};

}
