/*
 * Translates looks between server records and CharacterAvatarInformation. Both builders share one
 * template for shape and clothes, then add what only their record has: digest and weapon for an
 * Avatar, the set number for an AvatarSet. Clothes take two lookups in master data, from the item
 * to its visual and from the visual to its slot. The way back needs no master data, because each
 * part keeps its master id beside the visual id.
 */
#include "world/mediators/equipment/AvatarDataConverter.h"

#include "data/masterdata/EquipmentVisuals.h"
#include "data/masterdata/Items.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Weapons.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"

namespace World {

namespace {

using namespace Platform;
using Data::MasterDataTable;

// A template, because Avatar and AvatarSet are separate types that share these field names. Shape
// ids are taken over without a lookup; only armor and accessories are checked against master data.
CharacterAvatarInformation FromShapeAndClothes(const auto& avatar) {
    CharacterAvatarInformation info;
    info.Race = avatar.Race;
    info.FaceId = AvatarPartId(int32_t(avatar.Shape.FaceId));
    info.HairStyleId = AvatarPartId(int32_t(avatar.Shape.HairId));
    info.HairColorId = AvatarPartId(int32_t(avatar.Shape.HairColorId));
    info.SkinColorId = AvatarPartId(int32_t(avatar.Shape.SkinColorId));
    info.EyeColorId = AvatarPartId(int32_t(avatar.Shape.EyeColorId));
    AvatarDataConverter::SetupArmorInfo(info, avatar.MasterArmorIds);
    AvatarDataConverter::SetupAccessoryInfo(info, avatar.MasterAccessoryIds);
    return info;
}

// Empty slots are left out, so a position in the result says nothing about the slot: parts 7,
// empty, 9 give {7, 9}. The setup methods find the slot again from master data.
std::vector<int64_t> MasterIdsOfWorn(const auto& parts) {
    std::vector<int64_t> ids;
    for (const AvatarPartId& part : parts) {
        if (!part.IsEmpty()) ids.push_back(part.MasterId);
    }
    return ids;
}

}

CharacterAvatarInformation AvatarDataConverter::BuildCharacterViewInformation(const Types::Avatar& avatar) {
    CharacterAvatarInformation info = FromShapeAndClothes(avatar);
    info.AvatarDigest = avatar.Digest;
    // Without a row for the weapon id, MainWeaponId stays as it was default built, and nothing is
    // logged.
    if (const auto* weapon = Data::Master().WeaponTable->Find(int32_t(avatar.MasterWeaponId))) {
        info.MainWeaponId = AvatarPartId(weapon->ID, weapon->DisplayInfoId);
    }
    return info;
}

CharacterAvatarInformation AvatarDataConverter::BuildCharacterViewInformation(
    const Types::AvatarSet& avatarSet) {
    CharacterAvatarInformation info = FromShapeAndClothes(avatarSet);
    info.SetId = avatarSet.SetNumber;
    return info;
}

// Reverses the builder above. A negative weapon master id, such as -1, is sent as 0.
Types::Avatar AvatarDataConverter::ToAvatar(const CharacterAvatarInformation& info) {
    return {.Race = info.Race,
            .Shape = info.ToCharacterShapeType(),
            .MasterArmorIds = MasterIdsOfWorn(info.ArmorIds),
            .MasterAccessoryIds = MasterIdsOfWorn(info.AccessoryIds),
            .MasterWeaponId = std::max(info.MainWeaponId.MasterId, 0),
            .Digest = info.AvatarDigest};
}

// SetId goes back as the set number, which tells the server which outfit is meant.
Types::AvatarSet AvatarDataConverter::ToAvatarSet(const CharacterAvatarInformation& info) {
    return {.SetNumber = info.SetId,
            .Race = info.Race,
            .Shape = info.ToCharacterShapeType(),
            .MasterArmorIds = MasterIdsOfWorn(info.ArmorIds),
            .MasterAccessoryIds = MasterIdsOfWorn(info.AccessoryIds)};
}

// Adds to what info already wears: slots are not cleared first, and an empty list changes nothing.
// The slot is known only from the visual row, so a piece without one cannot be placed. A failed
// lookup skips that piece, and the loop goes on with the rest.
void AvatarDataConverter::SetupArmorInfo(CharacterAvatarInformation& info,
                                         const std::vector<int64_t>& armorIds) {
    const MasterDataTable& masters = Data::Master();
    for (const int64_t id : armorIds) {
        const auto* armor = masters.ExcelArmorTable->Find(int32_t(id));
        if (!armor) {
            Log::Error(Format("Missing MasterArmorId<{0}> in excelArmorTable", id));
        } else if (const auto* visual = masters.ArmorTable->Find(armor->DisplayInfoId)) {
            info.SetArmorId(visual->ArmorSlot, armor->ID, visual->ID);
        } else {
            Log::Error(Format("Missing ArmorVisulKitId<{0}> MasterArmorId<{1}>", armor->DisplayInfoId, id));
        }
    }
}

// Works as SetupArmorInfo does, with the accessory tables.
void AvatarDataConverter::SetupAccessoryInfo(CharacterAvatarInformation& info,
                                             const std::vector<int64_t>& accessoryIds) {
    const MasterDataTable& masters = Data::Master();
    for (const int64_t id : accessoryIds) {
        const auto* accessory = masters.ExcelAccessoryTable->Find(int32_t(id));
        if (!accessory) {
            Log::Error(Format("Missing MasterAccessoryId<{0}> in excelAccessoryTable", id));
        } else if (const auto* visual = masters.AccessoryInfoTable->Find(accessory->DisplayInfoId)) {
            info.SetAccessoryId(visual->Slot, accessory->ID, visual->ID);
        } else {
            Log::Error(Format("Missing AccessoryVisulKitId<{0}> MasterAccessoryId<{1}>",
                              accessory->DisplayInfoId, id));
        }
    }
}

}
