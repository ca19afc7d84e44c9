#pragma once

#include <string>
#include <vector>

#include "network/records/Characters.h"

namespace World {

// How a character is to look, by the rows of the tables of looks.
struct CharacterConfig {
    // The avatar's digest; a build does not read it.
    std::string CharacterKey;
    Types::Race Race{};
    int32_t FaceStyleRef = -1, HairColorRef = -1, HairStyleRef = -1, SkinColorRef = -1, EyeColorRef = -1;
    // Where there is no such armour, it wears that of its race.
    int32_t ArmsRef = -1, ChestRef = -1, PantsRef = -1, BootsRef = 1;
    int32_t WeaponRef = -1;
    std::vector<int32_t> AccessoryRefs;
};

struct CharacterAvatarInformation;

CharacterConfig ToCharacterConfig(const CharacterAvatarInformation& avatar);

}
