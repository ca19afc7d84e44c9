#pragma once

#include <memory>
#include <string>

#include "data/masterdata/Foods.h"
#include "data/masterdata/Growth.h"
#include "data/masterdata/Weapons.h"
#include "platform/core/Event.h"

namespace Tovanel::UI {

class FoodItemModel;
class FoodMaterialItemModel;
class FoodRecipeItemModel;

// A food, a material or a recipe as the item screens show it: its rows, and what the player owns of it. What
// has no row keeps the values that it begins with.
struct FoodInformationModel {
    using Ptr = std::shared_ptr<FoodInformationModel>;
    using RecipeRow = Data::ExcelFoodRecipeTable::FoodRecipe;
    using FoodRow = Data::FoodTable::Food;
    using MaterialRow = Data::FoodMaterialTable::FoodMaterial;
    // Which of its rows was taken last.
    ENUM(SrcType, (None, 0), (Food, 1), (Material, 2), (Recipe, 3));

    // Any pointer may be null.
    static Ptr Create(const RecipeRow* masterRecipe, const FoodRow* masterFood,
                      const MaterialRow* masterMaterial, const Types::FoodRecipe* recipe = nullptr,
                      const Types::Food* food = nullptr, const Types::FoodMaterial* material = nullptr);
    static Ptr Create(const Types::Food& food, const Types::FoodRecipe* recipe = nullptr);
    static Ptr Create(const Types::FoodMaterial& material, const Types::FoodRecipe* recipe = nullptr);
    static Ptr Create(const Types::FoodRecipe& recipe);
    static Ptr Create(const FoodItemModel& itemModel);
    static Ptr Create(const FoodMaterialItemModel& itemModel);
    static Ptr Create(const FoodRecipeItemModel& itemModel);
    // A recipe with the row of its product.
    static Ptr OfRecipe(const RecipeRow* masterRecipe, const Types::FoodRecipe* recipe = nullptr);

    // A material that is cooked. Nothing uses it yet.
    bool IsAartifact() const { return Type == Types::RecipeType::FoodMaterial && MasterRecipeId >= 0; }
    // The most that a player may hold.
    int32_t MaxAmount() const;
    // -1 without a recipe, 1 for a hard one, else 0.
    int32_t GetCookDifficultyLevel() const;
    // Foods before materials, each by its category.
    int32_t ClassificationSortValue() const;

    // Whoever changes a model raises it, for the cards that show it.
    Platform::Event<> NotifyUpdate;

    Data::FoodProductType Product{};
    SrcType Src{};
    Types::RecipeType Type{};
    const FoodRow* MasterFood = nullptr;
    const RecipeRow* MasterFoodRecipe = nullptr;
    const MaterialRow* MasterFoodMaterial = nullptr;
    const Data::SkillTable::Skill* MasterSkill = nullptr;
    int32_t RecipeLevel = 0, MaterialLevel = 0;

    // About the product; Id is that of the player's stack.
    int64_t Id = -1;
    int32_t MasterId = -1;
    int64_t LastObtainAt = 0;
    Types::Rarity Rarity{};
    Types::FoodCategory FoodCategory{};
    Types::BaseFoodMaterialGroup BaseFoodMaterialGroup{};
    std::string Name;
    int32_t Amount = 0;

    // Below 0 for a recipe that is not owned.
    int64_t RecipeId = -1;
    int32_t MasterRecipeId = -1;
    int32_t RecipeMasteryLevel = 0;
    int64_t RecipeObtainAt = 0;
    int32_t SuccessRateUpperLimit = -1;

    const Data::LevelParameter* MaterialCollectionBonusParameter = nullptr;
    const Data::LevelParameter* RecipeCollectionBonusParameter = nullptr;
    const Data::TargetJobTable::TargetJob* MaterialCollectionBonusTargetJob = nullptr;
    const Data::TargetJobTable::TargetJob* RecipeCollectionBonusTargetJob = nullptr;

    // Set by the screens.
    bool ShowAsRecipe = false, Equipped = false, IsUpdate = false;
    // What a recipe asks for.
    int32_t Required = -1;
};

// The slots of a recipe count from 1 to 5. -1 for any other, and for the id of an empty one.
namespace ExcelFoodRecipeTableExt {
int32_t MaterialId(const FoodInformationModel::RecipeRow* row, int32_t index);
int32_t MaterialAmount(const FoodInformationModel::RecipeRow* row, int32_t index);
}

}
