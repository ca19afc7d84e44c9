#pragma once

#include <map>
#include <set>
#include <vector>

#include "foundation/Chronicle.h"
#include "world/mediators/talk/DirectTalkMediator.h"
#include "world/mediators/talk/DirectTalkRoomCacheMediator.h"

namespace World {

// The player's rooms for direct talk. The servers are asked for them once, and again only for a room of which
// the chat server has not told, because it was away.
class DirectRooms : public Alive {
  public:
    DirectRooms(DirectTalkMediator& server, DirectTalkRoomCacheMediator& screens)
        : _server(server), _screens(screens) {}

    void RegisterMediators();
    // A room that another has opened is listed from its first message on.
    void OnMessageIn(int64_t roomId);

  private:
    void OnReceiveDirectTalkListRequest(TalkListResponse success, LogicFailedResponse failed);
    void OnReceiveDirectTalkCreateRequest(int64_t targetId, DirectTalkCacheCreateResponse success,
                                          LogicFailedResponse failed);
    void OnReceiveDirectTalkCreateNotify(int64_t targetId, const Types::ChatRoom& room);
    void FindMissedRoomsSoon();
    Routine<> FindMissedRooms();
    void Join(const Types::ChatRoom& room);
    bool Add(const Types::ChatRoom& room);

    DirectTalkMediator& _server;
    DirectTalkRoomCacheMediator& _screens;
    // The latest first, where whoever has just begun a talk sees it.
    std::vector<Types::ChatRoom> _rooms;
    Foundation::Chronicle _news;
    // For the servers' list, until that is there. Nobody leaves these rooms, so whatever is told before it
    // holds.
    Foundation::Chronicle::Question _asked = _news.Ask();
    std::set<int64_t> _reservedTargets;
    // Rooms that are known to exist, and no more: by the other member, and by their own id.
    std::set<int64_t> _missedTargets, _missedRooms;
    TaskSlot _search;
    std::map<int64_t, Types::ChatRoom> _openedByOthers;
};

}
