/*
 * Compares raising one event to eight bound member functions with calling eight std::function
 * objects. Both do the same addition in the same Listener, so the results differ by the way the
 * call is delivered.
 */
#include <benchmark/benchmark.h>
#include <functional>
#include <vector>

#include "platform/core/Event.h"

using namespace Platform;

namespace {

struct Listener : Alive {
    void Hear(int value) { sum += value; }
    int64_t sum = 0;
};

void EventOfEightHandlers(benchmark::State& state) {
    Listener listeners[8];
    Event<int> event;
    for (Listener& listener : listeners) event.Add(Bind<&Listener::Hear>(&listener)).Forever();
    for (auto _ : state) {
        event.Raise(1);
        // Makes the compiler assume the sums are read, so it cannot drop the additions or merge
        // rounds.
        benchmark::ClobberMemory();
    }
}
BENCHMARK(EventOfEightHandlers);

void LoopOverEightFunctions(benchmark::State& state) {
    Listener listeners[8];
    std::vector<std::function<void(int)>> functions;
    for (Listener& listener : listeners) functions.push_back([&](int value) { listener.Hear(value); });
    for (auto _ : state) {
        for (const auto& function : functions) function(1);
        benchmark::ClobberMemory();
    }
}
BENCHMARK(LoopOverEightFunctions);

}
