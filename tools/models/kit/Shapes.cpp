/*
 * Builds meshes for plain solids and flat figures from a few numbers. Many lay a grid over u and v
 * with Sheet, which calls back for each vertex and joins the cells; others join a middle to an
 * outline, and Lens and Moon add a mirrored copy as their back. Directions are normalized without
 * a check, so equal points where a direction is needed give normals that are not numbers.
 */
#include "tools/models/kit/Shapes.h"

namespace Models {

// Both counts must be at least 1, since u and v are divided by them. A closed shape has its seam
// twice, at u 0 and at u 1.
Mesh Sheet(int columns, int rows, const std::function<Vertex(float, float)>& vertex) {
    Mesh mesh;
    // Rows come in rising order, which Horn relies on, because it carries a direction from call to
    // call.
    for (int row = 0; row <= rows; ++row)
        for (int column = 0; column <= columns; ++column)
            mesh.Add(vertex(float(column) / columns, float(row) / rows));
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            // With 4 columns, the cell at row 1 and column 2 has near 7 and far 12.
            const uint32_t near = row * (columns + 1) + column, far = near + columns + 1;
            const vec3 front = mesh.Vertices[near].Normal + mesh.Vertices[far + 1].Normal;
            mesh.Join(near, far, far + 1, front);
            mesh.Join(near, far + 1, near + 1, front);
        }
    return mesh;
}

Mesh Triangle(vec3 a, vec3 b, vec3 c, vec3 front, Tone color) {
    vec3 normal = normalize(cross(b - a, c - a));
    if (dot(normal, front) < 0) normal = -normal;
    Mesh mesh;
    for (const vec3& corner : {a, b, c}) mesh.Add(corner, normal, color);
    mesh.Join(0, 1, 2, normal);
    return mesh;
}

Mesh Fan(const std::vector<vec2>& edge, Tone middle, Tone outside) {
    Mesh mesh;
    mesh.Add({}, ToViewer, middle);
    for (const vec2& corner : edge) mesh.Add({corner, 0}, ToViewer, outside);
    // The modulo closes the outline: with 5 corners the last triangle joins 0, 5 and 1.
    for (uint32_t i = 1; i <= edge.size(); ++i) mesh.Join(0, i, i % edge.size() + 1, ToViewer);
    return mesh;
}

Mesh Disc(vec2 radius, Tone middle, Tone outside, int corners) {
    std::vector<vec2> edge;
    for (int i = 0; i < corners; ++i) edge.push_back(Round(float(i) / corners) * radius);
    return Fan(edge, middle, outside);
}

std::vector<vec2> StarEdge(int tips, float outer, float inner) {
    std::vector<vec2> edge;
    // Tips and notches take turns: with 5 tips they lie at .25, .35, .45 of a round and so on.
    for (int i = 0; i < 2 * tips; ++i) edge.push_back(Round(.25f + .5f * i / tips) * (i % 2 ? inner : outer));
    return edge;
}

Mesh Lens(const std::vector<vec2>& edge, vec2 middle, float thickness, Tone color, Tone edgeColor) {
    Mesh half;
    half.Add({middle, -thickness / 2}, ToViewer, color);
    for (size_t i = 0; i < edge.size(); ++i) {
        // The sum of both sides that meet here gives a normal between theirs. Adding the size
        // first keeps the unsigned index from running below 0 at the first corner.
        const vec2 along = normalize(edge[(i + 1) % edge.size()] - edge[i]) +
                           normalize(edge[i] - edge[(i + edge.size() - 1) % edge.size()]);
        vec2 out = normalize(vec2(along.y, -along.x));
        // The outline may run either way round, as the middle decides which side is out.
        if (dot(out, edge[i] - middle) < 0) out = -out;
        half.Add({edge[i], 0}, {out, 0}, edgeColor);
    }
    for (uint32_t i = 1; i <= edge.size(); ++i) half.Join(0, i, i % edge.size() + 1, ToViewer);
    return half + half.Scaled({1, 1, -1});
}

Mesh Moon(float radius, Tone color) {
    const Mesh front = Sheet(16, 4, [=](float u, float v) {
        const float thick = radius * .8f * Wave(u / 2), swell = Wave(v / 2);
        // The arc covers .84 of a round and leaves the rest open between the horns.
        const vec2 out = Round(.25f + mix(.08f, .92f, u));
        return Vertex{{out * (radius - v * thick), -swell * thick * .3f},
                      normalize(vec3(out * (1 - 2 * v), -.2f - swell)),
                      mix(color.Value, vec4(1), .35f * swell)};
    });
    return front + front.Scaled({1, 1, -1});
}

