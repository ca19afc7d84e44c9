/*
 * Checks the forecast of weapon growth as a plain function, then the currency engine through its
 * mediators. The Currencies fixture writes each currency notice into one string, so a test can
 * compare amounts and their order at once. The server's side is played by the tests, which answer
 * loads, payments and build-ups, sometimes late. The last test joins both halves: a forecast is
 * sent as a request, and its outcome becomes the start of the next forecast.
 */
#include "account/PurchaseUtil.h"
#include "features/equipment/WeaponGrowth.h"
#include "tests/features/belongings/Belongings.h"
#include "world/ecs/sequencers/GuildCoinBagSequencer.h"
#include "world/ecs/sequencers/TicketBagSequencer.h"
#include "world/mediators/currency/GuildCoinBagMediator.h"
#include "world/mediators/currency/PlayerCurrencyBagMediator.h"
#include "world/mediators/currency/PlayerCurrencyOperationMediator.h"
#include "world/mediators/currency/RozizIvuvoBagMediator.h"
#include "world/mediators/currency/TicketBagMediator.h"
#include "world/mediators/equipment/WeaponBagMediator.h"

using namespace Types;
using namespace World;

namespace {

using Predictions = std::vector<PredictConsumeExperienceResult>;

// Experience counts from zero within each level: 100 points lead from 1 to 2, and 200 more from 2
// to 3. The last level asks for nothing.
const std::vector<Data::ItemGrowthParameter> Levels = {
    {.Level = 1, .RequiredExperiencePoint = 100}, {.Level = 2, .RequiredExperiencePoint = 200}, {.Level = 3}};

// Both engines are started because a build-up spends a currency on a weapon. The listener is added
// in the constructor, before a test body can cause a notice.
struct Currencies : Belongings {
    Currencies() {
        Begin({EngineId::CurrencyBagEngine, EngineId::WeaponBagEngine});
        Screens().NotifyCurrencyItemHandler +=
            [this](ItemCategory category, int32_t masterId, int64_t num, auto...) {
                told += Format("{0} {1}: {2}, ", category, masterId, num);
            };
    }

    PlayerCurrencyBagMediator& Screens() { return Get<PlayerCurrencyBagMediator>(); }
    // Gives only the amount. A masterId of -1 is for currencies that have no kinds.
    int64_t Held(ItemCategory category, int32_t masterId = -1) {
        return AnswerTo(Screens().RequestPlayerCurrencyItem, category, masterId).Value();
    }

    // Grows until a test clears it, as "category masterId: amount, " for each notice.
    std::string told;
};

}

// Each result holds the pieces used, the level, the experience within it, the points that level
// needs and whether it is the last. Entry 0 is the state before any piece is spent.
TEST(WeaponGrowth, RisesOneLevelAPieceAtMostAndEndsAtTheLast) {
    // From 50 points with 120 a piece: 170 passes 100 and leaves 70 at level 2, then 190, then 310
    // passes 200 and ends at level 3 with 0. The list stops there, so even INT64_MAX pieces give
    // four entries.
    const Predictions slowly = {{0, 1, 50, 100}, {1, 2, 70, 200}, {2, 2, 190, 200}, {3, 3, 0, 200, true}};
    const struct {
        int32_t level;
        int64_t perPiece, pieces;
        Predictions expected;
        int64_t held = 50;
    } cases[] = {
        {1, 120, 3, slowly},
        {1, 120, INT64_MAX, slowly},
        {1, 120, 1, {slowly[0], slowly[1]}},
        {1, 1000, 3, {{0, 1, 50, 100}, {1, 2, 950, 200}, {2, 3, 0, 200, true}}},
        {1, 0, INT64_MAX, {slowly[0]}},
        {1, 10, 2, {{0, 2, 150, 200}, {1, 2, 160, 200}, {2, 2, 170, 200}}, 250},
        {2, 10, 5, {{0, 3, 0, 200, true}, {1, 3, 0, 200, true}}, 200},
        {3, 120, 3, {}},
        {3, 120, 0, {{0, 3, 50, 0, true}}},
        {-5, 120, 0, {{0, -5, 50, 100}}},
    };
    // With 1000 a piece, the first one leaves 950 at level 2, although 200 would do for the next
    // level: a piece lifts one level at most. Pieces worth nothing give only entry 0. Held points
    // above the need count without a piece, so 250 at level 1 begins as 150 at level 2.
    for (const auto& c : cases) {
        EXPECT_EQ(PredictGrowth(Levels, c.level, c.held, c.perPiece, c.pieces), c.expected)
            << c.level << " with " << c.held << ", " << c.pieces << " of " << c.perPiece;
    }
}

