/*
 * Checks how battle and field mediators turn server notifications into the game's own events, and
 * requests into calls. A test fills the master tables it needs and calls OnLoaded, joins a
 * mediator and listens to it, and then sends through the scripted game server. Listening has to
 * come before sending, or the event is missed. Many cases use NoSuchRow, whose handling differs
 * from one message to the next: some drop the entry, others go on with a default.
 */
#include "network/tcp/BattleFamilies.h"
#include "network/tcp/CharactersFamilies.h"
#include "network/tcp/FieldFamilies.h"
#include "network/tcp/SessionFamilies.h"
#include "tests/world/mediators/ScriptedServers.h"
#include "world/mediators/battle/ActiveWeaponDeckMediator.h"
#include "world/mediators/battle/BattleStatusMediator.h"
#include "world/mediators/battle/DropMediator.h"
#include "world/mediators/battle/EnchantMediator.h"
#include "world/mediators/battle/PlayerSkillMediator.h"
#include "world/mediators/battle/SkillMediator.h"
#include "world/mediators/battle/StatusMediator.h"
#include "world/mediators/harvest/PlayerHarvestMediator.h"
#include "world/mediators/units/EmotionMediator.h"
#include "world/mediators/units/PlayerMoveMediator.h"
#include "world/mediators/units/TeleportMediator.h"
#include "world/mediators/units/UnitAppearMediator.h"

using namespace Types;
using namespace World;

namespace {

using FieldProviders = ScriptedServers;

// The maximum comes before the current value in each pair, while the parameters take mp first. Hp
// is out of 100. With the maximum of mp left at 0, an ordinary status update reads as that of a
// creature.
GmclBattleStatus StatusOf(int64_t hp, int32_t mp = 0, int32_t maxMp = 0) { return {{100, hp}, {maxMp, mp}}; }

}

// Creatures sent between the begin and the end of the player's appearance were there already and
// appear without a spawn animation; those sent later get one.
TEST_F(FieldProviders, OnlyCreaturesThatComeAfterThePlayerSpawn) {
    masters->CreatureTable->items = {{.ID = 1, .VisualKitId = 11}};
    masters->OnLoaded();
    auto& units = Join<UnitAppearMediator>();
    const Heard players(units.NotifyPlayerAppear);
    const Heard creatures(units.NotifyCreatureAppear);

    Send(game.Teleport->OnBeginAppearNotification, 3,
         {.Unit = {.Id = Me, .Name = "アオイ", .Position = {1, 2, 3, Angle::Left}}});
    Send(game.Teleport->OnAppearCreatureNotification, 1,
         {.Unit = {.Id = 20, .Position = {1, 2, 3, Angle::Left}}, .MasterCreatureId = 1}, 0);
    Send(game.Teleport->OnEndAppearNotification, 3);
    // An unknown master row does not keep the creature away: it is announced with visual kit 0,
    // and the gap is logged. The position is left out too, which gives Facing::Right.
    Send(game.Teleport->OnAppearCreatureNotification, 1, {.Unit = {.Id = 21}, .MasterCreatureId = NoSuchRow},
         {});

    const auto& [teleportId, player] = players.at(0);
    EXPECT_EQ(std::tie(teleportId, player.UnitId, player.CharacterName, player.AppearPosition, player.Facing),
              std::tuple(3, Me, "アオイ", glm::vec3(1, 2, 3), Facing::Left));
    const auto of = [&](size_t i) {
        const CreatureAppearance& creature = std::get<1>(creatures.at(i));
        return std::tuple(creature.CreatureVisualKitId, creature.Facing, creature.MaxCapacity,
                          creature.DoSpawnAnimation);
    };
    // The capacity sent as 0 stays 0 and the one left out stays empty, so the two can be told
    // apart.
    EXPECT_EQ(of(0), std::tuple(11, Facing::Left, 0, false));
    EXPECT_EQ(of(1), std::tuple(0, Facing::Right, std::nullopt, true));
    EXPECT_LOGGED("Missing creatureData <404>");
}

// Of three servants the middle one has no master row and is skipped with a log entry, without
// stopping the one after it. The owner is the second id of the message, here Other, and not the
// caster.
TEST_F(FieldProviders, AnUnknownServantStaysAwayAndTheOthersFollowTheTarget) {
    masters->ExcelServantTable->items = {{.ID = 1, .VisualKitId = 11}};
    masters->OnLoaded();
    const Heard summons(Join<UnitAppearMediator>().NotifySummonAppearFromSkillAction);
    Send(game.Summon->OnSummonNotification, Me, Other, {{30, 1}, {31, NoSuchRow}, {32, 1}});
    ASSERT_EQ(summons.size(), 2u);
    const auto& [caster, last] = summons[1];
    EXPECT_EQ(std::tie(caster, last.UnitId, last.OwnerId, last.CreatureVisualKitId),
              std::tuple(Me, 32, Other, 11));
    EXPECT_LOGGED("Missing Servant Data Id<404>");
}

