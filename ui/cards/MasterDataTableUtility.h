#pragma once

#include <string>

#include "data/masterdata/Foods.h"
#include "data/masterdata/Growth.h"
#include "data/masterdata/Jobs.h"
#include "data/masterdata/Shops.h"

// Questions of several screens to the master data. Where a reference is given, an empty row stands for a
// missing one.
namespace Tovanel::UI {

namespace MasterDataTableUtility {

// The first that makes this product, or null. Nothing uses it yet.
const Data::ExcelFoodRecipeTable::FoodRecipe* GetExcelRecipe(Types::RecipeType type, int32_t productId);

std::string JobName(const Data::JobTable::JobRecord* job, std::string err = {});
const Data::JobVisualTable::JobVisualRecord& JobVisual(const Data::JobTable::JobRecord* job);

// Whether either row, as far as it is given, names the job.
bool ContainsCollectionBonusTargetJob(const Data::TargetJobTable::TargetJob* collectionBonusTargetJob,
                                      const Data::TargetJobTable::TargetJob* additionalParameterTargetJob,
                                      int32_t jobId);

}

namespace MasterShopTable {
const Data::ShopTable::ShopRecord& Find(int32_t id);
}

namespace MasterShopContentTable {
const Data::ShopContentTable::ContentRecord& Find(int32_t id);
// In the set that a content is, or null.
const Data::ShopContentTable::SetElement* TryFind(const Data::ShopContentTable::ContentRecord& content,
                                                  Types::ItemCategory category, int32_t id);
}

}
