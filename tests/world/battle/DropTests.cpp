/*
 * Runs the drop and combat text engines in a small world and checks what they show and report.
 * Each case sends what the server would send, through a mediator or by raising a sequencer step,
 * then lets time run. Results are read from the nodes, for what is on the screen, and from
 * listeners in the place of two display engines, for gains and consumed items. Those records grow
 * through a whole test, so later expectations repeat the earlier entries.
 */
#include <gmock/gmock.h>

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "platform/system/System.h"
#include "tests/world/TestWorld.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/FieldObjects.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/UnitFactory.h"
#include "world/ecs/sequencers/DropSequencer.h"
#include "world/ecs/sequencers/SkillExecuteSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/UnitDisappearSequencer.h"
#include "world/hud/CombatTextFactory.h"
#include "world/hud/drops/ExpDropView.h"
#include "world/hud/drops/TreasureDropView.h"
#include "world/mediators/battle/DropMediator.h"
#include "world/views/text/CombatTextViews.h"

namespace World {

namespace {

using enum EngineId;
using testing::ElementsAre, testing::HasSubstr;
using Ball = Types::DropExperienceBallRarity;
using Types::ItemCategory;

// Slime is built with the world, but no unit is built for Gone, so a drop from Gone has no
// creature to wait for.
constexpr int64_t Slime = 50, Gone = 51;

class DropTest : public WorldTest {
  protected:
    DropTest() {
        ExpDropView::CacheAnimationInfo();
        TreasureDropView::CacheAnimationInfo();
        MakeWorld({DropEngine, DropScaleEngine, CombatTextSpawnEngine,
                   Listener<GmclDropExperience>(HeadUpDisplayExpGaugeEngine),
                   Listener<ConsumeDropItemCompleteEvent>(HeadUpDisplayStatusUpNotifyEngine)});
        player = Get<UnitFactory>().BuildPlayer(Player, {0, 0, 0});
        Get<UnitFactory>().BuildCreature(Slime, {3, 0, 0})->Visible->SetVisible(true);
    }

    void DropExp(int64_t creature, int64_t amount, Ball ball = Ball::Blue) {
        Get<DropMediator>().NotifyDropExp.Raise({creature, {3, 0, 0}, 1, {{ball, amount, {}}}});
    }
    void Teleport(int step) {
        Raise<TeleportSequencer>(TeleportEngine, TeleportInformation{.NextMasterAreaId = 2}, step);
    }
    void Hit(std::vector<Types::GmclSkillEffectInfo> effects) {
        Raise<SkillExecuteSequencer>(SkillHitEffectPerformEngine, SkillHitEffectInfo{effects, {}, Slime},
                                     SkillExecuteCondition::CombatTextInvoke);
    }

    static std::vector<int64_t> Gained() {
        std::vector<int64_t> amounts;
        for (const auto& step : Heard<GmclDropExperience>()) amounts.push_back(step.Payload.Amount);
        return amounts;
    }
    int Boxes() const {
        int count = 0;
        for (const TreasureDropNode& box : NodesDB().QueryNodes<TreasureDropNode>())
            count += box.Transform->Transform().IsActiveInHierarchy();
        return count;
    }
    // A multiset keeps equal numbers apart. It sorts them as text, so the order says nothing about
    // which came first.
    std::multiset<std::string> Numbers() const {
        std::multiset<std::string> shown;
        for (const CombatTextNode& node : NodesDB().QueryNodes<CombatTextNode>()) {
            const auto& text = dynamic_cast<CombatTextViewBase&>(node.View()).text;
            if (text->IsEnabled()) shown.insert(text->Text());
        }
        return shown;
    }

