/*
 * Describes where a teleport leads and tracks its progress as a set of bits. Each finished step is
 * added with |=, and the two test functions ask whether some or all of the wanted steps are done.
 */
#pragma once

#include <cstdint>

namespace World {

struct TeleportInformation {
    int64_t NextAreaId = 0;
    int32_t NextAreaLayoutId = 0;
    int32_t NextChannelNumber = 0;
    int32_t NextMasterAreaId = 0;
    int32_t NextMasterFieldId = 0;
    int64_t TeleportId = 0;
};

// What of a teleport has been done.
enum class TeleportTaskFlag : int32_t {
    None = 0,
    ReceivedServerStartTeleport = 2,
    ServerTeleportFinished = 4,
    LoadAreaCompleted = 8,
    SentLoadAreaCompleted = 16,
    AllUnitAppearReceived = 32,
    PlayerAppearCompleted = 64,
    VisibilityUpdateCompleted = 128,
    LoadQuestSkitCompleted = 256,
    HideLoadScreen = 512,
    QuestSkitStarted = 1024,
    // The sum of the bits from 2 to 256. HideLoadScreen and QuestSkitStarted are not part of it,
    // so a new step must be added to this number by hand if completion is to wait for it.
    AllTaskCompleted = 510,
};

constexpr TeleportTaskFlag operator|(TeleportTaskFlag a, TeleportTaskFlag b) {
    return TeleportTaskFlag(int32_t(a) | int32_t(b));
}
constexpr TeleportTaskFlag& operator|=(TeleportTaskFlag& a, TeleportTaskFlag b) { return a = a | b; }

// Any of the bits.
constexpr bool HasTeleportTaskFlag(TeleportTaskFlag flags, TeleportTaskFlag flag) {
    return int32_t(flags) & int32_t(flag);
}
// Adding wanted bits that are already there changes nothing. With flags 6, wanted 4 gives true,
// but wanted 510 gives false, where HasTeleportTaskFlag would be content with any shared bit.
constexpr bool HasEveryTeleportTaskFlag(TeleportTaskFlag flags, TeleportTaskFlag wanted) {
    return (flags | wanted) == flags;
}

}
