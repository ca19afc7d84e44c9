/*
 * Turns a press on the town's notice board into an event that carries a random spot near it;
 * whoever listens does the rest. While enabled it also hears whether there is something new and
 * sets its mark. Whether the board can be used, and whether the pointer shows, is decided at each
 * enabling, so a change in the tutorial's progress takes effect the next time.
 */
#include "app/session/AccountAgent.h"
#include "data/events/GameEvents.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "foundation/EventBus.h"
#include "platform/core/Bounds.h"
#include "platform/frame/Random.h"
#include "platform/navigation/NavigationSurface.h"
#include "platform/scene/ComponentFields.h"
#include "platform/text/TextElement.h"
#include "platform/ui/Canvas.h"
#include "ui/widgets/UIButton.h"
#include "ui/widgets/Wire.h"
#include "world/camera/HudCamera.h"
#include "world/mediators/quests/QuestBoardMediator.h"

namespace Tovanel::UI {

namespace {

namespace EventBus = Foundation::EventBus;

// The notice board in a town, which opens the quest board. It is marked when that has something new, and
// pointed out to a player who has yet to use it.
class QuestBoardEventTrigger final : public Component {
  public:
    // Rearmed by hand: after a press the button waits for the click handler to reset it.
    void OnCreated() override {
        Wire(_button, Bind<&QuestBoardEventTrigger::OnClickOpenQuestBoard>(this), Rearm::ByHand);
    }

    void OnEnabled() override {
        EventBus::Subscribe<Events::QuestButtonBadgeEvent>(Bind<&QuestBoardEventTrigger::OnBadge>(this));
        // The tutorial passes through the town, and chooses its quests itself.
        const bool isOpen = App::AccountAgent::Get().IsTutorialCompleted();
        _canvas->SetEnabled(isOpen);
        if (isOpen) TryShowPushCursorView();
    }

    void OnDisabled() override {
        // Has to name the same method and object as the subscription in OnEnabled.
        EventBus::Unsubscribe<Events::QuestButtonBadgeEvent>(Bind<&QuestBoardEventTrigger::OnBadge>(this));
    }

    void OnStart() override { Start(World::UseHudCamera(_canvas)); }

    FIELDS(_bounds, _button, _canvas, _eventInterval, _newBadge, _pushCursorView);

  private:
    void OnClickOpenQuestBoard() {
        // Comes before the check, so that the button is rearmed even when the press is ignored.
        _button->ResetTriggerAfter(_eventInterval);
        if (IsEnabled()) EventBus::Post(Events::QuestBoardClickEvent{RandomDestination()});
    }

    glm::vec3 RandomDestination() const {
        // Varies x and z within the bounds and keeps the centre's height. The search for walkable
        // ground reaches twice the length of the extents: with extents of 3, 0 and 4 that is 10.
        // If nothing is found there, the centre itself is used.
        const glm::vec3 reach = _bounds.Extents;
        const glm::vec3 offset(Random::Range(-reach.x, reach.x), 0, Random::Range(-reach.z, reach.z));
        return Navigation::Sample(_bounds.Center + offset, 2 * glm::length(reach)).value_or(_bounds.Center);
    }

    void TryShowPushCursorView() {
        // Without master data the pointer stays hidden, so the text below is set only when master
        // is not null.
        const Data::MasterDataTable* const master = Data::MasterDataTable::Get();
        const bool isShown =
            master && App::AccountAgent::IsContentSealed(Events::ContentType::QuestBoardClick);
        _pushCursorView->SetActive(isShown);
        if (auto* hint = isShown ? _pushCursorView->GetBelow<TextElement>() : nullptr)
            hint->SetText(master->TutorialParameterTable->PushQuestBoardText());
    }

    bool OnBadge(Events::QuestButtonBadgeEvent& event) {
        // The mark is optional; a board without one ignores the news.
        if (_newBadge) _newBadge->SetActive(event.NewBadge);
        return true;
    }

    // Where those stand who read it.
    Bounds3 _bounds;
    Ref<UIButton> _button;
    Ref<Canvas> _canvas;
    float _eventInterval = 2;
    OptionalRef<SceneObject> _newBadge;
    Ref<SceneObject> _pushCursorView;
};

COMPONENT(QuestBoardEventTrigger);

}

}
