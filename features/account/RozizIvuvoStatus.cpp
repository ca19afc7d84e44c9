/*
 * Shows the paid and the free points in a small window that waits for its balance, but not for
 * long. OnStart asks for the balance and starts a timer; whichever comes first marks the window as
 * initialized, and Show fills in the texts even when it comes second.
 */
#include "account/PurchaseUtil.h"
#include "platform/motion/Animation.h"
#include "platform/scene/ComponentFields.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/widgets/UITextReference.h"
#include "ui/widgets/UiText.h"
#include "world/mediators/Asking.h"

namespace Tovanel::UI {

namespace {

constexpr int32_t AmountTextId = 10000062;

// The balance of the premium currency, paid and free points apart.
class RozizIvuvoStatusStationaryState final : public ModalWindowViewBaseWithEvent,
                                              public ICloseTriggerReceiver {
  public:
    bool IsInitialized() const override { return _isInitialized; }
    void OnCloseTriggered() override { CloseWindow(); }

    void OnStart() override {
        // Cleared before the base class starts, so that a second opening waits again for its own
        // answer or timer.
        _isInitialized = false;
        ModalWindowViewBaseWithEvent::OnStart();
        App::PurchaseUtil::GetBalance().WhenDone(Bind<&RozizIvuvoStatusStationaryState::Show>(this));
        // A late answer finds dashes in an open window.
        CallAfter(World::OpeningSeconds, [this] { _isInitialized = true; }).RealTime().Target(this);
    }

    FIELDS_AFTER(ModalWindowViewBaseWithEvent, _textPaidValue, _textFreeValue);

  private:
    void Show(const App::PurchaseUtil::BalanceResult& answer) {
        // Set before the answer is looked at, so a failure also lets the window open. It is
        // logged, and the texts stay untouched.
        _isInitialized = true;
        if (!answer.Balance) return Log::Error(answer.Result.ToString());
        const auto text = [](int32_t points) {
            return UiText::Format(UiTextType::UiCommonText, AmountTextId, points);
        };
        _textPaidValue->SetText(text(answer.Balance->HardPoint));
        _textFreeValue->SetText(text(answer.Balance->SoftPoint));
    }

    Ref<UITextReference> _textPaidValue, _textFreeValue;
    bool _isInitialized = false;
};

struct RozizIvuvoStatusMainState final : UIBehaviour {};

COMPONENT(RozizIvuvoStatusStationaryState);
COMPONENT(RozizIvuvoStatusMainState);

}

}
