#pragma once

#include <memory>
#include <vector>

#include "world/ecs/components/ActivatableFood.h"
#include "world/ecs/entities/PlainFactory.h"

// Each bag is set only once, and keeps a record whatever its amount. What it finds is null where it has none,
// and good until the bag changes.
namespace World {

// The food cards of the battle panel.
struct IActiveFoodDeckComponent : virtual IComponent {
    Event<> NotifyDeckInfoUpdate;
    std::vector<std::shared_ptr<ActivatableFood>> Foods;  // an entry a slot, null where it is empty

    void SetDeckInfo(std::vector<std::shared_ptr<ActivatableFood>> foods);
    std::shared_ptr<ActivatableFood> TryGetFood(int32_t masterFoodId) const;
    // And may still use it. Nothing uses it yet.
    bool ContainsFood(int32_t masterFoodId) const;
};

struct IFoodBagComponent : virtual IComponent {
    std::vector<Types::Food> Foods;
    bool AlreadySetFoods = false;

    void Set(std::vector<Types::Food> foods);
    void UpdateFood(const Types::Food& food);
    // Nothing uses it yet.
    void UpdateFoods(const std::vector<Types::Food>& foods);
    const Types::Food* FindFood(int64_t id) const;
};

struct IFoodMaterialBagComponent : virtual IComponent {
    std::vector<Types::FoodMaterial> Materials;
    bool AlreadySetMaterials = false;

    void Set(std::vector<Types::FoodMaterial> materials);
    void UpdateMaterial(const Types::FoodMaterial& material);
    // Nothing uses it yet.
    void UpdateMaterials(const std::vector<Types::FoodMaterial>& materials);
    const Types::FoodMaterial* FindMaterial(int64_t masterMaterialId) const;
};

struct IFoodRecipeBagComponent : virtual IComponent {
    std::vector<Types::FoodRecipe> Recipes;
    bool AlreadySetRecipes = false;

    void Set(std::vector<Types::FoodRecipe> recipes);
    void UpdateRecipe(const Types::FoodRecipe& recipe);
    // Nothing uses it yet.
    void UpdateRecipes(const std::vector<Types::FoodRecipe>& recipes);
    const Types::FoodRecipe* FindRecipe(int64_t id) const;
};

struct ActiveFoodDeckNode : Node {
    Ref<IActiveFoodDeckComponent> ActiveDeck;
    FIELDS(ActiveDeck);
};

struct FoodRelatedBagNode : Node {
    Ref<IFoodBagComponent> FoodBag;
    Ref<IFoodMaterialBagComponent> MaterialBag;
    Ref<IFoodRecipeBagComponent> RecipeBag;
    FIELDS(FoodBag, MaterialBag, RecipeBag);
};

struct FoodDeckFactory final : PlainFactory {
    using PlainFactory::PlainFactory;
    ActiveFoodDeckNode& BuildActiveDeck(int64_t id);
};

struct FoodRelatedBagFactory final : PlainFactory {
    using PlainFactory::PlainFactory;
    FoodRelatedBagNode& Build(int64_t id);
};

}
