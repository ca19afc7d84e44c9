/*
 * Registers, while statics are being built, the shaders that draw whole pictures and those that
 * draw canvases. No pass brings a vertex text, so Shader::Compiled gives each the usual one, which
 * hands v_TexCoord and v_Color to the fragment texts. None culls or writes depth; the picture
 * shaders also skip the depth test, while the canvas shaders blend by alpha.
 */
#include "platform/drawing/materials/Shader.h"

// Shaders for whole pictures and for canvases.
namespace Platform {

namespace {

constexpr PassState ReplacePass{.Culling = Cull::None, .DepthTest = false, .DepthWrite = false};
constexpr PassState CoverPass{.Blending = Blend::Alpha, .Culling = Cull::None, .DepthWrite = false};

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

constexpr char s_copyColorText[] = R"(
uniform sampler2D _MainTex;
void main() { o_Color = vec4(texture(_MainTex, v_TexCoord).rgb, 1.0); }
)";

// The control's parts: how far to tint, how far to grey, how much lighter.
constexpr char s_colorShiftText[] = R"(
uniform sampler2D _MainTex;
uniform vec4 _ColorShiftColor;
uniform vec4 _ColorShiftControl;
void main() {
    o_Color = texture(_MainTex, v_TexCoord);
    float light = dot(o_Color.rgb, vec3(0.299, 0.587, 0.114));
    vec3 shifted = mix(o_Color.rgb, vec3(light), _ColorShiftControl.y);
    shifted = mix(shifted, light * 2.0 * _ColorShiftColor.rgb, _ColorShiftControl.x * _ColorShiftColor.a);
    o_Color.rgb = clamp(shifted + _ColorShiftControl.z, 0.0, 1.0);
}
)";

// Nine looks on a line, each between two pixels.
constexpr char s_blurText[] = R"(
uniform sampler2D _MainTex;
vec4 Blur(vec2 direction) {
    vec2 step = direction / vec2(textureSize(_MainTex, 0));
    vec4 sum = texture(_MainTex, v_TexCoord) * 0.18;
    sum += (texture(_MainTex, v_TexCoord + step * 1.5) + texture(_MainTex, v_TexCoord - step * 1.5)) * 0.16;
    sum += (texture(_MainTex, v_TexCoord + step * 3.5) + texture(_MainTex, v_TexCoord - step * 3.5)) * 0.12;
    sum += (texture(_MainTex, v_TexCoord + step * 5.5) + texture(_MainTex, v_TexCoord - step * 5.5)) * 0.08;
    sum += (texture(_MainTex, v_TexCoord + step * 7.5) + texture(_MainTex, v_TexCoord - step * 7.5)) * 0.05;
    return sum;
}
)";
// Declares no _MainTex, so it has to stand behind s_blurText, though it never calls Blur. A power
// of 0 keeps the colours, 1 leaves only _BlendColor.
constexpr char s_blurTintText[] = R"(
uniform vec4 _BlendColor;
uniform float _BlendPower;
void main() {
    o_Color = texture(_MainTex, v_TexCoord);
    o_Color = vec4(mix(o_Color.rgb, _BlendColor.rgb, _BlendPower), 1.0);
}
)";

// Without a texture the corner's colour stands alone, as if multiplied by white. _MipBias is added
// to the mip level that the device picks: above 0 blurs, below 0 sharpens.
constexpr char s_canvasText[] = R"(
uniform sampler2D _MainTex;
uniform float _GrayScale;
uniform float _MipBias;
void main() {
    o_Color = v_Color;
#ifndef UNTEXTURED
    o_Color *= texture(_MainTex, v_TexCoord, _MipBias);
#endif
#ifdef GREYED
    o_Color.rgb = mix(o_Color.rgb, vec3(dot(o_Color.rgb, vec3(0.299, 0.587, 0.114))), _GrayScale);
#endif
}
)";

// A picture that fades towards its edges; the shift runs from 0, all gone, to 1, all there.
constexpr char s_vignetteText[] = R"(
uniform sampler2D _MainTex;
uniform float _AlphaShift;
void main() {
    o_Color = texture(_MainTex, v_TexCoord) * v_Color;
    float fromMiddle = length(v_TexCoord - 0.5) * 1.4143;
    o_Color.a *= smoothstep(0.0, 0.4, _AlphaShift * 1.4 - fromMiddle);
}
)";

// What is darkened steps back into a blue shade, where it can still be made out.
constexpr char s_shadedText[] = R"(
uniform sampler2D _MainTex;
void main() {
    vec3 light = mix(vec3(0.58, 0.6, 0.74), vec3(1.0), v_Color.rgb);
    o_Color = texture(_MainTex, v_TexCoord) * vec4(light, v_Color.a);
}
)";