// The first two numbers of the rectangle become x and z of the collider's centre and the last two
// its width and depth. The height of the centre comes from the position. The collider's own height
// is a fixed 1024, so the point can be reached from far above or below.
TEST_F(FieldProviders, AHarvestPointIsReachedFromAnyHeight) {
    const Heard points(Join<UnitAppearMediator>().NotifyHarvestAppear);
    Send(game.Teleport->OnAppearCollectObjectNotification, 1,
         {.Position = {0, 3, 0}, .Rect = {10, 20, 4, 6}});
    EXPECT_EQ(std::get<1>(points.at(0)).ColliderCenter, glm::vec3(10, 3, 20));
    EXPECT_EQ(std::get<1>(points.at(0)).ColliderSize, glm::vec3(4, 1024, 6));
}

// The first teleport names an area without a row and is only logged. For the second, the field 3
// and the layout 7 come from the area's row, the other values from the message.
TEST_F(FieldProviders, ATeleportToAnUnknownAreaNeverBegins) {
    masters->ExcelAreaTable->items = {{.ID = 2, .FieldId = 3, .VisualKitId = 7}};
    masters->OnLoaded();
    const Heard begun(Join<TeleportMediator>().NotifyBeginTeleport);
    Send(game.Teleport->OnBeginTeleportNotification, 5, 60, NoSuchRow, 1);
    Send(game.Teleport->OnBeginTeleportNotification, 6, 60, 2, 9);
    ASSERT_EQ(begun.size(), 1u);
    const TeleportInformation& to = begun[0];
    EXPECT_EQ(std::tie(to.TeleportId, to.NextAreaId, to.NextAreaLayoutId, to.NextMasterFieldId,
                       to.NextChannelNumber),
              std::tuple(6, 60, 7, 3, 9));
    EXPECT_LOGGED("Missing ExcelAreaData Id<404>!");
}

TEST_F(FieldProviders, ARefusedWalkTellsWhereTheServerHasTheCharacter) {
    using Place = std::optional<glm::vec3>;
    const glm::vec3 start(9, 0, 0), a(1, 0, 0), c(3, 0, 0);
    // Each row gives the server's result and granted path, then the place the caller is told for
    // now and the one offered instead. Now is the first granted point, or the start when nothing
    // was granted. Only a partial success offers another place, the last point granted: with 1, 2
    // and 3 that is 1 now and 3 instead.
    const struct {
        MoveResult result;
        std::vector<GmclPosition> granted;
        Place now, instead;
    } cases[] = {{MoveResult::PathPartialSuccess, {{1}, {2}, {3}}, a, c},
                 {MoveResult::FindNearCoordinate, {{1}}, a, {}},
                 {MoveResult::MovePathFailed, {{1}, {3}}, a, {}},
                 {MoveResult::NotMoveState, {}, start, {}}};
    auto& move = Join<PlayerMoveMediator>();
    for (const auto& expected : cases) {
        // Set anew for each row. It refers to the row and to locals of the loop, so the request
        // has to be answered before the turn ends.
        game.Move->SendBeginMoveUnitRequest.Handler = [&](auto&, const GmclPosition& from, const auto& path,
                                                          auto& result, float&, auto& granted) {
            // The facing passed to RequestMove goes with the starting point alone; the point on
            // the path carries Right, even though the walk leads from x 9 to x 3.
            EXPECT_EQ(std::tuple(from.Angle, path.at(0).Angle), std::tuple(Angle::Left, Angle::Right));
            std::tie(result, granted) = std::tie(expected.result, expected.granted);
        };
        std::tuple<Place, Place> told;
        move.RequestMove(start, {c}, Facing::Left, {},
                         [&](float, Place now, Place instead, MoveResult) { told = {now, instead}; });
        // The answer arrives only once the servers have been run, so the result is not read before
        // this.
        Settle();
        EXPECT_EQ(told, std::tie(expected.now, expected.instead)) << NameOf(expected.result);
    }
}

