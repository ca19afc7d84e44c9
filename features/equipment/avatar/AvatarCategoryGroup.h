#pragma once

#include "features/equipment/avatar/AvatarChangeEditModel.h"
#include "ui/cards/CardViews.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/widgets/RadioGroup.h"

// Where on the avatar the player is choosing: tabs, and below each some slots that show what is worn there.
namespace Tovanel::UI {

// Says which place on the avatar its object stands for.
class AvatarPartsToggleButtonView final : public Component {
  public:
    AvatarCategoryInfo Info;
    FIELDS(Info);
};

// One slot.
class EquippedAvatarCardView final : public AvatarCardView {
  public:
    const AvatarCategoryInfo& Category() const { return _place->Info; }
    UI::RadioButton& RadioButton() const { return *_radioButton; }

    // None leaves it empty.
    void SetupModel(const AvatarChangeCard& card);
    void SetSelected(bool isSelected) { _selectFrame->SetActive(isSelected); }
    void SetShown(bool isShown);

    FIELDS_AFTER(AvatarCardView, _place, _radioButton, _emptyFrame, _cardView, _selectFrame, _animationDelay);

  private:
    Ref<AvatarPartsToggleButtonView> _place;
    Ref<UI::RadioButton> _radioButton;
    Ref<SceneObject> _emptyFrame, _cardView, _selectFrame;
    float _animationDelay = 0;
};

// The slots of one tab.
class AvatarCategoryViewController final : public Component {
  public:
    Event<const AvatarCategoryInfo&> NotifySelectAvatarCategory;

    // All hidden, the first chosen.
    void Initialize();
    void Show();
    void Hide();
    void Select(int32_t index);
    const AvatarCategoryInfo& CurrentAvatarCategory() const;
    void SetEquippedCards(const AvatarChangeCards& cards);

    FIELDS(_equippedAvatarCards, _radioGroup);

  private:
    void OnSelectSlot(RadioButton&, int32_t index);

    std::vector<Ref<EquippedAvatarCardView>> _equippedAvatarCards;
    Ref<RadioGroup> _radioGroup;
};

class AvatarCategoryGroup final : public UIBehaviour {
  public:
    // By a tab or by a slot.
    Event<const AvatarCategoryInfo&> NotifySelectAvatarCategory;

    // Shows the first tab.
    void Initialize();
    void SelectMajorCategory(int32_t index);
    const AvatarCategoryInfo& CurrentAvatarCategory() const { return Current().CurrentAvatarCategory(); }
    void SetEquippedCards(const AvatarChangeCards& cards);

    void OnStart() override;
    void OnEnd() override { _subscriptions.clear(); }

    FIELDS_AFTER(UIBehaviour, _controllers, _majorCategoryGroup);

  private:
    AvatarCategoryViewController& Current() const { return *_controllers.at(size_t(_currentCategoryIndex)); }

    // In the order of the tabs.
    std::vector<Ref<AvatarCategoryViewController>> _controllers;
    Ref<RadioGroup> _majorCategoryGroup;
    int32_t _currentCategoryIndex = 0;
    std::vector<Subscription> _subscriptions;
};

}
