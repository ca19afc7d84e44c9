#pragma once

#include <functional>
#include <vector>

#include "platform/drawing/Renderer.h"

namespace Foundation::inline Extensions {

using namespace Platform;

// Those of the object itself; where it has none, those of the active objects below it.
std::vector<Renderer*> GetRenderers(const SceneObject& object);
// Those with a material that passes the test, the last first.
std::vector<Renderer*> GetRenderers(const SceneObject& object,
                                    const std::function<bool(const Material&)>& predicate);

// Each takes a copy of the block. Renderers that are gone are skipped, and so are, with `onlyVisible`, those
// that no camera sees.
void SetMaterialProperties(const std::vector<Ref<Renderer>>& renderers, const PropertyBlock& block,
                           bool onlyVisible = false);

}