// Which event is raised depends on the mp in the status and not on the unit's id. All handlers
// write into one string, so their order is checked as well.
TEST_F(FieldProviders, TheMaximumOfMpTellsCharactersFromCreatures) {
    auto& battle = Join<BattleStatusMediator>();
    std::string heard;
    battle.NotifyCharacterBattleStatusUpdate +=
        [&](const auto& s) { heard += Format("character {0} {1} {2}, ", s.UnitId, s.Hp, s.Mp); };
    battle.NotifyCreatureBattleStatusUpdate +=
        [&](const auto& s) { heard += Format("creature {0} {1}, ", s.UnitId, s.Hp); };
    battle.NotifyDebugCharacterBattleStatusUpdate += [&](const auto&) { heard += "debug character, "; };
    battle.NotifyDebugCreatureBattleStatusUpdate += [&](const auto&) { heard += "debug creature"; };
    battle.NotifyRevive += [&](int64_t, const glm::vec3& at) { heard += Format("revived at {0}, ", at.x); };

    // A maximum of 9 makes even the player's own id a creature, while 10 makes the next unit a
    // character. A revival tells the status first and then the place. An added enchantment passes
    // on the status it carries although its master row is unknown.
    Send(game.Battle->OnStatusUpdateNotification, Me, StatusOf(50, 4, 9));
    Send(game.Battle->OnReviveNotification, Other, {5}, StatusOf(30, 4, 10));
    Send(game.Enchant->OnAddEnchantNotification, Me, 20, StatusOf(60), 1, NoSuchRow, 0);
    // Both debug updates have a maximum of 0 and differ only in the current mp: 5 is told as a
    // character, 0 as a creature. The debug path thus goes by another value than the ordinary one.
    Send(game.Debug->OnBattleStatusUpdateNotification, Me, StatusOf(1, 5, 0));
    Send(game.Debug->OnBattleStatusUpdateNotification, Me, StatusOf(1));
    EXPECT_EQ(
        heard,
        "creature 7 50, character 8 30 4, revived at 5, creature 20 60, debug character, debug creature");
}

// Elements 6 and -1 are dropped and only Fire with its count of 2 is left. An empty list is still
// announced, since it says that no anima remains. The creature that appears first adds nothing to
// what is heard.
TEST_F(FieldProviders, AnimaOfAnUnknownElementIsDropped) {
    const Heard animas(Join<BattleStatusMediator>().NotifyAnimaStatusUpdate);
    Send(game.Teleport->OnAppearCreatureNotification, 1, {}, {});
    Send(game.Battle->OnAnimaStatusUpdateNotification, Me,
         {{Element(6), 1}, {Element::Fire, 2}, {Element(-1), 3}});
    Send(game.Battle->OnAnimaStatusUpdateNotification, Me, {});
    ASSERT_EQ(animas.size(), 2u);
    ASSERT_EQ(std::get<1>(animas[0]).size(), 1u);
    EXPECT_EQ(std::get<1>(animas[0])[0].Count, 2);
}

// The power of 900 travels beside the status and is put into it. The whole struct is compared, so
// a value that strayed into another field would fail the test too.
TEST_F(FieldProviders, AStatusKeepsItsMagicAttack) {
    const Heard statuses(Join<StatusMediator>().NotifyCharacterStatusUpdate);
    Send(game.Character->OnStatusUpdateNotification, Other, 900, {}, {.Hp = 1, .MagicAttack = 3});
    EXPECT_EQ(statuses.at(0),
              std::tuple(Other, World::CharacterStatus{.MagicAttack = 3, .Hp = 1, .OverallPower = 900}));
}

// The server sends hits in waves, and the result groups them by target in the order in which
// targets are first hit.
TEST_F(FieldProviders, HitsAreSortedByTargetInTheOrderOfTheFirst) {
    masters->SkillTable->items = {{.ID = 1, .VisualKitId = 11}};
    masters->OnLoaded();
    const Heard actions(Join<SkillMediator>().NotifySkillExecuteResult);
    const Heard own(Join<PlayerSkillMediator>().NotifyPlayerSkillExecuteResult);
    const auto on = [](int64_t unitId, int64_t hp) {
        return GmclSkillTargetEffectInfo{unitId, StatusOf(hp), {}};
    };
    // The first wave hits 22 and 21, the second 21 and 23. Unit 22 has two enchantment entries,
    // and 24 has one without being hit.
    const auto cast = [&](int64_t caster, int64_t masterSkillId) {
        Send(
            game.Skill->OnExecuteSkillResultNotification, caster, 5, masterSkillId, 2, 22,
            SkillInvoker::Weapon, 101, StatusOf(70, 3), 0,
            {{1, {on(22, 90), on(21, 80)}}, {2, {on(21, 60), on(23, 50)}}},
            {{22, {{.MasterEnchantId = 1}}}, {24, {{.MasterEnchantId = 2}}}, {22, {{.MasterEnchantId = 3}}}});
    };
    cast(Other, 1);
    // With an unknown skill no action is announced, only logged, yet the player still learns the
    // own hp, maximum, mp and the 22 from the message.
    cast(Me, NoSuchRow);

    ASSERT_EQ(actions.size(), 1u);
    EXPECT_EQ(actions[0].SkillVisualKitId, 11);
    std::string results;
    for (const SkillResult& result : actions[0].SkillResults) {
        results += Format("[{0}", result.TargetUnitId);
        for (const SkillHitResult& hit : result.HitResult) results += Format(" hp{0}", hit.UnitHp);
        for (const auto& enchant : result.EnchantEffects) results += Format(" e{0}", enchant.MasterEnchantId);
        results += "]";
    }
    // Unit 21 collects both hits in order. For 22 the later enchantment entry replaces the
    // earlier, so only e3 is left. Unit 24 comes last, with an enchantment and no hit.
    EXPECT_EQ(results, "[22 hp90 e3][21 hp80 hp60][23 hp50][24 e2]");
    ASSERT_EQ(own.size(), 1u);
    EXPECT_EQ(own[0], std::tuple(70, 100, 3, 22));
    EXPECT_LOGGED("Missing excelSkillData 404");
}

