#include "platform/drawing/Drawable.h"

#include <algorithm>
#include <array>

#include "platform/drawing/Camera.h"
#include "platform/frame/Clock.h"
#include "platform/scene/SceneObject.h"

namespace Platform {

namespace {

std::vector<Drawable*>& EnabledDrawables() {
    static std::vector<Drawable*> drawables;
    return drawables;
}

}

bool Drawable::IsVisible() const { return _seenInFrame >= Clock::Frame() - 1; }

bool Drawable::IsFor(const Camera& camera) const { return camera.cullingMask >> Object().Layer() & 1; }

void Drawable::OnEnabled() {
    _slot = int32_t(EnabledDrawables().size());
    EnabledDrawables().push_back(this);
}

void Drawable::OnDisabled() {
    auto& all = EnabledDrawables();
    all.back()->_slot = _slot;
    all[size_t(_slot)] = all.back();
    all.pop_back();
    _slot = -1;
}

const std::vector<Drawable*>& Drawable::All() { return EnabledDrawables(); }

int SortingLayerByName(std::string_view name) {
    static constexpr std::array<std::string_view, 2> layers{"Default", "CombatText"};
    const auto found = std::find(layers.begin(), layers.end(), name);
    return found == layers.end() ? -1 : int(found - layers.begin());
}

}