TEST_F(Currencies, EachIsLoadedOnceAndWhatIsNotHeldCountsNothing) {
    auto& request = Get<TicketBagMediator>().RequestTicketBag;
    // The server's code must reach the asker unchanged, and the next question must try the load
    // again.
    Refuses(request, 5);
    EXPECT_EQ(AnswerTo(Screens().RequestPlayerCurrencyItem, ItemCategory::Ticket, 1).Error(), 5);
    const auto loads = Grants(request, std::vector<Ticket>{{.MasterTicketId = 1, .Amount = 4}});
    // A ticket has only an amount, so the other two values are -1.
    EXPECT_EQ(*AnswerTo(Screens().RequestPlayerCurrencyItem, ItemCategory::Ticket, 1), std::tuple(4, -1, -1));
    // A ticket that is not in the loaded bag counts as 0 and causes no second load.
    EXPECT_EQ(Held(ItemCategory::Ticket, 2), 0);
    EXPECT_EQ(*loads, 1);
    EXPECT_EQ(Held(ItemCategory::Job), 0);
    EXPECT_TRUE(Logged("Unimplemented : Job"));
}

// For each currency two loads are under way. The first brings 5, a notice raises it to 7, and the
// second load, still saying 5, must not take it back.
TEST_F(Currencies, ALateLoadDoesNotUndoWhatHasComeSince) {
    auto& coins = Get<GuildCoinBagMediator>();
    auto& tickets = Get<TicketBagMediator>();
    auto& materials = Get<ExperienceMaterialBagMediator>();
    // Each entry is one load with its answer already bound, to be run when the test chooses.
    std::vector<Delegate<void()>> loads;
    coins.RequestGuildCoinBag = [&](GuildCoinBagResponse success, auto) {
        loads.push_back([=] { success(5, 0, 0); });
    };
    tickets.RequestTicketBag = [&](TicketBagResponse success, auto) {
        loads.push_back([=] { success({{.MasterTicketId = 1, .Amount = 5}}); });
    };
    materials.RequestExperienceMaterialBag = [&](ExperienceMaterialBagResponse success, auto) {
        loads.push_back([=] { success({{.MasterExperienceMaterialId = 1, .Amount = 5}}); });
    };
    for (const ItemCategory kind :
         {ItemCategory::GuildCoin, ItemCategory::Ticket, ItemCategory::ExperienceMaterial}) {
        auto first = Ask(Screens().RequestPlayerCurrencyItem, kind, 1);
        auto second = Ask(Screens().RequestPlayerCurrencyItem, kind, 1);
        loads.at(0)();
        EXPECT_EQ(std::get<0>(*first.Result()), 5);
        EXPECT_EQ(std::get<0>(*second.Result()), 5);
        // All three notices are raised in each round, so tickets and materials are told 7 before
        // their own first load. That load still counts, which is why the next round expects 5
        // again.
        coins.NotifyObtainGuildCoin.Raise(7);
        tickets.NotifyObtainTicket.Raise({.MasterTicketId = 1, .Amount = 7});
        materials.NotifyObtainExperienceMaterial.Raise({.MasterExperienceMaterialId = 1, .Amount = 7});
        loads.at(1)();
        EXPECT_EQ(Held(kind, 1), 7) << NameOf(kind);
        // Empties the list so that at(0) and at(1) are the loads of the next currency.
        loads.clear();
    }
}

