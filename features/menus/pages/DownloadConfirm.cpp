/*
 * Hooks a confirmation window into the patch agent: OfferDownloadsByWindow installs a callback
 * that starts Offer, which opens the window with the agent's order. The transition passes that
 * order to SetOrder, and each button or close trigger runs one of the order's delegates through
 * Answer.
 */
#include "features/menus/pages/DownloadConfirm.h"

#include "data/patch/PatchDownloadAgent.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/overlays/HandsRest.h"
#include "ui/framework/windows/ModalWindowTransition.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/framework/windows/OpenWindow.h"
#include "ui/widgets/UITextReference.h"

namespace Tovanel::UI {

namespace {

using Network::DownloadConfirmOrder;
using Network::PatchDownloadAgent;

constexpr int32_t DescriptionTextId = 10040001;

struct IDownloadConfirmOrderGet {
    virtual DownloadConfirmOrder GetOrder() = 0;
};
struct IDownloadConfirmOrderSet {
    virtual void SetOrder(const DownloadConfirmOrder& order) = 0;
};

// Asks whether the rest of the content is to be fetched now or later. Closing it cancels.
class ConfirmationState final : public ModalWindowViewBase,
                                public ICloseTriggerReceiver,
                                public IDownloadConfirmOrderSet {
  public:
    // False until SetOrder has filled in the text.
    bool IsInitialized() const override { return _isInitialized; }
    void OnCloseTriggered() override { Answer(_order.OnCancellation); }

    void OnCreated() override {
        // The delegate is looked up at the press, so the buttons can be wired before SetOrder has
        // brought the order.
        Wire(_downloadButton, WhileAlive(*this, [this] { Answer(_order.OnDownload); }));
        Wire(_laterDownloadButton, WhileAlive(*this, [this] { Answer(_order.OnLaterDownload); }));
    }
    void OnStart() override { Start(BlockUntilHandsRest()); }

    void SetOrder(const DownloadConfirmOrder& order) override {
        _order = order;
        _descriptionText->SetText(
            UiText::Format(UiTextType::UiTitleFlowText, DescriptionTextId, order.PatchSize));
        _isInitialized = true;
    }

    FIELDS_AFTER(ModalWindowViewBase, _descriptionText, _downloadButton, _laterDownloadButton);

  private:
    void Answer(const Delegate<void()>& answer) {
        // An order may leave an answer empty; the window then merely closes.
        if (answer) answer();
        CloseWindow();
    }

    Ref<UITextReference> _descriptionText;
    Ref<UIButton> _downloadButton, _laterDownloadButton;

    DownloadConfirmOrder _order;
    bool _isInitialized = false;
};

struct OpenDownloadConfirmTransition final
    : OrderTransition<&IDownloadConfirmOrderGet::GetOrder, &IDownloadConfirmOrderSet::SetOrder,
                      HandOver::Last> {};

COMPONENT(ConfirmationState);
COMPONENT(OpenDownloadConfirmTransition);

// Takes onClosed by value, since the routine still needs it after the lambda that started it has
// returned.
Routine<> Offer(Delegate<void()> onClosed) {
    co_await OpenWindow("DownloadConfirmUI", {}, PatchDownloadAgent::Get().GetOrder());
    onClosed();
}

}

void OfferDownloadsByWindow() {
    PatchDownloadAgent::Get().OpenConfirmWindow = [](Delegate<void()> onClosed) {
        // The routine runs on the UI manager, which must exist by the time an offer is made.
        Need(UIManager::Get()).Start(Offer(std::move(onClosed)));
    };
}

}
