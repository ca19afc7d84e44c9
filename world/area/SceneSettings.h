#pragma once

#include <vector>

#include "platform/core/Bounds.h"
#include "platform/core/Color.h"
#include "platform/drawing/Light.h"
#include "platform/drawing/pictures/Texture.h"
#include "platform/scene/Asset.h"
#include "platform/scene/OptionalRef.h"

namespace World {

using namespace Platform;

// The light and fog of an area, which all shaders get while it is switched on, and what steps stir up there.
// A menu that shows a character in a light of its own switches it off meanwhile.
class SceneSettings final : public Component {
  public:
    // The one that was made last, also while it is off.
    static SceneSettings* Get();

    // Over this part of the ground lie the light maps and the map of steps.
    const Bounds2& Bounds() const { return _bounds; }
    void SetBounds(const Bounds2& bounds);

    Asset<Texture> customLightmap0, customLightmap1;
    Color ambientColor{0.5f, 0.5f, 0.5f, 1}, shadowColor{0, 0, 0, 1};
    OptionalRef<Light> sunLight;
    float sunIntensity = 0.5f;
    // Templates of skill presentations.
    std::vector<Asset<SceneObject>> footStepEffects;
    Asset<Texture> footStepMap;
    Color fogColorStart{0}, fogColorEnd{0};
    float fogStart = 0, fogEnd = 300;
    FIELDS(_bounds, customLightmap0, customLightmap1, ambientColor, shadowColor, sunLight, sunIntensity,
           footStepEffects, footStepMap, fogColorStart, fogColorEnd, fogStart, fogEnd);

    // 0 and 1 are the light maps, 2 the map of steps. Nothing uses it yet.
    const Asset<Texture>& GetCustomMap(int index) const;
    void Apply() const;

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

  private:
    Bounds2 _bounds{{0, 0}, {256, 64}};
};

}
