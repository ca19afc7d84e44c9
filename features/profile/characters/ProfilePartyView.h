#pragma once

#include <optional>
#include <set>
#include <string>

#include "platform/text/TextElement.h"
#include "ui/framework/UIBehaviour.h"
#include "world/mediators/social/PartyCacheMediator.h"

namespace Tovanel::UI {

// In another character's profile: its party, the way into that, and the invitation to the player's own.
class ProfilePartyView final : public UIBehaviour {
  public:
    struct Character {
        std::string Name;
        bool IsLoggedIn = false;
    };

    // The profile closes for it: the party's own window is open behind.
    Delegate<void()> OnBackToParty;
    // The profile is to be read again.
    Delegate<void()> OnOutdated;

    // Nothing is known of this one yet.
    void Reset(int64_t characterId);
    // From the profile.
    void SetCharacter(Character character);
    Routine<> Load();

    void OnCreated() override;
    void OnStart() override;
    void OnEnd() override { _parties.Unregister(); }

    FIELDS_AFTER(UIBehaviour, AS(_buttonPartyInvite, "inviteButton"), AS(_buttonPartyJoin, "joinButton"),
                 AS(_textPartyUnbelong, "noParty"), AS(_textPartyName, "partyName"));

  private:
    void Explain(int32_t obstacle);
    // What stands in the way of each, as the notification that tells it; 0 where nothing does.
    int32_t WhyNoInvitation() const;
    int32_t WhyNoJoining() const;

    Routine<> AskForParties();
    // Nobody waits for it.
    Routine<> AskForTheirParty();
    void UpdateView();
    Routine<> PartyInviteRoutine();
    Routine<> OnClickPartyJoin();

    Ref<UIButton> _buttonPartyInvite, _buttonPartyJoin;
    Ref<SceneObject> _textPartyUnbelong;
    Ref<TextElement> _textPartyName;

    World::Receiver<World::PartyCacheMediator> _parties;
    int64_t _targetId = 0;
    std::optional<Character> _target;
    // Each once it is known, also that there is none.
    std::optional<std::optional<Types::PartyGroup>> _partyOwn, _partyTarget;
    std::set<int64_t> _invitedIds;
    RoutineSlot _loading;
};

}
