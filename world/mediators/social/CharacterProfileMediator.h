/*
 * Declares the requests for players' profiles and the two forms a profile comes in, a short flat
 * one and the whole one. The requests sit in a struct of their own so that more than one mediator
 * can inherit them. The direct mediator here and the caching one thus offer the same calls, and a
 * caller can change between them by changing the mediator.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "network/records/Characters.h"
#include "network/records/Items.h"
#include "network/records/Profiles.h"
#include "world/mediators/Mediator.h"

namespace World {

// What the status window shows of another character.
struct CharacterProfile {
    int64_t Attack = 0;
    std::string AvatarDigest;
    int64_t Critical = 0;
    // The direct provider fills this and HealLimit with fixed numbers, 100 and 50, so they tell
    // nothing about the character.
    int64_t DamageLimit = 0;
    int64_t HealLimit = 0;
    int64_t Hp = 0;
    // The id that was asked for, not one read from the answer.
    int64_t Id = 0;
    int32_t MasterMainWeaponId = 0;
    std::string Name;
};

// A character's whole profile.
struct CharacterProfileGetResponseData {
    std::string Name;
    Types::Avatar Avatar;
    int64_t OverallPower = 0;
    std::optional<Types::CharacterRankingForProfile> OverallPowerRanking;
    Types::UnitStatus UnitStatus;
    // Empty when the character is on no quest, and then LottedMasterQuestId is empty too.
    std::optional<int64_t> AcceptingQuestMasterId;
    std::optional<int64_t> LottedMasterQuestId;
    int64_t LikeCount = 0;
    bool CanLike = false;
    std::string Comment;
    std::vector<Types::ProfileAnswer> ProfileAnswers;
    Types::Job CurrentJob;
    std::string SearchCode;
    bool IsLoggedIn = false;
    bool IsReleasedTargetCharacterQuest = false;
};

using GetCharacterProfileResponse = Delegate<void(const CharacterProfile&)>;
using CharacterProfileGetResponse = Delegate<void(const CharacterProfileGetResponseData&)>;
// As the server has stored them.
using CharacterProfileAnswerUpdateResponse =
    Delegate<void(const std::string& comment, const std::vector<Types::ProfileAnswer>&)>;
using SimpleProfileResponse = Delegate<void(const std::vector<Types::SimpleProfile>&)>;
// None where nobody has that code.
using SimpleProfileSearchResponse = Delegate<void(const std::optional<Types::SimpleProfile>&)>;

// What nobody waits for is asked quietly: only its asker hears of a failure.
struct CharacterProfileRequests {
    // Made from the whole profile. The direct provider reports any failure as -1, whatever the
    // code was.
    Query<void(int64_t playerId, int64_t characterId, GetCharacterProfileResponse, FailedResponse)>
        RequestCharacterProfile;
    Query<void(int64_t requesterCharacterId, int64_t targetCharacterId, CharacterProfileGetResponse,
               FailedResponse)>
        RequestCharacterProfileGet;
    // Failure comes with the update's own result code type and not as a plain number.
    Request<void(int64_t characterId, const std::optional<std::string>& comment,
                 const std::vector<Types::ProfileAnswer>&, CharacterProfileAnswerUpdateResponse,
                 Failed<Types::CharacterProfileAnswerUpdateResultCode>)>
        RequestCharacterProfileAnswerUpdate;
    Query<void(const std::vector<int64_t>& characterIds, SimpleProfileResponse, FailedResponse)>
        RequestSimpleProfile, RequestSimpleProfileQuietly;
    Query<void(const std::string& searchId, SimpleProfileSearchResponse, FailedResponse)>
        RequestSimpleProfileSearch;
};

// Players' profiles, straight from the servers.
struct CharacterProfileMediator : UIMediator, CharacterProfileRequests {};

}
