#include "platform/drawing/CameraPass.h"
#include "platform/drawing/SceneLight.h"
#include "platform/drawing/materials/Shader.h"

// Shaders for what stands in the world, but not for units, which have a file of their own.
namespace Platform {

namespace {

constexpr char s_plainText[] = R"(
uniform sampler2D _MainTex;
uniform vec4 _Color;
void main() {
    o_Color = texture(_MainTex, v_TexCoord) * v_Color * _Color;
    if (o_Color.a < 0.01) discard;
}
)";

// Ground, walls and what else an area is built of, in the area's light. Of what is not see-through, pixels
// with little alpha are holes. The area's shadows fall only on what is _Shadowed, or a tree would darken its
// own crown.
constexpr char s_sceneryVertex[] = R"(
out float v_ToSun;
out vec3 v_FromEye;
void main() {
    vec3 position = WorldPosition();
    v_ToSun = dot(LitNormal(), ToSun);
    // Its length is taken at every pixel: one triangle may reach from the viewer's feet into the fog.
    v_FromEye = position - u_Eye;
    PlaceInArea(position);
}
)";
constexpr char s_sceneryText[] = R"(
in float v_ToSun;
in vec3 v_FromEye;
uniform sampler2D _MainTex;
uniform vec4 _Color;
uniform float _BlendMode;
#ifdef SHADOWED
uniform float _Shadowed;
#else
const float _Shadowed = 0.0;
#endif
void main() {
    o_Color = MAIN_TEXEL * v_Color * _Color;
    if (o_Color.a < (_BlendMode == 2.0 ? 0.01 : 0.5)) discard;
    o_Color.rgb = InFog(o_Color.rgb * Light(v_ToSun, vec2(-0.1, 0.55), _Shadowed), length(v_FromEye));
}
)";

constexpr char s_backgroundText[] = R"(
uniform sampler2D _MainTex;
uniform vec4 _Color;
uniform vec4 _BlendColor;
uniform vec4 _ColorCorrectionParameters;
void main() {
    o_Color = texture(_MainTex, v_TexCoord) * v_Color * _Color;
    if (o_Color.a < 0.01) discard;
    o_Color.rgb = pow(max(o_Color.rgb, 0.0001), _ColorCorrectionParameters.xyz);
    o_Color.rgb = mix(o_Color.rgb, _BlendColor.rgb, _ColorCorrectionParameters.w);
}
)";

// A picture on an effect's mesh, whose texture coordinates move.
constexpr char s_effectVertex[] = R"(
uniform mat4 _uv_transforms[2];
void main() {
    Place(WorldPosition());
    v_TexCoord = (_uv_transforms[0] * vec4(a_TexCoord, 0.0, 1.0)).xy;
    v_TexCoord2 = (_uv_transforms[1] * vec4(a_TexCoord2, 0.0, 1.0)).xy;
}
)";
constexpr char s_effectText[] = R"(
uniform sampler2D _MainTex;
uniform sampler2D _MaskTex;
uniform vec4 _Color;
void main() {
    o_Color = texture(_MainTex, v_TexCoord) * v_Color * _Color;
    o_Color.a *= texture(_MaskTex, v_TexCoord2).a;
}
)";

// Drawn as if it stood nearer.
const std::string s_xRayVertex = "const float Nearer = " + std::to_string(BodyThickness) + R"(;
void main() {
    vec3 place = WorldPosition();
    Place(place + normalize(u_Eye - place) * Nearer);
}
)";
// Half of the pixels: where limbs lie over one another the silhouette stays even.
constexpr char s_xRayText[] = R"(
uniform vec4 _XRayColor;
void main() {
    ivec2 place = ivec2(gl_FragCoord.xy);
    if (((place.x + place.y) & 1) == 0) discard;
    o_Color = vec4(_XRayColor.rgb, 1.0);
}
)";

constexpr PassState EffectPass{.Blending = Blend::Alpha, .Culling = Cull::None, .DepthWrite = false};
constexpr PassState GlowPass{.Blending = Blend::Add, .Culling = Cull::None, .DepthWrite = false};

const Shader::Register s_plain({
    .Name = "Plain",
    .Passes = {{s_plainText}},
    .Defaults = {{"_Color", Color(1)}, {"_BlendMode", Color(0)}},
});
const Shader::Register s_scenery({
    .Name = "Tovanel/Scenery",
    .Passes = {{.Fragment = SceneLight + std::string(s_sceneryText),
                .Vertex = SceneLightVertex + std::string(s_sceneryVertex)}},
    .Defaults = {{"_Color", Color(1)}, {"_AmbientColor", Color(1)}, {"tovanel_Lightmap1", Color(0, 0, 0, 1)}},
    .Keywords = {"TOVANEL_LIGHTMAP0_ON", "TOVANEL_LIGHTMAP1_ON", Shader::Untextured},
    .Switches = {{"SHADOWED", "_Shadowed"}},
});
const Shader::Register s_background({
    .Name = "Tovanel/Background",
    .Passes = {{s_backgroundText, EffectPass}},
    .Defaults = {{"_Color", Color(1)},
                 {"_BlendColor", Color(0.5f, 0.5f, 0.5f, 1)},
                 {"_ColorCorrectionParameters", Color(1, 1, 1, 0)}},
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
