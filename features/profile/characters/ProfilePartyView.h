#pragma once

#include "platform/text/TextElement.h"
#include "ui/framework/UIBehaviour.h"
#include "world/mediators/social/PartyCacheMediator.h"

namespace Tovanel::UI {

// In another character's profile: its party, the way into that, and the invitation to the player's own.
class ProfilePartyView final : public UIBehaviour {
  public:
    struct Character {
        int64_t Id = 0;
        std::string Name;
        bool IsLoggedIn = false;
    };

    // The profile closes for it: the party's own window is open behind.
    Delegate<void()> OnBackToParty;

    Routine<> SetupPartyRoutine(Character target);

    void OnCreated() override;
    void OnStart() override { _parties.Register(); }
    void OnEnd() override { _parties.Unregister(); }

    FIELDS_AFTER(UIBehaviour, AS(_buttonPartyInvite, "inviteButton"), AS(_buttonPartyJoin, "joinButton"),
                 AS(_textPartyUnbelong, "noParty"), AS(_textPartyName, "partyName"));

  private:
    // What stands in the way of each, as the notification that tells it; 0 where nothing does.
    int32_t WhyNoInvitation() const;
    int32_t WhyNoJoining() const;

    Routine<> PartyInviteRoutine();
    Routine<> OnClickPartyJoin();

    Ref<UIButton> _buttonPartyInvite, _buttonPartyJoin;
    Ref<SceneObject> _textPartyUnbelong;
    Ref<TextElement> _textPartyName;

    World::Receiver<World::PartyCacheMediator> _parties;
    Character _target;
    std::optional<Types::PartyGroup> _partyOwn, _partyTarget;
    bool _isLoaded = false, _donePartyInvite = false;
};

}
