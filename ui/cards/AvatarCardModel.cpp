#include "ui/cards/AvatarCardModel.h"

#include "platform/core/Format.h"
#include "platform/core/Log.h"

namespace Tovanel::UI {

using namespace Platform;

bool AvatarCategoryInfo::operator==(const AvatarCategoryInfo& other) const {
    if (CardType != other.CardType) return false;
    switch (CardType) {
        case AvatarCardType::Armor:
            return ArmorSlot == other.ArmorSlot;
        case AvatarCardType::Accesory:
            return AccessorySlot == other.AccessorySlot;
        case AvatarCardType::HairStyle:
        case AvatarCardType::HairColor:
        case AvatarCardType::EyeColor:
        case AvatarCardType::SkinColor:
            return true;
        default:
            Log::Error(Format("Not support CardType : {0}", CardType));
            return false;
    }
}

AvatarCardModel::AvatarCardModel(std::shared_ptr<UI::ArmorCardModel> cardModel, Types::Race race)
    : ArmorCardModel(std::move(cardModel)),
      _categoryInfo{.CardType = AvatarCardType::Armor, .ArmorSlot = Need(ArmorCardModel).ArmorSlot()},
      _race(race) {}

AvatarCardModel::AvatarCardModel(std::shared_ptr<UI::AccessoryCardModel> cardModel, Types::Race race)
    : AccessoryCardModel(std::move(cardModel)),
      _categoryInfo{.CardType = AvatarCardType::Accesory,
                    .AccessorySlot = Need(AccessoryCardModel).AccessorySlot()},
      _race(race) {}

AvatarCardModel::AvatarCardModel(std::shared_ptr<UI::HairStyleCardModel> cardModel, Types::Race race)
    : ShapeCardModel(std::move(cardModel)), _categoryInfo{AvatarCardType::HairStyle}, _race(race) {}

AvatarCardModel::AvatarCardModel(std::shared_ptr<UI::HairColorCardModel> cardModel, Types::Race race)
    : ShapeCardModel(std::move(cardModel)), _categoryInfo{AvatarCardType::HairColor}, _race(race) {}

AvatarCardModel::AvatarCardModel(std::shared_ptr<UI::EyeColorCardModel> cardModel, Types::Race race)
    : ShapeCardModel(std::move(cardModel)), _categoryInfo{AvatarCardType::EyeColor}, _race(race) {}

AvatarCardModel::AvatarCardModel(std::shared_ptr<UI::SkinColorCardModel> cardModel, Types::Race race)
    : ShapeCardModel(std::move(cardModel)), _categoryInfo{AvatarCardType::SkinColor}, _race(race) {}

const CardVisualData& AvatarCardModel::Visual() const {
    if (ArmorCardModel) return ArmorCardModel->Visual;
    return AccessoryCardModel ? AccessoryCardModel->Visual : Need(ShapeCardModel).Visual;
}

int32_t AvatarCardModel::MasterId() const {
    if (ArmorCardModel) return ArmorCardModel->MasterArmorId();
    return AccessoryCardModel ? AccessoryCardModel->MasterAccessoryId() : Need(ShapeCardModel).MasterId;
}

Types::Rarity AvatarCardModel::Rarity() const {
    if (ArmorCardModel) return ArmorCardModel->Rarity();
    return AccessoryCardModel ? AccessoryCardModel->Rarity() : Types::Rarity::Common;
}

std::string AvatarCardModel::IconPath() const {
    if (ArmorCardModel) return ArmorCardModel->GetIconPath(Race());
    return AccessoryCardModel ? AccessoryCardModel->GetIconPath(Race()) : Need(ShapeCardModel).IconPath;
}

bool AvatarCardModel::Equals(const AvatarCardModel* other) const {
    return other && other->CardType() == CardType() && other->MasterId() == MasterId();
}

bool AvatarCardModel::IsValidCard(const AvatarCategoryInfo& info) const {
    if (info != _categoryInfo) return false;
    if (ArmorCardModel) return ArmorCardModel->IsSupport(Race());
    return !AccessoryCardModel || AccessoryCardModel->IsSupport(Race());
}

}
