/*
 * Holds the food, ingredient and recipe bags in step with the server and passes cooking requests
 * on to it. A bag is loaded when first asked for, with callers waiting in its asker list, and
 * single records are looked up in memory without loading. Changes are stored through one
 * chronicle, which also receives the loaded bags together with the mark taken when they were
 * requested. Eating and obtaining food are also announced to the food sequencer, after the bag has
 * changed. A cooking answer stores the ingredients that remain and then goes to the caller.
 */
#include <algorithm>

#include "features/belongings/Askers.h"
#include "foundation/Chronicle.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/holdings/FoodHoldings.h"
#include "world/ecs/sequencers/FoodOperationSequencer.h"
#include "world/mediators/Answers.h"
#include "world/mediators/food/FoodOperationMediator.h"
#include "world/mediators/food/KnownFoodItems.h"
#include "world/mediators/food/PlayerFoodBagMediator.h"
#include "world/mediators/food/PlayerFoodMaterialBagMediator.h"
#include "world/mediators/food/PlayerFoodRecipeBagMediator.h"

namespace World {

namespace {

using namespace Types;
using Foods = std::vector<Food>;
using Materials = std::vector<FoodMaterial>;
using Recipes = std::vector<FoodRecipe>;
using NewFoods = std::vector<ObtainedFood>;
using NewMaterials = std::vector<ObtainedFoodMaterial>;
using NewRecipes = std::vector<ObtainedFoodRecipe>;

// Keeps the player's foods, ingredients and recipes, and cooks. What cooking yields reaches the bags as a
// grant, like anything else; only what it uses up is taken from its answer.
class FoodRelatedBagEngine : public Engine {
  public:
    using Engine::Engine;

    // The server mediators' notifications bring in changes, and the player-side delegates assigned
    // below answer the rest of the program. Requests may wait for a load, while the TryGet
    // delegates return at once.
    void RegisterMediators() override {
        using Self = FoodRelatedBagEngine;
        _foodServer.NotifyPlayerConsumeFood += Bind<&Self::OnReceivePlayerConsumeFoodNotify>(this);
        _foodServer.NotifyPlayerGetNewFoods += Bind<&Self::OnReceivePlayerGetNewFoodsNotify>(this);
        _materialServer.NotifyPlayerGetNewFoodMaterials +=
            Bind<&Self::OnReceivePlayerGetNewFoodMaterialsNotify>(this);
        _recipeServer.NotifyPlayerGetNewFoodRecipes +=
            Bind<&Self::OnReceivePlayerGetNewFoodRecipesNotify>(this);

        _foods.RequestPlayerFoodBag = Bind<&Self::OnReceivePlayerFoodBagRequest>(this);
        _foods.TryGetFoodFromPlayerFoodBag = Bind<&Self::TryGetFood>(this);
        _materials.RequestPlayerFoodMaterialBag = Bind<&Self::OnReceivePlayerFoodMaterialBagRequest>(this);
        _materials.TryGetFoodMaterialFromPlayerFoodMaterialBag = Bind<&Self::TryGetFoodMaterial>(this);
        _recipes.RequestPlayerFoodRecipeBag = Bind<&Self::OnReceivePlayerFoodRecipeBagRequest>(this);
        _recipes.TryGetFoodRecipeFromPlayerFoodRecipeBag = Bind<&Self::TryGetFoodRecipe>(this);

        _cooking.RequestFoodOperationInformation =
            Bind<&Self::OnReceiveFoodOperationInformationRequest>(this);
        _cooking.RequestFoodOperationCreateFood = Bind<&Self::OnReceiveFoodOperationCreateFoodRequest>(this);
        _cooking.RequestFoodOperationCreateMaterial =
            Bind<&Self::OnReceiveFoodOperationCreateMaterialRequest>(this);
        _cooking.RequestFoodOperationCreateRecipe =
            Bind<&Self::OnReceiveFoodOperationCreateRecipeRequest>(this);
    }

