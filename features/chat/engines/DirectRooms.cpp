#include "features/chat/engines/DirectRooms.h"

#include <algorithm>
#include <ranges>

#include "app/session/AccountAgent.h"
#include "platform/core/Waits.h"
#include "world/mediators/Asking.h"

namespace World {

using Types::ChatRoom;

namespace {

// A chat server that is there tells of a new room sooner.
constexpr double NotificationSeconds = 2;
// Between two tries where the servers don't answer.
constexpr double LongestPause = 60;

}

void DirectRooms::RegisterMediators() {
    _server.NotifyDirectTalkCreate += Bind<&DirectRooms::OnReceiveDirectTalkCreateNotify>(this);
    _screens.RequestDirectTalkList = Bind<&DirectRooms::OnReceiveDirectTalkListRequest>(this);
    _screens.RequestDirectTalkCreate = Bind<&DirectRooms::OnReceiveDirectTalkCreateRequest>(this);
}

void DirectRooms::OnReceiveDirectTalkListRequest(TalkListResponse success, LogicFailedResponse failed) {
    if (!_asked) return success(std::vector(_rooms));
    const auto listed = WhileAlive(*this, [=, this](const std::vector<ChatRoom>& rooms) {
        if (const auto asked = std::exchange(_asked, nullptr))
            _news.Answer(asked, [=, this] { _rooms = rooms; });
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
    const SuccessResponse created = WhileAlive(*this, [this, targetId, success] {
        if (_reservedTargets.contains(targetId)) {
            _missedTargets.insert(targetId);
            FindMissedRoomsSoon();
        }
        success(false);
    });
    if (!_server.RequestDirectTalkCreate(targetId, created, refused)) refused(-1);
}

void DirectRooms::OnReceiveDirectTalkCreateNotify(int64_t targetId, const ChatRoom& room) {
    _missedTargets.erase(targetId);
    if (_reservedTargets.erase(targetId)) return Join(room);
    _openedByOthers[room.Id] = room;
}

void DirectRooms::OnMessageIn(int64_t roomId) {
    if (const auto opened = _openedByOthers.extract(roomId)) return Join(opened.mapped());
    // A list that is still on its way may be older than the room.
    if (std::ranges::count(_rooms, roomId, &ChatRoom::Id)) return;
    _missedRooms.insert(roomId);
    FindMissedRoomsSoon();
}

void DirectRooms::FindMissedRoomsSoon() {
    if (!_search.Running()) _search.Start(FindMissedRooms());
}

// What is not found in the list is given up: the player's next try, or the next message, looks for it again.
Routine<> DirectRooms::FindMissedRooms() {
    std::set<int64_t> targets;
    for (double pause = NotificationSeconds;;) {
        // Who has just begun a talk waits for no long pause.
        co_await Until([this, start = Clock::RealTime(), pause] {
            return Clock::RealTime() - start >= (_missedTargets.empty() ? pause : NotificationSeconds);
        });
        targets.merge(std::exchange(_missedTargets, {}));
        std::set<int64_t> ids = std::exchange(_missedRooms, {});
        for (const ChatRoom& room : _rooms) ids.erase(room.Id);
        if (targets.empty() && ids.empty()) co_return;
        const auto rooms =
            co_await Ask(_server.RequestDirectTalkList, App::AccountAgent::CurrentCharacterId())
                .Within(AnswerSeconds);
        for (const int64_t target : targets) _reservedTargets.erase(target);
        pause = rooms ? NotificationSeconds : std::min(2 * pause, LongestPause);
        if (!rooms) {
            // Something has been said in these, and would stay unread. The player was told of the others.
            _missedRooms.merge(ids);
            continue;
        }
        const auto isTarget = [&](const Types::ChatMember& it) { return targets.contains(it.CharacterId); };
        for (const ChatRoom& room : *rooms | std::views::reverse)
            if (ids.contains(room.Id) || std::ranges::any_of(room.ChatMembers, isTarget)) Join(room);
        targets.clear();
    }
}

void DirectRooms::Join(const ChatRoom& room) {
    if (Add(room) && !_asked) _screens.NotifyDirectTalkJoinHandler.RaiseSafely(room);
}

bool DirectRooms::Add(const ChatRoom& room) {
    const bool isNew = !std::ranges::count(_rooms, room.Id, &ChatRoom::Id);
    _news.Tell([=, this] {
        if (!std::ranges::count(_rooms, room.Id, &ChatRoom::Id)) _rooms.insert(_rooms.begin(), room);
    });
    return isNew;
}

}
