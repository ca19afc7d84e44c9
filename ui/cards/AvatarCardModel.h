#pragma once

#include "ui/cards/CardModels.h"

namespace Tovanel::UI {

// There are no cards for Race and Face.
ENUM(AvatarCardType, (Armor, 0), (Accesory, 1), (Race, 2), (HairStyle, 3), (Face, 4), (HairColor, 5),
     (EyeColor, 6), (SkinColor, 7));

// A place on the avatar. Only the slot of its type counts.
struct AvatarCategoryInfo {
    AvatarCardType CardType{};
    Types::ArmorSlot ArmorSlot{};
    Types::AccessorySlot AccessorySlot{};
    FIELDS(CardType, ArmorSlot, AccessorySlot);

    bool operator==(const AvatarCategoryInfo& other) const;
};

// Anything that an avatar wears, for one race. The screens derive their own cards from it.
class AvatarCardModel {
  public:
    AvatarCardModel(std::shared_ptr<UI::ArmorCardModel> cardModel, Types::Race race);
    AvatarCardModel(std::shared_ptr<UI::AccessoryCardModel> cardModel, Types::Race race);
    AvatarCardModel(std::shared_ptr<UI::HairStyleCardModel> cardModel, Types::Race race);
    AvatarCardModel(std::shared_ptr<UI::HairColorCardModel> cardModel, Types::Race race);
    AvatarCardModel(std::shared_ptr<UI::EyeColorCardModel> cardModel, Types::Race race);
    AvatarCardModel(std::shared_ptr<UI::SkinColorCardModel> cardModel, Types::Race race);
    virtual ~AvatarCardModel() = default;

    // One of the three is set.
    std::shared_ptr<UI::ArmorCardModel> ArmorCardModel;
    std::shared_ptr<UI::AccessoryCardModel> AccessoryCardModel;
    std::shared_ptr<UI::ShapeCardModel> ShapeCardModel;

    const AvatarCategoryInfo& CategoryInfo() const { return _categoryInfo; }
    AvatarCardType CardType() const { return _categoryInfo.CardType; }
    virtual Types::Race Race() const { return _race; }
    void SetRace(Types::Race race) { _race = race; }

    const CardVisualData& Visual() const;
    int32_t MasterId() const;
    Types::Rarity Rarity() const;
    std::string IconPath() const;

    // True for the same item, for whichever race.
    virtual bool Equals(const AvatarCardModel* other) const;
    // Whether it can be worn there. Nothing uses it yet.
    bool IsValidCard(const AvatarCategoryInfo& info) const;

  private:
    AvatarCategoryInfo _categoryInfo;
    Types::Race _race;
};

}
