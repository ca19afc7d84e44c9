/*
 * Carries one query for a character ranking of a given kind and the plain record in which its
 * answer reaches the caller.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "network/records/Profiles.h"
#include "world/mediators/Mediator.h"

namespace World {

struct RankingCharacterGetResponseData {
    Types::RankingCharacterGetResultCode ResultCode{};  // no data yet is no failure
    // Empty when the answer gives no time, so check it before showing one.
    std::optional<int64_t> LastUpdatedAt;
    std::optional<Types::CharacterRankingRecord> Ranking;  // the player's own
    // A list that the server leaves out arrives as an empty vector, here and below.
    std::vector<Types::CharacterRankingRecord> Leaderboard;
    std::vector<Types::CharacterRankingRecord> Aroundboard;
};

using RankingCharacterGetResponse = Delegate<void(const RankingCharacterGetResponseData&)>;

// The ranking by overall power.
struct RankingMediator : UIMediator {
    Query<void(Types::CharacterRankingKind, RankingCharacterGetResponse, FailedResponse)>
        RequestRankingCharacterGet;
};

}
