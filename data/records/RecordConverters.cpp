/*
 * Turns records sent by the servers into the game's own types, and positions back again. The
 * converters are free functions that keep no state; only the experience functions look beyond
 * their arguments, into the job table of the master data. GetObtainedJobType relies on
 * CalulateGainedExp, which in turn takes the difference of two CalculateTotalExp results. Values
 * without a counterpart fall back to a neutral result such as None, Left or 0.
 */
#include "data/records/RecordConverters.h"

#include "data/masterdata/MasterDataTable.h"
#include "foundation/collections/EnumerableExtensions.h"
#include "platform/core/Log.h"

namespace Data {

using namespace Platform;
using Types::ItemCategory;

namespace {

// Takes any slot type with a Weapon and a FatalSkillId, so main, hand and stock weapons share it.
// NormalSkillId stays empty here; ToActiveDeckInfo fills it in for the main weapon alone.
World::ActiveWeaponInfo ToWeaponInfo(const auto& slot) {
    return {.MasterWeaponId = int32_t(slot.Weapon.MasterWeaponId),
            .Level = int32_t(slot.Weapon.Level),
            .FatalSkillId = slot.FatalSkillId,
            .FatalSkillLevel = int32_t(slot.Weapon.SkillLevel)};
}

}

World::ActiveWeaponDeckInfo ToActiveDeckInfo(const Types::GmclActiveDeck& deck) {
    World::ActiveWeaponDeckInfo info{.DeckId = deck.DeckId};
    // Only the first main weapon slot is used; further ones are ignored.
    const Types::GmclMainWeaponSlot& main = Foundation::EnumerableExtensions::First(deck.MainWeaponSlots);
    info.MainWeapon = ToWeaponInfo(main);
    info.MainWeapon.NormalSkillId = main.NormalSkillId;
    constexpr int64_t MostSlots = 64;
    // Slot numbers start at 1, so slot n lands at index n - 1 of Hand. The cap keeps a huge count
    // from the server from growing the list without bound, and a count of 0 or less leaves Hand
    // empty.
    for (int64_t number = 1; number <= std::min(deck.LeadDeckSlotCount, MostSlots); ++number) {
        const auto* const slot =
            FirstWith(deck.HandWeaponSlots, &Types::GmclHandWeaponSlot::SlotNumber, number);
        // An unfilled slot still gets an entry, or later weapons would move to the wrong index.
        // With a count of 3 and weapons in slots 1 and 3, Hand becomes weapon, empty, weapon.
        info.Hand.push_back(slot ? std::optional(ToWeaponInfo(*slot)) : std::nullopt);
    }
    for (const Types::GmclDeckStock& weapon : deck.DeckStock) info.Stock.push_back(ToWeaponInfo(weapon));
    return info;
}

// OverallPower is not taken from the server's status and stays 0 in the result.
World::CharacterStatus ToCharacterStatus(const Types::UnitStatus& status) {
    return {.Attack = status.Attack,
            .MagicAttack = status.MagicAttack,
            .Critical = status.Critical,
            .DamageLimit = status.DamageLimit,
            .HealLimit = status.HealLimit,
            .Hp = status.Hp};
}

// Every angle other than Right counts as Left. The sides are matched by name because the two enums
// number them differently, so a cast would mirror the unit.
World::Facing ToFacing(const Types::GmclPosition& position) {
    return position.Angle == Types::Angle::Right ? World::Facing::Right : World::Facing::Left;
}

Types::GmclPosition ToGmclPosition(const glm::vec3& vector, World::Facing facing) {
    return {vector.x, vector.y, vector.z,
            facing == World::Facing::Right ? Types::Angle::Right : Types::Angle::Left};
}

ItemCategory ToItemCategory(Types::ShopResourceKind kind) {
    using Kind = Types::ShopResourceKind;
    switch (kind) {
        case Kind::RozizIvuvo:
            return ItemCategory::RozizIvuvo;
        case Kind::GuildCoin:
            return ItemCategory::GuildCoin;
        case Kind::Ticket:
            return ItemCategory::Ticket;
        default:
            return ItemCategory::None;
    }
}

ItemCategory ToItemCategory(Types::ShopItemCategory kind) {
    using Kind = Types::ShopItemCategory;
    switch (kind) {
        case Kind::Weapon:
            return ItemCategory::Weapon;
        case Kind::Armor:
            return ItemCategory::Armor;
        case Kind::Accessory:
            return ItemCategory::Accessory;
        case Kind::Food:
            return ItemCategory::Food;
        case Kind::FoodMaterial:
            return ItemCategory::FoodMaterial;
        case Kind::FoodRecipe:
            return ItemCategory::FoodRecipe;
        case Kind::Ticket:
            return ItemCategory::Ticket;
        case Kind::GuildCoin:
            return ItemCategory::GuildCoin;
        case Kind::ExperienceMaterial:
            return ItemCategory::ExperienceMaterial;
        default:
            return ItemCategory::None;
    }
}

// A GachaTicket becomes a plain Ticket, the same category that the shop's tickets get.
ItemCategory ToItemCategory(Types::GachaConsumedItemCategory kind) {
    using Kind = Types::GachaConsumedItemCategory;
    switch (kind) {
        case Kind::RozizIvuvo:
            return ItemCategory::RozizIvuvo;
        case Kind::GuildCoin:
            return ItemCategory::GuildCoin;
        case Kind::GachaTicket:
            return ItemCategory::Ticket;
        default:
            return ItemCategory::None;
    }
}

bool AnyReward(const Types::ObtainedItemSet& set) {
    // The fold stops at the first list that is not empty and gives false when all are empty. A new
    // kind of reward counts only once its list is passed in below.
    const auto any = [](const auto&... lists) { return (!lists.empty() || ...); };
    return any(set.ObtainedAccessories, set.ObtainedArmors, set.ObtainedFoods, set.ObtainedFoodMaterials,
               set.ObtainedFoodRecipes, set.ObtainedWeapons, set.ObtainedJobs, set.ObtainedNewJobs);
}

ObtainedJobType GetObtainedJobType(const Types::ObtainedJob& obtainedJob, bool asNewJob) {
    // A job without an earlier state is new even if the caller did not list it as such.
    if (asNewJob || !obtainedJob.BeforeJob) return ObtainedJobType::NewJobs;
    // A gain of 0 or less is Other. That includes a job that the master data lacks, since its gain
    // is reported as 0.
    return CalulateGainedExp(obtainedJob) < 1 ? ObtainedJobType::Other : ObtainedJobType::Exp;
}

int64_t CalulateGainedExp(const Types::ObtainedJob& obtainedJob) {
    const Types::Job& after = obtainedJob.AfterJob;
    const MasterDataTable* const master = MasterDataTable::Get();
    const auto* const job = master ? master->JobTable->Find(int32_t(after.MasterJobId)) : nullptr;
    if (!job) {
        Log::Error("MasterJobId:" + std::to_string(after.MasterJobId) +
                   " が見つかりませんでした。Job.xlsxを確認してください。");
        return 0;
    }
    // Without an earlier state the gain is counted from a default Job.
    const Types::Job before = obtainedJob.BeforeJob.value_or(Types::Job());
    // Comparing totals rather than points makes the gain right across level-ups. If level 2 starts
    // at 100 and level 3 at 250, going from level 2 with 30 points to level 3 with 10 gives 260 -
    // 130 = 130.
    return CalculateTotalExp(*job, after.Level, after.ExperiencePoint) -
           CalculateTotalExp(*job, before.Level, before.ExperiencePoint);
}

int64_t CalculateTotalExp(const JobTable::JobRecord& masterJob, int64_t level, int64_t experiencePoint) {
    const auto& levels = masterJob.jobLevelInformation;
    // The level is used directly as the index, so valid levels run from 0 to size - 1. For others
    // the points come back alone, without the start of a level.
    if (level >= 0 && level < int64_t(levels.size())) {
        return experiencePoint + levels[size_t(level)].StartExperiencePoint;
    }
    Log::Error("Job " + std::to_string(masterJob.ID) + " has no level " + std::to_string(level));
    return experiencePoint;
}

}
