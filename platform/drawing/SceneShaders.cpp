/*
 * Registers the shader for plain surfaces, which multiplies texture, corner colour and _Color and
 * cuts out pixels that are almost clear.
 */
#include "platform/drawing/Shader.h"

// Shaders for what stands in the world.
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

// With _BlendMode at 0 it stays solid until a material sets 2.
const Shader::Register s_plain({
    .Name = "Plain",
    .Passes = {{s_plainText}},
    .Defaults = {{"_Color", Color(1)}, {"_BlendMode", Color(0)}},
});

}

}
