/*
 * Models what people wear or carry, in the body's own coordinates, where z grows towards the back.
 * Each builder adds up simple shapes, mirrors what both sides have, and gives the whole to one
 * bone, so that nothing here bends. Hats are built around the origin first, and AsHat then sets
 * them on the head. Accessories hands all of them out by name.
 */
#include "tools/models/kit/Shapes.h"
#include "tools/models/people/Body.h"

namespace Models::People {

namespace {

// Tipped back, so that the brim leaves the eyes free.
Mesh AsHat(const Mesh& hat) { return hat.Smoothed().Turned({12, 0, 0}).Moved({0, 1.41f, .035f}).On(Head); }

Mesh FeatherCap() {
    const Mesh feather = Lens({{0, 0}, {-.06f, .16f}, {-.04f, .32f}, {.05f, .44f}, {.07f, .24f}}, {0, .2f},
                              .03f, 0xffffff, 0xf2604e);
    // The band sits half sunk in the felt: at height .07 the cap's radius is about .305, the same
    // as the hoop's.
    return AsHat(
        Lathe({{.28f, 0}, {.38f, .03f}, {.31f, .06f}, {.25f, .17f}, {.1f, .24f}, {0, .25f}}, 0x4fa860) +
        Hoop(.305f, .025f, 0xf6d060).Moved(Up * .07f) +
        feather.Turned({0, 30, 28}).Moved({-.27f, .08f, -.1f}));
}

Mesh SunHat() {
    return AsHat(
        Lathe({{.28f, 0}, {.54f, -.02f}, {.3f, .05f}, {.27f, .17f}, {.16f, .23f}, {0, .24f}}, 0xf2d488, 14) +
        Hoop(.295f, .03f, 0xff8fae).Moved(Up * .075f) +
        Lens(StarEdge(5, .1f, .06f), {}, .04f, 0xffc838, 0xffffff)
            .Turned({0, 35, 0})
            .Moved({-.2f, .11f, -.27f}));
}

// The lathe is open at the top. The balls close it: they reach down to .13, below its rim at .18,
// and .03 past the axis.
Mesh ChefHat() {
    return AsHat(Lathe({{.3f, 0}, {.26f, .18f}}, 0xf0ecf4) +
                 Ball({.16f, .27f, 0}, {.19f, .14f, .19f}, 0xffffff, 8).Circled(5));
}

Mesh RoundGlasses() {
    const Mesh rim = Hoop(.095f, .013f, 0xc8843a, 14).Turned({90, -22, 0}).Moved({.135f, 1.16f, -.285f});
    // Just the +x half is built here. The bridge starts at x 0, where it meets its mirror image.
    const Mesh glasses = rim + Rod({0, 1.18f, -.32f}, {.05f, 1.175f, -.32f}, .011f, 0xc8843a, 5) +
                         Rod({.22f, 1.18f, -.25f}, {.31f, 1.21f, -.03f}, .01f, 0xc8843a, 5);
    return glasses.WithMirrorImage().Smoothed().On(Head);
}

Mesh Beard() {
    Mesh beard =
        Horn({.01f, 1.065f, -.3f}, {.1f, 1.09f, -.32f}, {.17f, .97f, -.25f}, {.036f, .006f}, 0xffffff, 6, 5)
            .WithMirrorImage();
    // From ear to ear, the longest in the middle.
    for (int i = -5; i <= 5; ++i) {
        // The middle strand starts low, at .87, and is .34 long; those at the ears start at .72
        // and are .1 long.
        const float side = i / 5.f, length = mix(.34f, .1f, std::abs(side));
        const Vertex root = OnSkull(side * .2f, .87f - .15f * side * side, -.05f);
        // The bend is pushed out along the normal, so that the strand arches away from the chin,
        // and the smaller x at its end draws the beard to a point. For a negative odd i the
        // remainder is -1, which still counts as true, so the two whites take turns on both sides.
        beard += Horn(root.Place, root.Place + root.Normal * .1f - Up * length * .5f,
                      root.Place * vec3(.55f, 1, 1) - Up * length, {.075f, .01f}, i % 2 ? 0xffffff : 0xeceef6,
                      6, 4);
    }
    return beard.On(Head);
}

Mesh BluePack() {
    const Mesh strap =
        Horn({.09f, .9f, .3f}, {.1f, .8f, .46f}, {.09f, .62f, .36f}, {.022f, .02f}, 0x8a5230, 5, 6);
    // What lies on the middle is added once; the side pocket and the strap are mirrored. The
    // buckle's centre at z .395 is close to the front pocket's surface, which is at about .392
    // there.
    const Mesh pack = Ball({0, .72f, .23f}, {.2f, .2f, .14f}, 0x4a86d8, 12) +
                      Ball({0, .82f, .25f}, {.2f, .1f, .14f}, 0x3568b0, 12) +
                      Ball({0, .65f, .35f}, {.1f, .075f, .05f}, 0x6aa4ec, 8) +
                      Ball({0, .69f, .395f}, {.026f, .026f, .014f}, 0xffd867, 6) +
                      (Ball({.2f, .66f, .23f}, {.055f, .08f, .07f}, 0xf6d060, 8) + strap).WithMirrorImage() +
                      Rod({-.26f, .94f, .27f}, {.26f, .94f, .27f}, .068f, 0xfaf0d8, 9).Smoothed();
    return pack.On(Chest);
}

Mesh FairyWings() {
    const Mesh wing = Lens({{0, 0}, {.12f, .13f}, {.34f, .19f}, {.52f, .1f}, {.46f, -.05f}, {.24f, -.08f}},
                           {.22f, .04f}, .03f, 0xffffff, 0x6cc4ff);
    // The outline starts at the origin, so both wings turn about their root. They must be turned
    // before they are moved.
    const Mesh side = wing.Turned({0, 0, 28}) + wing.Scaled(.7f).Turned({0, 0, -35});
    return side.Turned({0, -18, 0}).Moved({.03f, .78f, .15f}).WithMirrorImage().On(Chest);
}

Mesh CookPouch() {
    // Both handles start at y .5, inside the pouch, whose top is at .57, so their lower ends stay
    // hidden.
    const Mesh ladle = Rod({-.25f, .5f, .03f}, {-.31f, .7f, .08f}, .016f, 0xc4d0e0).Smoothed() +
                       Ball({-.325f, .73f, .08f}, {.055f, .05f, .05f}, 0xc4d0e0, 8);
    const Mesh spoon = Rod({-.24f, .5f, -.04f}, {-.25f, .68f, -.07f}, .015f, 0xb98550).Smoothed() +
                       Ball({-.252f, .7f, -.075f}, {.03f, .045f, .035f}, 0xb98550, 8);
    return (Ball({-.24f, .47f, 0}, {.085f, .1f, .11f}, 0xd89a58, 10) +
            Ball({-.25f, .53f, 0}, {.088f, .045f, .112f}, 0xfaf0d8, 10) +
            Ball({-.33f, .5f, 0}, {.014f, .02f, .02f}, 0xe8503a, 6) + ladle + spoon)
        .On(Belt);
}

Mesh DragonTail() {
    Mesh tail = Horn({0, .5f, .1f}, {-.1f, .18f, .45f}, {-.28f, .46f, .68f}, {.1f, .015f}, 0xe0503a, 8, 7);
    // These points follow the upper side of the curve above and must change with it. Halfway
    // along, the tail's middle is at y .33 and its radius about .068, so its back is near .4,
    // where the second spike sits at .39. Each spike begins .03 lower to leave no gap.
    for (const vec3& at : {vec3(-.04f, .47f, .27f), vec3(-.1f, .39f, .41f), vec3(-.17f, .39f, .53f)})
        tail += Spike(at - Up * .03f, at + Up * .1f, .04f, 0xffc83a);
    return tail.On(Belt);
}

}

const std::map<std::string, Mesh>& Accessories() {
    // Built at the first call and kept until the program ends, so the reference stays valid.
    static const std::map<std::string, Mesh> all = {
        {"FeatherCap", FeatherCap()},     {"SunHat", SunHat()},       {"ChefHat", ChefHat()},
        {"RoundGlasses", RoundGlasses()}, {"Beard", Beard()},         {"BluePack", BluePack()},
        {"FairyWings", FairyWings()},     {"CookPouch", CookPouch()}, {"DragonTail", DragonTail()}};
    return all;
}

}
