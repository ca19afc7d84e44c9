/*
 * Plays the battle panel the way a player would: the fixture sends the player out of town, spawns
 * foes beside him, and then fingers press what is on the screen. The tests set up HP, MP, levels
 * and enchantments on the stage server, wait until the views have caught up, and compare what is
 * shown with what the node database holds. Most steps depend on the one before, since a slot
 * emptied by one tap is what the next tap draws into. A log sink turns any exception logged along
 * the way into a failure.
 */
#include "assets/AssetSystem.h"
#include "data/masterdata/MasterDataTable.h"
#include "platform/scene/Template.h"
#include "platform/ui/Sight.h"
#include "server/belongings/Character.h"
#include "tests/whole/Tour.h"
#include "tests/world/player/PlayerTest.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/hud/panel/ActivatableFoodCardView.h"
#include "world/hud/panel/ActiveWeaponPanelView.h"
#include "world/hud/panel/MpGaugeView.h"
#include "world/hud/panel/RandomWeaponCardView.h"
#include "world/mediators/food/PlayerFoodDeckMediator.h"
#include "world/mediators/hud/ActiveEnchantPanelMediator.h"

namespace World {

namespace {

using Fingers::Shows, Fingers::Tap;

class BattlePanel : public PlayerTest {
  protected:
    static constexpr int32_t Boss = 8, Sandwich = 1;

    // Takes the sink away with the fixture, so the log does not keep a callback beyond the test
    // that added it.
    ~BattlePanel() override { Log::RemoveSink(_sink); }

    void GoOut() {
        servers->Stage.SendTo(Player(), Meadow);
        WaitForArea(Meadow);
        Pass(0.5);
    }
    // Gives null for a slot that holds no card, which the waits below use as their sign that a
    // card has been played or trashed. The result is looked up anew at each call, so call it again
    // after a draw instead of keeping the pointer.
    static ActivatableWeaponCardView* Card(const std::string& slot) {
        const auto found = Sight::Find(slot + "/WeaponCard");
        return found.empty() ? nullptr : found.front()->Get<ActivatableWeaponCardView>();
    }
    static int32_t Mp() { return NodesDB().TryQueryNode<BattleStatusMpNode>(Player())->Mp->Mp; }
    // Counts the balls that the gauge shows, while Mp reads the component. The two may differ
    // while balls are flying, so compare them after a wait.
    static int32_t Balls() { return Need(Platform::Find<MpGaugeView>()).LitBalls(); }
    // Puts the foe two units along X from where the server has the player, near enough for a
    // fight, and returns its unit id.
    int64_t SpawnEnemy() {
        Types::GmclPosition place = servers->Stage.PositionOf(Player());
        place.X += 2;
        return servers->Stage.SpawnNear(Player(), Boss, place);
    }

