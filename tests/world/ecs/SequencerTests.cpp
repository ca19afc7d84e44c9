/*
 * Checks how sequencers route a payload from the engine that raises it to the engines that follow,
 * for the main world and the tutorial. The tests fill a world with listeners that record what they
 * hear, raise a payload through one sequencer, and compare the ids of the receivers, in order,
 * with the expected list. Routes that cannot be followed show up as text in the log, so many
 * checks read the log instead. A world has to be made before anything is raised in it.
 */
#include "tests/world/TestWorld.h"
#include "world/ecs/sequencers/CaptureStudioCharacterViewBuildSequencer.h"
#include "world/ecs/sequencers/CharacterViewBuildSequencer.h"
#include "world/ecs/sequencers/CollectionStatusUpSequencer.h"
#include "world/ecs/sequencers/CreatureViewBuildSequencer.h"
#include "world/ecs/sequencers/DropSequencer.h"
#include "world/ecs/sequencers/EmotionSequencer.h"
#include "world/ecs/sequencers/EnchantEffectSequencer.h"
#include "world/ecs/sequencers/FoodOperationSequencer.h"
#include "world/ecs/sequencers/GuildCoinBagSequencer.h"
#include "world/ecs/sequencers/HarvestSequencer.h"
#include "world/ecs/sequencers/JobChangeSequencer.h"
#include "world/ecs/sequencers/MentionInvokeSequencer.h"
#include "world/ecs/sequencers/PartySequencer.h"
#include "world/ecs/sequencers/PlayerActiveWeaponPanelSequencer.h"
#include "world/ecs/sequencers/PlayerHarvestSequencer.h"
#include "world/ecs/sequencers/PlayerMoveSequencer.h"
#include "world/ecs/sequencers/PlayerMpGaugeSequencer.h"
#include "world/ecs/sequencers/PlayerSelectTargetSequencer.h"
#include "world/ecs/sequencers/PlayerSkirmishSequencer.h"
#include "world/ecs/sequencers/PlayerUseEmotionSequencer.h"
#include "world/ecs/sequencers/PlayerUseFoodSequencer.h"
#include "world/ecs/sequencers/PlayerUseWeaponSkillSequencer.h"
#include "world/ecs/sequencers/QuestBoardSequencer.h"
#include "world/ecs/sequencers/QuestProgressSequencer.h"
#include "world/ecs/sequencers/RewardInvokeSequencer.h"
#include "world/ecs/sequencers/SkillExecuteSequencer.h"
#include "world/ecs/sequencers/SkirmishSequencer.h"
#include "world/ecs/sequencers/StatusUpdateSequencer.h"
#include "world/ecs/sequencers/TalkSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/TicketBagSequencer.h"
#include "world/ecs/sequencers/UIQueueingSequencer.h"
#include "world/ecs/sequencers/UnitAppearSequencer.h"
#include "world/ecs/sequencers/UnitDeadSequencer.h"
#include "world/ecs/sequencers/UnitDisappearSequencer.h"
#include "world/ecs/sequencers/UnitMoveSequencer.h"
#include "world/ecs/sequencers/UnitNameUpdateSequencer.h"
#include "world/ecs/sequencers/UnitReviveSequencer.h"
#include "world/ecs/sequencers/WarpSequencer.h"

