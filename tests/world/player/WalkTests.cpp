/*
 * Tests walking with the fixture in the server's place, which grants, refuses or leaves open each
 * request. A tap becomes a command, the command a recorded walk, and the tests then compare the
 * player's place, the marker and the recorded requests. Later tests replace single callbacks to
 * count repeated requests or to hold back the answer of a warp. The last one checks the cursor
 * that points the player out in a crowd.
 */
#include "platform/scene/Search.h"
#include "tests/world/player/ControlTest.h"
#include "world/ecs/entities/FieldPointNodes.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/QuestEntities.h"
#include "world/ecs/sequencers/QuestProgressSequencer.h"
#include "world/mediators/Asking.h"
#include "world/mediators/units/WarpMediator.h"
#include "world/player/cursors/CursorViews.h"

namespace World {

namespace {

using Types::MoveResult;
using Walking = ControlTest;

DestinationCursorView& Marker() { return Need(Platform::Find<DestinationCursorView>()); }

TEST_F(Walking, ASecondTapChangesTheWayAndAMenuEndsIt) {
    WalkTo({6, 0, 0});
    const auto task = Commands().InprogressMainTask;
    Step(10);
    EXPECT_TRUE(Marker().IsShow());
    WalkTo({-3, 0, 1});
    // The second tap gives the running task a new goal and does not start another task.
    EXPECT_EQ(Commands().InprogressMainTask, task);
    WaitUntilIdle();
    EXPECT_TRUE(IsAt({-3, 0, 1}));
    EXPECT_FALSE(Marker().IsShow());
    ASSERT_EQ(walks.size(), 2u);
    EXPECT_EQ(walks[0].Facing, Facing::Right);
    EXPECT_EQ(walks[1].Facing, Facing::Left);

    WalkTo({6, 0, 0});
    Step(10);
    Get<ContentsUIStatusFactory>().Build().Status->SetShowingMenu(true);
    WalkTo({6, 0, 1});
    WaitUntilIdle(0.2);
    // He set out from -3 and had only a few frames, so an x below 0 shows that neither walk was
    // carried on.
    EXPECT_LT(Place().x, 0);
    EXPECT_EQ(stops, 1);
    EXPECT_FALSE(Marker().IsShow());
}

TEST_F(Walking, ATapAtTheMomentOfArrivalIsNotLost) {
    // The second tap comes 8 to 15 frames after the first, one frame later each round, to meet the
    // arrival from both sides.
    for (int frames = 8; frames < 16; ++frames) {
        const glm::vec3 next = Place() + glm::vec3(1, 0, 0), home = Place();
        WalkTo(next);
        Step(frames);
        WalkTo(home);
        WaitUntilIdle();
        EXPECT_TRUE(IsAt(home)) << frames;
    }
}

TEST_F(Walking, TheServersCorrectionsAreTakenAndItsSilenceIsOutlasted) {
    grantsWalks = false;
    WalkTo({6, 0, 0});
    Step(5);
    // This refusal names another goal, 3. The client asks again for it, which makes the second
    // entry in walks, and the marker moves there.
    walks.at(0).Refuse(4, glm::vec3(0), glm::vec3(3, 0, 0), MoveResult::FindNearCoordinate);
    Step(5);
    EXPECT_NEAR(Marker().Object().WorldPosition().x, 3, 0.01);
    walks.at(1).Refuse(4, glm::vec3(-1, 0, 0), {}, MoveResult::NotMoveState);
    WaitUntilIdle(0.2);
    EXPECT_TRUE(IsAt({-1, 0, 0}));
    EXPECT_FALSE(Marker().IsShow());
    // The walk has already ended with the first answer, so the second must not move him to -5.
    walks.at(1).Refuse(4, glm::vec3(-5, 0, 0), {}, MoveResult::NotMoveState);
    EXPECT_TRUE(IsAt({-1, 0, 0})) << "a doubled answer";

    WalkTo({3, 0, 0});
    WaitUntilIdle();
    EXPECT_TRUE(IsAt({3, 0, 0})) << "the same place once more";
    grantsWalks = true;
    WalkTo({0, 0, 0});
    // The walk to 3 was never answered. Even after the time for its answer has run out, it must
    // not pull him away from 0.
    Pass(AnswerSeconds + 1);
    EXPECT_TRUE(IsAt({0, 0, 0}));
}

TEST_F(Walking, RefusalsThatComeAtOnceAreRepeatedOnlyOnceAFrame) {
    int asked = 0;
    Get<PlayerMoveMediator>().RequestMove = [&](glm::vec3, const std::vector<glm::vec3>&, Facing,
                                                MoveSuccessResponse, MoveFailedResponse failed) {
        // The refusal arrives inside the request. The bound of 100 ends the chain if each one were
        // answered by another request at once.
        if (++asked < 100) failed(0, {}, {}, MoveResult::MovePathFailed);
    };
    WalkTo({6, 0, 0});
    Step(4);
    // WalkTo runs one frame and Step four, so one request a frame makes five at most. More than
    // one shows that it does try again.
    EXPECT_THAT(asked, testing::AllOf(testing::Gt(1), testing::Le(5)));
}

TEST_F(Walking, ClosedWaysOutTurnThePlayerBackAndAnOpenOneIsAskedFor) {
    std::vector<FailedResponse> asked;
    Get<WarpMediator>().RequestEntryWarpPoint = [&](int64_t id, SuccessResponse, FailedResponse failed) {
        EXPECT_EQ(id, 91);
        asked.push_back(failed);
    };
    const auto line = Types::WarpPointType::Line;
    Units().NotifyWarpPointAppear.Raise(Meadow, {90, 3, line, {-3, 0, 0}, {}, {0.2f, 8}, false});
    Units().NotifyWarpPointAppear.Raise(Meadow, {91, 1, line, {3, 0, 0}, {}, {0.2f, 8}, true});
    Step(5);
    // The width of 0.2 is widened to 1.5 and the depth of 8 stays. The way out at -3 thus reaches
    // from -3.75 to -2.25, and the goal at -3.5 lies inside it.
    EXPECT_EQ(NodesDB().TryQueryNode<WarpViewNode>(90)->WarpViewComponent->Range.Size(), glm::vec2(1.5f, 8));

    WalkTo({-3.5f, 0, 0});
    WaitUntilIdle();
    EXPECT_NEAR(Place().x, -0.75, 0.3);

    QuestInProgressNode& quest = Get<QuestInProgressFactory>().Build(1);
    quest.QuestState->SetCurrentState(Types::QuestState::Play);
    // With the quest's success raised, the open way out at 3 turns him back too, and no entry is
    // requested until the quest is removed.
    Raise<QuestProgressSequencer>(EngineId::QuestProgressEngine, QuestProgressInfo{},
                                  QuestProgressStep::Success);
    WalkTo({3.5f, 0, 0});
    WaitUntilIdle();
    EXPECT_NEAR(Place().x, 0.75, 0.3);
    EXPECT_TRUE(asked.empty());

    quest.RemoveEntity();
    WalkTo({3.5f, 0, 0});
    WaitUntilIdle();
    ASSERT_EQ(asked.size(), 1u);
    EXPECT_TRUE(State().IsWarpRequesting);
    asked[0](1);
    EXPECT_FALSE(State().IsWarpRequesting);
    // Exactly one notification: the refused entry shows it, while the two times he was turned back
    // showed none.
    EXPECT_THAT(notifications, testing::ElementsAre(110090002));
}

TEST_F(Walking, ThreeUnitsNearbyAreACrowdInWhichThePlayerIsPointedOut) {
    const auto& player = *Field().Own<PlayerCursorNode>();
    const SpriteRenderer& cursor =
        Need(player.PlayerCursor->PlayerCursor->Object().GetBelow<SpriteRenderer>());
    player.Visible->SetVisible(true);
    // The ids become 48, 52 and 59. From 0 only the creatures at -2 and 2 are near. From 3 all of
    // them are within 6, which makes the crowd.
    for (const float x : {-2.f, 2.f, 9.f}) AddCreature(50 + int(x), {x, 0, 0});
    Pass(2);
    EXPECT_FALSE(cursor.IsEnabled());
    WalkTo({3, 0, 0});
    Pass(2.5);
    EXPECT_TRUE(cursor.IsEnabled());
    EXPECT_EQ(cursor.color.a, 1);
    WalkTo({0, 0, 0});
    Pass(2.5);
    EXPECT_FALSE(cursor.IsEnabled());
}

}

}
