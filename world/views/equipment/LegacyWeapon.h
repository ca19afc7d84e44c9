#pragma once

#include <optional>

#include "world/views/equipment/Equipment.h"
#include "world/views/skeleton/AttachmentHelper.h"

namespace World {

class WeaponRack;

// A blade, a sheath, a shield: one piece of a weapon, with its places when drawn, put away and raised.
class LegacyWeaponComponent : public EquipmentPiece {
  public:
    using Attachments = std::vector<ItemAttachment>;

    // Flags: when it may be seen.
    Data::WeaponState ActiveStates{};
    Attachments DrawnAttachments, WithdrawnAttachments, RaisedAttachments;

    static Data::WeaponState GetWeaponState(bool isDrawn, bool isRaised);
    // The drawn ones stand in for those that it lacks.
    const Attachments& GetAttachments(bool isDrawn, bool isRaised) const;

    void AttachToUnit(LegacyUnit& unit, bool isDrawn, bool isRaised);
    using EquipmentPiece::SetVisible;
    void SetVisible(bool value, const LegacyUnit& unit, bool isDrawn);

    // The points on it at which effects play.
    void SetAttachments(std::vector<LegacyAttachment> attachments);
    AttachmentHelper& GetAttachmentHelper() { return _attachmentHelper.value(); }

    void OnCreated() override;
    void OnEnabled() override { SetVisible(IsVisible(), true); }

  private:
    bool IsActiveIn(Data::WeaponState state) const { return int32_t(ActiveStates) & int32_t(state); }

    std::shared_ptr<LegacySkeleton> _skeleton;
    std::optional<AttachmentHelper> _attachmentHelper;
};

// A weapon as it is seen and heard, with the presentations of its skills below it.
class LegacyWeapon : public Equipment<LegacyWeaponComponent> {
  public:
    // The master weapon's.
    int32_t ID = -1;
    // What the unit, its hat and its cloak play while it holds this.
    Asset<AnimationKit> CharacterAnimations, HatAnimations, CloakAnimations;
    SoundList Sounds;

    void AddSkill(Skill* skill);
    const std::vector<Ref<Skill>>& Skills() const { return _skills; }
    bool HasActiveSkill() const;

    void AttachToUnit(LegacyUnit& unit, bool isDrawn, bool isRaised);
    void SetVisible(bool value, const LegacyUnit& unit, bool isDrawn);
    void SetComponentVisible(int32_t index, bool value);
    void PlaySound(int32_t index);

    void OnStored(WeaponRack& rack);
    void OnPickedUp() { Object().SetActive(true); }

  private:
    std::vector<Ref<Skill>> _skills;
};

}
