/*
 * Turns blobs into a smooth mesh with joint weights, and sets eyes, marks and wings on it. The
 * blobs together define a distance to the skin, negative inside, from which normals, walks to the
 * surface and the mesh are derived. The mesh is cut from a grid; its vertices are pulled onto the
 * skin and take colours and weights from the blobs nearby. In the end skin and hard parts form one
 * piece of the body and the flat spots and webs another, joined by bones and clips.
 */
#include "tools/models/creatures/Clay.h"

#include <algorithm>
#include <utility>

#include "tools/models/kit/Shapes.h"

namespace Models::Creatures {

namespace {

constexpr int Ink = 0x2a1c2c;

template <class F>
void ForEachCell(glm::ivec3 count, F visit) {
    for (int z = 0; z < count.z; ++z)
        for (int y = 0; y < count.y; ++y)
            for (int x = 0; x < count.x; ++x) visit(glm::ivec3(x, y, z));
}

}

// Dividing by Squash makes the shape round again. The smallest Squash then keeps a lump's distance
// from being overstated: a ball of radius 1 squashed to .5 in y gives .5 for {2, 0, 0}, where the
// true distance is 1. Without the From == To case a lump would divide 0 by 0.
float Blob::Distance(vec3 place) const {
    place = (place - From) / Squash;
    const vec3 way = (To - From) / Squash;
    const float along = From == To ? 0 : std::clamp(dot(place, way) / dot(way, way), 0.f, 1.f);
    return (length(place - way * along) - mix(Radii.x, Radii.y, along)) *
           std::min({Squash.x, Squash.y, Squash.z});
}

// Each blob melts into the union of those before it. Where both are equally near, the skin swells
// by a quarter of Melt: two distances of .01 with a Melt of .04 give 0. Melt must be above 0,
// since it is a divisor.
float Creature::Distance(vec3 place) const {
    float nearest = 9;
    for (const Blob& blob : Blobs) {
        const float own = blob.Distance(place),
                    melted = std::max(blob.Melt - std::abs(nearest - own), 0.f) / blob.Melt;
        nearest = std::min(nearest, own) - melted * melted * blob.Melt / 4;
    }
    return nearest;
}

vec3 Creature::Normal(vec3 place) const {
    vec3 slope(1e-8f);
    for (int axis = 0; axis < 3; ++axis) {
        vec3 step;
        step[axis] = Cell * .4f;
        slope[axis] += Distance(place + step) - Distance(place - step);
    }
    return normalize(slope);
}

// The result lies up to one step of .003 outside the skin. A start that is already outside comes
// back unchanged, and way must not be zero.
vec3 Creature::Surface(vec3 inside, vec3 way) const {
    while (Distance(inside) < 0) inside += normalize(way) * .003f;
    return inside;
}

// The disc is shaped in its own plane, where negative z points out of the skin, and then laid onto
// it. The normal here must not point straight up or down, or right would have no length.
void Creature::AddSpot(vec3 at, vec2 shift, vec2 size, float lift, int color, int bone, float roll) {
    const vec3 normal = Normal(at), right = normalize(cross(normal, Up)), up = cross(right, normal);
    Mesh spot = Disc(size, color, color);
    spot.Vertices[0].Place.z = -std::min(size.x, size.y) * .2f;
    Flat += spot.Turned({0, 0, roll}).Moved({shift, -lift - .006f}).On(bone).Changed([&](Vertex& vertex) {
        vertex.Place = at + right * vertex.Place.x + up * vertex.Place.y - normal * vertex.Place.z;
        // Towards the sun: an eye is never in the shade.
        vertex.Normal = normalize(normal + vec3(-.3f, .8f, -.5f));
    });
}

void Creature::AddEyes(vec3 inside, vec3 way, float radius, int iris, bool angry, int bone) {
    for (const float side : {-1, 1}) {
        const vec3 at = Surface(inside, way * vec3(side, 1, 1));
        const auto spot = [&](vec2 shift, vec2 size, float lift, int color, float roll = 0) {
            AddSpot(at, shift * radius, size * radius, lift * radius, color, bone, roll);
        };
        // The layers have growing lifts, so that each lies clear of the one beneath. The white
        // glint is not mirrored and sits on the same side in both eyes, while the brow's tilt is
        // mirrored.
        spot({}, {1.02f, 1.24f}, 0, Ink);
        spot({0, -.14f}, {.8f, .95f}, .12f, iris);
        spot({0, .1f}, {.48f, .7f}, .24f, Ink);
        spot({-.3f, .42f}, {.3f, .3f}, .36f, 0xffffff);
        if (angry) spot({0, 1.1f}, {1.4f, .33f}, .32f, Ink, side * 24);
    }
}

void Creature::AddMark(vec3 inside, vec3 way, vec2 size, int color, int bone, float lift) {
    AddSpot(Surface(inside, way), {}, size, lift, color, bone);
}

void Creature::AddWing(vec3 root, vec3 wrist, std::vector<vec3> tips, int skin, int bones, int bone) {
    Winged = true;
    Places[bone] = root;
    Hard += Horn(root, (root + wrist) / 2.f - Up * .04f, wrist, {.04f, .03f}, bones, 5, 2).On(bone);
    // The root closes the fan as a last tip, so the web reaches the body, but no finger is drawn
    // to it.
    tips.push_back(root - Up * .14f);
    const vec3 normal = normalize(vec3(0, .5f, -1));
    Mesh web;
    const uint32_t hub = web.Add(wrist, normal, Rgb(skin) * .7f);
    for (size_t i = 0; i + 1 < tips.size(); ++i) {
        Hard +=
            Horn(wrist, (wrist + tips[i]) / 2.f + Up * .03f, tips[i], {.028f, .006f}, bones, 4, 2).On(bone);
        // The edge between two tips is drawn in towards the wrist, most in the middle, by .5 * .5
        // * .9 = .225 of the way.
        for (int step = 0; step <= 4; ++step) {
            const float part = step / 4.f;
            const uint32_t corner =
                web.Add(mix(mix(tips[i], tips[i + 1], part), wrist, part * (1 - part) * .9f), normal, skin);
            if (step) web.Join(hub, corner - 1, corner, normal);
        }
    }
    Flat += web.TwoSided().On(bone);
}

Vertex Creature::SkinAt(vec3 place) const {
    // Distance can fall short of the true one on squashed blobs, so the step onto the skin is
    // repeated.
    for (int i = 0; i < 3; ++i) place -= Normal(place) * Distance(place);
    Vertex vertex{place, Normal(place)};
    vec4 sum;
    float pull[Joints] = {};
    // A blob .035 farther off still counts 37% for the joints but only about 1% for the colour, so
    // colours stay crisp while joints bend softly.
    for (const Blob& blob : Blobs) {
        const float away = blob.Distance(place);
        sum += Tone(blob.Color).Value * std::exp(-away / .008f);
        pull[blob.Bone] += std::exp(-away / .035f);
    }
    vec3 color = sum / sum.a;
    for (const Blob& stain : Stains)
        color = mix(Rgb(stain.Color), color, smoothstep(-.02f, .02f, stain.Distance(place)));
    // About 1 over open skin and less in a crease. The colour darkens once the two values add up
    // to less than 1 / .65, about 1.54.
    const auto room = [&](float far) { return Distance(place + vertex.Normal * far) / far; };
    vertex.Color = {
        color * mix(vec3(.62f, .56f, .72f), vec3(1), std::clamp((room(.06f) + room(.16f)) * .65f, 0.f, 1.f)),
        1};
    // Takes the four strongest joints; each is set to 0 once taken, so the next pass finds
    // another.
    for (int i = 0; i < 4; ++i) {
        float* const most = std::ranges::max_element(pull);
        vertex.Bones[i] = uint16_t(most - pull);
        vertex.Weights[i] = std::exchange(*most, 0);
    }
    vertex.Weights /= dot(vertex.Weights, vec4(1));
    return vertex;
}

// Surface nets: a vertex in each cell that the skin crosses, and a quad for each edge of a cell that it
// crosses.
Mesh Creature::Skin() const {
    vec3 low(9), high(-9);
    for (const Blob& blob : Blobs) {
        // The margin keeps the skin off the grid's border even where melting swells it. The quads
        // below reach back one cell on two axes and would otherwise leave the grid.
        const vec3 reach = blob.Squash * std::max(blob.Radii.x, blob.Radii.y) + .1f;
        low = min(low, min(blob.From, blob.To) - reach);
        high = max(high, max(blob.From, blob.To) + reach);
    }
    const glm::ivec3 count = glm::ivec3((high - low) / Cell) + 2;
    const auto index = [&](glm::ivec3 cell) { return (cell.z * count.y + cell.y) * count.x + cell.x; };
    std::vector<bool> inside(count.x * count.y * count.z);
    ForEachCell(count, [&](glm::ivec3 cell) { inside[index(cell)] = Distance(low + vec3(cell) * Cell) < 0; });

    Mesh skin;
    std::vector<int> made(inside.size(), -1);
    const auto vertexIn = [&](glm::ivec3 cell) {
        int& vertex = made[index(cell)];
        if (vertex < 0) vertex = int(skin.Add(SkinAt(low + (vec3(cell) + .5f) * Cell)));
        return uint32_t(vertex);
    };
    // The four cells around an edge give the quad its corners. Which end of the edge is inside
    // decides the winding, so that the faces look outwards.
    ForEachCell(count - 1, [&](glm::ivec3 cell) {
        for (int axis = 0; axis < 3; ++axis) {
            glm::ivec3 along, u, v;
            along[axis] = u[(axis + 1) % 3] = v[(axis + 2) % 3] = 1;
            if (inside[index(cell)] == inside[index(cell + along)]) continue;
            uint32_t quad[] = {vertexIn(cell - u - v), vertexIn(cell - v), vertexIn(cell),
                               vertexIn(cell - u)};
            if (!inside[index(cell)]) std::swap(quad[1], quad[3]);
            for (const int corner : {0, 1, 2, 0, 2, 3}) skin.Corners.push_back(quad[corner]);
        }
    });
    return skin.Simplified(Triangles);
}

Model Creature::Finished() const {
    Model model{.Shown = "Body"};
    // The order must match the joint numbers: the loop below reads Places by the number of bones
    // so far, starting with 4 for Head.
    model.Bones = {{"Root", -1, {}, Bone::Still},
                   {"Stance", Root, {}, Bone::Turns | Bone::Shifts | Bone::Grows},
                   {"Hips", Stance, Places[Trunk]},
                   {"Chest", Trunk, Places[Chest], Bone::Still}};
    for (const char* name : {"Head", "Tail", "L_Hand", "R_Hand", "L_Foot", "R_Foot"})
        model.Bones.push_back({name, Trunk, Places[model.Bones.size()]});
    if (TailEnd != vec3()) {
        // The game lets its z axis follow a weight behind it.
        const vec3 joint = Places[TailJoint], along = normalize(TailEnd - joint);
        model.Bones.push_back({"TailJoint", Tail, joint, Bone::Still, quat(vec3(0, 0, 1), along)});
        model.Bones.push_back({"TailTip", TailJoint, joint, Bone::Still});
    }
    const Mesh skin = Skin();
    model.Meshes["Body"] = {{skin + Hard, {"Skin", Shader::Unit, nullptr, .013f}},
                            {Flat, {"Marks", Shader::Unit}}};
    model.Clips = ClipsOf(*this, model.Bones, skin);
    return model;
}

}
