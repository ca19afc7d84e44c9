#pragma once

#include <optional>

#include "data/masterdata/Creatures.h"
#include "data/masterdata/EquipmentVisuals.h"
#include "data/masterdata/Races.h"
#include "world/views/builder/CharacterConfig.h"
#include "world/views/builder/CharacterMesh.h"

namespace Data {
class MasterDataTable;
}

namespace World::AsyncBuilder {

// The mesh parts of a set but for some.
constexpr Data::Geosets Clear(Data::Geosets set, Data::Geosets what) {
    return Data::Geosets(int32_t(set) & ~int32_t(what));
}

// What is built like a character: a race's skeleton with parts of a body.
struct BodyInfo {
    // The models of one slot, and the picture that they are painted with.
    struct Part {
        BodySlot Slot;
        std::vector<std::string> ModelPaths;
        std::string TexturePath;
    };

    Data::RaceInfoTable::RaceInfo RaceInfo;
    Data::ColorTable::ColorRow HairColor, SkinColor, EyeColor;
    // Without those that an accessory or another piece of armour covers.
    std::vector<Part> Parts;
};

// All that the master data says of the looks of one unit. It is a copy: the rows may go during a build.
struct UnitInfo {
    std::optional<BodyInfo> Body;
    // None for a player's character.
    std::optional<Data::CreatureInfoTable::CreatureInfo> CreatureInfo;
    // The last is put on first.
    std::vector<Data::AccessoryInfoTable::AccessoryInfo> Accessories;
    std::optional<Data::WeaponInfoTable::WeaponInfo> Weapon;
    glm::vec3 Scale{1};
    std::vector<LegacyAttachment> Attachments;
    std::vector<std::string> SoundPaths;
    std::string ModelPath, AnimationKitPath, DeathEffectPath;
};

// None where a row is missing, but that of a weapon or an accessory.
std::optional<UnitInfo> FindUnitInfo(const Data::MasterDataTable& master, const CharacterConfig& config);
std::optional<UnitInfo> FindUnitInfo(const Data::MasterDataTable& master, int32_t creatureID, bool isNpc);

}
