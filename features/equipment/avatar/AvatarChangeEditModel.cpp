/*
 * Keeps an edited and a saved copy of each outfit and applies cards to the edited one. A card is
 * turned into a pair of ids by PartOf, and its category then decides which part of the outfit
 * SetPart writes or IsSelectedCard compares. A commit copies the edited state over the saved one,
 * while a reset copies it back.
 */
#include "features/equipment/avatar/AvatarChangeEditModel.h"

#include "platform/core/Format.h"
#include "platform/core/Log.h"

namespace Tovanel::UI {

using namespace Platform;
using World::AvatarPartId;

namespace {

// Takes the kit from whichever model the card holds. A card with neither armor nor accessory must
// have a shape model, as that pointer is followed unchecked.
AvatarPartId PartOf(const AvatarCardModel& card) {
    return {card.MasterId(), card.ArmorCardModel       ? card.ArmorCardModel->VisualKitId()
                             : card.AccessoryCardModel ? card.AccessoryCardModel->VisualKitId()
                                                       : card.ShapeCardModel->VisualKitId};
}

void LogUnsupported(AvatarCardType type) { Log::Info(Format("Not support CardType : {0}", type)); }

}

AvatarChangeEditModel::AvatarChangeEditModel(size_t currentIndex, const std::vector<Avatar>& sets,
                                             AvatarPartId mainWeapon)
    : _currentIndex(currentIndex) {
    for (Avatar set : sets) {
        // Set before the outfit is copied, so Editing and Master start with the same weapon and it
        // makes no difference between them.
        set.MainWeaponId = mainWeapon;
        _avatarSets.push_back({set, set});
    }
}

void AvatarChangeEditModel::SelectAvatarSet(size_t index) {
    // The exchange returns the former index. Choosing the current outfit again therefore leaves
    // the flag alone.
    if (std::exchange(_currentIndex, index) != index) _isChanged = false;
}

void AvatarChangeEditModel::SetParts(const AvatarCardModel& card) {
    SetPart(card.CategoryInfo(), PartOf(card));
}

void AvatarChangeEditModel::UnsetParts(const AvatarCardModel& card) {
    if (card.ShapeCardModel) {
        // The outfit and _isChanged both stay as they were, so a click on a worn hairstyle changes
        // nothing.
        LogUnsupported(card.CardType());
    } else {
        SetPart(card.CategoryInfo(), AvatarPartId::Empty);
    }
}

// Each setter's result replaces _isChanged instead of adding to it. An unsupported type leaves the
// flag untouched.
void AvatarChangeEditModel::SetPart(const AvatarCategoryInfo& category, AvatarPartId part) {
    Avatar& set = _avatarSets.at(_currentIndex).Editing;
    const auto [id, kit] = part;
    switch (category.CardType) {
        case AvatarCardType::Armor:
            _isChanged = set.SetArmorId(category.ArmorSlot, id, kit);
            break;
        case AvatarCardType::Accesory:
            _isChanged = set.SetAccessoryId(category.AccessorySlot, id, kit);
            break;
        case AvatarCardType::HairStyle:
            _isChanged = set.SetHairStyleId(id, kit);
            break;
        case AvatarCardType::HairColor:
            _isChanged = set.SetHairColorId(id, kit);
            break;
        case AvatarCardType::EyeColor:
            _isChanged = set.SetEyeColorId(id, kit);
            break;
        case AvatarCardType::SkinColor:
            _isChanged = set.SetSkinColorId(id, kit);
            break;
        default:
            LogUnsupported(category.CardType);
    }
}

// Armor and accessories match by master id within their slot, hair and colours by visual kit id.
// Two owned pieces with the same master id therefore both count as selected.
bool AvatarChangeEditModel::IsSelectedCard(const AvatarCardModel& card) const {
    const Avatar& set = CurrentAvatarSet();
    const AvatarCategoryInfo& category = card.CategoryInfo();
    const auto [id, kit] = PartOf(card);
    switch (category.CardType) {
        case AvatarCardType::Armor:
            return set.GetArmorId(category.ArmorSlot).MasterId == id;
        case AvatarCardType::Accesory:
            return set.GetAccessoryId(category.AccessorySlot).MasterId == id;
        case AvatarCardType::HairStyle:
            return set.HairStyleId.VisualKitId == kit;
        case AvatarCardType::HairColor:
            return set.HairColorId.VisualKitId == kit;
        case AvatarCardType::EyeColor:
            return set.EyeColorId.VisualKitId == kit;
        case AvatarCardType::SkinColor:
            return set.SkinColorId.VisualKitId == kit;
        default:
            LogUnsupported(category.CardType);
            return false;
    }
}

bool AvatarChangeEditModel::NeedsCommit() const {
    // The comparison finds edits that the flag no longer tells of, as when one change took effect
    // and the next setter returned false.
    return _isChanged || !CurrentAvatarSet().IsSameAvatar(_avatarSets[_currentIndex].Master);
}

void AvatarChangeEditModel::ResetCurrentAvatarSet() {
    AvatarSet& set = _avatarSets.at(_currentIndex);
    if (std::exchange(_isChanged, false)) set.Editing = set.Master;
}

void AvatarChangeEditModel::EndCommit(size_t index) {
    AvatarSet& set = _avatarSets.at(index);
    set.Master = set.Editing;
    set.IsCommitting = false;
}

}
