#pragma once

#include <memory>
#include <vector>

#include "world/ecs/components/CharacterAvatarInformation.h"
#include "world/ecs/components/RelicInfo.h"
#include "world/ecs/entities/PlainFactory.h"

// What a bag finds is null where it has none, and good until the bag changes.
namespace World {

// The saved outfits.
struct IAvatarSetComponent : virtual IComponent {
    std::vector<CharacterAvatarInformation> Avatars;
    bool AlreadySet = false;
    int64_t CurrentSetId = 0;  // of the one that is worn

    // Does nothing but the first time.
    void SetAvatars(std::vector<CharacterAvatarInformation> avatars);
    void AddOrUpdate(const CharacterAvatarInformation& avatar);
    const CharacterAvatarInformation* Find(int64_t setId) const;
};

struct IArmorBagComponent : virtual IComponent {
    std::vector<Types::Armor> Armors;
    bool AlreadySetBag = false;

    // Does nothing but the first time.
    void SetBag(std::vector<Types::Armor> armors);
    void AddOrUpdateArmor(const Types::Armor& armor);
    const Types::Armor* FindArmor(int32_t masterArmorId) const;
};

struct IAccessoryBagComponent : virtual IComponent {
    std::vector<Types::Accessory> Accessories;
    bool AlreadySetBag = false;

    // Does nothing but the first time.
    void SetBag(std::vector<Types::Accessory> accessories);
    void AddOrUpdateAccessory(const Types::Accessory& accessory);
    const Types::Accessory* FindAccessory(int32_t masterAccessoryId) const;
};

struct IRelicBagComponent : virtual IComponent {
    std::vector<std::shared_ptr<RelicInfo>> Relics;
    bool AlreadySetRelicBag = false;

    void SetRelicBag(std::vector<std::shared_ptr<RelicInfo>> relics);
    // A new one without its master rows is left out.
    void AddOrUpdateRelic(const Types::Accessory& accessory);
    std::shared_ptr<RelicInfo> FindRelic(int32_t masterAccessoryId) const;
};

struct AvatarSetNode : Node {
    Ref<IAvatarSetComponent> AvatarSet;
    FIELDS(AvatarSet);
};

struct ArmorBagNode : Node {
    Ref<IArmorBagComponent> ArmorBag;
    FIELDS(ArmorBag);
};

struct AccessoryBagNode : Node {
    Ref<IAccessoryBagComponent> AccessoryBag;
    Ref<IRelicBagComponent> RelicBag;
    FIELDS(AccessoryBag, RelicBag);
};

struct AvatarBagFactory final : PlainFactory {
    using PlainFactory::PlainFactory;
    AvatarSetNode& BuildAvatarSet(int64_t id);
    ArmorBagNode& BuildArmorBag(int64_t id);
    AccessoryBagNode& BuildAccessoryBag(int64_t id);
};

}
