/*
 * Describes the calls that fetch chat rooms, groups, party groups and the invitations to them.
 * Nothing runs here: ENDPOINT names a Request and a Response for each struct, Send packs Arguments
 * and queues them with WebApi, and the body of the answer is unpacked into ResponseData. GetResult
 * judges by the status and the header alone, so even after a success the body, its records and its
 * lists may each be none and are checked before use.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "network/http/Endpoint.h"
#include "network/records/Chat.h"
#include "network/records/Groups.h"

namespace Network {

struct ChatDirectList {
    static constexpr const char* Uri = "/chat/direct/list";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        std::optional<std::vector<Types::ChatRoom>> ChatRooms;
        FIELDS(ChatRooms);
    };
    /* A header with 3 gives CharacterNotFound through ErrorCode(), while a number that is not
       listed, such as 1001, gives none; neither counts as a success. */
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(ChatDirectList);

struct ChatGroupList {
    static constexpr const char* Uri = "/chat/group/list";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        /* The fields match those of ChatDirectList, but the two ResponseData are separate types:
           code for both has to take the list of rooms. */
        std::optional<std::vector<Types::ChatRoom>> ChatRooms;
        FIELDS(ChatRooms);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(ChatGroupList);

struct ChatPartyGroupGet {
    static constexpr const char* Uri = "/chat/party_group/get";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        std::shared_ptr<Types::ChatRoom> ChatRoom;
        FIELDS(ChatRoom);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(ChatPartyGroupGet);

struct GroupGet {
    static constexpr const char* Uri = "/group/get";
    struct Arguments {
        int64_t GroupId = 0;
        FIELDS(GroupId);
    };
    struct ResponseData {
        std::shared_ptr<Types::Group> Group;
        /* Only ids come back; SimpleProfileList takes such a list when the profiles are needed. */
        std::optional<std::vector<int64_t>> CharacterIds;
        FIELDS(Group, CharacterIds);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(GroupGet);

struct GroupInvitationList {
    static constexpr const char* Uri = "/group/invitation/list";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        std::optional<std::vector<Types::GroupInvitation>> GroupInvitations;
        FIELDS(GroupInvitations);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(GroupInvitationList);

struct GroupList {
    static constexpr const char* Uri = "/group/list";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        std::optional<std::vector<Types::Group>> Groups;
        FIELDS(Groups);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(GroupList);

struct PartyGroupDetailGet {
    static constexpr const char* Uri = "/party_group/detail_get";
    struct Arguments {
        /* Asks by the party group's own id, where PartyGroupGet asks by a character; what comes
           back has the same fields. */
        int64_t PartyGroupId = 0;
        FIELDS(PartyGroupId);
    };
    struct ResponseData {
        std::shared_ptr<Types::PartyGroup> PartyGroup;
        std::optional<std::vector<int64_t>> CharacterIds;
        FIELDS(PartyGroup, CharacterIds);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(PartyGroupDetailGet);

struct PartyGroupGet {
    static constexpr const char* Uri = "/party_group/get";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        std::shared_ptr<Types::PartyGroup> PartyGroup;
        std::optional<std::vector<int64_t>> CharacterIds;
        FIELDS(PartyGroup, CharacterIds);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(PartyGroupGet);

struct PartyGroupInvitationList {
    static constexpr const char* Uri = "/party_group/invitation/list";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        std::optional<std::vector<Types::PartyGroupInvitation>> PartyGroupInvitations;
        FIELDS(PartyGroupInvitations);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(PartyGroupInvitationList);

struct PartyGroupMemberCandidateStatusList {
    static constexpr const char* Uri = "/party_group/member_candidate_status/list";
    struct Arguments {
        int64_t RequesterCharacterId = 0;
        /* An empty list is sent as it is: Serialize counts the fields and not what is in them, so
           the body is the arguments and not nil. */
        std::vector<int64_t> TargetCharacterIds;
        FIELDS(RequesterCharacterId, TargetCharacterIds);
    };
    struct ResponseData {
        /* Nothing here ties the order or the number of these to TargetCharacterIds, so do not
           match them by position. */
        std::optional<std::vector<Types::PartyGroupMemberCandidateStatus>> Statuses;
        FIELDS(Statuses);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(PartyGroupMemberCandidateStatusList);

}
