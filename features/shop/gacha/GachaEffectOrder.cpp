/*
 * Collects the item sets of a draw and flattens them into the lines shown below a prize's card.
 * Sets gather in GachaEffectOrder through Add; ToGachaObtainedItemList joins up to three of them
 * in the order given.
 */
#include "features/shop/gacha/GachaEffectOrder.h"

#include "features/rewards/Gain.h"

namespace Tovanel::UI {

void GachaEffectOrder::Add(const Types::ObtainedItemSet* byGacha, const Types::ObtainedItemSet* byOmake,
                           const Types::ObtainedItemSet* byAppendix) {
    // A null leaves an earlier set in place; a second set of the same kind replaces the first.
    if (byGacha) ObtainedDraw = *byGacha;
    if (byOmake) ObtainedOmake = *byOmake;
    if (byAppendix) ObtainedAppendix = *byAppendix;
}

void GachaObtainedItem::AppendGachaObtainedItem(std::vector<GachaObtainedItem>& to, const Set& src) {
    if (!src) return;
    const auto add = [&](const RewardItem::Record& record) {
        // A gain that states no amount counts as one piece.
        const Gain gain = Gain::Of(record);
        to.push_back({src->ObtainedReason, gain.Category, gain.MasterId, gain.Amount.value_or(1)});
    };
    // The fold runs from left to right, so the order of the arguments is the order of the lines.
    const auto addAll = [&](const auto&... lists) { (std::ranges::for_each(lists, add), ...); };
    addAll(src->ObtainedTickets);
    if (src->ObtainedGuildCoin) add(*src->ObtainedGuildCoin);
    addAll(src->ObtainedNewJobs, src->ObtainedJobs, src->ObtainedWeapons, src->ObtainedFoodRecipes,
           src->ObtainedFoodMaterials, src->ObtainedFoods, src->ObtainedArmors, src->ObtainedAccessories,
           src->ObtainedExperienceMaterials);
    // Goes over the whole list, also over lines that were there before this call.
    std::erase_if(to, [](const GachaObtainedItem& item) { return item.Amount == 0; });
}

std::vector<GachaObtainedItem> GachaObtainedItem::ToGachaObtainedItemList(const Set& first, const Set& second,
                                                                          const Set& third) {
    std::vector<GachaObtainedItem> items;
    for (const Set* set : {&first, &second, &third}) AppendGachaObtainedItem(items, *set);
    return items;
}

}
