/*
 * Pins down what floats over a unit's head: its health bar, its name, their size, and the way
 * names make room for each other. The OverheadRules tests call plain functions with values and
 * need no world. The OverheadTest cases build a world with three head-up display engines, change
 * components and raise sequencer steps as the game would, then look for views below the unit's
 * docker canvas. Enter has to run before the other helpers, because they look up nodes that it
 * builds.
 */
#include <gmock/gmock.h>

#include "platform/ui/Canvas.h"
#include "tests/world/TestWorld.h"
#include "world/ecs/components/PlayerCommands.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/HeadUpDisplayDocker.h"
#include "world/ecs/entities/UnitFactory.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/SkirmishSequencer.h"
#include "world/ecs/sequencers/UnitReviveSequencer.h"
#include "world/hud/overhead/DockerScale.h"
#include "world/hud/overhead/HeadUpDisplayUnitHealthBarView.h"
#include "world/hud/overhead/NamePlaces.h"
#include "world/hud/overhead/NameViews.h"

namespace World {

namespace {

// Each row pairs a unit's standing and its hp out of 100 with whether the bar and the name are
// expected. A field left out of a row keeps its default.
TEST(OverheadRules, WhoShowsABarAndAName) {
    using enum MemberLimit;
    // A unit that fights while the player fights too and is not the player's target. Only its kind
    // and the limit on the player's skirmish vary, so the last four rows differ in nothing but
    // those two and the hp.
    const auto elsewhere = [](UnitKind::Value kind, MemberLimit limit) {
        return UnitStanding{
            .Kind = kind, .IsInCombat = true, .IsPlayerInCombat = true, .PlayerSkirmish = limit};
    };
    // The rows with 35 and 36 hp pin the threshold: a character in an open skirmish gets a bar at
    // 35 of 100 and none at 36. A limited skirmish takes away both bar and name at 35, and a
    // creature gets neither even with 1 hp left.
    const struct {
        const char* What;
        UnitStanding Unit;
        int64_t Hp;
        bool Bar, Name;
    } cases[] = {
        {"a creature at peace", {}, 100, false, true},
        {"the target",
         {.IsTargeted = true, .IsPlayerInCombat = true, .PlayerSkirmish = Open},
         100,
         true,
         true},
        {"a target out of sight", {.IsVisible = false, .IsTargeted = true}, 100, false, false},
        {"the player out of sight", {.Kind = UnitKind::Player, .IsVisible = false}, 100, true, true},
        {"a fight that is watched", {.IsInCombat = true}, 100, true, false},
        {"a bystander", {.IsPlayerInCombat = true, .PlayerSkirmish = Open}, 100, false, false},
        {"somebody in need", elsewhere(UnitKind::Character, Open), 35, true, true},
        {"somebody who manages", elsewhere(UnitKind::Character, Open), 36, false, true},
        {"somebody shut out", elsewhere(UnitKind::Character, Limited), 35, false, false},
        {"another's prey", elsewhere(UnitKind::Creature, Open), 1, false, false},
    };
    for (const auto& each : cases) {
        EXPECT_EQ(CheckShowHealthBarCondition(each.Unit, CalculateHpRate(each.Hp, 100)), each.Bar)
            << each.What;
        EXPECT_EQ(CheckShowUnitNameCondition(each.Unit), each.Name) << each.What;
    }
}

// A row holds depth, field of view and expected scale. The rows unwrap NewSize directly, so they
// may only use depths that yield a size; the nearest one here is 15.
TEST(OverheadRules, DockersGrowWithDepthAndFadeCloseToTheCamera) {
    const float cases[][3] = {
        {20, 40, 0.9977f}, {40, 40, 1.175f}, {50, 70, 1.5f}, {15, 30, 0.85f}, {30, 20, 0.76875f}};
    for (const auto& [depth, fieldOfView, scale] : cases)
        EXPECT_NEAR(DockerScale::At(depth, fieldOfView).NewSize.value().Scale, scale, 1e-4) << depth;
    // Close to the camera the docker is off at 10.9, half transparent at 12 and at 0.75 by 14,
    // which is 0.125 for each unit of depth between those two. At 14 no new size is given, so a
    // caller has to cope with an empty NewSize while the docker is still enabled.
    EXPECT_FALSE(DockerScale::At(10.9f, 40).IsEnabled);
    EXPECT_EQ(DockerScale::At(12, 40).Alpha, 0.5f);
    EXPECT_EQ(DockerScale::At(14, 40).Alpha, 0.75f);
    EXPECT_FALSE(DockerScale::At(14, 40).NewSize);
}

// Rectangles are x, y, width and height, and earlier entries have precedence. The answer is the
// rise for each name, or nullopt when there is no room.
TEST(OverheadRules, NamesRiseAboveThoseBeforeThemAsFarAsThereIsRoom) {
    const auto name = [](float x, float y = 0) { return NamePlace{{x, y, 10, 4}, {}}; };
    const NamePlace names[] = {name(0), name(5), name(20), name(-5, 1), name(1), name(16, 2)};
    // The second name overlaps the first and rises 4 to clear it. The fourth starts at 1 and needs
    // only 3. The fifth clears the first at 4 but then meets the raised second and fourth, and the
    // 8 it would need is more than 7, so it gets nothing. The sixth avoids the third by rising
    // from 2 to 4.
    EXPECT_THAT(StepAside(names, 7), testing::ElementsAre(0, 4, 0, 3, std::nullopt, 2));
    const Rect sign{0, 0, 30, 5};
    // The sign blocks from the start: the first name rises to its top at 5, and the second would
    // then need 9, which is over 7.
    EXPECT_THAT(StepAside(std::span(names).first(2), 7, {sign}), testing::ElementsAre(5, std::nullopt));

    const NamePlace casting{{0, 0, 10, 4}, Rect{-5, 5, 20, 6}};
    // The skill's rectangle reaches from 5 to 11 and is an obstacle as well, so the name at 5
    // rises 6. The last name fits underneath, between 0 and 4, and stays where it is.
    EXPECT_THAT(StepAside(std::array{casting, name(12, 5), name(12)}, 7), testing::ElementsAre(0, 6, 0))
        << "above the name of a skill";
    const NamePlace beside{{8, 0, 10, 4}, Rect{3, 5, 20, 6}};
    // Name and skill of one unit move together. A rise of 6 would part the two skills but leave
    // the second name inside the first skill, hence 11. That is more than the 7 passed in, so the
    // limit is no flat cap on the rise once skills are involved.
    EXPECT_THAT(StepAside(std::array{casting, beside}, 7), testing::ElementsAre(0, 11)) << "two at once";
    // The bottom has to go from -128.987686 to 226.420837, a rise of about 355.4, well within 400.
    // The sum is rounded to a float, and a remainder of that rounding must not count as an overlap
    // that leaves no room.
    const NamePlace odd{{0, -128.987686f, 10, 200}, {}};
    EXPECT_NE(StepAside(std::span(&odd, 1), 400, {{0, 0, 10, 226.420837f}})[0], std::nullopt)
        << "by a height that has to be rounded";
}

class OverheadTest : public WorldTest {
  protected:
    static constexpr int64_t Friend = 8, Skirmish = 50;

