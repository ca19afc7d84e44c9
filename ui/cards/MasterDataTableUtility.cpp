/*
 * Looks up rows of the master data for several screens and settles what a caller gets when there
 * is none. Lookups that return a reference go through OrEmpty, which puts a shared default row in
 * place of a null, while those that return a pointer hand the null on.
 */
#include "ui/cards/MasterDataTableUtility.h"

#include <algorithm>

#include "data/masterdata/MasterDataTable.h"
#include "platform/core/Error.h"

namespace Tovanel::UI {

using namespace Data;

namespace {

template <class Row>
const Row& OrEmpty(const Row* row) {
    // There is one such row for each Row type, built on first use and kept until the program ends,
    // so the reference stays valid.
    static const Row empty;
    return row ? *row : empty;
}

}

const ExcelFoodRecipeTable::FoodRecipe* MasterDataTableUtility::GetExcelRecipe(Types::RecipeType type,
                                                                               int32_t productId) {
    // The search is by type and product, not by the row's own id, so it walks the items and the
    // earliest match wins.
    for (const auto& recipe : Master().ExcelFoodRecipeTable->items)
        if (recipe.RecipeType == type && recipe.FinishedProductId == productId) return &recipe;
    return nullptr;
}

std::string MasterDataTableUtility::JobName(const JobTable::JobRecord* job, std::string err) {
    return job ? job->Name : std::move(err);
}

const JobVisualTable::JobVisualRecord& MasterDataTableUtility::JobVisual(const JobTable::JobRecord* job) {
    // The job or its visual row may be missing, and both cases end in the empty row.
    return OrEmpty(job ? Master().JobVisualTable->Find(job->VisualKitId) : nullptr);
}

bool MasterDataTableUtility::ContainsCollectionBonusTargetJob(
    const TargetJobTable::TargetJob* collectionBonusTargetJob,
    const TargetJobTable::TargetJob* additionalParameterTargetJob, int32_t jobId) {
    const auto names = [jobId](const TargetJobTable::TargetJob* row) {
        // The count turns into true when it is above zero, and a null row names nobody.
        return row && std::ranges::count(row->JobIds, jobId);
    };
    return names(collectionBonusTargetJob) || names(additionalParameterTargetJob);
}

const ShopTable::ShopRecord& MasterShopTable::Find(int32_t id) {
    return OrEmpty(Master().ShopTable->Find(id));
}

const ShopContentTable::ContentRecord& MasterShopContentTable::Find(int32_t id) {
    return OrEmpty(Master().ShopContentTable->Find(id));
}

const ShopContentTable::SetElement* MasterShopContentTable::TryFind(
    const ShopContentTable::ContentRecord& content, Types::ItemCategory category, int32_t id) {
    for (const auto& element : content.SetElemnts)
        if (element.ItemCategory == category && element.ItemId == id) return &element;
    return nullptr;
}

}
