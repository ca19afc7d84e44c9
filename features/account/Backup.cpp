/*
 * Drives the e-mail backup of the account through two screens. BackupState is one routine from
 * start to end: it asks the service for the registered address, goes on to Register when there is
 * none or to Manage when there is one, and then returns to the sub menu. RestoreState is a window
 * that stays until a restore succeeds or it is closed. Both wait for their requests inside
 * WhileBusy and show outcomes through ShowResultDialog, which turns a result code into the ID of a
 * dialog.
 */
#include "account/sdk/LinkAuth.h"
#include "app/session/AccountAgent.h"
#include "app/session/ProcessingScreen.h"
#include "data/events/DialogEvents.h"
#include "features/account/AccountRules.h"
#include "features/menus/pages/WebViewPopup.h"
#include "network/http/DestinationPointInformation.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "ui/framework/windows/FormDialogBody.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/widgets/UIButton.h"
#include "ui/widgets/UITextReference.h"
#include "ui/widgets/UiText.h"
#include "ui/widgets/input/InputField.h"

// Backing the account up by e-mail, and getting it back on another device. The passcode goes by mail only:
// the game neither shows nor keeps it.
namespace Tovanel::UI {

using namespace Events;
using namespace QuelorLink;

namespace {

constexpr int32_t EnterEmailDialogId = 190000001, RegisteredDialogId = 190000002,
                  QueryFailedDialogs = 190010000;
// The first of a row of dialogs, one for each code of the operation's result.
constexpr int32_t CreateDialogs = 190020000, RegenerateDialogs = 190040000, DeleteDialogs = 190050000;
constexpr int32_t RestoreDialogs = 190060000;
constexpr int32_t AskToRegenerateDialogId = 190030000, AskToDeleteDialogId = 190030001;
namespace Button {
constexpr int32_t Yes = 190011000, No = 190001001;
constexpr int32_t Regenerate = 190000001, Delete = 190010002;
}
constexpr int32_t PrivacyPolicyTextId = 10001003;

// Adds the code's place among the values of its enum, not its number, to the first ID: the third
// value shows firstDialogId + 2. The order of the enum therefore has to match the row of dialogs,
// and reordering it changes which text appears. A code that is not among the values would give the
// ID behind the last.
template <class Result>
Routine<> ShowResultDialog(int32_t firstDialogId, Result result) {
    constexpr auto codes = Values<typename Result::CodeType>();
    DialogEvent dialog{.MasterDialogNotificationId =
                           firstDialogId + int32_t(std::ranges::find(codes, result.Code()) - codes.begin()),
                       .MasterButtonIds = {CommonButton::Ok},
                       .DefaultButton = CommonButton::Ok};
    // The dialogs for failures can name the code in their comment; the one for success gets no
    // argument.
    if (!result.IsSuccess()) dialog.CommentFormatParameter = {result.CodeValue()};
    co_await DialogEvent::ShowRichAsync(std::move(dialog));
}

// The body of the dialog in which the address is typed. Each change is copied into Email, and the
// register button is open only while IsEmailAddress accepts the text.
class CreateEmailBackupBody final : public FormDialogBody {
  public:
    static constexpr int32_t RegisterButtonId = 190010000;

    // It outlives the dialog.
    const std::shared_ptr<std::string> Email = std::make_shared<std::string>();

    void OnCreated() override {
        _emailInputField->OnValueChanged += WhileAlive(*this, [this](const std::string& text) {
            *Email = text;
            AllowButton(RegisterButtonId, IsEmailAddress(text));
        });
    }

    void OnClickPrivacyPolicy() {
        ShowWebPage(::Network::DestinationPointInformation::Get().PrivacyPolicyUrl(),
                    UiText::Format(UiTextType::UiSubMenuText, PrivacyPolicyTextId));
    }

    FIELDS(_emailInputField);
    CALLS(OnClickPrivacyPolicy);

