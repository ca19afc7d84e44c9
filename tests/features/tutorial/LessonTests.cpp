/*
 * Puts the tutorial's stages through their lessons one frame at a time. The fixture is itself the
 * ITutorialProgressor that a stage questions and speaks through: a test sets player and enemy,
 * raises an event and compares the mentions that come back. Play drives the frames, and cursor
 * requests end up in pointedAt. A stage must have been made before Play runs, since each frame
 * dereferences it.
 */
#include "features/tutorial/lessons/TutorialProgress.h"
#include "platform/frame/Loop.h"
#include "tests/world/TestWorld.h"
#include "ui/framework/GestureRecognizer.h"
#include "world/ecs/components/ActivatableWeapon.h"

namespace World {

namespace {

using Said = std::vector<int32_t>;

// The test is the player, and the guide has said his piece by the next frame.
class LessonTest : public WorldTest, public ITutorialProgressor {
  protected:
    static constexpr int32_t Move = 1001, Moved = 1002, Lost = 1003, Target = 1004, Targeted = 1005,
                             AboutCards = 1006, UseNow = 1007, AboutDrawing = 1009, DrawNow = 1010,
                             Revive = 1012, Rejoin = 1013;

    // Each showing is answered with an id, as a cursor on the screen would have one. Moving and
    // hiding ignore the id here, so pointedAt holds the last place that was pointed at, or nothing
    // after a hide.
    LessonTest() {
        cursors.NotifyShowCursorAtUnit +=
            [this](SceneObject& root, const std::string&, CursorType, const ShowCursorResponse& shown) {
                pointedAt = root.Name();
                shown(1);
            };
        cursors.NotifyMoveCursorToUnit += [this](int64_t, SceneObject& root) { pointedAt = root.Name(); };
        cursors.NotifyShowCursorAtPosition +=
            [this](const glm::vec3& place, const std::string&, CursorType, const ShowCursorResponse& shown) {
                // A place is kept as its x cut to a whole number: -7.3 becomes "-7".
                pointedAt = std::to_string(int(place.x));
                shown(2);
            };
        cursors.NotifyHideCursor += [this](int64_t) { pointedAt.clear(); };
    }

    // What has been said since the last call.
    Said Play(double seconds = 1) {
        // Ten additions of 0.1 stay just below 1 in a double, so Play(1) runs eleven frames, not
        // ten. Time limits in the tests need some room for that.
        for (double passed = 0; passed < seconds; passed += 0.1) {
            // The exchange empties _speaking before the event goes out, so a mention that a
            // handler starts in answer is not wiped and gets its own end a frame later.
            if (_speaking) NotifyShowMentionFinished.Raise(std::exchange(_speaking, 0));
            Loop::Step(0.1);
            stage->Execute();
        }
        return std::exchange(_said, {});
    }

    bool IsPlayerDead() const override { return player.IsDead; }
    bool IsPlayerInCombat() const override { return player.IsFighting; }
    int32_t GetPlayerCurrentMp() const override { return player.Mp; }
    glm::vec3 GetPlayerPosition() const override { return {player.X, 0, 0}; }
    // HasCard answers this and the next question, so the slot and its weapon cannot contradict
    // each other.
    bool IsSubSlotEmpty() const override { return !player.HasCard; }
    const ActivatableWeapon* GetFirstSlotSubWeapon() const override {
        return player.HasCard ? &_card : nullptr;
    }
    std::optional<int64_t> GetNearestEnemy() const override { return enemy; }
    bool IsPlayerTeleporting() const override { return false; }
    const ActivatableWeapon* GetMainWeapon() const override { return nullptr; }
    const MovableUnitNode* GetPlayerMovableUnitNode() const override { return nullptr; }
    const PlayerStateNode* GetPlayerStateNode() const override { return nullptr; }
    const QuestInProgressNode* GetQuestInProgressNode() const override { return nullptr; }
    const TutorialCursorMediator& Cursors() const override { return cursors; }
    // The object bears the unit's id as its name, which is how pointedAt comes to read "11" for
    // unit 11.
    SceneObject* CursorRootOf(int64_t unitId) const override { return Create(std::to_string(unitId)); }
    // Zero in _speaking means that nobody speaks, so a mention with id 0 would not be finished.
    void ShowMention(int32_t id) override { _said.push_back(_speaking = id); }
    void EndMention() override { ++mentionsEnded; }
    void NotifyCameraTutorialCompleted() override { ++cameraLessons; }

