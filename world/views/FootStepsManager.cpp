/*
 * Turns the foot step map of the scene into a table of effect numbers at start, then looks effects
 * up by position.
 */
#include "world/views/FootStepsManager.h"

#include "platform/drawing/pictures/Texture.h"
#include "platform/scene/ComponentFields.h"
#include "world/area/SceneSettings.h"

namespace World {

COMPONENT(FootStepsManager);

namespace {

Ref<FootStepsManager> s_instance;

}

FootStepsManager* FootStepsManager::Get() { return s_instance.Get(); }

void FootStepsManager::OnCreated() { s_instance = this; }

uint8_t FootStepsManager::ColorToInt(const Color& color) {
    // A channel counts only above 0.5: yellow (1, 1, 0) gives 4 + 2 = 6, and results lie between 0
    // and 7.
    return uint8_t((color.r > 0.5f ? 4 : 0) + (color.g > 0.5f ? 2 : 0) + (color.b > 0.5f ? 1 : 0));
}

void FootStepsManager::OnStart() {
    const SceneSettings* const settings = SceneSettings::Get();
    Texture* const map = settings ? settings->footStepMap.Get() : nullptr;
    if (!map) return;
    _size = {map->Width(), map->Height()};
    _bounds = settings->Bounds();
    _footStepEffects = settings->footStepEffects;
    for (int y = 0; y < _size.y; ++y) {
        for (int x = 0; x < _size.x; ++x) _effectsIds.push_back(ColorToInt(map->PixelAt(x, y)));
    }
}

Asset<SceneObject> FootStepsManager::GetFootStepSkill(const glm::vec2& position) const {
    const glm::vec2 size(_size), pixel = (position - _bounds.Min()) * size / _bounds.Size();
    // The negated form also turns away NaN. Until OnStart has read a map the size is 0, so every
    // position ends here.
    if (!(pixel.x >= 0 && pixel.y >= 0 && pixel.x < size.x && pixel.y < size.y)) return {};
    // Rows lie one after another: with a width of 200, pixel (20, 10) is entry 20 + 200 * 10 =
    // 2020.
    const size_t id = _effectsIds[size_t(int(pixel.x) + _size.x * int(pixel.y))];
    return id < _footStepEffects.size() ? _footStepEffects[id] : Asset<SceneObject>();
}

}
