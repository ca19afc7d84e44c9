/*
 * Builds navigation meshes straight from triangles, without a scene, and asks them for places and
 * ways. The helpers make flat floors and hills, and the tests compare many results exactly, since
 * a place or goal on the ground must come back unchanged. With the default settings walkable
 * ground ends about 0.6 inside the edge of the triangles, a margin that shows up in most of the
 * expected numbers.
 */
#include <cmath>
#include <glm/geometric.hpp>
#include <gtest/gtest.h>
#include <ostream>

#include "platform/navigation/NavigationMesh.h"

using namespace Platform;
using glm::vec3;

namespace {

// A rectangle of ground, clockwise from above.
void AddFloor(std::vector<vec3>& triangles, float minX, float minZ, float maxX, float maxZ, float y = 0) {
    const vec3 a{minX, y, minZ}, b{minX, y, maxZ}, c{maxX, y, maxZ}, d{maxX, y, minZ};
    triangles.insert(triangles.end(), {a, b, c, a, c, d});
}

std::vector<vec3> Floor(float minX, float minZ, float maxX, float maxZ, float y = 0) {
    std::vector<vec3> triangles;
    AddFloor(triangles, minX, minZ, maxX, maxZ, y);
    return triangles;
}

NavigationPath PathOf(const NavigationMesh& mesh, vec3 from, vec3 to) {
    NavigationPath path;
    mesh.FindPath(from, to, path);
    return path;
}

// Ground of 40 x 40 that rises and falls by up to two units.
float HillHeight(float x, float z) { return std::sin(x * 0.4f) + std::cos(z * 0.3f); }

std::vector<vec3> Hills() {
    std::vector<vec3> triangles;
    for (float z = -20; z < 20; ++z)
        for (float x = -20; x < 20; ++x) AddFloor(triangles, x, z, x + 1, z + 1);
    // Heights are set last and from x and z alone, so corners shared by neighbouring cells get the
    // same height and the ground has no gaps.
    for (vec3& point : triangles) point.y = HillHeight(point.x, point.z);
    return triangles;
}

}

TEST(NavigationMesh, APointOverTheGroundKeepsItsPlaceExactly) {
    const NavigationMesh mesh({}, Floor(-20, -20, 20, 20, 5.3f));
    const vec3 point{3.3000002f, 5.5f, -0.7000001f};
    // The ground is 0.2 below the point and within reach; a unit higher it is 1.2 away and nothing
    // is found. Only y may change, x and z stay as they are to the last bit.
    EXPECT_EQ(mesh.Sample(point, 0.5f), vec3(point.x, 5.3f, point.z));
    EXPECT_EQ(mesh.Sample(point + vec3(0, 1, 0), 0.5f), std::nullopt);
    EXPECT_EQ(mesh.Sample({NAN, 0, 0}, 10), std::nullopt);
}

TEST(NavigationMesh, BesideTheGroundTheNearestPlaceIsOneThatStaysWhereItIs) {
    const NavigationMesh mesh({}, Floor(-20, -20, 20, 20));
    for (int i = 0; i < 200; ++i) {
        const vec3 off{20 + i * 0.37f, 0.1f * i, i * 0.213f - 20};
        const auto place = mesh.Sample(off, 2048);
        ASSERT_TRUE(place);
        // The edge at 20 less the margin of 0.6.
        EXPECT_NEAR(place->x, 19.4f, 0.3f);
        // Asking again from the found place must return it unchanged, and a reach just short of
        // the distance must find nothing, or the place was not the nearest.
        EXPECT_EQ(mesh.Sample(*place, 0.01f), place);
        EXPECT_EQ(mesh.Sample(off, glm::distance(off, *place) - 0.01f), std::nullopt);
    }
}

TEST(NavigationMesh, HeightsAreThoseOfTheGroundItself) {
    const NavigationMesh mesh({}, Hills());
    for (int i = 0; i < 200; ++i) {
        const float x = std::fmod(i * 7.13f, 38.0f) - 19, z = std::fmod(i * 3.71f, 38.0f) - 19;
        const auto place = mesh.Sample({x, HillHeight(x, z), z}, 0.5f);
        ASSERT_TRUE(place) << x << ", " << z;
        EXPECT_EQ(place->x, x);
        EXPECT_EQ(place->z, z);
        // The ground is flat between corners one unit apart while the formula curves, so the two
        // differ by a few hundredths.
        EXPECT_NEAR(place->y, HillHeight(x, z), 0.06f);
    }
}

