/*
 * Tests buying, restoring and counting points in the store. OpenStore logs in, initializes the
 * store and states an age, and then the tests cut requests short, delay them or replace their
 * answers. A purchase has to be credited exactly once and must stay in the store until the server
 * has settled it. Balances, restored products and ForceConsume show where a purchase has ended up.
 */
#include "account/PurchaseUtil.h"
#include "data/events/DialogEvents.h"
#include "foundation/EventBus.h"
#include "platform/frame/Clock.h"
#include "platform/system/Files.h"
#include "platform/system/Folders.h"
#include "server/content/Menus.h"
#include "tests/account/LinkTest.h"
#include "tests/data/LogLines.h"

using namespace Platform;
using namespace QuelorLink;
using Tovanel::Events::DialogEvent;
using Code = LinkPurchaseResultCode;

namespace {

struct Purchases : LinkTest {
    static LinkPurchase& Store() { return LinkPurchase::Get(); }

    // The player agrees to whatever the store asks.
    void OpenStore(int age = 30, LinkContext context = {}) {
        // The last button of a dialog is taken as consent. The handler is set before the store
        // opens, so that it catches dialogs from the start.
        Foundation::EventBus::Subscribe<DialogEvent>([](DialogEvent& dialog) {
            dialog.OnClick(dialog.MasterButtonIds.back());
            return true;
        });
        Initialize(std::move(context));
        Login();
        ASSERT_TRUE(Await(Store().PurchaseInitialize()).IsSuccess());
        // The birth month is January, so the given age is reached in whatever month the test runs.
        Await(Store().InputAge(Clock::JapanTime(Clock::UtcMilliseconds()).Year - age, 1));
    }

    BuyProductAnswer Buy(const char* productId) { return Await(Store().BuyProduct(productId, "info", "")); }
    MixedPoints Points() {
        return Await(Store().ShowBalance()).Balance->GetPoints("RozizIvuvo", "tovanel_wallet");
    }
};

}

// For wallet A this gives 100 paid points, and the 30 free ones count although they lie in wallet
// B. The 50 paid points of B do not.
TEST(Balance, CountsPaidPointsOfOneWalletAndFreeOnesOfAll) {
    const Balance balance{
        {{100, "A", "gem", false}, {30, "B", "gem", true}, {50, "B", "gem", false}, {7, "A", "coin", false}}};
    EXPECT_EQ(balance.GetPoints("gem", "A"), (MixedPoints{100, 30}));
    // A negative paid amount counts as nothing, so 3 points can be used, not -2.
    EXPECT_EQ((MixedPoints{-5, 3}).ConsumablePoints(), 3);
    // The sum wraps around in 32 bits.
    EXPECT_EQ((MixedPoints{INT32_MAX, 1}).TotalPoints(), INT32_MIN);
}

// One purchase loses its receipt on the way, and another is interrupted by the end of the game.
// Both have to arrive once after the restart.
TEST_F(Purchases, OneIsDeliveredOnceWhereverItIsCutOff) {
    const LogLines log;
    const std::string purchases = Folders::Data() + "/store/purchases.json";
    ASSERT_TRUE(Files::WriteAll(purchases, "[]")) << "as the first versions of the game have left it";
    OpenStore();
    LinkSystem::SetDebugEnabled(true);
    LinkSystem::SetLogAPIEnabled(true);
    const BuyProductAnswer bought = Buy("gems2");
    EXPECT_TRUE(bought.Result.IsSuccess() && !bought.IsAlreadyDelivered);
    EXPECT_EQ(bought.GameInfo, "info");
    EXPECT_EQ(Points(), (MixedPoints{2000, 200}));
    EXPECT_EQ(log.Text().find(":gems2"), std::string::npos) << "the receipt";

    // The receipt never arrives; then it does, but the game ends before the answer.
    servers->Tell("/purchase/orders hang-up\n/purchase/orders/identifier late 0");
    EXPECT_EQ(Buy("gems2").Result.Code(), Code::SendReceiptFailed);
    // The connection still hangs up, so the restore fails as well and names the product.
    EXPECT_EQ(Await(Store().RestoreProducts()).FailedPurchases, std::vector<std::string>{"gems2"});
    // A product with an unsettled purchase can't be bought again.
    EXPECT_EQ(Buy("gems2").Result.Code(), Code::MultipleBuyRequestRefused);
    // The answer takes 5 seconds and the game ends after 2, so the server may have credited what
    // the client never heard of.
    servers->Tell("/purchase/orders late 5");
    Store().BuyProduct("gems1", "", "");
    Pass(2);
    RestartGame();
    RestartServers();
    // The restore must also work when this file is broken.
    ASSERT_TRUE(Files::WriteAll(purchases, "cut short"));

    OpenStore();
    const RestoreProductsAnswer restored = Await(Store().RestoreProducts());
    EXPECT_TRUE(restored.Result.IsSuccess());
    EXPECT_EQ(restored.SucceededPurchases.size(), 2u);
    // Two purchases of gems2 give 4000 and 400, and gems1 adds the other 480 and 20.
    EXPECT_EQ(Points(), (MixedPoints{4480, 420}));
    // With the balance delayed, the restore is still running after a second, but it must no longer
    // block a purchase.
    servers->Tell("/purchase/balance late 5");
    const auto again = Store().RestoreProducts();
    Pass(1);
    EXPECT_TRUE(Buy("gems2").Result.IsSuccess()) << "only the balance is still asked for";
    EXPECT_TRUE(Await(again).SucceededPurchases.empty());
}

