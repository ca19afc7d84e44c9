#pragma once

#include <cstdint>

#include "platform/core/Enum.h"
#include "platform/core/Fields.h"

// What the game remembers of talks and invitations.
namespace Data {

ENUM(TalkType, (None, 0), (World, 1), (Area, 2), (Recruitment, 3), (Party, 4), (Group, 5), (Direct, 6));

// One room of the chat.
struct TalkValue {
    TalkType Type{};
    int64_t Id = 0;  // of a party's, a group's or a direct room; the other types have one room each
    FIELDS(Type, Id);
    bool operator==(const TalkValue&) const = default;
};

// Times of the newest message, Unix milliseconds.
struct TalkRecordElement {
    Data::TalkValue TalkValue;
    int64_t Readed = 0;
    int64_t Unread = 0;
    FIELDS(TalkValue, Readed, Unread);
};

struct ReceivedPartyInvitationElement {
    int64_t PartyId = 0;
    bool Readed = false;
    FIELDS(PartyId, Readed);
};

struct ReceivedGroupInvitationElement {
    int64_t GroupId = 0;
    bool Readed = false;
    FIELDS(GroupId, Readed);
};

}
