/*
 * Checks when a TimelinePlayer tells its clips that the timeline or they themselves begin and end.
 * Clips are components on objects below the player, each with a start and a duration. Their calls
 * go into one string, which the tests compare after Play, Step and Stop, so the order of calls
 * matters as much as their number.
 */
#include "platform/animation/TimelineClips.h"
#include "tests/platform/animation/AnimationFixture.h"

namespace Platform {

namespace {

std::string s_notes;

// Writes its object's name and a mark for each call: ! and . for the timeline's start and end, +
// and - for its own, and ~ for a start at less than full weight.
class Note : public TimelineClip {
  public:
    bool isComplete = true;
    std::function<void()> onStart;

    bool IsComplete() const override { return isComplete; }
    void OnTimelineStart() override { s_notes += Object().Name() + "! "; }
    void OnClipStart(float weight) override {
        s_notes += Object().Name() + (weight < 1 ? "~ " : "+ ");
        // Lets a test act on the player from inside the call, in the middle of a frame.
        if (onStart) onStart();
    }
    void OnClipFrame(double time, float) override { last = time; }
    void OnClipEnd() override { s_notes += Object().Name() + "- "; }
    void OnTimelineEnd() override { s_notes += Object().Name() + ". "; }

    double last = -1;
};

class Timelines : public AnimationTest {
  protected:
    Timelines() {
        s_notes.clear();
        player->Stopped.Add([] { s_notes += "stopped"; }).Forever();
    }
    Note* Add(std::string name, double start, double duration) {
        Note* const note = Create(std::move(name), &player->Object())->Add<Note>();
        note->start = start;
        note->duration = duration;
        return note;
    }
    // Made before the constructor's body runs, which therefore can already listen to it.
    TimelinePlayer* const player = Create("Timeline")->Add<TimelinePlayer>();
};

}

TEST_F(Timelines, ClipsAreToldOfTheirMomentsInOrder) {
    Note* const a = Add("a", 0, 0.25);
    Add("b", 0.25, 0.5)->fadeIn = 0.2;
    // An incomplete clip is told nothing at all, but its end still makes the timeline last 1
    // second, as b is over at 0.75.
    Add("c", 0, 1)->isComplete = false;
    EXPECT_EQ(player->Duration(), 1);
    player->Play();
    // The timeline's start is told within Play, a clip's own start not before the next frame.
    EXPECT_EQ(s_notes, "a! b! ");
    Step(2);
    EXPECT_EQ(s_notes, "a! b! a+ ");
    EXPECT_NEAR(a->last, 0.2, 1e-6);
    Step();
    // At 0.3 b is 0.05 into a fade of 0.2, a weight of a quarter, hence the ~.
    EXPECT_EQ(s_notes, "a! b! a+ a- b~ ");
    Step(7);
    EXPECT_EQ(s_notes, "a! b! a+ a- b~ b- a. b. stopped");
    EXPECT_FALSE(player->IsPlaying());
}

TEST_F(Timelines, APauseEndsNoClipAndStoppingEndsAll) {
    player->end = TimelineEnd::Hold;
    // The first frame reaches 0.1, where the clip stops time from its own start. Four more frames
    // add nothing, and the clip stays open.
    Add("a", 0.1, 0.4)->onStart = [this] { player->speed = 0; };
    player->Play();
    Step(5);
    EXPECT_NEAR(player->Time(), 0.1, 1e-6);
    player->speed = 1;
    Step(9);
    // Held at the end, 0.5, the clip gets neither its own end nor the timeline's until Stop. The
    // second Stop is silent.
    EXPECT_EQ(player->Time(), player->Duration());
    EXPECT_EQ(s_notes, "a! a+ ");
    player->Stop();
    player->Stop();
    EXPECT_EQ(s_notes, "a! a+ a- a. stopped");
}

TEST_F(Timelines, HidingStopsAndAClipMayStopItsOwnTimeline) {
    Add("a", 0, 1)->onStart = [this] { player->Stop(); };
    Add("b", 0, 1);
    player->Play();
    Step();
    // b would start in the same frame but no longer does. It still hears the timeline's end,
    // having heard its start.
    EXPECT_EQ(s_notes, "a! b! a+ a- a. b. stopped");
    player->Play();
    player->Object().SetActive(false);
    EXPECT_FALSE(player->IsPlaying());
}

namespace {

// Shows -1 while nobody controls it.
class Dial : public Component, public TakesControlTime {
  public:
    void OnControlTimeStart() override { time = 0; }
    void SetTime(double now) override { time = now; }
    void OnControlTimeStop() override { time = -1; }
    double time = -1;
};

}

TEST_F(Timelines, ObjectsAreControlledAndMoved) {
    SceneObject* const target = Create("Target");
    Dial* const dial = target->Add<Dial>();
    auto* const control = Create("Control", &player->Object())->Add<ControlClip>();
    control->start = 0.2;
    control->target = target;
    auto* const moving = Create("Moving", &player->Object())->Add<MovingClip>();
    moving->target = target;
    moving->clip = Read<Clip>(
        R"({ "curves": [ { "property": "position.x", "keys": [ { "value": 0 }, { "time": 1, "value": 10 } ] } ] })");
    player->Play();
    Step(5);
    // The target gets the time since the clip's start: 0.5 - 0.2. The moving clip has run the full
    // 0.5 and is halfway to 10.
    EXPECT_NEAR(dial->time, 0.3, 1e-6);
    EXPECT_NEAR(target->LocalPosition().x, 5, 1e-4);
    player->Stop();
    EXPECT_EQ(dial->time, -1);
}

}
