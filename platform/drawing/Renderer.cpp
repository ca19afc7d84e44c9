/*
 * Finds the material for each part and, on request, swaps shared materials for copies that can be
 * changed without showing elsewhere.
 */
#include "platform/drawing/Renderer.h"

#include "platform/drawing/materials/Material.h"
#include "platform/drawing/materials/Shader.h"

namespace Platform {

// A slot whose id matches _own holds a copy already. One that was given another material since is
// copied again; empty slots stay empty.
const std::vector<Asset<Material>>& Renderer::OwnMaterials() {
    _own.resize(SharedMaterials.size());
    for (size_t i = 0; i < SharedMaterials.size(); ++i) {
        if (!SharedMaterials[i] || SharedMaterials[i]->InstanceId() == _own[i]) continue;
        SharedMaterials[i] = SharedMaterials[i]->Copy();
        _own[i] = SharedMaterials[i]->InstanceId();
    }
    return SharedMaterials;
}

void Renderer::SetBlock(const PropertyBlock& block) {
    if (!_block) _block = std::make_unique<PropertyBlock>();
    *_block = block;
}

// A negative part becomes a huge size_t and so gets the plain material too.
const Material* Renderer::PartLook(int part) const {
    static const Material plain(Shader::Plain());
    const Material* const look =
        size_t(part) < SharedMaterials.size() ? SharedMaterials[size_t(part)].Get() : nullptr;
    return look ? look : &plain;
}

}
