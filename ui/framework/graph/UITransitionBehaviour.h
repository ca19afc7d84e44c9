#pragma once

#include "ui/framework/UIBehaviour.h"

namespace Tovanel::UI {

// What happens along an edge. Its runner calls OnStart, then OnUpdate and IsFinished every frame, and blocks
// touches meanwhile. The source's behaviours end when it has finished.
class UITransitionBehaviour : public Component {
  public:
    // "Edit>Select"; ">Select" for every edge into that node or door, "Edit>" for every edge out of it. A
    // class that a door names needs no place in the template.
    UITransitionDestination edge;
    FIELDS(edge);

    virtual bool IsFinished() = 0;

    // Where the edge opens a window, its destination is that window's base view.
    int32_t SourceNodeId() const { return _sourceNodeId; }
    int32_t DestinationNodeId() const { return _destinationNodeId; }
    UIParent& SourceParent() const { return *_sourceParent; }
    UIParent& DestinationParent() const { return *_destinationParent; }
    // What the window closes with, on its edge to the exit.
    const ExitResultPtr& ExitResult() const { return _exitResult; }

    UINode* GetSourceNode() const { return SourceParent().CurrentNode(); }
    // What the window closed with, on the edge out of its door.
    ExitResultPtr SourceExitResult() const;

    std::vector<UIBehaviour*> GetSourceNodeUIBehaviours() const;
    std::vector<UIBehaviour*> GetDestinationNodeUIBehaviours() const;
    template <class T>
    T* GetSourceNodeUIBehaviour() const {
        return FirstOf<T>(GetSourceNodeUIBehaviours());
    }
    template <class T>
    T* GetDestinationNodeUIBehaviour() const {
        return FirstOf<T>(GetDestinationNodeUIBehaviours());
    }
    template <class T>
    T* GetSourceParentUIBehaviour() const {
        return SourceParent().FindUIBehaviour<T>();
    }
    template <class T>
    T* GetDestinationParentUIBehaviour() const {
        return DestinationParent().FindUIBehaviour<T>();
    }

  protected:
    // Among the source node's behaviours, else among all that are started in the source's screen.
    template <class T>
    T* FindInSource() const {
        T* const found = GetSourceNodeUIBehaviour<T>();
        return found ? found : SourceParent().GetEnabledBehaviour<T>();
    }

  private:
    friend class UIParent;
    void Setup(int32_t sourceNodeId, int32_t destinationNodeId, UIParent& sourceParent,
               UIParent& destinationParent, ExitResultPtr exitResult);

    int32_t _sourceNodeId = UIParent::NodeIdAsNone, _destinationNodeId = UIParent::NodeIdAsNone;
    Ref<UIParent> _sourceParent, _destinationParent;
    ExitResultPtr _exitResult;
};

// Where a door or an exit is to do without what it would get by itself. Nothing uses it yet.
class EmptyTransition final : public UITransitionBehaviour {
  public:
    bool IsFinished() override { return true; }
};

}
