/*
 * Measures the basic costs of the entity world, two of them beside a plain C++ counterpart:
 * finding a node by id against a hash map, and a sequencer's step against bare virtual calls. The
 * rest time an idle update and the making of the full main world. BareWorld takes a world through
 * its life cycle in order, and most benchmarks fill it with Counter engines so that the
 * framework's own cost stands out.
 */
#include <benchmark/benchmark.h>
#include <unordered_map>

#include "platform/frame/Loop.h"
#include "platform/scene/SceneObject.h"
#include "world/ecs/core/Composition.h"
#include "world/ecs/core/TaskRunner.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/sequencers/EnchantEffectSequencer.h"

using namespace World;

namespace {

constexpr int64_t Units = 256;

struct Counter : Engine, Steps<EnchantEffectInfo> {
    using Engine::Engine;
    // Kept out of line so that both ways of calling it pay for a real call.
    [[gnu::noinline]] void Step(EnchantEffectInfo& effect, int) override { ++effect.EffectAmount; }
};

// A world without templates, started by hand.
struct BareWorld : IMemoryManager {
    explicit BareWorld(WorldPlan plan) : world(std::move(plan), *object->Add<TaskRunner>(), *this, nullptr) {
        world.OnContextCreated();
    }
    // The world is told first, while the object with its task runner still exists.
    ~BareWorld() {
        world.OnContextDestroyed();
        Destroy(object);
    }
    void Start() { world.OnContextInitialized().Step(); }
    void CleanUpMemory() override {}

    SceneObject* const object = Create("World");
    // Must stay below object, because members are built in this order and the world's constructor
    // takes a component of it.
    Composition world;
};

WorldPlan Counters() {
    WorldPlan plan{WorldKind::Main, {}, {}};
    // Each engine id gets a Counter, so whichever engines a sequencer addresses, the step ends in
    // the same small addition.
    for (const EngineId id : Values<EngineId>()) plan.Engines.push_back(EngineType::Of<Counter>(id));
    return plan;
}

void NodeById(benchmark::State& state) {
    BareWorld bare(Counters());
    // Multiplying by 7919 spreads the ids from 0 to 2019345, so they cannot serve as plain
    // indices.
    for (int64_t id = 0; id < Units; ++id)
        bare.world.Get<BattleStatusFactory>().BuildBattleStatusHp(id * 7919);
    const Entities& nodesDB = bare.world.NodesDB();
    int64_t next = 0;
    // Cycles through the ids that were built, so each query hits: next = 257 asks for 1 * 7919.
    for (auto _ : state)
        benchmark::DoNotOptimize(nodesDB.TryQueryNode<BattleStatusHpNode>(next++ % Units * 7919));
}
BENCHMARK(NodeById);

void PointerInAHashMap(benchmark::State& state) {
    std::unordered_map<int64_t, void*> map;
    // The stored pointer is never followed; any address would do.
    for (int64_t id = 0; id < Units; ++id) map[id * 7919] = &map;
    int64_t next = 0;
    for (auto _ : state) benchmark::DoNotOptimize(map.find(next++ % Units * 7919)->second);
}
BENCHMARK(PointerInAHashMap);

void StepToThreeEngines(benchmark::State& state) {
    BareWorld bare(Counters());
    // The sequencer is used only after the world has been started.
    bare.Start();
    Sequencer& sequencer = bare.world.Get<EnchantEffectSequencer>();
    EnchantEffectInfo effect;
    for (auto _ : state)
        sequencer.Next(EngineId::EnchantUpdateEngine, effect, EnchantCondition::EnchantEffect);
}
BENCHMARK(StepToThreeEngines);

void ThreeVirtualCalls(benchmark::State& state) {
    BareWorld bare(Counters());
    Counter counter(bare.world);
    IStep<EnchantEffectInfo>* steps[] = {&counter, &counter, &counter};
    EnchantEffectInfo effect;
    for (auto _ : state) {
        // Makes the compiler assume the pointers may have changed, so it cannot resolve the
        // virtual calls in advance.
        benchmark::DoNotOptimize(steps);
        for (auto* step : steps) step->Step(effect, 0);
    }
}
BENCHMARK(ThreeVirtualCalls);

// All of the game's engines, with their mediators, sequencers and factories.
void MakingTheMainWorld(benchmark::State& state) {
    for (auto _ : state) {
        // The world lives inside the round, so building it, one frame of no length and taking it
        // down are all timed.
        BareWorld bare(WorldPlan::Whole(WorldKind::Main));
        Loop::Step(0);
    }
}
BENCHMARK(MakingTheMainWorld)->Unit(benchmark::kMillisecond);

void TickOfIdleEngines(benchmark::State& state) {
    BareWorld bare(Counters());
    bare.Start();
    // Counter adds nothing of its own to an update, which leaves the cost of the world's
    // bookkeeping.
    for (auto _ : state) bare.world.Update();
}
BENCHMARK(TickOfIdleEngines);

}
