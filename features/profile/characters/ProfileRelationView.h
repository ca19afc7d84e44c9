#pragma once

#include "platform/ui/controls/Toggle.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/widgets/UITextReference.h"
#include "world/mediators/social/FollowingCharacterMediator.h"
#include "world/mediators/social/NgCharacterMediator.h"
#include "world/mediators/talk/DirectTalkRoomCacheMediator.h"

namespace Tovanel::UI {

// In another character's profile: following, blocking and talking to it. The switches are only sent when the
// profile closes; who is let go is so at once where he is talked to.
class ProfileRelationView final : public UIBehaviour {
  public:
    // Drops what was switched for the character before.
    void Reset(int64_t characterId);
    Routine<> Load();
    // What differs from what was loaded, the block first: the servers end the follow with it.
    Routine<> Commit();

    void OnCreated() override;
    void OnStart() override { World::Register(_following, _blocked, _directTalk); }
    void OnEnd() override { World::Unregister(_following, _blocked, _directTalk); }

    FIELDS_AFTER(UIBehaviour, _followButton, _ngButton, _talkButton, AS(_textFollowNowMax, "followCount"));

  private:
    struct Relation {
        bool IsNg = false, IsFollow = false;
    };
    // Of all whom the player follows.
    struct Follows {
        int64_t Count = 0, Most = 0;
    };

    void OnValueChangeFollow(bool value);
    void OnValueChangeNg(bool value);
    // False where the servers have refused.
    Routine<bool> CommitBlock();
    void UpdateView();
    Routine<> OnClickDirectTalk();

    Ref<Toggle> _followButton, _ngButton;
    Ref<UIButton> _talkButton;
    Ref<UITextReferenceBind> _textFollowNowMax;

    World::Receiver<World::FollowingCharacterMediator> _following;
    World::Receiver<World::NgCharacterMediator> _blocked;
    World::Receiver<World::DirectTalkRoomCacheMediator> _directTalk;
    int64_t _targetCharacterId = 0;
    Relation _loaded, _wanted;
    // Unknown until they have come.
    std::optional<int64_t> _blocks;
    std::optional<Follows> _follows;
};

}
