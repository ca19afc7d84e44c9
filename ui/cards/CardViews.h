#pragma once

#include "platform/text/TextElement.h"
#include "ui/cards/AvatarCardModel.h"
#include "ui/cards/CardViewBase.h"

// The cards whose parts are those of ui/cards/Face. ui/cards/FoodCard, AvatarCard and ItemCard have one each.
namespace Tovanel::UI {

class FoodCardViewBase : public CardViewBase {
  public:
    const std::shared_ptr<FoodCardModel>& CardModel() const { return _cardModel; }
    int32_t MasterFoodId() const { return Need(_cardModel).MasterFoodId(); }

    void SetupCardModel(int32_t masterFoodId);
    // Without a model the card stays as it was.
    void SetupCardModel(std::shared_ptr<FoodCardModel> model);
    void ShowIcon();
    virtual void UpdateView();

    FIELDS_AFTER(CardViewBase, _amountText);

  protected:
    Ref<TextElement> _amountText;
    std::shared_ptr<FoodCardModel> _cardModel;
};

class AvatarCardView : public CardViewBase {
  public:
    void Setup(std::shared_ptr<AvatarCardModel> data);

    FIELDS_AFTER(CardViewBase);

  protected:
    std::shared_ptr<AvatarCardModel> _model;
};

// An item of any category, as rewards and shops list them.
class ItemCardView : public CardViewBase {
  public:
    // An amount below 2 is not written. False, and an empty card, for an item that has none.
    bool Setup(Types::ItemCategory category, int32_t masterId, int64_t amount = 1,
               Types::Race race = Types::Race::Man);

    FIELDS_AFTER(CardViewBase, _amountText);

  protected:
    Ref<TextElement> _amountText;
};

}
