#pragma once

#include <cstdint>
#include <memory>

#include "platform/core/Enum.h"
#include "world/ecs/components/JobInfo.h"
#include "world/ecs/components/WeaponDeckInfo.h"
#include "world/mediators/Mediator.h"

namespace World {

ENUM(RecommendDeckError, (LogicError, 0), (NotEnoughAnimaWeapon, 1));

using PlayerJobInfoResponse = Delegate<void(const std::shared_ptr<JobInfo>& job)>;
using WeaponDeckInfoResponse = Delegate<void(const WeaponDeckInfo& deckInfo)>;
using RecommendDeckFailedResponse = Failed<RecommendDeckError>;

// The deck editor's jobs and decks.
struct WeaponDeckEditWindowMediator : UIMediator {
    Event<const std::shared_ptr<JobInfo>&> NotifyPlayerCurrentJobChanged;
    Query<void(PlayerJobInfoResponse, LogicFailedResponse)> RequestPlayerCurrentJobInfo;
    Query<void(int32_t masterJobId, PlayerJobInfoResponse, LogicFailedResponse)> RequestPlayerJobInfo;
    // With few weapons the deck comes shorter than the job's slots; it is never longer.
    Query<void(int32_t masterJobId, int32_t currentMainMasterWeaponId, bool isChangeMainWeapon,
               WeaponDeckInfoResponse, RecommendDeckFailedResponse)>
        RequestPlayerRecommendDeckInfo;
    // The deck names its job.
    Request<void(const WeaponDeckInfo&, SuccessResponse, LogicFailedResponse)> RequestPlayerUpdateWeaponDeck;
};

}
