/*
 * Drives the town's gift button. A check asks whether gifts are waiting and shows or hides the
 * button; a tap receives them, sets the button by the answer and opens the history. Both change
 * the same button, so the check runs in a slot where a tap can stop it. Through the callback set
 * in OnStart, a new check can be started from outside this class.
 */
#include "account/PurchaseUtil.h"
#include "app/session/ProcessingScreen.h"
#include "data/events/Notices.h"
#include "platform/scene/ComponentFields.h"
#include "ui/framework/UISound.h"
#include "ui/framework/windows/OpenWindow.h"
#include "ui/widgets/Wire.h"
#include "world/mediators/Asking.h"
#include "world/mediators/shops/GiftMediator.h"

namespace Tovanel::UI {

namespace {

constexpr int32_t BalanceFailedNotification = 170001000;

// The button that shows in town while gifts wait. It receives them all and opens their history.
class ReceiptGift final : public Component {
  public:
    Ref<SceneObject> uiObject;
    Ref<UIButton> buttonReceipt;
    FIELDS(uiObject, buttonReceipt);

    void OnCreated() override {
        WireRoutine(*this, buttonReceipt, Bind<&ReceiptGift::OnClick>(this));
        // Hidden until a check has answered.
        uiObject->SetActive(false);
    }

    void OnStart() override {
        App::PurchaseUtil::GiftCheckCallBack = Bind<&ReceiptGift::ReceiveGiftCheck>(this);
        ReceiveGiftCheck();
    }

  private:
    void ReceiveGiftCheck() { _check.Start(*this, GiftCheck()); }

    Routine<> GiftCheck() {
        co_await _gifts.Registered();
        const auto exists = co_await World::KeepAsking([this] { return Ask(_gifts->RequestGiftCheck); });
        if (exists) uiObject->SetActive(*exists);
    }

    Routine<> OnClick() {
        // An answer from before the receipt would bring the button back.
        _check.Stop();
        Busy busy;
        const auto remain = co_await Ask(_gifts->RequestGiftReceive);
        busy.Hide();
        // Without an answer the button is left as it is, so the player can tap again.
        if (!remain) co_return Events::NotifyNotDone();
        // True means that some gifts are still waiting, and the button stays.
        uiObject->SetActive(*remain);

        auto asked = App::PurchaseUtil::GetBalance();
        PlayUISound("OpenGiftWindow");
        co_await OpenWindow("GiftHistoryUI");
        // Awaited only after the history window, so a failed balance is reported once the player
        // is done with the list.
        const App::PurchaseUtil::BalanceResult balance = co_await std::move(asked);
        if (!balance.Balance) Events::SimpleNotificationEvent::Post(BalanceFailedNotification);
    }

    World::Receiver<World::GiftMediator> _gifts;
    RoutineSlot _check;
};
COMPONENT(ReceiptGift);

}

}
