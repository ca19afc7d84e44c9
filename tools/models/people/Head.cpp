/*
 * Shapes the head, its hair and its decals, and paints the pictures that go on them. Nearly all of
 * it is placed through OnSkull, which takes a direction around the head in turns, with 0 at the
 * face and .5 at the back, a way down from 0 at the crown to 1 at the bottom, and a height above
 * the skin. OnHair extends this to hair that hangs free, and Lock, Fringe and BackLocks build the
 * hairstyles on it. The pictures are functions of a point from 0 to 1, laid out to match the
 * picture coordinates that OnSkull gives.
 */
#include <algorithm>
#include <array>

#include "tools/models/kit/Shapes.h"
#include "tools/models/people/Body.h"

namespace Models::People {

namespace {

// The crown lies at 1.24 + .28 = 1.52, which is where the upright strand of short hair is rooted.
const vec3 Middle(0, 1.24f, 0), Radius(.3f, .28f, .285f);

// Gives all vertices the same point of the picture, so the mesh takes a single colour from it. It
// also ties the mesh to the head, so a caller that wants another bone has to call On afterwards,
// as the neck and the braids do.
Mesh OfOneColor(const Mesh& mesh, vec2 onPicture) {
    return mesh
        .Changed([=](Vertex& vertex) {
            vertex.Color = vec4(1);
            vertex.OnPicture = onPicture;
        })
        .On(Head);
}

// Below the widest part of the head, hair hangs.
Vertex OnHair(float around, float down, float above) {
    constexpr float widest = .52f;
    Vertex vertex = OnSkull(around, std::min(down, widest), above);
    const float below = std::max(down - widest, 0.f);
    // Past the widest part the skull point stays put and the hair drops straight down, drawing in
    // slightly towards the neck. For down = 1.22, below is .7: the hair falls by .595 and moves
    // inwards by about .108.
    vertex.Place -= Up * below * .85f + vertex.Normal * below * below * .22f;
    // The floor of .03 keeps long hair out of the lowest rows of the picture, which hold the
    // ribbon's colour.
    vertex.OnPicture.y = std::max(1 - down, .03f);
    return vertex;
}

// It runs down from the crown, or from its root, and ends in a tip, which may lean sideways and stand off.
Mesh Lock(float around, float tip, float width, float lean = 0, float flick = 0, float root = .1f) {
    // The middle line of the lock. Lean grows with the square of v and flick with its cube, so
    // both leave the root in place and act mostly near the tip.
    const auto middle = [&](float v) {
        return OnHair(around + lean * v * v, mix(root, tip, v),
                      .02f + .02f * Wave(v / 2) + flick * v * v * v);
    };
    return Sheet(4, 5, [&](float u, float v) {
        // Keeps 0 and 1 but moves the rows between them towards the tip, where the outline curves
        // most: .5 becomes .5875.
        v = v * (1.35f - .35f * v);
        Vertex vertex = middle(v);
        // The direction comes from a point a little further along. At the tip that point lies past
        // v = 1, where the middle line simply continues, so the difference does not shrink to
        // nothing.
        const vec3 way = normalize(middle(v + .02f).Place - vertex.Place),
                   side = normalize(cross(way, vertex.Normal));
        // Starts at .4 of the width, is free of that narrowing from v = .45 on and closes to a
        // point at v = 1. The inner max keeps a rounding error from putting a negative number
        // under the root.
        const float wide =
            std::sqrt(std::max(1 - std::pow(v, 3.5f), 0.f)) * mix(.4f, 1, std::min(v * 2.2f, 1.f));
        vertex.Place += (side * Round(u).x * width + vertex.Normal * Round(u).y * .024f) * wide;
        // The normal is composed rather than measured, since all points of the last row coincide.
        // The added .5 turns it outwards, so that a lock is lit more like the head beneath it.
        vertex.Normal = normalize(side * Round(u).x + vertex.Normal * (Round(u).y + .5f) + way * v * v * v);
        vertex.OnPicture.x += Round(u).x * .02f;
        return vertex;
    });
}

Mesh Fringe(std::initializer_list<vec3> locks, float width, float flick = 0) {
    Mesh fringe;
    // In each vector x is the place around the head, y the tip and z the sideways lean.
    for (const vec3& lock : locks) fringe += Lock(lock.x, lock.y, width, lock.z, flick);
    return fringe;
}

Mesh BackLocks(int count, float tip, float flick) {
    Mesh locks;
    for (int i = 0; i < count; ++i) {
        // Spreads the locks evenly over the back; four of them stand at .29, .43, .57 and .71. The
        // count has to be at least 2, because it is divided by count - 1. Every second lock
        // reaches .04 further down.
        const float around = mix(.29f, .71f, float(i) / (count - 1));
        locks += Lock(around, tip + .04f * (i % 2), .11f, 0, flick);
    }
    return locks;
}

Mesh Strand(vec3 from, vec3 bend, vec3 to, float radius) {
    return OfOneColor(Horn(from, bend, to, {radius, .003f}, 0, 5, 4), {.5f, .4f});
}

Mesh Braid() {
    Mesh braid;
    for (int i = 0; i < 3; ++i)
        braid += Ball({.29f + i * .022f, 1.06f - i * .1f, .06f - i * .03f}, vec3(.075f - i * .008f), 0, 6);
    return (OfOneColor(braid, {.5f, .4f}) +
            OfOneColor(Ball({.345f, .8f, -.01f}, {.05f, .028f, .05f}, 0, 6), {.5f, .008f}) +
            Strand({.345f, .8f, -.01f}, {.36f, .74f, -.02f}, {.35f, .66f, -.03f}, .048f))
        .WithMirrorImage();
}

// Bushy, and drooping over the eyes.
Mesh Brows() {
    const auto at = [](float around, float down, float above) { return OnSkull(around, down, above).Place; };
    return OfOneColor(
               Horn(at(.03f, .5f, .01f), at(.09f, .44f, .07f), at(.165f, .6f, .03f), {.036f, .006f}, 0, 6, 5),
               {.5f, .4f})
        .WithMirrorImage();
}

vec4 Own(float second) { return {second, 0, 0, 0}; }

// How deep a wrinkle of an old face is there, for one half of it.
float WrinkleAt(vec2 at) {
    // The skin picture is twice as wide as it is high, so doubling x gives both directions the
    // same scale and the folds an even thickness. The caller has already folded the face in half,
    // with x = 0 at its middle.
    at.x *= 2;
    const auto fold = [&](vec2 from, vec2 to, float bend, float width) {
        return Inside(Bow(at, from, to, bend) - width, .012f);
    };
    const float brow = std::max(fold({-.01f, .66f}, {.17f, .645f}, .012f, .003f),
                                fold({-.01f, .71f}, {.14f, .7f}, .012f, .002f));
    const float eye =
        std::max({fold({.09f, .3f}, {.24f, .33f}, -.03f, .003f), fold({.32f, .43f}, {.39f, .46f}, 0, .002f),
                  fold({.32f, .4f}, {.39f, .39f}, 0, .002f)});
    // The strongest fold wins; adding them up would darken the places where two of them meet.
    return std::max({brow, eye, fold({.07f, .31f}, {.13f, .21f}, .015f, .004f)});
}

// The nose is to the left.
vec4 PaintOpenEye(vec2 at, vec2 lit, bool fierce, bool lashes) {
    const vec4 line(.1f, 0, .06f, 1), white(0, 0, 1, 1);
    // A fierce lid slopes down to the nose, from .72 at x = .75 to .58 at x = .25. A lid at 1 cuts
    // nothing off.
    const float lid = fierce ? .58f + (at.x - .25f) * .28f : 1;
    // The larger of the two distances gives the area inside both the oval and the lid. The layers
    // that follow are multiplied by it, so a lowered lid hides parts of the iris too.
    const float outside = std::max(Ellipse(at, {.52f, .42f}, {.28f, .36f}), at.y - lid),
                eye = Inside(outside);
    vec4 color = white * eye;
    color = mix(color, vec4(mix(1.f, .35f, smoothstep(.2f, .7f, at.y)), 0, 0, 1),
                eye * Inside(Ellipse(at, {.5f, .42f}, {.21f, .33f})));
    color = mix(color, vec4(1, .7f, 0, 1), eye * Inside(Ellipse(at, {.5f, .23f}, {.13f, .1f}), .1f));
    color = mix(color, line, eye * Inside(Ellipse(at, {.5f, .45f}, {.085f, .15f})));
    // Reflections use the point that was not mirrored, so the light falls from the same side in
    // both eyes.
    color = mix(color, white, eye * Inside(Ellipse(lit, {.42f, fierce ? .5f : .57f}, {.07f, .08f})));
    color = mix(color, white, Inside(Ellipse(lit, {.59f, .28f}, {.03f, .035f})));
    // A band along the edge of the eye, kept for its upper part. The term with x lets it reach
    // lower on the side away from the nose.
    const float upper = Inside(std::abs(outside) - (lashes ? .042f : .032f), .02f) *
                        smoothstep(.46f, .56f, at.y + (at.x - .5f) * .2f);
    color = mix(color, line, upper);
    if (lashes) color = mix(color, line, Inside(Stroke(at, {.76f, .62f}, {.9f, .69f}) - .024f));
    return color;
}

}

Vertex OnSkull(float around, float down, float above) {
    const vec2 tilt = Round(down / 2), way = Round(around - .25f);
    // Full cheeks, and a chin that comes forward a little.
    const float wide = std::pow(std::max(tilt.y, 0.f), down > .5f ? .8f : 1);
    const vec3 normal = normalize(OnGround(way * tilt.y, tilt.x) / Radius);
    const vec3 place =
        Middle + OnGround(way * wide, tilt.x) * Radius + ToViewer * (.04f * smoothstep(.55f, 1.f, down));
    // Past .5 the picture coordinate runs back, so around = .7 reads the same column as .3, at
    // .788. Without this it would leave the picture.
    return {place + normal * above,
            normal,
            vec4(1),
            {.5f + (around > .5f ? 1 - around : around) * .96f, .98f - down * .96f},
            {Head, 0, 0, 0}};
}

Pieces SkinPieces() {
    // Starting at -.5 puts the seam of the sheet at the back of the head.
    const Mesh skull = Sheet(18, 10, [](float u, float v) { return OnSkull(u - .5f, v); });
    const vec2 plain(.06f, .5f);
    return {
        {"Eyes", skull.Where([](vec3 at) { return at.y > 1.08f; })},
        {"Mouth", skull.Where([](vec3 at) { return at.y <= 1.08f; })},
        {"Ears", OfOneColor(Ball({.295f, 1.18f, 0}, {.035f, .052f, .035f}, 0, 6).WithMirrorImage(), plain)},
        {"Neck", OfOneColor(Lathe({{.06f, .87f}, {.055f, 1}}, 0, 7), plain).On(Chest)}};
}

Mesh EyesDecal(Face face) {
    struct Shape {
        float Wide, Top, Bottom, Slant;
    };
    // One row for each Face, in the order of the enum.
    const Shape shape = std::array<Shape, 4>{{{.15f, .455f, .725f, 0},
                                              {.155f, .49f, .705f, -.04f},
                                              {.155f, .435f, .725f, .03f},
                                              {.135f, .53f, .69f, .04f}}}[int(face)];
    // One sheet spans both eyes, and .007 above the skin keeps it from flickering through. A
    // positive slant lowers the outer corners: .04 raises the middle by .02 and lowers the ends by
    // .02.
    return Sheet(8, 4, [&](float u, float v) {
        Vertex vertex =
            OnSkull((u * 2 - 1) * shape.Wide,
                    mix(shape.Bottom, shape.Top, v) + shape.Slant * (std::abs(u * 2 - 1) - .5f), .007f);
        vertex.OnPicture = {u, v};
        return vertex;
    });
}

Mesh MouthDecal() {
    return Sheet(2, 2, [](float u, float v) {
        Vertex vertex = OnSkull((u - .5f) * .11f, mix(.8f, .7f, v), .007f);
        vertex.OnPicture = {u, v};
        return vertex;
    });
}

// Returns the style in slots, whose names WriteBody appends to the style's name to form the part
// names.
Pieces HairPieces(Hair style) {
    // The cap reaches further down at the back.
    const Mesh cap = Sheet(16, 6, [](float u, float v) {
        // Reaches .34 down over the face, .72 from .3 of a turn on, and blends between the two
        // above the temples.
        return OnHair(u - .5f, v * mix(.34f, .72f, smoothstep(.1f, .3f, std::abs(u - .5f))), .018f);
    });
    // The locks lean away from a point right of the middle: negative leans before it, positive
    // ones after it.
    const Mesh parted = Fringe({{-.13f, .5f, -.03f},
                                {-.07f, .44f, -.025f},
                                {-.005f, .5f, -.02f},
                                {.06f, .43f, .025f},
                                {.125f, .5f, .03f}},
                               .075f);
    const auto sides = [](float tip, float flick) {
        return Lock(.195f, tip, .068f, .005f, flick).WithMirrorImage();
    };
    switch (style) {
        case Hair::Short:
            return {{"Top", cap},
                    {"Front", parted},
                    {"Sides", sides(.68f, 0)},
                    {"Under", BackLocks(6, .76f, .04f)},
                    {"Aho", Strand({0, 1.52f, 0}, {-.02f, 1.68f, -.02f}, {.14f, 1.64f, -.1f}, .024f)}};
        case Hair::Braids:
            return {{"Top", cap},
                    {"Sides", sides(.72f, 0)},
                    {"Under", BackLocks(4, .72f, 0)},
                    {"Tails", Braid().On(BraidTip)},
                    {"Front", Fringe({{-.12f, .48f, -.02f},
                                      {-.06f, .45f, -.01f},
                                      {0, .46f, 0},
                                      {.06f, .45f, .01f},
                                      {.12f, .48f, .02f}},
                                     .08f)}};
        case Hair::Long:
            return {{"Top", cap},
                    {"Sides", sides(.98f, .02f)},
                    {"Long", BackLocks(7, 1.22f, .1f)},
                    {"Front", Fringe({{-.12f, .52f, -.04f},
                                      {-.05f, .47f, -.06f},
                                      {.02f, .48f, -.06f},
                                      {.08f, .42f, .03f},
                                      {.13f, .52f, .03f}},
                                     .08f)}};
        case Hair::Wreath: {
            // Below a bare crown.
            Mesh wreath;
            // Eleven locks from .2 around the back to .8. Their root at .34 instead of .1 is what
            // leaves the crown bare.
            for (int i = 0; i < 11; ++i)
                wreath += Lock(mix(.2f, .8f, float(i) / 10), .74f + .05f * (i % 2), .085f, 0, .07f, .34f);
            return {{"Under", wreath}, {"Front", Brows()}};
        }
        // This case declares a variable without braces, which the language allows because no label
        // follows. A case added below would need braces here.
        case Hair::Wild:
            Mesh spikes;
            for (int i = 0; i < 8; ++i) {
                // Steps of .382 turns, the golden angle, scatter the spikes without rows: 0, .382,
                // .764, .146 and so on. Meanwhile they move down from .08 to .325, and -.02 sinks
                // the roots below the cap.
                const Vertex root = OnSkull(i * .382f - std::floor(i * .382f), .08f + i * .035f, -.02f);
                spikes += Strand(root.Place, root.Place + root.Normal * .13f,
                                 root.Place + root.Normal * .17f + vec3(0, .02f, .16f), .085f);
            }
            return {
                {"Top", cap},
                {"Aho", spikes},
                {"Sides", sides(.62f, .07f)},
                {"Under", BackLocks(5, .7f, .13f)},
                {"Front",
                 Fringe(
                     {{-.12f, .46f, -.05f}, {-.045f, .43f, -.04f}, {.015f, .52f, -.01f}, {.1f, .44f, .05f}},
                     .085f, .05f)}};
    }
    return {};
}

Picture PaintHair() {
    return Paint(128, 128, [](vec2 at) {
        // The lowest rows are for ribbons.
        if (at.y < .018f) return Tone(0xf2604e).Value;
        // Noise that varies fast across and slowly along the picture gives streaks that follow the
        // hair.
        const float strands = Noise({at.x * 70, at.y * 2});
        // A bright band near .7, which OnHair puts at about .3 down from the crown. The streaks
        // shift it a little, so its edge looks ragged.
        return Own(.18f * strands + .7f * Inside(std::abs(at.y - .7f - .04f * strands) - .022f, .03f));
    });
}

Picture PaintSkin(Face face) {
    // Wrinkles are thin lines and get twice the pixels in both directions.
    const int fineness = face == Face::Aged ? 2 : 1;
    return Paint(
        128 * fineness, 64 * fineness,
        [=](vec2 at) {
            // Folds the face at its middle, so one set of spots serves both halves. By the mapping
            // in OnSkull, the cheek at (.11, .28) lies about .115 around and .73 down.
            at.x = std::abs(at.x - .5f);
            float warm =
                (face == Face::Keen ? .25f : .6f) * Inside(Ellipse(at, {.11f, .28f}, {.035f, .04f}), .05f);
            warm += .6f * Inside(Ellipse(at, {0, .315f}, {.005f, .012f}), .01f);
            // The old face leaves here with its own base colour and with wrinkles in alpha, so it
            // gets neither the fringe's shade nor freckles.
            if (face == Face::Aged) return vec4(warm * .6f, .22f, .18f, .5f * WrinkleAt(at));
            // The shade of the fringe.
            warm += .4f * smoothstep(.52f, .62f, at.y);
            if (face == Face::Freckled)
                for (const vec2& freckle : {vec2(.07f, .29f), vec2(.095f, .26f), vec2(.118f, .29f)})
                    warm += Inside(Ellipse(at, freckle, {.004f, .009f}), .004f);
            // The cheeks, the shade and the freckles add up where they overlap, hence the limit.
            return Own(std::min(warm, 1.f));
        },
        2);
}

Picture PaintEye(Eyes eyes, bool lashes, bool onTheLeft) {
    return Paint(96, 96, [=](const vec2 lit) {
        // Everything is drawn with the nose on the left, and mirrored for the other eye.
        const vec2 at(onTheLeft ? 1 - lit.x : lit.x, lit.y);
        const vec4 line(.1f, 0, .06f, 1);
        const bool open = eyes == Eyes::Open || eyes == Eyes::Fierce;
        vec4 color = open ? PaintOpenEye(at, lit, eyes == Eyes::Fierce, lashes) : vec4(0);
        if (eyes == Eyes::Crying)
            color = vec4(0, .2f, .9f, .9f) * Inside(Stroke(at, {.6f, .36f}, {.62f, .1f}) - .07f);
        // A distance of 1 is far outside the line, so open eyes get no closed lid from the drawing
        // below.
        float lid = 1;
        if (eyes == Eyes::Closed || eyes == Eyes::Crying) lid = Bow(at, {.25f, .42f}, {.8f, .42f}, .1f);
        if (eyes == Eyes::Glad) lid = Bow(at, {.26f, .36f}, {.8f, .36f}, -.2f);
        // Folding y around .42 turns one stroke into two that meet at x = .3, near the nose, and
        // spread outwards.
        if (eyes == Eyes::Hurt) lid = Stroke({at.x, std::abs(at.y - .42f)}, {.3f, 0}, {.76f, .17f});
        color = mix(color, line, Inside(lid - .036f));
        // Brow heights at the nose and at the far end: fierce brows rise from .76 to .92, hurt and
        // crying ones sink from .94 to .8, and the rest run almost level.
        const float inner = eyes == Eyes::Fierce                         ? .76f
                            : eyes == Eyes::Hurt || eyes == Eyes::Crying ? .94f
                                                                         : .9f;
        const float outer = eyes == Eyes::Fierce ? .92f : inner > .9f ? .8f : .89f;
        return mix(color, line,
                   .85f * Inside(Bow(at, {.3f, inner}, {.74f, outer}, -.03f) - (lashes ? .014f : .026f)));
    });
}

Picture PaintMouth(Mouth mouth) {
    return Paint(64, 32, [=](vec2 at) {
        const vec3 lip(.45f, .16f, .14f);
        // These two are a single curved line. Halving y matches the picture's 2 to 1 shape, so the
        // stroke is equally thick all along; .33 here is .66 of the height.
        if (mouth == Mouth::Smile || mouth == Mouth::Firm)
            return vec4(lip, Inside(Bow(at * vec2(1, .5f), {.3f, .33f}, {.7f, .33f},
                                        mouth == Mouth::Smile ? .08f : -.025f) -
                                        .024f,
                                    .03f));
        // Laugh keeps the part of its oval below .8 and so has a flat top, while Wail keeps the
        // part above .25 and has a flat bottom. Any other open mouth is a small oval.
        const float outside =
            mouth == Mouth::Laugh  ? std::max(Ellipse(at, {.5f, .8f}, {.24f, .68f}), (at.y - .8f) / 2)
            : mouth == Mouth::Wail ? std::max(Ellipse(at, {.5f, .25f}, {.24f, .6f}), (.25f - at.y) / 2)
                                   : Ellipse(at, {.5f, .55f}, {.08f, .2f});
        // The lip reaches .025 outside the edge and the inner colour starts .015 inside it, which
        // leaves a rim between them.
        return vec4(mix(lip, vec3(.92f, .45f, .45f), Inside(outside + .015f, .03f)),
                    Inside(outside - .025f, .03f));
    });
}

}
