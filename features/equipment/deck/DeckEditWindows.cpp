/*
 * Holds two modal windows that work on the deck editor of the screen below them. Each finds the
 * editor's behaviours through its parent's parent and leaves the change itself to them.
 * RecommendWindow waits for an answer and stays open on an error, while UndoConfirmWindow acts at
 * once and closes.
 */
#include "data/events/Notices.h"
#include "features/equipment/deck/WeaponDeckEditState.h"
#include "platform/ui/controls/Toggle.h"
#include "ui/framework/windows/ModalWindowViewBase.h"

// The two questions that the deck editor asks.
namespace Tovanel::UI {

namespace {

// Whether to replace the deck by a recommended one, and the main weapon with it.
class RecommendWindow final : public ModalWindowViewBase, public ICloseTriggerReceiver {
  public:
    // Nothing is loaded first, so the window counts as ready from the start.
    bool IsInitialized() const override { return true; }
    void OnCloseTriggered() override { CloseWindow(); }

    void OnCreated() override {
        WireRoutine(_okButton, Bind<&RecommendWindow::OnClickOkButton>(this));
        Wire(_cancelButton, Bind<&RecommendWindow::OnCloseTriggered>(this));
    }

    FIELDS_AFTER(ModalWindowViewBase, _okButton, _cancelButton, _changeMainWeaponToggle);

  private:
    static constexpr int32_t NotEnoughAnimaWeaponNotice = 40000004;

    Routine<> OnClickOkButton() {
        auto& controller = Need(Need(GetUIParent().Parent()).FindUIBehaviour<WeaponDeckEditController>());
        const auto error = co_await controller.RequestRecommendDeck(_changeMainWeaponToggle->IsOn());
        // No error means the deck was replaced. After an error the window stays, and the player
        // can change the toggle or cancel.
        if (!error) co_return CloseWindow();
        if (error == World::RecommendDeckError::NotEnoughAnimaWeapon) {
            Events::SimpleNotificationEvent::Post(NotEnoughAnimaWeaponNotice);
        } else {
            Events::NotifyNotDone();
        }
    }

    Ref<UIButton> _okButton, _cancelButton;
    Ref<Toggle> _changeMainWeaponToggle;
};

// Whether to take the last change back. Either answer is the end of all undoing; closing it is none.
class UndoConfirmWindow final : public ModalWindowViewBase, public ICloseTriggerReceiver {
  public:
    bool IsInitialized() const override { return true; }
    void OnCloseTriggered() override { CloseWindow(); }

    void OnCreated() override {
        // Neither handler rearms its button, as either answer closes the window.
        Wire(_okButton, Bind<&UndoConfirmWindow::OnClickOkButton>(this), Rearm::ByHand);
        Wire(_cancelButton, Bind<&UndoConfirmWindow::OnClickCancelButton>(this), Rearm::ByHand);
    }

    void OnStart() override {
        if (const UIParent* const screen = GetUIParent().Parent()) {
            _controller = screen->FindUIBehaviour<WeaponDeckEditController>();
            _editState = screen->FindUIBehaviour<WeaponDeckEditState>();
        }
        // The button handlers use both references unchecked, so the window closes at once if one
        // is missing or there is nothing to undo.
        if (!_controller || !_editState || !_controller->Editor().HasOperationHistory()) return CloseWindow();
        // The card that undoing would bring back. Null means the slot would be empty, and the
        // empty slot is shown in its place.
        const DeckCard::Ptr card = _controller->Editor().GetLastOperation()->UndoApplyResult();
        _emptySlot->SetActive(!card);
        _weaponCardView->Object().SetActive(bool(card));
        if (card) {
            _weaponCardView->SetupCard(card->Model(), card->WeaponInfo()->Level(), card->IsSpecialityWeapon(),
                                       card->CostCorrection());
        }
    }

    FIELDS_AFTER(ModalWindowViewBase, _okButton, _cancelButton, _weaponCardView, _emptySlot);

  private:
    void OnClickOkButton() {
        _controller->Editor().UndoLastOperation();
        Finish();
    }

    void OnClickCancelButton() {
        // Keeps the change but leaves the editor a card to select. The target is read before
        // Finish clears the history it comes from.
        if (const IWeaponDeckOperation* const last = _controller->Editor().GetLastOperation())
            _editState->ReserveSelectCard = last->UndoTarget();
        Finish();
    }

    // Shared by both answers. OnCloseTriggered goes round it, so the history and the undo frame
    // outlast a mere closing.
    void Finish() {
        _editState->DetachUndoFrame();
        _controller->Editor().ClearOperationHistory();
        CloseWindow();
    }

    Ref<UIButton> _okButton, _cancelButton;
    Ref<WeaponCardView> _weaponCardView;
    Ref<SceneObject> _emptySlot;

    Ref<WeaponDeckEditController> _controller;
    Ref<WeaponDeckEditState> _editState;
};

COMPONENT(RecommendWindow);
COMPONENT(UndoConfirmWindow);

}

}
