#pragma once

#include <cstdint>

namespace World {

// What the player has done with a quest, and whether it is open.
struct QuestRecord {
    int32_t MasterQuestId = 0;
    int32_t ClearCount = 0;
    bool EntryWanted = false;          // it recruits other players
    int32_t LottedMasterQuestId = -1;  // the quest that was drawn for it
    bool IsRelease = false;
};

}
