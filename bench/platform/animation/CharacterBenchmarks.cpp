/*
 * Times one frame with a hundred animated walkers, either stepping the loop alone or drawing as
 * well, so the difference between the two is the cost of drawing. Loading and placing them happens
 * before the timed loop.
 */
#include <benchmark/benchmark.h>

#include "platform/animation/ClipPlayer.h"
#include "platform/drawing/Graphics.h"
#include "platform/frame/Loop.h"
#include "platform/scene/Template.h"
#include "tools/sheets/Showroom.h"
#include "world/views/animation/AnimationEventHandler.h"

using namespace Platform;

namespace {

// A frame of the field, with GALLIUM_NOOP=1: without a graphics card the rasteriser would be all that is
// measured.
void HundredWalkers(benchmark::State& state, bool draws) {
    Sheets::Showroom showroom;
    showroom.CloseUp({0, 0, 0}, 20);
    const auto body = showroom.Load<SceneObject>("units/people/body.glb");
    const auto walk = showroom.Load<Clip>("units/people/moves.glb/Walk.clip");
    for (int i = 0; i < 100; ++i) {
        SceneObject* const hero = Instantiate(body);
        // Ten rows of ten, one unit apart: walker 0 stands at (-4.5, 0, -5), walker 99 at (4.5, 0,
        // 4).
        hero->SetLocalPosition({float(i % 10) - 4.5f, 0, float(i / 10) - 5});
        hero->Add<World::AnimationEventHandler>();
        auto* const player = hero->Add<ClipPlayer>();
        player->Play(walk.Shared());
        // Set after Play, each 0.07 seconds further into the clip, so that the walkers aren't in
        // step.
        player->SetTime(0.07 * i);
    }
    for (auto _ : state) {
        Loop::Step(1 / 60.0);
        if (draws) Graphics::DrawFrame();
    }
}
BENCHMARK_CAPTURE(HundredWalkers, animated, false)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(HundredWalkers, animated_and_drawn, true)->Unit(benchmark::kMicrosecond);

}
