/*
 * Posts dialogs and notifications on the event bus and lets a caller wait for a dialog's button. A
 * waiting call wraps the record's OnClick so that a click also fills a shared answer, posts the
 * record, and waits until the answer has come or nobody is left to give it. Both dialog types
 * share this path.
 */
#include "data/events/DialogEvents.h"

#include <memory>
#include <optional>

#include "foundation/EventBus.h"
#include "platform/core/Waits.h"
#include "platform/scene/SceneObject.h"

namespace Tovanel::Events {

namespace EventBus = Foundation::EventBus;

namespace {

using Answer = std::shared_ptr<std::optional<int32_t>>;

template <class Dialog>
void Post(Dialog dialog, Answer answer) {
    // Once Post has returned, only copies of this handler hold the answer beside the waiting
    // routine, which is what the use count below relies on.
    dialog.OnClick = [answer = std::move(answer), onClick = std::move(dialog.OnClick)](int32_t button) {
        *answer = button;
        onClick(button);
    };
    EventBus::Post(dialog);
}

template <class Dialog>
Routine<int32_t> PostAndWait(Dialog dialog) {
    const int32_t otherwise = dialog.DefaultButton;
    // Copied before the record is moved away, as the default may have to be reported after the
    // wrapped handler is gone.
    const auto onClick = dialog.OnClick;
    const auto answer = std::make_shared<std::optional<int32_t>>();
    Post(std::move(dialog), answer);
    // Once only this routine holds the answer, none can come any more.
    co_await Until([&] { return answer->has_value() || answer.use_count() == 1; });
    // Without a click the wrapped handler never ran, so the caller's own is told here: with
    // DefaultButton 800000000, both it and the awaiting caller get 800000000.
    if (!*answer) onClick(otherwise);
    co_return answer->value_or(otherwise);
}

DialogEvent Rich(DialogEvent dialog) {
    dialog.Type = DialogEvent::DialogType::RichText;
    return dialog;
}
DialogEvent WithId(DialogEvent dialog) {
    dialog.ShowDialogId = true;
    return dialog;
}

}

void DialogEvent::Show(DialogEvent dialog) { EventBus::Post(dialog); }
void DialogEvent::ShowRich(DialogEvent dialog) { Show(Rich(std::move(dialog))); }
void DialogEvent::ShowWithDialogId(DialogEvent dialog) { Show(WithId(std::move(dialog))); }

Routine<int32_t> DialogEvent::ShowAsync(DialogEvent dialog) { return PostAndWait(std::move(dialog)); }
Routine<int32_t> DialogEvent::ShowRichAsync(DialogEvent dialog) {
    return PostAndWait(Rich(std::move(dialog)));
}
Routine<int32_t> DialogEvent::ShowWithDialogIdAsync(DialogEvent dialog) {
    return PostAndWait(WithId(std::move(dialog)));
}

Routine<bool> AskWhetherToQuit() {
    constexpr int32_t QuitDialogId = 806000000;
    // A dialog that goes away unanswered counts as Cancel, the default, and gives false.
    co_return CommonButton::Quit ==
        co_await DialogEvent::ShowAsync({.MasterDialogNotificationId = QuitDialogId,
                                         .MasterButtonIds = {CommonButton::Cancel, CommonButton::Quit},
                                         .DefaultButton = CommonButton::Cancel});
}

Routine<int32_t> DialogEvent_CBT::ShowAsync(DialogEvent_CBT dialog) { return PostAndWait(std::move(dialog)); }

void SimpleNotificationEvent::Post(int32_t masterNotificationId,
                                   std::vector<FormatArgument> formatParameter) {
    EventBus::Post(SimpleNotificationEvent{masterNotificationId, std::move(formatParameter)});
}

void SimpleNotificationEvent::DebugPost(std::string plainText) { Post(900000000, {std::move(plainText)}); }

}
