#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/core/Result.h"

namespace Platform {

class Mesh;

// Meshes as bundles hold them.
std::string PackMesh(const Mesh& mesh);
// On any thread. Fails for what is cut short or does not fit together.
Result<std::shared_ptr<Mesh>> UnpackMesh(std::string_view bytes);

}
