/*
 * Models plants, rocks and remains for the areas out of simple shapes, each returned as one Mesh
 * with its colours in the vertices. Rock and RockShelf stack rings of corners and hand them to
 * Facets, which skins, shades and mosses them. Crown is the shared foliage that Tree lifts onto a
 * trunk and Bush sets low on the ground. Larger props reuse smaller ones: the shelf and the cave
 * mouth lean rocks against themselves, and the log carries a toadstool. The viewer looks from
 * negative z, so several shapes spend their detail on that side.
 */
#include <algorithm>

#include "tools/models/areas/Props.h"
#include "tools/models/kit/Shapes.h"

namespace Models {

namespace {

constexpr int Bark = 0x8a5c3e;

// Flat faces between rings of corners, the last of which closes the top.
Mesh Facets(const std::vector<std::vector<vec3>>& rings, vec3 top, int stone, int moss) {
    Mesh mesh;
    const auto face = [&](vec3 a, vec3 b, vec3 c, vec3 front) {
        mesh += Triangle(a, b, c, front, Rgb(stone) * Among(.94f, 1.04f));
    };
    for (size_t ring = 0; ring < rings.size(); ++ring)
        for (size_t i = 0; i < rings[ring].size(); ++i) {
            const size_t next = (i + 1) % rings[ring].size();
            const vec3 a = rings[ring][i], b = rings[ring][next], out = (a + b) * vec3(1, 0, 1);
            // The last ring has no ring above it to index, so its edges fan in to the top point.
            if (ring + 1 == rings.size()) {
                face(a, b, top, Up);
                continue;
            }
            face(a, b, rings[ring + 1][i], out);
            face(b, rings[ring + 1][next], rings[ring + 1][i], out);
        }
    return mesh.Shaded([&](const Vertex& vertex) {
        // Brightness climbs from .72 at height 0 to 1.04 at the top. Moss then covers just the
        // faces within about 26 degrees of level, where the normal's y exceeds .9.
        const vec3 color = vec3(vertex.Color) * (.72f + .32f * vertex.Place.y / top.y);
        return mix(color, Rgb(moss), vertex.Normal.y > .9f ? .8f : 0.f);
    });
}

}

Mesh Crown(vec3 size, Leaves colors, int balls, int leavesEach, int corners) {
    const auto color = [&](vec3 place, float lighter) {
        // Halfway between dark and light lies near the middle: height 0 gives .45, height size.y
        // gives 1, and anything below about -.82 size.y is fully dark.
        return mix(Rgb(colors.Dark), Rgb(colors.Light),
                   std::clamp(.45f + .55f * place.y / size.y + lighter, 0.f, 1.f));
    };
    const auto lean = [](vec3 normal, vec3 place) { return normalize(mix(normal, normalize(place), .55f)); };
    Mesh crown;
    for (int i = 0; i < balls; ++i) {
        vec3 center = i ? AnyDirection() * size * vec3(.66f, .55f, .6f) : vec3();
        // The camera never gets behind it.
        center.z = std::min(center.z, -center.z * .6f);
        const vec3 radius = vec3(1, .85f, 1) * size.x * (i ? Among(.36f, .5f) : .65f);
        const Mesh ball =
            Ball({}, radius, 0, corners).Where([&](vec3 middle) { return middle.z < radius.z * .6f; });
        // Moving comes before recolouring so that shade and normal follow the place in the whole
        // crown, not in the ball. The colour is taken first, while the normal is still the ball's
        // own.
        crown += ball.Moved(center).Changed([&](Vertex& vertex) {
            vertex.Color = {color(vertex.Place, vertex.Normal.y * .18f), 1};
            vertex.Normal = lean(vertex.Normal, vertex.Place);
        });
        for (int leaf = 0; leaf < leavesEach; ++leaf) {
            vec3 out = AnyDirection();
            out.z = -std::abs(out.z);
            const vec3 place = center + out * radius, facing(0, .3f, -1);
            const vec3 along = normalize(out * .7f + AnyDirection() - Up * .3f) * (.1f + size.x * .07f);
            const vec3 across = normalize(cross(along, facing)) * length(along) * .55f;
            const vec3 shade = color(place, out.y * .18f + Among(-.06f, .16f));
            // Taken before the four corners are added, as the two triangles of the kite count from
            // it.
            const auto first = uint32_t(crown.Vertices.size());
            for (const vec3& corner : {-along, across, along * 1.2f, -across})
                crown.Add(place + corner, lean(out, place), shade);
            crown.Join(first, first + 1, first + 2, facing);
            crown.Join(first, first + 2, first + 3, facing);
        }
    }
    return crown;
}

// A greater tall lengthens the trunk but leaves the crown's size alone. Near trees get roots and
// 11 * 26 = 286 loose leaves, far ones 5 * 9 = 45.
Mesh Tree(Leaves colors, Seen seen, float tall) {
    const bool near = seen == Seen::Near;
    const vec3 top(Among(-.3f, .3f), 2.9f * tall, 0), size(1.65f, 1.3f, 1.5f);
    Mesh tree = Horn({0, -.3f, 0}, {Among(-.4f, .4f), 1.3f * tall, 0}, top, {.27f, .12f}, Bark, near ? 7 : 5,
                     near ? 5 : 2);
    if (near)
        tree += Horn({0, .7f, 0}, {.15f, .1f, 0}, {.62f, -.05f, 0}, {.17f, .05f}, Bark, 5, 3).Circled(5);
    return tree + (near ? Crown(size, colors, 11, 26) : Crown(size, colors, 5, 9, 7)).Moved(top);
}

// The middle ball reaches .55 down from its centre, so a lift of .35 leaves it sunk about .2 into
// the ground.
Mesh Bush(Leaves colors) { return Crown({1, .7f, .8f}, colors, 5, 20).Moved(Up * .35f); }

Mesh Rock(vec3 size, int stone, int moss) {
    std::vector<std::vector<vec3>> rings;
    const float turn = Among(0, 1);
    for (const vec2& ring : {vec2(.9f, -.1f), vec2(1, .42f), vec2(.68f, .92f)}) {
        rings.emplace_back();
        for (int i = 0; i < 6; ++i) {
            // Higher rings are twisted further, the top one by .55 of a step or 33 degrees, which
            // keeps the sides from being plain upright panels.
            const vec2 out = Round(turn + (i + ring.y * .6f) / 6) * ring.x * Among(.85f, 1.12f);
            // The height varies by .07 at most, so the lowest ring stays underground and the
            // highest, at .99, stays below the tip at 1.05.
            rings.back().push_back(size * OnGround(out, ring.y + Among(-.07f, .07f)));
        }
    }
    return Facets(rings, Up * size.y * 1.05f, stone, moss);
}

Mesh RockShelf(vec3 size, int stone, int top) {
    std::vector<std::vector<vec3>> rings;
    for (const vec2& ring : {vec2(1.12f, -.7f), vec2(1.16f, .55f), vec2(1.04f, 1)}) {
        rings.emplace_back();
        for (int i = 0; i < 14; ++i) {
            // The power pushes a circle out towards a square: .71 on the diagonal becomes .86. It
            // needs abs, as a negative base has no such power, and sign puts the quadrant back.
            const vec2 round = Round(i / 14.f), square = sign(round) * pow(abs(round), vec2(.45f));
            // Here size is the full width, hence about half of it as radius, whereas Rock takes
            // size as the radius. Heights don't vary, so the top stays level.
            rings.back().push_back(size * OnGround(square * ring.x * Among(.5f, .54f), ring.y));
        }
    }
    Mesh shelf = Facets(rings, Up * size.y, stone, top);
    // What grows on it hangs over the edge, and boulders lean against its front and sides.
    const std::vector<vec3>& edge = rings.back();
    for (size_t i = 0; i < edge.size(); ++i) {
        const vec3 from = edge[i], to = edge[(i + 1) % edge.size()];
        const vec3 out = normalize((from + to) * vec3(1, 0, 1));
        if (out.z > .4f) continue;
        for (const float part : {.17f, .5f, .83f})
            shelf += Ball(mix(from, to, part) - Up * .08f, {.26f, Among(.1f, .19f), .2f},
                          Rgb(top) * Among(.8f, .98f), 6);
        const vec3 boulder = vec3(.5f, .55f, .36f) * Among(.7f, 1.15f);
        shelf += Rock(boulder, stone, top).Moved(from * vec3(1.04f, 0, 1.04f));
    }
    return shelf;
}

Mesh CaveMouth(int stone, int moss) {
    Mesh mouth =
        Rock({2, 2.5f, 1}, stone, moss) + Disc({.8f, 1.1f}, 0x0c1426, 0x1c2c44, 20).Moved({0, .7f, -1.1f});
    for (int i = 0; i <= 8; ++i) {
        // Nine stones span half a turn, just outside the disc's radii of .8 and 1.1, to cover its
        // rim.
        const vec2 edge = Round(i / 16.f) * vec2(.9f, 1.2f);
        mouth += Ball({edge.x, .7f + edge.y, -1.05f}, vec3(.28f, .24f, .3f) * Among(.85f, 1.15f),
                      mix(Rgb(stone), Rgb(moss), i % 3 ? 0.f : .8f) * Among(.9f, 1.05f), 6);
    }
    return mouth + Rock({.7f, .9f, .6f}, stone, moss).Moved({-1.3f, 0, -.8f}) +
           Rock({.8f, .6f, .6f}, stone, moss).Moved({1.4f, 0, -.8f});
}

Mesh Toadstool(int cap) {
    Mesh mesh = Horn({}, {.05f, .2f, 0}, {0, .4f, 0}, {.09f, .06f}, 0xf6ead0, 6, 3);
    mesh += Lathe({{0, .36f}, {.3f, .35f}, {.25f, .47f}, {.13f, .55f}, {0, .57f}}, cap, 10).Smoothed();
    const Mesh spot = Disc(vec2(.04f), Ivory, Ivory, 6);
    // Five spots stand 72 degrees apart. The upper row starts at 54 instead of 18, half a step on,
    // so its spots fall between these.
    mesh += spot.Turned({25, 0, 0}).Moved({0, .415f, -.275f}).Turned({0, 18, 0}).Circled(5);
    return mesh + spot.Turned({58, 0, 0}).Moved({0, .517f, -.19f}).Turned({0, 54, 0}).Circled(5);
}

Mesh Crystals(int color) {
    Mesh all;
    for (int i = 0; i < 5; ++i) {
        const vec3 top = Up * (i ? Among(.4f, .75f) : 1.1f);
        Mesh one;
        for (int side = 0; side < 5; ++side) {
            const vec3 a = OnGround(Round(side / 5.f)), b = OnGround(Round((side + 1) / 5.f));
            const vec3 shade = Rgb(color) * (.7f + .09f * side);
            one += Triangle(a * .08f, b * .08f, a * .15f + top, a, shade);
            one += Triangle(b * .08f, b * .15f + top, a * .15f + top, a, shade);
            one += Triangle(a * .15f + top, b * .15f + top, top * 1.3f, a + top, mix(shade, vec3(1), .5f));
        }
        // The tall middle crystal leans 5 degrees. The other four lean 34 and are a quarter turn
        // apart.
        all += one.Turned({i ? 34 : 5, i * 90 + 30, 0});
    }
    return all;
}

Mesh FallenLog() {
    const vec3 left(-1.1f, .24f, 0), right(1.1f, .24f, 0), further(.01f, 0, 0);
    const Mesh log = Rod(left, right, .28f, Bark, 9) +
                     Rod(left - further, right + further, .21f, 0xe8c890, 9) +
                     Spike({.3f, .4f, 0}, {.55f, .85f, .1f}, .09f, Bark);
    return log + Ball({-.3f, .46f, 0}, {.45f, .1f, .2f}, 0x6fb850, 8) +
           Toadstool(0xf08a4a).Scaled(.45f).Moved({-.7f, .48f, 0});
}

Mesh Ribs() {
    Mesh ribs;
    for (int i = 0; i < 5; ++i) {
        const Mesh rib =
            Horn({1.7f, -.4f, 0}, {2.7f, 2.6f, 0}, {.35f, 3.7f, 0}, {.24f, .04f}, 0xf4ecd8, 7, 8);
        // Scaling about the origin, before the move, keeps the feet in the ground while the pairs
        // shrink from 1 to .72.
        ribs += rib.WithMirrorImage().Scaled(1 - i * .07f).Moved({i * .4f, 0, i * 1.5f});
    }
    return ribs;
}

}
