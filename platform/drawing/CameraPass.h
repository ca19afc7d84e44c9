#pragma once

#include <glm/mat4x4.hpp>
#include <span>
#include <vector>

#include "platform/drawing/View.h"

namespace Platform {

class Camera;
class Drawable;
class DrawList;
class Material;
class Mesh;
class PropertyBlock;

// X-rays show what stands behind something by more than this, so that no unit hides itself.
inline constexpr float BodyThickness = 1.5f;

// One camera drawing once: it finds what is in view when it is made, and draws it when it is asked to.
class CameraPass {
  public:
    explicit CameraPass(Camera& camera);
    // Leaves out what would be seen only above this height of the view, from 0 to 1.
    void Draw(float height = 1);

    // What must stand before anything is drawn: layout, texts.
    static void PrepareAll();

    // For Drawable::Draw.
    const Camera& From() const { return _camera; }
    const Platform::View& View() const { return _view; }

    // Takes what has no triangles of its own on the device, in places of the world. Neighbours that look
    // alike become one call.
    DrawList& Loose();
    void Draw(Mesh& mesh, int subMesh, const Material& look, const PropertyBlock* block,
              const glm::mat4& place, bool skinned = false);
    // To be called before drawing in any other way.
    void DrawLoose(const PropertyBlock* block = nullptr);

  private:
    struct Part {
        int Layer, Order;
        int64_t Distance;
        const Material* Look;
        Drawable* Who;  // none for a mesh that the camera was given for this frame
        int Index;
        bool SeeThrough;
        bool IsUnit;
        bool IsDrawn = false;
    };

    void Find();
    void AddParts();
    int64_t ReachOfDetails() const;
    void Sort();
    void SortByTree(std::span<Part> parts);
    void Clear();
    void DrawStillScenery();
    void DrawPart(const Part& part);

    Camera& _camera;
    Platform::View _view;
    std::vector<Drawable*> _seen;
    std::vector<Part> _parts;
    bool _drawsDetails = true;  // of the part that is being drawn
};

}
