/*
 * Builds the made things of the areas, from houses and stalls to a ship, out of boxes, beams and
 * turned profiles with coloured vertices. Each is made in its own space with its front towards -z,
 * for the caller to move, turn and size. Symmetrical parts are made for the right side and doubled
 * by WithMirrorImage, so what belongs on both sides has to be in before that call. House is put
 * together from the helpers for roof, window, door and awning, and loses its back faces last of
 * all.
 */
#include "tools/models/areas/Props.h"
#include "tools/models/kit/Shapes.h"

namespace Models {

namespace {

constexpr int Plaster = 0xfff0d2, Masonry = 0xc8c0b8, Canvas = 0xfffaf0, Red = 0xea5a4c, LampLight = 0xffe9a0;
// Just .02 before the wall, so that timber and wall do not share a plane.
constexpr float HouseDepth = 3, FloorHeight = 1.9f, HouseFront = -HouseDepth / 2 - .02f;

// No two tiles, planks or stones are quite alike.
vec3 Weathered(int color) { return Rgb(color) * Among(.88f, 1.06f); }

// Without the faces that look away from every camera.
Mesh Front(const Mesh& mesh) {
    Mesh seen = mesh;
    seen.Corners.clear();
    // Asks only the first corner's normal, which suits flat faces. What has been through here has
    // no back, so it must not be turned round when it is put down.
    for (size_t i = 0; i < mesh.Corners.size(); i += 3)
        if (mesh.Vertices[mesh.Corners[i]].Normal.z < .9f)
            seen.Corners.insert(seen.Corners.end(), &mesh.Corners[i], &mesh.Corners[i] + 3);
    return seen.Where([](vec3) { return true; });
}

Mesh Window(int flowers) {
    // Frame, glass and bars are each deeper than the one before, so that each stands out in front
    // of it.
    Mesh window = Box({0, -.07f, 0}, {.72f, .9f, .1f}, Timber) + Box({}, {.56f, .76f, .13f}, 0x8fd4f0) +
                  Box({}, {.05f, .76f, .16f}, Plaster) + Box({0, .38f, 0}, {.56f, .05f, .16f}, Plaster) +
                  Box({0, -.26f, -.12f}, {.8f, .18f, .22f}, Plank);
    for (int i = 0; i < 7; ++i)
        window += Ball({i * .11f - .33f, Among(-.06f, .02f), -.16f}, .085f, i % 2 ? 0x62b04a : flowers, 5);
    return window;
}

Mesh Door(int color) {
    Mesh door = Box({}, {1.02f, 1.72f, .14f}, Timber) + Ball({.28f, .8f, -.12f}, .045f, Gold, 5);
    // Planks .185 wide stand .2 apart, and the darker timber shows in the gaps.
    for (int i = 0; i < 4; ++i)
        door += Box({i * .2f - .3f, 0, -.02f}, {.185f, 1.6f, .16f}, Weathered(color) * .82f);
    return door;
}

Mesh Awning(float width, int stripes) {
    Mesh awning;
    for (int i = -4; i <= 4; ++i) {
        const float x = i * width / 9;
        // Both outermost strips are coloured: of nine, five have stripes and four are canvas. The
        // minus numbers work too, as -3 % 2 is -1 and counts as true.
        const int color = i % 2 ? Canvas : stripes;
        awning += Beam({x, .4f, 0}, {x, 0, -1}, {width / 9, .03f}, color);
        // The discs at the low end make the scalloped hem.
        awning += Disc({width / 18, .15f}, color, color, 10).Moved({x, -.02f, -1.02f});
    }
    return awning;
}

// The right half, from the eaves up to the ridge.
Mesh RoofSide(float width, int color) {
    // Both width and rise come to width / 2 + .45, so the roof climbs at 45 degrees like the gable
    // and lies .2 above it.
    const vec3 eaves(width / 2 + .45f, -.25f, 0), ridge(0, width / 2 + .2f, 0);
    Mesh roof = Beam(eaves + vec3(0, -.11f, HouseFront - .34f), ridge + vec3(0, -.12f, HouseFront - .34f),
                     {.16f, .12f}, Timber);
    for (int row = 0; row < 5; ++row)
        for (int column = -2; column <= 2; ++column) {
            const vec3 from = mix(eaves, ridge, row / 5.f) + vec3(0, .03f, column * .76f);
            // Rows are a fifth of the slope apart but tiles a little longer, so they overlap. The
            // upper end dips by .05 to slip under the next row.
            roof += Beam(from, from + (ridge - eaves) / 4.7f - Up * .05f, {.1f, .74f}, Weathered(color));
        }
    return roof;
}

}

Mesh House(const HousePlan& plan) {
    // Two floors and a width of 4 give eaves at 4.1 and a ridge at 6.1.
    const float width = plan.Width, eaves = plan.Floors * FloorHeight + .3f, ridge = eaves + width / 2;
    // Reaches .4 below the ground, so that no gap opens on a slope.
    Mesh house = Box({0, -.4f, 0}, {width, eaves + .4f, HouseDepth}, Plaster);
    house += Triangle({-width / 2, eaves, -HouseDepth / 2}, {width / 2, eaves, -HouseDepth / 2},
                      {0, ridge, -HouseDepth / 2}, ToViewer, Plaster);
    for (int row = 0; row < 2; ++row)
        for (float x = .17f - width / 2; x < width / 2; x += (width - .35f) / 7)
            house += Box({x + row * .04f - .02f, row * .25f, 0},
                         {width / 8.2f, .24f, HouseDepth + Among(.1f, .18f)}, Weathered(0xb9b2ae));
    // Gathers what both sides have: roof, brace, posts and side beams. It is mirrored once, after
    // the loop over the floors.
    Mesh side = RoofSide(width, plan.Roof).Moved(Up * eaves);
    // Ends just under the gable's slope, and with its mirror image makes a V.
    side += Beam({0, eaves, HouseFront}, {width * .24f, eaves + width / 4, HouseFront}, {.11f, .09f}, Timber);
    for (const float z : {HouseFront, 0.f, -HouseFront})
        side += Beam({width / 2, 0, z}, {width / 2, eaves, z}, vec2(.18f), Timber);
    for (int floor = 1; floor <= plan.Floors; ++floor) {
        side += Box({width / 2, floor * FloorHeight + .2f, 0}, {.14f, .16f, HouseDepth}, Timber);
        house += Box({0, floor * FloorHeight + .2f, HouseFront}, {width, .16f, .12f}, Timber);
        const Mesh window = Window(floor % 2 ? 0xff7f9c : 0xffd44a)
                                .Moved({width * .24f, floor * FloorHeight - 1.05f, HouseFront});
        // The ground floor has a window on the right only, as the door takes the left.
        house += floor == 1 ? window : window.WithMirrorImage();
    }
    house +=
        side.WithMirrorImage() + Beam({0, 2.2f, HouseFront}, {0, ridge, HouseFront}, {.13f, .1f}, Timber);
    house += Door(plan.Roof).Moved({-width * .22f, 0, HouseFront - .06f});
    // Rises .4 above the ridge.
    house += Box({width / 4, eaves, .3f}, {.5f, width / 2 + .4f, .5f}, 0xb9a39a);
    // An awning colour of 0 means none.
    if (plan.Awning) house += Awning(width, plan.Awning).Moved({0, 1.85f, HouseFront});
    return Front(house);
}

Mesh Fence(int posts) {
    Mesh fence;
    for (int i = 0; i < posts; ++i) {
        // The fence runs from the origin along +x, 1.35 for each post after the first. Rails reach
        // .1 past the posts at both ends, so they overlap, and the first post has none behind it.
        const float x = i * 1.35f;
        fence += Beam({x, -.1f, 0}, {x + Among(-.05f, .05f), Among(.8f, .92f), 0}, vec2(.14f), 0x9c6c42);
        if (i == 0) continue;
        for (const float y : {.32f, .64f})
            fence += Beam({x - 1.45f, y + Among(-.04f, .04f), -.08f},
                          {x + .1f, y + Among(-.04f, .04f), -.08f}, {.12f, .05f}, Weathered(Plank) * 1.08f);
    }
    return Front(fence);
}

Mesh Barrel() {
    // Each pair is a radius and a height. The lid's middle is .02 below the rim, and the hoops
    // below lie .008 outside the widest part.
    Mesh barrel = Lathe({{.25f, 0}, {.32f, .22f}, {.32f, .48f}, {.25f, .7f}, {0, .68f}}, Plank);
    for (const float y : {.17f, .48f}) barrel += Lathe({{.328f, y}, {.328f, y + .05f}}, 0x54505e);
    return barrel;
}

Mesh FruitCrate(int fruit) {
    Mesh crate;
    for (int i = 0; i < 3; ++i) crate += Box(Up * (i * .15f), {.85f, .14f, .6f}, Weathered(Plank));
    // The whole division makes rows of four, four and three.
    for (int i = 0; i < 11; ++i)
        crate += Ball({i % 4 * .19f - .29f + Among(-.03f, .03f), Among(.46f, .54f), i / 4 * .17f - .17f}, .1f,
                      Weathered(fruit), 6);
    return crate;
}

Mesh Stall(int stripes, int fruit) {
    // The awning's high edge meets the back posts at 2.35, and its slope passes the front ones at
    // 1.99, about their height.
    Mesh stall = Box({}, {2.1f, .55f, .8f}, Timber) + Awning(2.5f, stripes).Moved({0, 1.95f, .4f});
    // The brackets matter: without them only the second post would be mirrored.
    stall += (Rod({1.1f, 0, -.5f}, {1.1f, 2, -.5f}, .04f, Plank) +
              Rod({1.1f, 0, .4f}, {1.1f, 2.35f, .4f}, .04f, Plank))
                 .WithMirrorImage();
    // Set at .3 in a counter .55 high, the crates show just their upper part.
    return stall + FruitCrate(fruit).Moved({-.5f, .3f, -.15f}) +
           FruitCrate(0x8fd060).Moved({.5f, .3f, -.15f});
}

Mesh Signpost() {
    const Mesh arrow =
        Lens({{-.42f, -.12f}, {.3f, -.12f}, {.5f, 0}, {.3f, .12f}, {-.42f, .12f}}, {}, .08f, 0xe0b478, Plank);
    return Box({}, {.13f, 1.9f, .13f}, 0x9c6c42) + arrow.Turned({0, 0, 6}).Moved({.08f, 1.6f, -.1f}) +
           arrow.Turned({0, 0, 184}).Moved({-.08f, 1.25f, -.1f});
}

Mesh LampPost() {
    return Lathe({{.16f, 0}, {.06f, .4f}, {.04f, 2.3f}, {.12f, 2.35f}}, Iron, 8) +
           Lathe({{.11f, 2.35f}, {.18f, 2.7f}}, LampLight, 6).Changed([](Vertex& vertex) {
               // With all normals up, the glass is lit alike on every side.
               vertex.Normal = Up;
           }) +
           Lathe({{0, 2.7f}, {.26f, 2.7f}, {0, 2.95f}}, Iron, 6);
}

Mesh Bunting(vec3 from, vec3 to) {
    // One flag for every full .44 units, so ends closer than that give an empty mesh.
    const int flags = int(distance(from, to) / .44f), colors[] = {0xf2604e, 0xffd44a, 0xffffff, 0x3fb6c6};
    // The cord sags by .65 in the middle and by nothing at its ends.
    const auto on = [&](float part) { return mix(from, to, part) - Up * (2.6f * part * (1 - part)); };
    Mesh line;
    for (int i = 0; i < flags; ++i) {
        const vec3 a = on(float(i) / flags), b = on(float(i + 1) / flags);
        line += Horn(a, (a + b) / 2.f, b, vec2(.013f), Timber, 3, 1);
        line += Triangle(a, mix(a, b, .85f), mix(a, b, .42f) - Up * .4f, ToViewer, colors[i % 4]);
    }
    return line;
}

Mesh Fountain() {
    constexpr int water = 0x7fe3f0;
    Mesh fountain = Lathe({{1.35f, 0}, {1.3f, .42f}, {1.1f, .42f}, {1.1f, .3f}}, Masonry, 14) +
                    Lathe({{1.1f, .3f}, {0, .3f}}, 0x4fd0e0, 14);
    fountain += Lathe({{.3f, .3f}, {.14f, .6f}, {.16f, 1}, {.58f, 1.25f}, {.5f, 1.26f}}, 0xe4dcd2) +
                Lathe({{.5f, 1.26f}, {0, 1.26f}}, water) +
                Lathe({{.07f, 1.26f}, {.12f, 1.7f}, {0, 1.85f}}, 0xd8f8ff, 6);
    return fountain +
           Horn({.5f, 1.25f, 0}, {.85f, 1.25f, 0}, {.88f, .3f, 0}, {.025f, .045f}, 0xc8f6ff, 4).Circled(7);
}

Mesh Tower(int roof) {
    Mesh tower;
    for (int i = 0; i < 9; ++i)
        tower +=
            Lathe({{1.12f, i * .5f}, {1.14f, i * .5f + .46f}, {1.05f, i * .5f + .5f}}, Weathered(0xdcd2c6));
    tower += Lathe({{0, 4.5f}, {1.5f, 4.5f}, {.6f, 5.7f}, {0, 7}}, roof) +
             Rod({0, 6.8f, 0}, {0, 7.8f, 0}, .03f, Timber, 4);
    tower += Triangle({0, 7.8f, 0}, {0, 7.3f, 0}, {1, 7.5f, 0}, ToViewer, Gold) +
             Box({0, 2.9f, -1.05f}, {.4f, .8f, .25f}, Iron);
    return tower +
           Lens({{-.35f, 0}, {-.35f, -1}, {0, -1.3f}, {.35f, -1}, {.35f, 0}}, {0, -.5f}, .05f, roof, roof)
               .Moved({0, 2.4f, -1.17f}) +
           Fan(StarEdge(5, .22f, .1f), Gold, Gold).Moved({0, 1.85f, -1.22f});
}

Mesh Stage(vec3 size) {
    Mesh stage = Box({}, size - vec3(.2f, .1f, .2f), Timber);
    // Ten planks. The bound is half a step beyond the last, so rounding in the sum cannot add or
    // lose one.
    for (float x = -.45f; x < .5f; x += .1f)
        stage += Box({x * size.x, size.y - .1f, 0}, {size.x * .096f, .1f, size.z}, Weathered(0xd8a468));
    // Halving the height also halves sag and flags, so the cord is first hung at twice its height:
    // for a stage .8 high, 1.3 becomes .65.
    return stage + Bunting({-size.x / 2, size.y * 2 - .3f, 0}, {size.x / 2, size.y * 2 - .3f, 0})
                       .Scaled({1, .5f, 1})
                       .Moved({0, 0, -size.z / 2 - .02f});
}

Mesh Windmill() {
    return Lathe({{1.7f, -1}, {1.1f, 4.6f}}, Plaster, 8) +
           Lathe({{0, 4.5f}, {1.4f, 4.5f}, {0, 6.2f}}, 0x4a86c8, 8) +
           Box({0, 0, -1.5f}, {.8f, 1.4f, .3f}, Timber);
}

Mesh WindmillSails() {
    const Mesh sail =
        Beam({}, Up * 3.4f, vec2(.12f), Timber) + Beam({.42f, .8f, 0}, {.42f, 3.3f, 0}, {.72f, .04f}, Canvas);
    Mesh sails;
    // Built around the hub at the origin and apart from the mill, so that the sails can spin by
    // themselves.
    for (int i = 0; i < 4; ++i) sails += sail.Turned({0, 0, 25 + i * 90});
    return sails;
}

Mesh Lighthouse() {
    Mesh house = Rock({4, 2.2f, 3}, 0xb9bcc8, 0x8fd060);
    for (int i = 0; i < 4; ++i)
        house +=
            Lathe({{1.1f - i * .1f, 2 + i * 1.4f}, {1 - i * .1f, 3.4f + i * 1.4f}}, i % 2 ? Red : 0xffffff);
    return house + Lathe({{.5f, 7.6f}, {.5f, 8.4f}}, LampLight) +
           Lathe({{0, 8.4f}, {1, 8.4f}, {0, 9.4f}}, Red);
}

Mesh Ship() {
    const Mesh hull = Sheet(10, 4, [](float u, float v) {
        // The hull is 4 long at the keel and 5.6 at the deck. Its height grows with the square of
        // x, which lifts bow and stern to about 1.78.
        const float x = (u - .5f) * (4 + v * 1.6f);
        return Vertex{{x, v * (1 + x * x * .1f), -Wave(u / 2) * (.6f + .3f * v)},
                      normalize(vec3(0, .3f, -1)),
                      Tone(v > .9f ? 0xe8b060 : 0x8a5636).Value};
    });
    const Mesh sail = Sheet(4, 4, [](float u, float v) {
        return Vertex{
            {.12f + u * 2.2f * (1 - v * v * .5f - v * .49f), 1.6f + v * 3.7f, -.4f * std::sin(u * 3)},
            normalize(vec3(u - .5f, .7f, -1)),
            Tone(Canvas).Value};
    });
    // The same sail, flipped and a little narrower, fills the other side of the mast.
    return hull + Beam({}, Up * 6.f, vec2(.13f), Timber) + sail + sail.Scaled({-.85f, 1, 1}) +
           Triangle(Up * 6.f, Up * 5.5f, {.9f, 5.8f, 0}, ToViewer, Red);
}

}