  private:
    // Until the first change is reported no text has been checked, so the button starts shut.
    void OnSetup(const std::vector<FormatArgument>&) override { AllowButton(RegisterButtonId, false); }

    Ref<Utility::InputField> _emailInputField;
};

// Shows the address, which is its dialog's first argument.
class RegisteredEmailBody final : public FormDialogBody {
  public:
    FIELDS(_registeredEmail);

  private:
    void OnSetup(const std::vector<FormatArgument>& arguments) override {
        _registeredEmail->SetText(Format("{0}", arguments));
    }

    Ref<UITextReference> _registeredEmail;
};

// A node of the sub menu that is all dialogs.
class BackupState final : public UIBehaviour {
  public:
    void OnStart() override { Start(ExceuteBackupOperation()); }
    FIELDS_AFTER(UIBehaviour, _createEmailBackupBody, _regenerateEmailBackupBody,
                 _createEmailBackupSuccessBody, _toSubMenu);

  private:
    Routine<> ExceuteBackupOperation() {
        const auto [result, email] = co_await WhileBusy(LinkAuth::Get().ShowEmailBackup());
        if (result.IsSuccess()) {
            // A query that succeeds with an empty address is taken to mean that there is no backup
            // yet.
            co_await (email.empty() ? Register() : Manage(email));
        } else {
            const bool isRefused = result.Code() == LinkResultCode::UnauthorizedClient;
            // The bool counts as 0 or 1: a refused client gets dialog 190010001, and other
            // failures get 190010000.
            co_await DialogEvent::ShowAsync({.MasterDialogNotificationId = QueryFailedDialogs + isRefused,
                                             .MasterButtonIds = {CommonButton::Ok},
                                             .DefaultButton = CommonButton::Ok});
        }
        // Reached after a cancelled dialog or a failed request as well, since the node has nothing
        // of its own to stay for.
        Transition(_toSubMenu);
    }

    Routine<> Register() {
        CreateEmailBackupBody* const body = Instantiate(_createEmailBackupBody);
        // Shared before the dialog takes the body, so that the body need not be touched after the
        // wait. It still holds the last text typed when the request is made.
        const std::shared_ptr<const std::string> email = body->Email;
        const int32_t button =
            co_await DialogEvent::ShowAsync({.MasterDialogNotificationId = EnterEmailDialogId,
                                             .MasterButtonIds = {CreateEmailBackupBody::RegisterButtonId},
                                             .DefaultButton = CommonButton::Cancel,
                                             .DialogBody = &body->Object()});
        // Whatever else closes the dialog ends here, with nothing sent.
        if (button != CreateEmailBackupBody::RegisterButtonId) co_return;
        const LinkEmailBackupResult result =
            (co_await WhileBusy(LinkAuth::Get().CreateEmailBackup(*email))).Result;
        if (!result.IsSuccess()) co_return co_await ShowResultDialog(CreateDialogs, result);
        // Success needs the address and a body to show it in, which ShowResultDialog does not
        // provide. The ID is the first of the same row.
        co_await DialogEvent::ShowAsync(
            {.MasterDialogNotificationId = CreateDialogs,
             .CommentFormatParameter = {*email},
             .DefaultButton = CommonButton::Cancel,
             .DialogBody = &Instantiate(_createEmailBackupSuccessBody)->Object()});
    }

    // Takes its own copy of the address, so it doesn't depend on the caller's during the waits.
    // Both operations ask once more through Confirm; a no there ends the routine without a request
    // and without coming back to this choice.
    Routine<> Manage(std::string email) {
        const int32_t choice = co_await DialogEvent::ShowAsync(
            {.MasterDialogNotificationId = RegisteredDialogId,
             .CommentFormatParameter = {email},
             .MasterButtonIds = {Button::Regenerate, Button::Delete},
             .DefaultButton = CommonButton::Cancel,
             .DialogBody = &Instantiate(_regenerateEmailBackupBody)->Object()});
        if (choice == Button::Regenerate && co_await Confirm(AskToRegenerateDialogId)) {
            const LinkResult result = (co_await WhileBusy(LinkAuth::Get().RegenerateEmailBackup())).Result;
            co_await ShowResultDialog(RegenerateDialogs, result);
        } else if (choice == Button::Delete && co_await Confirm(AskToDeleteDialogId)) {
            co_await ShowResultDialog(DeleteDialogs, co_await WhileBusy(LinkAuth::Get().DeleteEmailBackup()));
        }
    }

