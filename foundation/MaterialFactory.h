#pragma once

#include <map>
#include <memory>
#include <string>

namespace Platform {
class Material;
}

namespace Foundation {

// Gives one material for each shader. Nothing uses it yet.
class MaterialFactory {
  public:
    // None, and an error in the log, when there is no such shader.
    std::shared_ptr<Platform::Material> CreateShared(const std::string& shaderName);

    void Dispose() { _materials.clear(); }

  private:
    std::map<std::string, std::shared_ptr<Platform::Material>> _materials;
};

}
