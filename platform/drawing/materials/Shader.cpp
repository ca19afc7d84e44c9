/*
 * Keeps shaders by name and compiled programs by their full text. Register fills the registry
 * during static initialisation, and the constructor turns names into ids and gives each keyword a
 * bit. To draw, Bits turns the active keywords into such bits, and Compiled finds or builds the
 * program for a pass and those bits, after which FindValues notes where its uniforms lie. Compiled
 * is const yet adds to shared lists without a lock, so calls must not overlap.
 */
#include "platform/drawing/materials/Shader.h"

#include <algorithm>
#include <map>

#include "platform/core/Id.h"
#include "platform/core/Log.h"
#include "platform/drawing/materials/Program.h"
#include "platform/drawing/materials/ShaderPrelude.h"

namespace Platform {

namespace {

using Registry = std::map<std::string, std::shared_ptr<const Shader>, std::less<>>;

// Programs stay on the device to the end, so the registry is never destroyed.
Registry& All() {
    // Made on first call, because Registers in other files run in no fixed order and may come
    // before any static of this file.
    static auto& all = *new Registry;
    return all;
}

// By their texts. Passes that read alike share one: the device keeps a megabyte for each.
std::map<std::string, Program>& AllPrograms() {
    // A map never moves its nodes, so the Program pointers that shaders keep stay valid as it
    // grows.
    static auto& all = *new std::map<std::string, Program>;
    return all;
}

// The property's name, where GLSL does not allow it as it stands.
int32_t PropertyOf(std::string_view uniform) {
    // ReadUniforms and FindValues both come through here, so that the ids of a text and of its
    // compiled program agree.
    return Id(uniform == "_uv_transforms" ? "__uv_transforms" : uniform);
}

// The names that a text declares with "uniform TYPE NAME;".
void ReadUniforms(std::string_view text, std::vector<int32_t>& properties) {
    constexpr std::string_view word = "uniform ";
    // From "uniform mat4 _uv_transforms[2];" the line runs up to the semicolon, and the name from
    // behind the last space before the bracket up to the bracket. Without a bracket find gives
    // npos, which substr cuts to the end. The preprocessor has not run, so uniforms inside an
    // #ifdef count too.
    for (size_t at = text.find(word); at != std::string_view::npos; at = text.find(word, at + 1)) {
        const std::string_view line = text.substr(at, text.find(';', at) - at);
        const size_t name = line.substr(0, line.find('[')).rfind(' ') + 1;
        properties.push_back(PropertyOf(line.substr(name, line.find('[') - name)));
    }
}

GLuint Compile(GLenum kind, const std::string& text, const std::string& name) {
    const GLuint shader = glCreateShader(kind);
    const char* start = text.c_str();
    glShaderSource(shader, 1, &start, nullptr);
    glCompileShader(shader);
    GLint compiled = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (compiled) return shader;
    char reason[2000] = {};
    glGetShaderInfoLog(shader, sizeof reason, nullptr, reason);
    glDeleteShader(shader);
    Log::Error("Shader \"" + name + "\" does not compile: " + reason);
    return 0;
}

// Takes over both shaders and deletes them once linked. Answers 0 on failure, as Compile does.
GLuint Link(GLuint vertex, GLuint fragment, const std::string& name) {
    if (!vertex || !fragment) return 0;
    const GLuint program = glCreateProgram();
    glAttachShader(program, vertex);
    glAttachShader(program, fragment);
    glLinkProgram(program);
    // As long as they are attached, the device keeps their texts and all that it made of them.
    for (const GLuint shader : {vertex, fragment}) {
        glDetachShader(program, shader);
        glDeleteShader(shader);
    }
    GLint linked = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &linked);
    if (linked) return program;
    char reason[2000] = {};
    glGetProgramInfoLog(program, sizeof reason, nullptr, reason);
    glDeleteProgram(program);
    Log::Error("Shader \"" + name + "\" does not link: " + reason);
    return 0;
}

void FindValues(Program& program) {
    GLint count = 0;
    glGetProgramiv(program.Name, GL_ACTIVE_UNIFORMS, &count);
    // glUniform1i below writes to the program in use, so this one must be in use first.
    Gl::Use(program.Name);
    int unit = 0;
    for (GLint i = 0; i < count; ++i) {
        char name[100] = {};
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(program.Name, GLuint(i), sizeof name, nullptr, &size, &type, name);
        const GLint location = glGetUniformLocation(program.Name, name);
        // The device reports an array as "name[0]"; without the cut its id would not match the
        // property's.
        const std::string_view whole = name, plain = whole.substr(0, whole.find('['));
        // Members of a uniform block, such as u_Bones, are listed as well but have no location.
        if (location < 0) continue;
        if (plain == "u_World")
            program.World = location;
        else if (plain == "u_ViewProjection")
            program.ViewProjection = location;
        else if (plain == "u_Eye")
            program.Eye = location;
        else if (plain == "u_Time")
            program.Time = location;
        else if (plain == "u_Pass")
            program.Pass = location;
        else {
            // Only a sampler uses up a unit: with two of them, the first listed gets 0 and the
            // second 1. For other types the stored unit means nothing.
            program.Values.push_back({PropertyOf(plain), location, type, unit, false, {}});
            if (type == GL_SAMPLER_2D) glUniform1i(location, unit++);
        }
    }
    if (const GLuint bones = glGetUniformBlockIndex(program.Name, "Bones"); bones != GL_INVALID_INDEX)
        glUniformBlockBinding(program.Name, bones, 0);
}

}

