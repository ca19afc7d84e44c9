/*
 * Builds the shapes that effects are drawn with: meshes facing the viewer, meshes on or above the
 * ground, and small pictures for particles. The mesh functions turn a colour into vertices, mostly
 * through Sheet, Fan or Band, while Heat blends from white to that colour and carries the fade in
 * its alpha. Larger shapes reuse smaller ones: Arrow contains a Comet, and Comet contains a Glow.
 * PaintMote takes another path and turns the signed distance from DistanceTo into pixels. Nothing
 * here keeps state between calls.
 */
#include <algorithm>

#include "tools/models/effects/Effect.h"
#include "tools/models/kit/Shapes.h"

namespace Models::Effects {

namespace {

// White at 0, of the colour at 1.
vec4 Heat(int color, float cool, float alpha) { return {mix(vec3(1), Rgb(color), cool), alpha}; }

// Flat on the ground, between two radii.
Mesh Band(float inner, float outer, vec4 inside, vec4 outside) {
    // A single row makes colour and alpha run straight from the inner to the outer edge, so a
    // sharp border takes two bands that meet, as in Ring at .92. MagicCircle repeats the height of
    // .05 for its chords and marks, so change them together.
    return Sheet(28, 1, [=](float u, float v) {
        return Vertex{OnGround(Round(u) * mix(inner, outer, v), .05f), Up, mix(inside, outside, v)};
    });
}

// Below 0 is inside the shape, 0 is the outline and above 0 is outside, for a point from -1 to 1
// on both axes. Here min joins parts, max keeps only their overlap, and subtracting a number
// thickens a line.
float DistanceTo(Mote mote, vec2 at) {
    const vec2 half(std::abs(at.x), at.y);
    // The higher the point, the more its x is stretched, which narrows the shape to a tip: the
    // factor is 1.3 up to height -.2 and about 2.8 at .5.
    const auto drop = [&](float sway) {
        return length(vec2((at.x + sway * Wave(at.y * .6f)) * (1.3f + 2.2f * std::max(at.y + .2f, 0.f)),
                           at.y * .85f)) -
               .75f;
    };
    switch (mote) {
        case Mote::Dot:
            return length(at) - .6f;
        case Mote::Star:
            return (std::sqrt(half.x) + std::sqrt(std::abs(at.y)) - 1) * .6f;
        case Mote::Puff:
            return std::min({distance(half, vec2(.42f, -.15f)) - .45f, distance(at, vec2(0, .25f)) - .55f,
                             distance(at, vec2(0, -.3f)) - .48f});
        case Mote::Flame:
            return drop(.1f);
        case Mote::Drop:
            return drop(0);
        // The overlap of two circles of radius 1.1 leaves tips near (.6, .6) and (-.6, -.6).
        case Mote::Leaf:
            return std::max(distance(at, vec2(.5f, -.5f)), distance(at, vec2(-.5f, .5f))) - 1.1f;
        case Mote::Bubble:
            return std::min(std::abs(length(at) - .72f) - .1f, distance(at, vec2(-.25f, .28f)) - .16f);
        case Mote::Note:
            return std::min({Ellipse(at, {-.2f, -.5f}, {.4f, .3f}),
                             Stroke(at, {.1f, -.5f}, {.1f, .75f}) - .1f,
                             Stroke(at, {.1f, .75f}, {.6f, .4f}) - .13f});
        case Mote::Cross:
            return std::min(Stroke(at, {-.55f, 0}, {.55f, 0}), Stroke(at, {0, -.55f}, {0, .55f})) - .24f;
        case Mote::Rise:
            return Stroke(half, {0, .35f}, {.55f, -.25f}) - .22f;
        // The wing is mirrored through half and thins outwards, from .15 in the middle to .065 at
        // x = .85.
        case Mote::Gull:
            return Bow(half, {0, -.1f}, {.85f, .1f}, -.25f) - .15f + half.x * .1f;
        case Mote::Snore:
            return std::min(Stroke({at.x, std::abs(at.y)}, {-.5f, .55f}, {.5f, .55f}),
                            Stroke(at, {.5f, .55f}, {-.5f, -.55f})) -
                   .15f;
    }
    // A mote without a case counts as outside everywhere.
    return 1;
}

}

Mesh Crescent(int color) {
    return Sheet(20, 3, [=](float u, float v) {
        // The power delays the cut of the inner edge, so that it is deepest at about u = .67
        // instead of in the middle. With three rows v is 0, 1/3, 2/3 or 1, so only the outermost
        // passes .9 and turns white.
        const float radius = 1 - (1 - v) * .55f * Wave(std::pow(u, 1.7f) / 2);
        return Vertex{
            {Round(.34f - u * .48f) * radius, 0},
            ToViewer,
            Heat(color, v < .9f ? 1 - v * .6f : 0, std::min(u * 1.6f, 1.f) * std::min(v * 2.4f, 1.f))};
    });
}

Mesh Burst(int color) {
    std::vector<vec2> edge = StarEdge(9, 1, .24f);
    // Every second point is a tip. The integer arithmetic gives 0, 3, 2, 1 for i = 0, 2, 4, 6 and
    // then repeats, so the tips are scaled by .55, 1, .85 and .7 in turn.
    for (size_t i = 0; i < edge.size(); i += 2) edge[i] *= .55f + .15f * (i * 3 / 2 % 4);
    return Fan(edge, Heat(color, .5f, 1), Heat(color, 1, .9f)) +
           Fan(edge, 0xffffff, 0xffffff).Scaled(.58f).Moved(ToViewer * .01f);
}

Mesh Glow(int color) {
    return Sheet(16, 3, [=](float u, float v) {
        return Vertex{{Round(u) * v, 0}, ToViewer, Heat(color, std::min(v * 1.6f, 1.f), 1 - v * v)};
    });
}

Mesh Bubble(int color) {
    return Sheet(28, 3, [=](float u, float v) {
        // The power pushes the rows out to radii 0, .8, .92 and 1, which leaves the middle nearly
        // clear and packs the steep rise in alpha, from .08 to .78, close to the rim.
        return Vertex{{Round(u) * std::pow(v, .2f), 0},
                      ToViewer,
                      Heat(color, v < .9f ? 1 : .2f, .08f + .7f * v * v * v)};
    });
}

Mesh Star(int color) { return Fan(StarEdge(5, 1, .5f), 0xffffff, color); }

Mesh Ring(int color) {
    return Band(.55f, .92f, Heat(color, 1, 0), Heat(color, 1, .85f)) +
           Band(.92f, 1, Heat(color, .6f, 1), Heat(color, 0, 1));
}

Mesh Zone(int color) {
    return Band(0, .94f, Heat(color, 1, .2f), Heat(color, 1, .45f)) +
           Band(.94f, 1, Heat(color, .7f, 1), Heat(color, .7f, 1));
}

Mesh MagicCircle(int color) {
    const vec4 line = Heat(color, .25f, 1);
    // The ends lie sqrt(.68² + .38²) = .78 from the centre, just where the inner ring begins. Six
    // copies make two crossed triangles, so length and distance must change together.
    const Mesh chord = Sheet(1, 1, [=](float u, float v) {
        return Vertex{{(u - .5f) * 1.36f, .05f, .38f + v * .035f}, Up, line};
    });
    // Set at .885, halfway between the inner ring's .81 and the outer ring's .96.
    const Mesh mark = Fan(StarEdge(2, .06f, .05f), line, line).Turned({90, 0, 0}).Moved({.885f, .05f, 0});
    return Band(0, 1, Heat(color, 1, .15f), Heat(color, 1, .6f)) + Band(.96f, 1, line, line) +
           Band(.78f, .81f, line, line) + chord.Circled(6) + mark.Circled(12);
}

Mesh Pillar(int color) {
    // Thin where it is seen from the side, so that it has no edges.
    return Sheet(16, 3, [=](float u, float v) {
        const float faced = std::abs(Round(u).y);
        return Vertex{OnGround(Round(u), v), OnGround(Round(u)),
                      Heat(color, std::min(v * 1.2f + 1 - faced, 1.f), .75f * (1 - v) * faced * faced)};
    });
}

Mesh Whirlwind(int color) {
    return Sheet(48, 2, [=](float u, float v) {
        // Three and a half turns over a rise of .9 put the windings about .26 apart, more than the
        // strip's height of .1, so gaps stay open between them.
        const vec2 way = Round(u * 3.5f);
        return Vertex{OnGround(way * (.3f + .7f * u), u * .9f + v * .1f), OnGround(way),
                      Heat(color, v, std::min(Wave(u / 2) * 2, .85f))};
    });
}

Mesh Shards(int color) {
    Mesh all;
    for (int i = 0; i < 7; ++i) {
        // The heights come out as .49, .54, .83, .88, .83, .54, .49.
        const vec3 tip(0, 1 - .17f * std::abs(i - 3) - .12f * (i % 2), 0), foot(0, 0, -.05f);
        const Mesh shard = Triangle({-.17f, .1f, 0}, foot, tip, ToViewer, Heat(color, .45f, 1)) +
                           Triangle({.17f, .1f, 0}, foot, tip, ToViewer, color);
        all += shard.Turned({0, 0, (3 - i) * 13}).Moved({(i - 3) * .2f, 0, -.2f});
    }
    return all;
}

Mesh Comet(int color) {
    // Two rows put a vertex exactly at v = .5, the bright spine that the comparison looks for. An
    // odd number of rows would have none.
    const Mesh tail = Sheet(4, 2, [=](float u, float v) {
        return Vertex{{-3.2f * u, (v - .5f) * 1.5f * (1 - u), 0},
                      ToViewer,
                      Heat(color, .6f + u * .4f, (1 - u) * (v == .5f ? 1 : .3f))};
    });
    return tail + Glow(color).Scaled(1.3f) + Disc(vec2(.5f), 0xffffff, Heat(color, .2f, 1));
}

Mesh Arrow(int color) {
    const auto flat = [](std::vector<vec2> edge, int tone, float x) {
        return Fan(edge, tone, tone).Moved({x, 0, -.01f});
    };
    return Comet(color).Scaled({.6f, .16f, 1}).Moved({.3f, 0, 0}) +
           flat({{-.8f, -.025f}, {-.8f, .025f}, {.8f, .025f}, {.8f, -.025f}}, 0x74492f, -.2f) +
           flat({{.3f, 0}, {-.08f, .11f}, {-.08f, -.11f}}, 0xffffff, .62f) +
           flat({{.2f, 0}, {-.2f, .13f}, {-.1f, 0}, {-.2f, -.13f}}, color, -.85f);
}

Picture PaintMote(Mote mote) {
    return Paint(
        64, 64,
        [=](vec2 at) {
            // The picture's 0 to 1 becomes the -1 to 1 that DistanceTo expects.
            const float away = DistanceTo(mote, at * 2.f - 1.f);
            // A darker edge keeps it in sight on bright ground.
            return vec4(vec3(mix(mote == Mote::Puff ? .9f : .78f, 1, Inside(away + .12f, .15f))),
                        Inside(away, mote == Mote::Dot ? .6f : .07f));
        },
        2);
}

}
