/*
 * Turns quest events from the event bus into moves between three state nodes, and keeps the
 * progress view and the open sub window in step with them. Handlers do their visible work at once,
 * but leave the change of node to a routine in _move, because a transition can be asked for only
 * once the node tree is at rest. Completion takes the longest path: it first enters the completed
 * state, and from there goes on to the clear or failure view or, for some other kinds of quest,
 * asks for the quest state to be advanced.
 */
#include "app/session/AccountAgent.h"
#include "app/session/SceneDirector.h"
#include "features/quest/QuestUtility.h"
#include "features/quest/field/QuestContinueView.h"
#include "features/quest/field/QuestProgressInformationView.h"
#include "foundation/EventBus.h"
#include "platform/core/Waits.h"
#include "ui/framework/UIWindow.h"
#include "world/mediators/quests/QuestInprogressMediator.h"

namespace Tovanel::UI {

namespace {

using namespace Events;
using Outcome = QuestCompletedEvent::QuestResult;

// How far the quest has come is one of three nodes. Each names the ways that lead out of it.
class FieldQuestViewStateBase : public UIBehaviour {
  public:
    UITransitionDestination toQuestNotAcceptState, toQuestInprogressState, toQuestCompletedState;
    FIELDS_AFTER(UIBehaviour, toQuestNotAcceptState, toQuestInprogressState, toQuestCompletedState);
};

// These types add no behaviour; the type itself tells which node is current. Follow is content
// with the base, while Complete asks for the completed state by name.
class FieldQuestViewQuestNotAcceptState final : public FieldQuestViewStateBase {};
class FieldQuestViewQuestInprogressState final : public FieldQuestViewStateBase {};
class FieldQuestViewQuestCompletedState final : public FieldQuestViewStateBase {
  public:
    // Only the completed state has these two ways, so Complete must have arrived there before it
    // can read them.
    UITransitionDestination toQuestClearView, toQuestFailureView;
    FIELDS_AFTER(FieldQuestViewStateBase, toQuestClearView, toQuestFailureView);
};

// Leads the field's display of a quest from its start to the screen that follows its end.
class FieldQuestViewController final : public UIBehaviour {
    using Self = FieldQuestViewController;
    using State = FieldQuestViewStateBase;

  public:
    void OnStart() override {
        _registration.Start(*this, Listen());
        EachListener([]<class E>(Delegate<bool(E&)> listener) { Foundation::EventBus::Subscribe(listener); });
    }

    void OnEnd() override {
        _registration.Stop();
        _inprogress.Unregister();
        EachListener(
            []<class E>(Delegate<bool(E&)> listener) { Foundation::EventBus::Unsubscribe(listener); });
    }

  private:
    Routine<> Listen() { co_await _inprogress.Registered(); }

    // One list serves both subscribing and unsubscribing, so an event added here is covered at
    // both ends. The delegates are built anew on each call, so they must be bound to the same
    // method and object both times.
    void EachListener(auto use) {
        use(Delegate<bool(QuestStartEvent&)>(Bind<&Self::OnQuestStartEvent>(this)));
        use(Delegate<bool(QuestEndEvent&)>(Bind<&Self::OnQuestEndEvent>(this)));
        use(Delegate<bool(QuestCompletedEvent&)>(Bind<&Self::OnQuestCompletedEvent>(this)));
        use(Delegate<bool(QuestPlayEvent&)>(Bind<&Self::OnQuestPlayEvent>(this)));
        use(Delegate<bool(QuestProgressUpdateEvent&)>(Bind<&Self::OnQuestProgressUpdateEvent>(this)));
    }

    QuestProgressInformationView& QuestProgressView() const {
        return Need(FindUIBehaviour<QuestProgressInformationView>());
    }

    bool OnQuestStartEvent(QuestStartEvent&) {
        _move.Start(*this, Follow(&State::toQuestInprogressState));
        return true;
    }