// The grant gives the coins held, how many of them expire, and when. Expiry is told only once that
// time has passed, and the next question then loads the coins anew.
TEST_F(Currencies, ExpiredCoinsAreToldExactlyAndLoadedAnew) {
    auto& request = Get<GuildCoinBagMediator>().RequestGuildCoinBag;
    // The sum is odd and above 2^24, so a detour through float would round it.
    Grants(request, 20'000'001, 120, ServerNow() + 5000);
    EXPECT_EQ(Held(ItemCategory::GuildCoin), 20'000'001);
    Screens().NotifyPlayerCurrencyExpire(ItemCategory::GuildCoin);
    EXPECT_EQ(told, "");
    // Moves the clock past the expiry set 5000 ahead.
    Pass(6, 1);
    Screens().NotifyPlayerCurrencyExpire(ItemCategory::GuildCoin);

    Grants(request, 100, 120, 1);
    EXPECT_EQ(Held(ItemCategory::GuildCoin), 100);
    Screens().NotifyPlayerCurrencyExpire(ItemCategory::GuildCoin);
    // 20000001 less 120 is 19999881. For the second load 100 less 120 would be negative, and 0 is
    // told instead.
    EXPECT_EQ(told, "GuildCoin -1: 19999881, GuildCoin -1: 0, ");
}

// A screen that redraws when its payment is answered must find the new amount already there, so
// the notice has to come before the answer.
TEST_F(Currencies, WhatIsLeftIsToldBeforeThePayerIsAnswered) {
    Get<RozizIvuvoBagMediator>().NotifyRozizIvuvoUpdateHandler.Raise(3000);
    auto& server = Get<CurrencyOperationMediator>();
    auto& paying = Get<PlayerCurrencyOperationMediator>();
    // The answers name the price as what is left.
    server.RequestGachaDraw = [](int64_t, auto category, auto masterId, int64_t amount,
                                 GachaDrawResponse response) {
        response({}, {}, GachaConsumedItem{category, masterId, amount}, -1);
    };
    server.RequestShopContentPurchase = [](int64_t, const auto& price, ShopContentPurchaseResponse response) {
        response({}, price, {});
    };
    server.RequestFriendTeleport = [](auto, auto, auto, const auto& price, FriendTeleportResponse response) {
        response({}, {},
                 QuestAcceptanceResourceResult{price->QuestAcceptanceResourceKind, price->MasterId,
                                               price->Amount});
    };
    const auto answered = [this](const auto&...) { told += "answered; "; };
    // The server here returns the price as the rest, so 2700 is told as what is left of 3000, not
    // 300.
    paying.RequestGachaDraw(1, GachaConsumedItemCategory::RozizIvuvo, {}, 2700, answered);
    // An unknown category is logged and tells nothing, but the payer still gets an answer.
    paying.RequestGachaDraw(1, GachaConsumedItemCategory(9), {}, 1, answered);
    paying.RequestShopContentPurchase(1, {ShopResourceKind::Ticket, 2, 6}, answered);
    // A ticket price without a master id tells nothing, while guild coins below need none and are
    // told as -1.
    paying.RequestShopContentPurchase(1, {ShopResourceKind::Ticket, {}, 6}, answered);
    paying.RequestFriendTeleport(
        8, {}, {}, QuestAcceptanceResource{QuestAcceptanceResourceKind::GuildCoin, {}, 40}, answered);
    EXPECT_EQ(told,
              "RozizIvuvo -1: 3000, RozizIvuvo -1: 2700, answered; answered; Ticket 2: 6, answered; "
              "answered; GuildCoin -1: 40, answered; ");
    EXPECT_TRUE(Logged("GachaConsumedItemCategory : 9"));
    EXPECT_EQ(Held(ItemCategory::RozizIvuvo), 2700);

    // PurchaseUtil is called without the world, so it can still be used after the world's end. The
    // ended engine must not hear of it.
    EndWorld();
    told.clear();
    App::PurchaseUtil::SetTotalPoint(1);
    EXPECT_EQ(told, "");
}

