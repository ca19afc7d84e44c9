/*
 * Keeps the player's outfits, armors, accessories and relics in lists searched by id, and builds
 * the nodes that hold them. The lists of outfits, armors and accessories are taken once and then
 * changed record by record, while the relic list can be replaced at will. Relics are shared
 * objects joined with master data; the others are plain records.
 */
#include "world/ecs/entities/holdings/AvatarHoldings.h"

#include "data/masterdata/MasterDataTable.h"
#include "world/ecs/entities/holdings/Search.h"

namespace World {

using namespace Holdings;

void IAvatarSetComponent::SetAvatars(std::vector<CharacterAvatarInformation> avatars) {
    // The exchange returns the old flag and sets it in one step, so only the first list is taken,
    // even an empty one. AddOrUpdate leaves the flag alone: what it added before the first list is
    // overwritten by that list.
    if (!std::exchange(AlreadySet, true)) Avatars = std::move(avatars);
}

void IAvatarSetComponent::AddOrUpdate(const CharacterAvatarInformation& avatar) {
    AddOrReplace(Avatars, avatar, &CharacterAvatarInformation::SetId);
}

const CharacterAvatarInformation* IAvatarSetComponent::Find(int64_t setId) const {
    return FirstWith(Avatars, &CharacterAvatarInformation::SetId, setId);
}

void IArmorBagComponent::SetBag(std::vector<Types::Armor> armors) {
    if (!std::exchange(AlreadySetBag, true)) Armors = std::move(armors);
}

void IArmorBagComponent::AddOrUpdateArmor(const Types::Armor& armor) {
    AddOrReplace(Armors, armor, &Types::Armor::MasterArmorId);
}

const Types::Armor* IArmorBagComponent::FindArmor(int32_t masterArmorId) const {
    return FirstWith(Armors, &Types::Armor::MasterArmorId, masterArmorId);
}

void IAccessoryBagComponent::SetBag(std::vector<Types::Accessory> accessories) {
    if (!std::exchange(AlreadySetBag, true)) Accessories = std::move(accessories);
}

void IAccessoryBagComponent::AddOrUpdateAccessory(const Types::Accessory& accessory) {
    AddOrReplace(Accessories, accessory, &Types::Accessory::MasterAccessoryId);
}

const Types::Accessory* IAccessoryBagComponent::FindAccessory(int32_t masterAccessoryId) const {
    return FirstWith(Accessories, &Types::Accessory::MasterAccessoryId, masterAccessoryId);
}

// Has no guard, unlike the other bags here: each call replaces the whole list.
void IRelicBagComponent::SetRelicBag(std::vector<std::shared_ptr<RelicInfo>> relics) {
    Relics = std::move(relics);
    AlreadySetRelicBag = true;
}

void IRelicBagComponent::AddOrUpdateRelic(const Types::Accessory& accessory) {
    const int32_t id = int32_t(accessory.MasterAccessoryId);
    // A held relic is changed in place, so whoever shares the object sees the change, and no
    // master row is looked up.
    if (const auto held = FindRelic(id)) return held->UpdateRelic(accessory);
    const Data::MasterDataTable& master = Data::Master();
    const RelicInfo::Row* const row = master.ExcelAccessoryTable->Find(id);
    // The second lookup depends on the first: the accessory's row gives the id of the display row.
    const RelicInfo::VisualRow* const visual =
        row ? master.RelicInfoTable->Find(row->DisplayInfoId) : nullptr;
    if (visual) Relics.push_back(std::make_shared<RelicInfo>(accessory, *row, *visual));
}

std::shared_ptr<RelicInfo> IRelicBagComponent::FindRelic(int32_t masterAccessoryId) const {
    return FindShared(Relics, masterAccessoryId, &RelicInfo::Id);
}

AvatarSetNode& AvatarBagFactory::BuildAvatarSet(int64_t id) {
    return BuildPlain<AvatarSetNode, IAvatarSetComponent>(id);
}

ArmorBagNode& AvatarBagFactory::BuildArmorBag(int64_t id) {
    return BuildPlain<ArmorBagNode, IArmorBagComponent>(id);
}

AccessoryBagNode& AvatarBagFactory::BuildAccessoryBag(int64_t id) {
    // One node with two bags under one id. They are filled apart: SetBag does not touch the
    // relics, nor SetRelicBag the accessories.
    return BuildPlain<AccessoryBagNode, IAccessoryBagComponent, IRelicBagComponent>(id);
}

}
