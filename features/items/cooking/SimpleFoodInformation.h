/*
 * A panel for one food model, made of a nested card view, separate text elements for name,
 * exposition and values, two buttons, and two delegates that its owner fills to hear of them.
 */
#pragma once

#include "ui/cards/FoodInformationCardView.h"
#include "ui/widgets/UIAnimation.h"
#include "ui/widgets/UIButton.h"

namespace Tovanel::UI {

// Tells of the dish or material in hand: ui/items/cooking/Information.
class SimpleFoodInformation final : public Component {
  public:
    // Without a model it stays as it is.
    void Show(const FoodInformationModel::Ptr& model, bool isEquip);
    void Hide();

    Delegate<void()> OnClickDescriptionAction, OnClickUnsetAction;

    void OnCreated() override;

    // A field wrapped in AS carries a key of its own, such as "card" for _viewCard; the others are
    // listed by member name alone.
    FIELDS(_uiAnimation, AS(_viewCard, "card"), AS(_textName, "foodName"), _forFood,
           AS(_textExposition, "exposition"), AS(_textHpValue, "hpValue"), AS(_textEpValue, "epValue"),
           AS(_textUsableValue, "usableValue"), _descriptionButton, _unsetButton);

  private:
    Ref<UIAnimation> _uiAnimation;
    Ref<FoodInformationCardView> _viewCard;
    Ref<SceneObject> _forFood;
    Ref<TextElement> _textName, _textExposition, _textHpValue, _textEpValue, _textUsableValue;
    Ref<UIButton> _descriptionButton, _unsetButton;
};

}
