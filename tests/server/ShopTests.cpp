/*
 * Plays the shop, the gacha, gifts and the login bonus through a guest's requests, and checks the
 * answers, the order of what the guest hears and what is kept. These tests share the fixture's
 * servers and a clock that is set by hand, and several alter the live menus in place before they
 * ask. The tests of files need no player: they spoil a copy of a content file, a master row or
 * menus in memory, and look for the fault in the error's text.
 */
#include <cmath>

#include "network/http/EconomyEndpoints.h"
#include "platform/core/GiveBack.h"
#include "platform/frame/Clock.h"
#include "platform/system/Json.h"
#include "server/content/Menus.h"
#include "server/content/Pictures.h"
#include "server/content/Rewards.h"
#include "server/quests/Deeds.h"
#include "server/shop/Gacha.h"
#include "tests/server/Guest.h"

using namespace Network;
using namespace Types;
using testing::EndsWith;
using testing::HasSubstr;
using testing::StartsWith;

using ServersShop = GuestTest;

namespace {

// Only the first match is replaced. A part that is not there makes find return npos and replace
// throw std::out_of_range, so a test whose pattern has gone from the file fails instead of running
// on unchanged text.
std::string Replaced(std::string text, const std::string& part, const std::string& by) {
    return text.replace(text.find(part), part.size(), by);
}

// Japan is nine hours ahead of UTC the whole year, so 18:00 there becomes 09:00 UTC.
int64_t AtInJapan(const Platform::CalendarTime& time) {
    return Platform::Clock::FromCalendar(time) - 9 * 3'600'000;
}

// The name must be that of a file in the server's data folder, since the result is dereferenced at
// once.
std::string OwnFile(const std::string& name) {
    return *Platform::Files::ReadAll(Server::DataFolder() + "/" + name);
}

}

TEST_F(ServersShop, APurchaseIsGrantedBeforeItsAnswerWhichCarriesWhatIsLeft) {
    using enum ShopResultCode;
    Guest& lina = Enter();
    // The price is taken from the server's own list, because a purchase has to name the same kind
    // and amount as the content on sale.
    const ShopConsumedResource price =
        lina.Get<ShopContentList>({lina.Id, 1}).ShopContents->at(0).ShopConsumedResource;
    const auto [result, left, content] = lina.Shop.SendShopContentPurchaseRequest(1, price);
    // Heard gives the notes in the order they came since it was last called, so this also proves
    // that the goods came before the answer.
    EXPECT_EQ(lina.Heard(), "Obtain answer");
    EXPECT_EQ(left.value().Amount, 400);
    EXPECT_EQ(content.PaymentCount, 1);

    // Closes this shop in the live menus by a schedule that is long over, which is what content 3
    // runs into below.
    servers->Menus.Shops[1].Schedule = {"2020-01-01", "2021-01-01"};
    const ShopConsumedResource gems{ShopResourceKind::RozizIvuvo, {}, 100};
    // Each case is refused for a reason of its own. The amount of -100 must count as a mismatch,
    // or a purchase would add coins, and 500 is more than the 400 coins left after the first one.
    const struct {
        int64_t content;
        ShopConsumedResource price;
        ShopResultCode result;
    } cases[] = {{999, price, Failure},
                 {1, gems, ConsumeItemMasterIdMismatch},
                 {1, {ShopResourceKind::GuildCoin, {}, -100}, ConsumeItemAmountMismatch},
                 {2, {ShopResourceKind::GuildCoin, {}, 500}, LackGuildCoin},
                 {3, {ShopResourceKind::GuildCoin, {}, 20}, OutOfEventSchedule},
                 {7, gems, LackRozizIvuvo}};
    for (const auto& c : cases) {
        const auto [code, balance, record] = lina.Shop.SendShopContentPurchaseRequest(c.content, c.price);
        EXPECT_EQ(code, c.result);
        EXPECT_FALSE(balance) << "the game would take it for the balance";
        EXPECT_EQ(record.MasterShopContentId, c.content);
    }

    // 250 pay for two purchases at 100, so the second is refused for its limit and not for want of
    // means. The 92 pieces of food leave too little room for what the purchase brings: its receipt
    // shows 3 lost.
    Stage().Give(lina.Id, ItemCategory::RozizIvuvo, 0, 250);
    Stage().Give(lina.Id, ItemCategory::Food, 1, 92);
    // Drops the notes of the two gifts, so that the next check hears the purchase alone.
    lina.Heard();
    lina.Shop.SendShopContentPurchaseRequest(7, gems);
    EXPECT_EQ(lina.Heard(), "RozizIvuvo.Update Obtain answer");
    EXPECT_EQ(std::get<0>(lina.Shop.SendShopContentPurchaseRequest(7, gems)), ReachedPaymentCount);
    // After a restart the history can only come from what was saved. It has two receipts, for
    // content 1 and content 7, as the refused purchases left none.
    Restart();
    const auto history = Enter().Shop.SendShopHistoryListRequest();
    ASSERT_EQ(history.size(), 2u);
    EXPECT_EQ(history[0].ReceiptItems.at(2).LostAmount, 3);
}

