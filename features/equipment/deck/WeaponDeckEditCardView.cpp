/*
 * Draws a deck editor card from its model and redraws it when the model reports a change.
 * SetupCard binds the view to a model and draws it without motion; later changes arrive in
 * OnNotifyUpdate and are animated, except for a new reason, which only affects the grey. An empty
 * card shows a slot frame in place of the weapon.
 */
#include "features/equipment/deck/WeaponDeckEditCardView.h"

#include "ui/cards/CardModelBuilder.h"
#include "ui/cards/SelectFrame.h"

namespace Tovanel::UI {

namespace {

class DraggableWeaponObject final : public DragAndDropObject<DeckCardView> {};
COMPONENT(DraggableWeaponObject);

}

COMPONENT(WeaponDeckEditCardView);

DeckCardEvents& WeaponDeckEditCardView::DraggableObject() const {
    return Need(Object().Get<DraggableWeaponObject>());
}

void WeaponDeckEditCardView::SetupCard(DeckCard::Ptr model, bool ignoreUnequippableReason) {
    _editModel = std::move(model);
    _updates = _editModel->NotifyUpdate.Add(Bind<&DeckCardView::OnNotifyUpdate>(this));
    _ignoreUnequippableReason = ignoreUnequippableReason;
    UpdateCardView(false);
}

// Greyness alone depends on the reason, so that change skips the full redraw and its animation.
void WeaponDeckEditCardView::OnNotifyUpdate(DeckCard::UpdateType updateType) {
    if (updateType == DeckCard::UpdateType::ChangeUnequippableReason) {
        UpdateGrayScale();
    } else {
        UpdateCardView(true);
    }
}

void WeaponDeckEditCardView::UpdateCardView(bool playAnimation) {
    const bool isEmpty = _editModel->IsEmpty();
    _body->SetActive(!isEmpty);
    _baseFrame->Object().SetActive(isEmpty);
    _updateMark->SetActive(_editModel->IsUpdateView());
    if (isEmpty) {
        ShowEmptySlot();
    } else {
        SetupCardModel(_editModel->Model());
    }
    UpdateEquippedMark(playAnimation);
    UpdateGrayScale();
    if (playAnimation) _bodyAnimation->Show();
}

// The lock outranks the kind of slot, so a locked Main slot gets the locked frame and no plus.
// Whatever is neither Main nor Lead takes the Sub frame.
void WeaponDeckEditCardView::ShowEmptySlot() {
    const CardModelBuilder& cards = Need(CardModelBuilder::Get());
    const DeckCard::Deck slot = _editModel->DeckType();
    _plus->SetActive(!_editModel->IsLocked());
    _unlockLevel->SetText(_editModel->IsLocked() ? std::to_string(_editModel->UnlockLevel()) : "");
    _baseFrame->SetSprite(_editModel->IsLocked()         ? cards.GetLockedCardFrame()
                          : slot == DeckCard::Deck::Main ? cards.GetMainEmptyCardFrame()
                          : slot == DeckCard::Deck::Lead ? cards.GetLeadEmptyCardFrame()
                                                         : cards.GetSubEmptyCardFrame());
}

// Only stock cards carry the mark. When the count goes from 0 to 1, "ShowEquip" plays; from 1 to
// 2, only the text changes, because _showsEquipped was already true.
void WeaponDeckEditCardView::UpdateEquippedMark(bool playAnimation) {
    const bool shows = _editModel->DeckType() == DeckCard::Deck::Stock && _editModel->IsEquipped();
    const bool showed = std::exchange(_showsEquipped, shows);
    if (shows) _equippedCountText->SetText(SelectFrame::EquippedCountText(_editModel->EquippedCount()));
    if (!playAnimation) {
        // Scale and visibility are set by hand, since an animation stopped halfway may have left
        // them in between.
        _equipImageAnimation->Stop(false);
        _equipped->SetLocalScale({1, 1, 1});
        _equipped->SetActive(shows);
    } else if (shows != showed) {
        _equipImageAnimation->Play(shows ? "ShowEquip" : "HideEquip");
    }
}

void WeaponDeckEditCardView::UpdateGrayScale() {
    _grayScale->SetGrey(!_ignoreUnequippableReason && !_editModel->IsEquippable());
}

void WeaponDeckEditCardView::UpdateView() {
    WeaponCardViewBase::UpdateView();
    // Needs a card that holds a weapon, as WeaponInfo is null on an empty one.
    _levelText->SetText(std::to_string(_editModel->WeaponInfo()->Level()));
}

void WeaponDeckEditCardView::UpdateCost() {
    ShowCost(_editModel->EpCost(), _editModel->IsSpecialityWeapon() || _editModel->IsCostReduced());
}

}
