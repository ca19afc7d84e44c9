/*
 * Switches automatic combat on and off from a button. A click asks the mediator to start or stop;
 * a start shows its result at once, while a stop waits for the notification. Before the tutorial
 * is completed the button is hidden and the view doesn't join the mediator.
 */
#include "app/session/AccountAgent.h"
#include "data/events/DialogEvents.h"
#include "ui/framework/UIBehaviour.h"
#include "world/mediators/hud/AutoCombatPanelMediator.h"

namespace World {

namespace {

// The switch that hands the fight to the player's AI. It goes off only when that has really stopped.
class AutoCombatPanelView final : public Tovanel::UI::UIBehaviour {
  public:
    void OnCreated() override { Wire(_autoCombatButton, Bind<&AutoCombatPanelView::OnClick>(this)); }

    void OnStart() override {
        const bool isOffered = App::AccountAgent::Get().IsTutorialCompleted();
        _autoCombatButton->Object().SetActive(isOffered);
        Show(false);
        if (isOffered) _joining.Start(*this, Join());
    }

    void OnEnd() override {
        _joining.Stop();
        Unregister(_panel);
    }

    FIELDS_AFTER(UIBehaviour, _autoCombatButton, _autoCombatOn);

  private:
    static constexpr int32_t CardsAreLeftToPlayer = 80020000;

    Routine<> Join() {
        co_await _panel.Registered();
        _panel.Hear(&AutoCombatPanelMediator::NotifyPlayerStopAutoCombat,
                    Bind<&AutoCombatPanelView::OnReceivePlayerStopAutoCombatNotify>(this));
    }

    void OnClick() {
        // The indicator's active state is the only record of being on, so Show decides what the
        // next click does.
        if (_autoCombatOn->IsActive()) {
            _panel->RequestPlayerStopAutoCombat();
            return;
        }
        const bool isOn = _panel->RequestPlayerStartAutoCombat().value_or(false);
        Show(isOn);
        // The exchange runs only after a successful start, so a refused one doesn't use up the
        // explanation, which this view posts once.
        if (isOn && !std::exchange(_hasExplained, true))
            Tovanel::Events::SimpleNotificationEvent::Post(CardsAreLeftToPlayer);
    }

    void OnReceivePlayerStopAutoCombatNotify() { Show(false); }
    void Show(bool enableAutoCombat) { _autoCombatOn->SetActive(enableAutoCombat); }

    Ref<Tovanel::UI::UIButton> _autoCombatButton;
    Ref<SceneObject> _autoCombatOn;
    Receiver<AutoCombatPanelMediator> _panel;
    RoutineSlot _joining;
    bool _hasExplained = false;
};

COMPONENT(AutoCombatPanelView);

}

}
