#include "platform/drawing/Renderer.h"

#include "platform/drawing/Material.h"
#include "platform/drawing/Shader.h"

namespace Platform {

const std::vector<Asset<Material>>& Renderer::OwnMaterials() {
    _own.resize(materials.size());
    for (size_t i = 0; i < materials.size(); ++i) {
        if (!materials[i] || materials[i]->InstanceId() == _own[i]) continue;
        materials[i] = materials[i]->Copy();
        _own[i] = materials[i]->InstanceId();
    }
    return materials;
}

void Renderer::SetBlock(const PropertyBlock& block) {
    if (!_block) _block = std::make_unique<PropertyBlock>();
    *_block = block;
}

const Material* Renderer::PartLook(int part) const {
    static const Material plain(Shader::Plain());
    const Material* const look = size_t(part) < materials.size() ? materials[size_t(part)].Get() : nullptr;
    return look ? look : &plain;
}

}
