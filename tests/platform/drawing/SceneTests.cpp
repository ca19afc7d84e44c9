/*
 * Builds a small scene in code, renders it once and compares it with a stored picture. A camera
 * looks down on a tiled ground where a figure made of stretched balls stands, its arms turned by
 * bones. Mesh, bones, materials and the global light and fog colours have to be in place before
 * the camera renders, as the picture is taken from that single pass. Scenes and graphics are reset
 * at the end, so that nothing is left for other tests.
 */
#include <cmath>
#include <glm/gtc/matrix_transform.hpp>
#include <gtest/gtest.h>

#include "platform/drawing/Camera.h"
#include "platform/drawing/Graphics.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/drawing/materials/Shader.h"
#include "platform/frame/Loop.h"
#include "platform/scene/Scene.h"
#include "tests/Pictures.h"

using namespace Platform;

namespace {

// The shader must exist, since finding an unknown one gives null.
std::shared_ptr<Material> Look(const char* shader) {
    return std::make_shared<Material>(Shader::Find(shader), shader);
}

// A ball stretched from one place to another, moved by one bone.
void AddLimb(Mesh& mesh, int bone, glm::vec3 from, glm::vec3 to, float radius) {
    constexpr int around = 12, along = 8;
    const glm::vec3 middle = (from + to) * 0.5f;
    // The ball reaches past both places by its radius. The trunk from 0.9 to 1.35 with radius 0.22
    // has its middle at 1.125 and a half of 0.445, so it spans 0.68 to 1.57.
    const float half = glm::distance(from, to) / 2 + radius;
    // The two places must differ and must not lie along z from each other, or a vector of length
    // zero would be normalized here.
    const glm::vec3 axis = glm::normalize(to - from),
                    side = glm::normalize(glm::cross(axis, glm::vec3(0, 0, 1)));
    const glm::vec3 front = glm::cross(side, axis);
    // Limbs share one mesh, so the corners of this one count from the vertices already there.
    const int first = int(mesh.Vertices.size());
    for (int i = 0; i <= along; ++i)
        for (int j = 0; j <= around; ++j) {
            // Both loops include their last step: 9 rings of 13 vertices. The last vertex of a
            // ring lies on its first but has 1 instead of 0 as its texture coordinate, which
            // closes the seam.
            const float up = float(M_PI) * float(i) / along, turn = 2 * float(M_PI) * float(j) / around;
            const glm::vec3 out = (side * std::cos(turn) + front * std::sin(turn)) * std::sin(up);
            mesh.Vertices.push_back(middle + out * radius - axis * std::cos(up) * half);
            mesh.TexCoords.push_back({float(j) / around, float(i) / along});
            mesh.BoneWeights.push_back({{bone, 0, 0, 0}, {1, 0, 0, 0}});
        }
    for (int i = 0; i < along; ++i)
        for (int j = 0; j < around; ++j) {
            const int a = first + i * (around + 1) + j, b = a + around + 1;
            // Two triangles for each tile, where b is the vertex above a, 13 further on. At either
            // end of the ball one of the two shrinks to nothing. The mesh needs a submesh before
            // this runs.
            for (const int corner : {a, b, b + 1, a, b + 1, a + 1}) mesh.SubMeshes.back().push_back(corner);
        }
}

}

