#include "account/PurchaseUtil.h"
#include "platform/scene/ComponentFields.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/widgets/UITextReference.h"
#include "ui/widgets/UiText.h"

namespace Tovanel::UI {

namespace {

constexpr int32_t AmountTextId = 10000062, UnknownTextId = 10000010;

// The balance of the premium currency, paid and free points apart.
class RozizIvuvoStatusStationaryState final : public ModalWindowViewBaseWithEvent,
                                              public ICloseTriggerReceiver {
  public:
    bool IsInitialized() const override { return _isInitialized; }
    void OnCloseTriggered() override { CloseWindow(); }

    void OnStart() override {
        _isInitialized = false;
        ModalWindowViewBaseWithEvent::OnStart();
        App::PurchaseUtil::GetBalance().WhenDone(Bind<&RozizIvuvoStatusStationaryState::Show>(this));
    }

    FIELDS_AFTER(ModalWindowViewBaseWithEvent, _textPaidValue, _textFreeValue);

  private:
    void Show(const App::PurchaseUtil::BalanceResult& answer) {
        const auto text = [&](int32_t App::PurchaseUtil::TovanelBalance::* part) {
            return answer.Balance
                       ? UiText::Format(UiTextType::UiCommonText, AmountTextId, *answer.Balance.*part)
                       : UiText::Format(UiTextType::UiCommonText, UnknownTextId);
        };
        _textPaidValue->SetText(text(&App::PurchaseUtil::TovanelBalance::HardPoint));
        _textFreeValue->SetText(text(&App::PurchaseUtil::TovanelBalance::SoftPoint));
        if (!answer.Balance) Log::Error(answer.Result.ToString());
        _isInitialized = true;
    }

    Ref<UITextReference> _textPaidValue, _textFreeValue;
    bool _isInitialized = false;
};

struct RozizIvuvoStatusMainState final : UIBehaviour {};

COMPONENT(RozizIvuvoStatusStationaryState);
COMPONENT(RozizIvuvoStatusMainState);

}

}
