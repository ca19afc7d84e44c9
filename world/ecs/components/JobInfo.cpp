/*
 * Holds the state of one job and takes it in through separate updates, each of which replaces its
 * own part and leaves the rest. MasterJobId comes from the constructor and decides which job
 * records and decks are accepted later. New passives also rebuild the weapon classes and cost
 * corrections derived from them.
 */
#include "world/ecs/components/JobInfo.h"

#include "data/masterdata/MasterDataTable.h"
#include "platform/core/Log.h"

namespace World {

using namespace Platform;

namespace {

// Every slot becomes a card on the screen: what no job can have would stop the game there.
int32_t SlotsOf(int64_t sent) { return sent >= 0 && sent <= 1000 ? int32_t(sent) : 0; }

}

JobInfo::JobInfo(const Types::Job& job) : MasterJobId(int32_t(job.MasterJobId)) { UpdateJob(job); }

// A job known only by its deck takes its id from there, and its level and slot counts stay at -1
// until UpdateJob. MasterJobId is declared before DeckInfo, so the pointer is read before it is
// moved away.
JobInfo::JobInfo(std::shared_ptr<WeaponDeckInfo> deckInfo)
    : MasterJobId(Need(deckInfo).MasterJobId), DeckInfo(std::move(deckInfo)) {}

JobInfo::JobInfo(const Types::Job& job, std::shared_ptr<WeaponDeckInfo> deckInfo,
                 const CharacterStatus& jobStatus, const CharacterStatus& limitStatus,
                 AvatarPassives avatarPassives)
    : JobInfo(job) {
    // The delegated constructor has already set MasterJobId, which UpdateDeck compares with the
    // deck's.
    UpdateDeck(std::move(deckInfo));
    UpdateStatus(jobStatus, limitStatus);
    UpdateAvatarPassives(std::move(avatarPassives));
}

void JobInfo::UpdateJob(const Types::Job& job) {
    if (int32_t(job.MasterJobId) != MasterJobId)
        return Log::Error("Try to update job with difference jobId.");
    Level = int32_t(job.Level);
    ExperiencePoint = job.ExperiencePoint;
    // Counts outside 0 to 1000 become 0: 1000 is kept, while 1001 and -1 are not.
    MainDeckSlotCount = SlotsOf(job.MainDeckSlotCount);
    LeadDeckSlotCount = SlotsOf(job.LeadDeckSlotCount);
    SubDeckSlotCount = SlotsOf(job.SubDeckSlotCount);
    SpecialityWeaponClasses = {job.SpecialityWeapons.begin(), job.SpecialityWeapons.end()};
}

void JobInfo::UpdateDeck(std::shared_ptr<WeaponDeckInfo> deckInfo) {
    // Null leaves the former deck in place, so a deck can be replaced here but not taken away.
    if (!deckInfo) return;
    if (deckInfo->MasterJobId != MasterJobId) return Log::Error("Try to update deck with difference jobId.");
    DeckInfo = std::move(deckInfo);
}

void JobInfo::UpdateStatus(const CharacterStatus& collectionStatus, const CharacterStatus& limitStatus) {
    CollectionStatus = collectionStatus;
    LimitStatus = limitStatus;
}

void JobInfo::UpdateAvatarPassives(AvatarPassives avatarPassives) {
    AvatarPassiveList = std::move(avatarPassives);
    // Both rebuilding steps below dereference each entry, so the nulls have to go first.
    std::erase(AvatarPassiveList, nullptr);
    WeaponCostCorrectionTable.Set(AvatarPassiveList);
    UpdateAdditionMainWeaponClasses();
    // Set for an empty list too, which tells a job without passives from one whose passives have
    // not been set yet.
    AlreadySetAvatarPassive = true;
}

void JobInfo::UpdateAdditionMainWeaponClasses() {
    AdditionMainWeaponClasses.clear();
    for (const auto* passive : AvatarPassiveList) {
        const Data::EnchantTable& enchants = *Data::Master().EnchantTable;
        for (const int32_t id : passive->MasterEnchantIds) {
            const auto* enchant = enchants.TryFindAdditionMainWeaponClassEnchant(id);
            if (!enchant) continue;
            AdditionMainWeaponClasses.insert(enchant->ApplyWeaponClasses.begin(),
                                             enchant->ApplyWeaponClasses.end());
        }
    }
}

int64_t JobInfo::DeckId() const { return Need(DeckInfo).DeckId; }
const std::shared_ptr<WeaponInfo>& JobInfo::MainWeapon() const { return Need(DeckInfo).MainWeapon; }
const WeaponSlots& JobInfo::LeadWeapons() const { return Need(DeckInfo).LeadWeapons; }
const WeaponSlots& JobInfo::SubWeapons() const { return Need(DeckInfo).SubWeapons; }

}