TEST(NavigationMesh, OfTwoFloorsTheNearerOneIsMeant) {
    std::vector<vec3> triangles = Floor(-10, -10, 10, 10);
    AddFloor(triangles, -3, -10, 3, 10, 4);
    const NavigationMesh mesh({}, triangles);
    EXPECT_EQ(mesh.Sample({0, 1, 0}, 100)->y, 0);
    EXPECT_EQ(mesh.Sample({0, 3, 0}, 100)->y, 4);
    // The bridge's walkable edge is at 3 - 0.6 = 2.4 and so 1.6 away, while the floor lies 4
    // below.
    EXPECT_EQ(mesh.Sample({4, 4, 0}, 100)->y, 4) << "beside the bridge is nearer than below it";
}

TEST(NavigationMesh, OnOpenGroundEveryWayIsStraight) {
    for (const auto& triangles : {Floor(-40, -20, 40, 20), Hills()}) {
        const NavigationMesh mesh({}, triangles);
        for (int i = 1; i < 300; ++i) {
            // The hills stay within 2 units of height 0, so a reach of 9 finds ground from there
            // and the optional can be read directly.
            const vec3 from =
                *mesh.Sample({std::fmod(i * 7.13f, 37.0f) - 18, 0, std::fmod(i * 3.71f, 37.0f) - 18}, 9);
            const vec3 to =
                *mesh.Sample({std::fmod(i * 5.37f, 37.0f) - 18, 0, std::fmod(i * 9.17f, 37.0f) - 18}, 9);
            const NavigationPath path = PathOf(mesh, from, to);
            EXPECT_EQ(path.Status, NavigationPath::Complete);
            // The way crosses many triangles, but none of their edges may leave a corner in it.
            EXPECT_EQ(path.Corners, (std::vector{from, to}));
        }
    }
}

TEST(NavigationMesh, AWayLeadsAroundAWallAndEndsExactlyAtItsGoal) {
    // Two halves that meet only in the north.
    std::vector<vec3> triangles = Floor(-20, -20, -2, 20);
    AddFloor(triangles, 2, -20, 20, 20);
    AddFloor(triangles, -2, 15, 2, 20);
    const NavigationMesh mesh({}, triangles);
    const vec3 from{-5, 0, 0}, to{3.3f, 0.1f, 0.7f};
    const NavigationPath path = PathOf(mesh, from, to);
    EXPECT_EQ(path.Status, NavigationPath::Complete);
    EXPECT_EQ(path.Corners.front(), from);
    EXPECT_EQ(path.Corners.back(), to);
    float length = 0;
    for (size_t i = 1; i < path.Corners.size(); ++i) {
        const vec3 a = path.Corners[i - 1], b = path.Corners[i];
        length += glm::distance(a, b);
        // Checks points along each leg, so that no corner is cut across the gap. The goal lies 0.1
        // above the ground and is kept as given, which is why the reach is 0.12.
        for (float t = 0; t <= 1; t += 0.01f) EXPECT_TRUE(mesh.Sample(a + (b - a) * t, 0.12f));
    }
    // The legs up to the northern strip, across it and down to the goal.
    EXPECT_NEAR(length, 15.4f + 5 + 15.2f, 1);
    for (const vec3& corner : path.Corners) {
        const NavigationPath there = PathOf(mesh, from, corner);
        EXPECT_EQ(there.Status, NavigationPath::Complete);
        EXPECT_EQ(there.Corners.back(), corner);
    }
    EXPECT_EQ(PathOf(mesh, to, to).Corners, std::vector{to}) << "one is already there";
}

TEST(NavigationMesh, OutOfReachAWayEndsAsNearAsItCanAndStaysThere) {
    std::vector<vec3> triangles = Floor(-20, -20, 0, 20);
    AddFloor(triangles, 5, -20, 20, 20);
    const NavigationMesh mesh({}, triangles);
    // The first goal is on the far floor, the second in the gap between the two. Both ways must
    // end at the near edge, level with the goal.
    for (const vec3& goal : {vec3(10, 0, 3.17f), vec3(2, 0, 3.17f)}) {
        const NavigationPath path = PathOf(mesh, {-10, 0, 0}, goal);
        EXPECT_EQ(path.Status, NavigationPath::Partial);
        const vec3 end = path.Corners.back();
        EXPECT_NEAR(end.x, -0.6f, 0.3f);
        EXPECT_NEAR(end.z, goal.z, 1e-5f);
        // The end of a partial way is itself a goal that is reached exactly, so asking again does
        // not shift it.
        const NavigationPath again = PathOf(mesh, {-10, 0, 0}, end);
        EXPECT_EQ(again.Status, NavigationPath::Complete);
        EXPECT_EQ(again.Corners.back(), end);
    }
    // This goal is more than 6 units from walkable ground and gives no way at all, while the one
    // in the gap, about 2.6 away, still gave a partial one. The same holds for a start out there.
    EXPECT_EQ(PathOf(mesh, {-10, 0, 0}, {-10, 0, 26}).Status, NavigationPath::Invalid);
    EXPECT_TRUE(PathOf(mesh, {-10, 0, 26}, {-10, 0, 0}).Corners.empty());
}

