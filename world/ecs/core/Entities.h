#pragma once

#include <iterator>
#include <memory>
#include <unordered_map>
#include <vector>

#include "world/ecs/core/Node.h"

namespace Platform {
class SceneObject;
}

namespace World {

// All nodes of one class, as they are at each moment: it may be walked while entities come and go. The last
// node moves into the place of a removed one.
template <class N>
class NodeRange {
  public:
    explicit NodeRange(const std::vector<Node*>& nodes) : _nodes(&nodes) {}

    size_t size() const { return _nodes->size(); }
    bool empty() const { return _nodes->empty(); }
    N& operator[](size_t index) const { return static_cast<N&>(*(*_nodes)[index]); }

    struct Iterator {
        const std::vector<Node*>* nodes;
        size_t index;
        N& operator*() const { return static_cast<N&>(*(*nodes)[index]); }
        void operator++() { ++index; }
        bool operator==(std::default_sentinel_t) const { return index >= nodes->size(); }
    };
    Iterator begin() const { return {_nodes, 0}; }
    std::default_sentinel_t end() const { return {}; }

  private:
    const std::vector<Node*>* _nodes;
};

// The entities of one world. What it hands out is good until the call ends or the routine waits: keep a Ref.
class Entities {
  public:
    // The engines are in adding order, and all there before the first entity is built.
    explicit Entities(const std::vector<std::unique_ptr<Engine>>& engines);
    ~Entities();

    template <class N>
    N* TryQueryNode(int64_t id) const {
        return static_cast<N*>(Find(Inside::NodeIndex<N>(), id));
    }
    template <class N>
    N* TryGetSingletonNode() const {
        return TryQueryNode<N>(0);
    }
    template <class N>
    NodeRange<N> QueryNodes() const {
        return NodeRange<N>(StoreOf(Inside::NodeIndex<N>()).all);
    }

    // Gives the kind's first node. Each field is served by the last implementer that fits; where none does,
    // the log tells, nothing is built and the answer is null.
    template <class D, std::derived_from<Implementer> I>
    typename D::FirstNode* BuildEntity(int64_t id) {
        return static_cast<typename D::FirstNode*>(
            Build(id, typeid(D), D::NodesToBuild(), std::make_unique<I>()));
    }
    // From the components in the object's tree, inactive ones too. The object ends with the world at the
    // latest.
    template <class D>
    typename D::FirstNode* BuildEntity(int64_t id, SceneObject& object) {
        return static_cast<typename D::FirstNode*>(Build(id, typeid(D), D::NodesToBuild(), object));
    }
    template <class D, std::derived_from<Implementer> I>
    typename D::FirstNode* BuildSingletonEntity() {
        return BuildEntity<D, I>(0);
    }

    // Frees what was removed. Not before the next tick, since a component's own event may remove its entity.
    void Sweep();
    // Ends all entities; no engine is told.
    void Clear();

  private:
    friend class Node;
    using NodeTypes = std::span<const Inside::NodeType* const>;

    struct Store {
        std::vector<Node*> all;
        std::unordered_map<int64_t, Node*> byId;
        std::vector<void*> followers;
        bool knowsFollowers = false;
    };

    Node* Find(size_t index, int64_t id) const;
    Store& StoreOf(size_t index) const;
    Node* Build(int64_t id, const std::type_info& kind, NodeTypes types,
                std::unique_ptr<Implementer> implementer);
    Node* Build(int64_t id, const std::type_info& kind, NodeTypes types, SceneObject& object);
    Node* Build(int64_t id, const std::type_info& kind, std::unique_ptr<Entity> made,
                std::span<IComponent* const> implementers);
    void Remove(Entity& entity, bool tell);
    void Tell(const Inside::NodeType& type, Node& node, bool added);

    const std::vector<std::unique_ptr<Engine>>& _engines;
    mutable std::vector<std::unique_ptr<Store>> _stores;  // by the index of the nodes' class
    std::vector<std::unique_ptr<Entity>> _entities, _removed;
};

}
