#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Color.h"
#include "platform/drawing/PassState.h"

namespace Platform {

struct Program;

// The text of a pass: the functions of a fragment shader, in GLSL ES 3. ShaderPrelude.h tells what it finds.
struct ShaderPass {
    std::string Fragment;
    PassState State = {};
    // The usual one places the vertex and hands on what belongs to it.
    std::string Vertex = {};
    // Left out while this property is 0.
    std::string Needs = {};
    // The last pass may be left out on what is far away, and in crowds without a graphics card.
    bool IsDetail = false;
};

struct ShaderText {
    std::string Name;
    std::vector<ShaderPass> Passes;
    // A property that no material sets is zero, a texture white, unless it stands here. A texture takes the
    // plain one of that colour: white, black or clear.
    std::vector<std::pair<std::string, Color>> Defaults = {};
    std::vector<std::string> Keywords = {};
    // Further keywords, each set by itself where its property is not what it is by default: a software
    // rasteriser works as long on what changes nothing.
    std::vector<std::pair<std::string, std::string>> Switches = {};
    // Draws for cameras that ask for this tag only objects whose own shader names the same value.
    std::string Tag = {}, TagValue = {};
};

// How surfaces are drawn. Shaders live as long as the program; a pass is compiled when it is first used.
class Shader {
  public:
    // At the top of a .cpp file: static const Shader::Register s_name({...});
    struct Register {
        explicit Register(ShaderText text);
    };

    static std::shared_ptr<const Shader> Find(std::string_view name);
    static std::vector<std::string> Names();
    // Textures times colour, for what has no shader of its own or names one that does not exist.
    static const std::shared_ptr<const Shader>& Plain();

    explicit Shader(ShaderText text);
    ~Shader();

    const std::string& Name() const { return _text.Name; }
    int PassCount() const { return int(_text.Passes.size()); }
    const PassState& State(int pass) const { return _text.Passes.at(size_t(pass)).State; }
    // The property that the pass needs, or 0.
    int32_t Need(int pass) const { return _needs.at(size_t(pass)); }
    bool IsDetail(int pass) const { return _text.Passes.at(size_t(pass)).IsDetail; }
    bool Has(int32_t property) const;
    // Zero where the text names none.
    const glm::vec4& Default(int32_t property) const;
    bool HasDefault(int32_t property) const;
    const std::vector<std::string>& Keywords() const { return _text.Keywords; }
    struct Switch {
        int32_t Property;
        uint32_t Bit;
    };
    const std::vector<Switch>& Switches() const { return _switches; }
    std::string_view TagValue(std::string_view tag) const;

    // A keyword that is set by itself where the main texture is plain white: looking that up costs a software
    // rasteriser as much as any other.
    static constexpr const char* Untextured = "UNTEXTURED";
    // Another, set where corners, main texture and _Color leave nothing see-through: no pixel has to be left
    // out or blended, so the device can test depth before it shades.
    static constexpr const char* Solid = "SOLID";
    // Stands for vertices that bones move.
    static constexpr uint32_t SkinnedBit = 1u << 31;
    // The bits of those keywords that it knows.
    uint32_t Bits(const std::vector<int32_t>& keywords) const;
    Program& Compiled(int pass, uint32_t keywordBits) const;

  private:
    ShaderText _text;
    std::vector<int32_t> _keywords, _needs;
    std::vector<int32_t> _properties;
    std::vector<Switch> _switches;
    std::vector<std::pair<int32_t, glm::vec4>> _defaults;
    struct Entry;
    mutable std::vector<Entry> _programs;
};

}
