#pragma once

#include <string>
#include <vector>

#include "assets/AssetSystem.h"
#include "platform/drawing/Camera.h"

namespace Sheets {

using namespace Platform;

// The game's art without the game: the built-in content, loaded as the field loads it, before one camera. It
// takes the whole process while it lasts, and steps the loop by hand. What cannot be loaded throws.
class Showroom {
  public:
    Showroom();
    ~Showroom();

    template <class T>
    Asset<T> Load(const std::string& address) {
        return Finished(Foundation::AssetSystem::LoadAssetAsync<T>(address)).Result();
    }
    // A row of AreaTable, in place of the one before.
    void EnterArea(int32_t id);

    void Pass(double seconds);

    // As the field's camera does when the hero stands here.
    void Follow(const glm::vec3& hero);
    // Near enough for this much of the world to fill the picture's height.
    void CloseUp(const glm::vec3& middle, float height);
    Picture Shoot(int width, int height);
    // Of all meshes that a camera of the game's shape would draw from here.
    size_t TrianglesInView();

  private:
    template <class Handle>
    Handle Finished(Handle handle) {
        Finish(handle);
        return handle;
    }
    void Finish(const Foundation::OperationHandle& operation);

    Ref<Camera> _camera;
    Foundation::AssetSystem::SceneListHandle _area;
};

}
