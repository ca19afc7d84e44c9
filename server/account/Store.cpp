/*
 * Lists products, keeps the month of birth with its monthly limit, takes orders and delivers them
 * against receipts. An order passes two requests: /purchase/orders/identifier checks sale, count
 * and limit and stores it undelivered, then /purchase/orders checks the receipt and hands out the
 * points and gifts. DeliveredAt ties these together: it tells a first receipt from a repeated one,
 * and both the monthly total and the count of purchases are reckoned from it.
 */
#include <algorithm>

#include "account/sdk/purchase/PurchaseRecords.h"
#include "network/http/AccountEndpoints.h"
#include "platform/core/Format.h"
#include "platform/frame/Clock.h"
#include "server/Secrets.h"
#include "server/Subjects.h"
#include "server/account/LinkHttp.h"
#include "server/belongings/Character.h"
#include "server/content/Menus.h"

// The purchase server. An order is saved before its id is answered, and its delivery is one write with the
// goods: whatever is cut off when, a receipt that comes again gives nothing twice.
namespace Server {

using namespace Link;
using namespace Platform;
using QuelorLink::PointEntry;
using QuelorLink::PurchaseRestriction;
using Order = LinkAccount::Order;

namespace {

// NoLimit is also what an adult's restriction carries as limit and as balance.
constexpr int32_t AdultAge = 20, NoLimit = -1;
constexpr int64_t BonusIconId = 1;

// Sorted by age, as the first group whose BelowAge is above the age is taken: 15 gives under_16,
// 16 gives under_20 and 20 gives adult. The last entry catches everybody, so the search in
// RestrictionOf can't come up empty.
constexpr struct {
    int32_t BelowAge;
    const char* Name;
    int32_t Limit;  // yen a month
} AgeGroups[] = {{16, "under_16", 5'000}, {AdultAge, "under_20", 20'000}, {INT32_MAX, "adult", NoLimit}};

// Without an account the defaults are answered as they stand; StatusOf fills in the rest.
struct Status {
    bool enabled = true, child = false;
    std::optional<PurchaseRestriction> restrictions;
    FIELDS(enabled, child, restrictions);
};

struct LimitExceeded {
    std::string error = "purchase/limit_exceeded", error_description = "This is more than the month allows";
    PurchaseRestriction restrictions;
    FIELDS(error, error_description, restrictions);
};

// Serves two answers: a balance request fills only the balance, a receipt fills everything.
struct Delivered {
    std::optional<std::string> result, game_info, world_name;
    std::optional<PointEntry> point;
    std::vector<PointEntry> balance;
    FIELDS(result, game_info, world_name, point, balance);
};

// The one thing read from the text that the client sends with an order: who gets the bonus items.
struct GameInfo {
    std::string character_id;
    FIELDS(character_id);
};

// Months begin at midnight in Japan, wherever the server runs.
CalendarTime Today() { return Clock::JapanTime(Clock::UtcMilliseconds()); }

// Only year and month are known, so a year is added on the first of the birth month. Born in May
// 2008: 15 in April 2024 (2024 - 2008 - 1), 16 from 1 May. Needs a birth year; callers check that
// first.
int32_t AgeOf(const LinkAccount& link) {
    return Today().Year - link.BirthYear - (Today().Month < link.BirthMonth ? 1 : 0);
}

PurchaseRestriction RestrictionOf(const LinkAccount& link) {
    const CalendarTime today = Today();
    const auto& group =
        *std::ranges::find_if(AgeGroups, [&](const auto& g) { return AgeOf(link) < g.BelowAge; });
    int32_t total = 0;
    for (const Order& order : link.Orders) {
        // An order that isn't delivered has 0, which falls in January 1970 and so doesn't count.
        // The price is the one stored with the order, whatever the menu says now.
        const CalendarTime at = Clock::JapanTime(order.DeliveredAt);
        if (at.Year == today.Year && at.Month == today.Month) total += int32_t(order.Price);
    }
    return {group.Name, group.Limit, total,
            group.Limit == NoLimit ? NoLimit : std::max(group.Limit - total, 0),
            Format("{0}-{1:D2}-01T00:00:00+09:00", today.Year + today.Month / 12, today.Month % 12 + 1)};
}

PointEntry Points(int64_t points, bool isFree) {
    return {int32_t(points), "tovanel_wallet", "RozizIvuvo", isFree};
}

std::vector<PointEntry> BalanceOf(const Account& account) {
    return {Points(account.Wallet.HardPoint, false), Points(account.Wallet.SoftPoint, true)};
}

int64_t TimesBought(const Account& account, const Menus::Product& product) {
    return std::ranges::count_if(account.Link.Orders, [&](const Order& order) {
        // Only what was delivered since the present round began, so the count starts over with
        // each round.
        return order.DeliveredAt > product.RoundStart() && order.ProductId == product.Id;
    });
}

// Null when the menu no longer has the product, which can happen to an order made earlier.
const Menus::Product* FindProduct(const Menus& menus, const std::string& id) {
    return FirstWith(menus.Products, &Menus::Product::Id, id);
}

HttpAnswer NoBirthDate() {
    return Refusal("purchase/birth_date_not_registered", "No birth date has been given");
}

HttpAnswer StatusOf(const Account& account, const Asked&) {
    if (!account.Link.BirthYear) return NoBirthDate();
    return Answer(
        Status{.child = AgeOf(account.Link) < AdultAge, .restrictions = RestrictionOf(account.Link)});
}

void AnswerProducts(Servers& servers) {
    servers.Api.Answer<Network::PurchaseProductList>([&](Character& character, const auto&, auto& answer) {
        const Account& account = Need(servers.Accounts.OfCharacter(character.Id));
        for (const Menus::Product& offer : servers.Menus.Products) {
            Types::Product product{.Id = offer.Id,
                                   .Name = offer.Name,
                                   .Description = offer.Description,
                                   .Price = offer.Price,
                                   .Order = std::ssize(*answer.Products),
                                   .IconVisualKitId = offer.Icon,
                                   .RozizIvuvo = {offer.Paid, offer.Free},
                                   .ContentStop = offer.StopRecord()};
            if (const auto schedule = offer.ScheduleRecord())
                product.SalesTerm = {schedule->StartAt, schedule->EndAt};
            // A limit of 0 means none, and then no count is sent.
            if (offer.Limit)
                product.PurchaseCountLimit = {.Count = TimesBought(account, offer), .MaxCount = offer.Limit};
            // Set before the loop, which writes through it. Without bonus items neither of the two
            // happens.
            if (!offer.Bonus.empty()) product.PurchaseBonus = {.IconVisualKitId = BonusIconId};
            for (const Item& item : offer.Bonus)
                product.PurchaseBonus->Items.push_back({item.Category, item.Id, item.Amount});
            answer.Products->push_back(std::move(product));
        }
    });

    // For the store of this machine.
    servers.Http.Handle("/store/products", [&](const HttpRequest&) {
        std::vector<QuelorLink::ProductInfo> products;
        for (const Menus::Product& offer : servers.Menus.Products) {
            products.push_back({offer.Id, offer.Name, Format("{0:N0}円", offer.Price),
                                offer.Price * QuelorLink::ProductInfo::MicrosOfOne, offer.Description});
        }
        return Answer(products);
    });
}

void AnswerAges(Servers& servers) {
    ForAnybody(servers, "/purchase/status", [](const Asked&) { return Answer(Status{}); });
    // Both paths give the same answer, which holds the child flag as well as the restrictions.
    ForAccount(servers, "/purchase/account_status", &StatusOf);
    ForAccount(servers, "/purchase/ages/child", &StatusOf);

    ForAccount(servers, "/purchase/ages/birth_date", [](const Account& account, const Asked&) {
        if (!account.Link.BirthYear) return NoBirthDate();
        return Texts(
            {{"birth_date", Format("{0:D4}-{1:D2}-01", account.Link.BirthYear, account.Link.BirthMonth)}});
    });

    ForAccount(servers, "/purchase/ages", [&](Account& account, const Asked& asked) {
        // Once, or a child would simply grow up.
        if (account.Link.BirthYear) return StatusOf(account, asked);
        if (asked.year < 1900 || asked.year > Today().Year || asked.month < 1 || asked.month > 12)
            return Refusal("invalid_request", "This is no month of birth");
        const bool saved = servers.Accounts.Change(account, [&] {
            account.Link.BirthYear = asked.year;
            account.Link.BirthMonth = asked.month;
        });
        return saved ? StatusOf(account, asked) : TryLater();
    });
}

// Meant to run inside Accounts.Change, so that the delivery mark, the points and the gifts are
// saved together.
void Deliver(Account& account, Order& order, const Menus::Product& product) {
    order.DeliveredAt = Clock::UtcMilliseconds();
    account.Wallet.HardPoint += product.Paid;
    account.Wallet.SoftPoint += product.Free;
    GameInfo info;
    FromJson(order.GameInfo, info);
    const std::shared_ptr<Character> character = account.Find(std::atoll(info.character_id.c_str()));
    // The points belong to the account and are given by now. Bonus items need a character, and
    // without one they are left out.
    if (!character) return;
    for (const Item& item : product.Bonus)
        character->Gifts.push_back({.Message = product.Name + "のおまけです。", .Item = item});
}

void AnswerOrders(Servers& servers) {
    ForAccount(servers, "/purchase/balance", [](const Account& account, const Asked&) {
        return Answer(Delivered{.balance = BalanceOf(account)});
    });

    ForAccount(servers, "/purchase/orders/identifier", [&](Account& account, const Asked& asked) {
        const Menus::Product* const product = FindProduct(servers.Menus, asked.product_id);
        // A product that was listed may have been stopped, run out of its schedule or reached its
        // limit since, so all of it is checked again when the order is made.
        if (!product || product->Stopped || !product->IsInSchedule() ||
            (product->Limit && TimesBought(account, *product) >= product->Limit))
            return Refusal("not_found", "This product is not on sale");
        if (!account.Link.BirthYear) return NoBirthDate();
        const PurchaseRestriction restriction = RestrictionOf(account.Link);
        // A price equal to the balance still passes: with 200 yen left, 200 is accepted and 201
        // refused. Adults skip this, as their balance of -1 is no amount.
        if (restriction.Limit != NoLimit && product->Price > restriction.Balance)
            return Json(ToJson(LimitExceeded{.restrictions = restriction}), 400);
        // Takes the price of this moment, which the monthly total later uses. DeliveredAt stays 0
        // until a receipt comes.
        const Order order{Secret(), product->Id, asked.game_info, asked.world_name, product->Price};
        const bool saved = servers.Accounts.Change(account, [&] { account.Link.Orders.push_back(order); });
        return saved ? Texts({{"link_order_id", order.Id}}) : TryLater();
    });

    // No limit is looked at here: it is paid. It goes to whoever ordered it, though the device may have
    // another account by now.
    ForAccount(servers, "/purchase/orders", [&](Account& asker, const Asked& asked) {
        const auto orderIn = [&](auto& orders) {
            return std::ranges::find(orders, asked.link_order_id, &Order::Id);
        };
        // Searches every account, not just the asker's; from here on the goods concern the buyer,
        // while the asker only gets the answer.
        Account* const buyer = servers.Accounts.FindIf(
            [&](const Account& a) { return orderIn(a.Link.Orders) != a.Link.Orders.end(); });
        Order* const order = buyer ? &*orderIn(buyer->Link.Orders) : nullptr;
        // A receipt is the order id, a colon and the product id, so order "ab12" for product "p1"
        // needs "ab12:p1".
        if (!order || asked.receipt != order->Id + ":" + order->ProductId)
            return Refusal("purchase/incorrect", "This is no receipt for this order");
        // Must be read before Deliver sets the time, or a first delivery would be answered with
        // "ok" instead of "created".
        const bool isNew = !order->DeliveredAt;
        const Menus::Product* const product = FindProduct(servers.Menus, order->ProductId);
        if (isNew) {
            // Only a new order needs the product. The order stays undelivered, so the same receipt
            // works once the product is back on the menu.
            if (!product) return Refusal("purchase/deferred", "This product can't be delivered now");
            if (!servers.Accounts.Change(*buyer, [&] { Deliver(*buyer, *order, *product); }))
                return TryLater();
            // Only once the delivery is saved, and to the buyer, whose wallet has changed.
            servers.TellBalance(*buyer);
        }
        // A repeated receipt gets the same details without a second delivery; if its product has
        // left the menu, the points are shown as 0. The balance is the asker's own, which stays as
        // it was when somebody else is the buyer.
        return Answer(Delivered{isNew ? "created" : "ok", order->GameInfo, order->WorldName,
                                Points(product ? product->Paid : 0, false), BalanceOf(asker)});
    });
}

}

void AnswerStore(Servers& servers) {
    AnswerProducts(servers);
    AnswerAges(servers);
    AnswerOrders(servers);
}

}