TEST(NavigationMesh, ALinkJoinsWhatNoGroundConnects) {
    std::vector<vec3> triangles = Floor(-20, -20, 0, 20);
    AddFloor(triangles, 4, -20, 20, 20, -3);
    const NavigationMesh mesh({}, triangles, {{{0, 0, 5}, {4, -3, 5}}});
    for (const bool back : {false, true}) {
        const vec3 left{-10, 0, 0}, right{10, -3, 0};
        const NavigationPath path = back ? PathOf(mesh, right, left) : PathOf(mesh, left, right);
        EXPECT_EQ(path.Status, NavigationPath::Complete);
        ASSERT_EQ(path.Corners.size(), 4);
        // The corners are the start, the two ends of the link and the goal. The list holds the
        // index of the corner where the link is entered, 1 in both directions.
        EXPECT_EQ(path.LinkStarts, std::vector{1u});
        EXPECT_EQ(path.Corners[1].y, back ? -3 : 0);
        EXPECT_EQ(path.Corners[2].y, back ? 0 : -3);
        EXPECT_EQ(path.Corners[2].z, 5);
    }
}

TEST(NavigationMesh, WhatStandsOnTheGroundIsWalkedAround) {
    NavigationMesh mesh({}, Floor(-20, -5, 20, 5));
    // Turned by 90 degrees, the thin one lies along z from -2 to 2 and so blocks the points at z =
    // 1; unturned it would leave them free. The bar spans the floor's whole width of 10.
    const NavigationMesh::Obstacle thin{{0, 0, 0}, {4, 0.1f, 0.1f}, 90}, bar{{7, 0.5f, 0}, {0.1f, 5, 10}};
    const int64_t version = mesh.Version();

    mesh.SetObstacles(std::vector{thin});
    EXPECT_GT(mesh.Version(), version);
    EXPECT_NEAR(mesh.Sample({0.01f, 0, 1}, 5)->x, 0.6f, 0.3f);
    const NavigationPath around = PathOf(mesh, {-5, 0, 1}, {5, 0, 1});
    EXPECT_EQ(around.Status, NavigationPath::Complete);
    EXPECT_EQ(around.Corners.size(), 4);

    mesh.SetObstacles(std::vector{thin, bar});
    // With the bar across the floor there is no way round, so the far side is out of reach.
    EXPECT_EQ(PathOf(mesh, {-5, 0, 1}, {15, 0, 1}).Status, NavigationPath::Partial);

    // An empty list takes the earlier obstacles away, and the straight way of two corners is back.
    mesh.SetObstacles({});
    EXPECT_EQ(PathOf(mesh, {-5, 0, 1}, {15, 0, 1}).Corners.size(), 2);
}

TEST(NavigationMesh, WithoutGroundThereIsNoPlace) {
    // No triangles, a floor smaller than the margin, and an upright triangle. Links and obstacles
    // without ground must be accepted as well and must not create a place.
    for (const auto& triangles :
         {std::vector<vec3>(), Floor(0, 0, 0.1f, 0.1f), std::vector<vec3>{{0, 0, 0}, {0, 9, 0}, {9, 0, 0}}}) {
        NavigationMesh mesh({}, triangles, {{{0, 0, 0}, {1, 0, 0}}});
        mesh.SetObstacles(std::vector{NavigationMesh::Obstacle{{0, 0, 0}, {1, 1, 1}}});
        EXPECT_EQ(mesh.Sample({0, 0, 0}, 2048), std::nullopt);
        EXPECT_EQ(PathOf(mesh, {0, 0, 0}, {1, 0, 0}).Status, NavigationPath::Invalid);
    }
}
