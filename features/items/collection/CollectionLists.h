#pragma once

#include <limits>

#include "data/masterdata/Growth.h"
#include "features/items/lists/ListRules.h"
#include "features/items/lists/Listing.h"
#include "ui/cards/CardViewBase.h"
#include "ui/cards/ItemModel.h"

namespace Tovanel::UI {

// An armor, an accessory or a relic in the collection, owned or not.
struct CollectionBonusCardModel {
    int32_t MasterId = 0;
    Types::Rarity Rarity{};
    // Where it is worn: an ArmorSlot or an AccessorySlot.
    int32_t Slot = 0;
    CardFace Face;
    // For the window that describes it.
    std::shared_ptr<UI::ItemModel> ItemModel;

    bool IsContained = false, IsUpdate = false;
    // What is not owned has no level, and is the last to have been obtained.
    int64_t Level = 0;
    int64_t ObtainedAt = std::numeric_limits<int64_t>::max();

    // At its level, or at the first.
    const Data::LevelParameter* CollectionBonusParameter = nullptr;
    const Data::LevelParameter* AdditionalParameter = nullptr;
    TargetJobs Jobs;
};

// A weapon that is not owned has the figures of its first level.
struct CollectionBonusWeaponCardModel : CollectionBonusCardModel {
    std::shared_ptr<WeaponCardModel> WeaponModelData;
    std::shared_ptr<World::WeaponInfo> WeaponInfo;
    int32_t RequireAnimaCount = 0, ConsumeAnimaCount = 0;
    Data::WeaponTable::WeaponParameter MainParameter;
};

// What is owned or revealed, in the order of the cards' builder, and the rules of each page.
namespace CollectionLists {

// By the pages: the logs of what each has shown.
enum Page { Weapons, Armors, Accessories, FoodMaterials, FoodRecipes, Relics };
inline constexpr const char* LogKeys[] = {"ItemLog.Collection.Weapon",     "ItemLog.Collection.Armor",
                                          "ItemLog.Collection.Accessory",  "ItemLog.Collection.FoodMaterial",
                                          "ItemLog.Collection.FoodRecipe", "ItemLog.Collection.Relic"};

Listed<CollectionBonusWeaponCardModel> OfWeapons(const Listing& listing,
                                                 const std::vector<std::shared_ptr<World::WeaponInfo>>& bag);
// It may have been built up since the list was made.
void FollowGrowth(CollectionBonusWeaponCardModel& entry);
Listed<CollectionBonusCardModel> OfArmors(const Listing& listing, const std::vector<Types::Armor>& bag,
                                          Types::Race race);
Listed<CollectionBonusCardModel> OfAccessories(const Listing& listing,
                                               const std::vector<Types::Accessory>& bag, Types::Race race);
Listed<CollectionBonusCardModel> OfRelics(const Listing& listing,
                                          const std::vector<std::shared_ptr<World::RelicInfo>>& bag);

ListRules<CollectionBonusWeaponCardModel> WeaponRules();
ListRules<CollectionBonusCardModel> ArmorRules();
ListRules<CollectionBonusCardModel> AccessoryRules();
ListRules<CollectionBonusCardModel> RelicRules();

}

}
