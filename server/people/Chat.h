#pragma once

#include <optional>
#include <string>

#include "network/records/Chat.h"
#include "server/field/Hero.h"

// A post is told to all who may read it, its sender too: the game logs only what it is told.
namespace Server {

// What was posted, as it came.
struct Post {
    ChatMessageType Type{};
    std::string Json;

    static Post Saying(const std::string& text);
};

ChatResult PostInArea(Hero& hero, const Post& post);
ChatResult PostToWorld(Hero& hero, const Post& post);
// To all, or the last call again to one who has come since.
ChatResult Recruit(Hero& hero, const Post& post, PartyGroupRecruitmentState state,
                   std::optional<int64_t> latecomer = {});
ChatResult PostInRoom(Hero& hero, ChatCategory category, int64_t roomId, const Post& post);

// A line of the system about what he does, for the others in the room.
void AnnounceInRoom(Hero& hero, ChatCategory category, int64_t roomId, std::string_view text);

// The room of the two, which is made where there is none.
std::optional<int64_t> OpenDirectRoom(Hero& hero, int64_t otherId);

}
