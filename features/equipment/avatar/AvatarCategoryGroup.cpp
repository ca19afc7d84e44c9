/*
 * Drives the tabs of avatar places and the slots below them. A choice of slot goes from the radio
 * group through its controller to the group, which raises the same event when the tab changes, so
 * a listener needs just one subscription. OnStart wires the controllers, and Initialize then shows
 * the first tab. Worn cards come down the same path, from the group to the slots.
 */
#include "features/equipment/avatar/AvatarCategoryGroup.h"

#include <algorithm>

#include "ui/widgets/UIAnimation.h"

namespace Tovanel::UI {

COMPONENT(AvatarPartsToggleButtonView);
COMPONENT(EquippedAvatarCardView);
COMPONENT(AvatarCategoryViewController);
COMPONENT(AvatarCategoryGroup);

namespace {

// Seconds that the slots of the former tab have to go.
constexpr float ShowDelay = 0.16f;

}

void EquippedAvatarCardView::SetupModel(const AvatarChangeCard& card) {
    _cardView->SetActive(bool(card));
    _emptyFrame->SetActive(!card);
    if (card) Setup(card);
}

void EquippedAvatarCardView::SetShown(bool isShown) {
    // A slot's own delay counts both ways, and showing adds ShowDelay. With _animationDelay at
    // 0.1, a slot hides after 0.1 seconds and shows after 0.26.
    Need(Object().Get<UIAnimation>())
        .Play(isShown ? "Show" : "Hide", PlayMode::Play, _animationDelay + (isShown ? ShowDelay : 0));
}

void AvatarCategoryViewController::Initialize() {
    for (const Ref<EquippedAvatarCardView>& slot : _equippedAvatarCards) slot->Object().SetActive(false);
    _radioGroup->OnSelect += Bind<&AvatarCategoryViewController::OnSelectSlot>(this);
    // The buttons are registered afresh in the order of the slots, because CurrentAvatarCategory
    // and Select use the radio index as an index into _equippedAvatarCards.
    _radioGroup->UnregisterAllRadioButton();
    for (const Ref<EquippedAvatarCardView>& slot : _equippedAvatarCards)
        _radioGroup->RegisterRadioButton(slot->RadioButton());
    _radioGroup->Select(0);
    Select(0);
}

void AvatarCategoryViewController::Show() {
    for (const Ref<EquippedAvatarCardView>& slot : _equippedAvatarCards) slot->SetShown(true);
}

void AvatarCategoryViewController::Hide() {
    for (const Ref<EquippedAvatarCardView>& slot : _equippedAvatarCards) slot->SetShown(false);
}

void AvatarCategoryViewController::Select(int32_t index) {
    for (int32_t i = 0; i < std::ssize(_equippedAvatarCards); ++i)
        _equippedAvatarCards[size_t(i)]->SetSelected(i == index);
}

void AvatarCategoryViewController::OnSelectSlot(RadioButton&, int32_t index) {
    Select(index);
    NotifySelectAvatarCategory.Raise(CurrentAvatarCategory());
}

const AvatarCategoryInfo& AvatarCategoryViewController::CurrentAvatarCategory() const {
    return _equippedAvatarCards.at(size_t(_radioGroup->SelectedIndex()))->Category();
}

void AvatarCategoryViewController::SetEquippedCards(const AvatarChangeCards& cards) {
    for (const Ref<EquippedAvatarCardView>& slot : _equippedAvatarCards) {
        auto* const worn = FirstWith(cards, &AvatarCardModel::CategoryInfo, slot->Category());
        // A place with no worn card among these gets null, which clears whatever the slot showed
        // before.
        slot->SetupModel(worn ? *worn : nullptr);
    }
}

void AvatarCategoryGroup::OnStart() {
    _subscriptions.push_back(_majorCategoryGroup->OnSelect.Add(
        [this](RadioButton&, int32_t index) { SelectMajorCategory(index); }));
    for (const Ref<AvatarCategoryViewController>& controller : _controllers) {
        controller->Initialize();
        _subscriptions.push_back(controller->NotifySelectAvatarCategory.Add(
            [this](const AvatarCategoryInfo& category) { NotifySelectAvatarCategory.Raise(category); }));
    }
}

void AvatarCategoryGroup::Initialize() {
    // The index is set before Select runs, so a handler called from within it already finds the
    // first tab current.
    _majorCategoryGroup->Select(_currentCategoryIndex = 0);
    Current().Show();
}

void AvatarCategoryGroup::SelectMajorCategory(int32_t index) {
    // Current() follows _currentCategoryIndex, so the former tab has to be hidden before the index
    // moves.
    Current().Hide();
    _currentCategoryIndex = index;
    Current().Show();
    NotifySelectAvatarCategory.Raise(CurrentAvatarCategory());
}

void AvatarCategoryGroup::SetEquippedCards(const AvatarChangeCards& cards) {
    for (const Ref<AvatarCategoryViewController>& controller : _controllers)
        controller->SetEquippedCards(cards);
}

}
