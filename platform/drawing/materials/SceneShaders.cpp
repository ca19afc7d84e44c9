#include "platform/drawing/CameraPass.h"
#include "platform/drawing/SceneLight.h"
#include "platform/drawing/materials/Shader.h"

// Shaders for what stands in the world, but not for units, which have a file of their own.
namespace Platform {

namespace {

// The colour of the whole is worked into that of the corners.
constexpr char s_tintedVertex[] = R"(
uniform vec4 _Color;
void main() {
    Place(WorldPosition());
    v_Color *= _Color;
}
)";

constexpr char s_plainText[] = R"(
uniform sampler2D _MainTex;
void main() {
    o_Color = texture(_MainTex, v_TexCoord) * v_Color;
    if (o_Color.a < 0.01) discard;
}
)";

// Ground, walls and what else an area is built of, in the area's light. Of what is not see-through, pixels
// with little alpha are holes. The area's shadows fall only on what is _Shadowed, or a tree would darken its
// own crown.
constexpr char s_sceneryVertex[] = R"(
uniform vec4 _Color;
uniform float _BlendMode;
uniform float _Shadowed;
out float v_ToSun;
out vec3 v_IntoFog;
flat out float v_FogBegins;
flat out vec4 v_FogStart;
flat out vec4 v_FogEnd;
flat out float v_LeastAlpha;
flat out float v_Shadowed;
void main() {
    vec3 position = WorldPosition();
    v_ToSun = dot(LitNormal(), ToSun);
    PlaceInArea(position);
    v_Color *= _Color;
    // Its length is taken at every pixel: one triangle may reach from the viewer's feet into the fog.
    v_IntoFog = (position - u_Eye) * tovanel_FogParams.x;
    v_FogBegins = tovanel_FogParams.y;
    v_FogStart = tovanel_FogColorStart;
    v_FogEnd = tovanel_FogColorEnd;
    v_LeastAlpha = _BlendMode == 2.0 ? 0.01 : 0.5;
    v_Shadowed = _Shadowed;
}
)";
constexpr char s_sceneryText[] = R"(
in float v_ToSun;
in vec3 v_IntoFog;
flat in float v_FogBegins;
flat in vec4 v_FogStart;
flat in vec4 v_FogEnd;
flat in float v_LeastAlpha;
#ifdef SHADOWED
flat in float v_Shadowed;
#else
const float v_Shadowed = 0.0;
#endif
uniform sampler2D _MainTex;
void main() {
    o_Color = MAIN_TEXEL * v_Color;
#ifndef SOLID
    if (o_Color.a < v_LeastAlpha) discard;
#endif
    o_Color.rgb *= Light(v_ToSun, vec2(-0.1, 0.55), v_Shadowed);
    vec4 fog = Fog(length(v_IntoFog) + v_FogBegins, v_FogStart, v_FogEnd);
    o_Color.rgb = mix(o_Color.rgb, fog.rgb, fog.a);
}
)";

constexpr char s_backgroundText[] = R"(
uniform sampler2D _MainTex;
#ifdef CORRECTED
uniform vec4 _BlendColor;
uniform vec4 _ColorCorrectionParameters;
#endif
void main() {
    o_Color = MAIN_TEXEL * v_Color;
#ifndef SOLID
    if (o_Color.a < 0.01) discard;
#endif
#ifdef CORRECTED
    o_Color.rgb = pow(max(o_Color.rgb, 0.0001), _ColorCorrectionParameters.xyz);
    o_Color.rgb = mix(o_Color.rgb, _BlendColor.rgb, _ColorCorrectionParameters.w);
#endif
}
)";

// A picture on an effect's mesh, whose texture coordinates move.
constexpr char s_effectVertex[] = R"(
uniform mat4 _uv_transforms[2];
uniform vec4 _Color;
void main() {
    Place(WorldPosition());
    v_Color *= _Color;
    v_TexCoord = (_uv_transforms[0] * vec4(a_TexCoord, 0.0, 1.0)).xy;
    v_TexCoord2 = (_uv_transforms[1] * vec4(a_TexCoord2, 0.0, 1.0)).xy;
}
)";
constexpr char s_effectText[] = R"(
uniform sampler2D _MainTex;
uniform sampler2D _MaskTex;
void main() {
    o_Color = texture(_MainTex, v_TexCoord) * v_Color;
    o_Color.a *= texture(_MaskTex, v_TexCoord2).a;
}
)";

// Drawn as if it stood nearer.
const std::string s_xRayVertex = "const float Nearer = " + std::to_string(BodyThickness) + R"(;
uniform vec4 _XRayColor;
void main() {
    vec3 place = WorldPosition();
    Place(place + normalize(u_Eye - place) * Nearer);
    v_Color = vec4(_XRayColor.rgb, 1.0);
}
)";
// Half of the pixels: where limbs lie over one another the silhouette stays even.
constexpr char s_xRayText[] = R"(
void main() {
    ivec2 place = ivec2(gl_FragCoord.xy);
    if (((place.x + place.y) & 1) == 0) discard;
    o_Color = v_Color;
}
)";

constexpr PassState EffectPass{.Blending = Blend::Alpha, .Culling = Cull::None, .DepthWrite = false};
constexpr PassState GlowPass{.Blending = Blend::Add, .Culling = Cull::None, .DepthWrite = false};

const Shader::Register s_plain({
    .Name = "Plain",
    .Passes = {{.Fragment = s_plainText, .Vertex = s_tintedVertex}},
    .Defaults = {{"_Color", Color(1)}, {"_BlendMode", Color(0)}},
});
const Shader::Register s_scenery({
    .Name = "Tovanel/Scenery",
    .Passes = {{.Fragment = SceneLight + std::string(SceneFog) + s_sceneryText,
                .Vertex = SceneLightVertex + std::string(s_sceneryVertex)}},
    .Defaults = {{"_Color", Color(1)}, {"_AmbientColor", Color(1)}, {"tovanel_Lightmap1", Color(0, 0, 0, 1)}},
    .Keywords = {"TOVANEL_LIGHTMAP0_ON", "TOVANEL_LIGHTMAP1_ON", Shader::Untextured, Shader::Solid},
    .Switches = {{"SHADOWED", "_Shadowed"}},
});
const Shader::Register s_background({
    .Name = "Tovanel/Background",
    .Passes = {{s_backgroundText, EffectPass, s_tintedVertex}},
    .Defaults = {{"_Color", Color(1)},
                 {"_BlendColor", Color(0.5f, 0.5f, 0.5f, 1)},
                 {"_ColorCorrectionParameters", Color(1, 1, 1, 0)}},
    .Keywords = {Shader::Untextured, Shader::Solid},
    .Switches = {{"CORRECTED", "_ColorCorrectionParameters"}},
});
const Shader::Register s_effectBlended({
    .Name = "Tovanel/Effect",
    .Passes = {{s_effectText, EffectPass, s_effectVertex}},
    .Defaults = {{"_Color", Color(1)}},
});
const Shader::Register s_effectAdded({
    .Name = "Tovanel/Effect Glow",
    .Passes = {{s_effectText, GlowPass, s_effectVertex}},
    .Defaults = {{"_Color", Color(1)}},
});
const Shader::Register s_xRay({
    .Name = "Hidden/Tovanel/Internal-XRay",
    .Passes = {{s_xRayText, {.DepthWrite = false, .Behind = true}, s_xRayVertex}},
    .Tag = "XRay",
    .TagValue = "Unit",
});

}

}
