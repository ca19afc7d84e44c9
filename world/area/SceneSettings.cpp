/*
 * Hands the light, fog and light maps of an area to the shaders as global values. OnEnabled sets
 * them together through Apply; OnDisabled resets the light maps and the sun, shadow and ambient
 * colours, but leaves the fog as it was. A field changed later takes effect with the next Apply,
 * while SetBounds passes its change on at once.
 */
#include "world/area/SceneSettings.h"

#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/drawing/Graphics.h"
#include "platform/scene/ComponentFields.h"

namespace World {

COMPONENT(SceneSettings);

namespace {

constexpr size_t MostFootStepEffects = 8;
const Color Black{0, 0, 0, 1};

Ref<SceneSettings> s_instance;

void SetLightmap(int index, std::shared_ptr<Texture> map) {
    // The keyword follows the map, so null switches it off. It is set first, because the next line
    // moves the map away.
    Graphics::SetGlobalKeyword(Format("TOVANEL_LIGHTMAP{0}_ON", index), bool(map));
    Graphics::SetGlobalTexture(Format("tovanel_Lightmap{0}", index), std::move(map));
}

void PlaceLightmaps(const Bounds2& bounds) {
    // The first pair is minus the lower corner, the second one over the size, so (position +
    // first) * second runs from 0 to 1 across the bounds. From 10 to 30 they are -10 and 1/20, and
    // 25 gives 0.75. The size must not be 0.
    Graphics::SetGlobalVector("tovanel_LightmapParams",
                              {bounds.Extents - bounds.Center, 1.f / bounds.Size()});
}

}

SceneSettings* SceneSettings::Get() { return s_instance.Get(); }

void SceneSettings::SetBounds(const Bounds2& bounds) { PlaceLightmaps(_bounds = bounds); }

const Asset<Texture>& SceneSettings::GetCustomMap(int index) const {
    if (index < 0 || index > 2) throw ArgumentOutOfRange("index", "An area has three maps");
    return index == 0 ? customLightmap0 : index == 1 ? customLightmap1 : footStepMap;
}

void SceneSettings::Apply() const {
    Graphics::SetGlobalColor("tovanel_ShadowColor", shadowColor);
    SetLightmap(0, customLightmap0.Shared());
    SetLightmap(1, customLightmap1.Shared());
    PlaceLightmaps(_bounds);
    Graphics::SetAmbientColor(ambientColor);
    // A light that is missing, switched off or not directional gives a black sun.
    const bool shines = sunLight && sunLight->IsEnabled() && sunLight->directional;
    Graphics::SetGlobalColor("tovanel_SunColor",
                             shines ? sunLight->color * sunLight->intensity * sunIntensity : Black);
    Graphics::SetGlobalColor("tovanel_FogColorStart", fogColorStart);
    Graphics::SetGlobalColor("tovanel_FogColorEnd", fogColorEnd);
    // The parameters make distance * x + y run from 0 at fogStart to 1 at fogEnd: with 100 and 300
    // they are 0.005 and -0.5, so 200 gives 0.5. The tiny range avoids a division by zero when
    // both are equal.
    const float range = fogEnd == fogStart ? 1e-4f : fogEnd - fogStart;
    Graphics::SetGlobalVector("tovanel_FogParams", {1 / range, -fogStart / range, 0, 0});
}

void SceneSettings::OnCreated() { s_instance = this; }

void SceneSettings::OnEnabled() {
    if (footStepEffects.size() > MostFootStepEffects) {
        // The surplus entries are dropped from the component's own list, so the warning comes once
        // unless the list grows again.
        footStepEffects.resize(MostFootStepEffects);
        Log::Warning("Resized footStepEffects");
    }
    Apply();
}

void SceneSettings::OnDisabled() {
    SetLightmap(0, nullptr);
    SetLightmap(1, nullptr);
    Graphics::SetGlobalColor("tovanel_SunColor", Black);
    Graphics::SetGlobalColor("tovanel_ShadowColor", Black);
    Graphics::SetAmbientColor(Color(1));
}

}
