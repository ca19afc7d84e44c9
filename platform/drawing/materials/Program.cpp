/*
 * Readies OpenGL for drawing one surface. SetView says from where, then Use picks the program
 * variant, hands over its values and sets textures, pass state and target. Vectors and textures
 * are sought from the particular to the general: the surface's block, the material, the globals,
 * the shader's default. Views and vectors that a program has already are not sent again, yet they
 * still count in the checksum of Trace.
 */
#include "platform/drawing/materials/Program.h"

#include <algorithm>
#include <glm/gtc/type_ptr.hpp>

#include "platform/drawing/Graphics.h"
#include "platform/drawing/Trace.h"
#include "platform/drawing/materials/Shader.h"
#include "platform/frame/Clock.h"

namespace Platform {

View View::OfPixels(float width, float height) {
    // With a width of 800, x = 400 becomes 400 * 2 / 800 - 1 = 0 and x = 800 becomes 1. Each z
    // ends at -1, the near side.
    glm::mat4 view(1);
    view[0][0] = 2 / width;
    view[1][1] = 2 / height;
    view[2][2] = 0;  // flat, so that what turns out of the plane is not cut away
    view[3] = {-1, -1, -1, 1};
    return {view, {}};
}

namespace Gl {

namespace {

View s_view;
float s_time = 0;
int64_t s_viewNumber = 1;

const Shader& ShaderOf(const Surface& surface) {
    return surface.Instead ? *surface.Instead : *surface.Look.GetShader();
}

const glm::vec4& VectorFor(const Surface& surface, int32_t property) {
    const glm::vec4* value = surface.Block ? surface.Block->FindVector(property) : nullptr;
    if (!value) value = surface.Look.Values().FindVector(property);
    if (!value) value = Globals().Values.FindVector(property);
    return value ? *value : ShaderOf(surface).Default(property);
}

Texture& TextureFor(const Surface& surface, int32_t property) {
    static const int32_t main = Id("_MainTex");
    if (surface.MainTexture && property == main) return *surface.MainTexture;
    const auto* value = surface.Block ? surface.Block->FindTexture(property) : nullptr;
    if (!value) value = surface.Look.Values().FindTexture(property);
    if (!value) value = Globals().Values.FindTexture(property);
    if (value) return **value;
    const Shader& shader = ShaderOf(surface);
    if (!shader.HasDefault(property)) return *Texture::White();
    const glm::vec4& plain = shader.Default(property);
    // A default of (0, 0, 0, 1) gives black, one with an alpha of 0 clear.
    return plain.a == 0 ? *Texture::Clear() : plain.r == 0 ? *Texture::Black() : *Texture::White();
}

const PropertyBlock::MatrixPair& MatricesFor(const Surface& surface, int32_t property) {
    static const PropertyBlock::MatrixPair unchanged{glm::mat4(1), glm::mat4(1)};
    const auto* value = surface.Block ? surface.Block->FindMatrices(property) : nullptr;
    if (!value) value = surface.Look.Values().FindMatrices(property);
    return value ? *value : unchanged;
}

void SetVector(Program::Value& to, const glm::vec4& value) {
    // Comes before the early return: the checksum must hold the value even if the program has it
    // already.
    Trace::Add(value);
    if (to.WasSet && to.Last == value) return;
    to.Last = value;
    to.WasSet = true;
    switch (to.Type) {
        case GL_FLOAT:
            glUniform1f(to.Location, value.x);
            break;
        case GL_FLOAT_VEC2:
            glUniform2fv(to.Location, 1, &value.x);
            break;
        case GL_FLOAT_VEC3:
            glUniform3fv(to.Location, 1, &value.x);
            break;
        default:
            glUniform4fv(to.Location, 1, &value.x);
    }
}

void SetMatrices(const Program::Value& to, const PropertyBlock::MatrixPair& matrices) {
    Trace::Add(matrices);
    // Both matrices are read from the address of the first, so they must lie side by side.
    glUniformMatrix4fv(to.Location, 2, GL_FALSE, glm::value_ptr(matrices[0]));
}

// Nonzero only if corners, colour and texture are all solid. Use then also turns alpha blending
// off, which looks the same where alpha is 1.
uint32_t SolidBit(const Surface& surface) {
    static const std::vector<int32_t> solid{Id(Shader::Solid)};
    static const int32_t main = Id("_MainTex"), color = Id("_Color");
    const uint32_t bit = surface.SolidCorners ? ShaderOf(surface).Bits(solid) : 0;
    return bit && VectorFor(surface, color).a == 1 && TextureFor(surface, main).IsSolid() ? bit : 0;
}

Program& ProgramFor(const Surface& surface, uint32_t solid) {
    const Shader& shader = ShaderOf(surface);
    // The material's bits belong to its own shader and mean nothing to one used instead.
    uint32_t bits = surface.Instead ? 0 : surface.Look.KeywordBits();
    if (!Globals().Keywords.empty()) bits |= shader.Bits(Globals().Keywords);
    static const std::vector<int32_t> untextured{Id(Shader::Untextured)};
    static const int32_t main = Id("_MainTex");
    if (const uint32_t bit = shader.Bits(untextured);
        bit && &TextureFor(surface, main) == Texture::White().get())
        bits |= bit;
    for (const Shader::Switch& each : shader.Switches())
        if (VectorFor(surface, each.Property) != shader.Default(each.Property)) bits |= each.Bit;
    bits |= solid;
    if (surface.Skinned) bits |= Shader::SkinnedBit;
    Program& program = shader.Compiled(surface.Pass, bits);
    // A name of 0 is no program. The plain one stands in and keeps the skinning bit, so that a
    // body still follows its bones.
    return program.Name ? program : Shader::Plain()->Compiled(0, bits & Shader::SkinnedBit);
}

}

GlobalValues& Globals() {
    // Never destroyed, so that static objects can still use it while the program ends.
    static auto& globals = *new GlobalValues;
    return globals;
}

void SetView(const View& view) {
    const auto time = float(Clock::SinceSceneLoad());
    if (view.ViewProjection == s_view.ViewProjection && time == s_time) return;
    s_view = view;
    s_time = time;
    ++s_viewNumber;
}

bool Use(const Surface& surface, const glm::mat4& world) {
    const int32_t need = ShaderOf(surface).Need(surface.Pass);
    // A pass whose needed property is 0 is left out, before anything has been set for it.
    if (need && VectorFor(surface, need).x == 0) return false;
    const uint32_t solid = SolidBit(surface);
    Program& program = ProgramFor(surface, solid);
    // Uniforms go to the program in use, so this must come before them.
    Use(program.Name);
    // Time counts only where the program reads it; otherwise a still picture would seem to change
    // with each frame.
    Trace::Add(s_view.ViewProjection, world, program.Time >= 0 ? s_time : 0, surface.Pass);
    if (program.ViewNumber != s_viewNumber) {
        program.ViewNumber = s_viewNumber;
        glUniformMatrix4fv(program.ViewProjection, 1, GL_FALSE, glm::value_ptr(s_view.ViewProjection));
        if (program.Eye >= 0) glUniform3fv(program.Eye, 1, &s_view.Eye.x);
        if (program.Time >= 0) glUniform1f(program.Time, s_time);
    }
    if (program.Pass >= 0) glUniform1f(program.Pass, float(surface.Pass));
    if (program.World >= 0) glUniformMatrix4fv(program.World, 1, GL_FALSE, glm::value_ptr(world));
    for (Program::Value& value : program.Values) {
        if (value.Type == GL_SAMPLER_2D)
            UseTexture(value.Unit, TextureFor(surface, value.Property).DeviceName());
        else if (value.Type == GL_FLOAT_MAT4)
            SetMatrices(value, MatricesFor(surface, value.Property));
        else
            SetVector(value, VectorFor(surface, value.Property));
    }
    RenderTexture& target = Graphics::ActiveTarget() ? *Graphics::ActiveTarget() : Graphics::Screen();
    PassState state =
        surface.Instead ? surface.Instead->State(surface.Pass) : surface.Look.State(surface.Pass);
    if (solid && state.Blending == Blend::Alpha) state.Blending = Blend::None;
    // OpenGL writes no depth while the test is off, so it takes both to end the clear state. This
    // must come before the next line, which would otherwise turn the test off for the first writer
    // too.
    if (state.DepthTest && state.DepthWrite) target.HasClearDepth = false;
    // Against clear depth the test hides nothing and can be spared. A Behind pass keeps it, since
    // with nothing in front it must not show.
    if (target.HasClearDepth && !state.Behind) state.DepthTest = false;
    // A negative determinant means a mirrored object, whose triangles wind the other way round,
    // which matters to culling.
    Use(state, glm::determinant(glm::mat3(world)) < 0);
    target.Use();
    return true;
}

}

}
