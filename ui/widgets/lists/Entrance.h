#pragma once

#include <vector>

namespace Platform {
class SceneObject;
}

namespace Tovanel::UI {

// Lets cards that stand in their places fade in one after another. However many they are, the last is there
// within 0.4 seconds.
void ComeInTurn(const std::vector<Platform::SceneObject*>& cards);

}
