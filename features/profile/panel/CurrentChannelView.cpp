/*
 * Shows the player's channel number on a button that opens the room choice. UpdateView runs at the
 * start and again at each notice that a teleport begins, and decides whether the button is seen.
 * OnUpdate keeps the button level with an anchor on the information panel, whose edge moves as the
 * panel is resized.
 */
#include "app/session/AccountAgent.h"
#include "app/session/Town.h"
#include "features/profile/panel/GeneralInformationView.h"
#include "network/SystemEvents.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/framework/UIBehaviourHooks.h"
#include "ui/widgets/UITextReference.h"

namespace Tovanel::UI {

namespace {

using App::AccountAgent;

// Tells in town which channel the player is in, and leads to the choice of another.
class CurrentChannelView final : public UIBehaviour, public IUpdatableBehaviour {
  public:
    void OnCreated() override {
        Wire(_openRoomSelectButton, WhileAlive(*this, [this] { Transition(_toRoomSelect); }));
    }

    void OnStart() override {
        _teleport = App::SystemEvents::Get().OnBeginTeleport.Add(Bind<&CurrentChannelView::UpdateView>(this));
        UpdateView();
    }

    void OnEnd() override { _teleport.End(); }

    // Without a panel in the field the button stays at the height it last had.
    void OnUpdate() override {
        if (const auto* const panel = GeneralInformationView::Find())
            TakeHeightOf(_openRoomSelectButton->Object(), panel->CurrentChannelViewAnchor().Object());
    }

    FIELDS_AFTER(UIBehaviour, _toRoomSelect, AS(_openRoomSelectButton, "button"),
                 AS(_currentRoomText, "text"));

  private:
    // The number is written before the button is shown, so a stale one from an earlier stay isn't
    // seen. While hidden, the text is left as it was.
    void UpdateView() {
        const bool isShown = App::IsInTown() && AccountAgent::Get().IsTutorialCompleted();
        if (isShown) _currentRoomText->Format(AccountAgent::CurrentChannelNumber());
        _openRoomSelectButton->Object().SetActive(isShown);
    }

    UITransitionDestination _toRoomSelect;
    Ref<UIButton> _openRoomSelectButton;
    Ref<UITextReferenceBind> _currentRoomText;

    Subscription _teleport;
};
COMPONENT(CurrentChannelView);

}

}
