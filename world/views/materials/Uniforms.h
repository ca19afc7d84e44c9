/*
 * Looks up the integer id of each shader property once, at static initialization, so that callers
 * hand over a number instead of a string. The quoted names are the link to the shaders: change one
 * on one side only and the value no longer reaches its property.
 */
#pragma once

#include "platform/core/Id.h"

// The properties that views hand to the shaders.
namespace World::Uniforms {

inline const int32_t DissolveColor = Platform::Id("_DissolveColor");
inline const int32_t DissolveArgs = Platform::Id("_DissolveArgs");
inline const int32_t DissolveTex = Platform::Id("_DissolveTex");
inline const int32_t DitherAlpha = Platform::Id("_DitherAlpha");
// The numbered pairs follow the order here, not the shader's spelling: 0 is the main color, 1 the
// highlights or, for skin, the marks.
inline const int32_t EyeColor0 = Platform::Id("_EyeColor");
inline const int32_t EyeColor1 = Platform::Id("_EyeHighlights");
inline const int32_t HairColor0 = Platform::Id("_HairBase");
inline const int32_t HairColor1 = Platform::Id("_HairHighlights");
inline const int32_t SkinColor0 = Platform::Id("_SkinBase");
inline const int32_t SkinColor1 = Platform::Id("_SkinMarks");
inline const int32_t HitColor = Platform::Id("_HitColor");
inline const int32_t LeftEyeTex = Platform::Id("_LeftEyeTex");
inline const int32_t RightEyeTex = Platform::Id("_RightEyeTex");
inline const int32_t MouthTex = Platform::Id("_MouthTex");
inline const int32_t OutlineColor = Platform::Id("_OutlineColor");
inline const int32_t OutlineThickness = Platform::Id("_OutlineThickness");
inline const int32_t OverlayColor = Platform::Id("_OverlayColor");
inline const int32_t OverlayTex = Platform::Id("_OverlayTex");
inline const int32_t OverlaySpeed = Platform::Id("_OverlaySpeed");
inline const int32_t OverlayScale = Platform::Id("_OverlayScale");
inline const int32_t UVTransforms = Platform::Id("__uv_transforms");

// Stays text, since it is a keyword and not a property with an id.
inline constexpr const char* DissolveKeyword = "_DISSOLVE_ON";

}
