#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "network/records/Characters.h"
#include "network/records/Items.h"

namespace World {

// An item of an appearance, and the visual kit that shows it.
struct AvatarPartId {
    static const AvatarPartId Empty;

    constexpr AvatarPartId() = default;
    // For what has no kit apart from its own row: faces, hair, colours.
    constexpr explicit AvatarPartId(int32_t masterId) : MasterId(masterId), VisualKitId(masterId) {}
    constexpr AvatarPartId(int32_t masterId, int32_t visualKitId)
        : MasterId(masterId), VisualKitId(visualKitId) {}

    bool IsEmpty() const { return *this == AvatarPartId(); }
    bool operator==(const AvatarPartId&) const = default;

    int32_t MasterId = -1;
    int32_t VisualKitId = -1;
};
inline const AvatarPartId AvatarPartId::Empty;

// How a character looks.
struct CharacterAvatarInformation {
    std::string AvatarDigest;  // the server's, by which built views are kept; empty where unknown
    int64_t SetId = -1;        // the number under which it is saved
    Types::Race Race{};
    AvatarPartId FaceId, EyeColorId, HairStyleId, HairColorId, SkinColorId, MainWeaponId;
    // By the number of the slot.
    std::array<AvatarPartId, 4> AccessoryIds, ArmorIds;

    // Whatever their numbers and digests.
    bool IsSameAvatar(const CharacterAvatarInformation& other) const;
    Types::CharacterShape ToCharacterShapeType() const;

    // Empty for a number that is no slot.
    AvatarPartId GetAccessoryId(Types::AccessorySlot slot) const;
    AvatarPartId GetArmorId(Types::ArmorSlot slot) const;

    // False, and nothing changes, where that item is there already, or the number is no slot.
    bool SetAccessoryId(Types::AccessorySlot slot, int32_t masterAccessoryId, int32_t accessoryVisualKitId);
    bool SetArmorId(Types::ArmorSlot slot, int32_t masterArmorId, int32_t armorVisualKitId);
    bool SetHairStyleId(int32_t masterId, int32_t visualKitId);
    bool SetHairColorId(int32_t masterId, int32_t visualKitId);
    bool SetEyeColorId(int32_t masterId, int32_t visualKitId);
    bool SetSkinColorId(int32_t masterId, int32_t visualKitId);
};

}
