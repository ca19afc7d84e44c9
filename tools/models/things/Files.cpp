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
    const auto add = [&](const std::string& name, const Mesh& mesh, const std::string& effect) {
        model.Meshes[name] = {{mesh, ThingLook}};
        WriteJson(BuiltIn + folder + name, {{"MeshRenderer", RendererOf(file, model, name)},
                                            {"children", ListOf({{"template", "effects/" + effect}})}});
    };
    add("TomatoBush", TomatoBush(), "Twinkle");
    add("MushroomRing", MushroomRing(), "Twinkle");
    add("FishingSpot", Pond(), "Ripples");
    Write(BuiltIn + file, model.File());
}

const Work s_weapons(&WriteWeapons), s_harvestPoints(&WriteHarvestPoints);

}

}