  private:
    // Looks without building, which lets the const lookups below use it. Null means that no bag
    // has been needed yet.
    FoodRelatedBagNode* FindBags() const { return nodesDB.TryQueryNode<FoodRelatedBagNode>(PlayerId()); }
    // Nothing is cached here: each call searches nodesDB again. That relies on Build entering the
    // node there, so that the next call finds it.
    FoodRelatedBagNode& Bags() {
        FoodRelatedBagNode* const node = FindBags();
        return node ? *node : _factory.Build(PlayerId());
    }

    // A loaded bag is answered before this method returns. Otherwise the caller is queued first
    // and the request sent after, so even a prompt answer finds the caller waiting.
    void OnReceivePlayerFoodBagRequest(FoodBagResponse success, LogicFailedResponse failed) {
        if (Bags().FoodBag->AlreadySetFoods) return success(Bags().FoodBag->Foods);
        const auto lost = _foodAskers.Add([=, this] { success(Bags().FoodBag->Foods); }, failed);
        // The mark is taken as the lambda is built, before the request leaves, so that the
        // chronicle can tell which changes came after it.
        const auto loaded = [=, this, asked = _news.Ask()](const Foods& foods) {
            _news.Answer(asked, [=, this] { Bags().FoodBag->Set(foods); });
            // Runs after the bag is set, since the waiting callbacks read the list from the bag
            // and not from this answer.
            _foodAskers.Answer();
        };
        // The callers' failure callback takes no reason, so the server's code is dropped on the
        // way.
        _foodServer.RequestFoodBag(PlayerId(), WhileAlive(*this, loaded), WithoutCode(lost));
    }

    void OnReceivePlayerFoodMaterialBagRequest(FoodMaterialBagResponse success, LogicFailedResponse failed) {
        if (Bags().MaterialBag->AlreadySetMaterials) return success(Bags().MaterialBag->Materials);
        const auto lost = _materialAskers.Add([=, this] { success(Bags().MaterialBag->Materials); }, failed);
        // Same order as for foods: mark, request, store, then answer those who wait.
        const auto loaded = [=, this, asked = _news.Ask()](const Materials& materials) {
            _news.Answer(asked, [=, this] { Bags().MaterialBag->Set(materials); });
            _materialAskers.Answer();
        };
        _materialServer.RequestFoodMaterialBag(PlayerId(), WhileAlive(*this, loaded), WithoutCode(lost));
    }

    void OnReceivePlayerFoodRecipeBagRequest(FoodRecipeBagResponse success, LogicFailedResponse failed) {
        if (Bags().RecipeBag->AlreadySetRecipes) return success(Bags().RecipeBag->Recipes);
        const auto lost = _recipeAskers.Add([=, this] { success(Bags().RecipeBag->Recipes); }, failed);
        const auto loaded = [=, this, asked = _news.Ask()](const Recipes& recipes) {
            _news.Answer(asked, [=, this] { Bags().RecipeBag->Set(recipes); });
            _recipeAskers.Answer();
        };
        _recipeServer.RequestFoodRecipeBag(PlayerId(), WhileAlive(*this, loaded), WithoutCode(lost));
    }

    // Returns a copy, which stays valid when the bag changes. An empty result can mean that the
    // food is not owned or just that the bag is not loaded, as no load is started.
    std::optional<Food> TryGetFood(int64_t id) const {
        const auto* bags = FindBags();
        return IfAny(bags ? bags->FoodBag->FindFood(id) : nullptr);
    }

    // Ingredients are found by master id, while foods and recipes go by an id of their own.
    std::optional<FoodMaterial> TryGetFoodMaterial(int32_t masterId) const {
        const auto* bags = FindBags();
        return IfAny(bags ? bags->MaterialBag->FindMaterial(masterId) : nullptr);
    }

