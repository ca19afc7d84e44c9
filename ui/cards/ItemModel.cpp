/*
 * Builds the item model for a category and a master id. The card builder supplies the card, and a
 * shared helper wraps it in the class for the category, or passes a missing card on as null.
 */
#include "ui/cards/ItemModel.h"

#include "data/masterdata/MasterDataTable.h"
#include "ui/cards/CardModelBuilder.h"

namespace Tovanel::UI {

namespace {

// Before holds the constructor arguments that precede the card, such as the race. They go by
// reference all the way, because FoodRecipeItemModel keeps the address of its row, and that of a
// local copy would dangle.
template <class Model, class Card, class... Before>
std::shared_ptr<ItemModel> WithCard(std::shared_ptr<Card> card, const Before&... before) {
    return card ? std::make_shared<Model>(before..., std::move(card)) : nullptr;
}

std::shared_ptr<ItemModel> Recipe(CardModelBuilder& cards, int32_t masterId) {
    const auto* const recipe = Data::Master().ExcelFoodRecipeTable->Find(masterId);
    if (!recipe) return nullptr;
    const int32_t product = recipe->FinishedProductId;
    // The type of the card selects the constructor, so just one of the recipe model's two product
    // cards is set.
    return recipe->RecipeType == Types::RecipeType::Food
               ? WithCard<FoodRecipeItemModel>(cards.GetFoodCardModel(product), *recipe)
               : WithCard<FoodRecipeItemModel>(cards.GetFoodMaterialCardModel(product), *recipe);
}

}

std::shared_ptr<ItemModel> ItemModel::Create(Types::ItemCategory category, int32_t masterId,
                                             std::optional<int64_t> amount, Types::Race race) {
    using enum Types::ItemCategory;
    CardModelBuilder& cards = Need(CardModelBuilder::Get());
    switch (category) {
        case Weapon:
            return WithCard<WeaponItemModel>(cards.GetWeaponCardModel(masterId));
        case Armor:
            return WithCard<ArmorItemModel>(cards.GetArmorCardModel(masterId), race);
        case Accessory:
            return WithCard<AccessoryItemModel>(cards.GetAccessoryCardModel(masterId), race);
        case Relic:
            return WithCard<RelicItemModel>(cards.GetRelicCardModel(masterId));
        case Food:
            return WithCard<FoodItemModel>(cards.GetFoodCardModel(masterId));
        case FoodMaterial:
            return WithCard<FoodMaterialItemModel>(cards.GetFoodMaterialCardModel(masterId));
        case FoodRecipe:
            return Recipe(cards, masterId);
        case Job:
            return WithCard<JobItemModel>(cards.GetJobCardModel(masterId));
        default:
            // Looks nothing up, so an unknown id gives a model too. An amount of 0 is marked to be
            // shown; a missing one is stored as 0 and marked hidden.
            return std::make_shared<OtherItemModel>(category, masterId, amount.value_or(0),
                                                    amount.has_value());
    }
}

}
