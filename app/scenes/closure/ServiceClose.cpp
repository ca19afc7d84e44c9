/*
 * Shows one of three windows after the service has ended, depending on whether refunds are running
 * and whether a link device token is held. The refund window is reached only through a login, and
 * its balance and contact buttons log in again before they act. The contact button then fetches
 * the balance and opens a prepared mail in the player's mail app. Only the restoring window leads
 * on to another scene; the other two are where the sequence comes to rest.
 */
#include "account/PurchaseUtil.h"
#include "app/scenes/SceneRoutines.h"
#include "app/scenes/closure/Farewell.h"
#include "app/scenes/closure/ServiceCloseConstants.h"
#include "app/session/AccountAgent.h"
#include "app/session/ProcessingScreen.h"
#include "app/session/SceneDirector.h"
#include "data/events/DialogEvents.h"
#include "network/http/DestinationPointInformation.h"
#include "platform/scene/ComponentFields.h"
#include "platform/system/Apps.h"
#include "platform/system/Url.h"
#include "ui/framework/windows/OpenWindow.h"
#include "ui/widgets/UIButton.h"
#include "ui/widgets/UITextReference.h"

// The service has ended: its notice, and the way to a refund while that is offered.
namespace App {

using namespace Platform;
using namespace ServiceCloseConstants;
using namespace Tovanel::UI;
using QuelorLink::LinkAuth;
using Tovanel::Events::CommonButton, Tovanel::Events::DialogEvent;

namespace {

constexpr int32_t NotConnectedDialogId = 8000004;

std::string MailUrl() { return std::string("mailto:") + ContactMailAdress; }

// The support desk finds the account by its device token.
Routine<> SendMailWithTemplate() {
    if (!co_await LoginOrErrorScene()) co_return;
    const PurchaseUtil::BalanceResult balance = co_await WhileBusy(PurchaseUtil::GetBalance());
    // Without a balance no mail is prepared, since it would lack the amount to refund. The result
    // is logged, and the player gets a dialog instead.
    if (!balance.Balance) {
        Log::Error(balance.Result.ToString());
        co_await DialogEvent::ShowAsync({.DisplayPriority = Tovanel::Events::DisplayPriority::System,
                                         .MasterDialogNotificationId = NotConnectedDialogId,
                                         .MasterButtonIds = {CommonButton::Ok},
                                         .DefaultButton = CommonButton::Ok});
        co_return;
    }
    std::string body;
    for (const char* line : MailBody) {
        // Compares pointers, not text: only the first entry goes without a line break before it,
        // so the 16 entries get 15 breaks. A mailto body takes its line breaks as CR and LF.
        if (line != MailBody.front()) body += "\r\n";
        body += Format(line, AccountAgent::Get().LastLoginSearchCode(), balance.Balance->HardPoint,
                       LinkAuth::Get().GetLinkDeviceToken());
    }
    // Subject and body are encoded separately, so that an "&" or a line break in them can't be
    // taken for part of the address.
    Apps::Open(MailUrl() + "?subject=" + PercentEncode(MailSubject) + "&body=" + PercentEncode(body));
}

// Has what the three windows share: the main text and the button for the announcement. Each window
// fills in the text when it starts.
struct ClosureWindow : FarewellWindow {
    void OnClickAnnounceServiceCloseButton() { Apps::Open(ServiceCloseAnnaunceURL); }

    Ref<UITextReference> _bodyText;
    FIELDS_AFTER(FarewellWindow, _bodyText);
};

struct ServiceCloseWindow final : ClosureWindow {
    void OnStart() override { _bodyText->SetText(ServiceCloseBody()); }
    void OnClickContactButton() { Apps::Open(MailUrl()); }
    CALLS(OnClickContactButton);
};

// Its support menu may restore another account, which ends the session: what needs one logs in first.
struct RefundRequestWindow final : ClosureWindow {
    void OnStart() override {
        _bodyText->SetText(RefundRequestBody());
        _bodyText2->SetText(RefundRequestBody2());
    }
    void OnClickShowBalanceButton() { Start(ShowBalance()); }
    void OnClickContactButton() { Start(SendMailWithTemplate()); }
    CALLS(OnClickSupportMenuButton, OnClickAnnounceServiceCloseButton, OnClickShowBalanceButton,
          OnClickContactButton);

    // A failed login needs no answer here, as LoginOrErrorScene has by then moved to the error
    // scene.
    Routine<> ShowBalance() {
        if (co_await LoginOrErrorScene()) ShowWindow("RozizIvuvoStatusUI", this);
    }

    Ref<UITextReference> _bodyText2;
    FIELDS_AFTER(ClosureWindow, _bodyText2);
};

struct RestoreAccountForRefundWindow final : ClosureWindow, IUpdatableBehaviour {
    void OnStart() override { _bodyText->SetText(RestoreBody()); }
    // Without an account, nothing lies behind this window.
    void OnUpdate() override { _nextButton->SetInteractable(AccountAgent::Get().IsRestored()); }
    void OnClickRestoreButton() { Transition(_toRestoreWindow); }
    // Opens no store, whatever its name says: it closes this window, and ServiceCloseSequence goes
    // on after its OpenWindow.
    void OnClickOpenAppStoreButton() { GoOn(); }
    CALLS(OnClickSupportMenuButton, OnClickAnnounceServiceCloseButton, OnClickRestoreButton,
          OnClickOpenAppStoreButton);

    UITransitionDestination _toRestoreWindow;
    Ref<UIButton> _nextButton;
    FIELDS_AFTER(ClosureWindow, _toRestoreWindow, _nextButton);
};

class ServiceCloseSceneController final : public Component {
  public:
    Door closureWindow, restoreWindow, refundWindow;
    FIELDS(closureWindow, restoreWindow, refundWindow);

    void OnStart() override { Start(OrErrorScene(ServiceCloseSequence())); }

  private:
    // The checks go from the cheapest to the login: no refund running shows the closure notice, a
    // missing token shows the restoring window, and only with a token is a login tried.
    Routine<> ServiceCloseSequence() {
        co_await BeginFarewell();
        if (!::Network::DestinationPointInformation::Get().IsRefunding()) {
            co_await OpenWindow(closureWindow);
        } else if (!LinkAuth::Get().HasLinkDeviceToken()) {
            co_await OpenWindow(restoreWindow);
            // Without a restored account the sequence ends here, and no next scene is asked for.
            if (AccountAgent::Get().IsRestored()) Need(SceneDirector::Get()).MoveToNextScene();
        } else if (co_await LoginOrErrorScene()) {
            co_await OpenWindow(refundWindow);
        }
    }
};

COMPONENT(ServiceCloseWindow);
COMPONENT(RefundRequestWindow);
COMPONENT(RestoreAccountForRefundWindow);
COMPONENT(ServiceCloseSceneController);

}

}