// The caller counts slots from 0 and the server from 1. The handler accepts only slot 1, so
// request 0 succeeds and request 1 reaches the server as 2 and is refused. The log shows the
// server's number.
TEST_F(FieldProviders, HandSlotsCountFromOneOnTheWire) {
    game.Skill->SendDrawWeaponSkillRequest.Handler = [](auto&, int64_t slot, int64_t& weapon, int64_t& skill,
                                                        auto& result) {
        std::tie(weapon, skill) = std::tuple(101, 55);
        if (slot != 1) result = DrawWeaponSkillRequestResult::NotEmptyDrawSlot;
    };
    auto& deck = Join<ActiveWeaponDeckMediator>();
    EXPECT_EQ(*AnswerTo(deck.RequestDrawWeaponCard, 0), std::tuple(101, 55));
    EXPECT_EQ(AnswerTo(deck.RequestDrawWeaponCard, 1).Error(),
              DrawWeaponSkillRequestResult::NotEmptyDrawSlot);
    EXPECT_LOGGED("Failed to request DrawWeaponCard slot[2] reason<NotEmptyDrawSlot>");

    const Heard recasts(deck.NotifyPlayerSkillRecast);
    // The recast of another unit is ignored; the player's own comes through with its numbers
    // unchanged.
    Send(game.Skill->OnSkillRecastNotification, Other, 1, 1000);
    Send(game.Skill->OnSkillRecastNotification, Me, 2, 2000);
    EXPECT_EQ(recasts.size(), 1u);
    EXPECT_EQ(recasts.at(0), std::tuple(2, 2000));
}

// The row sits in the table for mp reduction, so the lookup has to reach beyond a single kind. The
// event carries the visual kit 22 and not the master id 2. Removing an enchantment with an unknown
// master id raises no event and is logged.
TEST_F(FieldProviders, EnchantmentsOfEveryKindAreFoundAndUnknownOnesDropped) {
    masters->EnchantTable->mpReductionEnchants = {
        {{.ID = 2, .VisualKitId = 22, .EnchantEffect = EnchantEffect::MpConsumeReduction}}};
    masters->OnLoaded();
    auto& enchants = Join<EnchantMediator>();
    const Heard added(enchants.NotifyEnchantAdd);
    const Heard removed(enchants.NotifyEnchantRemove);
    Send(game.Enchant->OnAddEnchantNotification, Me, Other, {}, 50, 2, 9000);
    Send(game.Enchant->OnRemoveEnchantNotification, Other, {}, 51, NoSuchRow);
    const auto& [caster, target, enchant] = added.at(0);
    EXPECT_EQ(std::tie(caster, target, enchant.EnchantInstanceId, enchant.EnchantVisualKitId,
                       enchant.EnchantEndTime),
              std::tuple(Me, Other, 50, 22, 9000));
    EXPECT_TRUE(removed.empty());
    EXPECT_LOGGED("missing enchant from masterEnchantId<404>");
}

