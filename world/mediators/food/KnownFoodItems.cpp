/*
 * Looks up a food, ingredient or recipe in its master table and logs a miss. The overloads differ
 * only in table, id field and log text, and IsIn does the work for them. WithMasterRows calls them
 * once for each item, so a list with three unknown items logs three lines.
 */
#include "world/mediators/food/KnownFoodItems.h"

#include "data/masterdata/Foods.h"
#include "data/masterdata/MasterDataTable.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"

namespace World {

namespace {

using namespace Platform;

bool IsIn(const auto& table, int64_t masterId, const char* logLine) {
    if (table->Contains(int32_t(masterId))) return true;
    Log::Error(Format(logLine, masterId));
    return false;
}

}

bool HasMasterRow(const Types::Food& food) {
    return IsIn(Data::Master().ExcelFoodTable, food.MasterFoodId,
                "Error : Don't Found food from masterFoodId<{0}>");
}

bool HasMasterRow(const Types::FoodMaterial& material) {
    return IsIn(Data::Master().ExcelFoodMaterialTable, material.MasterFoodMaterialId,
                "Error : Don't Found food material from masterFoodMaterialId<{0}>");
}

bool HasMasterRow(const Types::FoodRecipe& recipe) {
    return IsIn(Data::Master().ExcelFoodRecipeTable, recipe.MasterFoodRecipeId,
                "Error : Don't Found food recipe from masterFoodRecipeId<{0}>");
}

}
