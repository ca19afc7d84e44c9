/*
 * Builds the meshes of the weapons out of simple solids and keeps them in one map. Small builders
 * make parts, others put together one kind of weapon from cuts, colors and emblems, and
 * MakeWeapons calls these for each row. All work in one space: the hand is at the origin, y is up,
 * and negative z is towards the viewer of a flat part and to the front of a carried one. Blades
 * and staff heads therefore go through EdgeOn before they join the rest.
 */
#include "tools/models/things/Weapons.h"

#include "tools/models/kit/Shapes.h"

namespace Models {

namespace {

constexpr int Steel = 0xdfe9f5, Gold = 0xffc84a, Wood = 0xb98550, DarkWood = 0x74492f, Iron = 0x6a7490,
              Ivory = 0xfff3d6;
constexpr int Water = 0x5cc0ff, Fire = 0xff7040, Wind = 0x6ad888, Light = 0xffe88a, Dark = 0x9a62d8;

// Flat things are drawn as the viewer sees them, and carried with their edge forwards.
Mesh EdgeOn(const Mesh& mesh) { return mesh.Turned({0, 90, 0}); }

Mesh Shaft(float from, float to, float radius, int color) {
    return Rod(Up * from, Up * to, radius, color, 8).Smoothed();
}

Mesh Star(vec3 at, float size, int color) {
    return Lens(StarEdge(5, size, size / 2), {}, size * .6f, 0xffffff, color).Moved(at);
}

// Cuts through a blade from its foot to its tip: their height, and where its two edges are.
Mesh Blade(const std::vector<vec3>& cuts, int middle, int edge) {
    // The grid is two cells wide, so side is exactly -1, 0 or 1: left edge, ridge, right edge.
    // Only the ridge comes forward, and more so in a wide cut: {.08, -.065, .065} is .13 wide,
    // which puts it at z = -.0328.
    const Mesh front = Sheet(2, int(cuts.size()) - 1, [&](float u, float v) {
        // Each row stands on one cut, and rounding gets its index back: of four cuts, v = 2/3
        // gives number 2.
        const vec3& cut = cuts[size_t(std::lround(v * float(cuts.size() - 1)))];
        const float side = 2 * u - 1, wide = cut.z - cut.y;
        return Vertex{{mix(cut.y, cut.z, u), cut.x, side == 0 ? -.012f - wide * .16f : 0},
                      side == 0 ? ToViewer : vec3(side, 0, -.2f),
                      Tone(side == 0 ? middle : edge).Value};
    });
    return front + front.Scaled({1, 1, -1});
}

// Ends at .1, a little above the .08 where the blades begin, so that no gap shows between them.
Mesh Grip(int wrapped, int metal) {
    return Shaft(-.13f, .1f, .03f, wrapped) + Ball({0, -.15f, 0}, .048f, metal, 8);
}

Mesh Sword(const std::vector<vec3>& cuts, int middle, int edge, int metal, int wrapped, int gem) {
    const Mesh guard = Horn({0, .09f, 0}, {.13f, .06f, 0}, {.19f, .17f, 0}, {.045f, .02f}, metal, 7, 4);
    // Blade, guard and gem have to turn together; the grip is round and can stay out of it.
    return EdgeOn(Blade(cuts, middle, edge) + guard.WithMirrorImage() +
                  Ball({0, .1f, 0}, {.05f, .05f, .06f}, gem, 8)) +
           Grip(wrapped, metal);
}

Mesh Sabre() {
    // Both edges drift to the left as the cuts rise, which bends the blade: its middle is at 0 at
    // the foot and at -.38 in the tip, where the edges meet.
    const Mesh steel = Blade({{.08f, -.055f, .055f},
                              {.28f, -.085f, .055f},
                              {.48f, -.14f, .025f},
                              {.66f, -.225f, -.05f},
                              {.8f, -.31f, -.17f},
                              {.9f, -.38f, -.38f}},
                             0xffffff, 0xa8dcff);
    const Mesh bow = Horn({.02f, .09f, 0}, {.3f, .04f, 0}, {.01f, -.15f, 0}, {.03f, .026f}, Gold, 7, 8);
    return EdgeOn(steel + bow + Ball({0, .09f, 0}, {.1f, .03f, .08f}, Gold, 10)) + Grip(0x2c5a9a, Gold);
}

Mesh Katana(int middle, int edge, int wrapped) {
    const Mesh steel = Blade({{.08f, -.055f, .055f},
                              {.36f, -.075f, .045f},
                              {.62f, -.125f, -.005f},
                              {.82f, -.19f, -.085f},
                              {.94f, -.25f, -.25f}},
                             middle, edge);
    Mesh grip = Shaft(-.22f, .08f, .034f, wrapped) + Ball({0, -.22f, 0}, {.036f, .02f, .036f}, Gold, 8);
    // The diamonds face the viewer as the blade does, so this grip is turned along with it.
    for (const float y : {-.16f, -.08f, 0.f})
        grip += Lens({{0, -.03f}, {-.022f, 0}, {0, .03f}, {.022f, 0}}, {}, .07f, Ivory, Ivory).Moved(Up * y);
    return EdgeOn(steel + grip) + Ball({0, .08f, 0}, {.085f, .022f, .1f}, Gold, 12);
}

std::vector<vec2> KiteEdge() {
    std::vector<vec2> half{{0, .32f},      {.1f, .3f},    {.26f, .27f}, {.275f, .1f},
                           {.245f, -.08f}, {.15f, -.25f}, {0, -.38f}},
        edge = half;
    // The first and last points lie on the middle line and are left out, or they would stand there
    // twice: 7 points and 5 mirrored ones make 12.
    for (size_t i = half.size() - 2; i > 0; --i) edge.emplace_back(-half[i].x, half[i].y);
    return edge;
}

Mesh Shield(const std::vector<vec2>& edge, int face, int rim, const Mesh& emblem) {
    // The face is smaller than the plate behind it but deeper, so the plate shows as a rim. The
    // last move brings everything in front of the hand, and the emblem to z = -.175.
    const Mesh shield =
        Lens(edge, {}, .08f, rim, rim) + Lens(edge, {}, .15f, mix(Rgb(face), vec3(1), .18f), face)
                                             .Scaled({.8f, .82f, 1})
                                             .Moved({0, 0, -.014f});
    return (shield + emblem.Moved({0, 0, -.085f})).Moved({0, 0, -.09f});
}

Mesh Boards() {
    // Half the length of a board at x, in a circle of radius .24. x must stay inside it, or the
    // root has no value; the outermost corners are at .233.
    const auto end = [](float x) { return std::sqrt(.0576f - x * x); };
    Mesh face = Ball({0, 0, -.02f}, {.08f, .08f, .06f}, 0xa8b4cc, 12);
    for (int i = -2; i <= 2; ++i) {
        const float left = i * .094f - .045f, right = left + .09f;
        face += Lens({{left, end(left)}, {right, end(right)}, {right, -end(right)}, {left, -end(left)}},
                     {i * .094f, 0}, .05f, i % 2 ? 0xd8a468 : 0xb98550, i % 2 ? 0xb07c48 : 0x96663a);
    }
    return face;
}

Mesh Staff(int wood, const Mesh& head) {
    // The head is enlarged about its own origin and then lifted; the other way round the lift
    // would grow too, to .825. What is at -.128 in the head meets the top of the shaft at .5.
    return Shaft(-.38f, .5f, .034f, wood) + Ball({0, -.38f, 0}, .046f, wood, 8) +
           EdgeOn(head).Scaled(1.25f).Moved(Up * .66f);
}

// A branch that has grown around its gem.
Mesh Crook() {
    return Horn({0, -.18f, 0}, {-.22f, -.02f, 0}, {-.04f, .17f, 0}, {.038f, .034f}, Wood, 7, 6) +
           Horn({-.04f, .17f, 0}, {.22f, .2f, 0}, {.12f, -.03f, 0}, {.034f, .014f}, Wood, 7, 6) +
           Ball({.005f, .025f, 0}, .078f, Fire, 12) + Ball({-.025f, .05f, -.055f}, .024f, 0xfff0d0, 6);
}

Mesh Mace(const Mesh& head) {
    return Shaft(-.14f, .46f, .032f, DarkWood) + Ball({0, -.15f, 0}, .046f, Gold, 8) + head.Moved(Up * .56f);
}

Mesh Bow(int wood, int grip, const Mesh& tip) {
    // The bow bends in the plane of y and z and so is edge on already; only the tip is drawn flat
    // and needs the turn.
    const Mesh limb = Horn({}, {0, .34f, -.05f}, {0, .46f, .19f}, {.046f, .022f}, wood, 8, 7) +
                      EdgeOn(tip).Moved({0, .46f, .19f});
    return limb + limb.Scaled({1, -1, 1}) + Shaft(-.09f, .09f, .052f, grip) +
           Shaft(-.46f, .46f, .0065f, Ivory).Moved({0, 0, .19f});
}

Mesh Broom(int stick, int straw, int ribbon) {
    // Bundles of it, dark and light in turn.
    const Mesh brush = Sheet(16, 5, [=](float u, float v) {
        // The number of columns has to be even: the last one closes the round on the first, and
        // both must be dark.
        const int bundle = int(std::lround(u * 16)) % 2;
        const float radius = v == 1 ? 0 : .06f + .14f * std::pow(v, .7f);
        const vec3 out = OnGround(Round(u));
        // At v = .8 a bright column reaches .96 and a dark one .92, which makes the end ragged.
        // The last row is a single point at .91 that closes the brush.
        return Vertex{
            out * radius + Up * (.5f + .46f * std::min(v * 1.25f, 1.f) - (v == 1 || !bundle ? .05f : 0) * v),
            normalize(out + Up * (v == 1 ? 2 : -.3f)),
            Tone(Rgb(straw) * (v == 1   ? .55f
                               : bundle ? 1
                                        : .72f))
                .Value};
    });
    return Shaft(-.28f, .52f, .032f, stick) + brush + Hoop(.085f, .034f, ribbon, 10).Moved(Up * .57f);
}

Mesh Hammer(float size, int handle, int head, int bands) {
    const Mesh half =
        Lathe({{.12f, 0}, {.115f, .13f}}, head, 10) +
        Lathe({{.115f, .13f}, {.15f, .14f}, {.15f, .215f}, {.13f, .235f}, {0, .24f}}, bands, 10);
    // The size is for the head alone and comes before the lift, so its middle stays at .66, the
    // top of the handle. At 1.3 its length of .48 becomes .624.
    return Shaft(-.18f, .66f, .036f, handle) + Ball({0, -.18f, 0}, .045f, bands, 8) +
           (half + half.Scaled({1, -1, 1})).Smoothed().Scaled(size).Turned({90, 0, 0}).Moved(Up * .66f);
}

Mesh Pistol() {
    Mesh barrel =
        Lathe({{0, -.02f}, {.046f, 0}, {.04f, .26f}, {.1f, .43f}, {.075f, .43f}}, Gold, 12).Smoothed() +
        Lathe({{.08f, .425f}, {0, .36f}}, 0x3a2c3c, 12);
    // Added before the barrel is moved back, so that they go with it.
    for (const float y : {.03f, .24f}) barrel += Hoop(.044f, .015f, 0xe8843a, 12).Moved(Up * y);
    const Mesh stock =
        Horn({0, .2f, .045f}, {0, -.1f, .07f}, {0, -.08f, -.13f}, {.034f, .05f}, DarkWood, 8, 8);
    return barrel.Moved({0, 0, .1f}) + stock + Ball({0, -.085f, -.14f}, {.056f, .056f, .04f}, Gold, 10) +
           Horn({0, .01f, .13f}, {0, .03f, .2f}, {0, -.05f, .2f}, {.022f, .012f}, Steel, 6, 4);
}

// Open, with a picture and some lines to read. The reader stands behind it.
Mesh Book(int cover, int emblem, const Mesh& picture) {
    constexpr float wide = .22f, high = .15f;
    // The power draws the curve towards the spine at x = 0: at .06 of the .22 it is already .49 of
    // the way through.
    const auto swell = [=](float x) { return .02f + .075f * Wave(std::pow(x / wide, .55f) / 2); };
    // From the foot of the pages over their face to their head.
    const Mesh pages = Sheet(8, 3, [=](float u, float v) {
        const float x = wide * u;
        const bool edge = v == 0 || v == 1;
        return Vertex{{x, v < .5f ? -high : high, edge ? .01f : swell(x)},
                      normalize(vec3(.3f * (u - .3f), v < .5f ? -.3f : .3f, edge ? .2f : 1)),
                      Tone(edge      ? 0xc8a878
                           : u < .1f ? 0xd8c4a0
                                     : 0xfff8e4)
                          .Value};
    });
    const Mesh half = Box({.125f, -.18f, 0}, {.25f, .36f, .024f}, cover).Smoothed() + pages +
                      Star({.125f, 0, -.018f}, .075f, emblem);
    Mesh lines;
    // Height and length of each line. With half the length added to .06, long and short ones start
    // at the same margin.
    for (const vec2& line : {vec2(.075f, .12f), vec2(.025f, .12f), vec2(-.025f, .12f), vec2(-.075f, .07f)})
        lines += Box({.06f + line.y / 2, line.x, .085f}, {line.y, .02f, .01f}, 0x8a7a78);
    const auto opened = [](const Mesh& page) { return page.Turned({0, -14, 0}); };
    // The picture is placed and tilted as if on the page of the lines, then flipped to the other
    // one, so it comes out reversed.
    return (opened(half).WithMirrorImage() + opened(lines) +
            opened(picture.Moved({.115f, 0, .095f})).Scaled({-1, 1, 1}))
        .Turned({-30, 0, 0})
        .Moved({0, .1f, -.09f});
}

Mesh Lyre() {
    Mesh side = Horn({}, {.28f, .04f, 0}, {.13f, .32f, 0}, {.05f, .034f}, Gold, 8, 7) +
                Horn({.13f, .32f, 0}, {.1f, .4f, 0}, {.19f, .45f, 0}, {.034f, .018f}, Gold, 8, 5);
    side += Rod({0, .35f, 0}, {.13f, .35f, 0}, .022f, DarkWood, 8).Smoothed();
    // Mirrored, these two become four strings, each .044 from the next. The star lies on the
    // middle line and is added after that, or there would be two.
    for (const float x : {.022f, .066f}) side += Shaft(.02f, .35f, .0055f, Ivory).Moved({x, 0, 0});
    return (side.WithMirrorImage() + Star({0, -.005f, -.06f}, .085f, Wind)).Moved({0, -.04f, -.05f});
}

Mesh Flute() {
    Mesh flute =
        Lathe({{0, -.16f}, {.034f, -.15f}, {.04f, .28f}, {.085f, .4f}, {.07f, .4f}}, Ivory, 10).Smoothed() +
        Lathe({{.075f, .395f}, {0, .34f}}, 0x6a5a58, 10);
    for (const float y : {-.1f, .26f}) flute += Hoop(.04f, .016f, 0x3fb6c6, 10).Moved(Up * y);
    for (const float y : {-.02f, .05f, .12f, .19f})
        flute += Ball({-.037f, y, 0}, {.01f, .016f, .016f}, 0x4a3c44, 6);
    return flute.Turned({-50, 0, 0});
}

Mesh Orb(int color, int claws, const Mesh& dream) {
    // The shading ignores the 0 and works from the normal: 80 percent white straight up, the plain
    // color between .1 and .35, and darkest from -.9 down.
    const Mesh ball = Ball({0, .21f, 0}, .145f, 0, 20).Shaded([=](const Vertex& vertex) {
        return mix(Rgb(color), vec3(1), .8f * smoothstep(.35f, 1.f, vertex.Normal.y)) *
               mix(vec3(.75f, .7f, .85f), vec3(1), smoothstep(-.9f, .1f, vertex.Normal.y));
    });
    // The turn by 45 degrees puts the four claws on the diagonals and leaves the front free for
    // the dream, which sits just outside the ball's radius of .145.
    const Mesh claw = Horn({0, .03f, 0}, {.2f, .03f, 0}, {.145f, .2f, 0}, {.036f, .01f}, claws, 7, 6);
    return (ball + claw.Turned({0, 45, 0}).Circled(4) + Ball({0, .04f, 0}, {.08f, .035f, .08f}, claws, 10) +
            Ball({-.06f, .285f, -.1f}, {.035f, .022f, .02f}, 0xffffff, 8) + dream.Moved({.01f, .2f, -.15f}))
        .Moved({0, 0, -.04f});
}

// Each name may stand here once: of two equal ones the map keeps the first and silently drops the
// other.
std::map<std::string, Mesh> MakeWeapons() {
    const auto kite = KiteEdge();
    const Mesh knob = Ball({}, .034f, DarkWood, 8);
    const Mesh feather = Blade(
        {{-.1f, -.02f, .02f}, {.02f, -.1f, .03f}, {.16f, -.09f, .02f}, {.26f, -.02f, -.02f}}, 0xffffff, Wind);
    const Mesh flange = Lens({{0, -.15f}, {.15f, -.06f}, {.17f, .03f}, {.1f, .12f}, {0, .15f}}, {.05f, 0},
                             .06f, 0xffffff, Steel);
    const Mesh bell =
        Lathe({{0, -.02f}, {.17f, -.07f}, {.2f, -.06f}, {.13f, .05f}, {.11f, .17f}, {.06f, .23f}, {0, .24f}},
              Gold, 14)
            .Smoothed() +
        Hoop(.135f, .014f, 0xe8843a, 14).Moved(Up * .05f) + Star({0, .31f, 0}, .09f, Light);
    const Mesh sun = Lens(StarEdge(8, .24f, .14f), {}, .07f, 0xffffff, 0xf0963a).Moved(Up * .12f) +
                     Ball({0, .12f, 0}, {.115f, .115f, .09f}, Light, 14) +
                     Ball({0, -.08f, 0}, .055f, Gold, 8);
    // Moved and scaled in its row, it reaches from -.1125 to .1575 and so fits the hoop of radius
    // .165.
    const Mesh drop =
        Lathe({{0, -.12f}, {.08f, -.1f}, {.12f, -.02f}, {.09f, .07f}, {.03f, .18f}, {0, .24f}}, Water, 12)
            .Smoothed() +
        Ball({-.045f, .02f, -.09f}, {.022f, .035f, .02f}, 0xffffff, 6);
    const Mesh snow = Lens(StarEdge(6, .09f, .028f), {}, .02f, 0x9fe0ff, 0x4aa8f0);
    const Mesh slime = Lens({{0, .08f},
                             {-.06f, .05f},
                             {-.085f, -.03f},
                             {-.06f, -.06f},
                             {.06f, -.06f},
                             {.085f, -.03f},
                             {.06f, .05f}},
                            {}, .02f, 0x7fd8ff, 0x35a5e8);
    // The cuts shape a sword: those of Sword103 swing to either side in turn, like a flame, while
    // in Sword104 the right edge jumps out to .16 twice and makes teeth. Shield201 has a star
    // whose two radii are equal, so its outline is nearly round.
    return {
        {"Sword101", Sword({{.08f, -.065f, .065f}, {.4f, -.078f, .078f}, {.66f, -.075f, .075f}, {.84f, 0, 0}},
                           0xffffff, 0xb8cbe4, Gold, DarkWood, 0xe8503a)},
        {"Sword102", Sabre()},
        {"Sword103", Sword({{.08f, -.06f, .06f},
                            {.2f, -.09f, .05f},
                            {.33f, -.05f, .09f},
                            {.47f, -.09f, .05f},
                            {.61f, -.045f, .085f},
                            {.75f, -.075f, .04f},
                            {.98f, 0, 0}},
                           0xfff6b0, Fire, Gold, 0x7a2a2c, Fire)},
        {"Sword104", Sword({{.08f, -.08f, .08f},
                            {.22f, -.1f, .12f},
                            {.34f, -.11f, .1f},
                            {.4f, -.11f, .16f},
                            {.52f, -.105f, .11f},
                            {.58f, -.1f, .16f},
                            {.7f, -.08f, .11f},
                            {.86f, -.03f, .1f},
                            {1.02f, .07f, .07f}},
                           0xffffff, 0xf0dcb0, 0x5a3a8a, 0x3c2c44, 0xc060ff)},
        {"Shield201", Shield(StarEdge(10, .3f, .3f), Wood, 0x7a86a0, Boards())},
        {"Shield202", Shield(kite, 0x3a78d8, Steel, Star({}, .13f, Ivory))},
        {"Shield203", Shield(kite, 0x39407a, Gold, Moon(.14f, Light).Turned({0, 0, -50}))},
        {"Staff301", Staff(Wood, Crook())},
        {"Staff302", Staff(Ivory, drop.Moved(Up * -.03f).Scaled(.75f) +
                                      Hoop(.165f, .024f, Gold, 18).Turned({90, 0, 0}).Smoothed())},
        {"Staff303", Staff(0x4a3c68, Moon(.2f, Gold) + Ball({0, .03f, 0}, .1f, Dark, 14) +
                                         Ball({-.03f, .07f, -.08f}, .024f, 0xffffff, 6))},
        {"Mace401", Mace(Shaft(-.42f, .12f, .085f, 0xf0cc90) + Shaft(.1f, .24f, .032f, DarkWood) +
                         Ball({0, .25f, 0}, .046f, DarkWood, 8))},
        {"Mace402", Mace(flange.Circled(6) + Ball({0, .16f, 0}, .05f, Gold, 8) +
                         Hoop(.05f, .028f, Gold, 10).Moved(Up * -.15f))},
        {"Mace403", Mace(bell)},
        {"Mace404", Mace(sun)},
        {"Bow501", Bow(Wood, DarkWood, knob)},
        {"Bow502", Bow(0x3a9a68, Ivory, feather)},
        {"Bow503", Bow(Gold, DarkWood, Star({}, .12f, 0xff9cf0))},
        {"Katana601", Katana(0xf0c890, 0xc8945a, DarkWood)},
        {"Katana602", Katana(0xffffff, 0x9ad4ff, 0x28407a)},
        {"Broom701", Broom(Wood, 0xf0d070, 0xe8604a)},
        {"Broom702", Broom(0x4a3c68, 0xb07ae8, Fire)},
        {"Hammer801", Hammer(.95f, Wood, Iron, 0xa8b4cc)},
        {"Hammer802", Hammer(1.3f, DarkWood, 0xa89078, Gold)},
        {"Gun901", Pistol()},
        {"Book1001", Book(0x3f9a52, Gold, slime)},
        {"Book1002", Book(0x3a78d8, 0xc8f6ff, snow)},
        {"Gakki1101", Lyre()},
        {"Gakki1102", Flute()},
        {"Orb1201", Orb(Water, Steel, {})},
        {"Orb1202", Orb(Dark, Gold, Star({}, .06f, Light))},
    };
}

}

// Made at the first call, by one thread even if several ask at once, and kept until the program
// ends, so the reference stays good.
const std::map<std::string, Mesh>& Weapons() {
    static const std::map<std::string, Mesh> all = MakeWeapons();
    return all;
}

}
