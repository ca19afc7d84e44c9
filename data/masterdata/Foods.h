/*
 * Holds the data of cooking: foods, the materials they are made from, and the recipes between
 * them. A food or material names its recipe by RecipeMasterId; the recipe names its product by
 * FinishedProductId and its ingredients by up to five material IDs. Materials and recipes also
 * carry levels, experience and collection bonuses, whose growth and bonus types are text keys into
 * other tables. There is no logic here, so limits and thresholds are left to the code that reads
 * them.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/masterdata/DataTable.h"
#include "network/records/Items.h"
#include "platform/core/Enum.h"

namespace Data {

// Materials fall into two values, so a test for Material alone passes over the creatable ones.
ENUM(FoodProductType, (Food, 0), (Material, 1), (CreatableMaterial, 2));

// Foods with what they restore and the skill they bring. Unlike materials and recipes they have no
// level, growth or collection fields.
struct FoodTable : DataTable<FoodTable> {
    struct Food {
        int32_t ID = 0;
        std::string Name;
        Types::FoodCategory Category{};
        Types::Rarity Rarity{};
        std::string Icon;
        int32_t HealAmount = 0;
        int32_t MpHealAmount = 0;
        // A row of SkillTable, the same table that weapons take their skills from.
        int32_t SkillId = 0;
        int32_t AvailableCount = 0;
        // A row of ExcelFoodRecipeTable.
        int32_t RecipeMasterId = 0;
        FIELDS(ID, Name, Category, Rarity, Icon, HealAmount, MpHealAmount, SkillId, AvailableCount,
               RecipeMasterId);
    };

    std::vector<Food> items;
    FIELDS(items);
};

// Food materials, from which foods and other materials are cooked.
struct FoodMaterialTable : DataTable<FoodMaterialTable> {
    struct FoodMaterial {
        int32_t ID = 0;
        std::string Name;
        Types::Rarity Rarity{};
        Types::BaseFoodMaterialGroup BaseFoodMaterialGroup{};
        Types::FoodMaterialGroup FoodMaterialGroup{};
        Types::TasteGroup TasteGroup{};
        // Recipes hold a FoodMaterialThreshold and a TasteThreshold, the counterparts of this and
        // TastePoint.
        int32_t FoodMaterialPoint = 0;
        int32_t TastePoint = 0;
        std::string Icon;
        int32_t ObtainedExperiencePoint = 0;
        int32_t MaxLevel = 0;
        std::string GrowthType;                // type of ItemGrowthTypeTable
        int64_t CollectionRevealDatetime = 0;  // date
        bool CollectionRevealObtained = false;
        std::string CollectionBonusParameterType;  // type of CollectionBonusParameterTable
        // A material can be cooked as well, and then serve as an ingredient of another recipe.
        // Code that follows recipes down to their ingredients has to expect several levels.
        int32_t RecipeMasterId = 0;
        FIELDS(ID, Name, Rarity, BaseFoodMaterialGroup, FoodMaterialGroup, TasteGroup, FoodMaterialPoint,
               TastePoint, Icon, ObtainedExperiencePoint, MaxLevel, GrowthType, CollectionRevealDatetime,
               CollectionRevealObtained, CollectionBonusParameterType, RecipeMasterId);
    };

    std::vector<FoodMaterial> items;
    FIELDS(items);
};

// Recipes of foods and of food materials.
struct ExcelFoodRecipeTable : DataTable<ExcelFoodRecipeTable> {
    struct FoodRecipe {
        int32_t ID = 0;
        Types::RecipeType RecipeType{};
        // The ID alone does not tell whether the product is a food or a material; they live in
        // separate tables.
        int32_t FinishedProductId = 0;
        bool Developable = false;
        int32_t DifficultyLevel = 0;
        // The correction and the upper limit below are plain data, and nothing in this struct
        // applies them to the rate.
        int32_t BaseSuccessRate = 0;
        int32_t SuccessRateCorrectionValue = 0;
        int32_t SuccessRateUpperLimit = 0;
        // Success and failure have rates of their own, so a failed attempt can raise mastery too.
        int32_t MasteryLevelUpRateOnSuccess = 0;
        int32_t MasteryLevelUpRateOnFailed = 0;
        int32_t FoodMaterialThreshold = 0;
        int32_t TasteThreshold = 0;
        int32_t ObtainedExperiencePoint = 0;
        int32_t MaxLevel = 0;
        std::string GrowthType;                // type of ItemGrowthTypeTable
        int64_t CollectionRevealDatetime = 0;  // date
        bool CollectionRevealObtained = false;
        std::string CollectionBonusParameterType;  // type of CollectionBonusParameterTable
        // A second demand on taste with its own group and threshold, apart from TasteThreshold
        // above.
        Types::TasteGroup ArrangeTasteGroup{};
        int32_t ArrangeTasteThreshold = 0;
        // ID, amount and required flag belong together by their number. They are separate fields,
        // not a list, so a sixth ingredient would need three members here, their names in FIELDS
        // and a mark for its ID in FieldMarks.cpp.
        int32_t FoodMaterial1Id = 0;
        int32_t FoodMaterial1Amount = 0;
        bool FoodMaterial1Required = false;
        int32_t FoodMaterial2Id = 0;
        int32_t FoodMaterial2Amount = 0;
        bool FoodMaterial2Required = false;
        int32_t FoodMaterial3Id = 0;
        int32_t FoodMaterial3Amount = 0;
        bool FoodMaterial3Required = false;
        int32_t FoodMaterial4Id = 0;
        int32_t FoodMaterial4Amount = 0;
        bool FoodMaterial4Required = false;
        int32_t FoodMaterial5Id = 0;
        int32_t FoodMaterial5Amount = 0;
        bool FoodMaterial5Required = false;
        // Names all the members above; a new one has to be added here as well.
        FIELDS(ID, RecipeType, FinishedProductId, Developable, DifficultyLevel, BaseSuccessRate,
               SuccessRateCorrectionValue, SuccessRateUpperLimit, MasteryLevelUpRateOnSuccess,
               MasteryLevelUpRateOnFailed, FoodMaterialThreshold, TasteThreshold, ObtainedExperiencePoint,
               MaxLevel, GrowthType, CollectionRevealDatetime, CollectionRevealObtained,
               CollectionBonusParameterType, ArrangeTasteGroup, ArrangeTasteThreshold, FoodMaterial1Id,
               FoodMaterial1Amount, FoodMaterial1Required, FoodMaterial2Id, FoodMaterial2Amount,
               FoodMaterial2Required, FoodMaterial3Id, FoodMaterial3Amount, FoodMaterial3Required,
               FoodMaterial4Id, FoodMaterial4Amount, FoodMaterial4Required, FoodMaterial5Id,
               FoodMaterial5Amount, FoodMaterial5Required);
    };

    std::vector<FoodRecipe> items;
    FIELDS(items);
};

}
