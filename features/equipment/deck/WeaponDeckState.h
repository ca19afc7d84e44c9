#pragma once

#include "features/equipment/deck/WeaponDeckEditController.h"
#include "features/equipment/deck/WeaponDeckOperationNavigator.h"
#include "platform/scene/Template.h"
#include "ui/cards/SelectFrame.h"

namespace Tovanel::UI {

class FavoriteDeckController;

// What a window that has compared two cards may close with. Nothing uses it yet.
struct WeaponInformationWindowResult : UIWindowExitResult {
    WeaponInformationWindowResult(std::string exitParam, DeckCardView& baseCardView,
                                  DeckCardView& targetCardView)
        : UIWindowExitResult(std::move(exitParam)),
          BaseCardView(baseCardView),
          TargetCardView(targetCardView) {}

    Ref<DeckCardView> BaseCardView, TargetCardView;
};

// A node of the deck editor. The current one gets the back button and the menu button.
class WeaponDeckState : public UIBehaviour {
  public:
    virtual void OnClickBackButton() = 0;
    virtual void OnClickMainMenuButton() = 0;

  protected:
    WeaponDeckEditController& Controller() const { return Need(FindUIBehaviour<WeaponDeckEditController>()); }
    WeaponDeckEditor& Editor() const { return Controller().Editor(); }
    FavoriteDeckController& Favorites() const;
};

// A node in which the player has a card in hand and chooses its place. It keeps cards, not their views: those
// of the stock show other weapons when the list has moved.
class WeaponDeckCardState : public WeaponDeckState {
  public:
    void OnClickMainMenuButton() override { Controller().TransitionToExit(ContentBase::MainMenuExit); }

    FIELDS_AFTER(WeaponDeckState, _operationNavigator, _selectFrameParent, _selectFrameTemplate);

  protected:
    // The cards of the deck, and those of the stock.
    std::array<DeckCardEvents*, 2> CardLists() const;

    // Marks where the card may go, and explains it.
    void TakeInHand(const DeckCard::Ptr& card, Delegate<void()> onClickDetail,
                    WeaponDeckOperationNavigator::OperationType operationType);
    void LayDown();
    // False, with a notice, where it was refused.
    bool Drop(const DeckCard::Ptr& dragged, const DeckCard::Ptr& dropped);

    // A frame is made when it is first needed, and again if it went with the card that it was in.
    void Attach(Ref<SelectFrame>& frame, const Asset<SelectFrame>& original, const DeckCard& card) const;
    void AttachSelectFrame(const DeckCard& card) { Attach(_selectFrame, _selectFrameTemplate, card); }

  private:
    Ref<WeaponDeckOperationNavigator> _operationNavigator;
    // Above the stock's list.
    Ref<Rectangle> _selectFrameParent;
    Asset<SelectFrame> _selectFrameTemplate;

    Ref<SelectFrame> _selectFrame;
};

}
