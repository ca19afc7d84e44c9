/*
 * Turns the look of a unit into shader properties in a block. MaterialProperties empties the block
 * and then writes the optional parts that are set, followed by the colours and textures of face,
 * hair and skin. Dissolve only adds its own values, so it can also fill a block by itself.
 */
#include "world/views/materials/MaterialProperties.h"

#include "platform/drawing/materials/PropertyBlock.h"
#include "platform/frame/Clock.h"
#include "world/views/materials/Uniforms.h"

namespace World {

void Dissolve::WriteTo(PropertyBlock& block) const {
    block.SetTexture(Uniforms::DissolveTex, Texture);
    block.SetColor(Uniforms::DissolveColor, Color);
    // The last component is the start of the dissolve, so each further write starts it anew.
    block.SetVector(Uniforms::DissolveArgs, {Cutoff, Speed, Scale, Clock::SinceSceneLoad()});
}

void MaterialProperties::WriteTo(PropertyBlock& block) const {
    // Has to come first: an outline or hit colour that is no longer set would otherwise stay in
    // the block.
    block.Clear();
    if (Outline) {
        block.SetColor(Uniforms::OutlineColor, Outline->Color);
        block.SetFloat(Uniforms::OutlineThickness, Outline->Thickness);
    }
    if (HitColor) block.SetColor(Uniforms::HitColor, *HitColor);
    if (Dissolve) Dissolve->WriteTo(block);
    if (DitherAlpha) block.SetFloat(Uniforms::DitherAlpha, *DitherAlpha);
    block.SetColor(Uniforms::EyeColor0, EyeColor0);
    block.SetColor(Uniforms::EyeColor1, EyeColor1);
    block.SetColor(Uniforms::HairColor0, HairColor0);
    block.SetColor(Uniforms::HairColor1, HairColor1);
    block.SetColor(Uniforms::SkinColor0, SkinColor0);
    block.SetColor(Uniforms::SkinColor1, SkinColor1);
    block.SetTexture(Uniforms::LeftEyeTex, LeftEyeTex);
    block.SetTexture(Uniforms::RightEyeTex, RightEyeTex);
    block.SetTexture(Uniforms::MouthTex, MouthTex);
}

}
