#pragma once

#include <cstdint>

#include "network/records/Groups.h"
#include "platform/core/Enum.h"

namespace World {

ENUM(TalkType, (None, 0), (World, 1), (Area, 2), (Recruitment, 3), (Party, 4), (Group, 5), (Direct, 6));

// Names a talk room.
struct TalkValue {
    TalkType Type{};
    int64_t Id = 0;  // of a party's, a group's or a direct room; the other types have one room each
    bool operator==(const TalkValue&) const = default;
};

}
