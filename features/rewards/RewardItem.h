#pragma once

#include <variant>
#include <vector>

#include "network/records/Obtained.h"

namespace Tovanel::UI {

// One thing of a grant, as the reveal and the result screens walk through them.
struct RewardItem {
    using Record = std::variant<std::monostate, Types::ObtainedAccessory, Types::ObtainedArmor,
                                Types::ObtainedFood, Types::ObtainedFoodMaterial, Types::ObtainedFoodRecipe,
                                Types::ObtainedWeapon, Types::ObtainedJob, Types::ObtainedExperienceMaterial,
                                Types::ObtainedGuildCoin, Types::ObtainedTicket>;

    // The lowest comes first.
    int32_t Priority = 0;
    // A job's record is Job for a new one, Exp for its experience. Relics are accessories.
    Types::ItemCategory ItemCategory{};
    Record ObtainedItem;

    // Null for a record of another kind.
    template <class T>
    const T* As() const {
        return std::get_if<T>(&ObtainedItem);
    }
};

namespace RewardItemUtility {

enum class SortItemCategory {
    Stone,
    GuildCoin,
    Job,
    DeckSlot,
    Weapon,
    Armor,
    Accessory,
    FoodRecipe,
    Food,
    FoodMaterial,
    Ticket,
    ExperienceMaterial,
    Exp
};

// What the player had already, then what is new; in each the rarest first.
int32_t GetPriority(bool firstObtained, Types::Rarity rarity, SortItemCategory sortItemCategory);

// In the order of the reveal, without what lacks its master row. The second list gets the jobs that grew.
std::vector<RewardItem> CreateRewardItems(const Types::ObtainedItemSet& obtainedItemSet,
                                          std::vector<Types::ObtainedJob>* obtainedExps = nullptr);

// None for a type that is unknown.
Types::ItemCategory ProductCategory(Types::RecipeType type);

// None where a master row is missing, and for a job that has not grown.
std::optional<RewardItem> TryGetRewardItem(RewardItem::Record record, bool asNewJob = false);

}

}
