/*
 * Slides a header with the player's currencies in and out. The switch button holds the state: a
 * tap, a touch outside and the back key merely set it, and its change notice does the sound, the
 * slide and the listening for touches. Before the tutorial is completed, as judged at creation,
 * the switch is hidden and the currency view disabled.
 */
#include "app/session/AccountAgent.h"
#include "features/menus/currency/HaveCurrencyView.h"
#include "platform/ui/CanvasAnimations.h"
#include "ui/framework/BackKey.h"
#include "ui/framework/UISound.h"
#include "ui/widgets/Wire.h"
#include "ui/widgets/helpers/Interactions.h"
#include "ui/widgets/switches/StateButtons.h"

namespace Tovanel::UI {

namespace {

// Slides the player's currencies in over the information panel's tabs, until the next touch elsewhere or
// the back key.
class HaveCurrencyFlipper final : public Component {
    using Self = HaveCurrencyFlipper;

  public:
    void OnCreated() override {
        // The header must be laid out in its hidden place, as this is where it returns to.
        _hiddenPlace = _header->AnchoredPosition();
        const bool hasCompletedTutorial = App::AccountAgent::Get().IsTutorialCompleted();
        _switchCurrencyView->Object().SetActive(hasCompletedTutorial);
        _haveCurrencyView->SetEnabled(hasCompletedTutorial);
        // Touches elsewhere matter while the header is out, so the listener is turned on with the
        // switch.
        _outsideTouchListener->Interactable = false;

        Wire(_switchCurrencyView, Bind<&Self::Flip>(this));
        _switchCurrencyView->OnValueChanged += Bind<&Self::OnValueChangeButton>(this);
        _outsideTouchListener->OnNotify += Bind<&Self::OnOutsideTouchHaveCurrency>(this);
        Foundation::EventBus::Subscribe<BackKeyEvent>(Bind<&Self::OnBackKey>(this));
    }

    FIELDS(_header, AS(_haveCurrencyView, "currencies"), AS(_switchCurrencyView, "switch"),
           _outsideTouchListener);

  private:
    static constexpr double SlideSeconds = 0.25;

    void Flip() { _switchCurrencyView->SetOn(!_switchCurrencyView->IsOn()); }

    void OnValueChangeButton(bool isOn) {
        _outsideTouchListener->Interactable = isOn;
        PlayUISound(isOn ? "Decision" : "Cancel");
        // Just y changes: from a hidden place of (10, 80) it slides to (10, 0).
        const glm::vec2 place = isOn ? glm::vec2(_hiddenPlace.x, 0) : _hiddenPlace;
        // A slide still under way is dropped, so that two don't move the header at once.
        _slide.Kill();
        _slide = AnimateAnchoredPosition(*_header, place, SlideSeconds).Ease(Ease::OutSine);
    }

    void OnOutsideTouchHaveCurrency(bool outside) {
        if (outside) _switchCurrencyView->SetOn(false);
    }

    bool OnBackKey(BackKeyEvent& key) {
        // A key that is taken, or that comes while the header is away, is left as it is for other
        // listeners.
        if (key.IsTaken || !_switchCurrencyView->IsOn()) return true;
        key.IsTaken = true;
        _switchCurrencyView->SetOn(false);
        return true;
    }

    Ref<Rectangle> _header;
    Ref<HaveCurrencyView> _haveCurrencyView;
    Ref<UISwitchButton> _switchCurrencyView;
    Ref<OutsideTouchListener> _outsideTouchListener;

    glm::vec2 _hiddenPlace{};
    Animation _slide;
};
COMPONENT(HaveCurrencyFlipper);

}

}
