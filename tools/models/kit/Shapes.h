#pragma once

#include "tools/models/kit/Mesh.h"

// The simple shapes that everything is made of.
namespace Models {

// Asks for the vertex at u and v from 0 to 1. It faces where the normals point.
Mesh Sheet(int columns, int rows, const std::function<Vertex(float u, float v)>& vertex);
Mesh Triangle(vec3 a, vec3 b, vec3 c, vec3 front, Tone color);
// A flat figure that faces the viewer, in one colour at the origin and another at its edge.
Mesh Fan(const std::vector<vec2>& edge, Tone middle, Tone outside);
Mesh Disc(vec2 radius, Tone middle, Tone outside, int corners = 12);
std::vector<vec2> StarEdge(int tips, float outer, float inner);
// The same figure with a thickness at its middle, sharp at the edge: a blade, a leaf, a star.
Mesh Lens(const std::vector<vec2>& edge, vec2 middle, float thickness, Tone color, Tone edgeColor);

// A crescent with its horns up, as thick as a lens.
Mesh Moon(float radius, Tone color);

Mesh Ball(vec3 at, vec3 radius, Tone color, int corners = 10);
inline Mesh Ball(vec3 at, float radius, Tone color, int corners = 10) {
    return Ball(at, vec3(radius), color, corners);
}
// It stands on this point, and is darker down there.
Mesh Box(vec3 foot, vec3 size, Tone color);
Mesh Beam(vec3 from, vec3 to, vec2 thickness, Tone color);
// A tube that bends towards a point on its way, while its radius changes.
Mesh Horn(vec3 from, vec3 bend, vec3 to, vec2 radii, Tone color, int corners = 7, int steps = 5);
Mesh Rod(vec3 from, vec3 to, float radius, Tone color, int corners = 6);
Mesh Spike(vec3 from, vec3 to, float radius, Tone color);
// Turned about the vertical: the radius and the height of each ring, from the bottom up.
Mesh Lathe(const std::vector<vec2>& rings, Tone color, int corners = 12);
// Around the vertical.
Mesh Hoop(float radius, float thickness, Tone color, int corners = 14);

}
