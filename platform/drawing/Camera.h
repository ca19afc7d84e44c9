#pragma once

#include <memory>
#include <vector>

#include "platform/core/Color.h"
#include "platform/core/Enum.h"
#include "platform/core/Fields.h"
#include "platform/core/Ray.h"
#include "platform/drawing/View.h"
#include "platform/drawing/pictures/RenderTexture.h"
#include "platform/scene/Asset.h"
#include "platform/scene/Component.h"

namespace Platform {

class Material;
class Mesh;
class Shader;

// What a camera does to its target before it draws.
ENUM(CameraClear, (Color, 0), (Depth, 1), (Nothing, 2));

// Draws what stands before it, along its own z, onto the screen or into a texture. Places on the screen are
// pixels from its lower left corner.
class Camera : public Component {
  public:
    // Lower depths draw first.
    float depth = 0;
    uint32_t cullingMask = 0xffffffff;
    CameraClear clear = CameraClear::Color;
    Color background{0, 0, 0, 1};
    bool orthographic = false;
    float fieldOfView = 60;  // degrees from bottom to top
    float halfHeight = 5;    // of what an orthographic one sees, in the world
    float nearest = 0.3f, farthest = 1000;
    bool isMain = false;
    // The finished picture goes through these, one after the other.
    std::vector<Asset<Material>> imagePasses;
    FIELDS(depth, cullingMask, clear, background, orthographic, fieldOfView, halfHeight, nearest, farthest,
           isMain, imagePasses);

    // None is the screen.
    std::shared_ptr<RenderTexture> target;

    // The enabled camera marked as main, if there is one.
    static Camera* Main();
    // Enabled cameras, the first to draw in front.
    static std::vector<Camera*> All();
    // Takes over every setting except the mark.
    void CopyFrom(const Camera& other);

    int PixelWidth() const;
    int PixelHeight() const;
    float Aspect() const { return float(PixelWidth()) / float(PixelHeight()); }

    // z is the distance in front, negative behind. A viewport runs from 0 to 1.
    glm::vec3 ToScreen(const glm::vec3& world) const;
    glm::vec3 ToViewport(const glm::vec3& world) const;
    glm::vec3 ToWorld(const glm::vec2& screen, float z) const;
    Platform::Ray Ray(const glm::vec2& screen) const;
    Platform::View View() const;

    // Draws now, also when it is switched off, with places, layout and texts as they stand.
    void RenderOnce();

    // In this frame only, and by this camera only.
    void DrawMesh(std::shared_ptr<Mesh> mesh, const glm::mat4& place,
                  std::shared_ptr<const Material> material, int layer = 0, int subMesh = 0);

    // Draws only what has a shader with the same value of this tag, and draws it with this shader.
    void SetReplacement(std::shared_ptr<const Shader> shader, std::string tag);

    void OnEnabled() override;
    void OnDisabled() override;

  private:
    friend class CameraPass;

    struct Loose {
        std::shared_ptr<Mesh> What;
        std::shared_ptr<const Material> Look;
        glm::mat4 Place;
        int Layer, SubMesh;
    };
    std::vector<Loose> _meshes;
    int64_t _meshesFrame = -1;
    std::shared_ptr<const Shader> _replacement;
    std::string _replacementTag;
};

}
