#include "server/belongings/Character.h"
#include "tests/world/player/PlayerTest.h"
#include "world/ecs/entities/FieldPointNodes.h"
#include "world/mediators/hud/EmotionPanelMediator.h"
#include "world/player/cursors/CursorViews.h"
#include "world/views/LegacyUnit.h"

namespace World {
namespace {

TEST_F(PlayerTest, TapsLeadThroughTheTownToTheMeadowAndItsPond) {
    Enter();
    const LegacyUnit& view = *Field().Own<UnitViewNode>()->View->UnitView;
    TapGround({2, 0, 1});
    EXPECT_TRUE(Need(Platform::Find<DestinationCursorView>()).IsShow());
    StepUntil([] { return Place().x > 0; }, 0.05);
    HurryUntil([] { return IsAt({2, 0, 1}) && !Commands().IsBusy(); }, "the end of the walk");
    EXPECT_NEAR(servers->Stage.PositionOf(Player()).X, 2, 0.1);

    TheWorld().Get<EmotionPanelMediator>().RequestPlayerExecuteEmotion(1);
    HurryUntil([&] { return view.IsEmoting(); }, "the emote");
    ExpectToWalk(-1);
    EXPECT_FALSE(view.IsEmoting());

    Fingers::Drag({900, 900}, {100, 900}, 0.1);
    Fingers::Tap("CursorRoot");
    Fingers::WaitUntilGone("CursorRoot");
    Pass(1);

    servers->Tell("Move.BeginMoveUnit late 0.2");
    while (Place().x < 11) ExpectToWalk(std::min(2.f, 11.1f - Place().x));
    servers->Forget();
    TapGround({13.5f, 0, 1});
    WaitForArea(Meadow);

    const auto materials = [&] {
        int64_t count = 0;
        for (const auto& material : servers->Stage.Of(Player()).FoodMaterials) count += material.Amount;
        return count;
    };
    const int64_t before = materials();
    ExpectToWalk(2);
    Pass(1);
    for (const HarvestViewNode& point : NodesDB().QueryNodes<HarvestViewNode>()) {
        if (point.Transform->Position().x < 0) TapUnit(point.ID);
    }
    HurryUntil([] { return State() == PlayerState::Harvesting; }, "the harvest");
    HurryUntil([&] { return materials() > before; }, "a catch");
    ExpectToWalkTo({Place().x, 0, -1.5f});
    EXPECT_EQ(State(), PlayerState::Idle);
}

}
}
