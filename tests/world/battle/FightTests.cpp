/*
 * Plays one fight from start to end in the full game against a test server: another player walks
 * and waves, a slime is fought and falls, then the player falls and rises. The stage on the server
 * is told what happens, and the checks read what the client's nodes and views make of it. The
 * waits must keep their order, since later checks build on the state that earlier ones reached.
 */
#include <gmock/gmock.h>

#include "app/session/AccountAgent.h"
#include "platform/scene/Search.h"
#include "platform/text/RichText.h"
#include "tests/TestGame.h"
#include "world/ecs/contexts/FieldContext.h"
#include "world/ecs/core/Composition.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/FieldObjects.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/hud/CombatTextFactory.h"
#include "world/mediators/hud/KnockedOutWindowMediator.h"
#include "world/views/LegacyUnit.h"
#include "world/views/text/CombatTextViews.h"

namespace World {

namespace {

using State = UnitControllerState;

constexpr int32_t Meadow = 2, SlimeRow = 1, AttackUpRow = 1, Wave = 1;

class FightTest : public TestGame {
  protected:
    static Composition& TheWorld() { return Need(Platform::Find<FieldContext>()).GetComposition(); }
    static Entities& NodesDB() { return TheWorld().NodesDB(); }
    static LegacyUnit& View(int64_t id) {
        return *Need(NodesDB().TryQueryNode<UnitViewNode>(id)).View->UnitView;
    }
    // The node is looked up first, since View needs one that exists.
    static bool IsShown(int64_t id) {
        return NodesDB().TryQueryNode<UnitViewNode>(id) && View(id).IsActiveModel();
    }

    // Those on the screen, by their ids.
    static std::set<int64_t> Numbers() {
        // Ids are kept, not texts, so a new number is told from an old one of the same amount.
        std::set<int64_t> shown;
        for (const CombatTextNode& node : NodesDB().QueryNodes<CombatTextNode>()) {
            const auto& text = dynamic_cast<CombatTextViewBase&>(node.View()).text;
            if (text && text->IsEnabled()) shown.insert(node.InstanceId());
        }
        return shown;
    }

    // The server's words come in bursts, up to 200 ms late.
    void StutterUntil(const std::function<bool()>& condition, const char* what) {
        // Four of every five steps are silent, so 4 x 0.05 gives the 200 ms. After 600 steps, 30
        // seconds of game time, the wait fails.
        for (int step = 0; step < 600 && !condition(); ++step) {
            if (step % 5 == 4) {
                servers->Forget();
            } else {
                servers->Tell("game silent");
            }
            Step(0.05);
        }
        // The loop can end after a silent step, so the silence is lifted here in either case.
        servers->Forget();
        ASSERT_TRUE(condition()) << what;
    }
};

TEST_F(FightTest, PlayersWalkWaveFightFallAndRiseAgainOverAStutteringLine) {
    Enter();
    Server::Stage& stage = servers->Stage;
    const int64_t player = App::AccountAgent::CurrentCharacterId();
    stage.SendTo(player, Meadow, Types::GmclPosition{-10, 0, 0});
    HurryUntil([] { return App::AccountAgent::CurrentMasterAreaId() == Meadow; }, "the meadow");
    WaitForField();

    const int64_t other = stage.AddPlayer("ミオ", Meadow, {-12, 0, 1});
    HurryUntil([&] { return IsShown(other); }, "the other player");
    stage.Walk(other, {-9, 0, 1});
    HurryUntil([&] { return View(other).CurrentStateIs(State::Walk); }, "her walk");
    // She can be idle before the walk too, so this means a stop only because the walk was seen
    // first.
    HurryUntil([&] { return View(other).CurrentStateIs(State::Idle); }, "her stop");
    stage.Emote(other, Wave);
    HurryUntil([&] { return View(other).IsEmoting(); }, "her emote");

    const int64_t slime = stage.SpawnNear(player, SlimeRow, {-8.5f, 0, 0});
    HurryUntil([&] { return IsShown(slime); }, "the slime");
    stage.Enchant(player, AttackUpRow);
    stage.Fight(player, slime);
    const auto hp = [&] { return NodesDB().TryQueryNode<BattleStatusHpNode>(slime)->Hp->Hp; };
    // The stage strikes before the weapon is drawn, as no game does: the next blow is the one to watch.
    StutterUntil([&] { return View(player).CurrentStateIs(State::CombatIdle); }, "the drawn weapon");
    const int64_t before = hp();
    StutterUntil([&] { return hp() < before; }, "a blow");
    // Numbers already up when the hp fell are set aside, so only one that appears afterwards ends
    // the wait.
    const std::set<int64_t> former = Numbers();
    const auto isNew = [&](int64_t number) { return !former.contains(number); };
    StutterUntil([&] { return std::ranges::any_of(Numbers(), isNew); }, "its number");
    EXPECT_TRUE(View(player).CurrentStateIs(State::CombatAction));
    EXPECT_TRUE(View(player).HasEnchant());

    StutterUntil([&] { return hp() == 0; }, "the last blow");
    // The hp is already 0 here while the slime still stands, as its view falls later than the
    // status changes.
    EXPECT_FALSE(View(slime).IsDead()) << "before that has landed";
    StutterUntil([&] { return View(slime).IsDead(); }, "its fall");
    EXPECT_FALSE(Numbers().empty());
    HurryUntil([] { return !NodesDB().QueryNodes<ExpDropNode>().empty(); }, "the experience");

    int offers = 0;
    auto& window = TheWorld().Get<KnockedOutWindowMediator>();
    // Counting begins before the hp is set to 0, so no offer can be missed.
    window.NotifyShowKnockedOutWindow += [&](auto...) { ++offers; };
    stage.SetHp(player, 0);
    HurryUntil([&] { return View(player).CurrentStateIs(State::Dead); }, "the player's fall");
    EXPECT_FALSE(View(player).HasEnchant());
    HurryUntil([&] { return !View(player).IsDead(); }, "the revival");
    EXPECT_EQ(offers, 0) << "outside a quest";
    EXPECT_FALSE(IsShown(slime));
}

}

}
