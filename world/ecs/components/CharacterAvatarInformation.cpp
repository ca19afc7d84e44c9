/*
 * Compares and changes the parts of a character's look, each a master id with its visual kit. The
 * setters go through Set, whose answer tells the caller whether the look changed; those for
 * accessories and armour first check the slot with IsSlot, as their getters do. A change made here
 * does not touch AvatarDigest.
 */
#include "world/ecs/components/CharacterAvatarInformation.h"

#include "platform/core/Format.h"
#include "platform/core/Log.h"

namespace World {

using namespace Platform;
using Avatar = CharacterAvatarInformation;

namespace {

// Only the master id is compared: on {10, 7}, setting 10 with kit 8 changes nothing, while 11 with
// kit 8 replaces both.
bool Set(AvatarPartId& part, int32_t masterId, int32_t visualKitId) {
    if (part.MasterId == masterId) return false;
    part = {masterId, visualKitId};
    return true;
}

// Guards the arrays, which are indexed by the slot's number. An unknown number is logged, and the
// callers then leave the array alone.
template <class Slot>
bool IsSlot(Slot slot) {
    if (!IsKnown(slot)) Log::Error(Format("An avatar has no slot {0}", slot));
    return IsKnown(slot);
}

}

bool Avatar::IsSameAvatar(const Avatar& other) const {
    // Two parts are equal only if both master id and kit are.
    return Race == other.Race && FaceId == other.FaceId && EyeColorId == other.EyeColorId &&
           HairStyleId == other.HairStyleId && HairColorId == other.HairColorId &&
           SkinColorId == other.SkinColorId && MainWeaponId == other.MainWeaponId &&
           AccessoryIds == other.AccessoryIds && ArmorIds == other.ArmorIds;
}

Types::CharacterShape Avatar::ToCharacterShapeType() const {
    // The shape takes the kit ids, not the master ids.
    return {.FaceId = FaceId.VisualKitId,
            .EyeColorId = EyeColorId.VisualKitId,
            .HairId = HairStyleId.VisualKitId,
            .HairColorId = HairColorId.VisualKitId,
            .SkinColorId = SkinColorId.VisualKitId};
}

AvatarPartId Avatar::GetAccessoryId(Types::AccessorySlot slot) const {
    return IsSlot(slot) ? AccessoryIds[size_t(slot)] : AvatarPartId::Empty;
}

AvatarPartId Avatar::GetArmorId(Types::ArmorSlot slot) const {
    return IsSlot(slot) ? ArmorIds[size_t(slot)] : AvatarPartId::Empty;
}

bool Avatar::SetAccessoryId(Types::AccessorySlot slot, int32_t masterAccessoryId,
                            int32_t accessoryVisualKitId) {
    return IsSlot(slot) && Set(AccessoryIds[size_t(slot)], masterAccessoryId, accessoryVisualKitId);
}

bool Avatar::SetArmorId(Types::ArmorSlot slot, int32_t masterArmorId, int32_t armorVisualKitId) {
    return IsSlot(slot) && Set(ArmorIds[size_t(slot)], masterArmorId, armorVisualKitId);
}

bool Avatar::SetHairStyleId(int32_t masterId, int32_t visualKitId) {
    return Set(HairStyleId, masterId, visualKitId);
}
bool Avatar::SetHairColorId(int32_t masterId, int32_t visualKitId) {
    return Set(HairColorId, masterId, visualKitId);
}
bool Avatar::SetEyeColorId(int32_t masterId, int32_t visualKitId) {
    return Set(EyeColorId, masterId, visualKitId);
}
bool Avatar::SetSkinColorId(int32_t masterId, int32_t visualKitId) {
    return Set(SkinColorId, masterId, visualKitId);
}

}