    std::optional<FoodRecipe> TryGetFoodRecipe(int64_t id) const {
        const auto* bags = FindBags();
        return IfAny(bags ? bags->RecipeBag->FindRecipe(id) : nullptr);
    }

    // Each Store overload takes the complete new record, with its total amount. The lambda copies
    // it, so the chronicle does not depend on the caller's reference.
    void Store(const Food& food) {
        _news.Tell([=, this] { Bags().FoodBag->UpdateFood(food); });
    }
    void Store(const FoodMaterial& material) {
        _news.Tell([=, this] { Bags().MaterialBag->UpdateMaterial(material); });
    }
    void Store(const FoodRecipe& recipe) {
        _news.Tell([=, this] { Bags().RecipeBag->UpdateRecipe(recipe); });
    }

    // Stored before the sequencer is told, so its steps find the reduced amount in the bag. The
    // amount that may still be used is passed along apart from the amount held.
    void OnReceivePlayerConsumeFoodNotify(const Food& food, int32_t availableAmount) {
        Store(food);
        _sequencer.Next(
            this,
            FoodConsumeInfo{int32_t(food.Amount), availableAmount, int32_t(food.MasterFoodId), PlayerId()},
            FoodOperationCondition::ConsumeFood);
    }

    void OnReceivePlayerGetNewFoodsNotify(const NewFoods& foods) {
        for (const ObtainedFood& obtained : foods) {
            const Food& food = obtained.AfterFood;
            // A food without a master row is neither stored nor announced; the rest of the grant
            // goes on.
            if (!HasMasterRow(food)) continue;
            Store(food);
            // The amount announced is what is held afterwards, not what was gained: 2 foods added
            // to 3 are announced as 5.
            _sequencer.Next(this,
                            FoodObtainInfo{int32_t(food.Amount), int32_t(food.MasterFoodId), PlayerId()},
                            FoodOperationCondition::ObtainFood);
        }
    }

    // Ingredients and recipes get the same master row test as foods, but the sequencer is not told
    // of them.
    void OnReceivePlayerGetNewFoodMaterialsNotify(const NewMaterials& materials) {
        for (const ObtainedFoodMaterial& obtained : materials) {
            if (HasMasterRow(obtained.AfterFoodMaterial)) Store(obtained.AfterFoodMaterial);
        }
    }

    void OnReceivePlayerGetNewFoodRecipesNotify(const NewRecipes& recipes) {
        for (const ObtainedFoodRecipe& obtained : recipes) {
            if (HasMasterRow(obtained.AfterFoodRecipe)) Store(obtained.AfterFoodRecipe);
        }
    }

    // Answers once, as soon as all three bags are there or one can't be had.
    void OnReceiveFoodOperationInformationRequest(FoodOperationInformationResponse success,
                                                  LogicFailedResponse failed) {
        // Shared because the callbacks are copied: a plain captured int would give each copy its
        // own count. It must stand at 3 before the first request, as loaded bags answer
        // immediately, and a count raised step by step would reach 0 too early.
        const auto missing = std::make_shared<int>(3);
        const auto there = [=, this](const auto&) {
            // Three arrivals count 3, 2, 1, 0 and the last one answers, with all lists read from
            // the bags at that moment. If a load fails at 2, lost sets the count to 0, and later
            // arrivals stop at the first test.
            if (*missing > 0 && --*missing == 0)
                success(Bags().FoodBag->Foods, Bags().MaterialBag->Materials, Bags().RecipeBag->Recipes);
        };
        const auto lost = [=] {
            // The exchange gives the old count and clears it in one step, so a second failure sees
            // 0 and stays silent.
            if (std::exchange(*missing, 0) > 0) failed();
        };
        OnReceivePlayerFoodBagRequest(there, lost);
        OnReceivePlayerFoodMaterialBagRequest(there, lost);
        OnReceivePlayerFoodRecipeBagRequest(there, lost);
    }