// Zeros blended by alpha leave the colour beneath as it is; what counts is which pixels survive
// the discard. Alphas of 0.1 and 0.05 give 0.005, and the pixel is dropped.
constexpr char s_maskText[] = R"(
uniform sampler2D _MainTex;
void main() {
    if (texture(_MainTex, v_TexCoord).a * v_Color.a < 0.01) discard;
    o_Color = vec4(0.0);
}
)";

// A pass for each part of a character's texture. It draws the part into its cell of the whole and leaves the
// rest as it was.
constexpr char s_partText[] = R"(
uniform sampler2D _MainTex;
uniform sampler2D _Texture;
uniform float u_Pass;
const vec4 Cells[6] = vec4[6](vec4(0.0, 0.0, 0.25, 0.5),      // chest
                              vec4(0.25, 0.0, 0.25, 0.5),     // pants
                              vec4(0.5, 0.0, 0.25, 0.5),      // arms
                              vec4(0.5, 0.5, 0.25, 0.5),      // boots
                              vec4(0.75, 0.75, 0.25, 0.25),   // face
                              vec4(0.0, 0.5, 0.25, 0.5));     // hair
void main() {
    vec4 cell = Cells[int(u_Pass)];
    vec2 place = (v_TexCoord - cell.xy) / cell.zw;
    bool inside = place == clamp(place, 0.0, 1.0);
    o_Color = inside ? texture(_Texture, place) : texture(_MainTex, v_TexCoord);
}
)";

const Shader::Register s_copy({.Name = "Hidden/Copy", .Passes = {{s_copyText, ReplacePass}}});
// Has the same text as Hidden/Copy, so both names share one program.
const Shader::Register s_blit({.Name = "Hidden/Tovanel/Internal-Blit",
                               .Passes = {{s_copyText, ReplacePass}}});
const Shader::Register s_blitColorOnly({
    .Name = "Hidden/Tovanel/Internal-BlitColorOnly",
    .Passes = {{s_copyColorText, ReplacePass}},
});
// Greys first, then tints, then lightens. The tint is scaled by twice the light of the unshifted
// pixel, so at full tint a middle grey of 0.5 becomes exactly _ColorShiftColor. A control of zeros
// changes nothing.
const Shader::Register s_colorShift({
    .Name = "Hidden/Tovanel/Internal-ColorShift",
    .Passes = {{s_colorShiftText, ReplacePass}},
});
const Shader::Register s_localBlur({
    .Name = "Hidden/LocalBlur",
    .Passes = {{s_blurText + std::string("void main() { o_Color = Blur(vec2(1.0, 0.0)); }"), ReplacePass},
               {s_blurText + std::string("void main() { o_Color = Blur(vec2(0.0, 1.0)); }"), ReplacePass},
               {s_blurText + std::string(s_blurTintText), ReplacePass}},
});
// All six passes share one text and differ only in u_Pass, so their number must match Cells. In
// pass 3 the point (0.6, 0.75) becomes (0.4, 0.5) of the part; (0.8, 0.75) becomes 1.2 across,
// lies outside and is copied from _MainTex. Each pass writes the whole picture, so _MainTex must
// hold what the passes before it made.
const Shader::Register s_characterTextures({
    .Name = "Hidden/Tovanel/Internal-CharacterTexturesBuilder",
    .Passes = std::vector<ShaderPass>(6, {s_partText, ReplacePass}),
    .Defaults = {{"_Texture", Color(0, 0, 0, 1)}},
});

// The derivatives tell how far one target pixel reaches in the source. At half size that is two
// source pixels, so the looks lie half a source pixel to each side of the middle.
const Shader::Register s_present({.Name = "Hidden/Present", .Passes = {{s_presentText, ReplacePass}}});
const Shader::Register s_canvas({.Name = "UI/Default",
                                 .Passes = {{s_canvasText, CoverPass}},
                                 .Keywords = {Shader::Untextured},
                                 .Switches = {{"GREYED", "_GrayScale"}}});
// The factor 1.4143 puts the corners at distance 1. A shift of 0.5 shows the picture whole up to
// 0.3 and not at all from 0.7. The default of 1 matters: at zero nothing would be seen.
const Shader::Register s_vignette({
    .Name = "UI/Vignette",
    .Passes = {{s_vignetteText, CoverPass}},
    .Defaults = {{"_AlphaShift", Color(1)}},
});
// A black corner multiplies the picture by (0.58, 0.6, 0.74) instead of by zero; a white one
// leaves it unchanged.
const Shader::Register s_shaded({.Name = "UI/Shaded", .Passes = {{s_shadedText, CoverPass}}});
const Shader::Register s_mask({.Name = "UI/Mask", .Passes = {{s_maskText, CoverPass}}});

}

}
