/*
 * Registers the shaders that copy, present, tint and mask, each with a texture as its source.
 * Those for whole pictures use s_replace and overwrite the target without regard to depth. Those
 * for canvases use s_cover, which blends and still tests depth but does not write it.
 */
#include "platform/drawing/Shader.h"

// Shaders for whole pictures and for canvases.
namespace Platform {

namespace {

constexpr PassState s_replace{.Culling = Cull::None, .DepthTest = false, .DepthWrite = false};
constexpr PassState s_cover{.Blending = Blend::Alpha, .Culling = Cull::None, .DepthWrite = false};

constexpr char s_copyText[] = R"(
uniform sampler2D _MainTex;
void main() { o_Color = texture(_MainTex, v_TexCoord); }
)";

// Windows are mostly smaller than the surface: four looks a pixel keep text whole.
constexpr char s_presentText[] = R"(
uniform sampler2D _MainTex;
void main() {
    vec2 step = 0.25 * vec2(dFdx(v_TexCoord.x), dFdy(v_TexCoord.y));
    o_Color = 0.25 * (texture(_MainTex, v_TexCoord + step) + texture(_MainTex, v_TexCoord - step) +
                      texture(_MainTex, v_TexCoord + vec2(step.x, -step.y)) +
                      texture(_MainTex, v_TexCoord + vec2(-step.x, step.y)));
    o_Color.a = 1.0;
}
)";

// The weights sum to 1, so white stays white; pure red becomes a grey of 0.299 when _GrayScale is
// 1.
constexpr char s_canvasText[] = R"(
uniform sampler2D _MainTex;
uniform float _GrayScale;
void main() {
    o_Color = texture(_MainTex, v_TexCoord) * v_Color;
    o_Color.rgb = mix(o_Color.rgb, vec3(dot(o_Color.rgb, vec3(0.299, 0.587, 0.114))), _GrayScale);
}
)";

// Blending in a clear pixel changes no colour: what counts is which pixels outlast the discard.
constexpr char s_maskText[] = R"(
uniform sampler2D _MainTex;
void main() {
    if (texture(_MainTex, v_TexCoord).a * v_Color.a < 0.01) discard;
    o_Color = vec4(0.0);
}
)";

const Shader::Register s_copy({.Name = "Hidden/Copy", .Passes = {{s_copyText, s_replace}}});
// The derivatives tell how far one target pixel reaches in the texture, so its four looks lie a
// quarter of a pixel off the centre.
const Shader::Register s_present({.Name = "Hidden/Present", .Passes = {{s_presentText, s_replace}}});
const Shader::Register s_canvas({.Name = "UI/Default", .Passes = {{s_canvasText, s_cover}}});
const Shader::Register s_mask({.Name = "UI/Mask", .Passes = {{s_maskText, s_cover}}});

}

}
