/*
 * Asks the player to confirm a post to the world, and words the notices for posts that failed. The
 * order fills the window and starts Prepare, which has a message's words checked, shows the
 * matching preview and only then reports the window as initialized. "Yes" hands back the checked
 * post; "No", the close trigger and a failed check all leave through OnCloseTriggered.
 */
#include "features/chat/input/ConfirmTimeRestriction.h"

#include "app/session/ProcessingScreen.h"
#include "data/events/DialogEvents.h"
#include "features/chat/talk_tab/ChatListItemViews.h"
#include "ui/framework/windows/ModalWindowTransition.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "world/mediators/Asking.h"
#include "world/mediators/talk/TalkResponses.h"
#include "world/mediators/talk/WordCheckMediator.h"

namespace Tovanel::UI {

void TellWhyNotSent(Types::ChatResult result) {
    constexpr int32_t notSent = 140010000, wordsRefused = 140010001, tooLong = 140010002,
                      unanswered = 140010004;
    using enum Types::ChatResult;
    // A result without a text of its own falls through to the general one: InvalidState, which
    // Prepare passes in, gives 140010000.
    Events::SimpleNotificationEvent::Post(result == FailToPassWordFillter   ? wordsRefused
                                          : result == TooLong               ? tooLong
                                          : result == World::UnansweredPost ? unanswered
                                                                            : notSent);
}

namespace {

// Shows a post as the world will read it, and asks: the next one will have to wait.
class ConfirmTimeRestrictionStationary final : public ModalWindowViewBase, public ICloseTriggerReceiver {
  public:
    void SetConfirmTimeRestrictionOrder(ConfirmTimeRestrictionOrder order) {
        _text->SetText(order.Text);
        _talk = std::move(order.Talk);
        Start(Prepare());
    }

    bool IsInitialized() const override { return _isInitialized; }
    void OnCloseTriggered() override { CloseWindow(ConfirmTimeRestrictionOrder::ResultParam_No); }

    void OnCreated() override {
        // The talk is read at the click and not when the button is wired, so it carries what
        // FilterWords has written into it.
        Wire(
            _yesButton, [this] { CloseWindow(ConfirmTimeRestrictionOrder::ResultParam_Yes, _talk); },
            Rearm::ByHand);
        Wire(_noButton, Bind<&ConfirmTimeRestrictionStationary::OnCloseTriggered>(this));
    }

    FIELDS_AFTER(ModalWindowViewBase, AS(_text, "question"), _previewText, _previewStamp, _yesButton,
                 _noButton);

  private:
    Routine<> Prepare() {
        const bool isMessage = _talk.Type == World::ChatSubstanceType::Message;
        // A stamp has no words to check and may be sent at once. A message may be sent only if the
        // check was answered.
        const bool maySend = !isMessage || co_await FilterWords();
        _previewText->Object().SetActive(isMessage);
        _previewStamp->Object().SetActive(!isMessage);
        (isMessage ? _previewText : _previewStamp)->Setup(_talk);
        // Set on the failing path too, before the window closes itself, so that IsInitialized
        // doesn't stay false when the check got no answer.
        _isInitialized = true;
        if (maySend) co_return;
        TellWhyNotSent(Types::ChatResult::InvalidState);
        OnCloseTriggered();
    }

    Routine<bool> FilterWords() {
        World::Receiver<World::WordCheckMediator> server;
        server.Register();
        const BusyIfSlow slow;
        // A reference into _talk: the checked text written through it is what the preview shows
        // and what "Yes" hands back.
        std::string& message = _talk.Message.message;
        auto checked = co_await Ask(server->RequestWordCheck, message, Types::SystemWordCheckCategory::Post)
                           .Within(World::AnswerSeconds);
        // An answer that brings no text leaves the player's words as they are. Without an answer
        // nothing is changed and the routine returns false.
        if (checked) message = checked.Value<1>().value_or(message);
        co_return bool(checked);
    }

    Ref<TextElement> _text;
    Ref<ChatListItemViewBase> _previewText, _previewStamp;
    Ref<UIButton> _yesButton, _noButton;
    World::ChatSubstance _talk;
    bool _isInitialized = false;
};

struct ConfirmTimeRestrictionTransition
    : OrderTransition<&IConfirmTimeRestrictionOrderGet::GetConfirmTimeRestrictionOrder,
                      &ConfirmTimeRestrictionStationary::SetConfirmTimeRestrictionOrder> {};

COMPONENT(ConfirmTimeRestrictionStationary);
COMPONENT(ConfirmTimeRestrictionTransition);

}

}
