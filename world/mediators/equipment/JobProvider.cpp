/*
 * Connects the job mediator to the servers. Job lists and passives are fetched over HTTP, and job
 * changes are sent over the game server connection. Four subscriptions feed the events: character
 * info, status updates, job changes and grants. Grants need the most work: OnObtain walks the item
 * sets in order, announces jobs, decks and level rewards on the way, and then sends at most one
 * status update and one passives update for the whole grant.
 */
#include <algorithm>

#include "app/session/AccountAgent.h"
#include "app/session/analytics/AdSdk.h"
#include "data/records/RecordConverters.h"
#include "network/http/HoldingsEndpoints.h"
#include "network/tcp/CharactersFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "network/tcp/SessionFamilies.h"
#include "world/mediators/ObtainedChange.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/equipment/JobMediator.h"

namespace World {

namespace {

using namespace Data;
using namespace Network;
using namespace Types;
using App::AccountAgent;

auto& Jobs() { return GameServer::Instance().CharacterProtocol(); }

using Tovanel::Events::JobLevelUpRewardInfo;
using Rewards = std::vector<JobLevelUpRewardInfo>;

constexpr int32_t JobPriority = 2;

void OnReceiveJobListRequest(int64_t characterId, JobListResponse success, FailedResponse failed) {
    CharacterJobListRequest({characterId}, JobPriority).Send([=](const CharacterJobListResponse& response) {
        if (!Succeeded(response, failed, "CharacterJobListRequest Failed : {0}")) return;
        const auto& data = *response.Data;
        success(OrEmpty(data.JobsWithDeck), OrEmpty(data.AvatarPassives), OrEmpty(data.JobStatuses));
    });
}

void OnReceiveJobAvatarPassiveListRequest(int64_t characterId, JobAvatarPassiveListResponse success,
                                          FailedResponse failed) {
    CharacterAvatarPassiveGetRequest({characterId}, JobPriority)
        .Send([=](const CharacterAvatarPassiveGetResponse& response) {
            // An answer can succeed and still lack the passive, so Carries tests it before it is
            // dereferenced. Both checks are handed the failed delegate.
            if (Succeeded(response, failed, "CharacterAvatarPassiveGetRequest Failed : {0}") &&
                Carries(response.Data->AvatarPassive, failed)) {
                success(*response.Data->AvatarPassive);
            }
        });
}

void OnReceivePlayerChangeJobRequest(int32_t masterJobId, JobChangeResponse success, FailedResponse failed) {
    Jobs().SendJobChangeRequest(masterJobId, [=](int64_t code, const Job& job) {
        if (Succeeded(code, failed)) success(job);
    });
}

// For items that are shown as new or levelled up rather than by number, so Amount keeps its
// default. The member pointer picks the master id field, which is named differently in each item
// type.
template <class Obtained, class Item>
void AddLevelled(Rewards& to, ItemCategory category, const std::vector<Obtained>& list, int64_t Item::* id) {
    for (const Obtained& obtained : list) {
        const Change<Item> change = ChangeOf(obtained);
        to.push_back({.IsFirstObtained = change.IsNew(),
                      .IsItemLevelUp = change.IsLevelUp(),
                      .ItemCategory = category,
                      .MasterId = int32_t(change.After.*id)});
    }
}

// These show what is held after the grant.
template <class Obtained, class Item>
void AddStacked(Rewards& to, ItemCategory category, const std::vector<Obtained>& list, int64_t Item::* id) {
    for (const Obtained& obtained : list) {
        const Item& after = ChangeOf(obtained).After;
        to.push_back({.Amount = after.Amount, .ItemCategory = category, .MasterId = int32_t(after.*id)});
    }
}

Rewards LevelUpRewardsOf(const ObtainedItemSet& set) {
    Rewards rewards;
    AddLevelled(rewards, ItemCategory::Weapon, set.ObtainedWeapons, &Weapon::MasterWeaponId);
    AddLevelled(rewards, ItemCategory::Armor, set.ObtainedArmors, &Armor::MasterArmorId);
    AddLevelled(rewards, ItemCategory::Accessory, set.ObtainedAccessories, &Accessory::MasterAccessoryId);
    AddStacked(rewards, ItemCategory::Food, set.ObtainedFoods, &Food::MasterFoodId);
    AddStacked(rewards, ItemCategory::FoodMaterial, set.ObtainedFoodMaterials,
               &FoodMaterial::MasterFoodMaterialId);
    AddLevelled(rewards, ItemCategory::FoodRecipe, set.ObtainedFoodRecipes, &FoodRecipe::MasterFoodRecipeId);
    // The binding goes by position, so it relies on ObtainedJob holding the before value first and
    // the after value second. A job with no before value counts as 0 new slots and adds no entry.
    for (const auto& [before, after] : set.ObtainedJobs) {
        const int64_t newSlots = before ? Gain(before->LeadDeckSlotCount, after.LeadDeckSlotCount) : 0;
        if (newSlots != 0)
            rewards.push_back({.Amount = newSlots, .ItemCategory = ItemCategory::LeadDeckSlot});
    }
    // Unlike the deck slots, a coin change is listed even if the gain is 0.
    if (const auto& coin = set.ObtainedGuildCoin) {
        rewards.push_back({.Amount = Gain(coin->BeforeGuildCoin, coin->AfterGuildCoin),
                           .ItemCategory = ItemCategory::GuildCoin});
    }
    return rewards;
}

// A job without a before value is new and does not count as a level change.
bool ChangedLevel(const ObtainedJob& job) {
    return job.BeforeJob && job.BeforeJob->Level != job.AfterJob.Level;
}

class JobProvider : public Provider {
  public:
    explicit JobProvider(JobMediator& mediator) : _mediator(mediator) {
        mediator.RequestJobList = OnReceiveJobListRequest;
        mediator.RequestPlayerChangeJob = OnReceivePlayerChangeJobRequest;
        mediator.RequestJobAvatarPassiveList = OnReceiveJobAvatarPassiveListRequest;
        Keep(GameServer::Instance().LoginProtocol().OnCharacterInfoNotification.Add(
            Bind<&JobProvider::OnCharacterInfo>(this)));
        Keep(Jobs().OnStatusUpdateNotification.Add(Bind<&JobProvider::OnStatusUpdate>(this)));
        Keep(Jobs().OnJobChangeNotification.Add(Bind<&JobProvider::OnJobChange>(this)));
        Keep(OnObtained(Bind<&JobProvider::OnObtain>(this)));
    }

