/*
 * Walks a screen through its graph, one current node at a time. ChangeView either starts an edge
 * to a view or opens the window behind a door; OnUpdate then advances the transition until its
 * edge has finished, the old node's behaviours have ended and the blocker stands still, and
 * CompleteTransition starts the next node. A behaviour that is called on the way may set out on
 * another transition or hide the screen, so the steps compare _transitionNumber or ask
 * IsActiveAndEnabled after such calls before they go on.
 */
#include "ui/framework/UIParent.h"

#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/frame/Loop.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Rectangle.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/framework/UIWindow.h"
#include "ui/framework/graph/UITransitionBehaviour.h"
#include "ui/framework/overlays/UIBlocker.h"

namespace Tovanel::UI {

namespace {

// One screen's mistake must not stop the graph. False where it threw.
template <class Call>
bool CallSafely(const Component& component, const Call& call) {
    try {
        call();
        return true;
    } catch (...) {
        Log::Exception(std::current_exception(), component.Object().Path() + ", " + component.Type().name);
        return false;
    }
}

// A behaviour takes part in a hook by deriving from its interface; one that doesn't is passed over
// without a word.
template <class Hook>
void Tell(UIBehaviour& behaviour, void (Hook::*hook)()) {
    if (auto* told = dynamic_cast<Hook*>(&behaviour)) CallSafely(behaviour, [&] { (told->*hook)(); });
}

// EnableBehaviourOf also brings behaviours that were started before, and a second entry would
// update them twice in a pass.
void AddOnce(std::vector<UIBehaviour*>& list, UIBehaviour* behaviour) {
    if (std::ranges::find(list, behaviour) == list.end()) list.push_back(behaviour);
}

}

// Callers hand in a list of their own, not a member list, since a hook may start or end behaviours
// while this loop runs.
template <class Hook>
void UIParent::TellAll(const std::vector<UIBehaviour*>& behaviours, void (Hook::*hook)()) {
    for (UIBehaviour* behaviour : behaviours) Tell(*behaviour, hook);
}

// The nodes come before the behaviours: Gather looks up each behaviour's node by name and makes a
// new view where the name is unknown, so the base view, the exit and the doors have to be there
// first.
void UIParent::OnCreated() {
    if (!Object().Get<Rectangle>()) {
        Rectangle& area = *Object().Add<Rectangle>();
        area.SetAnchors({0, 0}, {1, 1});
        area.SetSizeDelta({0, 0});
    }
    if (!Object().Get<Platform::Canvas>()) Object().Add<Platform::Canvas>();

    _blueprint.WindowName = Object().Name();
    _blueprint.AddBaseNodeView();
    _blueprint.ChangeNodeName(UIBlueprint::BaseViewNodeId, BaseNodeName);
    _blueprint.AddExitNode();
    for (const Door& door : _doors) AddDoor(door);
    Gather(Object());
}

void UIParent::OnEnabled() {
    for (const UIViewNode* node : _blueprint.GetStationaryViewNodes()) EnableBehaviourOf(node->Id);
    if (!IsActiveAndEnabled()) return;
    // OnDisabled leaves no current node, so a screen that is back starts at its base view. The
    // exit counts too, since ChangeCurrentNode can enter it while the screen is hidden.
    if (_currentNodeId == NodeIdAsNone || _currentNodeId == UIBlueprint::ExitNodeId)
        ChangeCurrentNode(*_blueprint.GetBaseViewNode(), nullptr);
}

void UIParent::OnUpdate() {
    // An edge that is running when a fetch begins stands still until the fetch is over.
    if (_transition && !_isFetching) AdvanceTransition();
    // By index: one that starts meanwhile has its turn in this pass.
    for (size_t i = 0; i < _updateBehaviours.size(); ++i)
        Tell(*_updateBehaviours[i], &IUpdatableBehaviour::OnUpdate);
}

void UIParent::OnDisabled() {
    if (Loop::IsQuitting()) return;
    StopFetching();
    // A transition goes on when the screen is back, unless the window at one of its ends has gone.
    if (CurrentSubWindowNode()) DropTransition();
    CloseCurrentSubWindow();
    // The id is cleared before the behaviours end, so what their OnEnd calls finds no current
    // node.
    DisableBehaviourOf(std::exchange(_currentNodeId, NodeIdAsNone));
    for (UIBehaviour* behaviour : EnabledBehaviours()) End(*behaviour);
    FollowEscapeKey();
    // A transition that is kept gives up its block, or a hidden screen would go on holding touches
    // back.
    _touchBlock.reset();
    if (UIBlocker* blocker = UIBlocker::Get()) blocker->Leave(*this);
}

void UIParent::OnDestroyed() {
    if (_currentSubWindowTemplateHandle.IsValid()) _currentSubWindowTemplateHandle.Release();
}

Canvas& UIParent::Canvas() const { return Need(Object().Get<Platform::Canvas>()); }

// During a transition the destination decides: on the edge from Base to the exit the current node
// is still Base, and the screen already counts as closing.
bool UIParent::IsClosing() const {
    return (_transition ? _transition->DestinationId : _currentNodeId) == UIBlueprint::ExitNodeId;
}

// Null also for a running edge that has no behaviour, so ask IsInTransition whether one is under
// way.
UITransitionBehaviour* UIParent::CurrentTransition() const {
    return _transition ? _transition->Behaviour.Get() : nullptr;
}

void UIParent::EnableBehaviourOf(int32_t nodeId) {
    for (UIBehaviour* behaviour : GetUIBehaviours(nodeId)) {
        // One that starts may have hidden the screen.
        if (!IsActiveAndEnabled()) break;
        Tell(*behaviour, &IPresetCaption::SetPresetCaption);
        if (!behaviour->IsEnable()) CallSafely(*behaviour, [&] { behaviour->Begin(); });
        // One that threw or did not start gets neither updates nor the back key.
        if (!behaviour->IsEnable()) continue;
        if (dynamic_cast<IUpdatableBehaviour*>(behaviour)) AddOnce(_updateBehaviours, behaviour);
        if (dynamic_cast<ICloseTriggerReceiver*>(behaviour)) AddOnce(_closeTriggerReceivers, behaviour);
    }
    FollowEscapeKey();
}

void UIParent::DisableBehaviourOf(int32_t nodeId) {
    for (UIBehaviour* behaviour : GetUIBehaviours(nodeId)) End(*behaviour);
    FollowEscapeKey();
}

void UIParent::End(UIBehaviour& behaviour) {
    // The flag falls before OnEnd runs, so an OnEnd that leads back here does not run a second
    // time.
    if (std::exchange(behaviour._isEnable, false)) CallSafely(behaviour, [&] { behaviour.OnEnd(); });
    std::erase(_updateBehaviours, &behaviour);
    std::erase(_closeTriggerReceivers, &behaviour);
}

void UIParent::DisableNode(const UINode& node) {
    DisableBehaviourOf(node.Id);
    if (node.Id == _currentSubWindowNodeId) CloseCurrentSubWindow();
}

void UIParent::ChangeCurrentNode(UINode& nextNode, const ExitResultPtr&) {
    // Stationary behaviours stay on through a change of node. Leaving a door's node also closes
    // its window.
    if (const UINode* current = CurrentNode(); current && !current->IsStationary()) DisableNode(*current);
    // One that ends may have hidden the screen, which then begins anew when it is back.
    if (!IsActiveAndEnabled() && nextNode.Id != UIBlueprint::ExitNodeId) return;
    // Set before the behaviours start, since one of them may call ChangeView at once, which takes
    // the current node as its source.
    _currentNodeId = nextNode.Id;
    EnableBehaviourOf(nextNode.Id);
}

// Goes without an edge, so the hooks and the event of CompleteTransition are passed over.
void UIParent::Jump(UINode& nextNode) {
    StopFetching();
    DropTransition();
    CloseCurrentSubWindow();
    ChangeCurrentNode(nextNode, nullptr);
}

void UIParent::FollowEscapeKey() {
    const bool wanted = !_closeTriggerReceivers.empty();
    UIManager* const manager = UIManager::Get();
    // Acts on a change alone: from one receiver to two nothing happens, from one to none the key
    // is released. Without a manager the flag stays as it was, so a later call tries again.
    if (!manager || std::exchange(_isHandleEscapeKey, wanted) == wanted) return;
    if (wanted) {
        manager->HandleEscapeKey(*this);
    } else {
        manager->ReleaseEscapeKey(*this);
    }
}

void UIParent::OnEscapeKeyDown() {
    if (!IsInTransition()) OnCloseTriggered();
}

void UIParent::OnCloseTriggered() {
    // A copy, since a receiver may end itself and so leave the member list during the loop.
    TellAll(std::vector(_closeTriggerReceivers), &ICloseTriggerReceiver::OnCloseTriggered);
    PlayUISound("WindowClose");
}

void UIParent::ChangeView(const UITransitionDestination& destination, ExitResultPtr exitResult) {
    UINode& to = NodeNamed(destination.To);
    // A stationary behaviour may ask before the base view has started.
    UINode& from = !destination.From.empty() ? NodeNamed(destination.From)
                   : CurrentNode()           ? *CurrentNode()
                                             : *_blueprint.GetBaseViewNode();
    // AddTransition is asked last, so a hidden or closing screen gains no edge. Once the exit is
    // the destination, no further request turns the screen round.
    if (!IsActiveAndEnabled() || IsClosing() || !_blueprint.AddTransition(from.Id, to.Id)) return;
    // Other transitions may be replaced midway: while Base to A runs, a call for B starts again
    // from Base, because the current node changes only when a transition completes.
    const bool isOpening = _transition && _transition->DestinationId == _currentSubWindowNodeId;
    if (_isFetching || isOpening)
        return Log::Info(Format("{0} is opening a window, and does not go to {1}", Object().Name(), to.Name));

    SubWindowNode* const door = _blueprint.GetSubWindowNodeFromId(to.Id);
    if (!door) {
        StartTransition(from, to, std::move(exitResult));
    } else if (door->Door.windowTemplate) {
        OpenSubWindow(from, *door, door->Door.windowTemplate.Get(), std::move(exitResult));
    } else {
        _fetch.Start(*this, FetchAndOpen(from.Id, to.Id, std::move(exitResult)));
    }
}

void UIParent::StartTransition(UINode& source, UINode& destination, ExitResultPtr exitResult) {
    UITransitionBehaviour* const behaviour = BehaviourOfEdge(source, destination);
    // Tells older steps that their transition is gone. If AdvanceTransition has noted 4 and the
    // edge's OnUpdate starts another, the number is 5 and the step returns without touching the
    // new one.
    const uint32_t number = ++_transitionNumber;
    if (!_touchBlock) _touchBlock.emplace();
    _transition = Transition{behaviour, source.Id, destination.Id, exitResult};
    FollowWithBlur(source, destination);
    // An edge without a behaviour is not completed here; the next OnUpdate finds it finished.
    if (behaviour) {
        // An edge that opens a window finds the window's base view at its end.
        UIParent* const window =
            destination.Id == _currentSubWindowNodeId ? _currentSubWindow.Get() : nullptr;
        behaviour->Setup(source.Id, window ? UIBlueprint::BaseViewNodeId : destination.Id, *this,
                         window ? *window : *this, std::move(exitResult));
        // An edge that has failed would never finish.
        if (!CallSafely(*behaviour, [&] { behaviour->OnStart(); }) && IsUnchanged(number))
            _transition->Behaviour = nullptr;
    }
    Log::Info(Format("Transition From {0} to {1}", source.Name, destination.Name));
}

void UIParent::AdvanceTransition() {
    const uint32_t number = _transitionNumber;
    const bool hasFinished = HasEdgeFinished();
    if (!IsUnchanged(number) || !hasFinished) return;
    // LeaveSource runs once for a transition. While the blocker is animated, later passes still
    // update the edge and ask whether it has finished, so it has to go on saying yes.
    if (!_transition->WaitsForBlocker) LeaveSource();
    if (!IsUnchanged(number)) return;
    if (const UIBlocker* blocker = UIBlocker::Get(); blocker && blocker->IsAnimation()) return;
    CompleteTransition();
}

bool UIParent::HasEdgeFinished() {
    UITransitionBehaviour* const behaviour = CurrentTransition();
    // A window that has closed before it was open leaves nothing to wait for.
    if (!behaviour || (_transition->DestinationId == _currentSubWindowNodeId && HasSubWindowExited()))
        return true;
    // Stays true if the edge throws, so a broken edge ends instead of holding the screen for good.
    bool hasFinished = true;
    CallSafely(*behaviour, [&] {
        behaviour->OnUpdate();
        hasFinished = behaviour->IsFinished();
    });
    return hasFinished;
}

void UIParent::LeaveSource() {
    const uint32_t number = _transitionNumber;
    const int32_t sourceId = _transition->SourceId, destinationId = _transition->DestinationId;
    DisableBehaviourOf(_currentNodeId);
    if (!IsUnchanged(number)) return;
    // From a stationary node the destination's behaviours merely start: the current node stays,
    // and CompleteTransition is not reached, because dropping the transition changes the number
    // that AdvanceTransition checks.
    if (_blueprint.GetNodeFromId(sourceId)->IsStationary()) {
        DropTransition();
        return EnableBehaviourOf(destinationId);
    }
    _transition->WaitsForBlocker = true;

    UIBlocker* const blocker = UIBlocker::Get();
    const SubWindowNode* const door = CurrentSubWindowNode();
    if (!blocker || !_currentSubWindow || !door->Door.useBlocker) return;
    // From Base to a door the ids match and the blocker is shown; from that door back to Base they
    // differ and it is hidden.
    if (door->Id != destinationId) return blocker->Hide(*_currentSubWindow);
    if (HasSubWindowExited()) return;
    _currentSubWindow->DefaultBlockerExitButtonType = door->Door.blockerExitButtonType;
    _currentSubWindow->BlockerExitButtonType = door->Door.blockerExitButtonType;
    blocker->Show(*_currentSubWindow);
}

void UIParent::CompleteTransition() {
    // A copy, since the hooks below may start another transition in its place.
    const Transition ended = *_transition;
    const uint32_t number = _transitionNumber;
    // Takes the behaviours of every node, started or not.
    const auto allOf = [](const UIParent& runner) { return runner.BehavioursOf(NodeIdAsNoConditions, true); };
    if (ended.DestinationId == UIBlueprint::ExitNodeId) {
        TellAll(allOf(*this), &ITransitionEndToExitNode::OnTransitionEndToExitNode);
        if (_parent)
            TellAll(allOf(*_parent), &ITransitionEndToExitNodeReceiver::OnReceiveTransitionEndToExitNode);
    }
    // These hooks come before the change of node: on the way from a door to Base, the behaviours
    // of Base are told first and started afterwards.
    if (_blueprint.GetSubWindowNodeFromId(ended.SourceId)) {
        TellAll(BehavioursOf(ended.DestinationId, true),
                &ITransitionEndFromSubWindowNode::OnTransitionEndFromSubWindowNode);
    }
    if (_blueprint.GetSubWindowNodeFromId(ended.DestinationId)) {
        TellAll(BehavioursOf(ended.SourceId, true),
                &ITransitionEndToSubWindowNode::OnTransitionEndToSubWindowNode);
        if (_currentSubWindow) {
            TellAll(allOf(*_currentSubWindow),
                    &ITransitionEndToSubWindowNodeReceiver::OnReceiveTransitionEndToSubWindowNode);
        }
    }
    if (!IsActiveAndEnabled()) return;

    // Before the next node starts, which may set out again at once. Touches stay blocked until it has.
    const TouchBlock block;
    // A transition that a hook has started is kept, and this one is completed from the copy.
    if (IsUnchanged(number)) DropTransition();
    ChangeCurrentNode(*_blueprint.GetNodeFromId(ended.DestinationId), ended.ExitResult);
    // Raised after the change, so listeners find the new node as the current one.
    OnViewTransitionCompleted.RaiseSafely(ended.SourceId, ended.DestinationId);
    if (!IsInTransition()) LeaveExitedSubWindow();
}

void UIParent::DropTransition() {
    // Counts up here as well, so steps that are still running for the dropped transition stop.
    ++_transitionNumber;
    _transition.reset();
    _touchBlock.reset();
}

}
