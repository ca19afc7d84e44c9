#include "tools/sheets/Showroom.h"

#include "data/masterdata/Areas.h"
#include "data/masterdata/MasterDataTable.h"
#include "foundation/Reset.h"
#include "platform/drawing/Graphics.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/frame/Loop.h"

namespace Sheets {

using namespace Foundation;

namespace {

constexpr double Frame = 1.0 / 30;
constexpr float Tilt = 13;

}

Showroom::Showroom() {
    ResetForTests();
    Finish(AssetSystem::InitializeAsync(InitializationMode::BuiltInOnly));
    Finish(Data::MasterDataTable::Initialize());
    _camera = Create("Camera")->Add<Camera>();
    _camera->background = {0.8f, 0.86f, 0.9f, 1};
    _camera->isMain = true;
}

Showroom::~Showroom() { ResetForTests(); }

void Showroom::Finish(const OperationHandle& operation) {
    for (int frame = 0; frame < 10'000 && !operation.IsCompleted(); ++frame) Loop::Step(0);
    if (operation.IsValid() && operation.Status() != AsyncOperationStatus::Succeeded)
        throw Error(operation.DebugName() + " has failed: " + Describe(operation.Exception()));
}

void Showroom::EnterArea(int32_t id) {
    if (_area.IsValid()) Finish(AssetSystem::UnloadScenesAsync(_area.Result()));
    const auto& paths = Data::MasterDataTable::Get()->AreaTable->FindOrDefault(id).ScenePaths;
    _area = Finished(AssetSystem::LoadScenesAsync(paths, LoadMode::Add));
    Loop::Step(0);
}

void Showroom::Pass(double seconds) {
    for (; seconds > Frame / 2; seconds -= Frame) Loop::Step(Frame);
}

void Showroom::Follow(const glm::vec3& hero) {
    _camera->fieldOfView = 50;
    _camera->Object().SetLocalEuler({Tilt, 0, 0});
    _camera->Object().SetLocalPosition(hero + glm::vec3(0, 3.7f, -9.6f));
}

void Showroom::CloseUp(const glm::vec3& middle, float height) {
    constexpr float distance = 10;
    SceneObject& eye = _camera->Object();
    _camera->fieldOfView = glm::degrees(2 * std::atan(height / 2 / distance));
    eye.SetLocalEuler({Tilt, 0, 0});
    eye.SetLocalPosition(middle - eye.Forward() * distance);
}

Picture Showroom::Shoot(int width, int height) {
    _camera->target = std::make_shared<RenderTexture>(width, height, 24);
    _camera->RenderOnce();
    const Graphics::UseTarget use(_camera->target.get());
    return Graphics::ReadPixels();
}

size_t Showroom::TrianglesInView() {
    _camera->target = nullptr;
    // What was in view is remembered for a frame.
    Pass(3 * Frame);
    size_t corners = 0;
    for (Drawable* drawable : Drawable::All()) {
        const auto* const renderer = ComponentAs<MeshRenderer>(drawable);
        if (!renderer || !renderer->IsVisible()) continue;
        for (const auto& part : renderer->mesh->SubMeshes) corners += part.size();
    }
    return corners / 3;
}
}
