#pragma once

#include "foundation/collections/OrderedMap.h"
#include "world/ecs/entities/HeadUpDisplayWidgets.h"

namespace World {

// The place of one pooled widget on one unit: empty, or holding the widget while it is shown.
template <class V>
class DockedWidget {
  public:
    explicit operator bool() const { return bool(_node); }
    V* operator->() const { return &_node->View(); }

    // Hangs one from the pool on the root, unless one is shown. False where none can be built.
    bool Take(auto& factory, SceneObject& root) {
        if (_node) return true;
        _node = factory.Build(&root);
        if (!_node) return false;
        SceneObject& object = _node->SceneObject->GetSceneObject();
        object.AttachAt(root);
        object.SetActive(true);
        return true;
    }

    void ReturnTo(auto& factory) {
        ViewNode<V>* const node = std::exchange(_node, {}).Get();
        if (node && !node->IsGone()) {
            SceneObject& object = node->SceneObject->GetSceneObject();
            object.SetActive(false);
            object.SetParent(&factory.Root(), Keep::Local);
        }
        factory.Return(node);
    }

    // True also when it is going with its unit.
    bool IsGone() const { return !_node || _node->IsGone(); }

  private:
    Ref<ViewNode<V>> _node;
};

// Widgets of one kind that show something passing: at most one over each unit, until it says that it is done.
template <class V, class Factory>
class DockedWidgets : public Alive {
  public:
    explicit DockedWidgets(Factory& factory) : _factory(factory) {}

    bool Shows(int64_t unitId) const { return _widgets.Contains(unitId); }

    // The one that the unit has, or else one from the pool. Null where none can be built.
    V* Take(int64_t unitId, SceneObject& root) {
        DockedWidget<V>& widget = _widgets[unitId];
        return widget.Take(_factory, root) ? widget.operator->() : nullptr;
    }

    void Return(int64_t unitId) {
        if (DockedWidget<V>* const widget = _widgets.Find(unitId)) widget->ReturnTo(_factory);
        _widgets.Remove(unitId);
    }
    Delegate<void()> ReturnerOf(int64_t unitId) {
        return WhileAlive(*this, [this, unitId] { Return(unitId); });
    }

  private:
    Factory& _factory;
    Foundation::OrderedMap<int64_t, DockedWidget<V>> _widgets;
};

}
