/*
 * GLSL that Shader::Compiled puts between the defines and a pass's own text. A vertex main asks
 * WorldPosition for the place and gives it to Place, which fills the v_ values; changes to those
 * must come after that call. With SKINNED the bones replace u_World, so their matrices must lead
 * all the way into the world, each column holding a row of the usual matrix.
 */
#pragma once

namespace Platform {

// What stands before every shader text. Besides its own uniforms, whose names are those of the properties, a
// fragment shader reads the v_ values and writes o_Color.
inline constexpr char s_vertexPrelude[] = R"(
layout(location = 0) in vec3 a_Position;
layout(location = 1) in vec2 a_TexCoord;
layout(location = 2) in vec4 a_Color;
layout(location = 3) in vec2 a_TexCoord2;
layout(location = 4) in vec3 a_Normal;
uniform mat4 u_World;
uniform mat4 u_ViewProjection;
uniform vec3 u_Eye;
uniform float u_Time;
out vec2 v_TexCoord;
out vec2 v_TexCoord2;
out vec4 v_Color;

// Zero stays zero: a mesh may have no normals.
vec3 OfLengthOne(vec3 v) { return v / max(length(v), 0.0001); }

#ifdef SKINNED
layout(location = 5) in uvec4 a_Bones;
layout(location = 6) in vec4 a_Weights;
layout(std140) uniform Bones { mat3x4 u_Bones[64]; };
mat3x4 Bone() {
    return u_Bones[a_Bones.x] * a_Weights.x + u_Bones[a_Bones.y] * a_Weights.y +
           u_Bones[a_Bones.z] * a_Weights.z + u_Bones[a_Bones.w] * a_Weights.w;
}
vec3 WorldPosition() { return vec4(a_Position, 1.0) * Bone(); }
vec3 WorldNormal() { return OfLengthOne(vec4(a_Normal, 0.0) * Bone()); }
#else
vec3 WorldPosition() { return (u_World * vec4(a_Position, 1.0)).xyz; }
vec3 WorldNormal() { return OfLengthOne(mat3(u_World) * a_Normal); }
#endif

void Place(vec3 position) {
    v_TexCoord = a_TexCoord;
    v_TexCoord2 = a_TexCoord2;
    v_Color = a_Color;
    gl_Position = u_ViewProjection * vec4(position, 1.0);
}
)";

// Used where a pass leaves its Vertex empty.
inline constexpr char s_usualVertex[] = R"(
void main() { Place(WorldPosition()); }
)";

// The v_ values must match the vertex prelude in name and type, or linking fails. A text that uses
// MAIN_TEXEL has to declare _MainTex itself.
inline constexpr char s_fragmentPrelude[] = R"(
uniform vec3 u_Eye;
uniform float u_Time;
in vec2 v_TexCoord;
in vec2 v_TexCoord2;
in vec4 v_Color;
out vec4 o_Color;

#ifdef UNTEXTURED
#define MAIN_TEXEL vec4(1.0)
#else
#define MAIN_TEXEL texture(_MainTex, v_TexCoord)
#endif
)";

}
