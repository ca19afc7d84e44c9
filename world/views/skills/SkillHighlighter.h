#pragma once

#include "platform/scene/Layers.h"
#include "world/views/ViewTypes.h"

namespace Platform {
class Camera;
class MeshRenderer;
class Texture;
}

namespace World {

// Puts a picture in place of the scenery for a moment. It has a camera of its own, which draws the mesh below
// it before the main one draws. Nothing uses it yet.
class SkillHighlighter : public Component {
  public:
    static constexpr uint32_t RenderCameraMask =
        ~(Layers::Mask(Layers::Terrain) | Layers::Mask(Layers::Background) | Layers::Mask(Layers::Unit));

    // The one made last.
    static SkillHighlighter* Get();

    void Run(float duration, std::shared_ptr<Texture> texture);
    void SetTexture(std::shared_ptr<Texture> texture);

    void OnCreated() override;
    void OnStart() override;
    void OnDisabled() override { _highlight.Stop(); }

  private:
    Routine<> Highlight(float duration);

    Ref<Camera> _highlighterCamera, _mainCamera;
    Ref<MeshRenderer> _renderer;
    RoutineSlot _highlight;
};

}