namespace World {

namespace {

using enum EngineId;
using Ids = std::vector<EngineId>;

struct SequencerTest : WorldTest {
    // A world in which every engine only listens.
    template <class... P>
    void MakeListeners(WorldKind kind) {
        std::vector<Member> engines;
        // Each id gets a listener whatever the kind of world, so a difference between two worlds
        // in who was reached does not come from this list.
        for (const EngineId id : Values<EngineId>()) engines.push_back(Listener<P...>(id));
        MakeWorld(engines, kind);
    }
    template <class P>
    Ids Reached() {
        Ids ids;
        // The exchange leaves the record empty, so each call returns only what was heard since the
        // last one and a test can raise several payloads in turn.
        for (const auto& step : std::exchange(Heard<P>(), {})) ids.push_back(step.By);
        return ids;
    }
    template <class... S>
    void SetUpGraphs() {
        (Get<S>(), ...);
    }
    bool Logged(const char* text) const { return log->Text().find(text) != std::string::npos; }
};

TEST_F(SequencerTest, AllGraphsCanBeSetUpInBothWorlds) {
    for (const WorldKind kind : {WorldKind::Main, WorldKind::Tutorial}) {
        // No engines are needed here: the graphs alone are under test, and setting them up must
        // not depend on who is present.
        MakeWorld({}, kind);
        SetUpGraphs<CaptureStudioCharacterViewBuildSequencer, CharacterViewBuildSequencer,
                    CollectionStatusUpSequencer, CreatureViewBuildSequencer, DropSequencer, EmotionSequencer,
                    EnchantEffectSequencer, FoodOperationSequencer, GuildCoinBagSequencer, HarvestSequencer,
                    JobChangeSequencer, MentionInvokeSequencer, PartySequencer,
                    PlayerActiveWeaponPanelSequencer, PlayerHarvestSequencer, PlayerMoveSequencer,
                    PlayerMpGaugeSequencer, PlayerSelectTargetSequencer, PlayerSkirmishSequencer,
                    PlayerUseEmotionSequencer, PlayerUseFoodSequencer, PlayerUseWeaponSkillSequencer,
                    QuestBoardSequencer, QuestProgressSequencer, RewardInvokeSequencer, SkillExecuteSequencer,
                    SkirmishSequencer, StatusUpdateSequencer, TalkSequencer, TeleportSequencer,
                    TicketBagSequencer, UIQueueingSequencer, UnitAppearSequencer, UnitDeadSequencer,
                    UnitDisappearSequencer, UnitMoveSequencer, UnitNameUpdateSequencer, UnitReviveSequencer,
                    WarpSequencer>();
        EndWorld();
    }
    // The log is read after the worlds have ended, so a complaint from tearing one down would fail
    // the test as well as one from setting up a graph.
    EXPECT_EQ(log->Text(), "");
}

TEST_F(SequencerTest, OneGraphServesBothWorldsWithTheEnginesThatEachHas) {
    // The ids are collected after EndWorld, which works because the record of what was heard
    // outlives the world. Collecting them also clears the record, so the tutorial's list does not
    // begin with the main world's ids.
    const auto reached = [&](WorldKind kind) {
        MakeListeners<TeleportInformation>(kind);
        Raise<TeleportSequencer>(TeleportEngine, TeleportInformation{}, TeleportStep::LoadAreaCompleted);
        EndWorld();
        return Reached<TeleportInformation>();
    };
    EXPECT_EQ(reached(WorldKind::Main),
              (Ids{ThirdPersonCameraEngine, MissionRecordEngine, BgmUpdateEngine, QuestProgressEngine,
                   HeadUpDisplayScaleEngine, ActiveEnchantPanelEngine}));
    // The same graph and step, without MissionRecordEngine and ActiveEnchantPanelEngine. The four
    // that remain keep their order from the main world.
    EXPECT_EQ(reached(WorldKind::Tutorial),
              (Ids{ThirdPersonCameraEngine, BgmUpdateEngine, QuestProgressEngine, HeadUpDisplayScaleEngine}));
}

TEST_F(SequencerTest, TheTutorialHasABranchForAllThatItsEnginesRaise) {
    MakeListeners<PlayerMoveToDestinationCommand, RewardExpInfo>(WorldKind::Tutorial);
    Raise<PlayerMoveSequencer>(PlayerMoveEngine, PlayerMoveToDestinationCommand(),
                               PlayerMoveCondition::MoveFailed);
    EXPECT_EQ(Reached<PlayerMoveToDestinationCommand>(),
              (Ids{PlayerCommandExecuteEngine, DestinationCursorEngine}));
    Raise<RewardInvokeSequencer>(RewardInvokeEngine, RewardExpInfo{});
    EXPECT_EQ(Reached<RewardExpInfo>(), Ids{HeadUpDisplayExpGaugeEngine});

    // No listener in this world takes these three payloads, so there is nothing to collect. The
    // log is the evidence instead: a step, payload or condition without a branch would be written
    // there.
    Raise<UnitDeadSequencer>(BattleStatusUpdateEngine, UnitDeadInfo{}, UnitKind::Summon);
    Raise<UnitReviveSequencer>(BattleStatusUpdateEngine, UnitReviveInfo{}, UnitKind::Creature);
    Raise<TicketBagSequencer>(QuestProgressEngine, TicketBagUpdateInformation{});
    EXPECT_EQ(log->Text(), "");
}

TEST_F(SequencerTest, WhatTheGraphLacksIsLoggedByName) {
    // The one engine present hears UnitDeadInfo but not UnitMoveInfo, which the last case below
    // relies on. The cases go one level deeper each time: unknown step, unknown payload, unknown
    // condition, and then a branch whose receiver cannot take the payload.
    MakeWorld({Listener<UnitDeadInfo>(UnitViewActionEngine)});
    Raise<UnitMoveSequencer>(WarpEngine, UnitMoveInfo{});
    EXPECT_TRUE(Logged("failed to get branches. sequencer<UnitMoveSequencer> step<WarpEngine>"));
    Raise<UnitMoveSequencer>(UnitMoveEngine, UnitDeadInfo{});
    EXPECT_TRUE(
        Logged("failed to get to. sequencer<UnitMoveSequencer> step<UnitMoveEngine> branches<UnitDeadInfo>"));
    // Step and payload are both known now, so only the condition can fail. It has no name to print
    // and appears as its number.
    Raise<UnitMoveSequencer>(UnitMoveEngine, UnitMoveInfo{}, 9);
    EXPECT_TRUE(Logged("step<UnitMoveEngine> branches<UnitMoveInfo> condition<9>"));

    Raise<UnitMoveSequencer>(UnitMoveEngine, UnitMoveInfo{}, UnitMoveCondition::StopMove);
    EXPECT_TRUE(Logged("Has null listener. sequencer<UnitMoveSequencer>"));
    // A receiver without the fitting Step is also noted in Missing, under engine and payload, and
    // must be there exactly once.
    EXPECT_EQ(std::ranges::count(TheWorld().Missing(), "UnitViewActionEngine::Step(UnitMoveInfo)"), 1);
}

// Counts the party's id up, and throws at 2.
struct Counter : Engine, Steps<PartyEventInfo> {
    using Engine::Engine;
    void Step(PartyEventInfo& party, int) override {
        // The count goes up before the comparison, and the payload is a reference, so the 2 stays
        // in the caller's object even when this throws.
        if (++party.PartyId == 2) throw Error("two");
    }
};

TEST_F(SequencerTest, ReceiversShareThePayloadAndOneThatThrowsEndsTheStep) {
    // Three counters on one branch. In the first raise the id goes to 1, then to 2 in
    // HeadUpDisplaySortOrderEngine, which throws, and the third is not reached. Had it been, the
    // id would be 3.
    MakeWorld({EngineType::Of<Counter>(CharacterViewActiveEngine),
               EngineType::Of<Counter>(HeadUpDisplaySortOrderEngine),
               EngineType::Of<Counter>(HeadUpDisplayHealthBarEngine)});
    PartyEventInfo party;
    Raise<PartySequencer>(PartyEngine, party);
    EXPECT_EQ(party.PartyId, 2);
    // The error ends in the log with the names of sequencer and engine and does not come out of
    // Raise, or the test would stop here.
    EXPECT_TRUE(Logged("PartySequencer, in HeadUpDisplaySortOrderEngine"));
    // Starting from 2, the three receivers count to 3, 4 and 5. None of them meets 2 again, so all
    // run, which shows that the earlier error did not shut the branch.
    Raise<PartySequencer>(PartyEngine, party);
    EXPECT_EQ(party.PartyId, 5);
}

}

}
