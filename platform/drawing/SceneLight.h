#pragma once

namespace Platform {

// GLSL that gives surfaces the light and fog of their area, which its settings publish as global values. The
// keywords TOVANEL_LIGHTMAP0_ON and TOVANEL_LIGHTMAP1_ON belong to the second text. What changes little over
// a triangle is worked out at its corners, and what is the same everywhere is handed on from there: where
// there is no graphics card, a number that a pixel looks up itself costs as much as two dozen steps.
inline constexpr char SceneLightVertex[] = R"(
uniform vec4 _AmbientColor;
uniform vec4 tovanel_SunColor;
uniform vec4 tovanel_ShadowColor;
uniform vec4 tovanel_LightmapParams;
uniform vec4 tovanel_FogColorStart;
uniform vec4 tovanel_FogColorEnd;
uniform vec4 tovanel_FogParams;
out vec2 v_OnMap;
flat out vec3 v_Shade;
flat out vec3 v_Sunlit;

// The sun stands high, behind the viewer's left shoulder.
const vec3 ToSun = vec3(-0.35, 0.8, -0.49);

// A mesh without normals lies in the light.
vec3 LitNormal() {
    vec3 normal = WorldNormal();
    return normal == vec3(0.0) ? vec3(0.0, 1.0, 0.0) : normal;
}

void PlaceInArea(vec3 position) {
    Place(position);
    v_OnMap = (position.xz + tovanel_LightmapParams.xy) * tovanel_LightmapParams.zw;
    // In a menu no area says what shade is like: it is never darker than a blue-violet share of the ambient.
    v_Shade = max(tovanel_ShadowColor.rgb, _AmbientColor.rgb * vec3(0.68, 0.68, 0.84));
    v_Sunlit = _AmbientColor.rgb + tovanel_SunColor.rgb;
}
)";

inline constexpr char SceneLight[] = R"(
uniform sampler2D tovanel_Lightmap0;
uniform sampler2D tovanel_Lightmap1;
in vec2 v_OnMap;
flat in vec3 v_Shade;
flat in vec3 v_Sunlit;

// How far the surface faces the sun, between which values it comes into the light, and how much the area's
// shadows fall on it.
vec3 Light(float toSun, vec2 edge, float shadowed) {
    float lit = smoothstep(edge.x, edge.y, toSun);
#ifdef TOVANEL_LIGHTMAP0_ON
    if (shadowed > 0.0) lit *= mix(1.0, texture(tovanel_Lightmap0, v_OnMap).r, shadowed);
#endif
    vec3 light = mix(v_Shade, v_Sunlit, lit);
#ifdef TOVANEL_LIGHTMAP1_ON
    light += texture(tovanel_Lightmap1, v_OnMap).rgb;
#endif
    return light;
}
)";

// For either text: the colour of the fog so far into it, and how much it covers.
inline constexpr char SceneFog[] = R"(
vec4 Fog(float far, vec4 start, vec4 end) {
    // An area without depth for its fog gives no number here.
    far = far > 0.0 ? min(far, 1.0) : 0.0;
    vec4 fog = mix(start, end, far);
    return vec4(fog.rgb, fog.a * far);
}
)";

}
