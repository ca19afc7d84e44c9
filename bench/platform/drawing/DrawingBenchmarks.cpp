/*
 * Measures the processor's share of drawing at two levels: a single draw list of flat elements,
 * and whole frames with a hundred skinned figures. Both build their content before the timed loop,
 * so textures, meshes and objects are not part of the result. The draw list runs once untouched
 * and once refilled in each round, and the difference is the price of rebuilding it.
 */
#include <benchmark/benchmark.h>
#include <glm/gtc/matrix_transform.hpp>

#include "platform/drawing/Camera.h"
#include "platform/drawing/DrawList.h"
#include "platform/drawing/Graphics.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/drawing/materials/Shader.h"
#include "platform/scene/Scene.h"

// Run with GALLIUM_NOOP=1: without a graphics card the rasteriser would be all that is measured.

using namespace Platform;

namespace {

// 300 elements: panels, icons of 60 pictures, and texts of 20 letters.
void Fill(DrawList& list, const std::vector<std::shared_ptr<Texture>>& icons,
          const std::shared_ptr<Texture>& letters) {
    std::vector<DrawList::Vertex> text(80);
    for (int i = 0; i < 100; ++i) {
        // Four columns, 260 apart, in rows 70 apart: i = 5 lands at x = 260, y = 70. Panels of 250
        // x 64 therefore never overlap.
        const float x = float(i % 4) * 260, y = float(i / 4) * 70;
        list.AddRect({x, y, 250, 64}, {0.2f, 0.2f, 0.3f, 1}, {});
        // With 60 icons the pictures repeat only after 60 panels, so neighbours never share a
        // texture and cannot be joined on that account.
        list.AddRect({x + 4, y + 4, 56, 56}, Color(1), {.Picture = icons[size_t(i) % icons.size()]});
        for (size_t j = 0; j < text.size(); ++j)
            text[j].Position = {x + 60 + float(j / 4) * 9, y + 20 + float(j % 2) * 9, 0};
        list.AddQuads(text, {.Picture = letters});
    }
}

void CanvasOf300(benchmark::State& state, bool changes) {
    std::vector<std::shared_ptr<Texture>> icons;
    for (int i = 0; i < 60; ++i) icons.push_back(std::make_shared<Texture>(8, 8));
    const auto letters = std::make_shared<Texture>(8, 8);
    DrawList list;
    Fill(list, icons, letters);
    for (auto _ : state) {
        if (changes) {
            // Without clearing, the list would grow by another 300 elements in each round.
            list.Clear();
            Fill(list, icons, letters);
        }
        list.Draw();
    }
    state.counters["draw calls"] = list.DrawCalls();
}
BENCHMARK_CAPTURE(CanvasOf300, still, false)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(CanvasOf300, changing, true)->Unit(benchmark::kMicrosecond);

// Five parts each, four materials, thirty bones that all move.
void HundredCharacters(benchmark::State& state) {
    Scenes::ResetForTests();
    auto* const camera = Create("Camera")->Add<Camera>();
    camera->Object().SetLocalPosition({0, 0, -30});
    std::vector<SceneObject*> figures;
    for (int i = 0; i < 100; ++i) {
        const auto mesh = std::make_shared<Mesh>();
        for (int v = 0; v < 1500; ++v) mesh->Vertices.push_back({float(v % 3), float(v % 7), float(v % 5)});
        mesh->BoneWeights.resize(mesh->Vertices.size());
        mesh->BindPoses.resize(48);
        mesh->SubMeshes.resize(5);
        // Each part has 600 indices, which is 200 triangles. The highest index is 599 * 2 = 1198,
        // inside the 1500 vertices.
        for (auto& part : mesh->SubMeshes)
            for (int v = 0; v < 600; ++v) part.push_back(v * 2);
        mesh->RecalculateBounds();
        SceneObject* const figure = Create("Figure");
        figure->SetLocalPosition({float(i % 10) - 5, float(i / 10) - 5, 0});
        auto* const body = figure->Add<SkinnedMeshRenderer>();
        body->mesh = mesh;
        for (const char* shader :
             {"Tovanel/Unit Hair", "Tovanel/Unit", "Tovanel/Unit Eyes", "Tovanel/Unit Mouth", "Tovanel/Unit"})
            body->SharedMaterials.push_back(std::make_shared<Material>(Shader::Find(shader)));
        SceneObject* parent = figure;
        for (int b = 0; b < 30; ++b) {
            // Bones 0, 6, 12, 18 and 24 hang from the figure and the others from the bone before
            // them, which gives five chains of six.
            parent = Create("Bone", b % 6 ? parent : figure);
            body->bones.push_back(*parent);
        }
        PropertyBlock block;
        for (const char* name : {"_EyeColor", "_EyeHighlights", "_HairBase", "_HairHighlights", "_SkinBase",
                                 "_SkinMarks", "_OutlineColor", "_OutlineThickness"})
            block.SetColor(Id(name), Color(0.5f));
        body->SetBlock(block);
        figures.push_back(figure);
    }
    // One frame ahead of the clock, so that work done only at the first drawing is not counted.
    Graphics::DrawFrame();
    for (auto _ : state) {
        // The bones are all descendants of the figure, so turning it alone changes the world
        // transform of each bone, and no frame can reuse the poses of the last.
        for (SceneObject* figure : figures) figure->SetLocalEuler({0, figure->LocalEuler().y + 1, 0});
        Graphics::DrawFrame();
    }
    Scenes::ResetForTests();
}
BENCHMARK(HundredCharacters)->Unit(benchmark::kMicrosecond);

}
