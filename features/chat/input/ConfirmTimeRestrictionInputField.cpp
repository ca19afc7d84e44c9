/*
 * Lets the player edit a call for help and hands the result to whoever ordered the window. The
 * order is kept for as long as the window is open, because its delegate is called only when "Yes"
 * is clicked. Each change of the text decides anew whether "Yes" can be clicked, and the end of
 * the quest closes the window without calling the delegate.
 */
#include "features/chat/input/ConfirmTimeRestrictionInputField.h"

#include "data/events/GameEvents.h"
#include "features/chat/talk_tab/ChatListItemViews.h"
#include "foundation/EventBus.h"
#include "platform/core/Text.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/controls/Toggle.h"
#include "ui/framework/UIBehaviourHooks.h"
#include "ui/framework/windows/ModalWindowTransition.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/widgets/UIButton.h"

namespace Tovanel::UI {

namespace {

// Lets the player word a call for help.
class ConfirmTimeRestrictionInputFieldStationary final : public ModalWindowViewBase,
                                                         public ICloseTriggerReceiver,
                                                         public ICallForHelp {
  public:
    void SetConfirmTimeRestrictionOrder(ConfirmTimeRestrictionInputFieldOrder order) {
        _order = std::move(order);
        // The field is set up with a whole chat substance, so the plain default text is first
        // wrapped as a message to the world talk.
        _inputField->Setup(
            World::ChatUtility::CreateChatSubstance({World::TalkType::World}, Types::ChatMessageType::Message,
                                                    World::Payload::CreateMessageJson(_order.DefaultText)));
        // Called by hand so that the button fits the default text from the start: with a blank
        // one, "Yes" can't be clicked until something is typed.
        OnChangedText(_inputField->Message());
        _isInitialized = true;
    }

    bool IsInitialized() const override { return _isInitialized; }
    void OnCloseTriggered() override { CloseWindow(); }

    void OnCreated() override {
        using Self = ConfirmTimeRestrictionInputFieldStationary;
        Wire(_yesButton, Bind<&Self::OnClickYes>(this), Rearm::ByHand);
        Wire(_noButton, Bind<&Self::OnCloseTriggered>(this));
        _inputField->OnChangedInputText() += Bind<&Self::OnChangedText>(this);
        Foundation::EventBus::Subscribe<Events::QuestCompletedEvent>(
            Bind<&Self::OnQuestCompletedEvent>(this));
    }

    FIELDS_AFTER(ModalWindowViewBase, AS(_inputField, "inputRow"), _allowDirectJoin, _yesButton, _noButton);

  private:
    // The argument is ignored and the field is asked for its message, so the button judges the
    // same string that OnClickYes hands over.
    void OnChangedText(const std::string&) { _yesButton->SetInteractable(!IsBlank(_inputField->Message())); }

    bool OnQuestCompletedEvent(Events::QuestCompletedEvent& event) {
        // Quest events that don't mark the quest's end leave the window open.
        if (event.IsQuestEnd()) CloseWindow();
        return true;
    }

    void OnClickYes() {
        // The delegate gets the text and the toggle as they are at the click, before the window
        // begins to close.
        _order.OnTalkButton(_inputField->Message(), _allowDirectJoin->IsOn());
        CloseWindow();
    }

    Ref<ChatListItemViewBarInputField> _inputField;
    Ref<Toggle> _allowDirectJoin;
    Ref<UIButton> _yesButton, _noButton;
    ConfirmTimeRestrictionInputFieldOrder _order;
    bool _isInitialized = false;
};

struct ConfirmTimeRestrictionInputFieldTransition
    : OrderTransition<&IConfirmTimeRestrictionInputFieldOrderGet::GetConfirmTimeRestrictionOrder,
                      &ConfirmTimeRestrictionInputFieldStationary::SetConfirmTimeRestrictionOrder> {};

COMPONENT(ConfirmTimeRestrictionInputFieldStationary);
COMPONENT(ConfirmTimeRestrictionInputFieldTransition);

}

}
