/*
 * Builds the meadow as five meshes, one for each kind of surface, and puts them into a ModelFile.
 * HeightAt is the one source of the ground's height: sheets, rocks, crates, fence and trees ask
 * it, so a change there moves them together. Shapes are gathered first, at their final places, and
 * then each mesh is written with its own picture, material and node. The painters work from noise,
 * and those of the two sheets use Endless because their pictures repeat.
 */
#include <cmath>
#include <random>

#include "tools/models/Models.h"
#include "tools/models/Shape.h"

// A clearing with a path, and things in the way: rocks, crates, a fence and trees.
namespace Models {

using namespace Platform;

namespace {

constexpr float HalfWidth = 24, Front = -6, Back = 14;

// The path winds around z = 0.5 by up to 1.2 either way.
float PathAt(float x) { return 1.2f * std::sin(x * 0.22f) + 0.5f; }

// It rises behind the path, where nobody walks.
float HeightAt(float x, float z) {
    // The square lets the slope begin level at z = 6. At z = 10 it is 0.05 * 16 = 0.8, times 0.7
    // or more with the noise.
    const float behind = std::max(0.0f, z - 6);
    return 0.05f * behind * behind * (0.7f + 0.6f * Noise({x * 0.12f, z * 0.2f})) +
           0.12f * std::max(0.0f, Noise({x * 0.3f, z * 0.3f}) - 0.5f);
}

// A sheet over the ground; the picture repeats every so many units.
void AddSheet(Mesh& mesh, glm::vec2 from, glm::vec2 to, glm::vec2 cell, float repeat, float above,
              const std::function<float(float)>& bend) {
    // The cast drops a fraction, so a sheet consists of whole cells. The ground is 48 / 0.8 = 60
    // columns by 25 rows. Counting corners from first allows a mesh that already has vertices.
    const int columns = int((to.x - from.x) / cell.x), rows = int((to.y - from.y) / cell.y),
              first = int(mesh.Vertices.size());
    mesh.SubMeshes.resize(1);
    for (int i = 0; i <= rows; ++i)
        for (int j = 0; j <= columns; ++j) {
            const float x = from.x + float(j) * cell.x, z = from.y + float(i) * cell.y + bend(x);
            mesh.Vertices.push_back({x, HeightAt(x, z) + above, z});
            // The difference in height over 0.2 units, which is why the normal has 0.2 as its y.
            // It is taken from the ground alone, so a sheet lying above is lit like the ground
            // beneath it.
            const auto slope = [&](float dx, float dz) {
                return HeightAt(x + dx, z + dz) - HeightAt(x - dx, z - dz);
            };
            mesh.Normals.push_back(glm::normalize(glm::vec3(-slope(0.1f, 0), 0.2f, -slope(0, 0.1f))));
            // A raised sheet stretches the picture once across its width, so that the borders
            // PaintPath fades lie along its sides. The ground repeats it both ways.
            mesh.TexCoords.push_back(
                {x / repeat, repeat > 0 && above > 0 ? float(i) / float(rows) : z / repeat});
        }
    for (int i = 0; i < rows; ++i)
        for (int j = 0; j < columns; ++j) {
            // Each row has columns + 1 vertices, so b is the neighbour of a in the next row. Both
            // triangles go round in the same direction.
            const int a = first + i * (columns + 1) + j, b = a + columns + 1;
            for (const int corner : {a, b, b + 1, a, b + 1, a + 1}) mesh.SubMeshes[0].push_back(corner);
        }
}

void AddRock(Mesh& mesh, float x, float z, float size) {
    const size_t first = mesh.Vertices.size();
    AddBall(mesh, {x, HeightAt(x, z) + size * 0.25f, z}, glm::vec3(1, 0.7f, 0.85f) * size, 0);
    // Starts at this rock's own vertices, since the mesh may hold earlier ones. The shift depends
    // on place and normal alone, so vertices that share both stay together. Dividing by size makes
    // the bumps grow with the rock.
    for (size_t i = first; i < mesh.Vertices.size(); ++i) {
        const glm::vec3 at = mesh.Vertices[i];
        mesh.Vertices[i] += mesh.Normals[i] * size * 0.5f *
                            (Noise({at.x * 2.1f / size + at.y, at.z * 2.1f / size + at.y}) - 0.5f);
    }
}

Tube Trunk(float x, float z, float height) {
    const float y = HeightAt(x, z);
    // Rings go from the top down. The last is wider and 0.1 below the ground, so no gap shows on a
    // slope, and the middle one is moved aside for a slight bend.
    return {.Rings = {{{x, y + height, z}, {0.12f, 0.12f}},
                      {{x + 0.08f, y + height * 0.5f, z}, {0.17f, 0.17f}},
                      {{x, y + 0.25f, z}, {0.22f, 0.22f}},
                      {{x, y - 0.1f, z}, {0.4f, 0.38f}}},
            .Corners = 10};
}

// The same at both edges, so that the picture can repeat.
float Endless(const glm::vec2& at, const glm::vec2& cells) {
    // Blends the noise with copies of itself moved by one picture. At x = 0 only the left value
    // counts, at x = 1 only the right, and both then read the noise at the same point; y works
    // alike.
    const auto noise = [&](float x, float y) { return Noise((at + glm::vec2(x, y)) * cells + 50.0f); };
    const float left = noise(0, 0) * (1 - at.y) + noise(0, -1) * at.y;
    const float right = noise(-1, 0) * (1 - at.y) + noise(-1, -1) * at.y;
    return left * (1 - at.x) + right * at.x;
}

Color PaintGrass(glm::vec2 at) {
    const float patches = Endless(at, {5, 5}), blades = Endless(at, {90, 30});
    return Over(Color(0.34f, 0.57f, 0.25f, 1), Color(0.52f, 0.72f, 0.33f, 1), 0.6f * patches + 0.4f * blades);
}

Color PaintPath(glm::vec2 at) {
    // Alpha grows from the borders and the noise frays it. At y = 0.1 with a noise of 0.6 it is
    // 0.6; on the border itself something shows only where the noise is above 0.6.
    const float edge = std::min(at.y, 1 - at.y) * 6 + 1.2f * (Endless(at, {9, 4}) - 0.6f);
    const float pebbles = 0.5f * Endless(at, {50, 24}) + 0.5f * Endless(at, {12, 6});
    Color color = Over(Color(0.7f, 0.56f, 0.38f, 1), Color(0.86f, 0.74f, 0.55f, 1), pebbles);
    color.a = std::clamp(edge, 0.0f, 1.0f);
    return color;
}

Color PaintStone(glm::vec2 at) {
    return Over(Color(0.5f, 0.52f, 0.56f, 1), Color(0.7f, 0.71f, 0.7f, 1), Noise(at * glm::vec2(14, 9)));
}

Color PaintWood(glm::vec2 at) {
    // Four planks across. The value is 0 in the middle of a plank and 0.5 at a joint, where it
    // passes 0.47 and turns dark.
    const float plank = std::abs(at.x * 4 - std::floor(at.x * 4) - 0.5f);
    const Color wood =
        Over(Color(0.5f, 0.34f, 0.2f, 1), Color(0.68f, 0.49f, 0.3f, 1), Noise(at * glm::vec2(40, 4)));
    return Over(wood, Color(0.3f, 0.2f, 0.13f, 1), Inside(0.47f - plank, 0.04f));
}

Color PaintLeaves(glm::vec2 at) {
    return Over(Color(0.2f, 0.43f, 0.22f, 1), Color(0.48f, 0.68f, 0.3f, 1),
                0.6f * at.y + 0.4f * Noise(at * glm::vec2(30, 22)));
}

}

ModelFile MakeMeadow() {
    Mesh ground, path, rocks, wood, leaves;
    AddSheet(ground, {-HalfWidth, Front}, {HalfWidth, Back}, {0.8f, 0.8f}, 4, 0, [](float) { return 0.0f; });
    // Slightly above the ground, as two surfaces at one height would flicker through each other.
    AddSheet(path, {-HalfWidth, -0.9f}, {HalfWidth, 0.9f}, {0.5f, 0.3f}, 4, 0.015f, &PathAt);

    for (const auto& [x, z, size] : {std::tuple(-9.5f, 3.6f, 0.8f),
                                     {-8.6f, 4.3f, 0.5f},
                                     {3.4f, 3.9f, 1.0f},
                                     {14.5f, -2.6f, 0.7f},
                                     {-16.0f, -2.2f, 0.6f}})
        AddRock(rocks, x, z, size);
    for (const auto& [x, z, turn] :
         {std::tuple(6.2f, 4.2f, 12.0f), {7.1f, 4.5f, -20.0f}, {6.6f, 5.1f, 40.0f}})
        AddBox(wood, {x, HeightAt(x, z), z}, {0.75f, 0.75f, 0.75f}, turn);
    for (float x = -6; x <= 1; x += 1.4f) {
        AddBox(wood, {x, HeightAt(x, 5.2f) - 0.1f, 5.2f}, {0.13f, 0.95f, 0.13f});
        if (x < 0.5f)
            for (const float y : {0.35f, 0.65f})
                AddBox(wood, {x + 0.7f, HeightAt(x + 0.7f, 5.2f) + y, 5.2f}, {1.5f, 0.1f, 0.05f});
    }
    // A fixed seed gives the same trees on each run. The order of the calls to next matters too:
    // another call, or one fewer, changes the trees after it.
    std::minstd_rand random(7);
    const auto next = [&] { return float(random() % 1000) / 1000; };
    for (int i = 0; i < 15; ++i) {
        // Trees 1, 5, 9 and 13 stand nearer, at 6.5, and take no random number for z.
        const float x = -21 + 3 * float(i) + next(), z = i % 4 == 1 ? 6.5f : 8.5f + 3 * next(),
                    height = 2.2f + next(), y = HeightAt(x, z) + height;
        Add(wood, Trunk(x, z, height));
        // Offsets from the top of the trunk, with the radius in w.
        for (const glm::vec4& ball :
             {glm::vec4(0, 0.4f, 0, 1.15f), glm::vec4(-0.75f, 0, -0.2f, 0.8f),
              glm::vec4(0.8f, 0.05f, -0.1f, 0.85f), glm::vec4(0.1f, 1.15f, 0.1f, 0.8f)})
            AddBall(leaves, glm::vec3(x, y, z) + glm::vec3(ball), glm::vec3(1, 0.85f, 1) * ball.w, 0);
    }

    ModelFile file;
    const auto add = [&](const char* name, Mesh& mesh, int width, Color (*paint)(glm::vec2),
                         Json extras = nullptr) {
        mesh.Name = name;
        // Nothing here has bones, and with an empty list AddMesh writes no joints or weights.
        mesh.BoneWeights.clear();
        const int picture = file.AddPicture(mesh.Name, Paint(width, width, paint));
        // Each step needs the index from the one before: picture, material, mesh, node. The node
        // is at zero because the vertices are already in place.
        file.AddNode(mesh.Name, -1, {0, 0, 0},
                     file.AddMesh(mesh, {file.AddMaterial(mesh.Name, picture, std::move(extras))}));
    };
    add("Ground", ground, 256, &PaintGrass);
    // This picture has see-through borders, so its material asks for blending.
    add("Path", path, 128, &PaintPath, {{"values", {{"_BlendMode", 2}}}});
    add("Rocks", rocks, 64, &PaintStone);
    add("Wood", wood, 64, &PaintWood);
    add("Leaves", leaves, 64, &PaintLeaves);
    return file;
}

}