// The same result goes to both sequencers. Coins have no kinds, so its MasterId of 2 shows only in
// the notice of the ticket.
TEST_F(Currencies, QuestsTellWhatTheyHaveCost) {
    const QuestContinueResourceResult left{.MasterId = 2, .Amount = 6};
    Raise<GuildCoinBagSequencer>(EngineId::QuestProgressEngine,
                                 GuildCoinBagUpdateInformation{.QuestContinueResourceResult = left},
                                 GuildCoinBagStep::QuestContinueResourceResultUpdate);
    Raise<TicketBagSequencer>(EngineId::QuestProgressEngine,
                              TicketBagUpdateInformation{.questContinueResourceResult = left},
                              TicketBagStep::QuestContinueResourceResultUpdate);
    EXPECT_EQ(told, "GuildCoin -1: 6, Ticket 2: 6, ");
}

TEST_F(Currencies, LevellingSendsWhatWasPredictedAndAStaleBagEndsThePlay) {
    using Code = WeaponExperienceMaterialConsumeResultCode;
    // The first row is weapon 1. The fixture has already begun, so the tables are loaded again
    // below to take in these rows.
    masters->WeaponTable->items[0].GrowthType = "Plain";
    masters->ItemGrowthTypeTable->items = {{1, "Plain", Levels}};
    masters->ExperienceMaterialTable->items = {{.ID = 5, .ObtainedExperiencePoint = 120}};
    masters->OnLoaded();
    auto& server = Get<ExperienceMaterialBagMediator>();
    auto& screen = Get<PlayerExperienceMaterialBagMediator>();
    Get<WeaponBagMediator>().NotifyPlayerSyncWeaponBag.Raise({WeaponOf(1)});
    server.NotifyObtainExperienceMaterial.Raise({5, 3});
    // Weapon 2 has a master row but is not in the bag, and that is not enough for a forecast.
    EXPECT_FALSE(AnswerTo(screen.RequestPredictConsumeExperienceMaterialResult, 2, 5));
    EXPECT_TRUE(Logged("Missing weapon<2>"));
    // Entry 1 is the outcome of one piece: 0 plus 120 passes 100, which gives level 2 with 20
    // points.
    const auto chosen = AnswerTo(screen.RequestPredictConsumeExperienceMaterialResult, 1, 5)->at(1);

    Refuses(server.RequestConsumeExperienceMaterial, Code::LackMaterialAmount);
    EXPECT_EQ(AnswerTo(screen.RequestPlayerConsumeExperienceMaterial, 1, 5, chosen).Error(),
              Code::LackMaterialAmount);
    // Unlike the lack of material above, a mismatch is not handed to the asker: the question stays
    // open and the error is logged.
    Refuses(server.RequestConsumeExperienceMaterial, Code::ExpectExperienceMismatch);
    EXPECT_FALSE(Ask(screen.RequestPlayerConsumeExperienceMaterial, 1, 5, chosen).Ready());
    EXPECT_TRUE(Logged("800000000"));

    // Returns the level and experience it was sent, so the weapon ends up as foretold only if the
    // request carried the forecast. Of the 3 pieces, 2 are left.
    server.RequestConsumeExperienceMaterial = [](int32_t id, int64_t experience, int32_t level,
                                                 int32_t material, int32_t amount, auto success, auto) {
        success({{.AfterWeapon = {.MasterWeaponId = id, .Level = level, .ExperiencePoint = experience}}},
                {material, 3 - amount});
    };
    EXPECT_TRUE(AnswerTo(screen.RequestPlayerConsumeExperienceMaterial, 1, 5, chosen));
    // Starts from the new state: 20 points, then 140, then 260, which passes 200 and reaches the
    // last level.
    EXPECT_EQ(*AnswerTo(screen.RequestPredictConsumeExperienceMaterialResult, 1, 5),
              (Predictions{{0, 2, 20, 200}, {1, 2, 140, 200}, {2, 3, 0, 200, true}}));
}
