#pragma once

#include <glm/vec2.hpp>
#include <memory>
#include <vector>

#include "platform/core/Enum.h"
#include "platform/core/Fields.h"
#include "platform/core/Ray.h"
#include "platform/drawing/Drawable.h"
#include "platform/scene/OptionalRef.h"

namespace Platform {

class Camera;
class CanvasTree;

// Overlay: over all that cameras draw, a unit of its world being a pixel. Camera: over the whole view of one
// camera. World: where its object stands.
ENUM(CanvasMode, (Overlay, 0), (Camera, 1), (World, 2));

// Shows the rectangles below it. Switched off it shows none and takes no touches, but all below goes on
// running. A canvas below another is a part of it, unless it sorts on its own.
class Canvas final : public Drawable {
  public:
    static constexpr int Order = -999;

    Canvas();
    ~Canvas() override;

    CanvasMode Mode() const { return _mode; }
    void SetMode(CanvasMode mode);
    // The one that draws it; of a world canvas the one through which it is touched. A canvas in the mode
    // Camera that has none is an overlay.
    Platform::Camera* GetCamera() const { return _camera.Get(); }
    void SetCamera(Platform::Camera* camera);

    // Whether no other canvas is above.
    bool IsRoot() const { return !Above(); }
    // The mode, camera and scale of a canvas below another are those of its root.
    const Canvas& Root() const;

    bool sortsAlone = false;

    // Pixels of the screen in a unit of the canvas.
    float PixelsPerUnit() const;

    bool IsOverlay() const;
    // Through which camera to look for what is on it: none for an overlay.
    Platform::Camera* TouchCamera() const;

    // For Rectangle: a root that covers the screen or a camera's view has its size from there.
    bool FillsScreen() const { return _mode != CanvasMode::World && IsRoot(); }
    glm::vec2 ScreenArea() const;

    // For the frame.
    static void FollowAll();
    static void DrawOverlays();
    // All that draw for themselves and can be seen, the lowest first.
    static std::vector<Canvas*> Shown();
    // Whoever follows it holds it meanwhile: one who is told of a new size may hide the canvas.
    std::shared_ptr<CanvasTree> Tree();

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnParentChanged() override { Fit(); }
    void OnAnimated() override { Fit(); }

    // Drawable
    bool IsFor(const Platform::Camera& camera) const override;
    Bounds3 WorldBounds() const override;
    int PartCount() const override;
    const Material* PartLook(int) const override { return nullptr; }
    Rect Covers(const Platform::View& view) const override;
    void Draw(int part, CameraPass& pass) override;

    FIELDS(_mode, _camera, _planeDistance, _pixelsPerUnit, sortsAlone, sortingLayer, sortingOrder);

  private:
    const Canvas* Above() const;
    // Draws for itself.
    bool StandsAlone() const { return sortsAlone || IsRoot(); }
    bool IsShown() const;
    glm::vec2 PixelSize() const;
    static bool FollowOnce();
    // Puts a root before its camera.
    void Fit();

    CanvasMode _mode = CanvasMode::Overlay;
    OptionalRef<Platform::Camera> _camera;
    float _planeDistance = 100;
    // How finely texts of a world canvas are drawn.
    float _pixelsPerUnit = 1;
    glm::vec2 _fitted{};
    std::shared_ptr<CanvasTree> _tree;
};

// Gives the canvas beside it the scale at which the whole of this area is in view.
class CanvasScaler final : public Component {
  public:
    glm::vec2 reference{1080, 1920};
    FIELDS(reference);

    float ScaleFor(const glm::vec2& pixels) const;
};

}
