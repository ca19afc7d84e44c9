#pragma once

#include <optional>

#include "network/records/Groups.h"
#include "server/field/Hero.h"
#include "server/people/Rooms.h"

// Parties and groups. They have no leader, and nobody is removed unasked. Groups answer with the same numbers
// as the parties' codes here.
namespace Server {

// Takes the category, texts, icon and recruitment from the room, which gets its id.
PartyGroupCreateResultCode Found(Hero& hero, Room& room);

// Answers with those who can't be invited; with nothing where nobody can.
std::optional<Ids> Invite(Hero& hero, ChatCategory category, int64_t roomId, const Ids& characterIds);

PartyGroupJoinResultCode Join(Hero& hero, ChatCategory category, int64_t roomId, bool wasInvited);
bool Leave(Hero& hero, ChatCategory category, int64_t roomId);

// At login, if it is in one.
void TellParty(Hero& hero);

}
