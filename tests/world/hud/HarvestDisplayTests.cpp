/*
 * Checks the balloon that shows harvested yields and the gauge that shows when a worn tool
 * recovers. The tests raise harvest payloads for units or harvest points, let time pass, and read
 * all the text written below the unit's scene object. Both also remove a unit midway, to see that
 * what was pending for it neither leaks to another unit nor stops the countdown.
 */
#include "data/events/DialogEvents.h"
#include "data/masterdata/AllTables.h"
#include "data/masterdata/MasterDataTable.h"
#include "foundation/EventBus.h"
#include "tests/world/TestWorld.h"
#include "world/ecs/entities/FieldPointNodes.h"
#include "world/ecs/entities/UnitFactory.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/entities/holdings/HarvestToolHoldings.h"
#include "world/ecs/sequencers/HarvestSequencer.h"
#include "world/ecs/sequencers/PlayerHarvestSequencer.h"
#include "world/hud/overhead/HarvestViews.h"

namespace World {

namespace {

class HarvestDisplayTest : public WorldTest {
  protected:
    SceneObject& Unit(int64_t id) {
        return Need(NodesDB().TryQueryNode<VisibleUnitNode>(id)).SceneObject->GetSceneObject();
    }

    // All that is written over the unit.
    std::string Words(int64_t id) {
        std::string words;
        for (const TextElement* text : Unit(id).GetAllBelow<TextElement>()) words += text->Text();
        return words;
    }

    void Remove(int64_t id) {
        // The object is fetched first, because the lookup goes through the node that the next line
        // removes. The step at the end lets the destruction take effect.
        SceneObject& object = Unit(id);
        NodesDB().TryQueryNode<VisibleUnitNode>(id)->RemoveEntity();
        Destroy(&object);
        Step();
    }
};

TEST_F(HarvestDisplayTest, YieldsShowInTurnAndDoNotPassToTheNextCharacter) {
    MakeWorld({EngineId::HeadUpDisplayHarvestBalloonEngine});
    const auto obtain = [this](int64_t id, int32_t amount) {
        Raise<PlayerHarvestSequencer>(
            EngineId::PlayerHarvestEngine,
            HarvestObtainedItemInfo{id, {{.ObtainedAmount = amount, .MasterFoodMaterialId = 1}}},
            PlayerHarvestCondition::ObtainedHarvestItem);
    };
    Get<UnitFactory>().BuildPlayer(Player, {0, 0, 0});
    Get<UnitFactory>().BuildCharacter(8, {1, 0, 0});
    obtain(8, 7);
    obtain(8, 9);
    // The 0.3 seconds are too short for both yields, so the 9 is still waiting when the character
    // goes. It must not turn up over the player, whose own first yield is 2.
    Pass(0.3);
    Remove(8);

    obtain(Player, 2);
    obtain(Player, 3);
    Pass(0.6);
    EXPECT_TRUE(Words(Player).starts_with("2"));
    StepUntil([&] { return Words(Player).starts_with("3"); }, 2);
    StepUntil([&] { return !Unit(Player).GetBelow<HeadUpDisplayHarvestBalloonView>(); }, 2);
}

TEST_F(HarvestDisplayTest, TheGaugeCountsDownAndOutlivesItsPointAndAWornToolIsTold) {
    MakeWorld({EngineId::HeadUpDisplayHarvestGaugeEngine});
    int32_t told = 0;
    // The handler writes into a local variable, so told keeps the id of the last notification, and
    // 0 means that there was none.
    Foundation::EventBus::Subscribe<Tovanel::Events::SimpleNotificationEvent>(
        [&](Tovanel::Events::SimpleNotificationEvent& event) {
            told = event.MasterNotificationId;
            return true;
        });
    const auto begin = [this](int64_t id) {
        Get<UnitFactory>().BuildHarvest(id, {0, 0, 0});
        NodesDB().TryQueryNode<HarvestViewNode>(id)->View->HarvestMethod = Types::CollectMethod::Pick;
        Raise<HarvestSequencer>(EngineId::HarvestEngine, BeginHarvestInfo{Player, id});
    };
    IHarvestToolBagComponent& tools = *Get<HarvestToolBagFactory>().Build(Player).HarvestToolBag;
    // One below full durability, so a single recovery of 1 completes the tool. The interval is in
    // milliseconds: 61.5 seconds are told as one minute, and after 2 seconds the remaining 59.5 as
    // 59 seconds. Both are rounded down.
    Types::GmclCollectTool basket{.MasterCollectToolId = 1,
                                  .Durability = Data::Master().ExcelCollectToolTable->Find(1)->Durability - 1,
                                  .LastRecoveredAt = ServerNow(),
                                  .RecoverInterval = 61'500,
                                  .RecoverAmount = 1};
    tools.AddOrUpdateHarvestTool(basket);
    begin(20);
    EXPECT_EQ(Words(20), "道具が少し直るまであと1分");
    Pass(2);
    EXPECT_EQ(Words(20), "道具が少し直るまであと59秒");

    Remove(20);
    // The countdown belongs to the tool and not to the point, so a new point continues at 59
    // seconds.
    begin(21);
    EXPECT_EQ(Words(21), "道具が少し直るまであと59秒");
    // The recovery falls due within this minute. The tool is then full and the text disappears.
    Pass(60, 1);
    EXPECT_EQ(Words(21), "");
    EXPECT_EQ(told, 0);

    // Only a tool with no durability left triggers the notification. The earlier harvests with a
    // slightly worn one did not.
    basket.Durability = 0;
    basket.LastRecoveredAt = ServerNow();
    tools.AddOrUpdateHarvestTool(basket);
    begin(22);
    EXPECT_EQ(told, 90000001);
}

}

}
