/*
 * Describes the calls that fetch profiles, followed characters, rankings and notification
 * settings. Characters can be looked up in three ways: by id for one full profile, by a list of
 * ids for short ones, and by a search code. CharacterFollowingList brings only ids, which can be
 * handed on to SimpleProfileList. Records and lists may be none in a good answer.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "network/http/Endpoint.h"
#include "network/records/Characters.h"
#include "network/records/Items.h"
#include "network/records/News.h"
#include "network/records/Profiles.h"
#include "network/records/Quests.h"

namespace Network {

/* No Error is declared, so ErrorCode() does not compile for this response. Everything else does,
   because a template's methods are only built when used; GetResult still tells a failure from a
   success. */
struct CharacterFollowingList {
    static constexpr const char* Uri = "/character/following/list";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        /* A limit that comes with the answer, not the length of CharacterIds. */
        int64_t MaximumNumberOfFollowing = 0;
        std::optional<std::vector<int64_t>> CharacterIds;
        FIELDS(MaximumNumberOfFollowing, CharacterIds);
    };
};
ENDPOINT(CharacterFollowingList);

struct CharacterProfileGet {
    static constexpr const char* Uri = "/character/profile/get";
    struct Arguments {
        /* Who asks comes first and whose profile it is second. Both are int64_t, so swapping them
           compiles and asks for the wrong character. */
        int64_t RequesterCharacterId = 0;
        int64_t TargetCharacterId = 0;
        FIELDS(RequesterCharacterId, TargetCharacterId);
    };
    struct ResponseData {
        std::string Name;
        std::shared_ptr<Types::Avatar> Avatar;
        int64_t OverallPower = 0;
        /* The records inside are shared pointers and may be none one by one, so a profile with a
           name can still lack a ranking, a quest or a job. */
        std::shared_ptr<Types::CharacterRankingForProfile> OverallPowerRanking;
        std::shared_ptr<Types::UnitStatus> UnitStatus;
        std::shared_ptr<Types::AcceptingQuest> AcceptingQuest;
        int64_t LikeCount = 0;
        bool CanLike = false;
        std::string Comment;
        std::optional<std::vector<Types::ProfileAnswer>> ProfileAnswers;
        std::shared_ptr<Types::Job> CurrentJob;
        std::string SearchCode;
        bool IsLoggedIn = false;
        bool IsReleasedTargetCharacterQuest = false;
        FIELDS(Name, Avatar, OverallPower, OverallPowerRanking, UnitStatus, AcceptingQuest, LikeCount,
               CanLike, Comment, ProfileAnswers, CurrentJob, SearchCode, IsLoggedIn,
               IsReleasedTargetCharacterQuest);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(CharacterProfileGet);

struct CharacterSearch {
    static constexpr const char* Uri = "/character/search";
    struct Arguments {
        std::string SearchCode;
        FIELDS(SearchCode);
    };
    struct ResponseData {
        std::shared_ptr<Types::SimpleProfile> SimpleProfile;
        FIELDS(SimpleProfile);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(CharacterSearch);

struct SimpleProfileList {
    static constexpr const char* Uri = "/simple_profile/list";
    struct Arguments {
        /* The ids go out as given: an empty list or one with duplicates is neither stopped nor
           tidied before it is sent. */
        std::vector<int64_t> CharacterIds;
        FIELDS(CharacterIds);
    };
    struct ResponseData {
        std::optional<std::vector<Types::SimpleProfile>> SimpleProfiles;
        FIELDS(SimpleProfiles);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(SimpleProfileList);

struct RankingCharacterGet {
    static constexpr const char* Uri = "/ranking/character/get";
    struct Arguments {
        int64_t CharacterId = 0;
        Types::CharacterRankingKind Kind{};
        FIELDS(CharacterId, Kind);
    };
    struct ResponseData {
        /* The body's own code, apart from the ErrorCode of the header. Succeeded() does not look
           at it, so read it as well before using the ranking. */
        Types::RankingCharacterGetResultCode ResultCode{};
        /* Optional, so that no update yet is not mistaken for the time 0. */
        std::optional<int64_t> LastUpdatedAt;
        std::shared_ptr<Types::CharacterRankingRecord> Ranking;
        std::optional<std::vector<Types::CharacterRankingRecord>> Leaderboard;
        /* The same record type as Leaderboard; each list may be none by itself. */
        std::optional<std::vector<Types::CharacterRankingRecord>> Aroundboard;
        FIELDS(ResultCode, LastUpdatedAt, Ranking, Leaderboard, Aroundboard);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(RankingCharacterGet);

struct NotificationSettingList {
    static constexpr const char* Uri = "/notification/setting/list";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        std::optional<std::vector<Types::NotificationSetting>> NotificationSettings;
        FIELDS(NotificationSettings);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(NotificationSettingList);

}
