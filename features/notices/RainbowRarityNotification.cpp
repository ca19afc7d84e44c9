/*
 * Plays an animation in the safe area when a rainbow rarity drop is announced. The view is made at
 * the first drop and destroyed when its animation has completed, so _view is set just while there
 * is something to see.
 */
#include "data/events/GameEvents.h"
#include "foundation/EventBus.h"
#include "platform/scene/Template.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/widgets/UIAnimation.h"

namespace Tovanel::UI {

namespace {

using Events::GetRainbowRarityDropItemEvent;
using namespace Foundation;

// Celebrates a treasure of the highest rarities. Another one meanwhile starts it again.
class RainbowRarityNotificationController final : public UIBehaviour {
    using Self = RainbowRarityNotificationController;

  public:
    void OnStart() override { EventBus::Subscribe<GetRainbowRarityDropItemEvent>(Bind<&Self::OnDrop>(this)); }
    void OnEnd() override { EventBus::Unsubscribe<GetRainbowRarityDropItemEvent>(Bind<&Self::OnDrop>(this)); }

    FIELDS_AFTER(UIBehaviour, AS(_prefab, "rainbowRarityNotificationViewPrefab"), _safeArea);

  private:
    bool OnDrop(GetRainbowRarityDropItemEvent&) {
        if (!_view) _view = Instantiate(_prefab, _safeArea.Get());
        // Replay begins from the start even if the view is still playing, so a second drop uses
        // the same view.
        _view->Play("Show", PlayMode::Replay, 0, Bind<&Self::OnAnimationCompleted>(this));
        return true;
    }

    // Empties _view as it destroys the object, so the next drop makes a new one.
    void OnAnimationCompleted() { Destroy(&std::exchange(_view, nullptr)->Object()); }

    Asset<UIAnimation> _prefab;
    Ref<SceneObject> _safeArea;
    Ref<UIAnimation> _view;
};

COMPONENT(RainbowRarityNotificationController);

}

}
