/*
 * Lists the favourite decks in a modal window and returns the chosen one. Setup borrows the parent
 * screen's FavoriteDeckController, fetches the list if need be and makes one record for each deck.
 * A click notes the slot in the controller and closes the window with the deck as its result;
 * loading it is left to others.
 */
#include "features/equipment/deck/FavoriteDeckController.h"
#include "platform/scene/Template.h"
#include "ui/framework/windows/ModalWindowViewBase.h"

namespace Tovanel::UI {

namespace {

struct FavoriteDeckRecordView final : Component {
    void SetInfo(const World::FavoriteWeaponDeckInfo& deckInfo, bool isSelected) {
        deckName->SetText(deckInfo.DeckName);
        deckJobIcon->SetSprite(FavoriteDeckController::JobIcon(deckInfo.MasterJobId));
        selectingCursor->SetActive(isSelected);
    }

    Ref<TextElement> deckName;
    Ref<Image> deckJobIcon;
    Ref<SceneObject> selectingCursor;
    Ref<UIButton> button;
    FIELDS(deckName, deckJobIcon, selectingCursor, button);
};

// The favourite decks to choose one from.
class FavoriteDeckListWindow final : public ModalWindowViewBase, public ICloseTriggerReceiver {
  public:
    bool IsInitialized() const override { return _isInitialized; }
    void OnCloseTriggered() override { CloseWindow("Close"); }
    void OnStart() override { Start(Setup()); }

    FIELDS_AFTER(ModalWindowViewBase, _recordList, _recordTemplate);

  private:
    Routine<> Setup() {
        _controller = Need(GetUIParent().Parent()).FindUIBehaviour<FavoriteDeckController>();
        // The fetch happens only if the screen has no list yet. The second check catches one that
        // failed, and closes the window as if it had been dismissed.
        if (!_controller->IsInitialized()) co_await _controller->Initialize();
        if (!_controller->IsInitialized()) co_return OnCloseTriggered();
        for (const FavoriteDeckPtr& deck : _controller->FavoriteDecks()) {
            FavoriteDeckRecordView& record = *Instantiate(_recordTemplate, _recordList.Get());
            // With no slot chosen the optional matches no number, and no record shows the cursor.
            record.SetInfo(*deck, _controller->SelectingFavoriteDeckSlotIndex == deck->DeckSlotNumber);
            // The deck is captured by value, so the shared pointer outlives the loop and keeps the
            // record alive until the click.
            Wire(record.button, WhileAlive(*this, [this, deck] { OnClickRecord(deck); }));
        }
        // Set last, so the window doesn't count as ready while records are missing.
        _isInitialized = true;
    }

    void OnClickRecord(const FavoriteDeckPtr& deckInfo) {
        _controller->SelectingFavoriteDeckSlotIndex = deckInfo->DeckSlotNumber;
        CloseWindowWith(std::make_shared<FavoriteDeckListWindowExitResult>(deckInfo));
    }

    Ref<SceneObject> _recordList;
    Asset<FavoriteDeckRecordView> _recordTemplate;

    Ref<FavoriteDeckController> _controller;
    bool _isInitialized = false;
};

COMPONENT(FavoriteDeckRecordView);
COMPONENT(FavoriteDeckListWindow);

}

}