    bool OnQuestPlayEvent(QuestPlayEvent& play) {
        _move.Start(*this, Follow(&State::toQuestInprogressState));
        QuestProgressView().Show(play.MasterQuestId, play.LottedQuestId);
        QuestProgressView().UpdateProgresses(play.QuestEvents);
        // The view calls this with true before it asks to leave and with false if leaving failed,
        // which brings the progress display back. The ids are copied because the callback outlives
        // the event.
        Need(FindUIBehaviour<QuestContinueView>()).OnRetireTap =
            WhileAlive(*this, [this, id = play.MasterQuestId, lottedId = play.LottedQuestId](bool isLeaving) {
                if (isLeaving) {
                    QuestProgressView().Hide();
                } else {
                    QuestProgressView().Show(id, lottedId);
                }
            });
        return true;
    }

    bool OnQuestProgressUpdateEvent(QuestProgressUpdateEvent& update) {
        QuestProgressView().UpdateProgress(update.MasterQuestEventId, update.QuestEventProgress);
        return true;
    }

    bool OnQuestCompletedEvent(QuestCompletedEvent& completed) {
        QuestProgressView().Hide();
        CloseSubWindow();
        // Any other result still hides the progress and closes the window, but leaves the node as
        // it is.
        if (completed.Result == Outcome::Succeed || completed.Result == Outcome::Failed)
            _move.Start(*this, Complete(completed));
        return true;
    }

    bool OnQuestEndEvent(QuestEndEvent&) {
        QuestProgressView().Hide();
        CloseSubWindow();
        _move.Start(*this, Follow(&State::toQuestNotAcceptState));
        return true;
    }

    void CloseSubWindow() {
        if (UIWindow* const window = GetUIParent().CurrentSubWindow()) window->ForceCloseToRoot();
    }

    // Both halves are needed: a current node to read a way from, and no transition still under
    // way.
    bool IsSettled() const { return GetCurrentNodeUIBehaviour<State>() && !HasTransitionProcess(); }

    // A state that has no such way stays.
    Routine<> Follow(UITransitionDestination State::* way) {
        co_await Until([this] { return IsSettled(); });
        // The way is looked up after the wait, so it belongs to the node that is current by then
        // and not to the one that was current when the event came.
        Transition(GetCurrentNodeUIBehaviour<State>()->*way);
    }

    // The event is taken by value, since this routine goes on after the handler's reference is
    // gone.
    Routine<> Complete(QuestCompletedEvent completed) {
        // A window may have been on its way.
        co_await Until([this] {
            // Closing is part of the condition, so it is repeated at each test until the tree has
            // settled.
            CloseSubWindow();
            return IsSettled();
        });
        // A second completion that finds the node already reached stops here, so the result is not
        // followed up twice.
        if (GetCurrentNodeUIBehaviour<FieldQuestViewQuestCompletedState>()) co_return;
        co_await Follow(&State::toQuestCompletedState);
        // Follow returns once it has asked for the transition, not once it has arrived, hence this
        // second wait.
        co_await Until([this] { return IsSettled(); });
        co_await NextFrame();

        // Null when the move did not lead to the completed state; there is then no result way to
        // take.
        const auto* const state = GetCurrentNodeUIBehaviour<FieldQuestViewQuestCompletedState>();
        if (!state || !App::AccountAgent::Get().IsTutorialCompleted()) co_return;
        const QuestRow* const quest = QuestUtility::FindQuest(completed.MasterQuestId);
        if (!quest || quest->QuestKind == Types::QuestKind::Tutorial) co_return;
        // A failed Search quest, for example, takes toQuestFailureView, whereas a Tutorial quest
        // has already left above.
        if (quest->QuestKind == Types::QuestKind::Quest || quest->QuestKind == Types::QuestKind::Search) {
            Transition(completed.Result == Outcome::Succeed ? state->toQuestClearView
                                                            : state->toQuestFailureView);
        } else if (_inprogress->TryGetAccepting().value_or(false)) {
            // It was picked up without the map, which would have ended it, and nothing else does.
            if (!co_await QuestUtility::AdvanceQuestState())
                App::SceneDirector::MoveToErrorScene(App::SceneDirector::GeneralErrorDialogId);
        }
    }

    World::Receiver<World::QuestInprogressMediator> _inprogress;
    RoutineSlot _registration, _move;
};

COMPONENT(FieldQuestViewQuestNotAcceptState);
COMPONENT(FieldQuestViewQuestInprogressState);
COMPONENT(FieldQuestViewQuestCompletedState);
COMPONENT(FieldQuestViewController);

}

}
