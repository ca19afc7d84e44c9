#include <benchmark/benchmark.h>

#include "platform/animation/ClipPlayer.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/Graphics.h"
#include "platform/frame/Loop.h"
#include "platform/scene/Scene.h"
#include "platform/scene/Template.h"
#include "tests/tools/pack/ModelAssets.h"

using namespace Platform;

namespace {

// A frame of the field, with GALLIUM_NOOP=1: without a graphics card the rasteriser would be all that is
// measured.
void HundredWalkers(benchmark::State& state, bool draws) {
    Loop::ResetForTests();
    Scenes::ResetForTests();
    ModelAssets assets("units/human.glb");
    auto* const camera = Create("Camera")->Add<Camera>();
    camera->Object().SetLocalPosition({0, 6, -16});
    camera->Object().SetLocalEuler({20, 0, 0});
    for (int i = 0; i < 100; ++i) {
        SceneObject* const hero = Instantiate(*assets.Get<SceneObject>("units/human.glb"));
        hero->SetLocalPosition({float(i % 10) - 4.5f, 0, float(i / 10) - 5});
        auto* const player = hero->Add<ClipPlayer>();
        player->Play(assets.Get<Clip>("units/human.glb/Walk.clip"));
        player->SetTime(0.07 * i);
    }
    for (auto _ : state) {
        Loop::Step(1 / 60.0);
        if (draws) Graphics::DrawFrame();
    }
    Scenes::ResetForTests();
    Loop::ResetForTests();
}
BENCHMARK_CAPTURE(HundredWalkers, animated, false)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(HundredWalkers, animated_and_drawn, true)->Unit(benchmark::kMicrosecond);

}
