#pragma once

#include <memory>

#include "features/chat/records/TalkRecord.h"
#include "features/chat/talk_tab/ChatItems.h"
#include "features/chat/talk_tab/TalkState.h"
#include "platform/ui/controls/VirtualList.h"
#include "ui/framework/windows/CharacterIdTransition.h"
#include "world/mediators/social/NgCharacterMediator.h"
#include "world/mediators/talk/TalkAgencyMediator.h"

namespace Tovanel::UI {

// A page that shows the talk of one room, without what blocked players say, and marks it as read while it is
// seen. Those that derive from it decide which room.
class ChatStreamState : public TalkContentState, public ICharacterIdGet, public IUpdatableBehaviour {
  public:
    void Cleanup() override;
    int64_t GetCharacterId() override { return _characterIdForProfile; }

    void OnCreated() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnEnd() override;
    FIELDS_AFTER(TalkContentState, AS(_listView, "list"), AS(_goZeroContentsText, "empty"),
                 AS(_unloadedText, "unloaded"));

  protected:
    // Follows this room. Entering another one than before leads to where its unread messages begin.
    Routine<> SetupRoutine(World::TalkValue room);
    void StopFollowing();
    virtual void OnVisible(bool) {}
    // They leave the list when it is next set up.
    void DropPostsOlderThan(int64_t milliseconds);

    World::Receiver<World::TalkAgencyMediator> _talk;
    World::TalkValue _talkValue;
    // Whatever leads to a room: the latest wins, and it ends with the node.
    RoutineSlot _setup;

  private:
    Routine<> Import(World::TalkValue room, std::shared_ptr<World::ChatLog> log);
    void TakeAll();
    bool ReadAll();
    void OnAddedMessage(const World::ChatSubstance& message);
    void OnNotifyNgCharacterList(const std::vector<int64_t>&);
    void NotifyFromEnableListener(bool enable);
    bool IsAtNewest() const;
    void FollowView();
    void MoveUnreadBar();
    void GoToNews();
    void ShowChanges();
    void ShowWhetherEmpty();
    void GoToFirstUnread();
    VirtualRow* OnGetItemByIndex(VirtualList& list, int index);
    void OnClickTalkItem(const World::ChatSubstance& item);

    Ref<VirtualList> _listView;
    Ref<SceneObject> _goZeroContentsText;
    // In its place where the room's history has not come.
    OptionalRef<SceneObject> _unloadedText;
    World::Receiver<World::NgCharacterMediator> _blocked;
    std::shared_ptr<World::ChatLog> _chatLog;
    Subscription _following, _opening;
    RoutineSlot _history;
    ChatItems _substances;
    int64_t _readedTimeStamp = TalkRecord::AllRead;
    int64_t _characterIdForProfile = -1;
    // Its sheet is on; the panel shows it; and the player sees its newest messages.
    bool _isVisible = false, _isInView = false, _isSeen = false;

    // What the list has yet to show: it catches up once a frame, and only while it is seen.
    int _newItems = 0;
    bool _areRowsOutdated = false, _isAnotherRoom = false;
    // Unseen, one's own words would seem not to have been sent.
    bool _hasSpoken = false;
};

}
