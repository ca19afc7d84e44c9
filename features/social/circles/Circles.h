#pragma once

#include "features/social/GroupUtility.h"

// Parties and groups are both circles: their windows are the same but for limits, texts and whom they ask.
namespace Tovanel::UI {

struct CircleKind {
    int64_t Capacity;
    // Dialogs.
    int32_t NotInvited, ConfirmLeave;
    // Short notifications. Those for a server's codes follow the first as the codes follow Failure.
    int32_t FirstCreateFailure, TooManyInvited, FirstJoinFailure, Joined, Left, NotLeft, Gone, NotRejected;
};

inline constexpr CircleKind PartyKind = {
    .Capacity = 5,
    .NotInvited = 131010020,
    .ConfirmLeave = 131010010,
    .FirstCreateFailure = 131010000,
    .TooManyInvited = 131010100,
    .FirstJoinFailure = 131010300,
    .Joined = 131010399,
    .Left = 131010400,
    .NotLeft = 131010401,
    .Gone = 131011300,
    .NotRejected = 131011301,
};

inline constexpr CircleKind GroupKind = {
    .Capacity = 50,
    .NotInvited = 130010020,
    .ConfirmLeave = 130010010,
    .FirstCreateFailure = 130010000,
    .TooManyInvited = 130010100,
    .FirstJoinFailure = 130010300,
    .Joined = 130010399,
    .Left = 130010400,
    .NotLeft = 130010401,
    .Gone = 130011300,
    .NotRejected = 130011301,
};

// Notices of both kinds of circles; the first names the circle.
inline constexpr int32_t InvitedNotification = 130010299, NotInvitedNotification = 130010200;

// The notification for a server's code, where it is one of the enumeration's own.
template <class Code>
std::optional<int32_t> NotificationOf(Code code, int32_t first) {
    if (!IsKnown(code) || code == Code::Success) return {};
    return first + int32_t(code) - int32_t(Code::Failure);
}

// From a description to the window that invites, and from there or from a founding to the choice of people.
struct InviteOrder {
    int64_t CircleId = -1;  // only for the window that invites
    std::string CircleName;
    CharacterList Existing, Invite;
};

struct IInviteOrderGet {
    virtual InviteOrder GetInviteOrder() = 0;
};
struct IInviteOrderSet {
    virtual void SetInviteOrder(InviteOrder order) = 0;
};

struct ICharactersGet {
    virtual CharacterList GetCharacters() = 0;
};
struct ICharactersSet {
    virtual void SetCharacters(CharacterList src) = 0;
};

struct IGroupIconIdGet {
    virtual int32_t GetGroupIconId() = 0;
};
struct IGroupIconIdSet {
    virtual void SetGroupIconId(int32_t src) = 0;
};

}
