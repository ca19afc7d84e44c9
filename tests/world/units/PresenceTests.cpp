/*
 * Tests who and what is present in an area: teleports with their scenes and music, units that
 * appear, walk, jump and leave, and summons that follow their owner. The fixture plays the server
 * by raising mediator events and answering the load request, while the real engines turn these
 * into nodes and views. Each test teleports first, because units are announced for the area that
 * the teleport has set. After that it steps frames or lets time pass, and reads the result from
 * the nodes, the sound sources, the loaded scenes or the log.
 */
#include <gmock/gmock.h>

#include "app/session/AccountAgent.h"
#include "data/sound/SoundManager.h"
#include "platform/navigation/NavigationAgent.h"
#include "platform/physics/Collider.h"
#include "tests/world/TestWorld.h"
#include "world/camera/ThirdPersonCamera.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/EnchantEffectSequencer.h"
#include "world/ecs/sequencers/SkirmishSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/UnitDeadSequencer.h"
#include "world/ecs/sequencers/UnitDisappearSequencer.h"
#include "world/ecs/sequencers/UnitMoveSequencer.h"
#include "world/mediators/units/TeleportMediator.h"
#include "world/mediators/units/UnitAppearMediator.h"
#include "world/mediators/units/UnitMoveMediator.h"
#include "world/views/LegacyUnit.h"

namespace World {

namespace {

using enum EngineId;
using testing::ElementsAre, testing::HasSubstr;

constexpr int32_t Town = 1, Meadow = 2, BossRow = 8;
constexpr int32_t AreaTrack = 2, BattleTrack = 3, BossTrack = 4;
constexpr int64_t Friend = 8, Slime = 50, Herb = 60, Fairy = 70, Guard = 80;

// The test is the server, and all engines that build views.
class PresenceTest : public WorldTest {
  protected:
    PresenceTest() {
        MakeWorld(
            {TeleportEngine, AreaBuildEngine, UnitAppearEngine, UnitMoveEngine, SummonMoveEngine,
             UnitTouchEngine, UnitInformationUpdateEngine, ThirdPersonCameraEngine, BgmUpdateEngine,
             Listener<UnitMoveInfo, UnitDisappearActionInfo, TeleportInformation>(UnitViewActionEngine)});
        // Answers the end of loading within the call. On success the player has to appear before
        // the end of appearing is announced; with refuse set neither happens, and the teleport
        // gets the failure instead.
        Get<TeleportMediator>().RequestLoadEnd = [this](int64_t id, SuccessResponse success,
                                                        FailedResponse failed) {
            if (refuse) return failed(1);
            success();
            Units().NotifyPlayerAppear.Raise(id,
                                             {.UnitId = Player, .UnitGroupId = 1, .Race = Types::Race::Man});
            Get<TeleportMediator>().NotifyEndAppear.Raise(id);
        };
    }

    UnitAppearMediator& Units() const { return Get<UnitAppearMediator>(); }
    bool IsThere(int64_t unitId) const { return NodesDB().TryQueryNode<VisibleUnitNode>(unitId); }
    // Position and touch state go through Need, so ask for them only while the unit is there.
    // IsThere can be asked about missing units too.
    glm::vec3 PlaceOf(int64_t unitId) const {
        return Need(NodesDB().TryQueryNode<VisibleUnitNode>(unitId)).Transform->Position();
    }
    bool CanTap(int64_t unitId) const {
        return Need(NodesDB().TryQueryNode<TouchableUnitNode>(unitId)).Touchable->IsTouchable();
    }

