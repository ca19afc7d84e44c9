/*
 * Declares the events and requests about jobs that come from the servers. Lists and passives can
 * be asked for any character by id, while a job change names only the job. Of the events, only the
 * one for a character's current job carries a unit id; the rest concern the player.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "data/events/GameEvents.h"
#include "data/records/CharacterStatus.h"
#include "network/records/Characters.h"
#include "network/records/Decks.h"
#include "network/records/Obtained.h"
#include "world/mediators/Mediator.h"

namespace World {

using JobListResponse =
    Delegate<void(const std::vector<Types::JobWithDeck>& jobs, const std::vector<Types::AvatarPassive>&,
                  const std::vector<Types::JobStatus>&)>;
using JobChangeResponse = Delegate<void(const Types::Job&)>;
using JobAvatarPassiveListResponse = Delegate<void(const Types::AvatarPassive&)>;

// The player's jobs, from the servers.
struct JobMediator : NetworkMediator {
    Event<int64_t /*characterUnitId*/, const Types::Job&> NotifyCharacterCurrentJob;
    Event<int32_t /*masterJobId*/> NotifyPlayerJobChanged;
    Event<const Types::ObtainedJob&> NotifyPlayerObtainedJob, NotifyDebugPlayerJobLevelUp,
        NotifyDebugPlayerJobExpGain;
    Event<const std::vector<Tovanel::Events::JobLevelUpRewardInfo>&> NotifyPlayerObtainedJobLevelUpReward;
    Event<const Types::JobWithDeck&> NotifyDeckUpdate;
    // The limit is empty when a plain status update caused the event, and filled when a grant did.
    // A listener should keep its last known limit when none comes.
    Event<const CharacterStatus& /*jobStatus*/, const std::optional<CharacterStatus>& /*limitStatus*/>
        NotifyPlayerCurrentJobStatusUpdate;
    Event<const std::vector<int32_t>& /*addedIds*/, const std::vector<int32_t>& /*removedIds*/>
        NotifyPlayerCurrentJobAvatarPassivesUpdate;

    Query<void(int64_t characterUnitId, JobListResponse, FailedResponse)> RequestJobList;
    Request<void(int32_t masterJobId, JobChangeResponse, FailedResponse)> RequestPlayerChangeJob;
    Query<void(int64_t characterUnitId, JobAvatarPassiveListResponse, FailedResponse)>
        RequestJobAvatarPassiveList;
};

}
