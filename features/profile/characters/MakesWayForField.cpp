#include "features/profile/characters/BackToField.h"
#include "foundation/EventBus.h"
#include "platform/core/Waits.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIWindow.h"
#include "ui/framework/windows/ModalWindowViewBase.h"

namespace Tovanel::UI {

namespace {

// For the profile and every window that leads to one: none of them may cover the place where the player
// arrives. They close from the top down and each in its own way, so that a profile still sends its switches.
class MakesWayForField final : public UIBehaviour {
    using Self = MakesWayForField;

  public:
    void OnStart() override {
        Foundation::EventBus::Subscribe<BackToFieldEvent>(Bind<&Self::OnBackToField>(this));
    }
    void OnEnd() override {
        Foundation::EventBus::Unsubscribe<BackToFieldEvent>(Bind<&Self::OnBackToField>(this));
    }

  private:
    bool OnBackToField(BackToFieldEvent&) {
        if (!HoldsDraft()) Start(Close());
        return true;
    }

    // In it, or in a window over it.
    bool HoldsDraft() const {
        for (const UIParent* window = &GetUIParent(); window; window = window->CurrentSubWindow()) {
            const auto* const holder = window->FindUIBehaviour<IDraftHolder>();
            if (holder && holder->HasDraft()) return true;
        }
        return false;
    }

    Routine<> Close() {
        co_await Until([this] { return !IsCovered() && !HasTransitionProcess(); });
        // A screen of the menu would only go back to the menu.
        if (!FindUIBehaviour<ModalWindowViewBase>()) co_return GetUIParent().ForceCloseToRoot();
        Need(FindUIBehaviour<ICloseTriggerReceiver>()).OnCloseTriggered();
    }

    // Each figure gives the field's light back as it has found it, so the order matters to them too.
    bool IsCovered() const {
        constexpr const char* profileKey = "CharacterProfileUI";
        const UIManager& manager = Need(UIManager::Get());
        return GetUIParent().CurrentSubWindow() || (manager.HasUIRootInstance(profileKey) &&
                                                    manager.GetUIRoot(profileKey) != GetUIParent().Root());
    }
};
COMPONENT(MakesWayForField);

}

}
