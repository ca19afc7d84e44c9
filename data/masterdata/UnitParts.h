/*
 * Defines the flags, attachment points and per-race entries that models are put together from, and
 * the rules for choosing among them. ForRace picks the entry that suits a race from any list whose
 * entries have a Race, and GetRef uses it to get the number of a model.
 */
#pragma once

#include <cstdint>
#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>
#include <string>
#include <vector>

#include "network/records/Characters.h"
#include "platform/core/Enum.h"
#include "platform/core/Fields.h"

// What the looks of characters, creatures and their equipment are put together from.
namespace Data {

// Mesh parts of a body; flags.
ENUM(Geosets, (None, 0), (Hair_Front, 1), (Hair_Top, 2), (Hair_Under, 4), (Hair_Nape, 8), (Hair_Aho, 16),
     (Hair_Ponytail, 32), (Hair_Tails, 64), (Hair_Long, 128), (Hair_Sides, 256), (Face_Eyes, 512),
     (Face_Mouth, 1024), (Face_Ears, 2048), (Face_Neck, 4096), (Body_Chest, 32768), (Body_Arms, 65536),
     (Body_Pants, 131072), (Body_Boots, 262144));

constexpr Geosets operator|(Geosets a, Geosets b) { return Geosets(int32_t(a) | int32_t(b)); }
// All bits of part must be set: a mask of 1 does not contain 3, but 3 contains 1. None is
// contained in every mask.
constexpr bool Contains(Geosets mask, Geosets part) {
    return (int32_t(mask) & int32_t(part)) == int32_t(part);
}

// Flags.
ENUM(WeaponState, (None, 0), (Drawn, 1), (Withdrawn, 2), (Raised, 8));

// Plain numbers, not flags, so they must not be combined with |.
ENUM(AttachmentName, (None, 0), (Visual0, 1), (Visual1, 2), (Visual2, 3), (Visual3, 4), (Visual4, 5),
     (Visual5, 6), (Visual6, 7), (Visual7, 8), (Root, 9), (Head, 10), (Chest, 11), (HandLeft, 12),
     (HandRight, 13), (FootLeft, 14), (FootRight, 15), (Hips, 16), (WeaponLeft, 17), (WeaponRight, 18),
     (ShoulderLeft, 19), (ShoulderRight, 20));

struct LegacyAttachment {
    AttachmentName Name{};
    std::string Bone;
    glm::vec3 Offset;
    FIELDS(Name, Bone, Offset);
};

struct ItemAttachment {
    Types::Race Race{};
    bool Visible = false;
    std::string BoneName;
    glm::vec3 Offset;
    glm::quat Rotation;
    glm::vec3 Scale;
    FIELDS(Race, Visible, BoneName, Offset, Rotation, Scale);
};

struct ItemModelData {
    Types::Race Race{};
    int32_t ModelRef = -1;  // row of ModelInfoTable
    std::string IconPath;
    FIELDS(Race, ModelRef, IconPath);
};

// The first entry of that race, else the last one for every race, else none.
template <class Entry>
const Entry* ForRace(const std::vector<Entry>& entries, Types::Race race) {
    // Remembered while the search goes on, since an entry of the exact race may still follow one
    // for every race.
    const Entry* forAll = nullptr;
    for (const Entry& entry : entries) {
        // Tested first, so asking for Race::None itself gives the first such entry, not the last.
        if (entry.Race == race) return &entry;
        if (entry.Race == Types::Race::None) forAll = &entry;
    }
    return forAll;
}

// -1 where there is none.
inline int32_t GetRef(const std::vector<ItemModelData>& models, Types::Race race) {
    const ItemModelData* const model = ForRace(models, race);
    // An entry whose ModelRef was left at -1 looks the same to the caller as no entry.
    return model ? model->ModelRef : -1;
}

}
