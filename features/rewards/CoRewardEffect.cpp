/*
 * Finds out what an item has unlocked by comparing its levels before and after with the master
 * data, and has this told once the reveal's card has arrived. CheckStatus turns the record into a
 * Gain and picks the check for its category; these checks share Reaches, so they agree on which
 * levels count. DoGet works the bonus out before the reveal starts and hooks the notices into it
 * through OnInstantiate. For that, a CoRewardEffect must sit on the same object as the
 * RewardEffect.
 */
#include "features/rewards/CoRewardEffect.h"

#include <algorithm>

#include "data/masterdata/Enchantments.h"
#include "data/masterdata/Foods.h"
#include "data/masterdata/Growth.h"
#include "data/masterdata/Items.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Weapons.h"
#include "features/rewards/Gain.h"
#include "platform/scene/ComponentFields.h"
#include "ui/widgets/UIAnimation.h"
#include "ui/widgets/Wire.h"
#include "world/hud/notices/AvatarPassiveNotificationView.h"
#include "world/hud/notices/StatusUpNotificationView.h"

namespace Tovanel::UI {

COMPONENT(CoRewardEffect);

namespace {

using enum StatusUpNotificationView::UpdateFlag;

// The old level is left out and the new one counts: from 3 to 5, levels 4 and 5 are reached.
// Without a change of level nothing is, and a new item, which starts from 0, reaches level 1 too.
bool Reaches(const Gain& gain, int32_t level) { return gain.BeforeLevel < level && level <= gain.AfterLevel; }

// Joins all rows that were reached. From level 1 to 3, with Hp 10 in row 2 and Hp 5 and Attack 2
// in row 3, the result is Hp and PhysicalAttack. The flags say what has risen, not by how much.
int32_t ToUpdateFlag(const std::vector<Data::LevelParameter>& rows, const Gain& gain) {
    int32_t flags = None;
    for (const Data::LevelParameter& row : rows) {
        if (!Reaches(gain, row.Level)) continue;
        for (const auto& [value, flag] : {std::pair(row.Hp, Hp),
                                          {row.Attack, PhysicalAttack},
                                          {row.MagicAttack, MagicAttack},
                                          {row.Critical, Critical},
                                          {row.DamageLimit, DamageLimit},
                                          {row.HealLimit, HealLimit}})
            if (value > 0) flags |= flag;
    }
    return flags;
}

// Gathers passives by their duplicate id, in the order they are first met, so one that several
// levels or jobs unlock is listed once with all of its jobs. An unknown enchant type gives an
// empty list.
std::vector<Types::DisplayAvatarPassive> ToDisplayAvatarPassive(const std::string& passiveEnchantType,
                                                                const Gain& gain) {
    std::vector<Types::DisplayAvatarPassive> passives;
    const Data::AvatarPassiveTable& table = *Data::Master().AvatarPassiveTable;
    const auto* const record = table.TryFindAvatarPassive(passiveEnchantType);
    if (!record) return passives;
    for (const auto& parameter : record->AvatarPassiveParameters) {
        if (!Reaches(gain, parameter.Level)) continue;
        for (const auto& info : parameter.AvatarPassiveInfos) {
            const int32_t id = info.AvatarPassiveDuplicateId;
            if (!table.TryFindDuplicateRecord(id)) continue;
            auto passive =
                std::ranges::find(passives, id, &Types::DisplayAvatarPassive::AvatarPassiveDuplicateId);
            // The iterator is taken anew from insert, as the vector may have moved its elements.
            if (passive == passives.end()) passive = passives.insert(passive, {id, {}});
            if (!std::ranges::count(passive->MasterJobIds, parameter.MasterJobId))
                passive->MasterJobIds.push_back(parameter.MasterJobId);
        }
    }
    return passives;
}

// Takes the result of a table's Find as it is: a null row means no bonus.
template <class Row>
UpdateBonus CheckCollected(const Row* row, const Gain& gain) {
    if (!row) return {};
    return {ToUpdateFlag(
                Data::Master().CollectionBonusParameterTable->Find(row->CollectionBonusParameterType), gain),
            {}};
}

UpdateBonus CheckWeapon(const Data::WeaponTable::Weapon* row, const Gain& gain) {
    UpdateBonus bonus = CheckCollected(row, gain);
    if (!row || row->WeaponDuplicateLimits.empty()) return bonus;
    // The first row sets the starting limit and so never counts as a rise itself. With limits 1, 1
    // and 2 at levels 1, 5 and 10, only reaching level 10 raises the flag.
    int32_t highest = row->WeaponDuplicateLimits.front().DuplicateLimit;
    for (const auto& [level, limit] : row->WeaponDuplicateLimits) {
        if (limit > highest && Reaches(gain, level)) bonus.StatusUp |= WeaponDuplicationLimit;
        // Runs for rows that were not reached as well, so that a limit is compared with all those
        // before it. This makes the order of the rows matter.
        highest = std::max(highest, limit);
    }
    return bonus;
}

// For armor and accessories. The status comes from one table at most, with the collection bonus
// asked first and the additional parameters only if it has no target jobs. The passives are added
// in either case.
template <class Row>
UpdateBonus CheckWorn(const Row* row, const Gain& gain) {
    if (!row) return {};
    UpdateBonus bonus;
    if (Data::Master().CollectionBonusTargetJobTable->Find(row->CollectionBonusParameterType)) {
        bonus = CheckCollected(row, gain);
    } else if (Data::Master().AdditionalParameterTargetJobTable->Find(row->AdditionalParameterLimitType)) {
        bonus.StatusUp = ToUpdateFlag(
            Data::Master().AdditionalParameterLimitTable->Find(row->AdditionalParameterLimitType), gain);
    }
    bonus.AvatarPassives = ToDisplayAvatarPassive(row->PassiveEnchantType, gain);
    return bonus;
}

}

UpdateBonus CoRewardEffect::CheckStatus(const RewardItem& reward) {
    using Types::ItemCategory;
    // Category and id are read from the record; the reward's own category is not looked at.
    const Gain gain = Gain::Of(reward.ObtainedItem);
    const int32_t id = gain.MasterId;
    switch (gain.Category) {
        case ItemCategory::Weapon:
            return CheckWeapon(Data::Master().WeaponTable->Find(id), gain);
        case ItemCategory::Armor:
            return CheckWorn(Data::Master().ExcelArmorTable->Find(id), gain);
        case ItemCategory::Accessory:
            return CheckWorn(Data::Master().ExcelAccessoryTable->Find(id), gain);
        case ItemCategory::FoodMaterial:
            return CheckCollected(Data::Master().ExcelFoodMaterialTable->Find(id), gain);
        case ItemCategory::FoodRecipe:
            return CheckCollected(Data::Master().ExcelFoodRecipeTable->Find(id), gain);
        // Other kinds unlock nothing, and yield an empty bonus.
        default:
            return {};
    }
}

Routine<> CoRewardEffect::DoGet(RewardEffect::Param param, RewardItem item,
                                Delegate<void()> onClickDescriptionAction) {
    // The bonus is worked out here, while item still holds its record; it is moved away below. The
    // caller's own OnInstantiate is kept in next and runs last, when the companion is already
    // hooked in.
    param.OnInstantiate = [bonus = CheckStatus(item), onClickDescriptionAction,
                           next = param.OnInstantiate](RewardEffect& effect) {
        CoRewardEffect& companion = Need(effect.Object().Get<CoRewardEffect>());
        companion.SetOnClickDescriptionAction(onClickDescriptionAction);
        // Not before the card has arrived: both have a fanfare.
        effect.OnEnterIdleState += [&companion, bonus] {
            // The handle is kept so that HasMoreToTell can report whether the notices are still
            // running.
            companion._notices = companion.Start(companion.DisplayUpdateBonusRoutine(bonus));
        };
        effect.HasMoreToTell = [&companion] { return companion._notices.Running(); };
        next(effect);
    };
    return RewardEffect::DoGet(std::move(param), std::move(item));
}

Routine<> CoRewardEffect::DoGetWeapon(RewardEffect::Param param, Types::ObtainedWeapon obtainedWeapon,
                                      Delegate<void()> onClickDescriptionAction) {
    // The leading 0 does not matter to CheckStatus, which takes the id from the weapon's record.
    return DoGet(std::move(param), {0, Types::ItemCategory::Weapon, std::move(obtainedWeapon)},
                 std::move(onClickDescriptionAction));
}

// Without an action the button is hidden. With one it can be seen from the start but pressed only
// from the idle state on.
void CoRewardEffect::SetOnClickDescriptionAction(Delegate<void()> action) {
    _buttonDescription->Object().SetActive(bool(action));
    _buttonDescription->SetInteractable(false);
    _rewardEffect->OnEnterIdleState +=
        WhileAlive(*this, [this] { _buttonDescription->SetInteractable(true); });
    Wire(_buttonDescription, WhileAlive(*this, [this, action] {
             // A click that comes when the reveal is already to end is dropped.
             if (!_rewardEffect->AlreadyToEnd()) action();
         }));
}

// One notice after the other: the passives are awaited before the status is shown. The routine
// must last until the animation has played, since HasMoreToTell goes by it. An empty bonus takes
// the same way through.
Routine<> CoRewardEffect::DisplayUpdateBonusRoutine(UpdateBonus bonus) {
    co_await _viewAvatarPassive->Show(std::move(bonus.AvatarPassives));
    _viewStatusUp->SetUpdateFlags(bonus.StatusUp);
    _viewStatusUp->ShowAsCollectionLevelUp();
    co_await Need(_viewStatusUp->Object().Get<UIAnimation>()).Played();
}

}