struct Shader::Entry {
    int Pass;
    uint32_t Bits;
    Program* Compiled;
};

Shader::Register::Register(ShaderText text) {
    auto shader = std::make_shared<Shader>(std::move(text));
    // A later shader of the same name takes the place of the earlier one.
    All()[shader->Name()] = std::move(shader);
}

std::shared_ptr<const Shader> Shader::Find(std::string_view name) {
    const auto found = All().find(name);
    return found == All().end() ? nullptr : found->second;
}

std::vector<std::string> Shader::Names() {
    std::vector<std::string> names;
    for (const auto& [name, shader] : All()) names.push_back(name);
    return names;
}

const std::shared_ptr<const Shader>& Shader::Plain() {
    // The first answer is kept for good, even an empty one, so nothing may call this before
    // "Plain" is registered.
    static const auto& plain = *new std::shared_ptr<const Shader>(Find("Plain"));
    return plain;
}

Shader::Shader(ShaderText text) : _text(std::move(text)) {
    for (const auto& [keyword, property] : _text.Switches) {
        // The bit is the place the keyword is about to take: "UI/Default" lists one keyword at bit
        // 0, so its GREYED gets bit 1. Bit 31 is SkinnedBit, which leaves room for 31 keywords,
        // switches included.
        _switches.push_back({Id(property), 1u << _text.Keywords.size()});
        _text.Keywords.push_back(keyword);
    }
    for (const std::string& keyword : _text.Keywords) _keywords.push_back(Id(keyword));
    for (const auto& [name, value] : _text.Defaults) {
        _defaults.emplace_back(Id(name), value);
        // Has thus also knows properties that no text declares, such as _BlendMode of "Plain".
        _properties.push_back(Id(name));
    }
    for (const ShaderPass& pass : _text.Passes) {
        _needs.push_back(pass.Needs.empty() ? 0 : Id(pass.Needs));
        ReadUniforms(pass.Vertex, _properties);
        ReadUniforms(pass.Fragment, _properties);
    }
}

Shader::~Shader() = default;

bool Shader::Has(int32_t property) const {
    return std::find(_properties.begin(), _properties.end(), property) != _properties.end();
}

const glm::vec4& Shader::Default(int32_t property) const {
    static const glm::vec4 zero{};
    for (const auto& [id, value] : _defaults)
        if (id == property) return value;
    return zero;
}

// Tells a default of zero from none at all, for both of which Default answers zero.
bool Shader::HasDefault(int32_t property) const {
    return std::any_of(_defaults.begin(), _defaults.end(),
                       [&](const auto& entry) { return entry.first == property; });
}

std::string_view Shader::TagValue(std::string_view tag) const {
    // Shaders without a tag hold an empty one, which an empty question must not match.
    return !tag.empty() && tag == _text.Tag ? _text.TagValue : std::string_view();
}

uint32_t Shader::Bits(const std::vector<int32_t>& keywords) const {
    uint32_t bits = 0;
    for (size_t i = 0; i < _keywords.size(); ++i)
        if (std::find(keywords.begin(), keywords.end(), _keywords[i]) != keywords.end()) bits |= 1u << i;
    return bits;
}

Program& Shader::Compiled(int pass, uint32_t keywordBits) const {
    for (const Entry& entry : _programs)
        if (entry.Pass == pass && entry.Bits == keywordBits) return *entry.Compiled;

    const ShaderPass& text = _text.Passes.at(size_t(pass));
    // GLSL wants #version first, and the defines must precede the prelude, whose #ifdefs read
    // them.
    std::string start = "#version 300 es\nprecision highp float;\nprecision highp sampler2D;\n";
    for (size_t i = 0; i < _keywords.size(); ++i)
        if (keywordBits & (1u << i)) start += "#define " + _text.Keywords[i] + "\n";
    if (keywordBits & SkinnedBit) start += "#define SKINNED\n";
    const std::string vertex = start + s_vertexPrelude + (text.Vertex.empty() ? s_usualVertex : text.Vertex);
    const std::string fragment = start + s_fragmentPrelude + text.Fragment;

    const auto [place, isNew] = AllPrograms().try_emplace(vertex + fragment);
    Program& program = place->second;
    // Noted before compiling and kept even if that fails: Name then stays 0, and the error is
    // logged once instead of at every draw.
    _programs.push_back({pass, keywordBits, &program});
    if (!isNew) return program;
    Gl::Start();
    program.Name = Link(Compile(GL_VERTEX_SHADER, vertex, _text.Name),
                        Compile(GL_FRAGMENT_SHADER, fragment, _text.Name), _text.Name);
    // What the compiler knows of the language takes 10 MB, and is made anew within two frames.
    glReleaseShaderCompiler();
    if (program.Name) FindValues(program);
    return program;
}

}
