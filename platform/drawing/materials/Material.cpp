/*
 * Joins a shader with values and keywords of the material's own. A vector is sought among these
 * values first and then in the shader's defaults, while a texture that was not set is null.
 * Keywords are kept as ids, from which _keywordBits is worked out whenever the shader or the list
 * changes. State lets one of the values adjust the shader's pass state.
 */
#include "platform/drawing/materials/Material.h"

#include <algorithm>

#include "platform/core/Log.h"
#include "platform/drawing/materials/Shader.h"

namespace Platform {

namespace {

int32_t MainTextureId() {
    static const int32_t id = Id("_MainTex");
    return id;
}

}

// The name is taken after the other constructor has run, since a null shader has been replaced by
// then.
Material::Material(std::shared_ptr<const Shader> shader) : Material(std::move(shader), "") {
    _name = _shader->Name();
}

Material::Material(std::shared_ptr<const Shader> shader, std::string name) : _name(std::move(name)) {
    SetShader(std::move(shader));
}

std::shared_ptr<Material> Material::Copy(std::string name) const {
    auto copy = std::make_shared<Material>(*this);
    copy->_name = std::move(name);
    return copy;
}

void Material::SetShader(std::shared_ptr<const Shader> shader) {
    if (!shader) Log::Warning("Material \"" + _name + "\" has no shader and is drawn plainly");
    _shader = shader ? std::move(shader) : Shader::Plain();
    // Bits belong to one shader, so those worked out for the former mean nothing now.
    _keywordBits = _shader->Bits(_keywords);
}

bool Material::Has(int32_t property) const { return _shader->Has(property); }

glm::vec4 Material::GetVector(int32_t property) const {
    const glm::vec4* value = _values.FindVector(property);
    return value ? *value : _shader->Default(property);
}

std::shared_ptr<Texture> Material::GetTexture(int32_t property) const {
    const auto* value = _values.FindTexture(property);
    return value ? *value : nullptr;
}

void Material::SetTexture(int32_t property, std::shared_ptr<Texture> value) {
    _values.SetTexture(property, std::move(value));
}

void Material::SetMatrices(int32_t property, const PropertyBlock::MatrixPair& value) {
    _values.SetMatrices(property, value);
}

int Material::PassCount() const { return _shader->PassCount(); }

PassState Material::State(int pass) const {
    static const int32_t blendMode = Id("_BlendMode");
    PassState state = _shader->State(pass);
    // A pass that blends already keeps its own way. See-through surfaces write no depth, or they
    // would hide what is drawn behind them later.
    if (state.Blending == Blend::None && _shader->Has(blendMode) && GetFloat(blendMode) == 2) {
        state.Blending = Blend::Alpha;
        state.DepthWrite = false;
    }
    return state;
}

std::shared_ptr<Texture> Material::MainTexture() const { return GetTexture(MainTextureId()); }
void Material::SetMainTexture(std::shared_ptr<Texture> texture) {
    SetTexture(MainTextureId(), std::move(texture));
}

void Material::SetKeyword(std::string_view keyword, bool on) {
    const int32_t id = Id(keyword);
    const auto found = std::find(_keywords.begin(), _keywords.end(), id);
    // Already as asked. This also keeps each id in the list only once, so that one erase is enough
    // to switch it off.
    if (on == (found != _keywords.end())) return;
    if (on)
        _keywords.push_back(id);
    else
        _keywords.erase(found);
    _keywordBits = _shader->Bits(_keywords);
}

bool Material::HasKeyword(std::string_view keyword) const {
    return std::find(_keywords.begin(), _keywords.end(), Id(keyword)) != _keywords.end();
}

}
