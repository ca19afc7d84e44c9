/*
 * Drives an Animator through small graphs and checks which state is current, how far it has run
 * and what its behaviours hear. Most tests get their animator from Make, then alternate calls such
 * as Play or SetTrigger with Step, which runs frames of a tenth of a second. Play takes effect
 * inside the call, whereas triggers, values and the notes to behaviours wait for the next frame.
 * The last tests build or read graphs themselves, to cover layers, templates and mistakes in a
 * text.
 */
#include "platform/animation/Animator.h"
#include "platform/core/Id.h"
#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"
#include "tests/platform/animation/AnimationFixture.h"

namespace Platform {

namespace {

// Notes what it is told, with the frame in which it came.
class Diary : public AnimatorBehaviour {
  public:
    // Shared by all diaries, so the notes of several states fall into one string in the order of
    // the calls. It outlives a test and must be cleared before use.
    static inline std::string s_notes;
    void OnStateEnter(Animator&, int layer) override { Note('+', layer); }
    void OnStateUpdate(Animator&, int) override { s_notes += '.'; }
    void OnStateExit(Animator&, int layer) override { Note('-', layer); }
    void OnStateIK(Animator&, int) override { s_notes += '~'; }

  private:
    void Note(char what, int layer) { s_notes += what + state + std::to_string(layer); }
};

class Animators : public AnimationTest {
  protected:
    // A lasts one second, B two, C a tenth.
    Animator* Make(const std::string& graph) {
        // The animator is switched off while its graph is put together and on again once every
        // state has its clip, so it begins with a complete graph and the first state is current
        // when Make returns.
        SceneObject* const object = Create("Door");
        auto* const animator = object->Add<Animator>();
        animator->SetEnabled(false);
        const auto read = Read<AnimatorGraph>(graph);
        for (AnimatorGraph::Layer& layer : read->layers)
            for (AnimatorGraph::State& state : layer.states) {
                const auto clip = std::make_shared<Clip>();
                // The lengths make round numbers: a frame of 0.1 seconds is a tenth of A, a
                // twentieth of B and the whole of C.
                clip->length = state.name == "A" ? 1 : state.name == "B" ? 2 : 0.1f;
                state.clip = clip;
            }
        animator->graph = read;
        animator->SetEnabled(true);
        return animator;
    }
    // Has no transitions, so nothing but Play, or hiding the object, can change the state.
    static constexpr char s_two[] = R"({ "layers": [ { "states": [ { "name": "A" }, { "name": "B" } ] } ] })";
    const int32_t _a = Id("A"), _b = Id("B"), _c = Id("C");
};

}

TEST_F(Animators, AStateIsCurrentInsideTheCallThatPlaysIt) {
    auto* const animator = Make(s_two);
    EXPECT_EQ(animator->CurrentState(), _a);
    EXPECT_EQ(animator->StateLength(), 1);
    EXPECT_EQ(animator->LongestClip(), 2);
    animator->Play(_b, 0, 0.5f);
    EXPECT_EQ(animator->StateLength(), 2);
    EXPECT_FLOAT_EQ(animator->NormalizedTime(), 0.5f);
    // An unknown state is passed over, and B stays current.
    animator->Play(Id("Nowhere"));
    EXPECT_EQ(animator->CurrentState(), _b);

    // Time stands still while the component is off, but state and time are kept. Hiding the whole
    // object, further down, loses both.
    animator->SetEnabled(false);
    Step(5);
    EXPECT_FLOAT_EQ(animator->NormalizedTime(), 0.5f);
    animator->SetEnabled(true);
    // Three seconds are more than the one second B has left, so the time rests at 1 and does not
    // run past it.
    Step(30);
    EXPECT_EQ(animator->NormalizedTime(), 1);
    animator->Object().SetActive(false);
    animator->Object().SetActive(true);
    EXPECT_EQ(animator->CurrentState(), _a) << "what was hidden begins anew";
    EXPECT_EQ(animator->NormalizedTime(), 0);
}

TEST_F(Animators, TriggersAndValuesLeadFromStateToState) {
    auto* const animator = Make(R"({
        "triggers": [ "open" ], "values": [ { "name": "rarity", "value": 2 }, { "name": "locked" } ],
        "layers": [ {
            "states": [ { "name": "A" }, { "name": "B" }, { "name": "C" } ],
            "transitions": [ { "from": "A", "to": "C", "when": [ "open" ] },
                             { "to": "B", "when": [ "open", "!locked", "rarity > 2" ] },
                             { "from": "B", "to": "A", "when": [ "locked" ] } ] } ] })");
    const int32_t open = Id("open"), locked = Id("locked"), rarity = Id("rarity");
    // Setting a trigger that the graph does not declare must do no harm.
    animator->SetTrigger(Id("unknown"));
    // The graph starts rarity at 2, which fails "rarity > 2". With 3 both the transition from A
    // and the one without a "from" are open, and the latter wins though it is listed second.
    animator->SetInt(rarity, 3);
    animator->SetTrigger(open);
    Step();
    EXPECT_EQ(animator->CurrentState(), _b) << "from any state comes first";
    // Taking the transition has used up the trigger, otherwise B would begin again in each later
    // frame.
    EXPECT_FALSE(animator->IsSet(open));
    Step(3);
    animator->SetTrigger(open);
    Step();
    // The new B already gets the frame in which it began: 0.1 of 2 seconds is 0.05. Had B run on,
    // it would stand higher after the three frames before.
    EXPECT_NEAR(animator->NormalizedTime(), 0.05f, 1e-5) << "a trigger begins a state anew";
    animator->SetBool(locked, true);
    Step();
    EXPECT_EQ(animator->CurrentState(), _a);
    // The way from A to C needs nothing but the trigger, so staying in A shows that the reset took
    // it back.
    animator->SetTrigger(open);
    animator->ResetTrigger(open);
    Step();
    EXPECT_EQ(animator->CurrentState(), _a);
}