  private:
    void OnCharacterInfo(int64_t characterId, const std::string&, const Avatar&, const Job& job,
                         const std::string&) {
        // Not limited to the player: it is raised for whichever character the info describes.
        _mediator.NotifyCharacterCurrentJob.Raise(characterId, job);
    }

    void OnStatusUpdate(int64_t characterId, int64_t, const CollectionBonus& bonus, const UnitStatus&) {
        if (characterId != AccountAgent::CurrentCharacterId()) return;
        // This notification is passed on without a limit, hence the empty second value.
        _mediator.NotifyPlayerCurrentJobStatusUpdate.Raise(ToCharacterStatus(bonus.UnitStatus), std::nullopt);
    }

    void OnJobChange(int64_t characterId, int64_t masterJobId, int32_t) {
        if (characterId != AccountAgent::CurrentCharacterId()) return;
        _mediator.NotifyPlayerJobChanged.Raise(int32_t(masterJobId));
    }

    // The order of the sets matters, because levelsChanged and lastDebugJob carry over from one
    // set to the next. Take a Debug set with a job going from level 3 to 4, then a Levelup set:
    // the first raises the debug level event, the second raises the rewards and then the debug
    // level event again for the same job. One status update follows.
    void OnObtain(const ObtainedResult& grant) {
        bool levelsChanged = false;
        // Points into the grant, so it must not be kept beyond this call.
        const ObtainedJob* lastDebugJob = nullptr;
        for (const ObtainedItemSet& set : grant.ObtainedItemSets) {
            TellJobsAndDeck(set);
            levelsChanged = levelsChanged || std::ranges::any_of(set.ObtainedJobs, ChangedLevel);
            if (set.ObtainedReason == ObtainedReason::Levelup) {
                _mediator.NotifyPlayerObtainedJobLevelUpReward.Raise(LevelUpRewardsOf(set));
                if (lastDebugJob) _mediator.NotifyDebugPlayerJobLevelUp.Raise(*lastDebugJob);
                levelsChanged = true;
            } else if (set.ObtainedReason == ObtainedReason::Debug) {
                for (const ObtainedJob& job : set.ObtainedJobs) {
                    if (levelsChanged) lastDebugJob = &job;
                    if (ChangedLevel(job)) _mediator.NotifyDebugPlayerJobLevelUp.Raise(job);
                    // Experience alone is announced only while no level has changed in the grant
                    // so far. A job that stays at level 3 in a lone Debug set raises this event
                    // and no status update.
                    if (!levelsChanged && job.BeforeJob) _mediator.NotifyDebugPlayerJobExpGain.Raise(job);
                }
            }
        }
        // Done after the loop, so that several levelled sets cause a single update, with the
        // status that the grant carries as a whole.
        if (levelsChanged) {
            const Types::CharacterStatus& status = grant.CharacterStatus;
            _mediator.NotifyPlayerCurrentJobStatusUpdate.Raise(
                ToCharacterStatus(status.CollectionBonus.UnitStatus), ToCharacterStatus(status.Limit));
        }
        const std::vector<int64_t>& added = grant.AvatarPassiveResult.AddAvatarPassiveEnchantIds;
        const std::vector<int64_t>& removed = grant.AvatarPassiveResult.SubAvatarPassiveEnchantIds;
        // Must stay last, since it leaves the method: anything added below would be skipped for
        // grants that change no passives.
        if (added.empty() && removed.empty()) return;
        _mediator.NotifyPlayerCurrentJobAvatarPassivesUpdate.Raise(
            std::vector<int32_t>(added.begin(), added.end()),
            std::vector<int32_t>(removed.begin(), removed.end()));
    }

    // Job events come before the deck event, so listeners know the job by the time its deck
    // arrives. New jobs are also reported to the ad SDK; the others are not.
    void TellJobsAndDeck(const ObtainedItemSet& set) {
        for (const ObtainedJob& job : set.ObtainedNewJobs) {
            _mediator.NotifyPlayerObtainedJob.Raise(job);
            App::AdSdk::SendJobGetEvent(job.AfterJob.MasterJobId);
        }
        for (const ObtainedJob& job : set.ObtainedJobs) _mediator.NotifyPlayerObtainedJob.Raise(job);
        if (!set.DeckResult) return;
        // The deck result names its job only by id, but the event needs the job itself. The first
        // match ends the search, and without a match no deck event is raised.
        for (const ObtainedJob& job : set.ObtainedJobs) {
            if (job.AfterJob.MasterJobId != set.DeckResult->MasterJobId) continue;
            return _mediator.NotifyDeckUpdate.Raise({job.AfterJob, *set.DeckResult});
        }
    }

    JobMediator& _mediator;
};
PROVIDER(JobProvider, JobMediator);

}

}
