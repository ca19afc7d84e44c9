/*
 * Places the pieces of a weapon for its drawn, raised or put-away state and decides which of them
 * are seen. Attaching first empties the unit's hands; then each piece picks its list by state and
 * its place by race, and enters itself as held if it hangs at a hand bone. A piece shows only if
 * both its place and its state flags allow it. Storing gathers the pieces from the bones again.
 */
#include "world/views/equipment/LegacyWeapon.h"

#include <strings.h>

#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"
#include "world/views/LegacyUnit.h"
#include "world/views/equipment/WeaponRack.h"
#include "world/views/skills/Skill.h"

namespace World {

COMPONENT(LegacyWeaponComponent);

using Data::WeaponState;

void LegacyWeaponComponent::OnCreated() {
    EquipmentPiece::OnCreated();
    _skeleton = LegacySkeleton::OfModel(Object());
    // Gives the helper a value from the start, as value() throws on an empty optional. It must
    // follow the skeleton, from which the helper is built.
    SetAttachments({});
}

void LegacyWeaponComponent::SetAttachments(std::vector<LegacyAttachment> attachments) {
    _attachmentHelper.emplace(_skeleton, std::move(attachments));
}

WeaponState LegacyWeaponComponent::GetWeaponState(bool isDrawn, bool isRaised) {
    // Raised counts only for a drawn weapon: put away and raised is still Withdrawn.
    if (!isDrawn) return WeaponState::Withdrawn;
    return isRaised ? WeaponState::Raised : WeaponState::Drawn;
}

const LegacyWeaponComponent::Attachments& LegacyWeaponComponent::GetAttachments(bool isDrawn,
                                                                                bool isRaised) const {
    if (!isDrawn && !WithdrawnAttachments.empty()) return WithdrawnAttachments;
    if (isDrawn && isRaised && !RaisedAttachments.empty()) return RaisedAttachments;
    return DrawnAttachments;
}

void LegacyWeaponComponent::AttachToUnit(LegacyUnit& unit, bool isDrawn, bool isRaised) {
    const ItemAttachment& attachment = GetAttachment(unit.Race, GetAttachments(isDrawn, isRaised));
    Attach(unit, attachment);
    // Letter case does not matter, so L_Weapon sets the left hand too.
    if (strcasecmp(attachment.BoneName.c_str(), "l_weapon") == 0) unit.LeftWeapon = this;
    if (strcasecmp(attachment.BoneName.c_str(), "r_weapon") == 0) unit.RightWeapon = this;
    SetVisible(attachment.Visible && IsActiveIn(GetWeaponState(isDrawn, isRaised)));
}

void LegacyWeaponComponent::SetVisible(bool value, const LegacyUnit& unit, bool isDrawn) {
    const ItemAttachment& attachment = GetAttachment(unit.Race, GetAttachments(isDrawn, false));
    SetVisible(value && attachment.Visible && IsActiveIn(GetWeaponState(isDrawn, false)));
}

void LegacyWeapon::AddSkill(Skill* skill) { _skills.emplace_back(skill); }

bool LegacyWeapon::HasActiveSkill() const {
    return std::ranges::any_of(_skills, [](const Ref<Skill>& skill) { return skill && skill->IsActive(); });
}

void LegacyWeapon::AttachToUnit(LegacyUnit& unit, bool isDrawn, bool isRaised) {
    // A piece sets a hand but never clears one, so without this a hand could keep a piece of the
    // former weapon.
    unit.LeftWeapon = unit.RightWeapon = nullptr;
    EachPiece([&](LegacyWeaponComponent& piece) { piece.AttachToUnit(unit, isDrawn, isRaised); });
    Object().SetParent(&unit.Object(), Keep::Local);
}

void LegacyWeapon::SetVisible(bool value, const LegacyUnit& unit, bool isDrawn) {
    _visible = value;
    EachPiece([&](LegacyWeaponComponent& piece) { piece.SetVisible(value, unit, isDrawn); });
}

void LegacyWeapon::SetComponentVisible(int32_t index, bool value) {
    if (index < 0 || index >= std::ssize(Components()))
        return Log::Error(Format("{0} - invalid component index: {1}", Object().Name(), index));
    // While the weapon is hidden a piece cannot be shown, and the request is not kept: the
    // weapon's next SetVisible decides anew from place and state.
    if (const auto& piece = Components()[size_t(index)]) piece->SetVisible(value && _visible);
}

void LegacyWeapon::PlaySound(int32_t index) {
    if (!PlaySoundOf(Sounds, index, Object().WorldPosition()))
        Log::Error(Format("Invalid sound index: {0}", index));
}

void LegacyWeapon::OnStored(WeaponRack& rack) {
    // The pieces hang at the unit's bones, so switching off the weapon's object would not reach
    // them unless they came back below it first.
    EachPiece([&](LegacyWeaponComponent& piece) { piece.Object().SetParent(&Object(), Keep::Local); });
    Object().SetParent(&rack.Object(), Keep::Local);
    Object().SetActive(false);
}

}
