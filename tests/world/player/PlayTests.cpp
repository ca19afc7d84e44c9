/*
 * Plays the whole game with fingers and a server that can be told to answer late, refuse or keep
 * silent. The tests tap the ground, people, creatures and harvest points, then wait for what
 * should follow on the screen or in the server's own state. Most waits name what they wait for. An
 * order given to the servers lasts until Forget, so each stretch of trouble is closed before the
 * next one begins.
 */
#include "server/belongings/Character.h"
#include "tests/world/player/PlayerTest.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/FieldPointNodes.h"
#include "world/ecs/sequencers/PlayerSelectTargetSequencer.h"
#include "world/mediators/hud/EmotionPanelMediator.h"
#include "world/player/cursors/CursorViews.h"
#include "world/views/LegacyUnit.h"

namespace World {

namespace {

constexpr int64_t StunEnchantment = 8;

TEST_F(PlayerTest, TapsLeadThroughTheTownToTheMeadowAndItsPond) {
    Enter();
    const LegacyUnit& view = *Field().Own<UnitViewNode>()->View->UnitView;
    TapGround({2, 0, 1});
    EXPECT_TRUE(Need(Platform::Find<DestinationCursorView>()).IsShow());
    StepUntil([] { return Place().x > 0; }, 0.05);
    HurryUntil([] { return IsAt({2, 0, 1}) && !Commands().IsBusy(); }, "the end of the walk");
    // The server keeps a position of its own, and it has to agree with where the client has
    // walked.
    EXPECT_NEAR(servers->Stage.PositionOf(Player()).X, 2, 0.1);

    TheWorld().Get<EmotionPanelMediator>().RequestPlayerExecuteEmotion(1);
    HurryUntil([&] { return view.IsEmoting(); }, "the emote");
    ExpectToWalk(-1);
    EXPECT_FALSE(view.IsEmoting());

    // A look just past him ends by itself: no cursor shows the way back yet.
    const auto onScreen = [] { return Camera::Main()->ToViewport(Place()).x; };
    Fingers::Drag({900, 900}, {450, 900}, 0.8);
    // A viewport x below 0 lies beyond the left edge of the picture. He counts as back once he is
    // a tenth of the width inside it.
    EXPECT_LT(onScreen(), 0);
    StepUntil([&] { return onScreen() > 0.1f; }, 3);

    // This drag is 800 long and quick, against 450 before. Now the look does not have to end by
    // itself: the tap on the cursor brings it back.
    Fingers::Drag({900, 900}, {100, 900}, 0.1);
    Fingers::Tap("CursorRoot");
    Fingers::WaitUntilGone("CursorRoot");
    Pass(1);

    servers->Tell("Move.BeginMoveUnit late 0.2");
    while (Place().x < 11) ExpectToWalk(std::min(2.f, 11.1f - Place().x));
    servers->Forget();
    TapGround({13.5f, 0, 1});
    WaitForArea(Meadow);

    // Adds up the amounts of all materials, so that a catch shows whatever its kind.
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
    // One that has wandered by would take the tap.
    for (const int64_t creature : servers->Stage.CreaturesAround(Player())) servers->Stage.SetHp(creature, 0);
    Pass(1);
    // Well away from the pond, on whichever bank he stands: a tap just beside the target counts as one on it.
    ExpectToWalk(Place().x < -6 ? -2.2f : 2.2f);
    EXPECT_EQ(State(), PlayerState::Idle);

    // Only a jump leads onto the terrace behind the pond.
    const glm::vec3 terrace{-7.5f, 0.8f, 6.4f};
    // Looked up again after the teleport. The reference taken in the town is not used any more.
    const LegacyUnit& jumper = *Field().Own<UnitViewNode>()->View->UnitView;
    ReserveCommand(NodesDB(), std::make_shared<PlayerMoveToDestinationCommand>(terrace, true));
    HurryUntil([&] { return jumper.CurrentStateIs(UnitControllerState::JumpStart); }, "the jump");
    HurryUntil([&] { return IsAt(terrace) && jumper.CurrentStateIs(UnitControllerState::Idle); },
               "the landing");
    // IsAt leaves height out, so only this line tells the terrace from the ground beneath it.
    EXPECT_NEAR(Place().y, terrace.y, 0.05);
}

TEST_F(PlayerTest, AWolfGoesForWhoWalksUpToItAndLetsHimGo) {
    constexpr int64_t Wolf = 2;
    Enter();
    servers->Stage.SendTo(Player(), Meadow);
    WaitForArea(Meadow);
    const int64_t wolf = servers->Stage.SpawnNear(Player(), Wolf, {-4, 0, 0});
    ExpectToWalk(3.5f);
    const auto fights = [](int64_t id) { return Field().IsUnitInCombat(id); };
    // Nothing in this test orders a blow, so the fight has to come from the wolf. Both sides must
    // be in combat before the hit points are read.
    HurryUntil([&] { return fights(Player()) && fights(wolf); }, "its attack");
    const auto hp = [] { return NodesDB().TryQueryNode<BattleStatusHpNode>(Player())->Hp->Hp; };
    const int64_t before = hp();
    HurryUntil([&] { return hp() < before; }, "its bite");
    HurryUntil([&] { return !fights(Player()) && !fights(wolf); }, "the end of its anger");
    // The wolf has to give up before it has taken half: of 100 points more than 50 must be left.
    EXPECT_GT(hp(), before / 2);
    ExpectToWalk(-1);
}

TEST_F(PlayerTest, WhoTouchesAPersonTalksToHimAtHisSide) {
    Enter();
    for (const NpcViewNode& person : NodesDB().QueryNodes<NpcViewNode>()) {
        const glm::vec3 place = person.Transform->Position();
        // Skips whoever is more than 3 to the side. The first person near enough is tapped and
        // ends the test, so the failure below is reached only when there is none.
        if (std::abs(place.x - Place().x) > 3) continue;
        TapUnit(person.ID);
        HurryUntil([] { return !Commands().IsBusy(); }, "the end of the walk");
        EXPECT_GT(std::abs(Place().x - place.x), 0.7f);
        EXPECT_LT(std::abs(Place().x - place.x), 1.5f);
        HurryUntil([] { return Fingers::Shows("MentionBalloon"); }, "his words");
        return;
    }
    FAIL() << "nobody is near";
}

TEST_F(PlayerTest, WhoFightsInAnotherPlayersPlaceMakesRoom) {
    Enter();
    servers->Stage.SendTo(Player(), Meadow, Types::GmclPosition{.X = -9});
    WaitForArea(Meadow);
    const int64_t slime = servers->Stage.SpawnNear(Player(), 1, {.X = -7.5f});
    // Both players start at x -9, with the slime 1.5 to their right. The gap is therefore nearly 0
    // until the fight makes him move aside.
    const int64_t other = servers->Stage.AddPlayer("ミオ", Meadow, {.X = -9});
    // In depth one would hide the other.
    const auto gap = [&] { return std::abs(Place().x - Unit(other).WorldPosition().x); };
    Pass(1.5);
    EXPECT_LT(gap(), 0.1f);
    TapUnit(slime);
    const auto hp = [&] { return Need(Field().TryGetNode<BattleStatusHpNode>(slime)).Hp->Hp; };
    HurryUntil([&, before = hp()] { return hp() < before; }, "a hit");
    EXPECT_GT(gap(), 0.5f);
}

TEST_F(PlayerTest, WhateverBefallsAFightThePlayerCanActAgain) {
    Enter();
    servers->Stage.SendTo(Player(), Meadow, Types::GmclPosition{.X = -9});
    WaitForArea(Meadow);
    const auto hp = [](int64_t id) { return Need(Field().TryGetNode<BattleStatusHpNode>(id)).Hp->Hp; };
    const auto view = []() -> LegacyUnit& { return *Field().Own<UnitViewNode>()->View->UnitView; };
    // Puts a new slime 2.2 to the right of wherever he stands now, gives it time to appear and
    // taps it. The id is returned because every meeting is with another slime.
    const auto meetSlime = [&] {
        const int64_t id = servers->Stage.SpawnNear(Player(), 1, {.X = Place().x + 2.2f, .Z = -1});
        Pass(1.5);
        TapUnit(id);
        return id;
    };
    const auto waitForHit = [&](int64_t id) {
        // The hit points are read once, when the closure is made. Only a loss after this call
        // counts, so each call asks for a fresh hit.
        HurryUntil([&, before = hp(id)] { return hp(id) < before; }, "a hit");
    };
    const auto waitForPeace = [&] {
        HurryUntil([] { return !Field().IsUnitInCombat(Player()) && !Commands().IsBusy(); },
                   "the end of the fight");
        EXPECT_EQ(State(), PlayerState::Idle);
    };

    servers->Tell("BattleGroup.Join refuse");
    meetSlime();
    HurryUntil([] { return Platform::Find<XMarkCursorView>(); }, "the cross");
    waitForPeace();
    servers->Forget();
    ExpectToWalkTo({-9, 0, 0});
    // The id of the refused slime was not kept, so it is found as the nearest enemy, which must
    // still exist here. Its death leaves the next slime as the one to fight.
    servers->Stage.SetHp(*Field().TryGetNearestEnemyUnitId(), 0);

    servers->Tell("game late 0.2");
    int64_t slime = meetSlime();
    waitForHit(slime);
    EXPECT_TRUE(Need(Platform::Find<TargetCursorView>()).Object().IsBelow(Unit(slime)));
    servers->Stage.Enchant(Player(), StunEnchantment);
    waitForHit(slime);
    // For two seconds the use of a skill gets no answer. Once the servers are themselves again, a
    // new hit has to land without another tap.
    servers->Tell("Skill.UseSkill silent");
    Pass(2);
    servers->Forget();
    waitForHit(slime);
    // Waiting first for the end of one blow makes sure that the next wait meets a blow at its
    // start. The slime then dies while that blow is under way.
    HurryUntil([] { return State() == PlayerState::Idle; }, "the end of the blow");
    HurryUntil([] { return State() == PlayerState::UsingSkill; }, "the next blow");
    servers->Stage.SetHp(slime, 0);
    waitForPeace();
    ExpectToWalkTo({-9, 0, 0});

    slime = meetSlime();
    waitForHit(slime);
    // He puts the weapon away to harvest, but the server will not let him leave the fight. After
    // three seconds the weapon must be out again.
    servers->Tell("BattleGroup.Leave refuse");
    const int64_t pond = NodesDB().QueryNodes<HarvestViewNode>()[1].ID;
    ReserveCommand(NodesDB(), std::make_shared<PlayerHarvestCommand>(pond));
    HurryUntil([&] { return !view().IsInCombat(); }, "the sheathing at the pond");
    Pass(3);
    servers->Forget();
    EXPECT_TRUE(view().IsInCombat()) << "the fight goes on";
    ReserveCommand(NodesDB(), std::make_shared<PlayerSelectTargetCommand>(
                                  PlayerSelectTargetCondition::SelectSkillTarget, slime));
    waitForHit(slime);
    // As when he has left the fight and joined it again between two frames.
    ReserveCommand(NodesDB(), std::make_shared<PlayerWithdrawWeaponCommand>());
    waitForHit(slime);

    // In the middle of a blow there is no time to put the weapon away.
    HurryUntil([] { return State() == PlayerState::UsingSkill; }, "the swing");
    Step();
    Step();
    // No frame is run between the two deaths, so he falls in the middle of his swing with his
    // target gone as well.
    servers->Stage.SetHp(Player(), 0);
    servers->Stage.SetHp(slime, 0);
    HurryUntil([] { return State() == PlayerState::Dead; }, "the fall");
    HurryUntil([] { return State() == PlayerState::Idle; }, "the revival");
    // The player's state can be idle while the view still shows something else, so the view is
    // waited for separately.
    HurryUntil([&] { return view().CurrentStateIs(UnitControllerState::Idle); }, "the weapon in its place",
               3);

    servers->Stage.SetHp(Player(), 0);
    HurryUntil([] { return State() == PlayerState::Dead; }, "the second fall");
    // He is sent off without waiting for a revival. The walk in the town shows that he can be
    // controlled again.
    servers->Stage.SendTo(Player(), Town);
    WaitForArea(Town);
    ExpectToWalk(1);
}

}

}
