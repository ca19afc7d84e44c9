/*
 * Turns the server's job records into the JobInfo list that the menus read, and works out the
 * upper limits of the parameters. SetJobInfos leads: for each job it joins status, deck and avatar
 * passives, and swaps the list in at the end. The old list must stay in place until then, because
 * a deck that can't be formed is taken from it.
 */
#include "features/equipment/JobList.h"

#include <algorithm>

#include "data/masterdata/MasterDataTable.h"
#include "data/records/RecordConverters.h"
#include "features/equipment/OwnedWeapons.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"

namespace World {

namespace {

using Passive = Data::ExcelPassiveTable::Passive;

const Passive* FindPassive(int64_t id) {
    const Passive* const row = Data::Master().ExcelPassiveTable->Find(int32_t(id));
    if (!row) Log::Error(Format("Missing PassiveId<{0}>!", id));
    return row;
}

// The job's own lead, then come those of the avatar.
AvatarPassives GetJobAvatarPassiveList(int64_t masterJobId,
                                       const std::vector<Types::AvatarPassive>& passives) {
    AvatarPassives rows;
    if (auto* const sent = FirstWith(passives, &Types::AvatarPassive::MasterJobId, masterJobId))
        rows = GetAvatarPassiveList(sent->MasterAvatarPassiveEnchantIds);
    std::ranges::sort(rows, {}, &Passive::ID);
    const auto& own =
        Data::Master().JobTable->FindOrDefault(int32_t(masterJobId)).DefaultAvatarPassiveEnchantIds;
    // Row i of the job's own goes to place i. With own 11, 12 and sent 30, 20, the sorted 20, 30
    // become 11, 20, 30 and then 11, 12, 20, 30. The minimum keeps the place inside a list shorter
    // than i, as when the first own row is missing and nothing was sent.
    for (size_t i = 0; i < own.size(); ++i) {
        if (const Passive* row = FindPassive(own[i]))
            rows.insert(rows.begin() + ptrdiff_t(std::min(i, rows.size())), row);
    }
    return rows;
}

// Never null. It tries the deck the job already had, then an empty one with the job's slot counts,
// and last a bare deck that knows just its job.
std::shared_ptr<WeaponDeckInfo> DeckInPlaceOfBroken(const IJobComponent& held, IWeaponBagComponent& bag,
                                                    const Types::Job& job) {
    const auto former = held.FindJob(int32_t(job.MasterJobId));
    if (former && former->DeckInfo) return former->DeckInfo;
    const auto emptySlots = CreateWeaponDeckInfo(bag, {job, {.MasterJobId = job.MasterJobId}});
    return emptySlots
               ? emptySlots
               : std::make_shared<WeaponDeckInfo>(WeaponDeckInfo{.MasterJobId = int32_t(job.MasterJobId)});
}

// Each field is compared by itself, so the result can mix several jobs: Hp 900 and Attack 50
// against Hp 700 and Attack 80 gives 900 and 80.
void RaiseTo(CharacterStatus& status, const CharacterStatus& other) {
    using S = CharacterStatus;
    for (const auto value :
         {&S::Hp, &S::Attack, &S::MagicAttack, &S::Critical, &S::DamageLimit, &S::HealLimit}) {
        status.*value = std::max(status.*value, other.*value);
    }
}

}

AvatarPassives GetAvatarPassiveList(const std::vector<int64_t>& passiveIds) {
    AvatarPassives rows;
    for (const int64_t id : passiveIds) {
        if (const Passive* row = FindPassive(id)) rows.push_back(row);
    }
    return rows;
}

std::shared_ptr<WeaponDeckInfo> CreateWeaponDeckInfo(IWeaponBagComponent& bag,
                                                     const Types::JobWithDeck& job) {
    auto deck = StoreDeck(bag, job.Deck, job.Job.LeadDeckSlotCount, job.Job.SubDeckSlotCount);
    return deck ? std::make_shared<WeaponDeckInfo>(std::move(*deck)) : nullptr;
}

void SetJobInfos(IJobComponent& held, IWeaponBagComponent& bag, const std::vector<Types::JobWithDeck>& jobs,
                 const std::vector<Types::AvatarPassive>& passives,
                 const std::vector<Types::JobStatus>& statuses) {
    std::vector<std::shared_ptr<JobInfo>> infos;
    for (const Types::JobWithDeck& sent : jobs) {
        auto* const found = FirstWith(statuses, &Types::JobStatus::MasterJobId, sent.Job.MasterJobId);
        // A job without a status is still listed, with the values of a default status.
        const Types::JobStatus status = found ? *found : Types::JobStatus();
        auto deck = CreateWeaponDeckInfo(bag, sent);
        if (!deck) deck = DeckInPlaceOfBroken(held, bag, sent.Job);
        infos.push_back(std::make_shared<JobInfo>(
            sent.Job, deck, Data::ToCharacterStatus(status.CollectionBonus.UnitStatus),
            Data::ToCharacterStatus(status.Limit), GetJobAvatarPassiveList(sent.Job.MasterJobId, passives)));
    }
    held.SetJobs(std::move(infos));
}

CharacterStatus CalcurateCharacterStatusLimit(const IJobComponent& held) {
    CharacterStatus limit;
    for (const Data::JobTable::JobRecord& job : Data::Master().JobTable->items) {
        // A job without levels has no last entry to read, and back() on an empty list is
        // undefined.
        if (job.jobLevelInformation.empty()) continue;
        const Data::JobTable::Status& top = job.jobLevelInformation.back().Limit;
        RaiseTo(limit, {.Attack = top.Attack,
                        .MagicAttack = top.MagicAttack,
                        .Critical = top.Critical,
                        .DamageLimit = top.DamageLimit,
                        .HealLimit = top.HealLimit,
                        .Hp = top.HealthPoint});
    }
    // The limits of the held jobs can lie above those of master data: with 1200 as the highest
    // there and 1250 here, the result is 1250.
    for (const auto& job : held.Jobs) RaiseTo(limit, job->LimitStatus);
    return limit;
}

}
