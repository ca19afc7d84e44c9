#pragma once

#include <limits>
#include <optional>
#include <vector>

#include "assets/operations/AsyncOperationHandle.h"
#include "platform/core/Event.h"
#include "platform/scene/Component.h"
#include "platform/scene/OptionalRef.h"
#include "ui/framework/graph/UIBlueprint.h"
#include "ui/framework/graph/UITransitionDestination.h"
#include "ui/framework/overlays/TouchBlock.h"

namespace Platform {
class Canvas;
}

namespace Tovanel::UI {

using namespace Platform;

class UIBehaviour;
class UIRoot;
class UITransitionBehaviour;
class UIWindow;

// The first of these that is a T, or null; all that are.
template <class T, class Behaviour>
T* FirstOf(const std::vector<Behaviour*>& behaviours);
template <class T, class Behaviour>
std::vector<T*> AllOf(const std::vector<Behaviour*>& behaviours);

// Runs a screen: it walks the screen's graph, starts and ends the behaviours of the current node, and opens
// the windows behind its doors. The graph follows from the template: docs/screens.md says how.
class UIParent : public Component {
  public:
    static constexpr int32_t NodeIdAsNone = std::numeric_limits<int32_t>::min();
    static constexpr int32_t NodeIdAsNoConditions = NodeIdAsNone + 1;
    static constexpr const char* BaseNodeName = "Base";
    static constexpr const char* StationaryNodeName = "Stationary";

    ~UIParent() override;

    // Starts along an edge. Throws for a name that the graph lacks; is refused while a window is being
    // fetched.
    void ChangeView(const UITransitionDestination& destination, ExitResultPtr exitResult = nullptr);

    UINode* CurrentNode() const { return _blueprint.GetNodeFromId(_currentNodeId); }
    // From ChangeView until the next node starts, also while a window is fetched.
    bool IsInTransition() const { return _transition || _isFetching; }
    // On its way to the exit, or there.
    bool IsClosing() const;
    UITransitionBehaviour* CurrentTransition() const;
    // With the ids of the source and the destination.
    Event<int32_t, int32_t> OnViewTransitionCompleted;

    // The runner that opened this window, and the root at the top of that chain. A root has neither.
    UIParent* Parent() const { return _parent.Get(); }
    UIRoot* Root() const;
    UIWindow* CurrentSubWindow() const;
    SubWindowNode* CurrentSubWindowNode() const;
    // Where a door leads when its window has closed with this.
    UINode& NodeAfter(const SubWindowNode& door, const UIWindowExitResult* exitResult) const;
    // With a window that has just become active, and with one that is about to go.
    Event<UIParent&> OnOpenSubWindow, OnCloseSubWindow;

    // Closes all windows between here and the root at once, without edges; the blur goes at once, or fades.
    void ForceCloseToRoot() { ForceClose(false); }
    void ForceFadeCloseToRoot() { ForceClose(true); }

    // Finds a behaviour of any node, or of one.
    template <class T>
    T* FindUIBehaviour() const {
        return FirstOf<T>(_uiBehaviours);
    }
    template <class T>
    T* GetUIBehaviour(int32_t nodeId) const {
        return FirstOf<T>(GetUIBehaviours(nodeId));
    }
    std::vector<UIBehaviour*> GetUIBehaviours(int32_t nodeId) const;
    // The stationary ones come first.
    template <class T>
    std::vector<T*> GetBehaviours(int32_t nodeId, bool tooStationary) const {
        return AllOf<T>(BehavioursOf(nodeId, tooStationary));
    }
    // Those that are started.
    template <class T>
    std::vector<T*> GetEnabledBehaviours() const {
        return AllOf<T>(EnabledBehaviours());
    }
    template <class T>
    T* GetEnabledBehaviour() const {
        return FirstOf<T>(EnabledBehaviours());
    }

    // The back key, which is ignored during a transition; a tap beside the window.
    void OnEscapeKeyDown();
    void OnCloseTriggered();

    // What the blocker offers while this window is its newest owner: its door's, unless the screen changes
    // it.
    ExitButtonType DefaultBlockerExitButtonType = ExitButtonType::Close;
    ExitButtonType BlockerExitButtonType = ExitButtonType::Close;

    // The root's blurred picture of the field.
    void ShowBlurBg();
    void HideBlurBg();

    const UIBlueprint& Blueprint() const { return _blueprint; }
    Platform::Canvas& Canvas() const;
    // Where windows without a blocker are made.
    SceneObject& ChildrenRoot() const { return _childrenRoot ? *_childrenRoot : Object(); }

    // Null for an edge without one; what its door's class brings is made when it first runs. Nothing uses
    // these yet.
    UITransitionBehaviour* GetTransitionBehaviourOf(int32_t transitionId) const;
    bool HasTransitionBehaviourOf(int32_t transitionId) const {
        return GetTransitionBehaviourOf(transitionId);
    }
    size_t TransitionBehaviourCount() const { return _uiTransitionBehaviours.size(); }

