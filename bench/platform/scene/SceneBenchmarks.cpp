/*
 * Measures what the frame loop costs when it is empty, full of idle components or full of waiting
 * routines, and what it costs to copy an object tree and to start and stop a routine. The
 * benchmarks share the global loop, scenes and tasks, so each calls Begin first to drop what an
 * earlier one left there.
 */
#include <benchmark/benchmark.h>

#include "platform/core/Waits.h"
#include "platform/frame/Loop.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Scene.h"
#include "platform/scene/Template.h"

namespace Platform::SceneBenchmarks {

class Idle : public Component {
  public:
    // Does nothing on purpose, so the time per object is that of reaching it.
    void OnUpdate() override {}
};

class Part : public Component {
  public:
    Ref<SceneObject> above;
    std::string text;
    int32_t number = 0;
    // A reference, a string and a number give the copying three different kinds of field to
    // handle.
    FIELDS(above, text, number);
};
COMPONENT(Part);

Routine<> WaitForFrames() {
    for (;;) co_await NextFrame();
}

void Begin() {
    Loop::ResetForTests();
    Scenes::ResetForTests();
    Tasks::ResetForTests();
}

void FrameWithNothing(benchmark::State& state) {
    Begin();
    for (auto _ : state) Loop::Step(0.016);
}
BENCHMARK(FrameWithNothing)->Unit(benchmark::kMicrosecond);

void FrameOf10000EmptyUpdates(benchmark::State& state) {
    Begin();
    const bool enabled = state.range(0);
    // The argument 0 creates the same objects disabled, which shows what components cost that need
    // no update.
    for (int i = 0; i < 10'000; ++i) Create("o")->Add<Idle>()->SetEnabled(enabled);
    for (auto _ : state) Loop::Step(0.016);
}
BENCHMARK(FrameOf10000EmptyUpdates)->Arg(1)->Arg(0)->Unit(benchmark::kMicrosecond);

void FrameOf10000WaitingRoutines(benchmark::State& state) {
    Begin();
    for (int i = 0; i < 10'000; ++i) Tasks::Start(WaitForFrames());
    for (auto _ : state) Loop::Step(0.016);
    // The routines never end by themselves, so they are dropped here.
    Tasks::ResetForTests();
}
BENCHMARK(FrameOf10000WaitingRoutines)->Unit(benchmark::kMicrosecond);

void InstantiateTreeOf50(benchmark::State& state) {
    Begin();
    const std::shared_ptr<SceneObject> original = MakeTemplate("Top");
    SceneObject* parent = Instantiate(*original);
    for (int i = 0; i < 49; ++i) {
        // With i = 0 the top has no child yet and becomes the parent. Later multiples of 7 go
        // under the first child and the rest under the top: 43 direct children and 6 below the
        // first, 50 objects with the top.
        SceneObject* const child = Create("Child", i % 7                  ? parent
                                                   : parent->ChildCount() ? parent->Child(0)
                                                                          : parent);
        for (int c = 0; c < 2; ++c) {
            auto* part = child->Add<Part>();
            // Points at the top of the tree, so the reference stays within what is copied.
            part->above = parent;
            part->text = "a short text";
        }
    }
    for (auto _ : state) {
        SceneObject* const copy = Instantiate(*parent);
        // Removing the copy is not timed, but it has to happen in each round or the scene would
        // keep growing.
        state.PauseTiming();
        Destroy(copy);
        Loop::Step(0.016);
        state.ResumeTiming();
    }
}
BENCHMARK(InstantiateTreeOf50)->Unit(benchmark::kMicrosecond);

void StartAndEndARoutine(benchmark::State& state) {
    Begin();
    for (auto _ : state) Tasks::Start(WaitForFrames()).Stop();
}
BENCHMARK(StartAndEndARoutine);

}
