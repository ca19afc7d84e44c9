#pragma once

#include <string>

#include "network/records/Chat.h"
#include "server/field/Hero.h"

// The town's people of menus.json, so that one player alone has somebody to meet. They act as players do, a
// moment later.
namespace Server {

// A character that the servers play themselves, with the tutorial behind it and in no area yet.
Hero& AddPuppet(Servers& servers, int64_t id, const std::string& name, Race race);

void BringResidents(Servers& servers);

// Once after each login, when its tutorial is over and it has arrived with its chat. Who knows them already
// is only called to the hunt: offers reach nobody who was away.
void Greet(Hero& arrived);

// What they hear of.
void HearInArea(Hero& poster);
void HearInWorld(Hero& poster);
void HearInRoom(Hero& poster, ChatCategory category, int64_t roomId);
void HearInvitation(Hero& invited, ChatCategory category, int64_t roomId);
void HearLeaving(Servers& servers, ChatCategory category, int64_t roomId);

}
