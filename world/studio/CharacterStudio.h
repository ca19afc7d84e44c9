#pragma once

#include <string>

#include "platform/core/Event.h"
#include "platform/core/Result.h"
#include "platform/drawing/Camera.h"

// For a scene in which characters are photographed outside the game.
namespace World {

using namespace Platform;

// Loads what the game's start would have loaded. Nothing uses it yet.
class CharacterStudioInitializer final : public Component {
  public:
    static bool IsInitialized();
    // Called once; at once where all is loaded already.
    static Subscription OnInitializationCompleted(Delegate<void()> listener);

    void OnStart() override { Start(Initialize()); }

  private:
    Routine<> Initialize();
};

// Nothing uses it yet.
class CloseUpManager final : public Component {
  public:
    // Looks from this far at the point so high above the target. Angles are degrees.
    void FocusCamera(float pitch, float yaw, float y, float distance, const SceneObject& target);
    void SetBackgroundColor(const Color& color) { _camera->background = color; }
    void SetVisible(bool value);
    // What the camera has drawn last.
    Result<> SaveAsPng(const std::string& path) const;

    FIELDS(_closeUpObject, _camera);

  private:
    Ref<SceneObject> _closeUpObject;
    Ref<Camera> _camera;
};

}
