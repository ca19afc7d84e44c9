/*
 * Renders a camera into a borrowed picture and runs that through an effect's material into a
 * texture kept between captures. Capture drives it all: the derived effect supplies the shader,
 * asked for once when the material is first made, and then the passes in Sample. The kept texture
 * is made again only when its size no longer fits the fields or the screen.
 */
#include "world/effects/RenderEffect.h"

#include "platform/core/GiveBack.h"
#include "platform/core/Id.h"
#include "platform/drawing/Graphics.h"
#include "platform/drawing/materials/Shader.h"
#include "platform/scene/ComponentFields.h"
#include "platform/system/Device.h"

namespace World {

COMPONENT(LocalBlurEffect);

namespace {

constexpr int DepthBits = 24;

}

const std::shared_ptr<RenderTexture>& RenderEffect::GetRenderTexture() {
    const float aspect = textureWidth > 0 && textureHeight > 0
                             ? textureHeight / textureWidth
                             : float(Device::ScreenHeight()) / float(Device::ScreenWidth());
    // A size of 128 with proportions 2 to 1 gives 128 by 64; neither side may fall below 1.
    const int width = std::max(textureSize, 1), height = std::max(int(aspect * float(textureSize)), 1);
    if (!_renderTexture || _renderTexture->Width() != width || _renderTexture->Height() != height)
        _renderTexture = std::make_shared<RenderTexture>(width, height, DepthBits);
    return _renderTexture;
}

void RenderEffect::Capture() { Capture(captureCamera ? captureCamera.Get() : Camera::Main()); }

void RenderEffect::Capture(Camera* camera) {
    if (!camera) return;
    if (!_effectMaterial) _effectMaterial = std::make_unique<Material>(GetEffectShader());
    RenderTexture& result = *GetRenderTexture();
    const auto picture = RenderTexture::Borrow(result.Width(), result.Height(), DepthBits);
    {
        // The camera gets its former target back when the block ends, before the effect runs.
        const GiveBack target(
            [camera, former = std::exchange(camera->target, picture)] { camera->target = former; });
        camera->RenderOnce();
    }
    Sample(*picture, result, *_effectMaterial);
}

void RenderEffect::OnDestroyed() {
    // The texture must not stay the active target once it is let go here.
    if (_renderTexture && Graphics::ActiveTarget() == _renderTexture.get())
        Graphics::SetActiveTarget(nullptr);
    _renderTexture = nullptr;
}

std::shared_ptr<const Shader> LocalBlurEffect::GetEffectShader() const { return Shader::Find(ShaderName); }

void LocalBlurEffect::Sample(RenderTexture& source, RenderTexture& destination, Material& material) const {
    material.SetColor(Id("_BlendColor"), blendColor);
    material.SetFloat(Id("_BlendPower"), blendPower);
    // Each pass reads what the one before wrote, so the two textures swap roles; the third pass
    // leaves the result in the destination.
    Graphics::Copy(source, &destination, material, 0);
    Graphics::Copy(destination, &source, material, 1);
    Graphics::Copy(source, &destination, material, 2);
}

}