TEST_F(Purchases, WhatIsPaidArrivesHoweverManyOrdersNobodyHasPaidSince) {
    OpenStore();
    servers->Tell("/purchase/orders hang-up\n/purchase/orders/identifier late 0");
    EXPECT_EQ(Buy("gems2").Result.Code(), Code::SendReceiptFailed);
    // From here on the servers answer normally again.
    servers->Forget();
    // A hundred orders that are never paid must not push out the paid one from before.
    for (int i = 0; i < 100; ++i) {
        const auto ordered =
            Await(LinkWebAPI(*LinkSystem::Config())
                      .Send(LinkAPI::Post, "/purchase/orders/identifier",
                            {{"link_session_token", Auth().GetLinkSessionToken()}, {"product_id", "gems2"}}));
        ASSERT_TRUE(ordered.Result.IsSuccess());
    }
    EXPECT_TRUE(Await(Store().RestoreProducts()).Result.IsSuccess());
    EXPECT_EQ(Points(), (MixedPoints{2000, 200}));
}

// Initialize runs while a balance is still on its way. The caller still gets that balance, but no
// total may be left for a new subscriber.
TEST_F(Purchases, TheTotalOfOneAccountIsNotTheNextOnesHoweverLateItIsTold) {
    using namespace App;
    OpenStore();
    PurchaseUtil::SetTotalPoint(300);
    servers->Tell("/purchase/balance late 1");
    const auto late = PurchaseUtil::GetBalance();
    Tasks::Start([]() -> Routine<> { co_await PurchaseUtil::Initialize(); }());
    EXPECT_TRUE(Await(late).Balance);
    EXPECT_EQ(PurchaseUtil::SubscribeUpdateBalance([](auto&) { return true; }, true), std::nullopt);
}

TEST_F(Purchases, AMinorMeetsTheLimitOfTheMonthAndCannotGrowUpAtWill) {
    OpenStore(12);
    // Stating an earlier year of birth later on does not lift the restriction.
    EXPECT_TRUE(Await(Store().InputAge(1970, 1)).IsChild);
    // Each purchase counts 2000. Two make 4000, and a third would make 6000, above the limit of
    // 5000.
    EXPECT_TRUE(Buy("gems2").Result.IsSuccess() && Buy("gems2").Result.IsSuccess());
    const BuyProductAnswer refused = Buy("gems2");
    ASSERT_EQ(refused.Result.Code(), Code::PurchaseLimitExceeded);
    EXPECT_EQ(std::pair(refused.Restrictions->Total, refused.Restrictions->Limit), std::pair(4000, 5000));
    // The clock moves to the moment at which the restriction itself says that it ends.
    Clock::SetUtcMilliseconds(Clock::FromCalendar(refused.Restrictions->ResetAt()));
    EXPECT_TRUE(Buy("gems2").Result.IsSuccess());
    EXPECT_EQ(Await(Store().RequestBirthDate()).Month, 1);
}

