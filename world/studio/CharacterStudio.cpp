/*
 * Starts assets and master data for a scene that runs without the game, tells listeners when they
 * are ready, and aims, shows and photographs with a close-up camera. The ready state is shared by
 * the whole program until a reset clears it.
 */
#include "world/studio/CharacterStudio.h"

#include "assets/AssetSystem.h"
#include "data/masterdata/MasterDataTable.h"
#include "foundation/Reset.h"
#include "platform/drawing/Graphics.h"
#include "platform/drawing/pictures/PictureFile.h"
#include "platform/scene/ComponentFields.h"

namespace World {

COMPONENT(CharacterStudioInitializer);
COMPONENT(CloseUpManager);

namespace {

bool s_initialized = false;
Event<> s_initializationCompleted;
const Foundation::OnReset s_reset([] { s_initialized = false; });

}

bool CharacterStudioInitializer::IsInitialized() { return s_initialized; }

Subscription CharacterStudioInitializer::OnInitializationCompleted(Delegate<void()> listener) {
    if (!s_initialized) return s_initializationCompleted.Add(std::move(listener));
    listener();
    return {};
}

Routine<> CharacterStudioInitializer::Initialize() {
    Foundation::AssetSystem::SetInstanceProvider(std::make_shared<Foundation::PooledInstanceProvider>(3));
    co_await Foundation::AssetSystem::InitializeAsync();
    co_await Data::MasterDataTable::Initialize();
    s_initialized = true;
    // The flag is set first, so a listener that subscribes from within this call runs at once and
    // is not lost to the Clear below.
    s_initializationCompleted.RaiseSafely();
    s_initializationCompleted.Clear();
}

void CloseUpManager::FocusCamera(float pitch, float yaw, float y, float distance, const SceneObject& target) {
    SceneObject& camera = _camera->Object();
    camera.SetWorldEuler({pitch, yaw, 0});
    // Steps back along the new view direction, so the turn has to come first. With y 1.5 and
    // distance 2 the camera stands 2 away from the point 1.5 above the target.
    camera.SetWorldPosition(target.WorldPosition() + glm::vec3(0, y, 0) - camera.Forward() * distance);
}

void CloseUpManager::SetVisible(bool value) {
    _closeUpObject->SetActive(value);
    SetEnabled(value);
}

Result<> CloseUpManager::SaveAsPng(const std::string& path) const {
    const Graphics::UseTarget target(_camera->target.get());
    return WritePng(path, Graphics::ReadPixels());
}

}
