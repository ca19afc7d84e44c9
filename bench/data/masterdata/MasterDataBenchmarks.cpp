/*
 * Times the reading of a whole master data file and the search for single rows by id, each beside
 * a plain counterpart: a memcpy of the same bytes and a std::unordered_map. FullGame and Asked
 * build their data at the first call and keep it, so that both sides of a pair work on the same
 * input.
 */
#include <algorithm>
#include <benchmark/benchmark.h>
#include <cstring>
#include <random>
#include <unordered_map>

#include "data/masterdata/MasterDataFile.h"
#include "tests/data/masterdata/MadeMasterData.h"

using namespace Data;

namespace {

// 134 tables with 750 rows each: 100,000 rows.
const std::string& FullGame() {
    static const std::string bytes =
        WriteMasterData(*MadeMasterData(750, MadeMasterData::Texts::NoneEmpty).Master);
    return bytes;
}

void LoadFullGame(benchmark::State& state) {
    // Fetched before the loop, so that making the file isn't timed.
    const std::string& bytes = FullGame();
    for (auto _ : state) benchmark::DoNotOptimize(ReadMasterData(bytes));
    state.counters["MB"] = double(bytes.size()) / 1e6;
}
BENCHMARK(LoadFullGame)->Unit(benchmark::kMillisecond);

void CopyItsBytes(benchmark::State& state) {
    std::string copy(FullGame().size(), 0);
    for (auto _ : state) {
        std::memcpy(copy.data(), FullGame().data(), copy.size());
        benchmark::DoNotOptimize(copy.data());
    }
}
BENCHMARK(CopyItsBytes)->Unit(benchmark::kMillisecond);

// Rows in an order that no cache foresees.
constexpr int ManyRows = 100'000;
// Ids run from 10,010,000 to 11,009,990 in steps of 10. The fixed seed gives the same shuffled
// order in each run.
const std::vector<int32_t>& Asked() {
    static const std::vector<int32_t> ids = [] {
        std::vector<int32_t> all(ManyRows);
        for (int i = 0; i < ManyRows; ++i) all[size_t(i)] = 10'010'000 + i * 10;
        std::ranges::shuffle(all, std::mt19937(1));
        return all;
    }();
    return ids;
}

void FindRowById(benchmark::State& state) {
    TextTable table;
    for (int i = 0; i < ManyRows; ++i) table.items.push_back({.ID = 10'010'000 + i * 10});
    // Comes after the last row is added and before the first Find.
    table.OnLoaded();
    size_t i = 0;
    // Each id asked for was added above, so the result can be dereferenced unchecked; the index
    // wraps after 100,000 searches.
    for (auto _ : state) benchmark::DoNotOptimize(table.Find(Asked()[i++ % ManyRows])->ID);
}
BENCHMARK(FindRowById);

void FindInPlainMap(benchmark::State& state) {
    std::unordered_map<int32_t, TextTable::TextRow> map;
    for (int i = 0; i < ManyRows; ++i) map[10'010'000 + i * 10].ID = i;
    size_t i = 0;
    for (auto _ : state) benchmark::DoNotOptimize(map.find(Asked()[i++ % ManyRows])->second.ID);
}
BENCHMARK(FindInPlainMap);

}