    // Assigning a new State sets back whatever it does not name: {.IsDead = true} also returns him
    // to -10, ends the fight and takes his Mp.
    struct State {
        float X = -10;
        bool IsFighting = false, IsDead = false, HasCard = true;
        int32_t Mp = 0;
    } player;
    // Kept outside State, so it survives a reset of player.
    std::optional<int64_t> enemy;
    TutorialCursorMediator cursors;
    std::string pointedAt;
    int cameraLessons = 0, mentionsEnded = 0;
    // Declared after cursors and pointedAt. Members go in reverse order, so the fixture lets go of
    // the stage while both still exist.
    std::shared_ptr<TutorialProgress> stage;

  private:
    static ActivatableWeapon Card() {
        ActivatableWeapon card(ActiveWeaponInfo{.MasterWeaponId = 101});
        // The cases with Mp 1 and Mp 2 lie on either side of this cost.
        card.FatalSkill.Cost = 2;
        return card;
    }

    const ActivatableWeapon _card = Card();
    Said _said;
    int32_t _speaking = 0;
};

// With a card, its cost of 2 decides whether the call to use it follows. Without one, the call to
// draw comes at 3 Mp and not yet at 2.
TEST_F(LessonTest, TheFirstQuestGoesOnWhereThePlayerStands) {
    const std::pair<State, Said> cases[] = {
        {{}, {Move}},
        {{.X = 0}, {Target}},
        {{.IsDead = true}, {Revive}},
        {{.IsFighting = true, .Mp = 1}, {AboutCards}},
        {{.IsFighting = true, .Mp = 2}, {AboutCards, UseNow}},
        {{.IsFighting = true, .HasCard = false, .Mp = 2}, {AboutDrawing}},
        {{.IsFighting = true, .HasCard = false, .Mp = 3}, {AboutDrawing, DrawNow}},
    };
    for (const auto& [state, said] : cases) {
        player = state;
        // A new stage for each case, as the state it finds at its start decides where it begins.
        stage = MakeStage1(*this);
        EXPECT_EQ(Play(), said);
    }
}

TEST_F(LessonTest, AHandLeadsOnWheneverThePlayerStandsOnHisWayToTheEnemy) {
    stage = MakeStage1(*this);
    Play();
    NotifyPlayerStartMove.Raise();
    Play(1);
    for (const float x : {-9.0f, -8.0f}) {
        player.X = x;
        NotifyPlayerStartMove.Raise();
        NotifyPlayerPositionChanged.Raise();
        Play(1);
        EXPECT_EQ(pointedAt, "");
        Play(2);
        // The hand points 1.7 ahead of him: from -9 to -7.3, read as "-7", and from -8 to -6.3,
        // read as "-6".
        EXPECT_EQ(pointedAt, std::to_string(int(x + 1.7f)));
    }
    player.X = 0;
    EXPECT_EQ(Play(), Said{Target});
    EXPECT_EQ(pointedAt, "");
}

// The reminder is absent in the first 29 seconds and comes a single time in the 70 after them.
TEST_F(LessonTest, WhoStraysIsRemindedOnceAndWhoFallsIsLedBackIntoTheFight) {
    stage = MakeStage1(*this);
    Play();
    NotifyPlayerStartMove.Raise();
    EXPECT_EQ(Play(29), Said{Moved});
    EXPECT_EQ(Play(70), Said{Lost});

    player.IsFighting = true;
    NotifyPlayerTargetingEnemy.Raise();
    // The extra parentheses keep the macro from taking the comma between the braces for its own.
    EXPECT_EQ(Play(), (Said{Targeted, AboutCards}));
    player = {.IsDead = true};
    EXPECT_EQ(Play(), Said{Revive});
    player = {};
    enemy = 11;
    EXPECT_EQ(Play(), Said{Rejoin});
    EXPECT_EQ(pointedAt, "11");

    // No Play in between: the hand must move within the event itself. When no enemy is left, it
    // stays on 12.
    for (const std::optional<int64_t> nearest : {std::optional<int64_t>(12), std::optional<int64_t>()}) {
        enemy = nearest;
        NotifyTargetingEnemyDead.Raise();
        EXPECT_EQ(pointedAt, "12");
    }
    player.IsFighting = true;
    NotifyPlayerJoinCombat.Raise();
    EXPECT_EQ(pointedAt, "");
    EXPECT_EQ(Play(), Said{AboutCards});
}

TEST_F(LessonTest, WhoHasDrawnIsLedBackIntoTheFightUnlessHeHasWonIt) {
    for (const bool hasWon : {false, true}) {
        player = {.IsFighting = true};
        stage = MakeStage1(*this);
        Play();
        NotifyPlayerDrawWeaponCard.Raise();
        player = {};
        enemy = hasWon ? std::nullopt : std::optional<int64_t>(11);
        EXPECT_EQ(Play(), hasWon ? Said{} : Said{Rejoin});
    }
}

TEST_F(LessonTest, WhatHasBeenDoneIsExplainedNoFurther) {
    player = {.IsFighting = true, .Mp = 2};
    stage = MakeStage1(*this);
    // A single frame begins the mention but does not finish it, so there is something for the
    // skill to cut short. Walking must not do so.
    stage->Execute();
    NotifyPlayerStartMove.Raise();
    EXPECT_EQ(mentionsEnded, 0);
    NotifyPlayerReserveUseFatalSkill.Raise(false, 1);
    EXPECT_EQ(mentionsEnded, 1);
    EXPECT_THAT(Play(), testing::Not(testing::Contains(int(UseNow))));
    // The praise is no lesson, nor is what follows a fall.
    NotifyPlayerReserveUseFatalSkill.Raise(false, 1);
    EXPECT_EQ(mentionsEnded, 1);

    player = {.IsFighting = true};
    stage = MakeStage1(*this);
    stage->Execute();
    NotifyPlayerReserveUseFatalSkill.Raise(true, 1);
    Play();
    player = {.IsDead = true};
    // Run by hand rather than through Play, which would report the mention as finished before the
    // word arrives.
    for (int i = 0; i < 2; ++i) stage->Execute();
    mentionsEnded = 0;
    NotifyShowMentionWord.Raise(10121);
    EXPECT_EQ(mentionsEnded, 0);
    EXPECT_EQ(Play(), Said{Revive});
}

TEST_F(LessonTest, WhoTouchesTheEnemyAndTurnsAwayIsShownHimAgain) {
    player.X = 0;
    enemy = 11;
    stage = MakeStage1(*this);
    // The enemy is touched while the mention is still unfinished, since Play has not run yet.
    for (int i = 0; i < 2; ++i) stage->Execute();
    NotifyPlayerTargetingEnemy.Raise();
    Play(10);
    EXPECT_EQ(pointedAt, "11");
}

// The hint falls between the fourth and the sixth second, unless he has attacked by then.
TEST_F(LessonTest, TheSecondQuestSaysNothingToWhoAttacksByHimself) {
    for (const bool attacks : {false, true}) {
        stage = MakeStage2(*this);
        stage->OnQuestPlay();
        EXPECT_EQ(Play(4), Said{});
        if (attacks) NotifyPlayerTargetingEnemy.Raise();
        EXPECT_EQ(Play(2), attacks ? Said{} : Said{1101});
    }
}

TEST_F(LessonTest, AGestureCountsOnceAndOnlyWhenItHasBeenShown) {
    using Gestures = Tovanel::UI::GestureRecognizer;
    // Both gestures come twice, so one that counted double would show as a further mention or a
    // second camera lesson.
    const auto tryAll = [&] {
        for (int i = 0; i < 2; ++i) {
            Gestures::OnDrag.Raise({1, 0});
            Gestures::OnPinch.Raise(1.1f);
        }
        return Play();
    };
    stage = MakeAssetDownloadStage(*this);
    EXPECT_EQ(Play(), Said{1201});
    EXPECT_EQ(tryAll(), Said{});
    NotifyShowMentionWord.Raise(12012);
    EXPECT_EQ(tryAll(), (Said{1202, 1203}));
    NotifyShowMentionWord.Raise(12031);
    EXPECT_EQ(tryAll(), (Said{1204, 1205}));
    EXPECT_EQ(cameraLessons, 1);
}

}

}
