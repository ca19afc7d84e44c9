/*
 * Measures building a navigation mesh, finding the nearest point on it, finding paths and changing
 * its obstacles. All of them use the same computed landscape, so runs are repeatable. The queries
 * share one mesh and one list of places, which are built on first use and before the timed loops.
 * The obstacle benchmark has a mesh of its own because it modifies it.
 */
#include <benchmark/benchmark.h>
#include <cmath>

#include "platform/navigation/NavigationMesh.h"

using namespace Platform;
using glm::vec3;

namespace {

// A field of 200 x 60 on gentle hills, with 150 rocks to walk around.
std::vector<vec3> Field() {
    std::vector<vec3> triangles;
    const auto point = [](float x, float z) { return vec3(x, std::sin(x * 0.1f) + std::cos(z * 0.13f), z); };
    for (float z = 0; z < 60; ++z)
        for (float x = 0; x < 200; ++x) {
            // Corners depend on x and z alone, so neighbouring cells compute identical positions
            // and their edges meet exactly. The ground has 200 * 60 * 2 = 24000 triangles.
            const vec3 a = point(x, z), b = point(x, z + 1), c = point(x + 1, z + 1), d = point(x + 1, z);
            triangles.insert(triangles.end(), {a, b, c, a, c, d});
        }
    for (int i = 0; i < 150; ++i) {
        // Scatters the rocks without a random generator: i = 6 gives x = 226.2 - 200 = 26.2 and z
        // = 139.8 - 120 = 19.8.
        const vec3 foot = point(std::fmod(i * 37.7f, 200.0f), std::fmod(i * 23.3f, 60.0f));
        const vec3 top = foot + vec3(0, 4, 0);
        // The base lies 1 below the foot, deeper than the hills fall within one unit, so no gap
        // opens under a rock.
        const vec3 ring[] = {foot + vec3(-1, -1, -1), foot + vec3(-1, -1, 1), foot + vec3(1, -1, 1),
                             foot + vec3(1, -1, -1)};
        for (int k = 0; k < 4; ++k) triangles.insert(triangles.end(), {top, ring[(k + 1) % 4], ring[k]});
    }
    return triangles;
}

const NavigationMesh& Mesh() {
    static const NavigationMesh mesh({}, Field());
    return mesh;
}

// Keeps one unit away from the border: x stays from 1 to below 199 and z from 1 to below 59.
vec3 Somewhere(int i) { return {std::fmod(i * 71.3f, 198.0f) + 1, 1, std::fmod(i * 37.1f, 58.0f) + 1}; }

const std::vector<vec3>& Places() {
    static const std::vector<vec3> places = [] {
        std::vector<vec3> found;
        // Dereferencing relies on a point being found for each place, hence 100 here where the
        // timed query passes 5.
        for (int i = 0; i < 1000; ++i) found.push_back(*Mesh().Sample(Somewhere(i), 100));
        return found;
    }();
    return places;
}

void BuildingTheMeshOfAField(benchmark::State& state) {
    const std::vector<vec3> field = Field();
    for (auto _ : state) benchmark::DoNotOptimize(NavigationMesh({}, field).Version());
}
BENCHMARK(BuildingTheMeshOfAField)->Unit(benchmark::kMillisecond);

void NearestWalkablePoint(benchmark::State& state) {
    const NavigationMesh& mesh = Mesh();
    int i = 0;
    for (auto _ : state) benchmark::DoNotOptimize(mesh.Sample(Somewhere(++i), 5));
}
BENCHMARK(NearestWalkablePoint);

void PathAcrossAField(benchmark::State& state) {
    const NavigationMesh& mesh = Mesh();
    const std::vector<vec3>& places = Places();
    NavigationPath path;
    size_t i = 0;
    for (auto _ : state) {
        ++i;
        // The factor 7 pairs each start with a different goal, except when i is a multiple of 500,
        // where both are the same place.
        mesh.FindPath(places[i % 1000], places[i * 7 % 1000], path);
        benchmark::DoNotOptimize(path.Corners.data());
    }
}
BENCHMARK(PathAcrossAField)->Unit(benchmark::kMicrosecond);

void ABoxAppearsAndGoes(benchmark::State& state) {
    NavigationMesh mesh({}, Field());
    const NavigationMesh::Obstacle box{{100, 0, 30}, {4, 5, 0.1f}};
    for (auto _ : state) {
        // Each round ends without obstacles, as it began, so one round is the price of two
        // changes.
        mesh.SetObstacles({&box, 1});
        mesh.SetObstacles({});
    }
}
BENCHMARK(ABoxAppearsAndGoes)->Unit(benchmark::kMicrosecond);

}
