/*
 * Fills one flat model from master rows and the player's records. The Create overloads find the
 * rows for what they are given and end in the first of them, which runs Take for the recipe, the
 * food and the material, in that order. The order matters: the product overwrites fields that the
 * recipe also sets, such as Type and Src, and the material's Take reads what the recipe's left
 * behind.
 */
#include "ui/cards/FoodInformationModel.h"

#include "data/masterdata/MasterDataTable.h"
#include "ui/cards/CardModels.h"
#include "ui/cards/ItemModel.h"
#include "ui/cards/UiItem.h"

namespace Tovanel::UI {

namespace {

using Model = FoodInformationModel;

// A recipe that can't be made to succeed more often than this, in thousandths, is a hard one.
constexpr int32_t HardSuccessRate = 300;

// The pointer leads into the optional, so it holds only as long as the item model does. Create
// copies what it needs before it returns.
template <class T>
const T* IfAny(const std::optional<T>& record) {
    return record ? &*record : nullptr;
}

// A null product gives a null recipe, so callers can pass on the result of a Find that failed.
template <class Row>
const Model::RecipeRow* RecipeOf(const Row* product) {
    return product ? Data::Master().ExcelFoodRecipeTable->Find(product->RecipeMasterId) : nullptr;
}

// Sets no name, rarity or amount, since those come with the product. A recipe that is not owned
// counts as level 1 for its bonus.
void Take(Model& model, const Model::RecipeRow& row, const Types::FoodRecipe* owned) {
    model.MasterFoodRecipe = &row;
    model.MasterId = row.FinishedProductId;
    model.MasterRecipeId = row.ID;
    model.Src = Model::SrcType::Recipe;
    model.Type = row.RecipeType;
    model.RecipeLevel = owned ? int32_t(owned->Level) : 1;
    model.RecipeCollectionBonusParameter = &Data::Master().CollectionBonusParameterTable->FindOrDefault(
        row.CollectionBonusParameterType, model.RecipeLevel);
    model.RecipeCollectionBonusTargetJob =
        Data::Master().CollectionBonusTargetJobTable->Find(row.CollectionBonusParameterType);
    model.SuccessRateUpperLimit = row.SuccessRateUpperLimit;
    // From here on only owned recipes: otherwise RecipeId stays -1 and the mastery level 0.
    if (!owned) return;
    model.RecipeId = owned->Id;
    model.RecipeObtainAt = owned->ObtainedAt;
    model.RecipeMasteryLevel = int32_t(owned->CookMasteryLevel);
}

// Serves foods and materials, whose rows and records name these fields alike. Without a record Id
// stays -1 and Amount 0.
template <class Row, class Stack>
void TakeProduct(Model& model, const Row& row, const Stack* owned) {
    model.MasterId = row.ID;
    model.Name = row.Name;
    model.Rarity = row.Rarity;
    if (!owned) return;
    model.Id = owned->Id;
    model.Amount = int32_t(owned->Amount);
    model.LastObtainAt = owned->LastObtainedAt;
}

void Take(Model& model, const Model::FoodRow& row, const Types::Food* owned) {
    TakeProduct(model, row, owned);
    model.MasterFood = &row;
    model.FoodCategory = row.Category;
    model.Src = Model::SrcType::Food;
    model.Type = Types::RecipeType::Food;
    model.Product = Data::FoodProductType::Food;
    model.MasterSkill = Data::Master().SkillTable->Find(row.SkillId);
}

void Take(Model& model, const Model::MaterialRow& row, const Types::FoodMaterial* owned) {
    TakeProduct(model, row, owned);
    model.MasterFoodMaterial = &row;
    model.BaseFoodMaterialGroup = row.BaseFoodMaterialGroup;
    model.Src = Model::SrcType::Material;
    model.Type = Types::RecipeType::FoodMaterial;
    // MasterRecipeId is still -1 unless the recipe's Take ran before. With recipe 12 the material
    // is a CreatableMaterial, with -1 a plain Material.
    model.Product = model.MasterRecipeId >= 0 ? Data::FoodProductType::CreatableMaterial
                                              : Data::FoodProductType::Material;
    model.MaterialLevel = owned ? int32_t(owned->Level) : 1;
    model.MaterialCollectionBonusParameter = &Data::Master().CollectionBonusParameterTable->FindOrDefault(
        row.CollectionBonusParameterType, model.MaterialLevel);
    model.MaterialCollectionBonusTargetJob =
        Data::Master().CollectionBonusTargetJobTable->Find(row.CollectionBonusParameterType);
}

}

Model::Ptr Model::Create(const RecipeRow* masterRecipe, const FoodRow* masterFood,
                         const MaterialRow* masterMaterial, const Types::FoodRecipe* recipe,
                         const Types::Food* food, const Types::FoodMaterial* material) {
    const auto model = std::make_shared<Model>();
    // A recipe given with its food ends with Src as Food, yet keeps its recipe fields. Src stays
    // Recipe only if no product row was given, so it can't tell a recipe card from a food card;
    // ShowAsRecipe does that.
    if (masterRecipe) Take(*model, *masterRecipe, recipe);
    if (masterFood) Take(*model, *masterFood, food);
    if (masterMaterial) Take(*model, *masterMaterial, material);
    return model;
}

Model::Ptr Model::Create(const Types::Food& food, const Types::FoodRecipe* recipe) {
    const FoodRow* const row = Data::Master().ExcelFoodTable->Find(int32_t(food.MasterFoodId));
    return Create(RecipeOf(row), row, nullptr, recipe, &food);
}

Model::Ptr Model::Create(const Types::FoodMaterial& material, const Types::FoodRecipe* recipe) {
    const MaterialRow* const row =
        Data::Master().ExcelFoodMaterialTable->Find(int32_t(material.MasterFoodMaterialId));
    return Create(RecipeOf(row), nullptr, row, recipe, nullptr, &material);
}

Model::Ptr Model::Create(const Types::FoodRecipe& recipe) {
    return OfRecipe(Data::Master().ExcelFoodRecipeTable->Find(int32_t(recipe.MasterFoodRecipeId)), &recipe);
}

// The item model brings no record of the recipe. If the food has a recipe row, RecipeLevel is
// therefore 1 and RecipeId -1, even when the player owns the recipe.
Model::Ptr Model::Create(const FoodItemModel& itemModel) {
    const FoodRow* const row = &itemModel.FoodCardModel->FoodData;
    return Create(RecipeOf(row), row, nullptr, nullptr, IfAny(itemModel.FoodRef));
}

Model::Ptr Model::Create(const FoodMaterialItemModel& itemModel) {
    const MaterialRow* const row = &itemModel.FoodMaterialCardModel->MaterialData;
    return Create(RecipeOf(row), nullptr, row, nullptr, nullptr, IfAny(itemModel.FoodMaterialRef));
}

Model::Ptr Model::Create(const FoodRecipeItemModel& itemModel) {
    return OfRecipe(itemModel.RecipeData, IfAny(itemModel.RecipeRef));
}

// Asks both product tables, but with a real id only in the one that fits the recipe's type. A Food
// recipe with product 30 looks for food 30 and material -1; without a recipe row both ids are -1.
// This relies on no row having the id -1.
Model::Ptr Model::OfRecipe(const RecipeRow* masterRecipe, const Types::FoodRecipe* recipe) {
    const auto productOf = [masterRecipe](Types::RecipeType type) {
        return masterRecipe && masterRecipe->RecipeType == type ? masterRecipe->FinishedProductId : -1;
    };
    return Create(masterRecipe, Data::Master().ExcelFoodTable->Find(productOf(Types::RecipeType::Food)),
                  Data::Master().ExcelFoodMaterialTable->Find(productOf(Types::RecipeType::FoodMaterial)),
                  recipe);
}

// For a recipe this is the limit of what it makes, as Type tells the kind of the product.
int32_t Model::MaxAmount() const {
    return Type == Types::RecipeType::Food ? UiItem::FoodMaxAmount() : UiItem::FoodMaterialMaxAmount();
}

int32_t Model::GetCookDifficultyLevel() const {
    // The comparison turns into 1 or 0: a limit of 300 is still hard, 301 is not.
    return MasterRecipeId < 0 ? -1 : SuccessRateUpperLimit <= HardSuccessRate;
}

int32_t Model::ClassificationSortValue() const {
    // The bases keep the two kinds apart as long as the enum values stay below 10000: category 3
    // gives 10003, material group 3 gives 20003.
    return Type == Types::RecipeType::Food ? 10000 + int32_t(FoodCategory)
                                           : 20000 + int32_t(BaseFoodMaterialGroup);
}

int32_t ExcelFoodRecipeTableExt::MaterialId(const Model::RecipeRow* row, int32_t index) {
    if (!row || index < 1 || index > 5) return -1;
    // Slot 1 is element 0 and slot 5 element 4, so the range check has to come first.
    return std::array{row->FoodMaterial1Id, row->FoodMaterial2Id, row->FoodMaterial3Id, row->FoodMaterial4Id,
                      row->FoodMaterial5Id}[size_t(index - 1)];
}

// Counts slots as MaterialId does, so one index gives a material and its amount.
int32_t ExcelFoodRecipeTableExt::MaterialAmount(const Model::RecipeRow* row, int32_t index) {
    if (!row || index < 1 || index > 5) return -1;
    return std::array{row->FoodMaterial1Amount, row->FoodMaterial2Amount, row->FoodMaterial3Amount,
                      row->FoodMaterial4Amount, row->FoodMaterial5Amount}[size_t(index - 1)];
}

}