// The sale can be bought up to its limit and is then not found. Moving the clock to the end of its
// schedule opens the next round, and the schedule is read anew each time.
TEST_F(Purchases, AWeeklySaleBeginsAnewWithItsWeek) {
    OpenStore();
    const Server::Menus::Product& sale = servers->Menus.Products[0];
    for (int week = 0; week < 2; ++week) {
        for (int64_t i = 0; i < sale.Limit; ++i) EXPECT_TRUE(Buy("gems1").Result.IsSuccess());
        EXPECT_EQ(Buy("gems1").Result.Code(), Code::NotFound);
        Clock::SetUtcMilliseconds(sale.ScheduleRecord()->EndAt);
    }
}

// The last member says whether the purchase is still in the store after the answer. Success and a
// failed delivery settle it, while other errors and an unclear result leave it there.
TEST_F(Purchases, OnlyWhatTheServerHasSettledIsConsumed) {
    const struct {
        int status;
        const char* body;
        Code code;
        bool staysInStore;
    } cases[] = {
        {400, R"({"error":"purchase/deliver_failed"})", Code::DeliverFailed, false},
        {400, R"({"error":"purchase/already_judged"})", Code::IncorrectReceipt, true},
        {400, R"({"error":"purchase/disabled"})", Code::PurchaseDeferred, true},
        {200, R"({"result":"perhaps"})", Code::SendReceiptFailed, true},
        {200, R"({"result":"OK"})", Code::Success, false},
    };
    OpenStore();
    LinkSystem::SetDebugEnabled(true);
    for (const auto& c : cases) {
        AnswerWith("/purchase/orders", c.status, c.body);
        EXPECT_EQ(Buy("gems2").Result.Code(), c.code) << c.body;
        // ForceConsume both shows what was left and removes it, so the next case begins with an
        // empty store.
        EXPECT_EQ(!Await(Store().ForceConsume()).ProductIds.empty(), c.staysInStore) << c.body;
    }
    EXPECT_EQ(Buy("nothing").Result.Code(), Code::NotFound);

    // An error 500 leaves the purchase in the store. The restore then gets a final refusal,
    // reports the product as failed and consumes it.
    AnswerWith("/purchase/orders", 500, "");
    Buy("gems2");
    AnswerWith("/purchase/orders", cases[0].status, cases[0].body);
    const RestoreProductsAnswer lost = Await(Store().RestoreProducts());
    EXPECT_EQ(lost.Result.Code(), Code::DeliverFailed) << "nothing was restored";
    EXPECT_EQ(lost.FailedPurchases, std::vector<std::string>{"gems2"});
    EXPECT_TRUE(Await(Store().ForceConsume()).ProductIds.empty());
}

// The exception from the restore must release the lock, or the purchase after it would meet a
// conflict instead of its own failure.
TEST_F(Purchases, OneRunsAtATimeAndAStoreThatThrowsLocksNothing) {
    struct BrokenStore : LinkPurchaseBridge {
        Answered Initialize(const LinkConfig&) override { return AtOnce(LinkBridgeResult::Success()); }
        Answered StoreRestore() override { throw LinkInternalException("broken"); }
    };
    OpenStore(30, {.PurchaseBridge = std::make_shared<BrokenStore>()});
    EXPECT_EQ(Await(Store().RestoreProducts()).Result.Code(), Code::LaunchStoreRestoreFailed);
    const auto first = Store().BuyProduct("gems2", "", "");
    // The result is read without a step in between, so the conflict has to be answered at once.
    EXPECT_EQ(Store().RestoreProducts().Result().Result.Code(), Code::ProcessConflicted);
    EXPECT_EQ(Await(first).Result.Code(), Code::LaunchStorePurchaseFailed);
    EXPECT_EQ(Await(Store().CheckPurchaseAvailable()).Result.Code(),
              LinkPurchaseAvailableResultCode::ClientDisabled);
}

// The plain bridge refuses immediately. Restoring needs an initialized store, whereas the balance
// needs a session.
TEST_F(Purchases, ADeviceWithoutAStoreSellsNothing) {
    Initialize({.PurchaseBridge = std::make_shared<LinkPurchaseBridge>()});
    EXPECT_EQ(Store().PurchaseInitialize().Result().Detail(), "not implemented");
    EXPECT_THROW(Store().RestoreProducts(), LinkPurchaseNotInitializedException);
    EXPECT_THROW(Store().ShowBalance(), LinkSessionTokenNotFoundException);
}