    // Only Yes counts; any other answer is a no.
    static Routine<bool> Confirm(int32_t dialogId) {
        co_return Button::Yes ==
            co_await DialogEvent::ShowAsync({.MasterDialogNotificationId = dialogId,
                                             .MasterButtonIds = {Button::No, Button::Yes},
                                             .DefaultButton = Button::No});
    }

    Asset<CreateEmailBackupBody> _createEmailBackupBody;
    Asset<RegisteredEmailBody> _regenerateEmailBackupBody, _createEmailBackupSuccessBody;
    UITransitionDestination _toSubMenu;
};

// Takes an address and its passcode, and moves that account to this device.
class RestoreState final : public ModalWindowViewBase, public ICloseTriggerReceiver {
  public:
    bool IsInitialized() const override { return true; }
    void OnCloseTriggered() override { CloseWindow(); }

    void OnCreated() override {
        for (const auto& field : {_emailInputField, _passCodeInputField})
            field->OnValueChanged += WhileAlive(*this, [this](const std::string&) { OnChanged(); });
        WireRoutine(_restoreButton, Bind<&RestoreState::ExecuteRestore>(this));
    }
    // Works out the button's state before anything is typed; with empty fields it starts shut.
    void OnStart() override { OnChanged(); }

    FIELDS_AFTER(ModalWindowViewBase, _emailInputField, _passCodeInputField, _restoreButton);

  private:
    // Runs on a change in either field, as both decide together. The passcode only has to be
    // there: whether it is right shows in the result of the request.
    void OnChanged() {
        _restoreButton->SetInteractable(IsEmailAddress(_emailInputField->Text()) &&
                                        !_passCodeInputField->Text().empty());
    }

    // Asks before an account on this device is replaced, then sends the request, records a success
    // and tells the result. The order matters: a refusal has to come before anything is sent.
    Routine<> ExecuteRestore() {
        // It may have no backup.
        if (LinkAuth::Get().HasAccountToLose() && !co_await ConfirmReplacement()) co_return;
        const LinkRestoreAccountResult result =
            (co_await WhileBusy(LinkAuth::Get().RestoreLinkAccountWithEmailBackup(
                 _emailInputField->Text(), _passCodeInputField->Text())))
                .Result;
        // At once: the device has the other account now, also if the game ends over the dialog.
        if (result.IsSuccess()) App::AccountAgent::Get().MarkRestored();
        co_await ShowResultDialog(RestoreDialogs, result);
        // Waits until the result's dialog is done. After a failure the window stays open, so that
        // the player can correct the input and try again.
        if (result.IsSuccess()) CloseWindow();
    }

    // Keeping the present account is the default, and only the button for replacing it lets the
    // restore go on.
    static Routine<bool> ConfirmReplacement() {
        constexpr int32_t question = 700010004, keep = 700000002, replace = 700030003;
        co_return replace == co_await DialogEvent::ShowAsync({.MasterDialogNotificationId = question,
                                                              .MasterButtonIds = {keep, replace},
                                                              .DefaultButton = keep});
    }

    Ref<Utility::InputField> _emailInputField, _passCodeInputField;
    Ref<UIButton> _restoreButton;
};

COMPONENT(CreateEmailBackupBody);
COMPONENT(RegisteredEmailBody);
COMPONENT(BackupState);
COMPONENT(RestoreState);

}

}
