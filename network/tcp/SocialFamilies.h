/*
 * Describes the messages for following, groups, party groups, the NgCharacter list and recommended
 * characters. The two group families run alike: create, invite, accept or reject, leave and
 * update, with a notification telling the invited side. Their structs are separate all the same,
 * with ids, result codes and records of their own, so a change to one does not reach the other.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "network/records/Chat.h"
#include "network/records/Groups.h"
#include "network/records/Profiles.h"
#include "network/tcp/Family.h"

namespace Network::Families {

using namespace Types;

template <class Side>
struct FollowProtocol : Side::Family {
    FAMILY(Follow, 0xD66F1F0F);
    REQUEST(Create, (int64_t targetCharacterId), (int64_t resultCode));
    REQUEST(Delete, (int64_t targetCharacterId), (int64_t resultCode));
};

template <class Side>
struct GroupProtocol : Side::Family {
    FAMILY(Group, 0x7080209E);
    /* The answer can bring a group and failedCharacterIds together, so a created group does not
       mean that every target was taken in. Look at both, and test the optional group first. */
    REQUEST(GroupCreate,
            (std::string name, std::string comment, int64_t masterGroupIconId,
             std::vector<int64_t> targetCharacterIds),
            (GroupCreateResultCode resultCode, std::optional<Group> group,
             std::vector<int64_t> failedCharacterIds));
    REQUEST(GroupInvite, (int64_t groupId, std::vector<int64_t> targetCharacterIds),
            (GroupInviteResultCode resultCode, std::vector<int64_t> failedCharacterIds));
    REQUEST(GroupInvitationAccept, (int64_t groupId),
            (GroupInvitationAcceptResultCode resultCode, std::optional<Group> group));
    REQUEST(GroupInvitationReject, (int64_t groupId), (GroupInvitationRejectResultCode resultCode));
    REQUEST(GroupLeave, (int64_t groupId), (int64_t resultCode));
    /* Each optional field can be left out on its own. An absent comment is not the same as an
       empty one: the first sends no value, the second sends empty text. */
    REQUEST(GroupUpdate,
            (int64_t groupId, std::optional<std::string> name, std::optional<std::string> comment,
             std::optional<int64_t> masterGroupIconId),
            (GroupUpdateResultCode resultCode, std::optional<Group> group));
    /* The same name as the request above, but going to the client and carrying a whole
       GroupInvitation instead of ids. */
    NOTIFICATION(GroupInvite, (GroupInvitation groupInvitation));
};

template <class Side>
struct PartyGroupProtocol : Side::Family {
    FAMILY(PartyGroup, 0xE85D7CD4);
    REQUEST(PartyGroupCreate,
            (std::string name, std::string comment, int64_t masterPartyGroupIconId,
             std::vector<int64_t> targetCharacterIds, PartyGroupRecruitmentState recruitmentState),
            (PartyGroupCreateResultCode resultCode, std::optional<PartyGroup> partyGroup,
             std::vector<int64_t> failedCharacterIds));
    REQUEST(PartyGroupInvite, (int64_t partyGroupId, std::vector<int64_t> targetCharacterIds),
            (PartyGroupInviteResultCode resultCode, std::vector<int64_t> failedCharacterIds));
    REQUEST(PartyGroupInvitationAccept, (int64_t partyGroupId),
            (PartyGroupInvitationAcceptResultCode resultCode, std::optional<PartyGroup> partyGroup));
    /* Takes a list, so several invitations can be turned down at once. The answer is empty: unlike
       GroupInvitationReject it gives no result code, and a callback learns only that the answer
       came. */
    REQUEST(PartyGroupInvitationReject, (std::vector<PartyGroupInvitationRejectionRequest> rejectionRequests),
            ());
    REQUEST(PartyGroupLeave, (int64_t partyGroupId), (int64_t resultCode));
    REQUEST(PartyGroupUpdate,
            (int64_t partyGroupId, std::optional<std::string> name, std::optional<std::string> comment,
             std::optional<int64_t> masterPartyGroupIconId,
             std::optional<PartyGroupRecruitmentState> recruitmentState),
            (PartyGroupUpdateResultCode resultCode, std::optional<PartyGroup> partyGroup));
    /* Needs only the party group's id and no invitation, and answers with the same kind of fields
       as accepting one. */
    REQUEST(PartyGroupJoin, (int64_t partyGroupId),
            (PartyGroupJoinResultCode resultCode, std::optional<PartyGroup> partyGroup));
    NOTIFICATION(PartyGroupInvite, (PartyGroupInvitation partyGroupInvitation));
    NOTIFICATION(PartyGroupMembers, (int64_t partyGroupId, std::vector<int64_t> memberCharacterIds));
};

template <class Side>
struct NgCharacterProtocol : Side::Family {
    FAMILY(NgCharacter, 0xCE8F8DF8);
    REQUEST(Create, (int64_t targetCharacterId), (int64_t resultCode));
    /* Takes a list despite the singular field name, while Create takes one id. A single result
       code covers the whole list, so it cannot tell which id failed. */
    REQUEST(Delete, (std::vector<int64_t> targetCharacterId), (int64_t resultCode));
    NOTIFICATION(List, (std::vector<int64_t> characterIds));
};

template <class Side>
struct RecommendedProtocol : Side::Family {
    FAMILY(Recommended, 0xB163B2AF);
    NOTIFICATION(RecommendedCharacter, (std::vector<RecommendedCharacter> recommendedCharacters));
    NOTIFICATION(RecommendedCharacterAssort, (std::vector<RecommendedCharacterAssortResult> results));
};

}

/* Follow and NgCharacter both have Create and Delete; being in separate families keeps those
   apart. */
#define SOCIAL_FAMILIES Follow, Group, PartyGroup, NgCharacter, Recommended
