/*
 * Turns the show, hide and update notices of the navigation mediator into a state machine, most of
 * whose states play an animation. From Ready an update leads through Appear to Move, arrival leads
 * to Completed, and leaving the target again leads through Restart back to Move. Notices may come
 * in the middle of an animation, so Enter ties what follows an animation to the state that started
 * it. Updates also refresh the arrow, the arrival mark and the distance, while the frame update
 * keeps the view at the height of its anchor.
 */
#include "features/quest/field/QuestAnchors.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/framework/UIBehaviourHooks.h"
#include "ui/widgets/UIAnimation.h"
#include "ui/widgets/UIButton.h"
#include "ui/widgets/UITextReference.h"
#include "ui/widgets/helpers/UsualUtility.h"
#include "world/mediators/quests/QuestNavigationMediator.h"

namespace Tovanel::UI {

namespace {

constexpr const char* NavigationCompleteText = "ナビ到達";
constexpr const char* NavigationNotAvailableText = "ナビ不可";

// The button that points at the quest's target and tells how far it is. A tap sends the player there.
class QuestNavigationView final : public UIBehaviour, public IUpdatableBehaviour {
    using Self = QuestNavigationView;

  public:
    void OnCreated() override {
        _viewObjectRoot->SetActive(false);
        Wire(_navigationButton, [this] {
            // Taps count in Move alone. During Appear, Restart or Completed the button may be
            // visible, but a tap does nothing.
            if (_state == State::Move) _navigation->NotifyQuestNavigationButtonClicked();
        });
    }

    void OnStart() override { _registration.Start(*this, Listen()); }
    void OnEnd() override {
        _registration.Stop();
        _navigation.Unregister();
    }

    void OnUpdate() override {
        // Ready is the hidden state, so no anchor is looked up for it.
        const IQuestAnchors* const anchors = _state != State::Ready ? IQuestAnchors::Find() : nullptr;
        if (anchors) TakeHeightOf(*_viewObjectRoot, anchors->QuestNaviGationAnchor().Object());
    }

    FIELDS_AFTER(UIBehaviour, AS(_viewObjectRoot, "view"), _animation, _navigationButton, _navigationArrow,
                 _arrivalMark, AS(_autoNavigationObject, "autoNavigation"), _navigationText,
                 _destinationDistance);

  private:
    enum class State { Ready, NotAvailable, Appear, Disappear, Move, Completed, Restart };

    Routine<> Listen() {
        co_await _navigation.Registered();
        using M = World::QuestNavigationMediator;
        _navigation.Hear(&M::NotifyShowQuestNavigation,
                         Bind<&Self::OnReceiveShowQuestNavigationNotify>(this));
        _navigation.Hear(&M::NotifyHideQuestNavigation,
                         Bind<&Self::OnReceiveHideQuestNavigationNotify>(this));
        _navigation.Hear(&M::NotifyUpdateViewQuestNavigation,
                         Bind<&Self::OnReceiveUpdateViewQuestNavigationNotify>(this));
    }

    // A state that replaces this one before its animation is through also replaces what was to follow.
    void Enter(State state, const char* animation, Delegate<void()> then = {}) {
        // The state is set before the animation starts, because the callback compares it with the
        // one it captured. If Disappear comes during Appear, the callback of Appear finds
        // Disappear and doesn't go on to Move.
        _state = state;
        // Completed hides the root at its end but stays the current state, so Restart has to
        // switch the root on again.
        _viewObjectRoot->SetActive(true);
        _animation->Play(animation, PlayMode::Replay, 0, WhileAlive(*this, [this, state, then] {
                             if (_state == state) then();
                         }));
    }
    void EnterMove() { Enter(State::Move, "NavigationMove"); }
    void EnterReady() {
        _state = State::Ready;
        _viewObjectRoot->SetActive(false);
    }

    void OnReceiveShowQuestNavigationNotify(bool canNavigate) {
        _navigationButton->Object().SetActive(canNavigate);
        _autoNavigationObject->SetActive(false);
        // Showing merely prepares the view. It appears with the first update that has IsDisplay
        // set.
        if (canNavigate) return EnterReady();
        _navigationText->SetText(NavigationNotAvailableText);
        Enter(State::NotAvailable, "NavigationNotAvailable");
    }

    void OnReceiveHideQuestNavigationNotify() {
        _autoNavigationObject->SetActive(false);
        // Once Completed has hidden the root there is nothing to animate away, so the view goes
        // straight to Ready.
        if (!_viewObjectRoot->IsActiveInHierarchy()) return EnterReady();
        Enter(State::Disappear, "NavigationDisappear", Bind<&Self::EnterReady>(this));
    }

    void OnReceiveUpdateViewQuestNavigationNotify(const World::QuestNavigationInfo& info) {
        // Updates must not overwrite the text of NotAvailable or cut Disappear short. A show or
        // hide notice, or the end of Disappear, leads out of these states.
        if (_state == State::NotAvailable || _state == State::Disappear) return;
        _autoNavigationObject->SetActive(_state == State::Move && info.AutoMoving);
        if (!info.IsDisplay) return EnterReady();
        // The code below still runs for this update. A player who is already at the target goes
        // from Appear to Completed at once, and the step to Move is dropped.
        if (_state == State::Ready) Enter(State::Appear, "NavigationAppear", Bind<&Self::EnterMove>(this));

        // Only x counts. With the player at 3 and the target at 10 this is -7: the arrow keeps its
        // scale of 1 and the text tells a distance of 7. With the player at 15 it is 5 and the
        // arrow is mirrored.
        const float beyond = info.PlayerPosition.x - info.TargetPosition.x;
        const bool hasArrived = std::abs(beyond) < _destinationDistance;
        _navigationArrow->SetLocalScale({beyond < 0 ? 1 : -1, 1, 1});
        _navigationArrow->SetActive(!hasArrived);
        _arrivalMark->SetActive(hasArrived);
        if (!hasArrived) {
            _navigationText->SetText(UsualUtility::GetDistanceText(std::abs(beyond)));
            if (_state == State::Completed)
                Enter(State::Restart, "NavigationRestart", Bind<&Self::EnterMove>(this));
        } else if (_state != State::Completed) {
            _navigationText->SetText(NavigationCompleteText);
            // Entered once per arrival, so further updates at the target neither replay the
            // animation nor bring the hidden root back.
            Enter(State::Completed, "NavigationCompleted", [this] { _viewObjectRoot->SetActive(false); });
        }
    }

    Ref<SceneObject> _viewObjectRoot, _navigationArrow, _arrivalMark, _autoNavigationObject;
    Ref<UIAnimation> _animation;
    Ref<UIButton> _navigationButton;
    Ref<UITextReference> _navigationText;
    // The comparison is strict: at a distance of exactly 2 the player has not arrived yet.
    float _destinationDistance = 2;

    State _state = State::Ready;
    World::Receiver<World::QuestNavigationMediator> _navigation;
    RoutineSlot _registration;
};

COMPONENT(QuestNavigationView);

}

}
