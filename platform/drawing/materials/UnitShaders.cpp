#include "platform/drawing/SceneLight.h"
#include "platform/drawing/materials/Shader.h"

// Shaders for characters and creatures. Four draw the parts of a body, and share what happens to a unit as a
// whole: its outline, a hit, fading, dissolving and effects laid over it.
namespace Platform {

namespace {

constexpr char s_fogOfUnit[] = R"(
vec4 FogAt(vec3 position) {
    return Fog(distance(position, u_Eye) * tovanel_FogParams.x + tovanel_FogParams.y, tovanel_FogColorStart,
               tovanel_FogColorEnd);
}
)";

// How far the surface faces the sun, when it is turned a little towards the viewer; the viewer; and up. Over
// it lie a hit's colour and the fog: what they add, and how much of the surface they leave.
constexpr char s_unitVertex[] = R"(
uniform vec4 _HitColor;
out vec3 v_AtRest;
out vec3 v_Facing;
out vec4 v_Veil;
void main() {
    v_AtRest = a_Position;
    vec3 normal = LitNormal(), position = WorldPosition(), toEye = normalize(u_Eye - position);
    v_Facing = vec3(dot(normal + 0.25 * toEye, ToSun), dot(normal, toEye), normal.y);
    PlaceInArea(position);
    vec4 fog = FogAt(position);
    v_Veil = vec4(mix(_HitColor.rgb * _HitColor.a, fog.rgb, fog.a), (1.0 - _HitColor.a) * (1.0 - fog.a));
}
)";

// Where no area casts shadows its map is white: one variant less of each shader.
constexpr char s_unit[] = R"(
#define TOVANEL_LIGHTMAP0_ON
uniform sampler2D _MainTex;
#ifdef DITHERED
uniform float _DitherAlpha;
#endif
#ifdef _DISSOLVE_ON
uniform sampler2D _DissolveTex;
uniform vec4 _DissolveColor;
uniform vec4 _DissolveArgs;
#endif

// A unit fades by leaving out pixels, so that it still hides itself. A shader that may leave some out is also
// run where something nearer stands.
void Dither() {
#ifdef DITHERED
    float part = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715))));
    if (part >= _DitherAlpha) discard;
#endif
}

// Cut-off, speed, scale of the pattern, and the time at which it began.
vec3 Dissolve(vec3 color) {
#ifdef _DISSOLVE_ON
    float gone = _DissolveArgs.x + _DissolveArgs.y * (u_Time - _DissolveArgs.w);
    float left = texture(_DissolveTex, v_TexCoord * _DissolveArgs.z).r - gone;
    if (left < 0.0) discard;
    return mix(_DissolveColor.rgb, color, smoothstep(0.0, 0.1, left));
#else
    return color;
#endif
}
)";

constexpr char s_surface[] = R"(
in vec3 v_AtRest;
in vec3 v_Facing;
in vec4 v_Veil;
#if defined(_OVERLAY_ON) || defined(_OVERLAYMOD_ON) || defined(_ANIMATEDOVERLAY_ON) || defined(_ANIMATEDOVERLAYMOD_ON)
#define OVERLAY
uniform sampler2D _OverlayTex;
uniform vec4 _OverlayColor;
uniform vec4 _OverlaySpeed;
uniform float _OverlayScale;
#endif

// The pattern runs over the whole body, whatever its parts' own textures are.
vec3 Overlay(vec3 color) {
#ifdef OVERLAY
    vec2 place = v_AtRest.xy * _OverlayScale;
#if defined(_ANIMATEDOVERLAY_ON) || defined(_ANIMATEDOVERLAYMOD_ON)
    place += _OverlaySpeed.xy * u_Time;
#endif
    vec4 over = texture(_OverlayTex, place) * _OverlayColor;
#if defined(_OVERLAYMOD_ON) || defined(_ANIMATEDOVERLAYMOD_ON)
    return mix(color, color * over.rgb * 2.0, over.a);
#else
    return color + over.rgb * over.a;
#endif
#else
    return color;
#endif
}

// What is bare is turned towards the sun and stays nearly all in the light: a shadow across a face spoils it.
void Finish(vec3 color, float bare) {
    Dither();
    float length2 = 1.0625 + 0.5 * v_Facing.y + (2.0 * v_Facing.x + bare) * bare;
    vec3 light = Light((v_Facing.x + bare) * inversesqrt(length2), vec2(0.08, 0.2), 0.4);
    color = Overlay(color * v_Color.rgb) * mix(light, vec3(1.0), 0.2 + 0.3 * bare);
    color += 0.14 * smoothstep(0.62, 0.72, 1.0 - v_Facing.y) * smoothstep(0.0, 0.5, v_Facing.z);
    o_Color.rgb = Dissolve(color) * v_Veil.a + v_Veil.rgb;
}
)";

