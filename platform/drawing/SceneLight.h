#pragma once

namespace Platform {

// GLSL that gives surfaces the light and fog of their area, which its settings publish as global values. The
// keywords TOVANEL_LIGHTMAP0_ON and TOVANEL_LIGHTMAP1_ON belong to it.
inline constexpr char SceneLight[] = R"(
uniform vec4 _AmbientColor;
uniform vec4 tovanel_SunColor;
uniform vec4 tovanel_ShadowColor;
uniform vec4 tovanel_LightmapParams;
uniform sampler2D tovanel_Lightmap0;
uniform sampler2D tovanel_Lightmap1;
uniform vec4 tovanel_FogColorStart;
uniform vec4 tovanel_FogColorEnd;
uniform vec4 tovanel_FogParams;

// The sun stands high, behind the viewer's left shoulder.
const vec3 ToSun = vec3(-0.35, 0.8, -0.49);

// Between which angles to the sun a surface comes into the light, and how much the area's shadows fall on it.
vec3 Light(vec3 normal, vec2 edge, float shadowed) {
    vec2 place = (v_Position.xz + tovanel_LightmapParams.xy) * tovanel_LightmapParams.zw;
    float lit = smoothstep(edge.x, edge.y, dot(normal, ToSun));
#ifdef TOVANEL_LIGHTMAP0_ON
    lit *= mix(1.0, texture(tovanel_Lightmap0, place).r, shadowed);
#endif
    // In a menu no area says what shade is like: it is never darker than a blue-violet share of the ambient.
    vec3 shade = max(tovanel_ShadowColor.rgb, _AmbientColor.rgb * vec3(0.68, 0.68, 0.84));
    vec3 light = mix(shade, _AmbientColor.rgb + tovanel_SunColor.rgb, lit);
#ifdef TOVANEL_LIGHTMAP1_ON
    light += texture(tovanel_Lightmap1, place).rgb;
#endif
    return light;
}

vec3 InFog(vec3 color) {
    float far = distance(v_Position, u_Eye) * tovanel_FogParams.x + tovanel_FogParams.y;
    // An area without depth for its fog gives no number here.
    far = far > 0.0 ? min(far, 1.0) : 0.0;
    vec4 fog = mix(tovanel_FogColorStart, tovanel_FogColorEnd, far);
    return mix(color, fog.rgb, fog.a * far);
}
)";

}
