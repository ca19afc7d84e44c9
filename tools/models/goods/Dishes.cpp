/*
 * Models the dishes and hands them out by address through Dishes. Each builder joins simple solids
 * into one mesh, some drawing random numbers after setting a fixed seed. The result becomes a
 * Good, whose second part here holds a gloss and whose third holds steam; Served and Hot wrap a
 * bare mesh and tilt it, while Potage, Punch and Stew build the Good themselves. Height is y, and
 * the side with negative z is the one towards the viewer. Plate lies outside the unnamed namespace
 * because Food.h declares it for other goods.
 */
#include "tools/models/areas/Props.h"
#include "tools/models/goods/Food.h"
#include "tools/models/goods/Goods.h"
#include "tools/models/kit/Shapes.h"
#include "tools/models/things/Things.h"

namespace Models {

namespace {

constexpr int Bread = 0xfff0d0, Fried = 0xf0a83c, Syrup = 0xffb020;

// Three wisps that begin at the height given, the middle one rising .62 and its neighbours .5.
// Each needs a dish whose top lies near that height, so callers pass their own.
Mesh Steam(float from) {
    Mesh steam;
    for (const float side : {-1.f, 0.f, 1.f})
        steam += Sheet(4, 12, [=](float u, float v) {
            // Adding a share of side inside the wave shifts each wisp's bend, so the three do not
            // sway in step.
            const float sway = side * .22f + .07f * Wave(v * 1.1f + side * .3f),
                        high = from + v * (side == 0 ? .62f : .5f);
            // The strip narrows from .19 to .03 on its way up, and the product of the two waves
            // fades it out at both sides and both ends.
            return Vertex{{sway + (u - .5f) * .16f * (1.2f - v), high, -.1f},
                          ToViewer,
                          {1, 1, 1, std::min(1.6f * Wave(u / 2) * Wave(v / 2), .95f)}};
        });
    return steam;
}

// Seen from higher up than all else.
Good Served(const Mesh& dish) { return {dish.Turned({-14, 0, 0})}; }
// Only the dish is tilted; the steam is added untilted and rises straight.
Good Hot(const Mesh& dish) { return {dish.Turned({-14, 0, 0}), {}, Steam(.42f)}; }

Mesh Sandwich() {
    const std::vector<vec2> cut{{-.5f, -.3f}, {.5f, -.3f}, {.04f, .5f}, {-.04f, .5f}},
        wider{{-.54f, -.35f}, {.54f, -.35f}, {.05f, .52f}, {-.05f, .52f}};
    Mesh layers;
    float high = 0;
    // Each layer starts where the last one ended, so the order of the calls is the order of the
    // stack. The two rounds below take .24 each and the top slice .13, which makes .61 in all.
    const auto lay = [&](const std::vector<vec2>& edge, float thick, int top, int side) {
        layers += Slab(edge, thick, top, side).Moved(Up * high);
        high += thick;
    };
    for (const int filling : {TomatoRed, 0xffd84a}) {
        lay(cut, .12f, Bread, Bread);
        lay(wider, .05f, 0x7ccc4a, 0x7ccc4a);
        lay(cut, .07f, filling, filling);
    }
    lay(cut, .13f, 0xe8a860, Bread);
    return layers.Turned({0, 12, 0});
}

Good Potage() {
    // The points are radius and height, from the foot up the outside, over the rim and down the
    // inside. The soup's edge at .45 lies within the wall, which at that height runs from about
    // .43 to .48, so no gap shows around it.
    Mesh bowl = Lathe({{0, 0}, {.2f, 0}, {.22f, .05f}, {.42f, .2f}, {.5f, .42f}, {.46f, .43f}, {.42f, .34f}},
                      0x4a86d8, 24)
                    .Smoothed() +
                Lathe({{.45f, .36f}, {0, .37f}}, 0xffe08a, 24);
    // A box stands on the point given, so the croutons begin at .35, just under the soup's surface
    // at .36 to .37.
    for (const vec2& crouton : {vec2(-.15f, -.1f), vec2(.12f, -.2f), vec2(.05f, .1f)})
        bowl += Box(OnGround(crouton, .35f), {.1f, .08f, .1f}, 0xd8943a).Turned({0, 10, 0});
    for (const vec2& herb : {vec2(.2f, -.02f), vec2(-.02f, -.22f), vec2(-.2f, .1f)})
        bowl += Ball(OnGround(herb, .38f), {.035f, .015f, .035f}, Leaf, 6);
    return {bowl, {}, Steam(.5f)};
}

// Each piece is scaled and turned about its own origin before it is moved. Turning after the move
// would swing it round the plate's centre.
Mesh GrilledFish() {
    return Plate(.68f, 0x3a78d8) +
           Fish(0xd8703a, 0xf0b070, 0xc85a30).Scaled(1.15f).Turned({80, 0, 0}).Moved(Up * .12f) +
           HalfLemon().Scaled(.7f).Turned({40, 0, 0}).Moved({.3f, .16f, -.34f});
}

Mesh Omelette() {
    return Plate(.6f, 0xe8503a) + Ball({0, .12f, 0}, {.44f, .2f, .24f}, 0xffd040, 18) +
           Horn({-.26f, .29f, -.06f}, {-.05f, .42f, -.16f}, {.26f, .28f, -.06f}, {.05f, .04f}, TomatoRed, 8,
                8) +
           Ball({.4f, .1f, -.26f}, {.1f, .09f, .1f}, Leaf, 7) + Ball({.3f, .09f, -.34f}, .08f, Sprout, 7);
}

Mesh FriedMushrooms() {
    Mesh pan = Lathe({{0, 0}, {.44f, 0}, {.52f, .13f}, {.48f, .13f}, {.43f, .04f}, {0, .04f}}, 0x4a5068, 24)
                   .Smoothed() +
               Horn({.34f, .1f, .34f}, {.5f, .16f, .46f}, {.66f, .3f, .6f}, {.06f, .07f}, Timber, 8, 4);
    for (int i = 0; i < 5; ++i) {
        const Mesh cap =
            Lathe({{0, 0}, {.15f, -.02f}, {.17f, .03f}, {.1f, .12f}, {0, .14f}}, i % 2 ? 0xc8844a : 0xe8a860);
        const Mesh stem = Lathe({{0, -.14f}, {.06f, -.13f}, {.05f, 0}}, Bone);
        // The five stand a fifth of a turn apart and alternate in colour and tilt; as five is odd,
        // the first and the last are neighbours of the same kind.
        pan += (cap.Smoothed() + stem.Smoothed())
                   .Turned({i % 2 ? -38 : -20, 0, i % 2 ? 18 : -22})
                   .Moved(OnGround(Round(i / 5.f + .05f) * .25f, .15f));
    }
    return pan + Box({0, .24f, -.04f}, {.14f, .09f, .12f}, Butter).Turned({0, 30, 0});
}

// In crumbs, up to its tail.
Mesh FriedShrimp() {
    // The ball has the radius of the horn's thick end and rounds it off.
    Mesh shrimp = Horn({-.42f, -.06f, 0}, {0, .12f, 0}, {.34f, .02f, 0}, {.15f, .1f}, Fried, 12, 10) +
                  Ball({-.42f, -.06f, 0}, .15f, Fried, 12);
    // The fixed seed gives the same crumbs on every call, so both shrimps on the plate are alike.
    Seed(3);
    for (int i = 0; i < 26; ++i) {
        const float along = Among(0, 1);
        // Directions from half a turn to a full one have a negative y, which the next step turns
        // into up and towards the viewer, so no crumbs are spent on the hidden side. The distance
        // shrinks from .14 to .11 with the body, keeping the crumbs partly sunk in it.
        const vec2 out = Round(Among(.5f, 1)) * mix(.14f, .11f, along);
        shrimp += Box({mix(-.44f, .32f, along), .04f * Wave(along / 2) - out.y * .8f - .03f, out.y},
                      vec3(.05f), i % 2 ? 0xffd070 : 0xc87828);
    }
    const Mesh tail = Lens({{0, 0}, {.2f, .2f}, {.3f, .14f}, {.24f, .02f}, {.3f, -.1f}, {.2f, -.16f}},
                           {.14f, .02f}, .08f, 0xff8a60, 0xe8402a);
    return shrimp + tail.Moved({.32f, .02f, 0});
}

Mesh FriedShrimps() {
    return Plate(.62f, 0x2a4a8a) + Cabbage().Scaled(.5f).Moved({-.26f, .04f, .2f}) +
           FriedShrimp().Turned({0, 0, 28}).Moved({.02f, .26f, .1f}) +
           FriedShrimp().Turned({0, 0, 14}).Moved({.04f, .17f, -.18f}) +
           HalfLemon().Scaled(.6f).Turned({30, 0, 0}).Moved({-.36f, .14f, -.3f});
}

Good Punch() {
    // The drink is .45 wide at height .6, just inside the glass, which measures about .456 there.
    // A wider drink would poke through.
    Mesh glass = Lathe({{0, 0},
                        {.2f, 0},
                        {.18f, .03f},
                        {.05f, .06f},
                        {.05f, .2f},
                        {.2f, .26f},
                        {.42f, .44f},
                        {.47f, .66f},
                        {.43f, .66f}},
                       0xd8f0ff, 22)
                     .Smoothed() +
                 Lathe({{.45f, .6f}, {0, .62f}}, 0x8ae8f8, 22);
    // The ice reaches from .58 to .75 and so stands out of the drink, whose surface is at about
    // .6.
    for (int i = 0; i < 5; ++i)
        glass +=
            Box(OnGround(Round(i / 5.f) * .24f, .58f), vec3(.17f), i % 2 ? 0x40b0f0 : 0x58d8c0).Smoothed();
    const Mesh cherry =
        Ball({0, .76f, -.05f}, .1f, TomatoRed) +
        Horn({0, .82f, -.05f}, {.02f, .95f, -.05f}, {.12f, 1, -.05f}, vec2(.014f), Leaf, 5, 4);
    return {glass + cherry + HalfLemon().Scaled({.85f, .85f, .3f}).Turned({0, -20, 0}).Moved({.4f, .7f, 0}),
            Gloss({-.2f, .4f, -.42f}, {.035f, .08f}, 30)};
}

Mesh Pancakes() {
    Mesh stack = Plate(.56f, 0x6aa8e8);
    // The colour of 0 is only a placeholder, as Shaded replaces it below.
    const Mesh cake = Lathe({{0, 0}, {.36f, .01f}, {.4f, .05f}, {.36f, .1f}, {0, .11f}}, 0, 20).Smoothed();
    // Shading comes before the move because it tests the height within a single cake: above .07 is
    // browned, the rest pale. After the move whole upper cakes would turn brown. The cakes are .11
    // high and .12 apart, so the top one ends at .41, where the syrup lies.
    for (int i = 0; i < 3; ++i)
        stack +=
            cake.Shaded([](const Vertex& vertex) { return Rgb(vertex.Place.y > .07f ? 0xd88a3a : 0xffd890); })
                .Moved({i % 2 * .02f, .06f + i * .12f, 0});
    stack += Lathe({{0, .435f}, {.25f, .43f}, {.27f, .415f}, {.24f, .4f}}, Syrup, 16).Smoothed();
    // Each pair is a direction in turns and a length. The first runs down to .4 - .16 = .24, at a
    // radius of .42 that clears the cake's .4. All four lie on the near side.
    for (const vec2& drip : {vec2(.62f, .16f), vec2(.72f, .28f), vec2(.84f, .2f), vec2(.93f, .12f)}) {
        const vec3 out = OnGround(Round(drip.x)), end = Up * (.4f - drip.y) + out * .42f;
        stack += Horn(Up * .42f + out * .2f, Up * .46f + out * .43f, end, {.05f, .055f}, Syrup, 8, 6) +
                 Ball(end, .055f, Syrup, 8);
    }
    return stack + Box({0, .43f, -.02f}, {.17f, .08f, .15f}, Butter).Turned({0, 25, 0});
}

Mesh Risotto() {
    Mesh dish = Plate(.62f, 0x3fb6c6) + Ball({0, .1f, 0}, {.42f, .17f, .36f}, 0xfff0b8, 18) +
                HalfLemon().Scaled(.6f).Turned({40, 0, 0}).Moved({.32f, .15f, -.3f});
    Seed(6);
    for (int i = 0; i < 26; ++i) {
        // The square root spreads the grains evenly over the area; without it they would crowd in
        // the middle.
        const vec2 at = Round(Among(0, 1)) * std::sqrt(Among(0, 1)) * vec2(.38f, .32f);
        // Follows the mound: .27 in the middle, and about .16 at the widest .38, where 1 - .87 =
        // .13 is left under the root. The limit at 0 matters once grains go beyond about .41.
        const float high = .1f + .17f * std::sqrt(std::max(1 - dot(at, at) * 6, 0.f));
        dish += Ball(OnGround(at, high), {.035f, .02f, .02f}, i % 5 ? 0xfffbe8 : Leaf, 6);
    }
    const Mesh shrimp = Shrimp(0xffa080, 0xff7a58).Scaled(.42f);
    return dish + shrimp.Turned({50, 0, 0}).Moved({-.12f, .3f, -.1f}) +
           shrimp.Turned({50, 0, 30}).Moved({.2f, .27f, .02f});
}

Good Stew() {
    return {CookingPot().Smoothed() + Drumstick().Scaled(.62f).Turned({0, 0, 10}).Moved({.06f, .9f, .1f}) +
                Ball({-.2f, .76f, -.16f}, {.1f, .07f, .1f}, 0xff8a30, 8) +
                Ball({.2f, .76f, -.2f}, {.09f, .06f, .09f}, 0xffe08a, 8) +
                Ball({0, .75f, -.26f}, {.07f, .05f, .07f}, Leaf, 7),
            {},
            Steam(.94f)};
}

Mesh Skewers() {
    Mesh skewer = Rod({-.62f, 0, 0}, {.62f, 0, 0}, .02f, 0xe8c890).Smoothed();
    for (int i = 0; i < 5; ++i) {
        const float x = -.36f + i * .18f;
        // Even places hold meat and odd ones vegetables, the tomato at 1 and the green at 3. The
        // box starts at -.12 and is .24 high, so it is centred on the rod like the balls.
        skewer += i % 2 ? Ball({x, 0, 0}, {.06f, .13f, .11f}, i == 1 ? TomatoRed : Leaf)
                        : Box({x, -.12f, 0}, {.15f, .24f, .22f}, 0xb8602e).Smoothed();
    }
    // Turned once before it is copied, so the two skewers lie parallel.
    skewer = skewer.Turned({0, 18, 0});
    return Plate(.66f, 0x4a3c44) + skewer.Moved({0, .18f, .16f}) + skewer.Moved({.02f, .2f, -.16f}) +
           Pepper(.2f).Scaled(.4f).Turned({60, 0, 50}).Moved({.4f, .14f, -.3f});
}

}

// Shaped at a radius of 1 and scaled at the end, so thickness and rim shrink too: with a radius of
// .6 the rim lies at .084 and not at .14. Food laid on a plate has to allow for this.
Mesh Plate(float radius, int rim) {
    const Mesh plate =
        Lathe({{0, 0}, {.55f, 0}, {1, .13f}, {.98f, .15f}, {.62f, .06f}, {0, .05f}}, 0xffffff, 24);
    return (plate.Smoothed() + Hoop(.95f, .032f, rim, 24).Scaled({1, .4f, 1}).Moved(Up * .14f))
        .Scaled(radius);
}

// A bare mesh in braces becomes a Good without tilt, gloss or steam. In a map's list the first of
// two equal keys is kept and the later one dropped, so each address must be new.
std::map<std::string, Good> Dishes() {
    return {{"food/Food1", {Sandwich()}},
            {"food/Food2", Potage()},
            {"food/Food3", Served(GrilledFish())},
            {"food/Food4", Hot(Omelette())},
            {"food/Food5", Hot(FriedMushrooms())},
            {"food/Food6", Served(FriedShrimps())},
            {"food/Food7", Punch()},
            {"food/Food8", {Pancakes()}},
            {"food/Food9", Hot(Risotto())},
            {"food/Food10", Stew()},
            {"food/Food11", Hot(Skewers())}};
}

}
