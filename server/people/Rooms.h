#pragma once

#include <functional>
#include <string>
#include <vector>

#include "network/records/Chat.h"
#include "server/content/Rows.h"

namespace Server {

// A party, a group or two who write to each other, with its chat room, which has the same id.
struct Room {
    struct Invitation {
        int64_t CharacterId = 0, RequestedAt = 0;
        FIELDS(CharacterId, RequestedAt);
    };

    int64_t Id = 0;
    ChatCategory Category{};
    std::string Name, Comment;
    int64_t IconId = 0;
    PartyGroupRecruitmentState Recruitment{};
    Ids Members;
    std::vector<Invitation> Invitations;
    std::vector<ChatMessage> Posts;  // the oldest first
    bool HasDroppedPosts = false;
    // Stored by these names: a field that is renamed stays AS(NewName, "OldName").
    FIELDS(Id, Category, Name, Comment, IconId, Recruitment, Members, Invitations, Posts, HasDroppedPosts);

    bool IsParty() const { return Category == ChatCategory::PartyGroup; }
    int64_t Capacity() const { return IsParty() ? 5 : Category == ChatCategory::Group ? 50 : 2; }
    // Null for none, and for one to a party that has lapsed.
    const Invitation* InvitationOf(int64_t characterId) const;
};

// All rooms, kept in one file. A pointer to one is good until the next change has ended.
class Rooms {
  public:
    explicit Rooms(std::string file);

    // The one way to change them. False, with all of it undone, where it can't be saved. A room that is left
    // empty ends.
    [[nodiscard]] bool Change(const std::function<void()>& change);
    // Within a change. Gives it its id.
    int64_t Add(Room room);

    // Null where there is none of that category.
    Room* Find(ChatCategory category, int64_t id);
    std::vector<Room*> Of(ChatCategory category, int64_t memberId);
    Room* PartyOf(int64_t memberId);
    const std::vector<Room>& All() const { return _kept.Rooms; }

    // Later than any since the start: the game tells posts apart by it.
    int64_t NextPostTime();

  private:
    struct Kept {
        // The game numbers parties together with units.
        int64_t LastId = 1'000'000'000;
        std::vector<Room> Rooms;
        FIELDS(LastId, Rooms);
    };

    void Load();

    const std::string _file;
    bool _isLoaded = false;
    Kept _kept;
    int64_t _lastPostTime = 0;
};

}
