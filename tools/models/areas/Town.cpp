/*
 * Lays out the port town as an Area: a paved square with a promenade, houses and stalls, and a
 * harbour behind it. Town sets the colours and the ground first, then hands the same Area to the
 * helpers, which add to it in turn. A helper defines a mesh once under a name and then puts it
 * down by that name as often as needed. Meshes built at their final coordinates, such as the quay,
 * the wall and the bunting, are put at 0, 0. Ground height is 0, x runs along the square and z
 * away from the viewer.
 */
#include "tools/models/areas/Area.h"
#include "tools/models/areas/Props.h"
#include "tools/models/kit/Shapes.h"

namespace Models {

namespace {

// The z where the square ends, and the height of the water below the ground.
constexpr float QuayEdge = 10, SeaLevel = -.8f;
constexpr int Paving = 0xe2cfb4;

// Needs AddGround to have run, since the streets borrow the surface of the mesh Ground0.
void AddHarbour(Area& town) {
    town.AddWater(SeaLevel, QuayEdge - 1, 0x4fdcd8, 0x2f8ee8);
    // The town goes on behind the square, on both sides of the harbour.
    Mesh quay, streets;
    // Holds from x, to x, from z, to z. The gap between -.4 and 11 is left open for the harbour.
    for (const vec4& land : {vec4(-40, -.4f, QuayEdge, 30), vec4(11, 47, QuayEdge, 24)}) {
        // With its foot at -1.02 and a height of 1, the block ends .02 below the street sheet, so
        // the two don't flicker through each other.
        quay += Box({(land.x + land.y) / 2, -1.02f, (land.z + land.w) / 2},
                    {land.y - land.x, 1, land.w - land.z}, Paving);
        streets += Sheet(1, 1, [&](float u, float v) {
            const vec2 place(mix(land.x, land.y, u), mix(land.z, land.w, v));
            // The last value comes from the place in the world, not from u and v, so the pattern
            // keeps one scale on both pieces of land, though they differ in size.
            return Vertex{OnGround(place), Up, Tone(0xeadac0).Value, place / 3.f};
        });
    }
    town.Add("Streets", {{streets, town.Scenery.Meshes.at("Ground0")[0].Surface}});
    // Fourteen edge stones close the square along the harbour. They are .77 wide at steps of .8,
    // which leaves joints of .03, and their far side ends exactly at QuayEdge.
    for (float x = 0; x < 11; x += .8f)
        quay +=
            Box({x, 0, QuayEdge - .2f}, {.77f, Among(.36f, .42f), .4f}, Rgb(0xc8c0b8) * Among(.9f, 1.05f));
    town.Define("Quay", quay);
    town.Put("Quay", 0, 0);
    town.Define("Ship", Ship());
    town.Define("Lighthouse", Lighthouse());
    // Pushed directly because these need their own height and motion. Mind the order: turn comes
    // before size here, while Put takes size before turn.
    town.Things.push_back({"Ship", {3.4f, SeaLevel - .05f, 26}, 15, .9f, Area::Thing::Floats});
    town.Things.push_back({"Ship", {22, SeaLevel - .05f, 62}, -20, 1.1f, Area::Thing::Floats});
    town.Things.push_back({"Lighthouse", {11, SeaLevel - .1f, 52}});
}

// A band of red bricks along the square, which opens into a compass rose where travellers arrive.
void AddPromenade(Area& town) {
    Mesh inlay;
    // Figures are drawn upright and tipped over to lie flat. The small heights matter: overlapping
    // layers go up in steps of .003, from .003 to .012, so that each shows above the one before.
    const auto lay = [&](const Mesh& figure, vec2 at, float height) {
        inlay += figure.Turned({90, 0, 0}).Moved(OnGround(at, height));
    };
    for (const float z : {-2.4f, 2.6f})
        for (float x = -24; x < 24; x += .62f) {
            const vec3 brick = Rgb(0xdca484) * Among(.92f, 1.06f);
            lay(Triangle({-.29f, -.17f, 0}, {.29f, -.17f, 0}, {.29f, .17f, 0}, ToViewer, brick) +
                    Triangle({-.29f, -.17f, 0}, {-.29f, .17f, 0}, {.29f, .17f, 0}, ToViewer, brick),
                {x, z}, .005f);
        }
    const auto disc = [](float radius, int color) { return Disc(vec2(radius), color, color, 32); };
    lay(disc(1.9f, 0xdca484), {}, .003f);
    lay(disc(1.68f, 0xf6ecd6), {}, .006f);
    // The eighth turn puts these shorter points between those of the larger star laid over it.
    lay(Fan(StarEdge(4, 1.15f, .3f), 0xf2d088, 0xf2d088).Turned({0, 0, 45}), {}, .009f);
    lay(Fan(StarEdge(4, 1.6f, .38f), 0x9ad4d4, 0x62b4c0), {}, .012f);
    // All the inlay is one mesh, so it is one object in the scene.
    town.Add("Promenade", {{inlay, {.Name = "Inlay", .Shadowed = true}}});
}

void AddHouses(Area& town) {
    // The values are width, floors, roof and awning. Plans with three values leave the awning at
    // 0, which means none.
    town.Define("Guild", House({4.6f, 2, 0x3f7fc0}));
    town.Define("Inn", House({3.4f, 2, 0xe0664b, 0xea5a4c}));
    town.Define("Shop", House({3, 1, 0x3fa596, 0x3fb6c6}));
    town.Define("Cottage", House({2.8f, 1, 0xe8a048}));
    town.Define("Tower", Tower(0x3f7fc0));
    town.Put("Inn", -3.4f, 7, 1, -16);
    town.Put("Guild", -12.6f, 7.2f, 1, -8);
    town.Put("Shop", -17.6f, 6.4f, 1, -20);
    town.Put("Shop", 6.2f, 7.2f, 1, 20);
    town.Put("Cottage", -2.4f, 14, 1, -14);
    town.Put("Cottage", -9.6f, 16, 1.1f, 12);
    town.Put("Cottage", -19, 15, 1.1f, 12);
    town.Put("Cottage", 13, 15, 1, 18);
    town.Put("Tower", 14.2f, 5.4f);
    town.Put("Tower", -6.5f, 26, 1.3f);

    Mesh wall;
    for (int i = 0; i < 9; ++i)
        wall +=
            Box({15.6f + i, 0, 5.6f}, {.98f, i % 2 ? 2.9f : 2.4f, .8f}, Rgb(0xdcd2c6) * Among(.9f, 1.04f));
    town.Define("Wall", wall);
    town.Put("Wall", 0, 0);
}

void AddStreetLife(Area& town) {
    town.Define("Fountain", Fountain());
    town.Define("Stall", Stall(0xffc040, 0xffa630));
    town.Define("Barrel", Barrel());
    town.Define("Apples", FruitCrate(0xf04a38));
    town.Define("Oranges", FruitCrate(0xffa630));
    town.Define("Lamp", LampPost());
    // Fading meshes get the obstacle layer and a collider when the scene is written. These lamps
    // stand at z = -3.8, on the viewer's side of the square.
    town.DefineFading("NearLamp", LampPost().Scaled(.8f));
    // The bush shrinks to .45 before it is lifted by .3, so its underside, at about .2, hides
    // inside the pot, whose rim is at .35.
    town.Define("Planter", Lathe({{.3f, 0}, {.42f, .35f}, {0, .35f}}, 0xd8845a, 8) +
                               Bush({0x2f7f52, 0x9ad84e}).Scaled(.45f).Moved(Up * .3f) +
                               Ball({.28f, .6f, 0}, .065f, 0xff9cc0, 6).Circled(7) +
                               Ball({.12f, .72f, 0}, .065f, 0xffffff, 6).Circled(3));
    town.Define("Bunting", Bunting({-1.8f, 4, 5.9f}, {5.6f, 3.5f, 5.2f}) +
                               Bunting({-10.3f, 4, 5.9f}, {-5, 4, 5.2f}) +
                               Bunting({6.8f, 3.3f, 5.4f}, {13.3f, 4.3f, 5}));
    town.Put("Bunting", 0, 0);
    town.Put("Fountain", -7.7f, 5.8f);
    town.Put("Stall", 10.4f, 9, .9f);
    town.Put("Stall", -8.6f, 9.2f, .9f, -10);
    for (const vec2& at : {vec2(-5.6f, 4.2f), vec2(3.9f, 4.9f), vec2(4.3f, 5.5f), vec2(2.7f, -4.1f),
                           vec2(4.9f, -4.4f), vec2(-15.6f, 1.5f), vec2(-15.9f, .6f), vec2(-15.5f, -1.8f)})
        town.Put("Barrel", at.x, at.y);
    town.Put("Apples", -2.3f, 4.6f, 1, -15);
    town.Put("Oranges", -.7f, -4.3f, .7f, 15);
    town.Put("Apples", -15.7f, -.6f, 1, 70);
    town.Put("Oranges", 12.4f, -4.3f, 1, -20);
    for (const float x : {3.3f, -10.f, 12.4f}) town.Put("Lamp", x, 4.6f);
    for (const float x : {-7.5f, 7.5f}) town.Put("NearLamp", x, -3.8f);
    for (const vec2& at :
         {vec2(-5.4f, -4.4f), vec2(-11.5f, -4.2f), vec2(8.3f, -4.3f), vec2(-14.6f, 4.6f), vec2(7.6f, 4.7f)})
        town.Put("Planter", at.x, at.y);

    // Top centre and size of the raised floor that agents walk on. The stage below is what is seen
    // of it, so its place, its height of .7 and its 3.4 by 3 must match these numbers.
    town.Terrace = {{10.2f, .7f, 6.4f}, {3.4f, 3}};
    town.Define("Stage", Stage({3.4f, .7f, 3}));
    town.Put("Stage", 10.2f, 6.4f);
}

}

Area Town() {
    // Comes before anything that varies at random.
    Seed(1);
    Area town;
    town.Name = "PortTown";
    town.Air = "Gulls";
    town.Sound = "Waves";
    town.Colors = {.SkyTop = 0x3f95ee,
                   .Horizon = 0xdcf2fb,
                   .Shade = 0xa2a4d0,
                   .Sun = 0xfff9e8,
                   .GroundDark = Paving,
                   .GroundLight = 0xf4e6cc,
                   .LeafDark = 0x2f7f52,
                   .LeafLight = 0x9ad84e,
                   .FogStart = 16,
                   .FogEnd = 120,
                   .FogMost = .8f};
    town.Paved = true;
    town.AddGround(QuayEdge);
    town.AddSky();
    town.AddClouds();
    // The function gives 1 up to x = -6, .5 at 4, 0 from 14 to 40, and 1 again from 60, which
    // leaves a gap on the harbour's side.
    town.AddMountains(0x8fb4e0, 0x7fbcb8,
                      [](float x) { return 1 - smoothstep(-6.f, 14.f, x) + smoothstep(40.f, 60.f, x); });
    AddHarbour(town);
    AddPromenade(town);
    AddHouses(town);
    AddStreetLife(town);

    const Leaves green{town.Colors.LeafDark, town.Colors.LeafLight};
    // Trees up to z = 11 use the detailed mesh, those from 12 on the light one. The far trees
    // share a single mesh, so they differ only in place and size.
    town.Define("Tree", Tree(green, Seen::Near));
    town.Define("FarTree", Tree(green, Seen::FromAfar));
    town.Put("Tree", -7, 11, 1.15f);
    town.Put("Tree", 17.5f, 9, 1.3f);
    for (const vec2& at : {vec2(-4, 20), vec2(-14, 19), vec2(-23, 12), vec2(-12, 27), vec2(-25, 24),
                           vec2(18, 20), vec2(24, 14)})
        town.Put("FarTree", at.x, at.y, Among(1.3f, 1.6f));
    return town;
}

}
