/*
 * Turns layer names into numbers and lists the names, both from one table: a layer that is missing
 * there is unknown to ByName and absent from Names.
 */
#include "platform/scene/Layers.h"

namespace Platform::Layers {

namespace {

constexpr struct {
    std::string_view name;
    int number;
} Known[] = {
    {"Default", Default},
    {"Terrain", Terrain},
    {"Background", Background},
    {"TerrainCollision", TerrainCollision},
    {"TerrainObstacle", TerrainObstacle},
    {"Unit", Unit},
    {"Player", Player},
    {"HUD", HUD},
    {"FaceIcon", FaceIcon},
    {"UIRenderTarget1", UIRenderTarget1},
    {"UIRenderTarget2", UIRenderTarget2},
    {"IntermezzoBackground", IntermezzoBackground},
};

}

int ByName(std::string_view name) {
    for (const auto& layer : Known) {
        // The match is exact, case included: "HUD" gives 15, "hud" gives -1.
        if (layer.name == name) return layer.number;
    }
    return -1;
}

std::vector<std::string> Names() {
    std::vector<std::string> names;
    for (const auto& layer : Known) names.emplace_back(layer.name);
    return names;
}

}