Mesh Ball(vec3 at, vec3 radius, Tone color, int corners) {
    return Sheet(corners, (corners + 1) / 2, [&](float u, float v) {
        const vec2 tilt = Round(v / 2);
        const vec3 out = OnGround(Round(u) * tilt.y, tilt.x);
        // Dividing by the radius keeps the normal square to a stretched ball: with radii 2, 1, 1
        // the direction .7, .7, 0 becomes .35, .7, 0 before it is normalized. No radius may be 0.
        return Vertex{at + out * radius, normalize(out / radius), color.Value};
    });
}

Mesh Box(vec3 foot, vec3 size, Tone color) {
    // A beam has vertices at its two ends alone, so the test at half height darkens the lower
    // corners and the sides fade between.
    return Beam(foot, foot + Up * size.y, {size.x, size.z}, color).Shaded([&](const Vertex& vertex) {
        return vec3(vertex.Color) * (vertex.Place.y < foot.y + size.y / 2 ? vec3(.8f, .78f, .84f) : vec3(1));
    });
}

Mesh Beam(vec3 from, vec3 to, vec2 thickness, Tone color) {
    const vec3 size(thickness.x, distance(from, to), thickness.y);
    Mesh mesh;
    for (int side = 0; side < 6; ++side)
        mesh += Sheet(1, 1, [&](float u, float v) {
            vec3 corner, normal;
            // Half of side is the axis and its remainder the end: side 3 is the top, where y is 1.
            corner[side / 2] = side % 2;
            corner[(side / 2 + 1) % 3] = u;
            corner[(side / 2 + 2) % 3] = v;
            normal[side / 2] = side % 2 ? 1 : -1;
            return Vertex{(corner - vec3(.5f, 0, .5f)) * size, normal, color.Value};
        });
    return mesh.Turned(quat(Up, normalize(to - from))).Moved(from);
}

Mesh Horn(vec3 from, vec3 bend, vec3 to, vec2 radii, Tone color, int corners, int steps) {
    vec3 side = normalize(cross(to - from, vec3(.31f, .12f, .94f)));
    return Sheet(corners, steps, [&](float u, float t) {
        const vec3 way = normalize(mix(bend - from, to - bend, t)), other = normalize(cross(way, side));
        // Turns the last side just enough to stand square to the way, so that the rings don't
        // twist against each other. Within a row it stays as it is.
        side = cross(other, way);
        const vec3 out = side * Round(u).x + other * Round(u).y;
        const vec3 middle = mix(mix(from, bend, t), mix(bend, to, t), t);
        // The radius lags behind t: halfway along, .375 of its change is done.
        return Vertex{middle + out * mix(radii.x, radii.y, t * (.5f + .5f * t)), out,
                      color.Value * vec4(vec3(.82f + .18f * t), 1)};
    });
}

Mesh Rod(vec3 from, vec3 to, float radius, Tone color, int corners) {
    const float high = distance(from, to);
    const Mesh upright = Lathe({{0, 0}, {radius, 0}, {radius, high}, {0, high}}, color, corners);
    return upright.Turned(quat(Up, normalize(to - from))).Moved(from);
}

Mesh Spike(vec3 from, vec3 to, float radius, Tone color) {
    return Horn(from, (from + to) / 2.f, to, {radius, .002f}, color, 5, 2);
}

Mesh Lathe(const std::vector<vec2>& rings, Tone color, int corners) {
    Mesh mesh;
    for (size_t i = 0; i + 1 < rings.size(); ++i) {
        // The normal is this direction turned by a quarter, so rings from the top down would face
        // inwards. Each step is a sheet of its own, which keeps the edge between two steps hard.
        const vec2 way = normalize(rings[i + 1] - rings[i]);
        mesh += Sheet(corners, 1, [&](float u, float v) {
            const vec2 ring = mix(rings[i], rings[i + 1], v);
            return Vertex{OnGround(Round(u) * ring.x, ring.y), OnGround(Round(u) * way.y, -way.x),
                          color.Value};
        });
    }
    return mesh;
}

Mesh Hoop(float radius, float thickness, Tone color, int corners) {
    return Sheet(corners, 5, [&](float u, float v) {
        const vec3 out = OnGround(Round(u) * Round(v).x, Round(v).y);
        return Vertex{OnGround(Round(u) * radius) + out * thickness, out, color.Value};
    });
}

}