    // For graphs that code makes or changes.
    SubWindowNode& AddDoor(const Door& door);
    void AddUIBehaviour(UIBehaviour& behaviour);
    void AddTransitionBehaviour(UITransitionBehaviour& behaviour);
    // These destroy the behaviours of what they remove.
    void RemoveUIBehaviour(UIBehaviour& behaviour);
    void RemoveTransitionBehaviour(UITransitionBehaviour& behaviour);
    void RemoveTransition(int32_t transitionId);
    void RemoveNode(int32_t nodeId);

    void OnCreated() override;
    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override;
    void OnDestroyed() override;

    FIELDS(_doors, _childrenRoot);

  protected:
    virtual void ChangeCurrentNode(UINode& nextNode, const ExitResultPtr& exitResult);
    virtual void ForceClose(bool fade) = 0;
    // For an edge that is about to start.
    virtual void FollowWithBlur(const UINode& source, const UINode& destination) = 0;
    // The class for an edge to the exit that names none.
    virtual std::string ExitEdgeClass(const UINode&) const { return {}; }

    void StartTransition(UINode& source, UINode& destination, ExitResultPtr exitResult);
    // Leaves the current node at once, with whatever is under way.
    void Jump(UINode& nextNode);

  private:
    friend class UIBehaviour;
    friend class UIWindow;

    struct Transition {
        Ref<UITransitionBehaviour> Behaviour;  // none for an edge without one
        int32_t SourceId, DestinationId;
        ExitResultPtr ExitResult;
        bool WaitsForBlocker = false;
    };

    // The graph (UIParentGraph.cpp).
    void Gather(SceneObject& object);
    UINode& NodeNamed(const std::string& name) const;
    std::string ClassOfEdge(const UINode& source, const UINode& destination) const;
    UITransitionBehaviour* FindBehaviourOfEdge(const UINode& source, const UINode& destination) const;
    // Makes it where it isn't there yet.
    UITransitionBehaviour* BehaviourOfEdge(const UINode& source, const UINode& destination);
    std::vector<UIBehaviour*> BehavioursOf(int32_t nodeId, bool tooStationary) const;
    std::vector<UIBehaviour*> EnabledBehaviours() const;
    void Forget(UIBehaviour& behaviour);

    // The walk.
    void EnableBehaviourOf(int32_t nodeId);
    void DisableBehaviourOf(int32_t nodeId);
    void End(UIBehaviour& behaviour);
    void DisableNode(const UINode& node);
    void FollowEscapeKey();
    void AdvanceTransition();
    bool HasEdgeFinished();
    void LeaveSource();
    void CompleteTransition();
    void DropTransition();
    bool IsUnchanged(uint32_t transitionNumber) const { return transitionNumber == _transitionNumber; }
    template <class Hook>
    void TellAll(const std::vector<UIBehaviour*>& behaviours, void (Hook::*hook)());

    // Windows (UIParentWindows.cpp).
    Routine<> FetchAndOpen(int32_t sourceId, int32_t doorId, ExitResultPtr exitResult);
    void OpenSubWindow(UINode& source, SubWindowNode& door, const SceneObject* windowTemplate,
                       ExitResultPtr exitResult);
    void CloseCurrentSubWindow();
    bool HasSubWindowExited() const;
    void OnSubWindowExited(const ExitResultPtr& exitResult);
    void LeaveExitedSubWindow();
    void StopFetching();

    std::vector<Door> _doors;
    OptionalRef<SceneObject> _childrenRoot;

    UIBlueprint _blueprint;
    // Plain pointers, since they have to be ended while their object dies; each takes itself out when it
    // goes.
    std::vector<UIBehaviour*> _uiBehaviours, _updateBehaviours, _closeTriggerReceivers;
    std::vector<Ref<UITransitionBehaviour>> _uiTransitionBehaviours;

    int32_t _currentNodeId = NodeIdAsNone;
    std::optional<Transition> _transition;
    // Whoever is called during a transition may start the next one.
    uint32_t _transitionNumber = 0;
    std::optional<TouchBlock> _touchBlock;
    bool _isHandleEscapeKey = false;

    Ref<UIParent> _parent;
    Ref<UIParent> _currentSubWindow;
    int32_t _currentSubWindowNodeId = NodeIdAsNone;
    Foundation::AsyncOperationHandle<> _currentSubWindowTemplateHandle;
    RoutineSlot _fetch;
    bool _isFetching = false;
};

template <class T, class Behaviour>
T* FirstOf(const std::vector<Behaviour*>& behaviours) {
    for (Behaviour* behaviour : behaviours)
        if (T* found = dynamic_cast<T*>(behaviour)) return found;
    return nullptr;
}

template <class T, class Behaviour>
std::vector<T*> AllOf(const std::vector<Behaviour*>& behaviours) {
    std::vector<T*> all;
    for (Behaviour* behaviour : behaviours)
        if (T* found = dynamic_cast<T*>(behaviour)) all.push_back(found);
    return all;
}

}
