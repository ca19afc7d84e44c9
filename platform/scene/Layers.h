#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// The layers of objects, which cameras and searches choose from.
namespace Platform::Layers {

constexpr int Default = 0;
constexpr int Terrain = 8;
constexpr int Background = 9;
constexpr int TerrainCollision = 10;
constexpr int TerrainObstacle = 11;
constexpr int Unit = 13;
constexpr int Player = 14;
constexpr int HUD = 15;
constexpr int FaceIcon = 21;
constexpr int UIRenderTarget1 = 22;
constexpr int UIRenderTarget2 = 23;
constexpr int IntermezzoBackground = 24;

// -1 for an unknown name.
int ByName(std::string_view name);
std::vector<std::string> Names();

constexpr uint32_t Mask(int layer) { return uint32_t(1) << layer; }

}
