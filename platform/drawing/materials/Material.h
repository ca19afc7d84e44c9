#pragma once

#include <string>

#include "platform/core/Identified.h"
#include "platform/drawing/PassState.h"
#include "platform/drawing/materials/PropertyBlock.h"

namespace Platform {

class Shader;

// A shader with the values it draws with. Many may share one; who wants to change only his own makes a copy.
class Material : public Identified {
  public:
    // Without a shader it draws plainly, which the log tells once.
    explicit Material(std::shared_ptr<const Shader> shader);
    Material(std::shared_ptr<const Shader> shader, std::string name);
    std::shared_ptr<Material> Copy(std::string name) const;
    std::shared_ptr<Material> Copy() const { return Copy(_name); }

    const std::string& Name() const { return _name; }
    const std::shared_ptr<const Shader>& GetShader() const { return _shader; }
    void SetShader(std::shared_ptr<const Shader> shader);

    // Whether the shader has the property. Setting one that it lacks is harmless.
    bool Has(int32_t property) const;

    Color GetColor(int32_t property) const { return GetVector(property); }
    float GetFloat(int32_t property) const { return GetVector(property).x; }
    glm::vec4 GetVector(int32_t property) const;
    std::shared_ptr<Texture> GetTexture(int32_t property) const;
    void SetColor(int32_t property, const Color& value) { _values.SetColor(property, value); }
    void SetFloat(int32_t property, float value) { _values.SetFloat(property, value); }
    void SetVector(int32_t property, const glm::vec4& value) { _values.SetVector(property, value); }
    void SetTexture(int32_t property, std::shared_ptr<Texture> value);
    void SetMatrices(int32_t property, const PropertyBlock::MatrixPair& value);

    std::shared_ptr<Texture> MainTexture() const;
    void SetMainTexture(std::shared_ptr<Texture> texture);

    void SetKeyword(std::string_view keyword, bool on);
    bool HasKeyword(std::string_view keyword) const;

    int PassCount() const;
    // For scenery the property _BlendMode decides: 2 is see-through.
    PassState State(int pass) const;
    bool IsTransparent() const { return State(0).Blending != Blend::None; }

    const PropertyBlock& Values() const { return _values; }
    uint32_t KeywordBits() const { return _keywordBits; }

  private:
    std::string _name;
    std::shared_ptr<const Shader> _shader;
    PropertyBlock _values;
    std::vector<int32_t> _keywords;
    uint32_t _keywordBits = 0;
};

}
