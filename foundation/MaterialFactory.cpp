/*
 * Makes materials by shader name and gives the same shared one on later calls, until the map is
 * cleared.
 */
#include "foundation/MaterialFactory.h"

#include "platform/core/Log.h"
#include "platform/drawing/materials/Material.h"
#include "platform/drawing/materials/Shader.h"

namespace Foundation {

using namespace Platform;

std::shared_ptr<Material> MaterialFactory::CreateShared(const std::string& shaderName) {
    // A reference to the slot in the map, so filling it below is what keeps the material. A failed
    // search leaves the slot empty, and the next call searches again.
    std::shared_ptr<Material>& material = _materials[shaderName];
    if (material) return material;
    // "UI/Glow" gives "Glow". Without a slash npos + 1 wraps to 0 and the whole name stays.
    const std::string name = shaderName.substr(shaderName.rfind('/') + 1);
    if (auto shader = Shader::Find(shaderName)) {
        material = std::make_shared<Material>(std::move(shader), name);
    } else {
        Log::Error("MaterialFactory.CreateMaterial(name: " + name + ", shaderName: " + shaderName +
                   ") - shader not found.");
    }
    return material;
}

}
