#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <utility>
#include <vector>

#include "data/masterdata/Enchantments.h"
#include "network/records/Battle.h"

namespace World {

using AvatarPassives = std::vector<const Data::ExcelPassiveTable::Passive*>;

// What is added to the cost of fatal skills, by the weapon's class and element: reductions are negative.
class WeaponCostCorrectionTable {
  public:
    bool IsEmpty() const { return _corrections.empty(); }
    std::optional<int32_t> TryGetCost(Types::WeaponClass weaponClass, Types::Element element) const;

    // Anew, from the passives' enchantments, which add up.
    void Set(const AvatarPassives& passives);
    // Overwrites what the server names, and keeps the rest.
    void Update(const std::vector<Types::GmclWeaponSkillCostCorrectionInfo>& corrections);

  private:
    void Subtract(const Data::EnchantTable::MpCostReductionEnchant& enchant);

    std::map<std::pair<Types::WeaponClass, Types::Element>, int32_t> _corrections;
};

}
