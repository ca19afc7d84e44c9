/*
 * Turns an avatar's part IDs into the references a build works from, taking the VisualKitId of
 * each.
 */
#include "world/views/builder/CharacterConfig.h"

#include "world/ecs/components/CharacterAvatarInformation.h"

namespace World {

CharacterConfig ToCharacterConfig(const CharacterAvatarInformation& avatar) {
    // Fields must stay in the order of their declaration, as designated initializers require. All
    // but AccessoryRefs are set, so the defaults of the struct, such as 1 for the boots, don't
    // survive here.
    CharacterConfig config{.CharacterKey = avatar.AvatarDigest,
                           .Race = avatar.Race,
                           .FaceStyleRef = avatar.FaceId.VisualKitId,
                           .HairColorRef = avatar.HairColorId.VisualKitId,
                           .HairStyleRef = avatar.HairStyleId.VisualKitId,
                           .SkinColorRef = avatar.SkinColorId.VisualKitId,
                           .EyeColorRef = avatar.EyeColorId.VisualKitId,
                           .ArmsRef = avatar.GetArmorId(Types::ArmorSlot::Arms).VisualKitId,
                           .ChestRef = avatar.GetArmorId(Types::ArmorSlot::Chest).VisualKitId,
                           .PantsRef = avatar.GetArmorId(Types::ArmorSlot::Pants).VisualKitId,
                           .BootsRef = avatar.GetArmorId(Types::ArmorSlot::Boots).VisualKitId,
                           .WeaponRef = avatar.MainWeaponId.VisualKitId};
    // Empty entries are skipped, so positions aren't kept: 7, empty, 9 becomes 7, 9.
    for (const AvatarPartId& accessory : avatar.AccessoryIds) {
        if (!accessory.IsEmpty()) config.AccessoryRefs.push_back(accessory.VisualKitId);
    }
    return config;
}

}
