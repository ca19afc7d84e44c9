/*
 * Works out how much the cost of a weapon's skill changes for each pair of weapon class and
 * element. Set starts from the passives' enchantments and adds up their reductions, and Update
 * then lays the server's amounts over the result. The order matters: a later Set clears what
 * Update has written.
 */
#include "world/ecs/components/WeaponCostCorrectionTable.h"

#include <span>

#include "data/masterdata/MasterDataTable.h"
#include "platform/core/Error.h"

namespace World {

using Types::Element;
using Types::WeaponClass;

// No entry gives nullopt, which a caller can tell from a correction that is 0.
std::optional<int32_t> WeaponCostCorrectionTable::TryGetCost(WeaponClass weaponClass, Element element) const {
    const auto found = _corrections.find({weaponClass, element});
    return found == _corrections.end() ? std::nullopt : std::optional(found->second);
}

void WeaponCostCorrectionTable::Set(const AvatarPassives& passives) {
    _corrections.clear();
    // The passives are dereferenced unchecked, so the list must hold no nulls; JobInfo removes
    // them before it calls this.
    for (const auto* passive : passives) {
        const Data::EnchantTable& enchants = *Data::Master().EnchantTable;
        for (const int32_t id : passive->MasterEnchantIds) {
            const auto* enchant = enchants.TryFindMpReductionEnchant(id);
            // Ids that are no cost reduction find nothing here, and amounts below 1 are passed
            // over, so a reduction cannot turn into a surcharge.
            if (enchant && enchant->Amount >= 1) Subtract(*enchant);
        }
    }
}

void WeaponCostCorrectionTable::Subtract(const Data::EnchantTable::MpCostReductionEnchant& enchant) {
    static constexpr auto allClasses = Platform::Values<WeaponClass>();
    static constexpr auto allElements = Platform::Values<Element>();
    std::span<const WeaponClass> classes = enchant.ApplyWeaponClasses;
    std::span<const Element> elements = enchant.ApplyWeaponElements;
    // One that names no class holds for every weapon, whatever elements it names.
    if (classes.empty() || elements.empty()) elements = allElements;
    // Has to come after the line above, which still needs to see whether the enchantment named any
    // class.
    if (classes.empty()) classes = allClasses;
    for (const WeaponClass weaponClass : classes) {
        if (weaponClass == WeaponClass::None) continue;
        // A missing pair starts at 0, so reductions of 2 and 3 for the same pair end at -5.
        for (const Element element : elements) _corrections[{weaponClass, element}] -= enchant.Amount;
    }
}

void WeaponCostCorrectionTable::Update(
    const std::vector<Types::GmclWeaponSkillCostCorrectionInfo>& corrections) {
    for (const auto& correction : corrections) {
        // Replaces the amount instead of adding to it: a pair at -5 for which the server sends -3
        // ends at -3.
        _corrections[{correction.WeaponClass, correction.WeaponElement}] = correction.Amount;
    }
}

}
