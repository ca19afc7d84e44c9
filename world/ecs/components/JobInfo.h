#pragma once

#include <memory>

#include "data/records/CharacterStatus.h"
#include "world/ecs/components/ActivatableWeapon.h"
#include "world/ecs/components/WeaponDeckInfo.h"

namespace World {

// One job of the character. Its numbers are -1 until the server has sent the job itself.
struct JobInfo {
    explicit JobInfo(const Types::Job& job);
    explicit JobInfo(std::shared_ptr<WeaponDeckInfo> deckInfo);
    JobInfo(const Types::Job& job, std::shared_ptr<WeaponDeckInfo> deckInfo, const CharacterStatus& jobStatus,
            const CharacterStatus& limitStatus, AvatarPassives avatarPassives);

    // What belongs to another job is logged and changes nothing.
    void UpdateJob(const Types::Job& job);
    void UpdateDeck(std::shared_ptr<WeaponDeckInfo> deckInfo);
    void UpdateStatus(const CharacterStatus& collectionStatus, const CharacterStatus& limitStatus);
    void UpdateAvatarPassives(AvatarPassives avatarPassives);

    // These throw while it has no deck.
    int64_t DeckId() const;
    const std::shared_ptr<WeaponInfo>& MainWeapon() const;
    const WeaponSlots& LeadWeapons() const;
    const WeaponSlots& SubWeapons() const;

    int32_t MasterJobId = -1;
    int32_t Level = -1;
    int64_t ExperiencePoint = -1;
    int32_t MainDeckSlotCount = -1, LeadDeckSlotCount = -1, SubDeckSlotCount = -1;
    WeaponClasses SpecialityWeaponClasses;
    std::shared_ptr<WeaponDeckInfo> DeckInfo;
    CharacterStatus CollectionStatus, LimitStatus;

    bool AlreadySetAvatarPassive = false;
    AvatarPassives AvatarPassiveList;
    // What the passives give.
    WeaponClasses AdditionMainWeaponClasses;
    World::WeaponCostCorrectionTable WeaponCostCorrectionTable;

  private:
    void UpdateAdditionMainWeaponClasses();
};

}
