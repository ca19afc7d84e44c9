/*
 * Builds the scenery of four areas as data: named meshes, the places where they stand, and lamps.
 * Each builder seeds the random numbers, fills in colours and the ground's height, and lets a
 * shared helper add ground, sky, rocks and the terrace. It then defines more shapes, sets the
 * important ones by hand and scatters the rest in bands along x. The scattering reads the terrace
 * to keep clear of it, so it must come after that helper. Larger z lies farther back.
 */
#include "tools/models/areas/Area.h"
#include "tools/models/areas/Props.h"
#include "tools/models/kit/Shapes.h"

// The areas outside the town.
namespace Models {

namespace {

// Along the whole way, about so far apart, between two depths and two sizes.
void Line(Area& area, const std::vector<std::string>& names, float apart, vec2 depths, vec2 sizes) {
    // Bands farther back run wider: depths up to 54 give 18 + 21.6 = 39.6 to each side, while a
    // band at negative depths keeps to 18.
    const float reach = 18 + std::max(depths.y, 0.f) * .4f;
    size_t next = 0;
    for (float x = -reach; x < reach; x += apart * Among(.7f, 1.3f)) {
        const float z = Among(depths.x, depths.y);
        // How far the place lies outside the terrace's edges on each axis, negative within them.
        // With the terrace at x -7.5, places from x -10.1 to -4.9 and z 3.4 to 9.4 are left out.
        const vec2 fromTerrace =
            abs(vec2(x - area.Terrace.Top.x, z - area.Terrace.Top.z)) - area.Terrace.Size / 2.f;
        if (fromTerrace.x < .9f && fromTerrace.y < 1.5f) continue;
        // A skipped place uses up no name, so the names keep taking turns. A name listed twice
        // gets twice the share.
        area.Put(names[next++ % names.size()], x, z, Among(sizes.x, sizes.y), Among(-20, 20));
    }
}

// Ground, sky, rocks and the terrace at this x.
void AddLand(Area& area, float depth, float terraceAt) {
    const Mood& colors = area.Colors;
    area.AddGround(depth);
    area.AddSky();
    area.Define("Rock", Rock({1, .9f, .8f}, colors.Stone, colors.Moss));
    area.Define("Boulder", Rock({1, .75f, .9f}, colors.Stone, colors.Moss) +
                               Rock({.5f, .4f, .45f}, colors.Stone, colors.Moss).Moved({1.1f, 0, -.5f}));
    // Must be set before the two Line calls below, which read it. Its height .8 and size 3.4 by 3
    // have to match the RockShelf, which is itself placed at y 0.
    area.Terrace = {{terraceAt, .8f, 6.4f}, {3.4f, 3}};
    area.Define("Terrace", RockShelf({3.4f, .8f, 3}, colors.Stone, colors.Moss));
    area.Things.push_back({"Terrace", area.Terrace.Top * vec3(1, 0, 1)});
    Line(area, {"Rock", "Boulder"}, 5.5f, {-5.2f, -4}, {.2f, .4f});
    Line(area, {"Boulder", "Rock"}, 6, {4.3f, 5.2f}, {.35f, .65f});
}

// Tree is called anew for each name, so each gets a mesh of its own. Far trees take the square of
// tall: 1.25 gives 1.5625, while 1 changes nothing.
void DefinePlants(Area& area, float tall) {
    const Leaves leaves{area.Colors.LeafDark, area.Colors.LeafLight};
    for (const char* name : {"Tree", "OtherTree"}) area.Define(name, Tree(leaves, Seen::Near, tall));
    for (const char* name : {"FarTree", "OtherFarTree"})
        area.Define(name, Tree(leaves, Seen::FromAfar, tall * tall));
    area.Define("Bush", Bush(leaves));
}

// The ground stays at 0 up to z 8 and has its full relief from z 30 on. There a noise of .65 under
// a height of 4.2 gives 4.2 * .5 = 2.1, and a noise below .15 makes a hollow. The height is
// captured by value, because the function outlives this call.
std::function<float(vec2)> Hills(float height) {
    return [=](vec2 at) {
        return smoothstep(8.f, 30.f, at.y) * height * (Noise(at * .09f + vec2(20.3f, 3)) - .15f);
    };
}

void PutLight(Area& area, const std::string& name, vec3 place, float size, vec3 light) {
    area.Things.push_back({name, place, Among(0, 90), size});
    area.Lamps.push_back({place, light});
}

}

Area Meadow() {
    Seed(2);
    Area meadow;
    meadow.Name = "Meadow";
    meadow.Air = "Petals";
    meadow.Sound = "Breeze";
    // Filled in by position, so a value added or left out in the middle shifts those after it.
    meadow.Colors = {0x4a9cf0, 0xd8f0fa, 0x9aa6d2, 0xfffbee, 0x62b04a, 0xa8d65a, 0xf0d29a,
                     0x2f7f52, 0x9ad84e, 0xb9bcc8, 0x9fd060, 14,       85,       .8f};
    meadow.Height = Hills(4.2f);
    AddLand(meadow, 60, -7.5f);
    meadow.AddClouds();
    meadow.AddMountains(0x8fb4e0, 0x7fbcb8, [](float) { return 1.f; });
    meadow.AddGrass(2600, 120, {0xffffff, 0xffe45a, 0xff9cc0});
    DefinePlants(meadow, 1);
    meadow.Define("Cherry", Tree({0xd8688e, 0xffd0dc}, Seen::Near));
    meadow.Define("Cottage", House({}));
    meadow.Define("Windmill", Windmill());
    meadow.Define("Fence", Fence(5));
    meadow.Define("Signpost", Signpost());
    meadow.DefineFading("NearSignpost", Signpost());

    // They frame the places where one arrives and fights, and leave the view behind those open.
    meadow.Put("Tree", -6.6f, 9.6f, 1.2f);
    meadow.Put("Cherry", 2.4f, 8, 1.1f);
    meadow.Put("Cherry", -14.2f, 7, 1.1f, 20);
    meadow.Put("OtherTree", -18, 6, 1.2f);
    meadow.Put("OtherTree", 11.4f, 6.8f, 1.3f);
    meadow.Put("Tree", 16.4f, 4.8f, 1.4f, -15);
    meadow.Put("Tree", 15, 13, 1.3f, 15);
    meadow.Put("Cottage", -1, 30, 1, 25);
    meadow.Put("Windmill", -11, 36, 1, -20);
    meadow.Define("Sails", WindmillSails());
    // The sails are a thing of their own because they spin. The axle's offset is turned by the
    // same -20 degrees as the mill, so whoever moves or turns the mill must change the numbers
    // here too.
    meadow.Things.push_back(
        {"Sails", meadow.At(-11, 36) + Turn(Up * -20.f) * WindmillAxle, -20, 1, Area::Thing::Spins});
    meadow.Put("Cottage", 10, 38, 1, -25);
    meadow.Put("Fence", -2.6f, 4.1f, 1, -8);
    meadow.Put("Fence", -17, 4.2f, 1, 3);
    meadow.Put("Signpost", 10.9f, 4.1f);
    meadow.Put("NearSignpost", -12.2f, -3.8f);
    Line(meadow, {"FarTree", "OtherFarTree"}, 6, {40, 54}, {.9f, 1.3f});
    Line(meadow, {"OtherFarTree", "FarTree"}, 11, {18, 26}, {.8f, 1.1f});
    Line(meadow, {"Bush"}, 4.5f, {5.5f, 13}, {.7f, 1});
    Line(meadow, {"Bush"}, 7, {-5.4f, -4.6f}, {.4f, .55f});
    return meadow;
}

Area Wood() {
    Seed(3);
    Area wood;
    wood.Name = "Wood";
    wood.Air = "Fireflies";
    wood.Sound = "Birds";
    wood.Colors = {0x3f8f8c, 0x9adcbc, 0x84a2c0, 0xfff6cf, 0x3f8a52, 0x7dbb58, 0xcdb584,
                   0x174f48, 0x5fb456, 0x98a4b4, 0x6fb850, 9,        44,       1};
    wood.Height = Hills(2.4f);
    wood.Dappled = true;
    AddLand(wood, 45, -4);
    wood.AddGrass(2200, 45, {0x9fe8ff, 0xffffff});
    DefinePlants(wood, 1.25f);
    wood.Define("Ribs", Ribs());
    wood.Define("CaveMouth", CaveMouth(wood.Colors.Stone, wood.Colors.Moss));
    wood.Define("Log", FallenLog());
    wood.Define("Toadstools", Toadstool(0xf08a4a) + Toadstool(0xf0a04a).Scaled(.55f).Moved({-.38f, 0, -.2f}));
    wood.Define("Glowing", {}, Toadstool(0x6fe0f0) + Toadstool(0x8ff0e0).Scaled(.55f).Moved({.36f, 0, -.2f}));
    wood.DefineFading("NearToadstool", Toadstool(0xee5140).Scaled({2, 3.2f, 2}));

    wood.Put("Ribs", -1, 5.4f);
    wood.Put("CaveMouth", 5.4f, 5.2f);
    wood.Put("Log", 2.2f, 4.6f, 1, 12);
    wood.Put("Log", -7.5f, -4.6f, .8f, -15);
    wood.Put("NearToadstool", -12.6f, -3.9f);
    int next = 0;
    // The first place gets an OtherTree, then the two take turns, four to three.
    for (const vec2& at : {vec2(-16.5f, 4.6f), vec2(-12.5f, 7), vec2(-7.8f, 5.2f), vec2(9.6f, 6.4f),
                           vec2(3, 6.6f), vec2(14.4f, 5.6f), vec2(18, 3)})
        wood.Put(next++ % 2 ? "Tree" : "OtherTree", at.x, at.y, Among(1.55f, 1.85f), Among(-20, 20));
    Line(wood, {"FarTree", "OtherFarTree"}, 6, {14, 18}, {1.6f, 1.9f});
    Line(wood, {"OtherFarTree", "FarTree"}, 2.6f, {20, 34}, {1.6f, 2.1f});
    Line(wood, {"Bush"}, 3.6f, {6, 14}, {.8f, 1.3f});
    Line(wood, {"Bush", "Toadstools", "Toadstools"}, 3.4f, {-5.2f, -4.3f}, {.55f, .8f});
    Line(wood, {"Toadstools"}, 7, {4, 5}, {1.2f, 1.9f});
    for (const float x : {-14.f, -9.5f, -1.4f, 7.f, 12.8f})
        PutLight(wood, "Glowing", {x, 0, 4}, Among(1.1f, 1.6f), Rgb(0x143a44));
    return wood;
}

Area Cave() {
    Seed(4);
    Area cave;
    cave.Name = "Cave";
    cave.Air = "Glimmer";
    cave.Sound = "Drops";
    cave.Colors = {0x141436, 0x2c4a86, 0x6a6eb0, 0xb4c0f0, 0x56628e, 0x7a84ac, 0xa8a4c0,
                   0,        0,        0x7c82b4, 0x58b0b0, 9,        36,       1};
    // The bed sinks from 0 to -.6 between z 5 and 7, and the noise makes the shore wander. Without
    // noise it is at -.3 at z 6, just below the -.25 given to AddWater.
    cave.Height = [](vec2 at) { return -.6f * smoothstep(5.f, 7.f, at.y + Noise({at.x * .5f, 1}) * 1.2f); };
    AddLand(cave, 9, 7);
    cave.AddWater(-.25f, 3, 0x38d0e8, 0x38d0e8);
    const int stone = cave.Colors.Stone;
    cave.Define("Pillar", Rock({1.6f, 8, 1.5f}, stone, cave.Colors.Moss));
    cave.Define("Stump", Rock({1.5f, 3, 1.4f}, stone, cave.Colors.Moss));
    // Turned upside down first and lifted afterwards; in the other order the turn would carry it
    // below the ground.
    cave.Define("Hanging", Rock({1.3f, 10, 1.2f}, stone, stone).Turned({0, 0, 180}).Moved(Up * 17.5f));
    cave.DefineFading("NearStalagmite", Rock({.35f, 1.9f, .35f}, stone, stone));
    cave.Define("Blue", {}, Crystals(0x6ae8ff));
    cave.Define("Violet", {}, Crystals(0xe08cff));

    cave.Put("NearStalagmite", -12.4f, -3.9f);
    Line(cave, {"Pillar", "Stump"}, 6.5f, {8, 11}, {.7f, 1.2f});
    Line(cave, {"Pillar", "Pillar", "Stump"}, 4, {14, 26}, {.9f, 1.5f});
    Line(cave, {"Hanging"}, 1.2f, {6, 12}, {.8f, 1});
    Line(cave, {"Hanging"}, 1.6f, {14, 24}, {1, 1.25f});
    // Colours alternate and depths go round in threes, so the pattern repeats after 6 steps. Step
    // 5, for instance, is blue, at x -5 and far back.
    for (int i = 0; i < 15; ++i) {
        const bool blue = i % 2;
        const float depths[] = {4.1f, -4.4f, Among(9, 14)};
        const vec3 place(-17 + i * 2.4f, 0, depths[i % 3]);
        // Crystals at the far depth stay at y 0 although the bed there has sunk, so a rock stands
        // in nearly the same spot.
        if (i % 3 == 2) cave.Put("Rock", place.x, place.z + .3f, 1.1f);
        PutLight(cave, blue ? "Blue" : "Violet", place, i % 3 == 1 ? .65f : Among(1.2f, 1.7f),
                 Rgb(blue ? 0x6ae8ff : 0xe08cff) * .7f);
    }
    return cave;
}

Area Valley() {
    Seed(5);
    Area valley;
    valley.Name = "Valley";
    valley.Air = "FallingLeaves";
    valley.Sound = "Breath";
    valley.Colors = {0x6a64c0, 0xffc89a, 0xa088c0, 0xffe2c0, 0x9aa650, 0xd8cc6a, 0xf0c898,
                     0xa8483c, 0xffb050, 0xd8a890, 0xc8c060, 14,       80,       .85f};
    valley.Height = Hills(3);
    AddLand(valley, 60, 4);
    valley.AddClouds();
    valley.AddMountains(0xa880b8, 0xc088a0, [](float) { return 1.3f; });
    valley.AddGrass(2200, 50, {0xffffff, 0xff8a5a});
    DefinePlants(valley, 1);
    valley.Define("Spire", Rock({1.8f, 7, 1.6f}, valley.Colors.Stone, valley.Colors.Moss));
    valley.Define("Ribs", Ribs());
    valley.DefineFading("NearStone", Rock({.4f, 1.8f, .3f}, valley.Colors.Stone, valley.Colors.Moss));

    valley.Put("NearStone", -12.4f, -3.9f);
    valley.Put("Ribs", 12, 20, 2, 30);
    Line(valley, {"Spire"}, 9, {10, 16}, {.6f, 1});
    Line(valley, {"Spire", "FarTree"}, 4, {24, 50}, {.9f, 1.6f});
    Line(valley, {"Tree", "OtherTree"}, 10, {5.5f, 8}, {.9f, 1.2f});
    Line(valley, {"Bush"}, 6, {5.5f, 12}, {.6f, .9f});
    return valley;
}

}
