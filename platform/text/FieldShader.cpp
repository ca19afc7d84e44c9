/*
 * Registers the material that draws letters from distance fields, with their glow, underlay and
 * outline. The vertex stage passes the material's values on unchanged over the glyph, save that
 * the y of the underlay's offset changes its sign. The pixel stage turns the texture's alpha into
 * a depth in ems and lays the parts over each other by comparing that depth with their widths. One
 * sample serves glow, outline and letter; the underlay needs a second one at the shifted place.
 */
#include "platform/drawing/materials/Shader.h"

namespace Platform {

namespace {

// Draws texts from distance fields (Glyphs::Kind::Field, whose sizes stand here as numbers). From the bottom:
// glow, underlay, outline, letter. Widths, offset and softness are parts of the font size, at most a sixth.
// Without a graphics card a pixel reads what the corners hand on far sooner than a value of the material.
constexpr char s_vertex[] = R"(
uniform vec4 _Color;
uniform vec4 _OutlineColor;
uniform float _OutlineWidth;
uniform vec4 _UnderlayColor;
uniform vec4 _UnderlayOffset;
uniform float _UnderlaySoftness;
uniform vec4 _GlowColor;
uniform float _GlowWidth;
uniform float _GrayScale;
flat out vec4 v_Letter;
flat out vec4 v_Outline;
flat out vec4 v_Underlay;
flat out vec4 v_Glow;
flat out vec2 v_UnderlayOffset;
flat out vec4 v_Amounts;
void main() {
    Place(WorldPosition());
    v_Letter = _Color;
    v_Outline = _OutlineColor;
    v_Underlay = _UnderlayColor;
    v_Glow = _GlowColor;
    v_UnderlayOffset = _UnderlayOffset.xy * vec2(1.0, -1.0);
    v_Amounts = vec4(_OutlineWidth, _UnderlaySoftness, _GlowWidth, _GrayScale);
}
)";
// An alpha of 1 is 8 / 48, a sixth of an em inside, so nothing wider can be told from the field.
// `pixel` is one screen pixel in ems: at one texel per pixel 1.414 * 0.7071 / 48, about 0.021,
// which makes edges one pixel soft at this scale. Cover works with colours multiplied by alpha, so
// the end divides by alpha again.
constexpr char s_text[] = R"(
uniform sampler2D _MainTex;
flat in vec4 v_Letter;
flat in vec4 v_Outline;
flat in vec4 v_Underlay;
flat in vec4 v_Glow;
flat in vec2 v_UnderlayOffset;
flat in vec4 v_Amounts;

const float Em = 48.0, Reach = 8.0;

// Ems from the edge, positive inside.
float Depth(vec2 place) { return (texture(_MainTex, place).a - 0.5) * 2.0 * Reach / Em; }

void Cover(vec4 color, float part) {
    float alpha = color.a * clamp(part, 0.0, 1.0);
    o_Color = vec4(color.rgb * alpha, alpha) + o_Color * (1.0 - alpha);
}

void main() {
    vec2 side = vec2(textureSize(_MainTex, 0));
    float pixel = max(length(fwidth(v_TexCoord) * side) * 0.7071 / Em, 0.0001);
    float depth = Depth(v_TexCoord);
    float outlineWidth = v_Amounts.x, softness = v_Amounts.y, glowWidth = v_Amounts.z, grey = v_Amounts.w;
    o_Color = vec4(0.0);
    if (v_Glow.a > 0.0) {
        float near = clamp(1.0 + depth / glowWidth, 0.0, 1.0);
        Cover(v_Glow, near * near);
    }
    if (v_Underlay.a > 0.0) {
        float below = Depth(v_TexCoord - v_UnderlayOffset * Em / side);
        Cover(v_Underlay, (below + outlineWidth) / max(pixel, softness) + 0.5);
    }
    if (v_Outline.a > 0.0) Cover(v_Outline, (depth + outlineWidth) / pixel + 0.5);
    Cover(vec4(v_Color.rgb, 1.0) * v_Letter, depth / pixel + 0.5);
    o_Color = vec4(o_Color.rgb / max(o_Color.a, 0.001), o_Color.a * v_Color.a);
    o_Color.rgb = mix(o_Color.rgb, vec3(dot(o_Color.rgb, vec3(0.299, 0.587, 0.114))), grey);
}
)";

// The glow's 0.16 stays just below the sixth of an em where the field ends; a wider one would not
// have faded to nothing there.
const Shader::Register s_shader({
    .Name = "UI/DistanceField",
    .Passes = {{s_text, {.Blending = Blend::Alpha, .Culling = Cull::None, .DepthWrite = false}, s_vertex}},
    .Defaults = {{"_Color", Color(1)},
                 {"_OutlineWidth", Color(0)},
                 {"_UnderlayOffset", Color(0.04f, -0.04f, 0, 0)},
                 {"_UnderlaySoftness", Color(0.04f)},
                 {"_GlowWidth", Color(0.16f)}},
});

}

}
