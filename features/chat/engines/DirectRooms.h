#pragma once

#include <map>
#include <set>
#include <vector>

#include "world/mediators/talk/DirectTalkMediator.h"
#include "world/mediators/talk/DirectTalkRoomCacheMediator.h"

namespace World {

// The player's rooms for direct talk, of which the servers are asked once.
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
    void Join(const Types::ChatRoom& room);
    bool Add(const Types::ChatRoom& room);

    DirectTalkMediator& _server;
    DirectTalkRoomCacheMediator& _screens;
    // Until the servers' list is there, only those that were joined meanwhile.
    std::vector<Types::ChatRoom> _rooms;
    bool _isLoaded = false;
    std::set<int64_t> _reservedTargets;
    std::map<int64_t, Types::ChatRoom> _openedByOthers;
};

}
