/*
 * Answers from one ware's content and element statuses what it is called, whether it can be bought
 * and what to tell the player about it. Apart from the name, the answers rest on the counts of
 * ReportSetElementStatues. These are taken anew at each call, so they follow whatever Statuses
 * holds by then.
 */
#include "features/shop/ShopContentModel.h"

#include "data/records/RecordConverters.h"
#include "ui/cards/MasterDataTableUtility.h"
#include "ui/cards/UiCommonText.h"

namespace Tovanel::UI {

namespace {

enum TextId : int32_t {
    SoldOut = 10022010,
    BagIsFull = 10022011,
    AtLastLevel = 10022012,
    OfNoUse = 10022013,
    Stopped = 10022014,
    LevelsAreLost = 10050010,
    ItemsAreLost = 10050011,
};

}

const Data::ShopContentTable::ContentRecord& ShopContentModel::Record() const {
    return MasterShopContentTable::Find(int32_t(Content.MasterShopContentId));
}

std::string ShopContentModel::Name() const {
    const auto& record = Record();
    if (IsSet() || !record.Name.empty()) return record.Name;
    return UiItem::ToName(Data::ToItemCategory(record.ItemCategory), record.ItemId);
}

bool ShopContentModel::CanBuy(OwnedAmount balance) const {
    const auto report = Shop::ReportSetElementStatues(Statuses);
    // One useful element is enough: a set of three with two at their limit counts 2 < 3 and can
    // still be bought.
    return !balance.IsShortOf(Price()) && !IsSoldOut() && report.CountUnpurchasable < report.CountAll;
}

std::string ShopContentModel::UnavailableText() const {
    const auto report = Shop::ReportSetElementStatues(Statuses);
    // The first that holds is told, so the order is the priority. OfNoUse is left for mixtures:
    // with one full and one fully grown element of two, neither count reaches 2, but together they
    // do.
    const std::pair<bool, TextId> reasons[] = {
        {Content.ContentStop.ContentStopState == Types::ContentStopState::Closed, Stopped},
        {IsSoldOut(), SoldOut},
        {report.CountReachedPossessionItem >= report.CountAll, BagIsFull},
        {report.CountReachedCollectionBonusLevel >= report.CountAll, AtLastLevel},
        {report.CountUnpurchasable >= report.CountAll, OfNoUse}};
    for (const auto& [holds, text] : reasons)
        if (holds) return UiShopText::Reference(text);
    return {};
}

std::string ShopContentModel::WasteText() const {
    const auto report = Shop::ReportSetElementStatues(Statuses);
    std::string text;
    // Partly and wholly lost elements both count, and a set with both kinds of loss gets two
    // lines.
    if (report.CountReachedCollectionBonusLevel + report.CountSomeLostCollectionBonusLevel > 0)
        text = UiShopText::Reference(LevelsAreLost);
    if (report.CountReachedPossessionItem + report.CountSomeLostPossessionItem > 0)
        text += (text.empty() ? "" : "\n") + UiShopText::Reference(ItemsAreLost);
    return text;
}

}
