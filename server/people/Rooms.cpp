/*
 * Holds every room in memory as one record and writes the whole of it to one file with each
 * change. Change is the gate for edits: it copies the record, runs the caller's edit, drops rooms
 * without members, saves, and puts the copy back if saving fails. Add, and edits through the
 * pointers that Find, Of and PartyOf give, belong inside such a call, or they are neither saved
 * nor undone.
 */
#include "server/people/Rooms.h"

#include <algorithm>

#include "platform/core/Log.h"
#include "platform/system/Json.h"
#include "platform/system/KeptFile.h"

namespace Server {

using namespace Platform;

const Room::Invitation* Room::InvitationOf(int64_t characterId) const {
    constexpr int64_t lapsesAfter = 30 * 60'000;
    const Invitation* invitation = FirstWith(Invitations, &Invitation::CharacterId, characterId);
    // A lapsed invitation stays in the list and is only hidden here. Those to groups and pairs
    // never lapse.
    return invitation && IsParty() && Now() > invitation->RequestedAt + lapsesAfter ? nullptr : invitation;
}

Rooms::Rooms(std::string file) : _file(std::move(file)) { Load(); }

void Rooms::Load() {
    const auto json = KeptFile::Read(_file);
    _isLoaded = bool(json);
    if (!json) return Log::Error(json.Error());
    if (*json && !FromJson(**json, _kept)) Log::Error("Parties, groups and letters are damaged: " + _file);
}

bool Rooms::Change(const std::function<void()>& change) {
    // What is there and can't be read must not be written over.
    if (!_isLoaded) Load();
    if (!_isLoaded) return false;
    Kept before = _kept;
    change();
    std::erase_if(_kept.Rooms, [](const Room& room) { return room.Members.empty(); });
    const auto saved = KeptFile::Write(_file, ToJson(_kept));
    if (saved) return true;
    Log::Error(saved.Error());
    _kept = std::move(before);
    return false;
}

int64_t Rooms::Add(Room room) {
    // The counter is part of the kept record, so an undone change gives its id back. The first
    // room gets 1'000'000'001.
    room.Id = ++_kept.LastId;
    return _kept.Rooms.emplace_back(std::move(room)).Id;
}

Room* Rooms::Find(ChatCategory category, int64_t id) {
    Room* room = FirstWith(_kept.Rooms, &Room::Id, id);
    return room && room->Category == category ? room : nullptr;
}

std::vector<Room*> Rooms::Of(ChatCategory category, int64_t memberId) {
    std::vector<Room*> rooms;
    for (Room& room : _kept.Rooms) {
        if (room.Category == category && Contains(room.Members, memberId)) rooms.push_back(&room);
    }
    return rooms;
}

Room* Rooms::PartyOf(int64_t memberId) {
    const std::vector<Room*> parties = Of(ChatCategory::PartyGroup, memberId);
    return parties.empty() ? nullptr : parties[0];
}

// Two posts at the time 5000 get 5000 and 5001, and a clock that is set back can't repeat a time.
int64_t Rooms::NextPostTime() { return _lastPostTime = std::max(Now(), _lastPostTime + 1); }

}