TEST_F(ServersShop, ALimitCountsInEachRoundAnew) {
    // A reference into the live menus, so the two changes below hold for the server at once.
    Server::Menus::ShopContent& terms = servers->Menus.Shops[2].Contents[0];
    terms.Schedule = {"2026-01-01", "2041-01-01"};
    terms.RoundDays = 7;
    Guest& lina = Enter();
    // Enough for two purchases at 100. The third call succeeds only if the refused one in between
    // cost nothing.
    Stage().Give(lina.Id, ItemCategory::RozizIvuvo, 0, 200);
    const auto buy = [&] {
        return std::get<0>(
            lina.Shop.SendShopContentPurchaseRequest(terms.Id, {ShopResourceKind::RozizIvuvo, {}, 100}));
    };
    EXPECT_EQ(buy(), ShopResultCode::Success);
    EXPECT_EQ(buy(), ShopResultCode::ReachedPaymentCount);
    // The record is read under the present clock and ends with the running round. Its end already
    // belongs to the next round, so the purchase at that very millisecond succeeds.
    Platform::Clock::SetUtcMilliseconds(terms.ScheduleRecord()->EndAt);
    EXPECT_EQ(buy(), ShopResultCode::Success);
}

TEST_F(ServersShop, EverythingOnSaleCanBeBought) {
    // A Saturday evening, set before the guest enters and asks for the lists. What is not on sale
    // at this moment is missing from the count at the end.
    Platform::Clock::SetUtcMilliseconds(AtInJapan({2027, 7, 10, 21}));
    Guest& lina = Enter();
    Stage().Give(lina.Id, ItemCategory::GuildCoin, 0, 100'000);
    Stage().Give(lina.Id, ItemCategory::RozizIvuvo, 0, 100'000);
    const auto shops = lina.Get<ShopList>({lina.Id});
    for (const Shop& shop : *shops.Shops) {
        const auto list = lina.Get<ShopContentList>({lina.Id, shop.MasterShopId});
        for (const ShopContent& it : *list.ShopContents)
            EXPECT_EQ(std::get<0>(lina.Shop.SendShopContentPurchaseRequest(it.MasterShopContentId,
                                                                           it.ShopConsumedResource)),
                      ShopResultCode::Success);
    }
    // Each purchase leaves one receipt, so a row of the table that no shop offers makes the
    // numbers differ.
    EXPECT_EQ(lina.Kept().ShopReceipts.size(), Server::Rows().ShopContentTable->items.size());
}

TEST_F(ServersShop, ADrawComesInOneObtainAndSpendsFreePointsFirst) {
    using enum GachaConsumedItemCategory;
    Guest& lina = Enter();
    Server::Account& account = *servers->Accounts.OfCharacter(lina.Id);
    // The draw costs 100: the 60 soft points go first, then 40 of the 80 hard ones, which leaves
    // 40 in all.
    ASSERT_TRUE(
        servers->Accounts.Change(account, [&] { account.Wallet = {.HardPoint = 80, .SoftPoint = 60}; }));
    const auto [gacha, result, left, effect] = lina.Gacha.SendDrawRequest(1, RozizIvuvo, {}, 100);
    // Only the first two notes and the last are fixed; what may come between them is left open.
    EXPECT_THAT(lina.Heard(), testing::AllOf(StartsWith("RozizIvuvo.Update Obtain"), EndsWith("answer")));
    EXPECT_EQ(left.value().Amount, 40);
    EXPECT_EQ(account.Wallet.HardPoint, 40);
    EXPECT_TRUE(effect);
    EXPECT_EQ(lina.Item.OnObtainNotification.Last().ObtainedItemSets.size(), 3u);

    const auto draw = [&](int64_t id, GachaConsumedItemCategory currency, std::optional<int64_t> ticket,
                          int64_t amount) {
        const auto answer = lina.Gacha.SendDrawRequest(id, currency, ticket, amount);
        EXPECT_TRUE(std::get<0>(answer)) << "the game reads the gacha whatever the result";
        return std::get<1>(answer);
    };
    // The 40 left do not pay for 100. The next three are refused for a wrong amount, a wrong
    // currency and a gacha that cannot be drawn.
    EXPECT_EQ(draw(1, RozizIvuvo, {}, 100), GachaResultCode::LackRozizIvuvo);
    EXPECT_EQ(draw(1, RozizIvuvo, {}, 1), GachaResultCode::ConsumeItemAmountMismatch);
    EXPECT_EQ(draw(1, GachaTicket, 2, 1), GachaResultCode::ConsumeItemMasterIdMismatch);
    EXPECT_EQ(draw(9, GuildCoin, {}, 1), GachaResultCode::Failure);
    // Four tickets for three draws: the fourth is refused while a ticket is still in hand, so it
    // is the count that stops it.
    Stage().Give(lina.Id, ItemCategory::Ticket, 1, 4);
    for (int i = 0; i < 3; ++i) EXPECT_EQ(draw(3, GachaTicket, 1, 1), GachaResultCode::Success);
    EXPECT_EQ(draw(3, GachaTicket, 1, 1), GachaResultCode::LackRemainCount);
    EXPECT_EQ(lina.Get<GachaGet>({lina.Id, 3}).Gacha->GachaPayments.at(0).RemainCount, 0);
    // Four draws have succeeded, one of gacha 1 and three of gacha 3, so index 3 is the very first
    // draw.
    EXPECT_EQ(lina.Gacha.SendHistoryListRequest().at(3).ObtainedGuildCoin, 50) << "the oldest last";

    // With the 40 from before this makes 340. After one draw 190 remain, enough for another, so
    // the refusal comes from the limit, and the draw a week later can still be paid.
    Stage().Give(lina.Id, ItemCategory::RozizIvuvo, 0, 300);
    EXPECT_EQ(draw(4, RozizIvuvo, {}, 150), GachaResultCode::Success);
    EXPECT_EQ(draw(4, RozizIvuvo, {}, 150), GachaResultCode::LackRemainCount);
    Platform::Clock::SetUtcMilliseconds(Server::Now() + 7 * int64_t(86'400'000));
    EXPECT_EQ(draw(4, RozizIvuvo, {}, 150), GachaResultCode::Success) << "its next round has begun";
}

TEST_F(ServersShop, OffersAndTickersKeepToTheirDaysAndHoursForYears) {
    // The hours run past midnight, and the time after it belongs to the evening before.
    const Server::Menus::Offer offer{.Schedule = {{"2026-01-01", "2041-01-01"}},
                                     .Days = {DayOfWeek::Saturday, DayOfWeek::Sunday},
                                     .Hours = {{"18:00", "02:00"}}};
    // 1 August 2026 is a Saturday. Monday at 1:00 is therefore still open, as the end of Sunday's
    // evening, while Monday at 19:00 is closed. The Saturday in December 2025 lies before the
    // schedule.
    const struct {
        Platform::CalendarTime time;
        bool isOpen;
    } cases[] = {{{2026, 8, 1, 17, 59}, false}, {{2026, 8, 1, 18}, true}, {{2026, 8, 2, 1, 59}, true},
                 {{2026, 8, 2, 2, 1}, false},   {{2026, 8, 3, 1}, true},  {{2026, 8, 3, 19}, false},
                 {{2025, 12, 27, 19}, false},   {{2040, 6, 9, 19}, true}};
    for (const auto& [time, isOpen] : cases) {
        Platform::Clock::SetUtcMilliseconds(AtInJapan(time));
        EXPECT_EQ(offer.IsInSchedule(), isOpen) << time.Month << "/" << time.Day << " " << time.Hour;
    }

    servers->Menus.Telops = {{.Id = 1, .From = "2026-01-01", .Seconds = 60},
                             {.Id = 2, .From = "2026-01-01", .Hours = {{"18:00", "18:01"}}, .Urgent = true}};
    // Ten minutes before the urgent ticker's only minute: the list must name it in advance, with
    // the moment at which it starts.
    Platform::Clock::SetUtcMilliseconds(AtInJapan({2026, 8, 1, 17, 50}));
    const auto telops = *Enter().Get<TelopArticleList>({}).TelopArticles;
    ASSERT_EQ(telops.size(), 2u);
    EXPECT_EQ(telops[1].PublishedAt, AtInJapan({2026, 8, 1, 18})) << "it cuts in while the player plays";
    EXPECT_EQ(telops[1].Priority, TelopPriority::Realtime);
}

TEST_F(ServersShop, RollsFollowThePageOfRates) {
    const auto rates = *Enter().Get<GachaProbabilityList>({1}).GachaRarityProbabilities;
    constexpr int draws = 50'000;
    std::map<int64_t, int> counts;
    // Rolls with the very rates that the page shows, so a difference between the two cannot hide.
    for (int i = 0; i < draws; ++i) ++counts[Server::RollWeapon(rates)];
    for (const GachaRarityProbability& rarity : rates) {
        for (const GachaItemProbability& weapon : rarity.GachaItemProbabilities) {
            const double expected = double(weapon.Probability) * draws / 1e6;
            // The rates are parts of a million, and the spread of a count is about the root of its
            // expected value. A rate of 10,000 gives 500 of 50,000 draws and may miss by 4 × √500,
            // about 89. A weapon never rolled counts as 0.
            EXPECT_NEAR(counts[weapon.MasterItemId], expected, 4 * std::sqrt(expected))
                << weapon.MasterItemId;
        }
    }
}

TEST_F(ServersShop, AGiftComesOnceAndTheLoginBonusOnceADay) {
    Guest& lina = Enter();
    EXPECT_TRUE(lina.Get<GiftBoxCheck>({lina.Id}).GiftExists);
    // The answer tells whether a gift is still waiting. The first request takes the only one and
    // the second finds none, hence a single Obtain before two answers.
    for (int i = 0; i < 2; ++i) EXPECT_FALSE(lina.Gift.SendReceiveRequest());
    EXPECT_EQ(lina.Heard(), "RozizIvuvo.Update Obtain answer answer");
    EXPECT_EQ(lina.Get<GiftHistoryList>({lina.Id}).GiftReceipts->at(0).Obtained->Amount, 300);

    // The bonus runs through seven days and begins again at 1 on the eighth.
    for (const int64_t day : {1, 2, 3, 4, 5, 6, 7, 1}) {
        const auto receipts = lina.LoginBonus.SendReceiveRequest();
        // Of a mission for seven days, the first of which began with his login.
        EXPECT_EQ(lina.Heard().find("MissionEventProgressUpdate") != std::string::npos, day > 1) << day;
        EXPECT_EQ(receipts.at(0).NumberOfLoginBonus, day);
        EXPECT_EQ(receipts[0].LatestObtainedItemSets.size(), 1u);
        // To a minute before midnight in Japan, then past it.
        Platform::Clock::SetUtcMilliseconds((Server::Today() + 1) * 86'400'000 - 9 * 3'600'000 - 60'000);
        // At 23:59 in Japan it is still the same day and nothing more comes. The minute added next
        // makes it midnight there, and the loop's next request finds a new day.
        EXPECT_TRUE(lina.LoginBonus.SendReceiveRequest().empty());
        Platform::Clock::SetUtcMilliseconds(Server::Now() + 60'000);
    }
    // Counts the days on which a bonus came, not the place in the round of seven, which is back at
    // 1.
    EXPECT_EQ(lina.Kept().LoginDays, 8);
    // The clock was wrong, and is set right.
    Platform::Clock::SetUtcMilliseconds(Server::Now() - 30 * int64_t(86'400'000));
    // The last bonus now lies in the future. It must not hold back the next one until the clock
    // has caught up.
    EXPECT_FALSE(lina.LoginBonus.SendReceiveRequest().empty());
}

TEST_F(ServersShop, WhatCannotBeSavedIsRefusedAndChangesNothing) {
    Guest& lina = Enter();
    // The whole record is compared as JSON, so a change in any field that is written there shows.
    // It is taken before the disk breaks.
    const std::string before = Platform::ToJson(lina.Kept());
    BreakDisk();
    EXPECT_EQ(
        std::get<0>(lina.Shop.SendShopContentPurchaseRequest(1, {ShopResourceKind::GuildCoin, {}, 100})),
        ShopResultCode::Failure);
    EXPECT_EQ(std::get<1>(lina.Gacha.SendDrawRequest(2, GachaConsumedItemCategory::GuildCoin, {}, 300)),
              GachaResultCode::Failure);
    EXPECT_EQ(std::get<2>(lina.Food.SendCreateFoodRequest(1, 1)), 1000);
    // True means that the gift is still in its box, to be fetched later.
    EXPECT_TRUE(lina.Gift.SendReceiveRequest());
    EXPECT_TRUE(lina.LoginBonus.SendReceiveRequest().empty());
    EXPECT_EQ(std::get<0>(lina.Quest.SendQuestAcceptRequest(102, {})), QuestAcceptanceResultCode::Failure);
    EXPECT_EQ(std::get<0>(lina.Group.SendGroupCreateRequest("会", "", 1, {})),
              GroupCreateResultCode::Failure);
    // Seven requests, seven answers and no notification: nothing may be announced that was not
    // saved.
    EXPECT_EQ(lina.Heard(), "answer answer answer answer answer answer answer");
    EXPECT_EQ(Platform::ToJson(lina.Kept()), before);
    // The wallet belongs to the account and not to the character's record, so it is checked apart.
    // The gift's 300 must not be in it.
    EXPECT_EQ(servers->Accounts.OfCharacter(lina.Id)->Wallet.SoftPoint, 0);
    EXPECT_EQ(servers->Accounts.NewDevice(), "");
}

TEST_F(ServersShop, AChangedFileIsPublishedUnlessItIsWrong) {
    Guest& lina = Enter();
    const std::string file = folder.Path + "/players/menus.json";
    // Moves the first such date into the future, so one article drops out of the news and its date
    // becomes the next reload.
    ASSERT_TRUE(Platform::Files::WriteAll(file, Replaced(OwnFile("menus.json"), "2026-01-02", "2026-07-01")));
    ASSERT_TRUE(lina.Hears("ArticlesPublish"));
    EXPECT_NEAR(lina.Telop.OnArticlesPublishNotification.Last().at(0).PublishedEndAt - Server::Now(), 60'000,
                1000)
        << "the banner does not stay";
    const auto news = lina.Get<NewsArticleList>({});
    EXPECT_EQ(news.NewsArticles->size(), servers->Menus.News.size() - 1);
    EXPECT_EQ(news.NextReloadNewsArticlesAt, Server::Menus::MomentOf("2026-07-01"));
    lina.Heard();
    ASSERT_TRUE(Platform::Files::WriteAll(file, "{"));
    EXPECT_FALSE(lina.Hears("ArticlePublish", 2));
    // The broken file must leave the menus in force as they were, so the gachas are still listed.
    EXPECT_EQ(lina.Get<GachaList>({lina.Id}).Gachas->size(), servers->Menus.Gachas.size());
}

TEST(ServersFiles, TellWhereTheyDisagreeWithTheMasterRows) {
    const TemporaryFolder folder;
    // Only the first match is altered, so a pattern reaches back far enough to hit the field that
    // is meant, such as the Id after "Weapon". Rates must sum to a million; 1000002 is already
    // refused.
    const struct {
        std::string file, part, by, fault;
    } cases[] = {
        {"world.json", "20001", "29999", "no skill 29999"},
        {"world.json", R"("Weapon", "Id": 102)", R"("Weapon", "Id": 199)", "no such item: Weapon 199"},
        {"world.json", R"({"Id": 6, "At": [-1)", R"({"Id": 99, "At": [-1)", "creature 99 is spawned"},
        {"world.json", R"({"Id": 6, "At": [-1)", R"({"Id": 6, "At": [9)", "below the sign of a way out"},
        {"world.json", R"("To": 2, "Arrival": [-10)", R"("To": 2, "Arrival": [-13)", "lies within a warp"},
        {"world.json", "Respawn", "Respwan", "Respwan"},
        {"menus.json", "5000", "5001", "gacha 1 sum to 1000002"},
        {"menus.json", R"({"Id": 7, "Limit")", R"({"Id": 1, "Limit")", "shop 3 does not sell content 1"},
        {"menus.json", "2041-01-01", "2041-13-01", "no date"},
    };
    for (const auto& c : cases) {
        const std::string path = folder.Path + "/" + c.file;
        // Each case starts from the unspoilt file again, so faults do not add up.
        ASSERT_TRUE(Platform::Files::WriteAll(path, Replaced(OwnFile(c.file), c.part, c.by)));
        EXPECT_THAT(c.file == "world.json" ? Server::WorldPlan::Read(path).Error()
                                           : Server::Menus::Read(path).Error(),
                    HasSubstr(c.fault));
    }
}

TEST(ServersFiles, TellWhichChapterHasAnotherIdThanItsMap) {
    auto& map = const_cast<int32_t&>(Server::Rows().ExcelQuestGroupTable->items[1].QuestMapId);
    // The master rows are shared by the whole process. The capture puts in the 3 and keeps the old
    // value, which is put back at the end of the scope, even when the check fails.
    const Platform::GiveBack back([&map, was = std::exchange(map, 3)] { map = was; });
    EXPECT_THAT(Server::Menus::Read(Server::DataFolder() + "/menus.json").Error(),
                HasSubstr("quest group 2 has the map 3"));
}

TEST(ServersFiles, TellWhichTablePromisesWhatThereIsNot) {
    // The rows must be sound beforehand, or the exact text below would hold other faults as well.
    ASSERT_TRUE(Server::CheckRewards());
    auto& food = const_cast<int32_t&>(Server::Rows().LoginBonusTable->items[0].Rewards[1].RewardId);
    const Platform::GiveBack back([&food, was = std::exchange(food, 999)] { food = was; });
    auto& ware = const_cast<int32_t&>(Server::Rows().ShopContentTable->items[1].ItemId);
    const Platform::GiveBack wareBack([&ware, was = std::exchange(ware, 998)] { ware = was; });
    // Both faults stand in one error: the check goes on after the first.
    EXPECT_EQ(Server::CheckRewards().Error(),
              "masterdata.asset:\n  LoginBonusTable, row 1: there is no such item: Food 999 × 3"
              "\n  ShopContentTable, row 2: there is no such item: Ticket 998 × 1");
}

TEST(ServersFiles, TellWhichTableAsksForWhatThereIsNot) {
    ASSERT_TRUE(Server::CheckGoals());
    auto& slime = const_cast<int32_t&>(Server::Rows().ExcelQuestEventTable->items[1].TargetId);
    const Platform::GiveBack back([&slime, was = std::exchange(slime, 999)] { slime = was; });
    EXPECT_EQ(Server::CheckGoals().Error(),
              "masterdata.asset:\n  ExcelQuestEventTable, row 10101: KillCreature has no target 999");
}

TEST(ServersFiles, TellWhichPicturesTheContentLacks) {
    // Changes a copy in memory, so neither the file nor a running server is touched.
    Server::Menus menus = *Server::Menus::Read(Server::DataFolder() + "/menus.json");
    menus.Gachas[0].Banner = "Wepons";
    menus.Gachas[1].Pickups = {102};
    // A full web address is not looked up among the pictures: article 1 is missing from the faults
    // below.
    menus.News[0].Icon = "https://example.test/face.png";
    menus.News[1].Icon = "Olgo";
    EXPECT_EQ(Server::CheckPictures(menus, "menus.json").Error(), R"(menus.json:
  gacha 1 has no picture at "Assets/Tovanel/UI/Icons/Gacha/Wepons"
  gacha 2 has no picture at "Assets/Tovanel/UI/Icons/Gacha/Pickup102.png"
  article 2 has no picture at "icons/people/Olgo")");
}
