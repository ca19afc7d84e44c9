/*
 * Shows a food with its counts and cooldown, and moves one marker between cards. SetupCard has to
 * come first, because the texts and the usable check read the food it stores. After that the panel
 * pushes its situation in, and the card greys itself whenever that situation or the cooldown
 * changes.
 */
#include "world/hud/panel/ActivatableFoodCardView.h"

#include <algorithm>

#include "platform/core/Format.h"
#include "world/hud/panel/ActivatableWeaponCardView.h"
#include "world/player/panel/CardRules.h"

namespace World {

COMPONENT(ActivatableFoodCardView);
COMPONENT(CardSelector);

void ActivatableFoodCardView::OnCreated() {
    FoodCardViewBase::OnCreated();
    // Usability depends on the time, and the card does not poll it, so the end of the cooldown has
    // to trigger the check that takes the grey off.
    _cooldown->OnFinished = Bind<&ActivatableFoodCardView::UpdateUsableState>(this);
}

void ActivatableFoodCardView::SetupCard(std::shared_ptr<ActivatableFood> food) {
    _food = std::move(food);
    SetupCardModel(_food->MasterFoodId);
    StartCooldownAnimation();
}

void ActivatableFoodCardView::UpdateView() {
    FoodCardViewBase::UpdateView();
    if (_cardModel) _costFrame->SetSprite(_cardModel->Visual.CostFrame);
    UpdateAmountText();
}

void ActivatableFoodCardView::SetSituation(bool isPanelUsable, bool isInCombat) {
    _isPanelUsable = isPanelUsable;
    _isInCombat = isInCombat;
    UpdateUsableState();
    UpdateAmountText();
}

bool ActivatableFoodCardView::IsUsable() const {
    return _isPanelUsable && !WhyNotEaten(*_food, _isInCombat, ServerTime());
}

void ActivatableFoodCardView::StartCooldownAnimation() {
    _cooldown->Play(_food->ReusableTime);
    UpdateUsableState();
}

// With 3 uses left but 2 held, the first number is 2. The held amount is written even while
// hidden, so it is right once the fight ends.
void ActivatableFoodCardView::UpdateAmountText() {
    // In a fight it alone says how often he can still eat.
    const int32_t left = std::min(_food->AvailableAmount, _food->Amount);
    _costText->SetText(Format("{0}/{1}", left, _food->Food->AvailableCount));
    _amountText->Object().SetActive(!_isInCombat);
    _amountText->SetText(Format("×{0}", _food->Amount));
}

void CardSelector::SelectCard(Tovanel::UI::CardViewBase& card, SceneObject& docker) {
    if (_selectingCard == &card) return;
    _selectingCard = card;
    Object().AttachAt(docker);
    Object().SetActive(true);
}

ActivatableFoodCardView* CardSelector::FoodCard() const {
    // The cast also gives null when no card is selected.
    return dynamic_cast<ActivatableFoodCardView*>(SelectingCard());
}
ActivatableWeaponCardView* CardSelector::WeaponCard() const {
    return dynamic_cast<ActivatableWeaponCardView*>(SelectingCard());
}

void CardSelector::Hide(SceneObject& root) {
    _selectingCard = nullptr;
    Object().SetActive(false);
    Object().AttachAt(root);
}

}