// Where a texture has no alpha it says in red from which of the unit's own two colours it takes its colour.
constexpr char s_body[] = R"(
uniform vec4 _SkinBase;
uniform vec4 _SkinMarks;
void main() {
    vec4 painted = texture(_MainTex, v_TexCoord);
    vec3 skin = mix(_SkinBase.rgb, _SkinMarks.rgb, painted.r);
    o_Color.a = 1.0;
    float bare = (1.0 - painted.a) * _SkinBase.a;
    Finish(mix(painted.rgb, skin, bare), bare);
}
)";

constexpr char s_hair[] = R"(
uniform vec4 _HairBase;
uniform vec4 _HairHighlights;
void main() {
    vec4 painted = texture(_MainTex, v_TexCoord);
    vec3 hair = mix(_HairBase.rgb, _HairHighlights.rgb, painted.r);
    o_Color.a = 1.0;
    Finish(mix(painted.rgb, hair, (1.0 - painted.a) * _HairBase.a), 0.0);
}
)";

// One mesh for both eyes: the left half of its texture coordinates shows the left one. An iris is painted in
// red, its highlights in green and the white of the eye in blue.
constexpr char s_eyes[] = R"(
uniform sampler2D _LeftEyeTex;
uniform sampler2D _RightEyeTex;
uniform vec4 _EyeColor;
uniform vec4 _EyeHighlights;
void main() {
    vec2 place = vec2(fract(v_TexCoord.x * 2.0), v_TexCoord.y);
    vec4 left = texture(_LeftEyeTex, place), right = texture(_RightEyeTex, place);
    vec4 painted = v_TexCoord.x < 0.5 ? left : right;
    vec3 eye = painted.r * _EyeColor.rgb + painted.g * _EyeHighlights.rgb + painted.b;
    o_Color.a = painted.a;
    Finish(mix(painted.rgb, eye, _EyeColor.a), 1.0);
}
)";

constexpr char s_mouth[] = R"(
uniform sampler2D _MouthTex;
void main() {
    vec4 painted = texture(_MouthTex, v_TexCoord);
    o_Color.a = painted.a;
    Finish(painted.rgb, 1.0);
}
)";

// The body once more, thicker by so many units of the world and seen from inside.
constexpr char s_outlineVertex[] = R"(
uniform vec4 _OutlineColor;
uniform float _OutlineThickness;
uniform float _OutlineAlpha;
void main() {
    vec3 position = WorldPosition() + WorldNormal() * _OutlineThickness;
    Place(position);
    vec4 fog = FogAt(position);
    v_Color = vec4(mix(_OutlineColor.rgb * v_Color.rgb, fog.rgb, fog.a), _OutlineAlpha);
}
)";
constexpr char s_outline[] = R"(
void main() {
    Dither();
    Dissolve(vec3(0.0));
    o_Color = v_Color;
}
)";

ShaderText Unit(const char* name, const char* part, bool solid) {
    const std::string vertex = SceneLightVertex + std::string(SceneFog) + s_fogOfUnit;
    ShaderText text{
        .Name = name,
        // On eyes and mouths, which cover little, a variant would save nothing.
        .Passes = {{(solid ? "" : "#define DITHERED") + std::string(s_unit) + SceneLight + s_surface + part,
                    {.Blending = solid ? Blend::None : Blend::Alpha, .DepthWrite = solid},
                    vertex + s_unitVertex}},
        .Defaults = {{"_AmbientColor", Color(1)},
                     {"_DitherAlpha", Color(1, 0, 0, 0)},
                     {"_OverlayScale", Color(1)},
                     {"_LeftEyeTex", Color(0)},
                     {"_RightEyeTex", Color(0)},
                     {"_MouthTex", Color(0)},
                     {"tovanel_Lightmap1", Color(0, 0, 0, 1)},
                     {"_OutlineAlpha", Color(1)}},
        .Keywords = {"_DISSOLVE_ON", "_OVERLAY_ON", "_OVERLAYMOD_ON", "_ANIMATEDOVERLAY_ON",
                     "_ANIMATEDOVERLAYMOD_ON", "TOVANEL_LIGHTMAP1_ON"},
        .Tag = "XRay",
        .TagValue = solid ? "Unit" : "",
    };
    if (!solid) return text;
    text.Switches = {{"DITHERED", "_DitherAlpha"}};
    text.Passes.push_back({.Fragment = s_unit + std::string(s_outline),
                           .State = {.Blending = Blend::Alpha, .Culling = Cull::Front},
                           .Vertex = vertex + s_outlineVertex,
                           .Needs = "_OutlineThickness",
                           .IsDetail = true});
    return text;
}

const Shader::Register s_unitBody(Unit("Tovanel/Unit", s_body, true));
const Shader::Register s_unitHair(Unit("Tovanel/Unit Hair", s_hair, true));
const Shader::Register s_unitEyes(Unit("Tovanel/Unit Eyes", s_eyes, false));
const Shader::Register s_unitMouth(Unit("Tovanel/Unit Mouth", s_mouth, false));

}

}
