/*
 * Builds each outfit as four garments, each a mesh with a picture of its own. Tube makes the soft
 * parts, which bend with up to two bones and take the lower .9 of the picture; In gives sewn-on
 * parts one bone and one plain colour from the strip above. Sleeves, legs and boots are modelled
 * on the left, and Pair adds the right. Garments then paints the picture by the same layout, so
 * Tube, In, the swatches and the paint functions must agree on it.
 */
#include <algorithm>

#include "tools/models/kit/Shapes.h"
#include "tools/models/people/Body.h"

namespace Models::People {

namespace {

// Along the top of a garment's picture lie the plain colours of what is sewn onto it.
enum Swatch { Cloth, Second, Trim, Leather, Accent, Skin, Swatches };
// Tube ends .02 below this height, so that colours from the strip don't bleed into the cloth.
constexpr float SwatchesFrom = .9f;

// Five colours come from the table. Skin is the index after them and has no entry: it gives alpha
// 0 and a little red, which marks it as skin to be coloured later.
struct Palette {
    int Colors[Skin];
    vec4 operator[](int swatch) const {
        return swatch == Skin ? vec4(.1f, 0, 0, 0) : Tone(Colors[swatch]).Value;
    }
};
// In the order of Outfit, whose value is the index.
constexpr Palette Palettes[] = {{0x2a8fa6, 0xfaf0d8, 0xf2c04a, 0x7a4a2c, 0xf0604a},
                                {0xc4d0e0, 0x3a68c0, 0xf6d060, 0x4a4a62, 0xeef4fc},
                                {0xd8402e, 0x3c2c44, 0xffc83a, 0x6a2428, 0xff8a4a},
                                {0xf8f2e2, 0x84826f, 0xc2ac86, 0x8a6a4a, 0xf8f2e2}};

// Points the whole mesh at the middle of one swatch: Trim, the third of six, is at x 2.5 / 6,
// about .417. This replaces the mesh's own colour, which is why callers pass 0 for it.
Mesh In(Swatch swatch, const Mesh& mesh, int bone) {
    return mesh.On(bone).Changed([=](Vertex& vertex) {
        vertex.Color = vec4(1);
        vertex.OnPicture = {(int(swatch) + .5f) / int(Swatches), .95f};
    });
}

// A cut through a tube, which one bone moves, or two with equal shares.
struct Ring {
    vec3 Center;
    vec2 Radius;  // to the side and to the front
    // With one bone named, both halves of the weight go to it.
    int Bone, Other = Bone;
};

// The picture runs around it, with the front in its middle, and from its first ring at 1 to its last at 0.
Mesh Tube(const std::vector<Ring>& rings, int corners) {
    // At least two rings are needed, as the sheet divides by this.
    const int last = int(rings.size()) - 1;
    return Sheet(corners, last, [&](float u, float v) {
        // Rounds, because v times last can come out just below a whole number, and cutting it off
        // would take the ring before.
        const int i = int(std::lround(v * last));
        const Ring &ring = rings[i], &before = rings[std::max(i - 1, 0)],
                   &after = rings[std::min(i + 1, last)];
        // The way runs from the ring before to the ring after, or from the ring itself at either
        // end. It must not point straight along z, or the side has no direction. Rings listed from
        // the top down put the side at +x.
        const vec3 way = after.Center - before.Center, side = normalize(cross(way, ToViewer));
        // The extra quarter round brings the seam to the back and the front to u .5.
        const vec3 across = side * Round(u + .25f).x, depth = vec3(0, 0, Round(u + .25f).y);
        // Where the tube widens, the normal leans back against the way. At the coat's ring at .47,
        // the neighbours are .16 apart and the radius grows by .065, so the normal goes .16
        // outwards and .065 up.
        const vec3 normal =
            (across + depth) * length(way) - normalize(way) * (after.Radius.x - before.Radius.x);
        return Vertex{ring.Center + across * ring.Radius.x + depth * ring.Radius.y,
                      normalize(normal),
                      vec4(1),
                      {mix(.01f, .99f, u), mix(SwatchesFrom - .02f, .02f, v)},
                      {ring.Bone, ring.Other, 0, 0},
                      {.5f, .5f, 0, 0}};
    });
}

// The left one and the right one.
Mesh Pair(const Mesh& left) {
    // Takes left or middle bones alone, since anything from LeftShoulder on is shifted. LeftArm,
    // 16, becomes RightArm, 21, while Chest and Hips stay. It relies on both sides having the same
    // order in Joint, and looks at the two bones that Tube fills.
    return left + left.Scaled({-1, 1, 1}).Changed([](Vertex& vertex) {
        for (int i = 0; i < 2; ++i) {
            auto& bone = vertex.Bones[i];
            if (bone >= LeftShoulder)
                bone += RightShoulder - LeftShoulder;
            else if (bone >= LeftThigh && bone <= LeftFoot)
                bone += RightThigh - LeftThigh;
        }
    });
}

// What is bare below linen, on one bone.
Mesh Limb(vec3 from, vec3 to, vec2 radii, int bone) {
    return In(Skin, Horn(from, (from + to) / 2.f, to, radii, 0, 7, 2), bone);
}

Mesh Shirt() {
    return Tube({{{0, .925f, 0}, {.06f, .055f}, Chest},
                 {{0, .885f, 0}, {.135f, .09f}, Chest},
                 {{0, .8f, 0}, {.155f, .115f}, Chest},
                 {{0, .7f, 0}, {.146f, .115f}, Chest, Spine},
                 {{0, .6f, 0}, {.156f, .138f}, Spine, Hips},
                 {{0, .52f, 0}, {.178f, .156f}, Hips},
                 {{0, .44f, 0}, {.196f, .166f}, Hips}},
                14);
}

// The last ring turns the cuff inwards, and the bare arm starts inside the sleeve, so that no gap
// shows.
Mesh ShortSleeve() {
    return Tube({{{.115f, .88f, 0}, {.035f, .045f}, Chest},
                 {{.165f, .84f, 0}, vec2(.062f), LeftArm},
                 {{.25f, .747f, 0}, vec2(.062f), LeftArm},
                 {{.254f, .743f, 0}, vec2(.03f), LeftArm}},
                7) +
           Limb({.24f, .757f, 0}, {.375f, .605f, 0}, {.043f, .036f}, LeftForearm);
}

Mesh ShortLeg() {
    return Tube({{{.07f, .53f, 0}, vec2(.075f), Hips},
                 {{.09f, .44f, 0}, vec2(.086f), LeftThigh},
                 {{.09f, .3f, 0}, vec2(.084f), LeftThigh},
                 {{.09f, .295f, 0}, vec2(.04f), LeftThigh}},
                7) +
           Limb({.09f, .32f, 0}, {.09f, .15f, 0}, {.056f, .048f}, LeftShin);
}

// The shin begins at .2, above the end of the leg at .15, because the two belong to different
// garments and must overlap.
Mesh BareFoot() {
    return Limb({.09f, .2f, 0}, {.09f, .05f, 0}, {.048f, .046f}, LeftShin) +
           In(Skin, Ball({.09f, .045f, -.035f}, {.058f, .045f, .095f}, 0, 8), LeftFoot);
}

Mesh ChestOf(Outfit outfit) {
    const float plate = outfit == Outfit::Traveller ? 0 : .015f;
    const Mesh coat = outfit == Outfit::Linen
                          ? Shirt()
                          : Tube({{{0, .925f, 0}, {.06f, .055f}, Chest},
                                  {{0, .885f, 0}, {.135f, .09f}, Chest},
                                  {{0, .8f, 0}, vec2(.16f, .118f) + plate, Chest},
                                  {{0, .71f, 0}, vec2(.145f, .115f) + plate, Chest, Spine},
                                  {{0, .62f, 0}, {.128f, .105f}, Spine, Hips},
                                  {{0, .55f, 0}, {.165f, .135f}, Hips},
                                  {{0, .47f, 0}, {.2f, .165f}, Hips},
                                  {{0, .39f, 0}, {.23f, .19f}, Hips}},
                                 14);
    // This happens before anything is sewn on, so collar, pouch and plates keep their single bone.
    Mesh chest = coat.Changed([&](Vertex& vertex) {
        vec3& at = vertex.Place;
        if (at.y > .54f) return;
        // Seven waves over fourteen corners move neighbours up and down in turn, which makes a
        // jagged hem. The share below uses the moved height.
        if (outfit == Outfit::Dragon && at.y < .4f) at.y += .04f * std::cos(vertex.OnPicture.x * Tau * 7);
        // The hem swings with the legs.
        const float share = std::min(1.f, (.55f - at.y) * 7), left = std::clamp(.5f + at.x * 6, 0.f, 1.f);
        // The weights add up to 1. At height .47 the share is .56: in the middle, Hips keeps .44
        // and each skirt bone gets .28, while beyond about .083 to one side that side's bone takes
        // the whole share.
        vertex.Bones = {Hips, LeftSkirt, RightSkirt, 0};
        vertex.Weights = {1 - share, share * left, share * (1 - left), 0};
    });
    if (outfit == Outfit::Linen) return chest;
    const Mesh collar = Hoop(.095f, .042f, 0, 9).Moved({0, .915f, -.005f});
    if (outfit == Outfit::Traveller)
        return chest +
               In(Accent,
                  collar + Horn({-.06f, .91f, .09f}, {-.2f, .88f, .2f}, {-.24f, .68f, .24f}, {.05f, .012f}, 0,
                                5, 3),
                  Chest) +
               In(Leather, Ball({-.16f, .53f, -.07f}, {.05f, .06f, .05f}, 0, 6), Belt);
    // Modelled for the left shoulder alone; Pair makes the other one below.
    const Mesh plates = Ball({.19f, .87f, 0}, {.1f, .07f, .095f}, 0, 8);
    if (outfit == Outfit::Knight)
        return chest + In(Second, collar, Chest) + Pair(In(Accent, plates, LeftShoulder));
    const Mesh spikes = Spike({.22f, .89f, -.03f}, {.37f, .98f, -.04f}, .04f, 0) +
                        Spike({.24f, .86f, .03f}, {.39f, .87f, .06f}, .035f, 0);
    return chest + In(Second, collar, Chest) +
           Pair(In(Cloth, plates, LeftShoulder) + In(Trim, spikes, LeftShoulder));
}

Mesh ArmsOf(Outfit outfit) {
    const float cuff = outfit == Outfit::Traveller ? .058f : .07f;
    Mesh arm = outfit == Outfit::Linen ? ShortSleeve()
                                       : Tube({{{.115f, .88f, 0}, {.035f, .045f}, Chest},
                                               {{.165f, .84f, 0}, vec2(.06f), LeftArm},
                                               {{.265f, .73f, 0}, vec2(.048f), LeftArm, LeftForearm},
                                               {{.315f, .675f, 0}, vec2(cuff), LeftForearm},
                                               {{.365f, .617f, 0}, vec2(cuff - .008f), LeftForearm},
                                               {{.37f, .61f, 0}, vec2(.02f), LeftForearm}},
                                              7);
    // A palm and a thumb around the origin, so that they can be turned together before they go to
    // their place.
    const Mesh hand = Ball({}, {.056f, .068f, .05f}, 0, 6) +
                      Ball({-.056f, -.012f, -.02f}, {.024f, .046f, .025f}, 0, 5).Turned({0, 0, 18});
    // The hand is turned along the slope of the sleeve and set where the weapon's bone is, so it
    // follows a change of the skeleton. It still moves with LeftHand.
    arm +=
        In(outfit == Outfit::Traveller || outfit == Outfit::Linen ? Skin : Leather,
           hand.Turned(quat(Up, normalize(vec3(.66f, -.75f, 0)))).Moved(Bones()[LeftWeapon].Place), LeftHand);
    if (outfit == Outfit::Dragon)
        arm += In(Trim, Spike({.33f, .69f, .02f}, {.4f, .8f, .08f}, .03f, 0), LeftForearm);
    return Pair(arm);
}

Mesh PantsOf(Outfit outfit) {
    const float wide = outfit == Outfit::Traveller ? .008f : 0;
    Mesh leg = outfit == Outfit::Linen ? ShortLeg()
                                       : Tube({{{.07f, .53f, 0}, vec2(.075f), Hips},
                                               {{.09f, .44f, 0}, vec2(.082f + wide), LeftThigh},
                                               {{.09f, .28f, 0}, vec2(.068f + wide), LeftThigh, LeftShin},
                                               {{.09f, .17f, 0}, vec2(.055f), LeftShin}},
                                              7);
    if (outfit == Outfit::Knight || outfit == Outfit::Dragon)
        leg += In(outfit == Outfit::Knight ? Accent : Trim,
                  Ball({.09f, .285f, -.05f}, {.058f, .055f, .04f}, 0, 6), LeftShin);
    // Below a coat nobody sees the belt.
    const Mesh hips = Tube({{{0, .575f, 0}, {.125f, .092f}, Hips},
                            {{0, .5f, 0}, {.155f, .1f}, Hips},
                            {{0, .43f, 0}, {.15f, .095f}, Hips},
                            {{0, .4f, 0}, {.05f, .05f}, Hips}},
                           8);
    // The hips lie on the middle and are added once, outside Pair. The belt is flattened to fit
    // them: at height .56 they measure about .131 by .094, and the hoop .128 by .097.
    return Pair(leg) + hips +
           In(Leather, Hoop(.128f, .018f, 0, 8).Scaled({1, 1, .76f}).Moved(Up * .56f), Hips) +
           In(Trim, Ball({0, .56f, -.115f}, {.03f, .026f, .014f}, 0, 6), Hips);
}

Mesh BootsOf(Outfit outfit) {
    if (outfit == Outfit::Linen) return Pair(BareFoot());
    // Wide enough to go over the trousers: at .24 the traveller's leg has a radius of about .068,
    // and the others' about .063.
    const float top = outfit == Outfit::Traveller ? .088f : .072f;
    // The last ring draws the sole together almost to a point. Its radius shrinks by .077 over a
    // height of .008, so its normals point nearly straight down.
    Mesh boot = Tube({{{.09f, .24f, 0}, vec2(top), LeftShin},
                      {{.09f, .195f, 0}, vec2(top - .006f), LeftShin},
                      {{.09f, .11f, 0}, {.06f, .066f}, LeftShin, LeftFoot},
                      {{.09f, .06f, -.035f}, {.076f, .115f}, LeftFoot},
                      {{.09f, .008f, -.04f}, {.078f, .122f}, LeftFoot},
                      {{.09f, 0, -.04f}, vec2(.001f), LeftFoot}},
                     8);
    if (outfit == Outfit::Dragon)
        for (const float x : {.055f, .125f})
            boot += In(Trim, Spike({x, .04f, -.12f}, {x, .025f, -.22f}, .028f, 0), LeftFoot);
    return Pair(boot);
}

// The larger of the two differences is below 0 just between the limits, and at a limit itself the
// result is .5. Callers pass -1 or 2 to leave one end open, as v stays between 0 and 1.
float Band(float v, float from, float to) { return Inside(std::max(from - v, v - to), .01f); }

vec4 Scales(vec2 at, const Palette& colors) {
    // Sixteen rows, each shifted by half a scale against the next.
    const float row = std::floor(at.y * 16);
    const vec2 inScale(glm::fract(at.x * 14 + row / 2) - .5f, 1 - glm::fract(at.y * 16));
    // In a scale, y is 0 at the top and 1 at the bottom. At the top it fills the whole width, as
    // .8 is below .95; further down its corners round off and show the leather colour, while its
    // middle brightens towards the tip.
    return mix(colors[Leather], mix(colors[Cloth], colors[Accent], inScale.y * .6f),
               Inside(length(inScale * vec2(1.6f, 1)) - .95f, .15f));
}

vec4 Main(vec2 at, Outfit outfit) {
    const Palette& colors = Palettes[int(outfit)];
    return outfit == Outfit::Dragon ? Scales(at, colors) : colors[Cloth] * vec4(vec3(.86f + .14f * at.y), 1);
}

// Each layer covers those before it, so the order matters: belt, buckle and hem come last. The
// distance from the middle makes both halves alike.
vec4 PaintChest(vec2 at, Outfit outfit, const Palette& colors) {
    const float fromMiddle = std::abs(at.x - .5f);
    vec4 color = Main(at, outfit);
    if (outfit == Outfit::Linen) {
        const float slit = Inside(fromMiddle - .018f, .01f) * Band(at.y, .62f, 2);
        color = mix(color, colors[Trim], std::max({slit, Band(at.y, .8f, 2), Band(at.y, -1, .04f)}));
        // Last, so that skin covers the trim above .86. Its alpha of 0 goes into the picture too.
        return mix(color, colors[Skin], Band(at.y, .86f, 2));
    }
    if (outfit == Outfit::Traveller) {
        color = mix(color, colors[Second], Inside(fromMiddle - .04f, .01f) * Band(at.y, .46f, 1.1f));
        for (const float y : {.56f, .66f})
            color = mix(color, colors[Trim], Inside(Ellipse(at, {.5f, y}, {.014f, .02f}), .01f));
    } else {
        const float panel = outfit == Outfit::Knight ? .1f : .06f;
        // The second colour covers all but the outer .014 of this, which stays as a border.
        color = mix(color, colors[Trim], Inside(fromMiddle - panel - .014f, .01f));
        color = mix(color, colors[Second], Inside(fromMiddle - panel, .01f));
        color = mix(color, colors[Trim], Inside(fromMiddle * 1.6f + std::abs(at.y - .66f) - .07f, .01f));
    }
    // This is the waist: .405, the belt's middle, is .3645 on the picture, about .6 of the way
    // down the tube, which is height .61 on the body.
    color = mix(color, colors[Leather], Band(at.y, .36f, .45f));
    color = mix(color, colors[Trim], Inside(Ellipse(at, {.5f, .405f}, {.035f, .055f}), .01f));
    return mix(color, colors[Trim], Band(at.y, -1, .05f));
}

vec4 PaintArms(vec2 at, Outfit outfit, const Palette& colors) {
    if (outfit == Outfit::Linen) return Main(at, outfit);
    const vec4 below = outfit == Outfit::Traveller ? colors[Leather] : Main(at, outfit);
    // The trim overlaps the edge at .42 and hides it. It falls near the fourth ring, where the
    // cuff is widest.
    return mix(mix(below, colors[Second], Band(at.y, .42f, 2)), colors[Trim], Band(at.y, .36f, .43f));
}

vec4 PaintPants(vec2 at, Outfit outfit, const Palette& colors) {
    const vec4 cloth = outfit == Outfit::Traveller ? Tone(0x4a4660).Value
                                                   : colors[outfit == Outfit::Knight ? Leather : Second];
    // Darker towards the waist, from 1.1 at the bottom to .85 at the top.
    return cloth * vec4(vec3(1.1f - .25f * at.y), 1);
}

// The linen feet take the skin swatch alone, so what is painted here shows on the other outfits.
vec4 PaintBoots(vec2 at, Outfit outfit, const Palette& colors) {
    const bool soft = outfit == Outfit::Traveller;
    const vec4 color = soft ? colors[Leather] * vec4(vec3(1 + .3f * at.y), 1) : Main(at, outfit);
    // The dark sole ends at about .015 above the ground.
    return mix(mix(color, colors[soft ? Second : Trim], Band(at.y, .78f, 2)), Tone(0x3a3040).Value,
               Band(at.y, -1, .24f));
}

}

std::map<std::string, Garment> Garments(Outfit outfit) {
    const Palette& colors = Palettes[int(outfit)];
    const auto painted = [&](auto paint) {
        return Paint(128, 128, [&](vec2 at) {
            // Above the line, x picks a swatch: .5 gives 3, Leather. Below it, y is stretched to 0
            // to 1, so the paint functions need not know of the strip. The cloth itself reaches
            // from about .02 to .98 of that.
            return at.y > SwatchesFrom ? colors[int(at.x * int(Swatches))]
                                       : paint(vec2(at.x, at.y / SwatchesFrom), outfit, colors);
        });
    };
    return {{"Chest", {ChestOf(outfit), painted(&PaintChest)}},
            {"Arms", {ArmsOf(outfit), painted(&PaintArms)}},
            {"Pants", {PantsOf(outfit), painted(&PaintPants)}},
            {"Boots", {BootsOf(outfit), painted(&PaintBoots)}}};
}

}