    Ref<VisibleUnitNode> player;
};

// Both balls wait for the creature, then show as one: 10 + 5 gives "+15", and the sum is reported
// as a single gain within the next 2.3 seconds.
TEST_F(DropTest, ExperienceWaitsForItsCreatureToGoAndIsCountedOnce) {
    DropExp(Slime, 10);
    DropExp(Slime, 5, Ball::Gold);
    Pass(1);
    Raise<UnitDisappearSequencer>(UnitAppearEngine, UnitStartDisappearInfo{Slime}, UnitKind::Creature);
    Raise<UnitDisappearSequencer>(UnitAppearEngine, UnitDisappearedInfo{Slime}, UnitKind::Creature);
    const ExpDropView& view = NodesDB().QueryNodes<ExpDropNode>()[0].View();
    EXPECT_EQ(view.expText->text->Text(), "+15");
    EXPECT_EQ(view.expText->text->FontSize(), 52);
    EXPECT_THAT(Gained(), ElementsAre());
    Pass(2.3);
    EXPECT_THAT(Gained(), ElementsAre(15));
    EXPECT_FALSE(view.Object().IsActiveInHierarchy());

    // A teleport does not let waiting balls lapse: 1 and 2 are reported singly, not merged to 3,
    // and the second teleport adds nothing, which would show as a repeated entry.
    DropExp(Slime, 1);
    DropExp(Slime, 2);
    Teleport(TeleportStep::TeleportCompleted);
    Step();
    Teleport(TeleportStep::TeleportCompleted);
    Step(5);
    EXPECT_THAT(Gained(), ElementsAre(15, 1, 2));
}

// Each call's callback must be answered: one for the drop, two for the merges and one for Consume
// make 4. The text adds up 100 + 20 + 3, and blue balls leave the gold rarity as it is.
TEST_F(DropTest, ABallStaysAsTextTakesMoreInAndFliesToItsOwner) {
    ExpDropView& view = Get<ExpDropFactory>().Build()->View();
    int done = 0;
    const auto count = [&] { ++done; };
    view.DropAndStay({Ball::Gold, {}, 100, &player->Transform->Transform(), {1, 2, 1}, {3, 1, 0}}, count);
    Pass(2.6);
    EXPECT_EQ(done, 1);
    view.MergeExp(Ball::Blue, {}, 20, count);
    Pass(0.2);
    view.MergeExp(Ball::Blue, {}, 3, count);
    Pass(0.8);
    EXPECT_EQ(view.expText->text->Text(), "+123");
    EXPECT_EQ(view.Rarity(), Ball::Gold);
    view.Consume(count);
    Pass(0.6);
    EXPECT_EQ(done, 4);
    EXPECT_LT(glm::distance(view.Object().WorldPosition(), glm::vec3(0, 1, 0)), 0.32f);
}

TEST_F(DropTest, ADropIsLargerTheNearerTheCameraComes) {
    Get<CameraFactory>().Build();
    SceneObject& camera = NodesDB().TryGetSingletonNode<CameraNode>()->Transform->Transform();
    DropExp(Gone, 1);
    const SceneObject& drop = NodesDB().QueryNodes<ExpDropNode>()[0].Transform->Transform();
    // The camera is set back from the drop along z. At 12.5 the scale is halfway between the 1.4
    // of depth 0 and the 1 of depth 30. Going far and then near makes it shrink and grow again.
    for (const auto [depth, scale] : {std::pair(12.5f, 1.2f), {30.f, 1.f}, {0.f, 1.4f}}) {
        camera.SetWorldPosition({0, 0, drop.WorldPosition().z - depth});
        Step(2);
        EXPECT_FLOAT_EQ(drop.LocalScale().x, scale) << depth;
    }
}

// Boxes and reports are counted apart. 5000 coins do not become 5000 boxes, as the total stays at
// the master data's limit + 1, yet each of the four items is reported once by the time the boxes
// are gone.
TEST_F(DropTest, OnlySoManyBoxesFallAndEveryItemIsToldOfWhenTheyHaveArrived) {
    const int limit = Data::Master().CommonParametersTable->DropProductionMaxNum();
    const auto item = [](ItemCategory category, int64_t amount) {
        return TreasureDropInfo::DropItemInfo{
            .MasterItemId = 1, .TreasureBoxVisualKitId = 1, .ItemCategory = category, .DropAmount = amount};
    };
    auto& server = Get<DropMediator>();
    server.NotifyDropTreasure.Raise({Gone,
                                     {3, 0, 0},
                                     1,
                                     {item(ItemCategory::Job, 1), item(ItemCategory::GuildCoin, 5000),
                                      item(ItemCategory::FoodMaterial, 1), item(ItemCategory::Weapon, 1)}});
    Pass(3);
    EXPECT_EQ(Boxes(), limit + 1);
    EXPECT_TRUE(Heard<ConsumeDropItemCompleteEvent>().empty());
    Pass(4);
    EXPECT_EQ(Boxes(), 0);
    // The order of the reports is not that of the message, which began with Job and ended with
    // Weapon.
    std::vector<ItemCategory> told;
    for (const auto& step : Heard<ConsumeDropItemCompleteEvent>()) told.push_back(step.Payload.ItemCategory);
    EXPECT_THAT(told, ElementsAre(ItemCategory::Weapon, ItemCategory::GuildCoin, ItemCategory::FoodMaterial,
                                  ItemCategory::Job));

    // Job gets a log line in place of a box, so one box is lying there when the player is removed.
    // One of these two items is reported, which with the earlier four makes 5.
    server.NotifyDropTreasure.Raise({Gone, {3, 0, 0}, 1, {item(ItemCategory::Job, 1)}});
    server.NotifyDropTreasure.Raise({Gone, {3, 0, 0}, 1, {item(ItemCategory::GuildCoin, 1)}});
    Pass(1.5);
    EXPECT_THAT(log->Text(), HasSubstr("Do not support drop from itemCategory<Job>"));
    EXPECT_EQ(Boxes(), 1);
    Destroy(&player->Transform->Transform());
    player->RemoveEntity();
    Pass(0.3);
    EXPECT_EQ(Boxes(), 0) << "none is left lying in the next area";
    EXPECT_EQ(Heard<ConsumeDropItemCompleteEvent>().size(), 5u);
}

TEST_F(DropTest, NumbersComeOneByOneAndTheOldestMakeRoom) {
    using enum Types::SkillEffectType;
    Hit({{Damage, 1, 0}, {CriticalDamage, 2, 0}});
    // Two effects of one hit do not appear together: after 2 steps only the first is shown, after
    // 10 more both.
    Step(2);
    EXPECT_THAT(Numbers(), ElementsAre("1"));
    Step(10);
    EXPECT_THAT(Numbers(), ElementsAre("1", "2"));

    // Sixty hits compete for the places. The count must equal the maximum even after a low memory
    // notice, and the newest, 159, is shown while 100 has gone.
    for (int amount = 100; amount < 160; ++amount) Hit({{amount % 2 ? Damage : CriticalDamage, amount, 0}});
    System::RaiseLowMemory();
    Step();
    EXPECT_EQ(std::ssize(Numbers()), Get<CombatTextFactory>().MaxCombatTextOnScreen());
    EXPECT_TRUE(Numbers().contains("159") && !Numbers().contains("100"));
    Teleport(TeleportStep::ClearMemory);
    EXPECT_THAT(Numbers(), ElementsAre());

    // The player fights in skirmish 1 and Slime in skirmish 2, both in combat, so a hit on Slime
    // brings no number.
    Get<SkirmishFactory>().BuildSkirmish(1).Skirmish->Setup(Gone);
    for (const auto& [unit, skirmish] : {std::pair(Player, 1), std::pair(Slime, 2)}) {
        ICombatStatusComponent& combat = *Get<BattleStatusFactory>().BuildBattleStatusCombat(unit).Combat;
        combat.SkirmishId = skirmish;
        combat.SetInCombat(true);
    }
    Hit({{Damage, 1, 0}});
    EXPECT_THAT(Numbers(), ElementsAre()) << "of another fight than the player's";
}

}

}
