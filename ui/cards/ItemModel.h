#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "data/masterdata/Foods.h"
#include "network/records/Characters.h"
#include "network/records/Items.h"

namespace World {
class WeaponInfo;
struct RelicInfo;
}

namespace Tovanel::UI {

struct AccessoryCardModel;
struct ArmorCardModel;
struct FoodCardModel;
struct FoodMaterialCardModel;
struct JobCardModel;
struct RelicCardModel;
struct WeaponCardModel;

// An item that a screen hands to the window that describes it: its card and, if the screen has it at hand,
// the player's own record.
class ItemModel {
  public:
    // The model of the right class for any category, without a record. Null where master rows are missing.
    // An amount is shown for what has no window of its own kind.
    static std::shared_ptr<ItemModel> Create(Types::ItemCategory category, int32_t masterId,
                                             std::optional<int64_t> amount = {},
                                             Types::Race race = Types::Race::Man);

    explicit ItemModel(Types::ItemCategory itemCategory) : _itemCategory(itemCategory) {}
    virtual ~ItemModel() = default;

    Types::ItemCategory ItemCategory() const { return _itemCategory; }

  private:
    Types::ItemCategory _itemCategory;
};

class WeaponItemModel final : public ItemModel {
  public:
    explicit WeaponItemModel(std::shared_ptr<UI::WeaponCardModel> weaponCardModel,
                             std::shared_ptr<World::WeaponInfo> weaponInfo = {})
        : ItemModel(Types::ItemCategory::Weapon),
          WeaponCardModel(std::move(weaponCardModel)),
          WeaponInfo(std::move(weaponInfo)) {}

    std::shared_ptr<UI::WeaponCardModel> WeaponCardModel;
    std::shared_ptr<World::WeaponInfo> WeaponInfo;
};

class ArmorItemModel final : public ItemModel {
  public:
    ArmorItemModel(Types::Race race, std::shared_ptr<UI::ArmorCardModel> armorCardModel,
                   std::optional<Types::Armor> armorRef = {})
        : ItemModel(Types::ItemCategory::Armor),
          ArmorCardModel(std::move(armorCardModel)),
          ArmorRef(armorRef),
          Race(race) {}

    std::shared_ptr<UI::ArmorCardModel> ArmorCardModel;
    std::optional<Types::Armor> ArmorRef;
    Types::Race Race;
};

class AccessoryItemModel final : public ItemModel {
  public:
    AccessoryItemModel(Types::Race race, std::shared_ptr<UI::AccessoryCardModel> accessoryCardModel,
                       std::optional<Types::Accessory> accessoryRef = {})
        : ItemModel(Types::ItemCategory::Accessory),
          AccessoryCardModel(std::move(accessoryCardModel)),
          AccessoryRef(accessoryRef),
          Race(race) {}

    std::shared_ptr<UI::AccessoryCardModel> AccessoryCardModel;
    std::optional<Types::Accessory> AccessoryRef;
    Types::Race Race;
};

class RelicItemModel final : public ItemModel {
  public:
    explicit RelicItemModel(std::shared_ptr<UI::RelicCardModel> relicCardModel,
                            std::shared_ptr<World::RelicInfo> relicRef = {})
        : ItemModel(Types::ItemCategory::Relic),
          RelicCardModel(std::move(relicCardModel)),
          RelicRef(std::move(relicRef)) {}

    std::shared_ptr<UI::RelicCardModel> RelicCardModel;
    std::shared_ptr<World::RelicInfo> RelicRef;
};

class FoodItemModel final : public ItemModel {
  public:
    explicit FoodItemModel(std::shared_ptr<UI::FoodCardModel> foodCardModel,
                           std::optional<Types::Food> foodRef = {})
        : ItemModel(Types::ItemCategory::Food),
          FoodCardModel(std::move(foodCardModel)),
          FoodRef(std::move(foodRef)) {}

    std::shared_ptr<UI::FoodCardModel> FoodCardModel;
    std::optional<Types::Food> FoodRef;
};

class FoodMaterialItemModel final : public ItemModel {
  public:
    explicit FoodMaterialItemModel(std::shared_ptr<UI::FoodMaterialCardModel> foodMaterialCardModel,
                                   std::optional<Types::FoodMaterial> foodMaterialRef = {})
        : ItemModel(Types::ItemCategory::FoodMaterial),
          FoodMaterialCardModel(std::move(foodMaterialCardModel)),
          FoodMaterialRef(foodMaterialRef) {}

    std::shared_ptr<UI::FoodMaterialCardModel> FoodMaterialCardModel;
    std::optional<Types::FoodMaterial> FoodMaterialRef;
};

class FoodRecipeItemModel final : public ItemModel {
  public:
    using Row = Data::ExcelFoodRecipeTable::FoodRecipe;

    FoodRecipeItemModel(const Row& recipeData, std::shared_ptr<UI::FoodCardModel> foodCardModel,
                        std::optional<Types::FoodRecipe> recipeRef = {})
        : ItemModel(Types::ItemCategory::FoodRecipe),
          FoodCardModel(std::move(foodCardModel)),
          RecipeData(&recipeData),
          RecipeRef(std::move(recipeRef)) {}
    FoodRecipeItemModel(const Row& recipeData,
                        std::shared_ptr<UI::FoodMaterialCardModel> foodMaterialCardModel,
                        std::optional<Types::FoodRecipe> recipeRef = {})
        : ItemModel(Types::ItemCategory::FoodRecipe),
          FoodMaterialCardModel(std::move(foodMaterialCardModel)),
          RecipeData(&recipeData),
          RecipeRef(std::move(recipeRef)) {}

    Types::RecipeType RecipeType() const { return RecipeData->RecipeType; }

    // The product: one of the two.
    std::shared_ptr<UI::FoodCardModel> FoodCardModel;
    std::shared_ptr<UI::FoodMaterialCardModel> FoodMaterialCardModel;
    const Row* RecipeData;
    std::optional<Types::FoodRecipe> RecipeRef;
};

class JobItemModel final : public ItemModel {
  public:
    explicit JobItemModel(std::shared_ptr<UI::JobCardModel> jobCardModel,
                          std::optional<Types::Job> jobRef = {})
        : ItemModel(Types::ItemCategory::Job),
          JobCardModel(std::move(jobCardModel)),
          JobRef(std::move(jobRef)) {}

    std::shared_ptr<UI::JobCardModel> JobCardModel;
    std::optional<Types::Job> JobRef;
};

// What has no window of its own: experience, a slot of the deck, guild coins, tickets, experience materials.
class OtherItemModel final : public ItemModel {
  public:
    OtherItemModel(Types::ItemCategory itemCategory, int32_t masterId, int64_t amount, bool isViewAmoutText)
        : ItemModel(itemCategory), MasterId(masterId), Amount(amount), IsViewAmoutText(isViewAmoutText) {}

    int32_t MasterId;
    int64_t Amount;
    // Whether the window shows the amount.
    bool IsViewAmoutText;
};

// A screen whose items can be tapped to read about them. It goes through the door
//     {"window": "ui/common/ItemPopup", "in": "OpenItemDetailPopupTransition", "blocker": false}
// and the popup opens the window for the kind of item that this gives.
struct IItemDetailPopupLookup {
    virtual std::shared_ptr<UI::ItemModel> GetItemModel() = 0;
};

}