    // Makes the world before the units, then gives both units the same state: full hp, a combat
    // status, a name, level 3 and visibility. The area id decides whether bars are possible: the
    // tests expect none in area 1 and one for the player in area 2.
    void Enter(int32_t masterAreaId) {
        MakeWorld({EngineId::HeadUpDisplayHealthBarEngine, EngineId::HeadUpDisplayUnitNameEngine,
                   EngineId::HeadUpDisplaySortOrderEngine});
        // The area is a singleton, so one that the world already has is reused and built only when
        // absent.
        auto* const area = NodesDB().TryGetSingletonNode<AreaNode>();
        (area ? *area : Get<AreaFactory>().Build()).AreaInformation->MasterAreaId = masterAreaId;
        Get<UnitFactory>().BuildPlayer(Player, {0, 0, 0});
        Get<UnitFactory>().BuildCharacter(Friend, {1, 0, 0});
        for (const int64_t id : {Player, Friend}) {
            Get<BattleStatusFactory>().BuildBattleStatusHp(id).Hp->SetHp(100, 100);
            Get<BattleStatusFactory>().BuildBattleStatusCombat(id);
            // A name with a tag and a format placeholder, to prove that neither is interpreted
            // when the name is shown.
            Of<CharacterInformationNode>(id).UnitName->SetName("<b>{1}", 1);
            Of<CharacterInformationNode>(id).Information->Level = 3;
            Of<VisibleUnitNode>(id).Visible->SetVisible(true);
        }
    }

    template <class N>
    N& Of(int64_t id) {
        return Need(NodesDB().TryQueryNode<N>(id));
    }
    Canvas& CanvasOf(int64_t id) { return *Of<HeadUpDisplayDockerNode>(id).HUDDocker->Canvas; }
    // Gives a pointer that may be null, because the absence of a view is itself what several tests
    // check.
    template <class V>
    V* Over(int64_t id) {
        return CanvasOf(id).Object().GetBelow<V>();
    }
    auto* Bar(int64_t id) { return Over<HeadUpDisplayUnitHealthBarView>(id); }
    float Fill(int64_t id, const char* part) {
        return Need(Bar(id)).Object().ChildByName(part)->template Get<Image>()->Fill();
    }

