/*
 * Works out what a character's belongings are worth in play: its status, its passives and their
 * enchants, the skill cost corrections and the weapons a job may hold. CollectionOf first reduces
 * the different kinds of belongings to like pieces, from which StatusOf takes bonuses and limits,
 * and AvatarDuplicatesOf takes passives. Those passives join the job's own in PassivesOf, which
 * feeds the enchant lookups behind the remaining answers. Nothing is stored: each call reads the
 * character and the content rows anew, so results go stale once either changes.
 */
#include "server/belongings/Status.h"

#include <algorithm>

namespace Server {

using Platform::Need;

namespace {

// One thing of the collection.
struct Piece {
    int64_t Level = 0;
    // These point into the content rows and own nothing. They stay null where that kind of thing
    // has no such field.
    const std::string* BonusType = nullptr;
    const std::string* LimitType = nullptr;
    const std::string* PassiveType = nullptr;
};

std::vector<Piece> CollectionOf(const Character& character) {
    std::vector<Piece> pieces;
    const auto add = [&](const auto* row, int64_t level) {
        // Something owned whose row is gone adds nothing, not even its level.
        if (!row) return;
        Piece& piece = pieces.emplace_back(level, &row->CollectionBonusParameterType);
        // Checked at compile time for each row type, so one lambda serves all five kinds although
        // only some have these fields.
        if constexpr (requires { row->AdditionalParameterLimitType; })
            piece.LimitType = &row->AdditionalParameterLimitType;
        if constexpr (requires { row->PassiveEnchantType; }) piece.PassiveType = &row->PassiveEnchantType;
    };
    const Data::MasterDataTable& rows = Rows();
    for (const Weapon& it : character.Weapons) add(RowOf(rows.WeaponTable, it.MasterWeaponId), it.Level);
    for (const Armor& it : character.Armors) add(RowOf(rows.ExcelArmorTable, it.MasterArmorId), it.Level);
    for (const Accessory& it : character.Accessories)
        add(RowOf(rows.ExcelAccessoryTable, it.MasterAccessoryId), it.Level);
    for (const FoodMaterial& it : character.FoodMaterials)
        add(RowOf(rows.ExcelFoodMaterialTable, it.MasterFoodMaterialId), it.Level);
    for (const FoodRecipe& it : character.Recipes)
        add(RowOf(rows.ExcelFoodRecipeTable, it.MasterFoodRecipeId), it.Level);
    return pieces;
}

// Adding and capping both run over this list. A new parameter has to be entered here, in Add and
// in OfJob, or it is silently left out.
constexpr int64_t UnitStatus::* AllParameters[] = {&UnitStatus::Hp,          &UnitStatus::Attack,
                                                   &UnitStatus::MagicAttack, &UnitStatus::Critical,
                                                   &UnitStatus::DamageLimit, &UnitStatus::HealLimit};

// Takes any type with the same field names, and copies it into a UnitStatus first so that the
// member pointers fit.
void Add(UnitStatus& to, const auto& more) {
    const UnitStatus same{more.Hp,       more.Attack,      more.MagicAttack,
                          more.Critical, more.DamageLimit, more.HealLimit};
    for (const auto parameter : AllParameters) to.*parameter += same.*parameter;
}

UnitStatus OfJob(const Data::JobTable::Status& job) {
    return {job.HealthPoint, job.Attack, job.MagicAttack, job.Critical, job.DamageLimit, job.HealLimit};
}

// False for a null type as well as for one without a row. StatusOf relies on this, since it
// dereferences the type right after a true answer.
bool IsFor(const Data::TargetJobTable& targets, const std::string* type, int64_t jobId) {
    const auto* row = type ? targets.Find(*type) : nullptr;
    return row && Contains(row->JobIds, jobId);
}

// The job's own, and those that the collection gives it.
Ids PassivesOf(const Character& character, int64_t jobId) {
    Ids passives = AvatarPassivesOf(character, jobId);
    for (const int32_t id : Need(RowOf(Rows().JobTable, jobId)).DefaultAvatarPassiveEnchantIds)
        passives.push_back(id);
    return passives;
}

// Repeats are kept: a passive that is held twice brings its enchants twice, and cost reductions
// then add up.
std::vector<int32_t> EnchantsOf(const Character& character, int64_t jobId) {
    std::vector<int32_t> enchants;
    for (const int64_t id : PassivesOf(character, jobId)) {
        const auto& ids = Rows().ExcelPassiveTable->FindOrDefault(int32_t(id)).MasterEnchantIds;
        enchants.insert(enchants.end(), ids.begin(), ids.end());
    }
    return enchants;
}

}

// The character must have the job, and its level is used directly as the index into the job's
// level rows, so a level beyond them throws. The weapon may be missing; it then adds nothing.
CharacterStatus StatusOf(const Character& character, int64_t jobId, int64_t weaponId) {
    const Data::MasterDataTable& rows = Rows();
    const auto& ofLevel = Need(RowOf(rows.JobTable, jobId))
                              .jobLevelInformation.at(size_t(Need(character.FindJob(jobId)).Level));
    CharacterStatus status{.JobParameter = OfJob(ofLevel.Current), .Limit = OfJob(ofLevel.Limit)};
    for (const Piece& piece : CollectionOf(character)) {
        const auto level = int32_t(piece.Level);
        // Every piece counts towards the collection's level, even when its bonus is for other
        // jobs.
        status.CollectionBonus.Level += level;
        if (IsFor(*rows.CollectionBonusTargetJobTable, piece.BonusType, jobId))
            Add(status.CollectionBonus.UnitStatus,
                rows.CollectionBonusParameterTable->FindOrDefault(*piece.BonusType, level));
        if (IsFor(*rows.AdditionalParameterTargetJobTable, piece.LimitType, jobId))
            Add(status.Limit, rows.AdditionalParameterLimitTable->FindOrDefault(*piece.LimitType, level));
    }

    // The sum is an alias of the capped status, while JobParameter keeps the job's bare figures.
    // The cap comes last, after the loop above has raised the limits: attack 100 from the job, 20
    // from the collection and 50 from the weapon make 170, which a limit of 150 cuts to 150.
    UnitStatus& sum = status.CappedUnitStatus = status.JobParameter;
    Add(sum, status.CollectionBonus.UnitStatus);
    if (const Weapon* weapon = character.FindWeapon(weaponId))
        Add(sum, Need(RowOf(rows.WeaponTable, weaponId)).GetWeaponParameter(int32_t(weapon->Level)));
    for (const auto parameter : AllParameters)
        sum.*parameter = std::min(sum.*parameter, status.Limit.*parameter);
    // Uses the capped figures: 1000 health, 100 attack and 50 magic attack give 1000 + 10 * 150 =
    // 2500.
    status.OverallPower = sum.Hp + 10 * (sum.Attack + sum.MagicAttack);
    return status;
}

CharacterStatus StatusOf(const Character& character) {
    return StatusOf(character, character.JobId, character.DeckOf(character.JobId).Main);
}

// Lists each duplicate id as often as the most generous piece grants it, not as often as all
// pieces together. If one piece gives id 7 once and another gives it twice, the list holds it
// twice. Entries count only for this job and from the level they ask for.
Ids AvatarDuplicatesOf(const Character& character, int64_t jobId) {
    Ids duplicates;
    for (const Piece& piece : CollectionOf(character)) {
        const auto* row =
            piece.PassiveType ? Rows().AvatarPassiveTable->TryFindAvatarPassive(*piece.PassiveType) : nullptr;
        if (!row) continue;
        for (const auto& entry : row->AvatarPassiveParameters) {
            if (entry.MasterJobId != jobId || entry.Level > piece.Level) continue;
            // One thing that gives it is enough.
            for (const auto& info : entry.AvatarPassiveInfos) {
                while (std::ranges::count(duplicates, info.AvatarPassiveDuplicateId) < info.DuplicateCount)
                    duplicates.push_back(info.AvatarPassiveDuplicateId);
            }
        }
    }
    // Sorted, so that the order in which things were obtained makes no difference when two lists
    // are compared.
    std::ranges::sort(duplicates);
    return duplicates;
}

// One passive for each entry of the duplicates, repeats included; ids without a row are dropped.
// It is sorted again because the passive ids need not follow the order of the duplicate ids.
Ids AvatarPassivesOf(const Character& character, int64_t jobId) {
    Ids passives;
    for (const int64_t id : AvatarDuplicatesOf(character, jobId)) {
        if (const auto* row = Rows().AvatarPassiveTable->TryFindDuplicate(int32_t(id)))
            passives.push_back(row->PassiveEnchantId);
    }
    std::ranges::sort(passives);
    return passives;
}

// Gathers from three sources: the current job with its collection, the place, and the given weapon
// if it is owned. Only passives of the asked timing count. The pointers lead into the content
// rows, so the caller must not free them.
std::vector<const Data::EnchantTable::Enchant*> PassiveEnchantsOf(const Character& character,
                                                                  PassiveTiming timing, int64_t weaponId,
                                                                  const std::vector<int32_t>& ofPlace) {
    Ids passives = PassivesOf(character, character.JobId);
    passives.insert(passives.end(), ofPlace.begin(), ofPlace.end());
    if (const Weapon* weapon = character.FindWeapon(weaponId))
        passives.insert(passives.end(), weapon->MasterPassiveIds.begin(), weapon->MasterPassiveIds.end());
    std::vector<const Data::EnchantTable::Enchant*> enchants;
    for (const int64_t id : passives) {
        const auto* passive = RowOf(Rows().ExcelPassiveTable, id);
        if (!passive || passive->Timing != timing) continue;
        for (const int32_t enchantId : passive->MasterEnchantIds) {
            if (const auto* enchant = Rows().EnchantTable->TryFind(enchantId)) enchants.push_back(enchant);
        }
    }
    return enchants;
}

std::vector<GmclWeaponSkillCostCorrectionInfo> CostCorrectionsOf(const Character& character) {
    // Of each kind of weapon, also where there is none: the game keeps what it isn't told of.
    std::vector<GmclWeaponSkillCostCorrectionInfo> corrections;
    for (const WeaponClass weaponClass : Platform::Values<WeaponClass>()) {
        for (const Element element : Platform::Values<Element>())
            corrections.emplace_back(weaponClass, element);
    }
    for (const int32_t id : EnchantsOf(character, character.JobId)) {
        const auto* enchant = Rows().EnchantTable->TryFindMpReductionEnchant(id);
        if (!enchant) continue;
        const auto& elements = enchant->ApplyWeaponElements;
        for (auto& correction : corrections) {
            // An enchant without elements applies to all of them: with an amount of 5 for one
            // weapon class, each element of that class is lowered by 5. Several enchants add up.
            if (Contains(enchant->ApplyWeaponClasses, correction.WeaponClass) &&
                (elements.empty() || Contains(elements, correction.WeaponElement)))
                correction.Amount -= enchant->Amount;
        }
    }
    return corrections;
}

// Either the job allows the class itself, or one of its passives has an enchant that adds it. That
// enchant must name this same job, so having it among the passives isn't enough. The job is the
// one asked about, which need not be the current one.
bool MayHold(const Character& character, int64_t jobId, WeaponClass mainWeapon) {
    return Contains(Need(RowOf(Rows().JobTable, jobId)).EquippableMainWeaponClasses, mainWeapon) ||
           std::ranges::any_of(EnchantsOf(character, jobId), [&](int32_t id) {
               const auto* enchant = Rows().EnchantTable->TryFindAdditionMainWeaponClassEnchant(id);
               return enchant && enchant->MasterJobId == jobId &&
                      Contains(enchant->ApplyWeaponClasses, mainWeapon);
           });
}

}
