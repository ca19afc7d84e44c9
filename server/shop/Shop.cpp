/*
 * Offers shop contents and sells them to a hero. AnswerShop registers the list answers and the
 * purchase and history handlers. A purchase goes from a content row to the first shop that sells
 * it, through Buy's checks, into one change of the character. Rows give price and goods, the menus
 * give schedules, limits and stops, and the character keeps the purchase counts and receipts that
 * later lists and checks read.
 */
#include "network/http/EconomyEndpoints.h"
#include "network/tcp/EconomyFamilies.h"
#include "server/Subjects.h"
#include "server/belongings/Grants.h"
#include "server/content/Menus.h"
#include "server/content/Rewards.h"
#include "server/field/Hero.h"
#include "server/shop/Prices.h"

namespace Server {

using namespace Network;

namespace {

Item PriceOf(const ContentRow& row) { return {CurrencyOf(row.ResourcesKind), row.ResourcesId, row.Cost}; }

// The first shop that sells the row's group wins, so a group in two shops follows the terms of the
// earlier one. Null when no shop sells it.
const Menus::Shop* SellerOf(const Menus& menus, const ContentRow& row) {
    for (const Menus::Shop& shop : menus.Shops)
        if (shop.Sells(row.ContentGroupId)) return &shop;
    return nullptr;
}

// A row without an entry of its own gets default terms, so callers need no null check.
Menus::ShopContent TermsOf(const Menus::Shop& shop, const ContentRow& row) {
    const Menus::ShopContent* terms = FirstWith(shop.Contents, &Menus::ShopContent::Id, row.ID);
    return terms ? *terms : Menus::ShopContent();
}

// Under which its purchases are counted, in each round anew.
int64_t KeyOf(const Menus::ShopContent& terms, const ContentRow& row) {
    // Round 3 and row 42 give 3000042. Row IDs have to stay below 1000000, or two rounds would
    // share a key.
    return terms.Round() * 1'000'000 + row.ID;
}

// Reads the count under the key that Buy raises. A limit of 0 means unlimited, so such a content
// is not reported as sold out.
ShopContent RecordOf(const Character& character, const Menus::Shop& shop, const ContentRow& row) {
    const Menus::ShopContent terms = TermsOf(shop, row);
    const int64_t bought = character.Purchases.Of(KeyOf(terms, row));
    return {row.ID,
            bought,
            terms.Limit,
            terms.Limit > 0 && bought >= terms.Limit ? ShopContentStatusCode::SoldOut
                                                     : ShopContentStatusCode::Available,
            {row.ResourcesKind, MasterIdOf(PriceOf(row)), row.Cost},
            terms.StopRecord()};
}

// Of 10 items, 0 lost is Success, 4 lost is LostSome and 10 lost is LostAll.
ShopReceiptItem ReceiptOf(const Outcome& outcome) {
    using enum ShopContentItemPurchaseResult;
    const DistributableObject item = Distributable(outcome.Item);
    return {item.Category,  item.MasterId,
            item.Amount,    outcome.Lost,
            outcome.Reason, outcome.Lost == 0 ? Success : outcome.Lost < item.Amount ? LostSome : LostAll};
}

// The first check that fails decides the code, and nothing is changed before all have passed. Only
// success fills in what is left.
ShopResultCode Buy(Hero& hero, const Menus::Shop& shop, const ContentRow& row,
                   const ShopConsumedResource& offered, std::optional<ShopConsumedResource>& left) {
    using Code = ShopResultCode;
    Character& character = hero.Character;
    const Menus::ShopContent terms = TermsOf(shop, row);
    const Item price = PriceOf(row);
    if (!shop.IsInSchedule() || !terms.IsInSchedule()) return Code::OutOfEventSchedule;
    if (shop.Stopped) return Code::ContentStopShop;
    if (terms.Stopped) return Code::ContentStopShopContents;
    // The master id is compared for tickets alone, as MasterIdOf is empty for the other
    // currencies.
    if (offered.Kind != row.ResourcesKind || (MasterIdOf(price) && offered.MasterId != price.Id))
        return Code::ConsumeItemMasterIdMismatch;
    if (offered.Amount != price.Amount) return Code::ConsumeItemAmountMismatch;
    if (terms.Limit > 0 && character.Purchases.Of(KeyOf(terms, row)) >= terms.Limit)
        return Code::ReachedPaymentCount;
    Grants grants(hero);
    // A lack of tickets, currency 3, is answered with 1003.
    if (!grants.CanPay(price)) return Lacking<Code>(price);

    // Payment, count, goods and receipt belong to one change, so they must stay together in this
    // block.
    const bool isSaved = hero.Change([&] {
        grants.Pay(price);
        ++character.Purchases[KeyOf(terms, row)];
        ShopReceipt receipt{shop.Id, row.ID, {}, Now()};
        for (const Outcome& outcome : grants.Grant(ObtainedReason::Shop, GoodsOf(row)))
            receipt.ReceiptItems.push_back(ReceiptOf(outcome));
        Remember(character.ShopReceipts, receipt);
    });
    if (!isSaved) return Code::Failure;
    // The hero is told only after the change has succeeded.
    grants.Tell(hero);
    left = {row.ResourcesKind, MasterIdOf(price), grants.Held(price)};
    return Code::Success;
}

// The record is built after Buy, so it already counts this purchase. A content that no shop sells
// comes back with nothing but its id.
void Purchase(Hero& hero, int64_t contentId, const ShopConsumedResource& offered, ShopResultCode& result,
              std::optional<ShopConsumedResource>& left, ShopContent& content) {
    const ContentRow* row = RowOf(Rows().ShopContentTable, contentId);
    const Menus::Shop* shop = row ? SellerOf(hero.Servers.Menus, *row) : nullptr;
    result = shop ? Buy(hero, *shop, *row, offered, left) : ShopResultCode::Failure;
    content = shop ? RecordOf(hero.Character, *shop, *row) : ShopContent{.MasterShopContentId = contentId};
}

// Contents out of schedule are left out, while stopped ones stay in the list and carry their stop
// record.
ShopContentListResultCode ListContents(const Character& character, const Menus::Shop* shop,
                                       std::vector<ShopContent>& contents) {
    using Code = ShopContentListResultCode;
    if (!shop) return Code::Failure;
    if (!shop->IsInSchedule()) return Code::OutOfEventSchedule;
    if (shop->Stopped) return Code::ContentStopShop;
    for (const ContentRow& row : Rows().ShopContentTable->items) {
        if (shop->Sells(row.ContentGroupId) && TermsOf(*shop, row).IsInSchedule())
            contents.push_back(RecordOf(character, *shop, row));
    }
    return Code::Success;
}

}

void AnswerShop(Servers& servers) {
    const Menus& menus = servers.Menus;
    servers.Api.Answer<ShopList>([&menus](Character&, const auto&, auto& answer) {
        for (const Menus::Shop& shop : menus.Shops)
            answer.Shops->push_back({shop.Id, shop.ScheduleRecord(), shop.StopRecord()});
    });
    // An unknown shop id becomes a null shop, which ListContents answers with Failure.
    servers.Api.Answer<ShopContentList>([&menus](Character& character, const auto& asked, auto& answer) {
        answer.ResultCode = ListContents(
            character, FirstWith(menus.Shops, &Menus::Shop::Id, asked.MasterShopId), *answer.ShopContents);
    });
    servers.Game.Shop->SendShopContentPurchaseRequest.Serve(Purchase);
    servers.Game.Shop->SendShopHistoryListRequest.Serve(
        [](Hero& hero, std::vector<ShopReceipt>& receipts) { receipts = hero.Character.ShopReceipts; });
}

}
