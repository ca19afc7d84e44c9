#include "tools/models/kit/Templates.h"
#include "tools/models/things/Things.h"
#include "tools/models/things/Weapons.h"

namespace Models {

namespace {

void WriteWeapons() {
    const std::string folder = "weapons/", file = folder + "shapes.glb";
    Model model;
    for (const auto& [name, mesh] : Weapons()) {
        model.Meshes[name] = {{mesh, ThingLook}};
        WriteJson(BuiltIn + folder + name, {{"MeshRenderer", RendererOf(file, model, name)},
                                            {"LegacyWeaponComponent", Json::object()}});
    }
    Write(BuiltIn + file, model.File());
}

void WriteHarvestPoints() {
    const std::string folder = "harvest/", file = folder + "shapes.glb";
    Model model;
    // Nobody walks through its body. It looks as scenery does, or it would show through who stands before it.
    const auto add = [&](const std::string& name, const Mesh& mesh, const std::string& effect, vec3 body) {
        model.Meshes[name] = {{mesh, {"Lit"}}};
        WriteJson(BuiltIn + folder + name, {{"MeshRenderer", RendererOf(file, model, name)},
                                            {"NavigationObstacle", {{"size", body}}},
                                            {"children", ListOf({{"template", "effects/" + effect}})}});
    };
    add("TomatoBush", TomatoBush(), "Twinkle", {.3f, 1, .1f});
    add("PepperBush", PepperBush(), "Twinkle", {.3f, 1, .1f});
    add("SaltRock", SaltRock(), "Twinkle", {.5f, 1, .2f});
    add("MushroomRing", MushroomRing(), "Twinkle", {.3f, 1, .1f});
    add("FishingSpot", Pond(), "Ripples", {1.1f, 1, .7f});
    Write(BuiltIn + file, model.File());
}

const Work s_weapons(&WriteWeapons), s_harvestPoints(&WriteHarvestPoints);

}

}
