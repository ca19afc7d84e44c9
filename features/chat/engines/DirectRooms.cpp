#include "features/chat/engines/DirectRooms.h"

#include <algorithm>

#include "app/session/AccountAgent.h"

namespace World {

using Types::ChatRoom;

void DirectRooms::RegisterMediators() {
    _server.NotifyDirectTalkCreate += Bind<&DirectRooms::OnReceiveDirectTalkCreateNotify>(this);
    _screens.RequestDirectTalkList = Bind<&DirectRooms::OnReceiveDirectTalkListRequest>(this);
    _screens.RequestDirectTalkCreate = Bind<&DirectRooms::OnReceiveDirectTalkCreateRequest>(this);
}

void DirectRooms::OnReceiveDirectTalkListRequest(TalkListResponse success, LogicFailedResponse failed) {
    if (_isLoaded) return success(std::vector(_rooms));
    const auto listed = WhileAlive(*this, [this, success](const std::vector<ChatRoom>& rooms) {
        if (!std::exchange(_isLoaded, true))
            for (const ChatRoom& early : std::exchange(_rooms, rooms)) Add(early);
        success(std::vector(_rooms));
    });
    const auto refused = [failed](int64_t) { failed(); };
    if (!_server.RequestDirectTalkList(App::AccountAgent::CurrentCharacterId(), listed, refused)) failed();
}

void DirectRooms::OnReceiveDirectTalkCreateRequest(int64_t targetId, DirectTalkCacheCreateResponse success,
                                                   LogicFailedResponse failed) {
    if (!_reservedTargets.insert(targetId).second) return success(true);
    const FailedResponse refused = WhileAlive(*this, [this, targetId, failed](int64_t) {
        _reservedTargets.erase(targetId);
        failed();
    });
    if (!_server.RequestDirectTalkCreate(targetId, [success] { success(false); }, refused)) refused(-1);
}

void DirectRooms::OnReceiveDirectTalkCreateNotify(int64_t targetId, const ChatRoom& room) {
    if (_reservedTargets.erase(targetId)) return Join(room);
    _openedByOthers[room.Id] = room;
}

void DirectRooms::OnMessageIn(int64_t roomId) {
    if (const auto opened = _openedByOthers.extract(roomId)) Join(opened.mapped());
}

void DirectRooms::Join(const ChatRoom& room) {
    if (Add(room) && _isLoaded) _screens.NotifyDirectTalkJoinHandler.RaiseSafely(room);
}

bool DirectRooms::Add(const ChatRoom& room) {
    if (std::ranges::count(_rooms, room.Id, &ChatRoom::Id)) return false;
    _rooms.push_back(room);
    return true;
}

}