TEST_F(FieldProviders, TheEmoteMinusOneIsAStop) {
    auto& emotions = Join<EmotionMediator>();
    const Heard started(emotions.NotifyCharacterExecuteEmotion),
        playing(emotions.NotifyCharacterExecutingEmotion);
    const Heard stopped(emotions.NotifyCharacterStopEmotion);
    // Each id is sent both as an emote that starts and as one already playing. Id 3 raises one
    // event of each kind. Id -1 raises a single stop for its two messages, so only one of them
    // counts as a stop.
    for (const int64_t id : {3, -1}) {
        Send(game.Emotion->OnExecuteEmotionNotification, Other, {.MasterEmotionId = id});
        Send(game.Emotion->OnExecutingEmotionNotification, Other, {.MasterEmotionId = id});
    }
    EXPECT_EQ(std::tuple(started.size(), playing.size(), stopped.size()), std::tuple(1u, 1u, 1u));
}

// Boxes with the same category and id become one entry, in the order of first appearance. Each
// entry is then completed from the sets granted for the battle.
TEST_F(FieldProviders, BoxesOfOneItemMergeAndAreCompletedFromTheBattlesGrant) {
    using enum ItemCategory;
    const auto box = [](ItemCategory category, int64_t id) {
        return GmclDropItem{.ItemCategory = category, .MasterItemId = id, .Amount = 1};
    };
    const ObtainedItemSet ofQuest{.ObtainedReason = ObtainedReason::QuestReward,
                                  .ObtainedArmors = {{.AfterArmor = {.MasterArmorId = 1}}}};
    // An empty BattleDrop set is sent ahead of this one, so the details cannot come from the first
    // matching set alone.
    const ObtainedItemSet ofBattle{
        .ObtainedReason = ObtainedReason::BattleDrop,
        .ObtainedFoods = {{Types::Food{.Amount = 3}, {.MasterFoodId = 1, .Amount = 5}},
                          {{}, {.MasterFoodId = 2, .Amount = 4}}},
        .ObtainedWeapons = {{Types::Weapon{.Level = 3}, {.MasterWeaponId = 1, .Level = 4}, {}}},
        .ObtainedGuildCoin = {{100, 150}},
        .ObtainedTickets = {{{}, {.MasterTicketId = 1, .Amount = 2}}}};
    auto& drops = Join<DropMediator>();
    const Heard treasures(drops.NotifyDropTreasure);
    const Heard balls(drops.NotifyDropExp);
    Send(game.Creature->OnCreatureDropNotification, 20, 1, {},
         {box(Weapon, 1), box(Food, 1), box(Weapon, 1), box(Food, 1), box(Food, 2), box(Armor, 1),
          box(GuildCoin, 0), box(Ticket, 1)},
         {}, {ofQuest, {.ObtainedReason = ObtainedReason::BattleDrop}, ofBattle});

    std::vector<std::string> told;
    for (const auto& drop : treasures.at(0).DropItemInfos) {
        told.push_back(Format("{0} +{1} ={2}{3}{4}", drop.ItemCategory, drop.DropAmount, drop.AvailableAmount,
                              drop.IsNew ? " new" : "", drop.IsLevelUp ? " up" : ""));
    }
    // Two weapon boxes give +2, and the level going from 3 to 4 gives the mark. Where the grant
    // has amounts before and after, the difference counts and not the boxes: one box of food 2 is
    // told as +4, and the coins as 150 - 100 = 50. The armour is only in the quest's set, which is
    // passed over, so it keeps its box count and an available amount of 0. The ticket had nothing
    // before, but is not marked new.
    EXPECT_EQ(told, (std::vector<std::string>{"Weapon +2 =0 up", "Food +2 =5", "Food +4 =4 new",
                                              "Armor +1 =0", "GuildCoin +50 =150", "Ticket +2 =2"}));
    EXPECT_TRUE(balls.empty());
}

TEST_F(FieldProviders, AHarvestTellsWhatWasGained) {
    const Heard yields(Join<PlayerHarvestMediator>().NotifyHarvestResult);
    // A harvest that yields nothing raises no event, so the single result below belongs to the
    // second message.
    Send(game.Collect->OnCollectResultNotification, {}, {});
    Send(game.Collect->OnCollectResultNotification,
         {{.ObtainedFoodMaterials = {{{}, {.Amount = 3}}}},
          {.ObtainedFoodMaterials = {{FoodMaterial{.Amount = 5}, {.Amount = 8}}}}},
         {});
    ASSERT_EQ(yields.size(), 1u);
    const auto of = [&](size_t i) {
        const auto& material = yields[0].FoodMaterialInfos.at(i);
        return std::tuple(material.IsNewMaterial, material.ObtainedAmount, material.Amount);
    };
    // Materials from both sets end up in one result. Without an amount before, all 3 are gained
    // and the material is new; going from 5 to 8 also gains 3, but is not new.
    EXPECT_EQ(of(0), std::tuple(true, 3, 3));
    EXPECT_EQ(of(1), std::tuple(false, 3, 8));
}