    void OnReceiveFoodOperationCreateFoodRequest(int32_t masterRecipeId, int32_t amount,
                                                 FoodCreateResponse success, LogicFailedResponse failed) {
        const auto made = [=, this](const NewFoods& foods, const Materials& left, const NewRecipes& recipes) {
            // Cooking food yields no ingredients, so every remainder is stored. The foods and
            // recipes made are passed to the caller without being stored here.
            UseUp(left, {});
            success(foods, left, recipes);
        };
        _foodServer.RequestFoodCreate(masterRecipeId, amount, WhileAlive(*this, made), WithoutCode(failed));
    }

    void OnReceiveFoodOperationCreateMaterialRequest(int32_t masterRecipeId, int32_t amount,
                                                     FoodMaterialCreateResponse success,
                                                     LogicFailedResponse failed) {
        const auto made = [=, this](const NewMaterials& materials, const Materials& left,
                                    const NewRecipes& recipes) {
            // The obtained ingredients are handed over for comparison and are not stored from this
            // answer.
            UseUp(left, materials);
            success(materials, left, recipes);
        };
        _materialServer.RequestFoodMaterialCreate(masterRecipeId, amount, WhileAlive(*this, made),
                                                  WithoutCode(failed));
    }

    void OnReceiveFoodOperationCreateRecipeRequest(const std::vector<FoodRecipeSlot>& slots,
                                                   FoodRecipeCreateResponse success,
                                                   LogicFailedResponse failed) {
        const auto tried = [=, this](FoodRecipeResearchResult result, const Materials& left,
                                     const NewRecipes& recipes, const NewFoods& foods,
                                     const NewMaterials& materials) {
            // Trying out a recipe can use ingredients and yield others, so it needs the same
            // comparison. It is done whatever the result was.
            UseUp(left, materials);
            success(result, left, recipes, foods, materials);
        };
        _recipeServer.RequestFoodRecipeCreate(slots, WhileAlive(*this, tried), WithoutCode(failed));
    }

    // Of an ingredient that was both used and obtained the grant has the newer amount.
    void UseUp(const Materials& left, const NewMaterials& obtained) {
        // With 10 of an ingredient, 3 used and 2 obtained, the remainder may say 7 while the grant
        // says 9. Storing the 7 after the grant would lose the 2, so that ingredient is skipped.
        // One that was merely used is stored with its remaining total.
        for (const FoodMaterial& material : left) {
            const bool isObtained = std::ranges::any_of(obtained, [&](const ObtainedFoodMaterial& other) {
                return other.AfterFoodMaterial.MasterFoodMaterialId == material.MasterFoodMaterialId;
            });
            if (!isObtained) Store(material);
        }
    }

    // Shared by the three bags. Their changes go through the Store overloads, which keeps a load
    // that is under way from hiding them.
    Foundation::Chronicle _news;
    // Kept apart by bag, since each load answers just those who wait for that bag.
    Askers _foodAskers, _materialAskers, _recipeAskers;
    FoodRelatedBagFactory& _factory = Get<FoodRelatedBagFactory>();
    FoodOperationSequencer& _sequencer = Get<FoodOperationSequencer>();
    FoodBagMediator& _foodServer = Get<FoodBagMediator>();
    FoodMaterialBagMediator& _materialServer = Get<FoodMaterialBagMediator>();
    FoodRecipeBagMediator& _recipeServer = Get<FoodRecipeBagMediator>();
    PlayerFoodBagMediator& _foods = Get<PlayerFoodBagMediator>();
    PlayerFoodMaterialBagMediator& _materials = Get<PlayerFoodMaterialBagMediator>();
    PlayerFoodRecipeBagMediator& _recipes = Get<PlayerFoodRecipeBagMediator>();
    FoodOperationMediator& _cooking = Get<FoodOperationMediator>();
};
ENGINE(FoodRelatedBagEngine);

}

}