  private:
    // Added as the fixture is built, so exceptions logged while the player enters count as well.
    // An exception that the game catches and merely logs would otherwise go unnoticed.
    const int64_t _sink = Log::AddSink([](Log::Level level, std::string_view text, std::string_view) {
        EXPECT_NE(level, Log::Level::Exception) << text;
    });
};

TOUR(BattlePanel, CardsAreHeldPlayedDrawnAndTrashed) {
    Enter();
    EXPECT_FALSE(Shows("WeaponCard")) << "not in a town";
    servers->Stage.RaiseToLevel(Player(), 20);
    GoOut();

    SpawnEnemy();
    Pass(0.3);
    // Kept for the whole tour: its description is looked for during the hold, and it is the one
    // candidate of the shuffle at the end.
    const auto weapon = Need(Card("MainCardSlot")).Weapon();
    Fingers::Hold("MainCardSlot/WeaponCard", 0.55, [&] {
        EXPECT_TRUE(Shows(weapon->FatalSkill.SkillDescription));
        NotePicture("a card is held", 0);
    });
    Pass(0.4);
    EXPECT_FALSE(Shows(weapon->FatalSkill.SkillDescription));
    EXPECT_FALSE(Commands().IsBusy()) << "a card that was held is not played";

    // The press begins on a neighbour and slides over.
    const Ref<ActivatableWeaponCardView> main = Card("MainCardSlot");
    Fingers::Drag(Fingers::PlaceOf("Slot1/WeaponCard"), Fingers::PlaceOf("MainCardSlot/WeaponCard"), 0.1);
    // The start of the performance has to be seen first. Right after the drag the card is not
    // performing yet, so the second wait alone would be over before the card was played.
    HurryUntil([&] { return main->IsPerforming(); }, "the main card's turn");
    HurryUntil([&] { return !main->IsPerforming() && Card("MainCardSlot"); }, "its return");
    // The card is back in its slot but still in its recast, so the tap that follows has to bring
    // up a message instead of a second play.
    EXPECT_FALSE(main->IsUsable());
    Pass(0.4);
    Tap("MainCardSlot/WeaponCard");
    Fingers::WaitFor("今は使えません");
    NotePicture("not now", 0.3);

    // With the MP filled up, neither playing this card nor drawing the next one can fail for its
    // cost.
    servers->Stage.SetMp(Player(), 10);
    Pass(0.3);
    Tap("Slot1/WeaponCard");
    HurryUntil([&] { return Shows("Slot1/DrawButton"); }, "the empty slot");
    Pass(0.3);
    Tap("Slot1/DrawButton");
    HurryUntil([&] { return Card("Slot1"); }, "the drawn card");
    EXPECT_FALSE(Shows("Slot1/DrawButton"));

    Tap("TrashButton");
    HurryUntil([&] { return !Card("Slot1") && !Card("Slot2"); }, "the empty hand");
    Pass(0.5);
    EXPECT_TRUE(Need(Platform::Find<TrashWeaponCardHandButtonView>()).IsCooldown());
    NotePicture("an empty hand", 0);
    // Without MP the tap on the draw button has to be answered by the message about MP, and the
    // slot stays empty.
    servers->Stage.SetMp(Player(), 0);
    Pass(0.3);
    Tap(Fingers::PlaceOf("Slot1/DrawButton"));
    Fingers::WaitFor("MPが足りません");
    // The main card was played long before, and the tour waits here for its recast to run out
    // before the wheel uses it.
    HurryUntil([&] { return main->IsUsable(); }, "the end of the recast");
    HurryUntil([&] { return Balls() == Mp(); }, "the balls");

    const auto card = Foundation::AssetSystem::LoadAssetAsync<SceneObject>("ui/battle/RandomWeaponCard");
    HurryUntil([&] { return card.IsCompleted(); }, "the card's template");
    // The wheel is built from its template by hand, so that the shuffle can be given a list with a
    // single card. That is the edge case: there is no second card to turn to, and the animation
    // must still come to its end.
    auto& wheel = *Instantiate(*card.Result())->Get<RandomWeaponCardView>();
    wheel.Object().Add<CanvasGroup>();
    bool hasStopped = false;
    // Attached before the shuffle starts, so that even an end that came at once would be noticed.
    wheel.OnEndAnimation += [&] { hasStopped = true; };
    wheel.StartShuffle({weapon}, *main, 0);
    HurryUntil([&] { return hasStopped; }, "the end of a shuffle with one card only", 3.5);
}

// Runs four moments with two lengths of press, eight rounds in all. In each the main card is lit,
// something happens that could disturb the panel, and a press shortly afterwards must still play
// the card.
TEST_F(BattlePanel, ALitCardAnswersSlowTapsAtAnyMoment) {
    Enter();
    GoOut();
    // Clears the surroundings first, so that the foe spawned next is the one the player fights.
    for (const int64_t creature : servers->Stage.CreaturesAround(Player())) servers->Stage.SetHp(creature, 0);
    int64_t foe = SpawnEnemy();
    Pass(1.5);
    TapUnit(foe);
    HurryUntil([&] { return Field().IsFightingWith(foe); }, "the fight");

    const struct {
        const char* Name;
        std::function<void()> Come;
    } moments[] = {
        {"a new level",
         [&] { servers->Stage.RaiseToLevel(Player(), servers->Stage.Of(Player()).CurrentJob().Level + 1); }},
        {"a blow",
         [&] {
             // The HP is read once as the wait begins, and any later value below it counts as the
             // blow.
             const auto hp = [&] { return Need(Field().Own<BattleStatusHpNode>()).Hp->Hp; };
             HurryUntil([&, before = hp()] { return hp() < before; }, "a blow");
         }},
        {"another card", [&] { Tap("Slot1/WeaponCard"); }},
        {"the foe's fall",
         [&] {
             // The next foe is there before the present one falls, so the fight has somewhere to
             // go on. The exchange stores the new id in foe and hands back the old one, whose HP
             // becomes 0; the second round therefore fells the newer foe.
             const int64_t next = SpawnEnemy();
             Pass(1);
             servers->Stage.SetHp(std::exchange(foe, next), 0);
         }},
    };
    // Accepts null, because a slot may be empty while its card is being drawn.
    const auto isLit = [](const auto* card) { return card && card->IsUsable() && !card->IsPerforming(); };
    for (const auto& moment : moments) {
        // Both are shorter than the 0.55 with which the first tour opens a card's description, so
        // even the slow one has to count as a tap.
        for (const double held : {0.05, 0.35}) {
            // Blows and played cards from the round before have used up HP and MP. Both are
            // restored so that a round cannot fail because the player fell or could not pay.
            servers->Stage.SetHp(Player(), 10000);
            servers->Stage.SetMp(Player(), 10);
            // The moment called another card leaves this slot empty, and the wait below needs a
            // card in it.
            if (Shows("Slot1/DrawButton")) Tap("Slot1/DrawButton");
            HurryUntil([&] { return isLit(Card("MainCardSlot")) && isLit(Card("Slot1")); }, "lit cards");
            const auto& skill = Card("MainCardSlot")->Weapon()->FatalSkill;
            // A new time in this field is the proof that the skill was really used; the look of
            // the card would not be enough.
            const int64_t before = skill.ReusableTime;
            moment.Come();
            Pass(0.3);
            Fingers::Hold("MainCardSlot/WeaponCard", held);
            HurryUntil([&] { return skill.ReusableTime != before; }, moment.Name, 8);
        }
    }
}

TOUR(BattlePanel, FoodEnchantmentsMpAndAutomaticCombat) {
    Enter();
    servers->Stage.Give(Player(), Types::ItemCategory::Food, Sandwich, 5);
    const Types::Food carried{.Id = servers->Stage.Of(Player()).Foods.front().Id, .MasterFoodId = Sandwich};
    bool isCarried = false;
    // The sandwich goes into the middle of three places, which is why its card is found under
    // Food2 later on.
    TheWorld().Get<PlayerFoodDeckMediator>().RequestPlayerUpdateActiveFoodDeck(
        CarriedFoods{std::nullopt, carried, std::nullopt}, [&] { isCarried = true; }, {});
    HurryUntil([&] { return isCarried; }, "the new food deck");
    GoOut();
    Tap("Slot4/Lock");
    Fingers::WaitFor("ジョブのレベルが上がると");
    // The level opens the slot, yet the lock stays until the area changes, so the same tap now
    // gives a different reason.
    servers->Stage.RaiseToLevel(Player(), 10);
    Pass(4);
    Tap("Slot4/Lock");
    Fingers::WaitFor("次のエリアから");

    // Out of a fight MP is spent while its balls are still in the field, and comes back while they vanish.
    if (!NodesDB().TryQueryNode<BattleStatusCombatNode>(Player()))
        TheWorld().Get<BattleStatusFactory>().BuildBattleStatusCombat(Player());
    // Changes come every 0.2 seconds, faster than the balls can settle. The last value is 6, so
    // the gauge must still be below 6 shortly afterwards and at exactly 6 after three more
    // seconds, with no ball lost or counted twice.
    for (const int32_t mp : {0, 8, 2, 6}) {
        servers->Stage.SetMp(Player(), mp);
        Pass(0.2, 1.0 / 60);
    }
    Pass(0.6, 1.0 / 60);
    EXPECT_LT(Balls(), 6);
    Pass(3);
    EXPECT_EQ(Balls(), 6);
    for (const int32_t mp : {3, 6}) {
        servers->Stage.SetMp(Player(), mp);
        Pass(0.15, 1.0 / 60);
    }
    Pass(4);
    EXPECT_EQ(Balls(), 6);

    servers->Stage.Enchant(Player(), 3);
    servers->Stage.Enchant(Player(), 1);
    Fingers::Hold("EnchantIcon", 1, [] {
        EXPECT_TRUE(Shows("まもりの盾") && Shows("攻撃力アップ") && Shows("あと"));
        NotePicture("an enchantment is held", 0);
    });

    // An icon that goes under the finger leaves the others to be held.
    auto& enchants = TheWorld().Get<ActiveEnchantPanelMediator>();
    const auto* const passive = Data::Master().ExcelPassiveTable->Find(1);
    enchants.NotifyActiveAreaEnchantUpdate.Raise(AreaPassives{passive});
    // The update that comes during the hold contains icon 6 alone, so the icon under the finger is
    // taken away. If the panel went on believing that it was held, the hold on the area icon below
    // would show nothing or the wrong text.
    Fingers::Hold("EnchantIcon", 0.6, [&] {
        EnchantsByIcon poison;
        poison[6].push_back({.MasterEnchantId = 6});
        enchants.NotifyActiveEnchantUpdate.Raise(poison);
    });
    Fingers::Hold("AreaIcon", 0.6, [&] { EXPECT_TRUE(Shows(passive->Description) && !Shows("毒")); });

    // Who is nearly knocked out sees where his food is.
    const int64_t health = Need(Field().Own<BattleStatusHpNode>()).Hp->MaxHp;
    EXPECT_FALSE(Shows("MealSign"));
    // A quarter of the full HP is low enough for the sign to appear.
    servers->Stage.SetHp(Player(), health / 4);
    Fingers::WaitFor("MealSign");
    NotePicture("nearly knocked out", 0.3);

    Tap("ToFoodsButton");
    Pass(0.6);
    Fingers::Hold("Food2/FoodCard", 1, [] {
        EXPECT_TRUE(Shows("冒険者のサンドイッチ"));
        NotePicture("a dish is held", 0);
    });
    Pass(0.4);
    EXPECT_FALSE(Shows("WeaponCard"));
    auto& food = Need(Platform::Find<ActivatableFoodCardView>());
    const int32_t held = food.Food()->Amount;
    Tap("FoodCard");
    HurryUntil([&] { return food.Food()->Amount < held && !food.IsUsable() && !Shows("Selector"); },
               "the meal");
    // Clears the recast first, so that the amounts alone decide. It also leaves the food changed:
    // the label checked below comes from the call with 1 held and 2 that may be eaten.
    const auto isUsableWith = [&](int32_t amount) {
        food.Food()->ReusableTime = 0;
        food.Food()->SetAmount(amount, 2);
        return food.IsUsable();
    };
    EXPECT_TRUE(isUsableWith(1));
    food.SetSituation(true, true);
    EXPECT_TRUE(Shows("1/3")) << "the last one, though two might be eaten";
    EXPECT_FALSE(isUsableWith(0)) << "more might be eaten, but none is held";
    Pass(0.5);
    Tap("ToWeaponsButton");
    Fingers::WaitFor("WeaponCard");
    servers->Stage.SetHp(Player(), health);
    HurryUntil([] { return !Shows("MealSign"); }, "the end of the danger");

    SpawnEnemy();
    // The command of the meal has to be over before automatic combat is switched on, or the two
    // would compete for the player.
    HurryUntil([&] { return !Commands().IsBusy(); }, "the end of the meal");
    Tap("AutoCombatButton");
    EXPECT_TRUE(Shows("AutoCombatOn"));
    HurryUntil([&] { return Field().IsUnitInCombat(Player()); }, "the fight");
    NotePicture("automatic combat");
    Tap("AutoCombatButton");
    HurryUntil([&] { return !Shows("AutoCombatOn"); }, "the end of automatic combat");
}

}

}
