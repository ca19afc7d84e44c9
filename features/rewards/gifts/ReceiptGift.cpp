#include "account/PurchaseUtil.h"
#include "app/session/ProcessingScreen.h"
#include "data/events/DialogEvents.h"
#include "features/rewards/UniversalRewardEffect.h"
#include "platform/scene/ComponentFields.h"
#include "ui/framework/UISound.h"
#include "ui/framework/windows/OpenWindow.h"
#include "ui/widgets/Wire.h"
#include "world/mediators/Asking.h"
#include "world/mediators/shops/GiftMediator.h"

namespace Tovanel::UI {

namespace {

constexpr int32_t BalanceFailedNotification = 170001000;

// The answer to a receipt doesn't name what has come.
std::vector<Types::DistributableObject> ItemsThatCame(const std::vector<Types::GiftReceipt>& before,
                                                      const std::vector<Types::GiftReceipt>& after) {
    std::vector<Types::DistributableObject> items;
    for (const Types::GiftReceipt& receipt : after) {
        if (FirstWith(before, &Types::GiftReceipt::GiftId, receipt.GiftId)) continue;
        if (receipt.Result == Types::GiftReceiptResult::Success) items.push_back(receipt.GiftItem);
        if (receipt.Result != Types::GiftReceiptResult::ReachLimit) continue;
        for (const auto& part : {receipt.Obtained, receipt.Replaced})
            if (part && part->Amount > 0) items.push_back(*part);
    }
    return items;
}

// The button that shows in town while gifts wait. It receives them all, shows them and opens their history.
class ReceiptGift final : public Component {
  public:
    Ref<SceneObject> uiObject;
    Ref<UIButton> buttonReceipt;
    FIELDS(uiObject, buttonReceipt);

    void OnCreated() override {
        WireRoutine(*this, buttonReceipt, Bind<&ReceiptGift::OnClick>(this));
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
        uiObject->SetActive(exists && *exists);
    }

    Routine<> OnClick() {
        // An answer from before the receipt would bring the button back.
        _check.Stop();
        Busy busy;
        const auto before = co_await Ask(_gifts->RequestGiftHistory).Within(World::OpeningSeconds);
        if (const auto remain = co_await Ask(_gifts->RequestGiftReceive)) uiObject->SetActive(*remain);
        const auto after = co_await Ask(_gifts->RequestGiftHistory).Within(World::OpeningSeconds);
        UniversalRewardEffectsOrder received;
        if (before && after) received.Gifts = ItemsThatCame(*before, *after);
        busy.Hide();

        auto asked = App::PurchaseUtil::GetBalance();
        PlayUISound("OpenGiftWindow");
        if (!received.Gifts.empty()) co_await OpenWindow(received.WindowKey, this, received);
        co_await OpenWindow("GiftHistoryUI");
        const App::PurchaseUtil::BalanceResult balance = co_await std::move(asked);
        if (!balance.Balance) Events::SimpleNotificationEvent::Post(BalanceFailedNotification);
    }

    World::Receiver<World::GiftMediator> _gifts;
    RoutineSlot _check;
};
COMPONENT(ReceiptGift);

}

}