TEST_F(Animators, WhoWaitsForTheEndOfAStateSeesIt) {
    auto* const animator = Make(R"({ "triggers": [ "go" ], "layers": [ {
        "states": [ { "name": "A" }, { "name": "C" } ],
        "transitions": [ { "to": "C", "when": [ "go" ] }, { "from": "C", "to": "A", "atEnd": true } ] } ] })");
    animator->SetTrigger(Id("go"));
    Step();
    EXPECT_EQ(animator->CurrentState(), _c);
    // C lasts exactly one frame. It is left in the frame after it reached its end, not in the same
    // one, so that code polling for a time of 1 gets to see it.
    EXPECT_EQ(animator->NormalizedTime(), 1);
    Step();
    EXPECT_EQ(animator->CurrentState(), _a);
}

TEST_F(Animators, BehavioursHearOfTheirStateOnceAFrameAndNeverWhenHidden) {
    auto* const animator = Make(s_two);
    for (const char* state : {"A", "B"}) animator->Object().Add<Diary>()->state = state;
    Diary::s_notes.clear();
    Step(3);
    animator->Play(_b);
    animator->Play(_a);
    animator->Play(_b);
    // The frame of entry gives enter and IK, the later ones update and IK. The three calls of Play
    // have added nothing yet.
    EXPECT_EQ(Diary::s_notes, "+A0~.~.~");
    Step(2);
    // Just the state that stands when the frame comes counts: one exit from A, one entry to B, and
    // no trace of the detour.
    EXPECT_EQ(Diary::s_notes, "+A0~.~.~-A0+B0~.~");
    animator->Object().SetActive(false);
    Step();
    animator->Object().SetActive(true);
    Step();
    // Hiding gives B no exit. Showing the object starts again at A, with a fresh entry.
    EXPECT_EQ(Diary::s_notes, "+A0~.~.~-A0+B0~.~+A0~");
}

TEST_F(Animators, ALayerWithoutWeightRunsUnseen) {
    auto* const animator = Create("Switch")->Add<Animator>();
    const auto graph = std::make_shared<AnimatorGraph>();
    for (const char* height : {"1", "2"})
        graph->layers.push_back({.states = {{.name = "Show",
                                             .clip = Read<Clip>(std::string(R"({ "loop": true, "length": 1,
            "curves": [ { "property": "position.y", "keys": [ { "value": )") +
                                                                height + " } ] } ] }")}}});
    // This graph is put together in code and not read as a whole, so the step after loading is
    // called by hand before the animator gets it.
    graph->OnLoaded();
    animator->graph = graph;
    Step();
    // Both layers write the same property and the later one wins. At weight 0 it leaves the 1 of
    // the first layer in place, while its own time goes on.
    EXPECT_EQ(animator->Object().LocalPosition().y, 2);
    animator->SetLayerWeight(1, 0);
    Step();
    EXPECT_EQ(animator->Object().LocalPosition().y, 1);
    EXPECT_GT(animator->NormalizedTime(1), 0);
}

TEST_F(Animators, ATemplateMayHoldItsGraphAndClips) {
    const auto door = Read<SceneObject>(R"({ "components": [ { "type": "Animator", "graph": {
        "layers": [ { "states": [ { "name": "Open", "clip": {
            "curves": [ { "property": "rotation.y", "keys": [ { "value": 0 }, { "time": 1, "value": 80 } ] } ] } } ] } ]
        } } ] })");
    SceneObject* const first = Instantiate(*door);
    Step(5);
    // The clip names no length and gets 1 from its last key, so five frames reach half of the 80
    // degrees.
    EXPECT_NEAR(first->LocalEuler().y, 40, 0.01);
    EXPECT_EQ(first->Get<Animator>()->StateLength(), 1);
    // A transition to a state that does not exist makes the whole template unreadable.
    EXPECT_THROW(Read<SceneObject>(R"({ "components": [ { "type": "Animator", "graph": {
        "layers": [ { "states": [ { "name": "Open" } ], "transitions": [ { "to": "Shut" } ] } ] } } ] })"),
                 std::exception);
}

TEST_F(Animators, AGraphWithAMistakeSaysWhatIsWrong) {
    std::string logged;
    const int64_t sink =
        Log::AddSink([&](Log::Level, std::string_view text, std::string_view) { logged += text; });
    const auto graph = Read<AnimatorGraph>(R"({ "layers": [ { "states": [ { "name": "A" } ],
        "transitions": [ { "to": "A", "when": [ "opne" ] } ] } ] })");
    // The sink writes into a local string, so it has to go before the test ends.
    Log::RemoveSink(sink);
    EXPECT_NE(logged.find("\"opne\""), std::string::npos) << logged;
    // An undeclared name in a condition is milder than a missing state: the graph loads, the log
    // quotes the name, and the transition is dropped.
    EXPECT_TRUE(graph->layers[0].transitions.empty());
}

}
