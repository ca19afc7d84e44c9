/*
 * Builds the pictured ingredients from simple solids and hands them over in a map from picture
 * name to Good. The helpers in the unnamed namespace return either a bare Mesh or a Good that
 * already has its highlights, and Ingredients wraps the bare ones. The shapes after that namespace
 * can be reached from other files, as Fish is for the fishing rod. Up is positive y and the viewer
 * looks from negative z, so eyes, labels and highlights sit at negative z. A part is turned before
 * it is moved where it should pivot in place, because a later turn swings it round the origin.
 */
#include "tools/models/areas/Props.h"
#include "tools/models/goods/Food.h"
#include "tools/models/goods/Goods.h"
#include "tools/models/kit/Shapes.h"

namespace Models {

namespace {

constexpr int White = 0xffffff, Pupil = 0x2a2230, Honey = 0xffc02a, Zest = 0xffe04a, ChiliRed = 0xf0382a;

// With a dragon's ridge on its back.
Mesh Potato(int color) {
    // The normal serves as the direction from the centre, so the lumps depend on direction alone
    // and not on how finely the ball is divided. Colour falls to 72 percent where the surface
    // faces down and is full from a normal y of .2 upwards.
    Mesh potato = Ball({}, {.36f, .23f, .22f}, color, 18).Changed([=](Vertex& vertex) {
        const vec3 out = vertex.Normal;
        vertex.Place *= 1 + .07f * Wave(out.x * .7f + out.y * .4f);
        vertex.Color = {Rgb(color) * mix(.72f, 1, smoothstep(-.8f, .2f, out.y)), 1};
    });
    // The eyes are short dark dents at z -.2, on the side towards the viewer; the other side has
    // none.
    for (const vec2& eye : {vec2(-.15f, .02f), vec2(.04f, -.08f), vec2(.17f, .05f)})
        potato += Horn({eye, -.2f}, {eye + vec2(.03f, -.03f), -.24f}, {eye + vec2(.07f, 0), -.2f},
                       {.014f, .01f}, Rgb(color) * .5f, 5, 4);
    // The middle spike is the tallest, with its tip at y .34, and the outer two end at .28. Tips
    // spread a little wider than their feet and lean right: for i = 2 the foot is at x .22 and the
    // tip at .28.
    for (int i = -2; i <= 2; ++i)
        potato +=
            Spike({i * .11f, .17f, 0}, {i * .125f + .03f, .34f - std::abs(i) * .03f, 0}, .045f, 0x8a5ab0);
    return potato;
}

Good Potatoes() {
    return {Potato(0xd8a868).Turned({0, 0, 20}).Moved({-.14f, .3f, .1f}) +
                Potato(0xe8bc7c).Turned({0, 0, -12}).Moved({.14f, .1f, -.12f}),
            Gloss({.04f, .26f, -.36f}, {.05f, .025f})};
}

// The leaf star is drawn upright like any Lens, so it is turned by 90 degrees to lie flat. At y
// .355 it sits just inside the top of the ball, which is .36 high, and so does not float.
Good Tomato() {
    return {Ball({}, {.42f, .36f, .42f}, TomatoRed, 20) +
                Lens(StarEdge(5, .28f, .08f), {}, .06f, 0x7ccc4a, Leaf).Turned({90, 0, 0}).Moved(Up * .355f) +
                Horn(Up * .34f, Up * .46f, {.05f, .5f, 0}, {.035f, .03f}, Leaf, 6, 3),
            Gloss({-.19f, .16f, -.42f}, {.1f, .055f}, 40) + Gloss({-.27f, .02f, -.42f}, {.03f, .03f})};
}

// Seed has to stay ahead of the rocks to have any bearing on them.
Mesh RockSalt() {
    Seed(4);
    Mesh salt = Rock({.34f, .5f, .3f}, 0xf0a8b8, 0xffe8ec).Moved({-.12f, 0, .12f}) +
                Rock({.26f, .3f, .24f}, 0xf4b8c4, 0xfff4f4).Moved({.32f, 0, -.02f}) +
                Rock({.18f, .18f, .16f}, 0xf8c8d0, White).Moved({-.28f, 0, -.28f});
    // Loose grains lie in front of the rocks; the second number of a grain is its z, as OnGround
    // lays the pair flat.
    for (const vec2& grain :
         {vec2(.05f, -.34f), vec2(.2f, -.38f), vec2(-.02f, -.46f), vec2(.4f, -.3f), vec2(.14f, -.5f)})
        salt += Box(OnGround(grain), vec3(.055f), White);
    return salt;
}

// A cube that would rather be a ball.
Good Jelly() {
    // Dividing a direction by the fourth root of its summed fourth powers gives a rounded cube.
    // Along an axis the sum is 1 and the surface lies at .36; towards a corner the sum is 1/3,
    // which puts it at about .47, where a true cube would reach .62. The ball's own radius and
    // colour do not matter, since both are overwritten.
    const Mesh jelly = Ball({}, .4f, 0, 26).Changed([](Vertex& vertex) {
        const vec3 out = vertex.Normal, fourth = out * out * out * out;
        // Wider at the foot than at the top: the factor is 1.17 where the normal points down and
        // .93 where it points up.
        const float slack = 1.05f - .12f * out.y;
        vertex.Place = out * .36f / std::pow(fourth.x + fourth.y + fourth.z, .25f) * vec3(slack, .85f, slack);
        // Cubed components are the direction of the true normal of such a shape; blending in the
        // round one keeps the shading soft.
        vertex.Normal = normalize(mix(out, out * out * out, .6f));
        // Reads the new height, so it has to come after Place is set.
        vertex.Color = {mix(Rgb(0x2f9ee8), Rgb(0x9ff0ff), smoothstep(-.3f, .35f, vertex.Place.y)), 1};
    });
    return {jelly.Turned({0, 28, 0}), Gloss({-.2f, .2f, -.5f}, {.09f, .045f}) +
                                          Gloss({-.3f, .07f, -.5f}, {.03f, .03f}) +
                                          Gloss({.2f, -.12f, -.5f}, {.025f, .025f})};
}

// The pig has stripes, and so has this.
Mesh Steak() {
    // The outline goes round the origin, as Slab needs.
    const std::vector<vec2> fat{{-.5f, .05f}, {-.42f, .26f}, {-.2f, .36f}, {.1f, .33f},  {.36f, .28f},
                                {.5f, .08f},  {.44f, -.16f}, {.2f, -.24f}, {-.1f, -.3f}, {-.38f, -.24f}};
    std::vector<vec2> lean;
    // The lean follows the same outline, shrunk to 84 percent, so an even rim of fat shows round
    // it.
    for (const vec2& at : fat) lean.push_back(at * .84f - vec2(0, .01f));
    // The lean starts at .155, a little below the top of the fat at .16, so no gap opens between
    // them. It ends at .175, and the stripes at .18 lie on it.
    Mesh steak = Slab(fat, .16f, 0xffe8dc, 0xffd8c8) +
                 Slab(lean, .02f, 0xf0707a, 0xf0707a).Moved(Up * .155f) +
                 Ball({.28f, .18f, .03f}, {.07f, .02f, .06f}, Bone);
    for (const float x : {-.24f, 0.f, .22f})
        steak += Horn({x - .05f, .18f, -.14f}, {x + .05f, .18f, 0}, {x - .02f, .18f, .16f}, {.022f, .014f},
                      0xffe0d8, 5, 6);
    // Tips the upper face towards the viewer; lying level it would hardly be seen.
    return steak.Turned({-28, 0, 0});
}

Mesh MushroomCap() {
    // Pairs are radius and height, starting under the cap at its axis and ending at its top.
    Mesh cap =
        Lathe({{0, -.02f}, {.3f, -.06f}, {.5f, -.02f}, {.48f, .14f}, {.3f, .32f}, {0, .4f}}, 0xee5140, 20)
            .Smoothed() +
        Lathe({{.12f, -.05f}, {.12f, -.14f}, {0, -.14f}}, Bone);
    // The first three numbers place a spot and the fourth is its radius. Spots are flattened, most
    // of all in depth: .08 becomes .08 by .064 by .048.
    for (const vec4& spot :
         {vec4(-.2f, .21f, -.36f, .08f), vec4(.18f, .1f, -.45f, .07f), vec4(.12f, .3f, -.26f, .075f),
          vec4(-.38f, .04f, -.3f, .05f), vec4(.42f, .1f, -.2f, .05f)})
        cap += Ball(spot, spot.w * vec3(1, .8f, .6f), Bone);
    return cap;
}

Good HoneyPot() {
    // The run of honey ends here and the drop hangs here. Both are .06 thick at this point, so
    // they join without a step.
    const vec3 drop(.1f, .25f, -.35f);
    // Built upright with its head at the origin, so that the tilt below pivots round the head,
    // which then goes into the honey.
    const Mesh dipper =
        Rod({}, Up * .5f, .025f, Plank, 8).Smoothed() + Ball(Up * .02f, {.08f, .09f, .08f}, Plank);
    return {Lathe({{0, 0}, {.2f, 0}, {.34f, .14f}, {.34f, .32f}, {.24f, .46f}, {.27f, .52f}, {.22f, .52f}},
                  0xe89a40, 18)
                    .Smoothed() +
                Lathe({{.24f, .49f}, {0, .52f}}, Honey, 16) + Hoop(.25f, .03f, 0x8a5230).Moved(Up * .46f) +
                Horn({.1f, .5f, -.2f}, {.12f, .52f, -.34f}, drop, {.05f, .06f}, Honey, 8, 6) +
                Ball(drop, .06f, Honey, 8) + dipper.Turned({0, 0, -28}).Moved({-.05f, .5f, 0}),
            Gloss({-.17f, .3f, -.35f}, {.05f, .09f}, 15)};
}

Mesh Wheat() {
    // The red tie, at the height where the stalks draw together.
    Mesh sheaf = Ball({0, -.17f, 0}, {.1f, .055f, .08f}, 0xe8503a);
    for (int i = -2; i <= 2; ++i) {
        // Feet and tops are on opposite sides, so the stalks cross at the tie: for i = 2 the foot
        // is at x -.12 and the top at x .4, y .1. The middle stalk is the tallest, at .22.
        const vec3 top(i * .2f, .22f - std::abs(i) * .06f, std::abs(i) * .04f);
        sheaf += Horn({i * -.06f, -.56f, 0}, {0, -.16f, 0}, top, {.022f, .018f}, 0xd8a030, 6, 6);
        Mesh ear = Ball({0, .4f, 0}, {.05f, .09f, .05f}, 0xffe070, 8);
        // Four pairs of grains, .1 apart, below the single one at the tip. Only the right grain is
        // made; the mirror image gives the left, and it has to be taken before the pair is raised
        // or turned with the ear.
        for (int j = 0; j < 4; ++j)
            ear += Ball({.062f, 0, 0}, {.05f, .085f, .05f}, j % 2 ? 0xffd050 : 0xf0b030, 8)
                       .Turned({0, 0, -24})
                       .WithMirrorImage()
                       .Moved(Up * (j * .1f));
        // The ear's foot is at the origin until now, so it leans outwards about the end of its
        // stalk, by 34 degrees for the outermost.
        sheaf += ear.Turned({0, 0, i * -17}).Moved(top);
    }
    return sheaf;
}

Good Eggs() {
    const auto egg = [](int color) {
        // Only the upper half is stretched, from .22 to about .32, which leaves the blunt end
        // down. The halves still meet, since height 0 stays 0.
        return Ball({}, .22f, color, 18).Changed([](Vertex& vertex) {
            if (vertex.Place.y > 0) vertex.Place.y *= 1.45f;
        });
    };
    return {egg(0xfff0dc).Turned({0, 0, 14}).Moved({-.17f, .04f, .06f}) +
                egg(0xf0c8a0).Turned({0, 0, -18}).Moved({.18f, 0, -.08f}),
            Gloss({-.25f, .2f, -.22f}, {.04f, .06f}) + Gloss({.14f, .16f, -.34f}, {.035f, .055f})};
}

Mesh ButterOnAPlate() {
    // The block ends at x .23 and the slice begins at .33, so the cut shows as a gap. Only the
    // butter is turned; the plate is left out of the brackets.
    return Plate(.6f, 0x4aa8a0) + (Box({-.06f, .05f, 0}, {.58f, .26f, .36f}, 0xffe070) +
                                   Box({.36f, .05f, 0}, {.06f, .25f, .34f}, 0xffec98))
                                      .Turned({0, 15, 0});
}

Good Peppers() {
    // The second pepper is smaller and stands nearer to the viewer, crossing the first.
    return {Pepper(.26f).Turned({0, 0, 20}).Moved({.1f, 0, 0}) +
                Pepper(.2f).Turned({0, 0, -25}).Moved({-.14f, -.02f, -.14f}),
            Gloss({-.13f, .14f, -.3f}, {.03f, .09f}, -20)};
}

Good Lemons() {
    // The long nub is the tip and the small round one the stalk end, so the two ends differ.
    const Mesh lemon = Ball({}, {.36f, .27f, .27f}, Zest, 18) + Ball({.34f, 0, 0}, {.09f, .06f, .06f}, Zest) +
                       Ball({-.34f, 0, 0}, .06f, Zest);
    return {lemon.Turned({0, 0, 24}).Moved({-.08f, .16f, .1f}) +
                HalfLemon().Scaled(1.25f).Turned({0, -15, 0}).Moved({.2f, -.06f, -.26f}),
            Gloss({-.22f, .26f, -.2f}, {.08f, .04f})};
}

Mesh SackOfFlour() {
    // The profile narrows to .12 at height .62, where the cord of radius .125 is tied, and flares
    // again above it.
    const Mesh sack = Lathe({{0, 0},
                             {.3f, .01f},
                             {.36f, .1f},
                             {.35f, .4f},
                             {.26f, .56f},
                             {.12f, .62f},
                             {.2f, .74f},
                             {.14f, .75f},
                             {0, .7f}},
                            0xf6e8cc, 14)
                          .Smoothed();
    // Flattening brings the front of the cloth to about z -.29, so the wheat at -.3 lies just on
    // it. Its own depth is cut to a tenth to make it look printed.
    return sack.Scaled({1, 1, .8f}) + Hoop(.125f, .035f, 0xc8843a).Moved(Up * .62f) +
           Wheat().Scaled({.3f, .3f, .1f}).Moved({0, .27f, -.3f});
}

// On its label, the cow with the great horns.
Good Milk() {
    // The cap is wider than the neck, .125 against .1, and starts .01 below its top, so it closes
    // over it.
    const Mesh bottle =
        Lathe({{0, 0}, {.2f, 0}, {.23f, .03f}, {.23f, .42f}, {.1f, .6f}, {.1f, .7f}, {0, .7f}}, 0xfafcff,
              18) +
        Lathe({{.125f, .69f}, {.13f, .78f}, {0, .79f}}, 0xe8503a, 16);
    // The right horn only; the left is its mirror image.
    const Mesh horn =
        Horn({.06f, .24f, -.245f}, {.17f, .22f, -.23f}, {.14f, .34f, -.23f}, {.035f, .012f}, White, 6, 5);
    // The blue label is a band of radius .236 round a bottle of .23. Its profile starts and ends
    // inside the glass, which closes its upper and lower edges.
    return {bottle.Smoothed() + Lathe({{.2f, .1f}, {.236f, .1f}, {.236f, .36f}, {.2f, .36f}}, 0x3a82d8, 18) +
                Ball({0, .2f, -.235f}, {.085f, .085f, .02f}, White) + horn.WithMirrorImage(),
            Gloss({-.13f, .34f, -.22f}, {.018f, .1f}, 0)};
}

}

Mesh Fish(int back, int belly, int fins) {
    // The colour given to Ball is replaced: belly below y -.12, back above .05, a blend between.
    const Mesh body = Ball({}, {.46f, .27f, .12f}, 0, 20).Shaded([=](const Vertex& vertex) {
        return mix(Rgb(belly), Rgb(back), smoothstep(-.12f, .05f, vertex.Place.y));
    });
    // The second argument is a point inside the outline, round which Lens is built, lighter there
    // than at the rim.
    const auto fin = [=](const std::vector<vec2>& edge, vec2 middle) {
        return Lens(edge, middle, .05f, Rgb(fins) * 1.1f, fins);
    };
    // The fish looks left, with its nose at x -.46 and its tail to the right. The side fin is
    // moved to z -.13, just off the flank at -.12, and the pupil reaches further forward than the
    // white so that it is not buried in it.
    return body + fin({{.36f, 0}, {.62f, .26f}, {.56f, 0}, {.62f, -.24f}}, {.5f, 0}) +
           fin({{-.2f, .18f}, {-.08f, .38f}, {.1f, .37f}, {.3f, .2f}, {.3f, .08f}}, {.05f, .24f}) +
           fin({{-.02f, -.2f}, {.08f, -.36f}, {.2f, -.18f}}, {.08f, -.24f}) +
           fin({{-.1f, -.02f}, {.1f, .05f}, {.12f, -.1f}}, {.04f, -.02f}).Moved({0, 0, -.13f}) +
           Ball({-.3f, .05f, -.085f}, {.055f, .055f, .02f}, White) +
           Ball({-.305f, .05f, -.1f}, {.03f, .03f, .02f}, Pupil, 8);
}

Mesh Shrimp(int shell, int stripes) {
    // From its head round to its tail.
    const auto along = [](float part) { return vec3(Round(.46f - part * .72f) * vec2(.3f, .27f), 0); };
    Mesh shrimp = Ball({-.36f, .14f, -.13f}, .04f, Pupil, 8);
    // Nine overlapping balls shrink from .17 to about .08 along the curl, in alternating colours.
    for (int i = 0; i < 9; ++i) shrimp += Ball(along(i / 9.f), .17f - i * .011f, i % 2 ? stripes : shell, 14);
    // Legs point into the curl: a smaller factor brings a point on the body nearer to the centre.
    for (const float part : {.28f, .42f, .56f})
        shrimp += Horn(along(part) * .6f, along(part) * .35f, along(part) * .2f - vec3(.06f, 0, 0),
                       {.03f, .014f}, stripes, 5, 3);
    for (const float apart : {0.f, .1f})
        shrimp += Horn({-.34f, .14f, -.06f}, {-.62f, .3f + apart, -.06f}, {-.36f + apart, .62f, -.06f},
                       {.022f, .012f}, stripes, 5, 7);
    // The root of the tail is at the origin, so moving it to the end of the curve joins it to the
    // body.
    const Mesh tail = Lens({{0, 0}, {-.14f, -.14f}, {-.25f, -.1f}, {-.2f, .02f}, {-.26f, .1f}, {-.12f, .1f}},
                           {-.13f, 0}, .06f, stripes, stripes);
    return shrimp + tail.Moved(along(1) - vec3(.02f, 0, 0));
}

Mesh Pepper(float bend) {
    // The bend is the x of the tip; the stalk leans to the left, against a positive bend.
    return Horn({0, .3f, 0}, {0, -.02f, 0}, {bend, -.42f, 0}, {.12f, .01f}, ChiliRed, 12, 10) +
           Ball({0, .3f, 0}, {.12f, .07f, .12f}, ChiliRed, 12) + Ball({0, .34f, 0}, {.1f, .045f, .1f}, Leaf) +
           Horn({0, .34f, 0}, {0, .46f, 0}, {-.07f, .52f, 0}, {.035f, .026f}, Leaf, 6, 4);
}

Mesh Cabbage() {
    Mesh head = Ball({0, .3f, 0}, {.36f, .33f, .34f}, 0xc8f088, 16);
    // A leaf is tilted and brought to the front of the head first, and only then turned about the
    // upright axis, which carries it round. Six leaves are 60 degrees apart, and as their number
    // is even, neighbours differ in colour all the way round.
    for (int i = 0; i < 6; ++i)
        head += Ball({}, {.26f, .27f, .06f}, i % 2 ? Sprout : 0x6cc04a, 12)
                    .Turned({-24, 0, 0})
                    .Moved({0, .22f, -.31f})
                    .Turned({0, i * 60 + 12, 0});
    return head;
}

Mesh HalfLemon() {
    // Keeps the half away from the viewer and closes it with a disc at z 0. The flesh lies .004 in
    // front of the pith, so that the two do not fight for the same depth.
    Mesh half = Ball({}, .2f, 0xffd83a, 16).Where([](vec3 at) { return at.z > 0; }) +
                Disc(vec2(.2f), 0xfff6b0, 0xfffbe0, 16) +
                Disc(vec2(.17f), Zest, Zest, 16).Moved({0, 0, -.004f});
    // Three bars across the whole width, 60 degrees apart, make six segments.
    for (int i = 0; i < 3; ++i)
        half += Box({0, -.17f, -.01f}, {.014f, .34f, .006f}, 0xfffbe0).Turned({0, 0, i * 60});
    return half;
}

Mesh Drumstick() {
    return Horn({-.2f, -.12f, 0}, {.06f, .02f, 0}, {.22f, .2f, 0}, {.3f, .1f}, 0xc8603a, 16, 10) +
           Ball({-.2f, -.12f, 0}, {.3f, .3f, .28f}, 0xb85432, 16) +
           Rod({.15f, .14f, 0}, {.42f, .4f, 0}, .05f, Bone, 8).Smoothed() +
           Ball({.48f, .38f, 0}, .075f, Bone) + Ball({.4f, .47f, 0}, .075f, Bone);
}

Mesh Slab(const std::vector<vec2>& edge, float high, Tone top, Tone side) {
    // Turning by 90 degrees takes the outline's y to z, just as OnGround does below, so the top
    // meets the walls.
    Mesh slab = Fan(edge, top, top).Turned({90, 0, 0}).Moved(Up * high);
    // The remainder joins the last corner to the first. The sum of two corners serves as the
    // outward direction of their wall, which holds only while the outline surrounds the origin. No
    // face is made underneath.
    for (size_t i = 0; i < edge.size(); ++i) {
        const vec3 a = OnGround(edge[i]), b = OnGround(edge[(i + 1) % edge.size()]), rise = Up * high;
        slab += Triangle(a, b, b + rise, a + b, side) + Triangle(a, b + rise, a + rise, a + b, side);
    }
    return slab.Smoothed();
}

std::map<std::string, Good> Ingredients() {
    // Where only a shape is given, Gloss and Steam stay empty. Keys must differ, since the map
    // would silently keep just one of two equal ones.
    return {{"food/Material1", Potatoes()},
            {"food/Material2", Tomato()},
            {"food/Material3",
             {Fish(0xf0605a, 0xffd0c0, 0xf0786a).Turned({0, 0, 12}),
              Gloss({-.08f, .15f, -.2f}, {.09f, .03f}, 8)}},
            {"food/Material4", {Shrimp(0xc8e0ff, 0x8ab0f0), Gloss({-.12f, .37f, -.2f}, {.05f, .025f})}},
            {"food/Material5", {RockSalt()}},
            {"food/Material6", Jelly()},
            {"food/Material7", {Steak()}},
            {"food/Material8", {MushroomCap()}},
            {"food/Material9", HoneyPot()},
            {"food/Material10", {Wheat()}},
            {"food/Material11", Eggs()},
            {"food/Material12", {ButterOnAPlate()}},
            {"food/Material13", Peppers()},
            {"food/Material14", Lemons()},
            {"food/Material15", {SackOfFlour()}},
            {"food/Material16", {Drumstick(), Gloss({-.3f, .02f, -.3f}, {.08f, .045f}, 40)}},
            {"food/Material17",
             {Cabbage(),
              Gloss({-.1f, .5f, -.33f}, {.03f, .045f}, 0) + Gloss({.16f, .36f, -.4f}, {.025f, .04f}, 0)}},
            {"food/Material18", Milk()}};
}

}
