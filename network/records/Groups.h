/*
 * Describes lasting groups and parties side by side, with their invitations and the results of
 * requests. PartyGroup has the members of Group plus a recruitment state, but the two are
 * unrelated types, so a change to one does not reach the other. An invitation contains the whole
 * group, so it can be shown without looking the group up.
 */
#pragma once

#include <cstdint>
#include <string>

#include "network/records/Chat.h"
#include "platform/core/Enum.h"
#include "platform/core/Fields.h"

namespace Types {

// A lasting group of players.
struct Group {
    int64_t Id = 0;
    std::string Name;
    int64_t MasterGroupIconId = 0;
    std::string Comment;
    // Only a count; who the members are is not part of this record.
    int64_t NumberOfMembers = 0;
    int64_t MaximumNumberOfMembers = 0;
    FIELDS(Id, Name, MasterGroupIconId, Comment, NumberOfMembers, MaximumNumberOfMembers);
};

struct GroupInvitation {
    Types::Group Group;
    FIELDS(Group);
};

// The numbers skip 1004, and GroupUpdateResultCode keeps the same ones for the errors it shares,
// without CharacterReachLimit.
ENUM(GroupCreateResultCode, (Success, 0), (Failure, 1000), (CharacterReachLimit, 1001), (NgWordName, 1002),
     (NameTooLong, 1003), (CommentTooLong, 1005));

ENUM(GroupUpdateResultCode, (Success, 0), (Failure, 1000), (NgWordName, 1002), (NameTooLong, 1003),
     (CommentTooLong, 1005));

ENUM(GroupInviteResultCode, (Success, 0), (Failure, 1000));

// NotExistsGroup is 1003 on accepting but 1001 on rejecting, where 1001 on accepting means
// CharacterReachLimit. Do not share a table of messages between the two.
ENUM(GroupInvitationAcceptResultCode, (Success, 0), (Failure, 1000), (CharacterReachLimit, 1001),
     (GroupReachLimit, 1002), (NotExistsGroup, 1003));

ENUM(GroupInvitationRejectResultCode, (Success, 0), (Failure, 1000), (NotExistsGroup, 1001));

// A party.
struct PartyGroup {
    int64_t Id = 0;
    std::string Name;
    int64_t MasterGroupIconId = 0;
    std::string Comment;
    int64_t NumberOfMembers = 0;
    int64_t MaximumNumberOfMembers = 0;
    PartyGroupRecruitmentState RecruitmentState{};
    FIELDS(Id, Name, MasterGroupIconId, Comment, NumberOfMembers, MaximumNumberOfMembers, RecruitmentState);
};

struct PartyGroupInvitation {
    Types::PartyGroup PartyGroup;
    int64_t RequestedAt = 0;
    FIELDS(PartyGroup, RequestedAt);
};

// UserAction is 0 and so also what a value-initialised request carries; set the reason explicitly
// when the invitation expired or the party was full.
ENUM(PartyGroupInvitationRejectReason, (UserAction, 0), (Expired, 1), (Full, 2), (JoinPartyGroup, 3),
     (DeletePartyGroup, 4));

struct PartyGroupInvitationRejectionRequest {
    int64_t PartyGroupId = 0;
    PartyGroupInvitationRejectReason Reason{};
    FIELDS(PartyGroupId, Reason);
};

// Whether someone can be invited.
struct PartyGroupMemberCandidateStatus {
    int64_t CharacterId = 0;
    // Joined and logged in are independent, so a check must look at both.
    bool PartyGroupJoined = false;
    bool IsLoggedIn = false;
    FIELDS(CharacterId, PartyGroupJoined, IsLoggedIn);
};

ENUM(PartyGroupCreateResultCode, (Success, 0), (Failure, 1000), (CharacterReachLimit, 1001),
     (NgWordName, 1002), (NameTooLong, 1003), (CommentTooLong, 1005));

ENUM(PartyGroupUpdateResultCode, (Success, 0), (Failure, 1000), (NgWordName, 1002), (NameTooLong, 1003),
     (CommentTooLong, 1005));

ENUM(PartyGroupInviteResultCode, (Success, 0), (Failure, 1000));

ENUM(PartyGroupInvitationAcceptResultCode, (Success, 0), (Failure, 1000), (CharacterReachLimit, 1001),
     (PartyGroupReachLimit, 1002), (NotExistsPartyGroup, 1003));

// Agrees with PartyGroupInvitationAcceptResultCode up to 1003 and adds NotAllowJoin, which
// accepting an invitation does not have.
ENUM(PartyGroupJoinResultCode, (Success, 0), (Failure, 1000), (CharacterReachLimit, 1001),
     (PartyGroupReachLimit, 1002), (NotExistsPartyGroup, 1003), (NotAllowJoin, 1004));

}