    // Announces, begins and ends a teleport on the server's side under a new id, and returns while
    // the client is still busy with it. The area id differs from the master id on purpose: Meadow,
    // 2, becomes area 102 with layout 2.
    void BeginTeleport(int32_t area) {
        auto& server = Get<TeleportMediator>();
        server.NotifyTeleport.Raise(++teleportId, area);
        server.NotifyBeginTeleport.Raise({.NextAreaId = 100 + area,
                                          .NextAreaLayoutId = area,
                                          .NextChannelNumber = 1,
                                          .NextMasterAreaId = area,
                                          .TeleportId = teleportId});
        server.NotifyEndTeleport.Raise(teleportId);
        using enum TeleportTaskFlag;
        // These three tasks are marked as done by hand, so that the teleport does not wait for
        // them. The node must exist by now, which is why this comes after the events.
        NodesDB().TryQueryNode<TeleportNode>(teleportId)->TeleportInformation->TeleportTaskFlag |=
            PlayerAppearCompleted | VisibilityUpdateCompleted | LoadQuestSkitCompleted;
    }
    // Runs until no teleport is left, whether it succeeded or was refused, and only then moves
    // `here`, which later unit events must name.
    void Teleport(int32_t area) {
        BeginTeleport(area);
        StepUntil([&] { return !IsTeleporting(NodesDB()); });
        here = 100 + area;
    }
    // Call it after Teleport, since it uses `here`. Slime and herb are both announced at height 3,
    // which shows later who is put on the ground and who is not.
    void Populate() {
        Units().NotifyCharacterAppear.Raise(
            here, {.UnitId = Friend, .UnitGroupId = 1, .AppearPosition = {2, 0, 0}});
        Units().NotifyCreatureAppear.Raise(here, {Slime, 2, 1, 1, {4, 3, 1}, {}, false});
        Units().NotifyHarvestAppear.Raise(here, {Herb, 1, {6, 3, 1}, {}, {}});
    }

    // Music comes from the server; this sound is built in.
    const Data::MusicTrackTable::MusicTrack& Audible(int32_t track) {
        // Swaps the clip path in the shared table and keeps the real one for the destructor. Track
        // 2 plays Step1, track 3 Step2. Call it once per track in a test, for a second call would
        // save the swapped path as the real one.
        const auto& row = Need(Data::Master().MusicTrackTable->Find(track));
        _music[track] = std::exchange(const_cast<std::string&>(row.ClipPath),
                                      "sounds/foley/Step" + std::to_string(track - 1));
        return row;
    }
    // The master data outlives the test, so the real paths have to go back for the tests that
    // follow.
    ~PresenceTest() override {
        for (const auto& [track, clip] : _music)
            const_cast<std::string&>(Data::Master().MusicTrackTable->Find(track)->ClipPath) = clip;
    }

    int64_t teleportId = 0, here = 0;
    bool refuse = false;

