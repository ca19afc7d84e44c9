/*
 * Advances animations by stepping Loop by hand and compares what they write with numbers worked
 * out beforehand. Animations read and write the fixture's two doubles through lambdas, and
 * callbacks add texts to a shared list, so a test can check values and the order of calls. An
 * animation spends its first step on showing its start, so a move of n frames needs n + 1 steps.
 * The tests of Ease, Curve and Gradient at the end need no loop.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/core/Waits.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"
#include "platform/motion/Animation.h"

namespace Platform {

using testing::DoubleNear;
using testing::ElementsAre;

namespace {

class AnimationTest : public testing::Test {
  protected:
    AnimationTest() { Loop::ResetForTests(); }
    // This body runs before the members are destroyed, so animations whose lambdas point at value,
    // other and notes are dropped while these still exist.
    ~AnimationTest() override {
        Animation::ResetForTests();
        Loop::ResetForTests();
    }

    static auto Move(double& what, double to, double seconds) {
        return Animate([&what] { return what; }, [&what](double v) { what = v; }, to, seconds)
            .Ease(Ease::Linear);
    }
    auto Move(double to, double seconds) { return Move(value, to, seconds); }
    // Reads value after each step, so the first element is what the first frame left. Rounding to
    // thousandths lets ElementsAre compare exact numbers.
    std::vector<double> Steps(int count, double seconds = 0.05) {
        std::vector<double> values;
        for (int i = 0; i < count; ++i) {
            Loop::Step(seconds);
            values.push_back(std::round(value * 1000) / 1000);
        }
        return values;
    }
    auto Note(const char* text) {
        return [this, text] { notes.push_back(text); };
    }

    double value = 0, other = 0;
    std::vector<std::string> notes;
};

struct Owner : Alive {};

}

TEST_F(AnimationTest, ShowsItsStartFirstAndItsEndLast) {
    const Animation animation = Move(10, 0.2).OnComplete(Note("end"));
    EXPECT_EQ(value, 0);
    // Four frames of 0.05 make up the 0.2 seconds, but the first step only shows the start, so 10
    // and the callback come with the fifth.
    EXPECT_THAT(Steps(4), ElementsAre(0, 2.5, 5, 7.5));
    EXPECT_TRUE(animation.IsActive());
    EXPECT_THAT(notes, ElementsAre());
    EXPECT_THAT(Steps(1), ElementsAre(10));
    EXPECT_THAT(notes, ElementsAre("end"));
    EXPECT_FALSE(animation.IsActive());
}

TEST_F(AnimationTest, TakesItsStartValueAfterItsDelay) {
    Move(10, 0.1).Delay(0.1);
    Steps(2);
    // Two steps use up the delay. The start is read after that, so the move runs from 6 and passes
    // 8 halfway; the 0 from before plays no part.
    value = 6;
    EXPECT_THAT(Steps(3), ElementsAre(6, 8, 10));
    Move(10, 0.1).From(2);
    EXPECT_THAT(Steps(2), ElementsAre(2, 6));
}

TEST_F(AnimationTest, LoopsStartOverTurnBackOrGoOn) {
    Move(4, 0.1).Loops(2);
    // The end of the first round and the start of the second fall on the same step and the start
    // is shown, so 4 appears at the very end alone.
    EXPECT_THAT(Steps(5), ElementsAre(0, 2, 0, 2, 4));
    value = 0;
    Move(4, 0.1).Loops(2, LoopMode::BackAndForth);
    EXPECT_THAT(Steps(5), ElementsAre(0, 2, 4, 2, 0));
    value = 0;
    Move(4, 0.1).Loops(2, LoopMode::Incremental);
    EXPECT_THAT(Steps(5), ElementsAre(0, 2, 4, 6, 8));
    value = 0;
    const Animation endless = Move(4, 0.1).Loops(-1).OnComplete(Note("end"));
    Steps(50);
    endless.Complete();
    EXPECT_EQ(value, 4);
    EXPECT_THAT(notes, ElementsAre("end"));
}

TEST_F(AnimationTest, StandsStillWithTheGamesTimeUnlessItRunsInRealTime) {
    Move(10, 0.1);
    Move(other, 10, 0.1).RealTime();
    Clock::SetGameSpeed(0);
    Steps(3);
    EXPECT_EQ(value, 0);
    EXPECT_EQ(other, 10);
}

TEST_F(AnimationTest, KillLeavesTheValueAndCompleteJumpsToTheEnd) {
    const Animation killed = Move(10, 0.1).OnComplete(Note("killed"));
    Steps(2);
    killed.Kill();
    EXPECT_THAT(Steps(3), ElementsAre(5, 5, 5));
    const Animation completed = Move(10, 0.1).OnComplete(Note("completed"));
    completed.Complete();
    // The second call finds an ended animation and does nothing, so the text is noted once.
    completed.Complete();
    EXPECT_EQ(value, 10);
    const Animation silent = Move(20, 0.1).OnComplete(Note("silent"));
    silent.Complete(Silent);
    EXPECT_EQ(value, 20);
    Steps(3);
    EXPECT_THAT(notes, ElementsAre("completed"));
}

TEST_F(AnimationTest, PausesAndStartsOver) {
    const Animation animation = Move(10, 0.2);
    Steps(3);
    animation.Pause();
    EXPECT_FALSE(animation.IsPlaying());
    EXPECT_THAT(Steps(2), ElementsAre(5, 5));
    animation.Resume();
    EXPECT_THAT(Steps(1), ElementsAre(7.5));
    // Restart goes back to the start value read at first, 0, not to the 7.5 that value holds now,
    // and again spends a step on showing it.
    animation.Restart();
    EXPECT_THAT(Steps(2), ElementsAre(0, 2.5));
}

TEST_F(AnimationTest, EndsInSilenceWithItsTarget) {
    auto owner = std::make_unique<Owner>();
    Move(10, 0.2).Target(owner.get()).OnComplete(Note("end"));
    CallAfter(0.1, Note("call")).Target(owner.get());
    const Animation paused = Move(other, 10, 0.2).Target(owner.get());
    paused.Pause();
    Steps(2);
    // The target goes at 2.5, one step before the call is due. The paused animation has to end as
    // well, although it does not advance.
    owner = nullptr;
    EXPECT_THAT(Steps(4), ElementsAre(2.5, 2.5, 2.5, 2.5));
    EXPECT_THAT(notes, ElementsAre());
    EXPECT_FALSE(paused.IsActive());

    Owner kept;
    Move(10, 0.2).Target(&kept);
    MakeSequence().Append(Move(other, 10, 0.2).Target(&kept));
    KillAllOf(kept);
    Steps(5);
    EXPECT_EQ(value, 2.5);
    EXPECT_EQ(other, 0);
}

TEST_F(AnimationTest, ThrowingSettersAndCallbacksStopNobodyElse) {
    Animate([] { return 0.0; }, [](double) { throw InvalidOperation("gone"); }, 1, 0.1)
        .OnComplete(Note("never"));
    CallAfter(0, [] { throw InvalidOperation("callback"); });
    Move(10, 0.1);
    EXPECT_THAT(Steps(3), ElementsAre(0, 5, 10));
    EXPECT_THAT(notes, ElementsAre());
}

TEST_F(AnimationTest, ACompletionMayStartTheNextInTheSameField) {
    Animation running;
    running = Move(10, 0.05).OnComplete([&] {
        // The old animation counts as ended before its callback runs, so the same handle can take
        // the next one. That one gets its first turn in the same step, hence 20 and not 10.
        EXPECT_FALSE(running.IsActive());
        running = Move(0, 0.05).From(20);
    });
    EXPECT_THAT(Steps(3), ElementsAre(0, 20, 0));
    int calls = 0;
    // Each call asks for another one without delay. The upper bound of 6 shows that a step still
    // ends instead of running new calls for ever.
    const std::function<void()> again = [&] { ++calls, CallAfter(0, again); };
    CallAfter(0, again);
    Steps(3);
    EXPECT_GE(calls, 3);
    EXPECT_LE(calls, 6);
}

TEST_F(AnimationTest, ASequencePlaysItsPartsInTheirPlaces) {
    Sequence sequence = MakeSequence();
    // In the sequence's own time both moves start at 0, the callback falls on 0.1, the gap lasts
    // until 0.15 and the way back until 0.25. JoinAtStart counts from 0 whatever was appended
    // before, so its call at 0.05 is noted ahead of "middle".
    sequence.Append(Move(10, 0.1))
        .Join(Move(other, 1, 0.05))
        .AppendCallback(Note("middle"))
        .AppendInterval(0.05)
        .Append(Move(0, 0.1))
        .JoinAtStart(CallAfter(0.05, Note("start")))
        .OnComplete(Note("end"));
    EXPECT_THAT(Steps(4), ElementsAre(0, 5, 10, 10));
    EXPECT_EQ(other, 1);
    EXPECT_THAT(notes, ElementsAre("start", "middle"));
    EXPECT_THAT(Steps(2), ElementsAre(5, 0));
    EXPECT_THAT(notes, ElementsAre("start", "middle", "end"));
}

TEST_F(AnimationTest, ASequenceStartsOverWithTheValuesOfItsFirstPlay) {
    value = 1;
    Sequence sequence = MakeSequence();
    sequence.Append(Move(0, 0.1)).AppendCallback(Note("changed")).Append(Move(1, 0.1)).Loops(-1);
    // A round lasts 0.2 seconds, so nine steps cover two rounds and the start of the third. The
    // callback falls on 0.1 and 0.3.
    EXPECT_THAT(Steps(9), ElementsAre(1, 0.5, 0, 0.5, 1, 0.5, 0, 0.5, 1));
    EXPECT_THAT(notes, ElementsAre("changed", "changed"));
    Steps(1);
    sequence.Restart();
    EXPECT_THAT(Steps(3), ElementsAre(1, 0.5, 0));
    sequence.Kill();

    value = 0;
    MakeSequence().Append(Move(2, 0.1)).Append(Move(4, 0.1)).Loops(2, LoopMode::BackAndForth);
    EXPECT_THAT(Steps(9), ElementsAre(0, 1, 2, 3, 4, 3, 2, 1, 0));
}

TEST_F(AnimationTest, ASequenceMayBeStartedOverByItsOwnPart) {
    int rounds = 0;
    Sequence sequence = MakeSequence();
    sequence.Append(Move(10, 0.1)).AppendCallback([&] {
        // Restarts the sequence while it is working through its parts. Two rounds are cut off and
        // the third goes on, which takes at most 3 + 3 + 3 + 2 = 11 of the 12 steps.
        if (++rounds < 3) sequence.Restart();
    });
    sequence.Append(Move(20, 0.1)).OnComplete(Note("end"));
    Steps(12);
    EXPECT_EQ(rounds, 3);
    EXPECT_EQ(value, 20);
    EXPECT_THAT(notes, ElementsAre("end"));
}

TEST_F(AnimationTest, AnEmptySequenceCompletesOnceAtItsFirstTurn) {
    const Animation sequence = MakeSequence().OnComplete(Note("end"));
    EXPECT_THAT(notes, ElementsAre());
    Steps(1);
    sequence.Complete();
    Steps(2);
    EXPECT_THAT(notes, ElementsAre("end"));
}

TEST_F(AnimationTest, WhatIsJoinedEndsWithTheSequenceOrByItself) {
    const Animation first = Move(10, 0.1).OnComplete(Note("first"));
    const Animation second = Move(other, 10, 0.1).OnComplete(Note("second"));
    Steps(2);
    Sequence all = MakeSequence();
    // Both are half done when they join. Killing the sequence then ends first without its
    // callback, while second could still be completed by itself.
    all.JoinAtStart(first).JoinAtStart(second).PrependInterval(0.1).OnComplete(Note("all"));
    second.Complete();
    EXPECT_EQ(other, 10);
    EXPECT_TRUE(first.IsActive());
    all.Kill();
    EXPECT_FALSE(first.IsActive());
    EXPECT_THAT(Steps(5).back(), 5);
    EXPECT_THAT(notes, ElementsAre("second"));
}

TEST_F(AnimationTest, ARoutineWaitsForTheEndHoweverItComes) {
    const Animation animation = Move(10, 10);
    struct Wait {
        // The handle goes by value, so the routine's frame keeps its own copy; done is a reference
        // and must outlive the routine.
        static Routine<> For(Animation animation, bool& done) {
            co_await animation;
            done = true;
        }
    };
    bool done = false;
    Tasks::Start(Wait::For(animation, done));
    Steps(3);
    EXPECT_FALSE(done);
    animation.Kill();
    Steps(1);
    EXPECT_TRUE(done);
}

TEST_F(AnimationTest, CountsWholeNumbersAndTurnsTheShortWay) {
    int64_t coins = 0;
    // This is 2^53 + 1, which a double cannot hold, so the end has to be written as the integer
    // itself.
    Animate([&] { return coins; }, [&](int64_t v) { coins = v; }, 9'007'199'254'740'993, 0.1)
        .Ease(Ease::Linear);
    glm::quat turn = glm::angleAxis(glm::radians(170.0f), glm::vec3(0, 0, 1));
    Animate([&] { return turn; }, [&](const glm::quat& v) { turn = v; },
            glm::angleAxis(glm::radians(-170.0f), glm::vec3(0, 0, 1)), 0.1)
        .Ease(Ease::Linear);
    // From 170 to -170 degrees it is 20 degrees by way of 180. Halfway there w is cos(90°) = 0;
    // the long way would pass 0 degrees, where w is 1 or -1.
    Steps(2);
    EXPECT_NEAR(std::abs(turn.w), 0, 1e-5);
    Steps(1);
    EXPECT_EQ(coins, 9'007'199'254'740'993);
}

TEST(Ease, GoesFromStartToEndByItsNumber) {
    for (const Ease ease : Values<Ease>()) {
        SCOPED_TRACE(NameOf(ease));
        EXPECT_EQ(EaseAt(ease, 0), 0);
        EXPECT_EQ(EaseAt(ease, 1), 1);
        EXPECT_NEAR(EaseAt(ease, 1e-9), 0, 1e-2);
        EXPECT_NEAR(EaseAt(ease, 1 - 1e-9), 1, 1e-2);
    }
    // InOutCubic, for example, gives 4 * 0.25^3 = 0.0625. Reserved and a number outside the enum
    // fall back to linear progress, 0.25.
    const std::pair<Ease, double> atAQuarter[] = {
        {Ease::Default, 0.4375},    {Ease::OutQuad, 0.4375},  {Ease::InSine, 0.0761},
        {Ease::InOutCubic, 0.0625}, {Ease::OutQuint, 0.7627}, {Ease::OutExpo, 0.8232},
        {Ease::OutCirc, 0.6614},    {Ease::InBack, -0.0641},  {Ease::OutElastic, 0.9116},
        {Ease::OutBounce, 0.4727},  {Ease::Reserved, 0.25},   {Ease(99), 0.25},
    };
    for (const auto& [ease, progress] : atAQuarter)
        EXPECT_NEAR(EaseAt(ease, 0.25), progress, 1e-4) << NameOf(ease);
}

TEST(Curve, IsSmoothBetweenItsKeysAndHoldsOrRepeatsOutside) {
    Curve curve{.Keys = {{1, 10, 0, 0}, {3, 20, 0, 0}}};
    EXPECT_EQ(curve.At(0), 10);
    EXPECT_EQ(curve.At(2), 15);
    // A quarter of the way between flat keys gives 3 * 0.25^2 - 2 * 0.25^3 = 0.15625, and 10 + 10
    // * 0.15625 = 11.5625.
    EXPECT_NEAR(curve.At(1.5), 11.5625, 1e-5);
    EXPECT_EQ(curve.At(5), 20);
    EXPECT_EQ(curve.LastTime(), 3);
    curve.Repeats = true;
    // The keys span 2 seconds from time 1, so 4 and 0 both fold onto time 2, the middle.
    EXPECT_EQ(curve.At(4), 15);
    EXPECT_EQ(curve.At(0), 15);
    EXPECT_EQ(Curve().At(1), 0);
}

TEST(Gradient, MixesBetweenItsKeysAndHoldsItsEnds) {
    const Gradient gradient{{{0, Color(0, 0, 0, 1)}, {0.5, Color(1, 0, 0, 1)}}};
    EXPECT_EQ(gradient.At(0.25), Color(0.5, 0, 0, 1));
    EXPECT_EQ(gradient.At(2), Color(1, 0, 0, 1));
    EXPECT_EQ(gradient.At(-1), Color(0, 0, 0, 1));
}

}
