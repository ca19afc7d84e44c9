/*
 * Times a frame that moves one or a thousand vectors, and the short life of a single animation
 * from creation to completion.
 */
#include <benchmark/benchmark.h>

#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"
#include "platform/motion/Animation.h"

namespace Platform {

namespace {

// A frame in which this many values move.
void ManyAnimations(benchmark::State& state) {
    Animation::ResetForTests();
    std::vector<glm::vec3> values(state.range(0));
    for (glm::vec3& value : values) {
        // The lambdas refer to the vector's elements, so it must not grow while the animations
        // exist.
        Animate([&] { return value; }, [&](const glm::vec3& v) { value = v; }, {1, 2, 3}, 1).Loops(-1);
    }
    for (auto _ : state) Loop::Step(0.016);
    // Resets while the values are still alive, since the lambdas point into them.
    Animation::ResetForTests();
}
BENCHMARK(ManyAnimations)->Arg(1)->Arg(1000)->Unit(benchmark::kMicrosecond);

void BeginAndEndAnAnimation(benchmark::State& state) {
    float value = 0;
    for (auto _ : state) {
        Animate([&] { return value; }, [&](float v) { value = v; }, 1, 0.3)
            .OnComplete([&] { value = 0; })
            .Complete();
        if (state.iterations() % 1000 == 0) Loop::Step(0.016);
    }
    Animation::ResetForTests();
}
BENCHMARK(BeginAndEndAnAnimation);

}

}
