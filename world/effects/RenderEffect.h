#pragma once

#include <memory>

#include "platform/drawing/Camera.h"
#include "platform/drawing/materials/Material.h"
#include "platform/drawing/pictures/RenderTexture.h"
#include "platform/scene/OptionalRef.h"

namespace World {

using namespace Platform;

// Takes a camera's picture once, through an effect, into a texture of its own.
class RenderEffect : public Component {
  public:
    // None is the main camera.
    OptionalRef<Camera> captureCamera;
    int32_t textureSize = 128;  // pixels across
    // The proportions; those of the screen where either is 0.
    float textureWidth = 1, textureHeight = 1;
    FIELDS(captureCamera, textureSize, textureWidth, textureHeight);

    const std::shared_ptr<RenderTexture>& GetRenderTexture();
    void Capture();
    void Capture(Camera* camera);

    void OnDestroyed() override;

  protected:
    virtual std::shared_ptr<const Shader> GetEffectShader() const = 0;
    // May use up the source.
    virtual void Sample(RenderTexture& source, RenderTexture& destination, Material& material) const = 0;

  private:
    std::shared_ptr<RenderTexture> _renderTexture;
    std::unique_ptr<Material> _effectMaterial;
};

// Blurs and tints.
class LocalBlurEffect final : public RenderEffect {
  public:
    static constexpr const char* ShaderName = "Hidden/LocalBlur";

    Color blendColor{0.75f, 0.75f, 0.75f, 1};
    float blendPower = 0.25f;
    FIELDS_AFTER(RenderEffect, blendColor, blendPower);

  private:
    std::shared_ptr<const Shader> GetEffectShader() const override;
    void Sample(RenderTexture& source, RenderTexture& destination, Material& material) const override;
};

}