TEST(Scene, APosedFigureStandsInTheLightOfItsArea) {
    Loop::ResetForTests();
    Scenes::ResetForTests();
    auto* const camera = Create("Camera")->Add<Camera>();
    camera->target = std::make_shared<RenderTexture>(240, 320, 24);
    camera->background = {0.6f, 0.75f, 0.9f, 1};
    camera->fieldOfView = 40;
    camera->Object().SetLocalPosition({0, 2.2f, -5});
    camera->Object().SetLocalEuler({14, 0, 0});

    const auto ground = std::make_shared<Mesh>();
    ground->Vertices = {{-20, 0, -20}, {-20, 0, 20}, {20, 0, 20}, {20, 0, -20}};
    // The texture repeats 20 times over 40 units, so one of its pixels covers one unit. That needs
    // the wrap set to repeat, and without smoothing the tiles keep hard edges.
    ground->TexCoords = {{0, 0}, {0, 20}, {20, 20}, {20, 0}};
    ground->SubMeshes = {{0, 1, 2, 0, 2, 3}};
    ground->RecalculateBounds();
    ground->RecalculateNormals();
    auto* const floor = Create("Ground")->Add<MeshRenderer>();
    floor->mesh = ground;
    const auto grass = Look("Tovanel/Scenery");
    const std::vector<uint8_t> tiles{90,  140, 70, 255, 110, 160, 85, 255,
                                     110, 160, 85, 255, 90,  140, 70, 255};
    grass->SetMainTexture(std::make_shared<Texture>(2, 2, tiles));
    grass->MainTexture()->SetWrap(Wrap::Repeat);
    grass->MainTexture()->SetSmooth(false);
    floor->SharedMaterials = {grass};

    const auto body = std::make_shared<Mesh>();
    body->SubMeshes.resize(1);
    AddLimb(*body, 0, {0, 0.9f, 0}, {0, 1.35f, 0}, 0.22f);
    AddLimb(*body, 0, {-0.12f, 0.1f, 0}, {-0.12f, 0.8f, 0}, 0.1f);
    AddLimb(*body, 0, {0.12f, 0.1f, 0}, {0.12f, 0.8f, 0}, 0.1f);
    AddLimb(*body, 0, {0, 1.8f, 0}, {0, 1.85f, 0}, 0.2f);
    AddLimb(*body, 1, {0.3f, 1.4f, 0}, {0.85f, 1.4f, 0}, 0.08f);
    AddLimb(*body, 2, {-0.3f, 1.4f, 0}, {-0.85f, 1.4f, 0}, 0.08f);
    const glm::vec3 joints[] = {{0, 1, 0}, {0.25f, 1.4f, 0}, {-0.25f, 1.4f, 0}};
    // Takes a vertex from the figure's space into that of its bone at rest. Moving is enough
    // because the bones are not yet turned there.
    for (const glm::vec3& joint : joints) body->BindPoses.push_back(glm::translate(glm::mat4(1), -joint));
    body->RecalculateBounds();
    body->RecalculateNormals();
    SceneObject* const figure = Create("Figure");
    auto* const renderer = figure->Add<SkinnedMeshRenderer>();
    renderer->mesh = body;
    renderer->SharedMaterials = {Look("Tovanel/Unit")};
    // The same joints in the same order as the bind poses, since a vertex names its bone and its
    // bind pose by one index.
    for (const glm::vec3& joint : joints) {
        SceneObject* const bone = Create("Bone", figure);
        bone->SetLocalPosition(joint);
        renderer->bones.push_back(*bone);
    }
    // Turned only after the bind poses were fixed, so the arms leave their rest. They point in
    // opposite directions, so turning the same way raises one and lowers the other.
    renderer->bones[1]->SetLocalEuler({0, 0, 60});
    renderer->bones[2]->SetLocalEuler({0, 0, 40});
    figure->SetLocalEuler({0, 30, 0});

    PropertyBlock block;
    block.SetColor(Id("_OutlineColor"), {0.1f, 0.05f, 0, 1});
    block.SetFloat(Id("_OutlineThickness"), 0.02f);
    renderer->SetBlock(block);
    Graphics::SetAmbientColor({0.45f, 0.45f, 0.5f, 1});
    Graphics::SetGlobalColor("tovanel_SunColor", {0.6f, 0.55f, 0.45f, 1});
    // Taken from the camera so that fog and background stay one colour when either is changed.
    Graphics::SetGlobalColor("tovanel_FogColorEnd", camera->background);
    Graphics::SetGlobalVector("tovanel_FogParams", {1 / 24.0f, 0, 0, 0});

    camera->RenderOnce();
    // Rendering goes to the camera's target, but reading takes the active one.
    Graphics::SetActiveTarget(camera->target.get());
    ExpectPicture(Graphics::ReadPixels(), "figure");
    Graphics::SetActiveTarget(nullptr);
    Scenes::ResetForTests();
    Graphics::ResetForTests();
}