  private:
    std::map<int32_t, std::string> _music;
};

TEST_F(PresenceTest, ATeleportLoadsTheAreaWithItsMusicAndTheCameraFindsThePlayer) {
    auto& sounds = Need(Tovanel::Sound::SoundManager::Get(true));
    Teleport(Meadow);
    EXPECT_EQ(App::AccountAgent::CurrentMasterAreaId(), Meadow);
    EXPECT_TRUE(sounds.IsPlayingMusicTrack(Need(Data::Master().MusicTrackTable->Find(2))));
    EXPECT_GT(sounds.GetCategoryVolume(Tovanel::Sound::SoundCategory::Spell), 0);
    EXPECT_TRUE(Need(Platform::Find<ThirdPersonCamera>()).IsTargetAgentVisible());
}

TEST_F(PresenceTest, BattleMusicIsHeardAloneAlsoWhenAFightBringsItBackFromFadingOut) {
    auto& sounds = Need(Tovanel::Sound::SoundManager::Get(true));
    Audible(AreaTrack);
    const auto& battle = Audible(BattleTrack);
    // Counts the looping sources that can be heard now, leaving out the area's surroundings. One
    // means that a single music track is left, with no other still fading below it.
    const auto heard = [] {
        return std::ranges::count_if(FindAll<SoundSource>(), [](const SoundSource* source) {
            return source->IsPlaying() && source->Loop && source->Volume > 0 &&
                   source->Object().Name() != "Surroundings";
        });
    };
    Teleport(Meadow);
    ICombatStatusComponent& combat = *Get<BattleStatusFactory>().BuildBattleStatusCombat(Player).Combat;
    combat.SetInCombat(true);
    // The second round joins a new fight after a short wait, while the battle track is still
    // fading from the first. The track must come back, and alone.
    for (const int64_t fight : {1, 2}) {
        combat.SkirmishId = fight;
        Raise<SkirmishSequencer>(SkirmishEngine, SkirmishEventInfo{-1, fight, Player},
                                 SkirmishCondition::Join);
        Pass(7, 0.5);
        EXPECT_TRUE(sounds.IsPlayingMusicTrack(battle)) << fight;
        EXPECT_EQ(heard(), 1);
        Raise<SkirmishSequencer>(SkirmishEngine, SkirmishEventInfo{fight, -1, Player},
                                 SkirmishCondition::Leave);
        Pass(1, 0.5);
    }
    // This longer wait lets the fade run out. Then the battle track has ended and the area's track
    // is the one source heard.
    Pass(6, 0.5);
    EXPECT_FALSE(sounds.IsPlayingMusicTrack(battle));
    EXPECT_THAT(log->Text(), testing::Not(HasSubstr("is not managed")));
    EXPECT_EQ(heard(), 1);
}

TEST_F(PresenceTest, ABossHasMusicOfItsOwnWhileItFights) {
    auto& sounds = Need(Tovanel::Sound::SoundManager::Get(true));
    Audible(AreaTrack);
    const auto& boss = Audible(BossTrack);
    Teleport(Meadow);
    // The creature gets BossRow where Populate gives 1. The fight is set up with it as the enemy
    // before the player joins, so that the music can be chosen from the enemy at that moment.
    Units().NotifyCreatureAppear.Raise(here, {Slime, 2, BossRow, BossRow, {4, 0, 0}, {}, false});
    Get<BattleStatusFactory>().BuildBattleStatusDeath(Slime);
    Get<SkirmishFactory>().BuildSkirmish(1).Skirmish->Setup(Slime);
    ICombatStatusComponent& combat = *Get<BattleStatusFactory>().BuildBattleStatusCombat(Player).Combat;
    combat.SkirmishId = 1;
    combat.SetInCombat(true);
    Raise<SkirmishSequencer>(SkirmishEngine, SkirmishEventInfo{-1, 1, Player}, SkirmishCondition::Join);
    Pass(1);
    EXPECT_TRUE(sounds.IsPlayingMusicTrack(boss));
    Raise<SkirmishSequencer>(SkirmishEngine, SkirmishEventInfo{1, -1, Player}, SkirmishCondition::Leave);
    Pass(4);
    EXPECT_FALSE(sounds.IsPlayingMusicTrack(boss));
}

TEST_F(PresenceTest, AnotherAreaTakesAllUnitsAndItsScenesTheSameOneOnlyThePlayer) {
    Teleport(Meadow);
    Populate();
    const auto scenes = LoadedScenes();
    // The Ref turns empty when the node goes. A teleport within the area therefore replaces the
    // player's node, while friend, herb and scenes stay.
    const Ref player = NodesDB().TryQueryNode<VisibleUnitNode>(Player);
    Teleport(Meadow);
    EXPECT_FALSE(player);
    EXPECT_TRUE(IsThere(Player) && IsThere(Friend) && IsThere(Herb));
    EXPECT_EQ(LoadedScenes(), scenes);

    Teleport(Town);
    // The one unit left is the player, who appears anew at the end of each successful teleport.
    EXPECT_EQ(NodesDB().QueryNodes<VisibleUnitNode>().size(), 1u);
    EXPECT_FALSE(scenes.back()->IsLoaded());
}

TEST_F(PresenceTest, ATeleportThatIsOvertakenGivesWayAtAnyMoment) {
    // The first teleport is overtaken after 0 to 11 frames, so the second meets it at a different
    // stage each time. With 0 it is overtaken before a single frame has run.
    for (int frames = 0; frames < 12; ++frames) {
        BeginTeleport(Meadow);
        Step(frames);
        Teleport(Town);
        // Leaves the overtaken teleport time to do late harm, such as loading its scene over the
        // town.
        Step(30);
        ASSERT_EQ(App::AccountAgent::CurrentMasterAreaId(), Town) << frames;
        ASSERT_EQ(LoadedScenes().back()->Name().substr(0, 8), "PortTown") << frames;
        ASSERT_TRUE(IsThere(Player));
    }
}

TEST_F(PresenceTest, ARefusedTeleportWithoutASuccessorEndsInTheErrorPath) {
    refuse = true;
    // The refusal also ends the teleport, so this returns. The cancellation is logged soon, but
    // the error code must wait, because another teleport could still follow; it comes when none
    // has.
    Teleport(Meadow);
    Step();
    EXPECT_THAT(log->Text(), HasSubstr("Teleport cancelled"));
    EXPECT_THAT(log->Text(), testing::Not(HasSubstr("800000000")));
    Pass(6);
    EXPECT_THAT(log->Text(), HasSubstr("800000000"));
}

TEST_F(PresenceTest, ATeleportThatTheServerLeavesHalfDoneIsGivenUp) {
    auto& server = Get<TeleportMediator>();
    // Still teleporting after 25 and no longer after 25 + 15 = 40: the limit has to lie between
    // the two. Giving up too early fails as well as never giving up.
    const auto isGivenUpInTime = [&] {
        Pass(25, 0.5);
        const bool waited = IsTeleporting(NodesDB());
        Pass(15, 0.5);
        return waited && !IsTeleporting(NodesDB());
    };
    server.NotifyTeleport.Raise(++teleportId, Meadow);
    EXPECT_TRUE(isGivenUpInTime()) << "only announced";
    EXPECT_THAT(log->Text(), HasSubstr("800000000"));

    // Replaces the fixture's answer by one that calls neither callback, so loading ends and the
    // client is left waiting. The time is counted from the log line that tells of this wait.
    server.RequestLoadEnd = [](int64_t, SuccessResponse, FailedResponse) {};
    BeginTeleport(Meadow);
    StepUntil([&] { return log->Text().find("load end response") != std::string::npos; });
    EXPECT_TRUE(isGivenUpInTime()) << "loaded, and never let in";
}

TEST_F(PresenceTest, WhoAppearsLooksWhereTheServerSays) {
    Teleport(Meadow);
    Units().NotifyCharacterAppear.Raise(here, {.UnitId = Friend, .UnitGroupId = 1, .Facing = Facing::Left});
    Units().NotifyNpcAppear.Raise(
        here, {.UnitId = Guard, .MasterNpcId = 1, .NpcVisualKitId = 1, .Facing = Facing::Left});
    EXPECT_EQ(NodesDB().TryQueryNode<UnitViewNode>(Friend)->View->UnitView->GetFacing(), Facing::Left);
    EXPECT_EQ(NodesDB().TryQueryNode<NpcViewNode>(Guard)->View->NpcView->GetFacing(), Facing::Left);
}

TEST_F(PresenceTest, UnitsStandOnTheGroundAndOnlyLivingEnemiesOutsideTownCanBeTapped) {
    Teleport(Meadow);
    Populate();
    // The slime was announced at height 3 and is set down on the ground. The herb keeps the height
    // it was given.
    EXPECT_NEAR(PlaceOf(Slime).y, 0, 0.3);
    EXPECT_EQ(PlaceOf(Herb).y, 3);
    EXPECT_TRUE(CanTap(Slime) && CanTap(Herb) && !CanTap(Friend));
    // Death is told by the sequencer alone, and the slime stays there but can no longer be tapped.
    // In town even a newly appeared one cannot.
    Raise<UnitDeadSequencer>(BattleStatusUpdateEngine, UnitDeadInfo{Slime}, UnitKind::Creature);
    EXPECT_FALSE(CanTap(Slime));

    Teleport(Town);
    Populate();
    EXPECT_FALSE(CanTap(Slime));
}

TEST_F(PresenceTest, AUnitLeavesWhenItsViewHasPlayedThatAndAHerbAtOnce) {
    Teleport(Meadow);
    Populate();
    // The wrong area id must be ignored, since a late message from another area could otherwise
    // remove a unit here.
    Units().NotifyUnitDisappear.Raise(here + 1, Herb);
    EXPECT_TRUE(IsThere(Herb));
    Units().NotifyUnitDisappear.Raise(here, Herb);
    Units().NotifyUnitDisappear.Raise(here, Slime);
    EXPECT_TRUE(!IsThere(Herb) && IsThere(Slime));
    // The view engine is only a listener here, so the test calls back in its place. Until this
    // call the slime's node has to stay, while the herb went without waiting.
    Heard<UnitDisappearActionInfo>().back().Payload.Disappeared();
    EXPECT_FALSE(IsThere(Slime));
}

TEST_F(PresenceTest, OthersWalkAsTheServerSaysAndCatchUpWithoutAJump) {
    Teleport(Meadow);
    Populate();
    // The friend stands at x 2 while the server starts him at -2. He must cover 11 along x instead
    // of 7, and make up the difference without a step of 0.2 or more in one frame.
    Get<UnitMoveMediator>().NotifyUnitMove.Raise(Friend, 4, {-2, 0, 0}, {-9, 0, 1});
    for (int i = 0; i < 180; ++i) {
        const glm::vec3 before = PlaceOf(Friend);
        Step();
        ASSERT_LT(glm::distance(before, PlaceOf(Friend)), 0.2);
    }
    EXPECT_NEAR(PlaceOf(Friend).x, -9, 0.01);
    EXPECT_EQ(NodesDB().TryQueryNode<UnitViewNode>(Friend)->View->UnitView->GetFacing(), Facing::Left);
    std::vector<int> told;
    for (const auto& step : Heard<UnitMoveInfo>()) told.push_back(step.Condition);
    // Catching up belongs to the same walk: the view hears one start and one stop, with no extra
    // pair for the detour.
    EXPECT_THAT(told, ElementsAre(UnitMoveCondition::StartMove, UnitMoveCondition::StopMove));
}

TEST_F(PresenceTest, WhoTurnsBackInMidJumpLandsAndJumpsBack) {
    Teleport(Meadow);
    Populate();
    const auto walkTo = [&](const glm::vec3& goal) {
        Get<UnitMoveMediator>().NotifyUnitMove.Raise(Friend, 4, PlaceOf(Friend), goal);
    };
    walkTo({-7.5f, 0.8f, 6.4f});
    StepUntil([&] { return NodesDB().TryQueryNode<MovableUnitNode>(Friend)->Movable->IsJump; });
    // The new goal arrives while he is in the air. He may not be snapped back to the ground or to
    // the other side, so every frame is checked until he is at z 1.
    walkTo({-7.5f, 0, 1});
    for (int i = 0; i < 240; ++i) {
        const glm::vec3 before = PlaceOf(Friend);
        Step();
        ASSERT_LT(glm::distance(before, PlaceOf(Friend)), 0.2);
    }
    EXPECT_NEAR(PlaceOf(Friend).z, 1, 0.01);
}

TEST_F(PresenceTest, WhoIsStunnedInMidJumpStaysWhereHeLands) {
    Teleport(Meadow);
    Populate();
    const IMovableUnitComponent& jumper = *NodesDB().TryQueryNode<MovableUnitNode>(Friend)->Movable;
    Get<UnitMoveMediator>().NotifyUnitMove.Raise(Friend, 4, PlaceOf(Friend), {-7.5f, 0.8f, 6.4f});
    StepUntil([&] { return jumper.IsJump; });
    // Five more frames bring him well into the jump before the stun is told. The jump must still
    // end by itself, or the next wait would not.
    Step(5);
    Raise<EnchantEffectSequencer>(
        EnchantUpdateEngine, EnchantAddInfo{.EffectType = Types::EnchantEffect::Stun, .TargetUnitId = Friend},
        EnchantCondition::AddEnchant);
    StepUntil([&] { return !jumper.IsJump; });
    const glm::vec3 landing = PlaceOf(Friend);
    // The old goal is still unreached, so this wait would show him walking on if the stun had not
    // dropped it.
    Pass(3);
    EXPECT_LT(glm::distance(PlaceOf(Friend), landing), 0.1);
}

TEST_F(PresenceTest, ASummonComesBehindItsOwnerAndStaysBesideHim) {
    Teleport(Meadow);
    Populate();
    // Behind depends on the owner's facing. He stands at x 2 and looks right, so the summon
    // belongs 2 to his left, at x 0.
    NodesDB().TryQueryNode<UnitViewNode>(Friend)->View->UnitView->SetFacing(Facing::Right);
    const auto& servant = Data::Master().ExcelServantTable->items.at(0);
    Units().NotifySummonAppear.Raise(here, {Fairy, Friend, servant.ID, servant.VisualKitId});
    EXPECT_NEAR(PlaceOf(Fairy).x, 0, 0.01);
    Get<UnitMoveMediator>().NotifyUnitMove.Raise(Friend, 4, {2, 0, 0}, {10, 0, 0});
    Pass(5);
    // With the owner at x 10 the summon may trail by 1.4 to 3. It follows at a distance and need
    // not reach an exact spot.
    EXPECT_THAT(PlaceOf(Fairy).x, testing::AllOf(testing::Ge(7), testing::Le(8.6)));

    // It makes room for who comes to stand on it.
    Get<UnitMoveMediator>().NotifyUnitMove.Raise(Friend, 4, PlaceOf(Friend), PlaceOf(Fairy));
    Pass(3);
    EXPECT_GE(std::abs(PlaceOf(Fairy).x - PlaceOf(Friend).x), 1);
}

}

}
