#pragma once

#include "network/records/Decks.h"
#include "server/field/Hero.h"

namespace Server {

// -1 stops.
UseEmotionRequestResult Emote(Hero& hero, int64_t masterEmotionId);

// Everybody knows them all.
void TellEmotions(Hero& hero);

}