    // Writes the combat component before raising the step, so that whoever handles the step finds
    // the new state. On leaving, the id is already -1 when the event is built, so the event
    // carries -1 and not the skirmish that was left.
    void Fight(int64_t id, bool joins) {
        ICombatStatusComponent& combat = *Of<BattleStatusCombatNode>(id).Combat;
        combat.SkirmishId = joins ? Skirmish : -1;
        combat.SetInCombat(joins);
        Raise<SkirmishSequencer>(EngineId::SkirmishEngine,
                                 SkirmishEventInfo{.CurrentSkirmishId = combat.SkirmishId, .UnitId = id},
                                 joins ? SkirmishCondition::Join : SkirmishCondition::Leave);
    }
};

TEST_F(OverheadTest, InTownThereAreNamesAsTypedAndNoBars) {
    Enter(1);
    EXPECT_FALSE(Bar(Player));
    const PlainText& name = Need(Over<PlainText>(Friend));
    EXPECT_EQ(name.Text(), "<b>{1} Lv.3");
    EXPECT_FALSE(name.HasMarkup());
    // Hiding the unit removes the name at once; no time passes before the check.
    Of<VisibleUnitNode>(Friend).Visible->SetVisible(false);
    EXPECT_FALSE(Over<PlainText>(Friend));
}

TEST_F(OverheadTest, ABarFollowsAFightAndComesBackFreshFromThePool) {
    Enter(2);
    EXPECT_TRUE(Bar(Player));
    EXPECT_FALSE(Bar(Friend));
    // Taken before the fight starts, to compare with the colour the same name has during it.
    const Color alone = Need(Over<PlainText>(Player)).GetColor();
    // The skirmish needs its members before the first join is raised.
    Get<SkirmishFactory>().BuildSkirmish(Skirmish).Skirmish->MemberIds = {Player, Friend};
    Fight(Player, true);
    Fight(Friend, true);
    EXPECT_NE(Need(Over<PlainText>(Player)).GetColor(), alone);
    EXPECT_EQ(CanvasOf(Friend).sortingOrder, 2000);
    EXPECT_EQ(CanvasOf(Player).sortingOrder, 9000);

    // The bar waits for the battle's step, and the one behind it a second longer.
    IHpComponent& hp = *Of<BattleStatusHpNode>(Friend).Hp;
    const auto show = [&] {
        Raise<UnitReviveSequencer>(EngineId::BattleStatusUpdateEngine, UnitReviveInfo{.UnitId = Friend},
                                   UnitKind::Character);
    };
    // Setting hp alone leaves the bar full; it moves only after show raises the step.
    hp.SetHp(2, 100);
    EXPECT_EQ(Fill(Friend, "ForegroundBar"), 1);
    show();
    // At 0.8 seconds the front bar has reached 2 of 100 while the one behind still waits; at 1.6
    // in total that one has followed.
    Pass(0.8);
    EXPECT_EQ(Fill(Friend, "ForegroundBar"), 0.02f);
    EXPECT_EQ(Fill(Friend, "BackgroundBar"), 1);
    Pass(0.8);
    EXPECT_EQ(Fill(Friend, "BackgroundBar"), 0.02f);

    // The fight ends right after a change to 25, so the bar goes while its animation is under way.
    // The bar is still there at first and gone half a second later.
    hp.SetHp(25, 100);
    show();
    Fight(Friend, false);
    EXPECT_TRUE(Bar(Friend));
    Pass(0.5);
    EXPECT_FALSE(Bar(Friend));
    hp.SetHp(100, 100);
    Fight(Friend, true);
    // Two seconds are enough for anything left over from the change to 25 to show itself; a reused
    // bar has to stand at 1.
    Pass(2);
    EXPECT_EQ(Fill(Friend, "ForegroundBar"), 1);

    // Gone in the middle of the fade.
    Fight(Friend, false);
    // The scene object goes first and the entity after it, while the bar is still fading. Letting
    // the fade's time run out afterwards shows that it copes with a unit that is gone, and that
    // the player's bar is untouched.
    Destroy(&Of<VisibleUnitNode>(Friend).SceneObject->GetSceneObject());
    Of<VisibleUnitNode>(Friend).RemoveEntity();
    Pass(0.5);
    EXPECT_TRUE(Bar(Player));
}

}

}
