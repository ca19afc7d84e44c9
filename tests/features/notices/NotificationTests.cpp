/*
 * Tests the notices laid over the field: small toasts for gains and missions, and large banners
 * for levels, power and rare drops. Each is set off by posting an event or raising a mediator,
 * never by a tap. The text, balloon and background of a toast are checked on ToastFor directly.
 * The other tests let time pass and watch the queues: toasts appear one after another with a few
 * in view, wait while a window is open, and give way to banners, which themselves follow one at a
 * time. Since much is checked by elapsed time, the pauses between steps matter.
 */
#include "app/session/AccountAgent.h"
#include "data/masterdata/Foods.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Missions.h"
#include "data/masterdata/Weapons.h"
#include "features/notices/Toasts.h"
#include "foundation/EventBus.h"
#include "platform/text/TextElement.h"
#include "platform/ui/Sight.h"
#include "tests/TestGame.h"
#include "tests/ui/UiTest.h"
#include "tests/whole/Tour.h"
#include "ui/framework/overlays/UIBlocker.h"
#include "world/mediators/hud/OverallPowerStatusNotificationMediator.h"

namespace Tovanel::UI {

namespace {

using namespace Events;
using namespace Fingers;
using Foundation::EventBus::Post;
using Types::ItemCategory;

class Toasts : public UiTest {};

TEST_F(Toasts, SayWhatWasGainedAndMarkTheMostRemarkable) {
    using enum ToasterInfo::BalloonStyle;
    const auto& master = Data::Master();
    // The master data must hold a weapon of at least Platinum, as the result is used without
    // asking whether one was found.
    const auto& rare = *std::ranges::find_if(master.WeaponTable->items, [](const auto& weapon) {
        return weapon.Rarity >= Types::Rarity::Platinum;
    });
    // The first flag of a drop means a level gained, the second something new. New outweighs
    // LevelUp, and LevelUp outweighs Rare, so the same weapon gets three different balloons. An
    // amount held of 0 leaves out the part in brackets.
    const struct {
        ConsumeDropItemCompleteEvent drop;
        std::string description;
        ToasterInfo::BalloonStyle balloon;
    } cases[] = {
        {{false, false, 5, 1012, ItemCategory::GuildCoin, -1}, "ギルドコイン×5（所持数：1,012）", None},
        {{false, false, 5, 0, ItemCategory::GuildCoin, -1}, "ギルドコイン×5", None},
        {{false, false, 0, 0, ItemCategory::Weapon, rare.ID}, rare.Name, Rare},
        {{true, false, 0, 0, ItemCategory::Weapon, rare.ID}, rare.Name, LevelUp},
        {{true, true, 0, 0, ItemCategory::Weapon, rare.ID}, rare.Name, New},
    };
    for (const auto& each : cases) {
        const ToasterInfo toast = ToastFor(each.drop).value();
        EXPECT_EQ(toast.Description, each.description);
        EXPECT_EQ(toast.Balloon, each.balloon) << each.description;
        EXPECT_EQ(toast.Background == ToasterInfo::BackgroundStyle::Rare, each.balloon != None);
    }
    EXPECT_FALSE(
        ToastFor(ConsumeDropItemCompleteEvent{.ItemCategory = ItemCategory::Relic, .MasterItemId = 1}));
    EXPECT_FALSE(
        ToastFor(ConsumeDropItemCompleteEvent{.ItemCategory = ItemCategory::Food, .MasterItemId = 987}));
    // A progress of 3 out of 3 is complete and yields no toast; completion has an event of its
    // own.
    EXPECT_FALSE(ToastFor(MissionProgressUpdateEvent{master.MissionTable->items[0].ID, 3, 3}));
}

TOUR(Toasts, ComeInTheirOrderAndTheFourthPushesOutTheFirst) {
    MakeRoot("BattleNotification");
    Wait(0.1);
    const int32_t mission = Data::Master().MissionTable->items[0].ID;
    // Posted in the same frame but shown in turn: after 0.3 seconds only the first is up, and by
    // 2.1 seconds the fourth has pushed it out. The second then lies lower than the fourth, y
    // growing upwards.
    for (const int step : {1, 2, 3, 4}) Post(MissionProgressUpdateEvent{mission, step, 9});
    Wait(0.3);
    EXPECT_TRUE(Shows("1/9"));
    EXPECT_FALSE(Shows("2/9"));
    Wait(1.8);
    EXPECT_FALSE(Shows("1/9"));
    EXPECT_LT(Sight::PlaceOf(WaitFor("2/9"))->Center().y, Sight::PlaceOf(WaitFor("4/9"))->Center().y);
    WaitUntilGone("4/9", 3);

    UIRoot& window = *UIManager::Get()->GetUIRoot("ContentsPopup");
    UIBlocker::Get()->Show(window);
    // These are posted while the blocker is up and must be kept until it is hidden. The amount
    // held may have changed by then, so the toast is shown without its 12.
    Post(ConsumeDropItemCompleteEvent{false, false, 5, 12, ItemCategory::GuildCoin, -1});
    for (int32_t step = 21; step < 40; ++step) Post(MissionProgressUpdateEvent{mission, step, 40});
    Wait(1);
    EXPECT_FALSE(Shows("Toast")) << "below a window";
    UIBlocker::Get()->Hide(window);
    WaitFor("ギルドコイン×5");
    EXPECT_FALSE(Shows("（所持数：12）")) << "which was so before the window";
    // The first and last of the nineteen steps stand for the whole row: none may be dropped for
    // having waited.
    for (const char* missed : {"21/40", "39/40"}) WaitFor(missed, 15);
    WaitUntilGone("39/40", 10);

    for (const char* kind : {"MissionClear", "DropItem", "Harvest"}) {
        Show(Format(
            R"({{"ToasterViewTester": {{"trigger": true, "isNew": true, "kind": "{0}", "masterId": {1}}} }})",
            kind, kind == std::string("MissionClear") ? mission : 1));
        Wait(0.6);
    }
    NotePicture("developer: sample toasts", 0);
    EXPECT_EQ(Sight::Find("Toast").size(), 3u);
}

class Banners : public TestGame {};

TEST_F(Banners, FollowEachOtherByUrgencyAndSurviveAChangeOfArea) {
    Enter();
    EXPECT_TRUE(Shows("FieldNameText"));
    const int64_t player = App::AccountAgent::CurrentCharacterId();
    const JobLevelUpRewardInfo coins{.Amount = 100, .ItemCategory = ItemCategory::GuildCoin};

    Post(PlayerJobLevelUpRewardObtainEvent{{coins, coins, coins, coins}});
    Post(PlayerJobLevelUpEvent{1, 2, 9});
    // The receiver is registered only to reach the published mediator. It gives const access, so
    // raising the notifications as the world would takes a const_cast.
    World::Receiver<World::OverallPowerStatusNotificationMediator> power;
    power.Register();
    const auto raisePower = [&] {
        auto& mediator = const_cast<World::OverallPowerStatusNotificationMediator&>(*power.operator->());
        mediator.NotifyOverallPowerStatusUpdated.Raise(1000, 1234);
        mediator.NotifyShowOverallPowerStatusUpdate.Raise();
    };
    // Gives the level banner time to take the screen before the others are posted, so that what
    // follows tests waiting and not who came first.
    Pass(0.6);
    raisePower();
    Post(ConsumeDropItemCompleteEvent{false, true, 5, 12, ItemCategory::FoodMaterial, 1});
    Post(MissionClearEvent{Data::Master().MissionTable->items[0].ID});
    Pass(1.2);
    EXPECT_TRUE(Shows("レベルアップ！"));
    EXPECT_FALSE(Shows("総合力アップ"));
    EXPECT_FALSE(Shows("Toast"));
    StepUntil([] { return Shows("LevelUpReward/Third"); });
    const auto place = [] { return Sight::PlaceOf(WaitFor("LevelUpReward/Third"))->X; };
    const float atFirst = place();
    Pass(0.5);
    EXPECT_GT(place(), atFirst + 50) << "the cards spread from the middle";
    // Four rewards were given but three places exist: the fourth appears alone in First on a
    // second round.
    StepUntil([] { return Shows("LevelUpReward/First") && !Shows("LevelUpReward/Second"); });
    StepUntil([] { return Shows("総合力アップ"); });
    EXPECT_EQ(Need(WaitFor("CurrentScoreText").Get<TextElement>()).GetColor().a, 0)
        << "equal to the one before it";
    StepUntil([] { return Shows("1,234"); });
    StepUntil([] { return !Shows("総合力アップ"); });
    StepUntil([] { return Shows("Toast"); });

    Post(GetRainbowRarityDropItemEvent{});
    Pass(0.7);
    EXPECT_TRUE(Shows("激レアドロップ！"));
    // A level gained while the rare drop is announced must wait its turn and come up once that
    // banner has gone.
    Post(PlayerJobLevelUpEvent{9, 1, 9});
    Pass(0.5);
    EXPECT_FALSE(Shows("レベルアップ！")) << "over what is announced";
    StepUntil([] { return Shows("レベルアップ！"); });
    EXPECT_FALSE(Shows("激レアドロップ！"));

    // The teleport takes the banner away, and must not leave its place in the queue taken.
    Post(PlayerJobLevelUpEvent{9, 2, 10});
    Pass(0.3);
    servers->Stage.SendTo(player, 2);
    Pass(1);
    WaitForField();
    // If the banner lost in the change of area still held its turn, this one would never appear
    // and the wait below would not be met.
    raisePower();
    StepUntil([] { return Shows("1,234"); });
}

}

}
