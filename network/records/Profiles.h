/*
 * Describes how players appear to one another: the short profile with its answers, places in the
 * ranking, and recommendations. Most records name a character by CharacterId alone, so the name
 * and looks have to come from a SimpleProfile with the same id.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "network/records/Characters.h"
#include "platform/core/Enum.h"
#include "platform/core/Fields.h"

namespace Types {

struct ProfileAnswerChoice {
    int64_t MasterProfileAnswerChoiceId = 0;
    FIELDS(MasterProfileAnswerChoiceId);
};

struct ProfileAnswer {
    int64_t MasterProfileQuestionId = 0;
    // A list, so one question may have several choices or none.
    std::vector<ProfileAnswerChoice> ProfileAnswerChoices;
    FIELDS(MasterProfileQuestionId, ProfileAnswerChoices);
};

// A player as lists and searches show them.
struct SimpleProfile {
    int64_t CharacterId = 0;
    std::string CharacterName;
    int64_t MasterJobId = 0;
    int64_t JobLevel = 0;
    std::string Comment;
    Types::Avatar Avatar;
    std::vector<ProfileAnswer> ProfileAnswers;
    FIELDS(CharacterId, CharacterName, MasterJobId, JobLevel, Comment, Avatar, ProfileAnswers);
};

// 1001 is not used here, and CommentTooLong must stay 1002 to match the protocol.
ENUM(CharacterProfileAnswerUpdateResultCode, (Success, 0), (Failure, 1000), (CommentTooLong, 1002));
ENUM(CharacterRankingKind, (DailyOverallPower, 1));

// Without a rank the character is not ranked.
struct CharacterRankingForProfile {
    // To be tested before use, as 0 is not the sign for a missing rank.
    std::optional<int64_t> Rank;
    int64_t LastUpdatedAt = 0;
    FIELDS(Rank, LastUpdatedAt);
};

struct CharacterRankingRecord {
    int64_t CharacterId = 0;
    int64_t Rank = 0;
    int64_t Score = 0;
    FIELDS(CharacterId, Rank, Score);
};

ENUM(RankingCharacterGetResultCode, (Success, 0), (Failure, 1000), (NoData, 1001));
ENUM(RecommendedCharacterCategory, (Other, 0), (Strong, 1), (HiScore, 2));

// A player worth following.
struct RecommendedCharacter {
    int64_t CharacterId = 0;
    RecommendedCharacterCategory Category{};
    int64_t Score = 0;
    int64_t RecommendedAt = 0;
    FIELDS(CharacterId, Category, Score, RecommendedAt);
};

// One change to the list of recommended players.
struct RecommendedCharacterAssortResult {
    std::optional<RecommendedCharacter> AddCharacter;
    // Whole records and not ids, so an entry brings its category, score and time again. The
    // removed one below needs only its id.
    std::vector<RecommendedCharacter> MoveCharacters;
    std::optional<int64_t> RemoveCharacterId;
    FIELDS(AddCharacter, MoveCharacters, RemoveCharacterId);
};

}
