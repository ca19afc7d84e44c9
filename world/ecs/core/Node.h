#pragma once

#include <cstdint>
#include <span>
#include <typeinfo>
#include <vector>

#include "platform/core/Event.h"
#include "platform/core/Fields.h"
#include "platform/core/Ref.h"

// An entity is an id and a few nodes. A node is a list of references to components, which hold the data;
// engines see only nodes.
namespace World {

using namespace Platform;

class Engine;
struct Entity;

// One aspect of an entity: data, events and rules. Derive from it virtually.
struct IComponent {
    virtual ~IComponent() = default;
};

// The base of what serves components without a scene object. On a template it is Component.
struct Implementer : Identified, virtual IComponent {};

// struct BattleStatusMpNode : Node { Ref<IMpComponent> Mp; FIELDS(Mp); };
// A Ref to it is false from its entity's removal on.
class Node : public Identified {
  public:
    Node();
    virtual ~Node();

    // 0 for what a world has once.
    int64_t ID = 0;

    // Takes all nodes of the entity out and tells the engines. Its scene object, if it has one, stays.
    void RemoveEntity();
    // Ends the subscription with the node.
    void Keep(Subscription subscription);

  private:
    friend class Entities;

    Entity* _entity = nullptr;
    size_t _slot = 0;
    std::vector<Subscription> _kept;
};

template <class N>
class INodeEngine {
  public:
    // The entity's nodes can all be queried by now.
    virtual void AddNode(N&) {}
    // They no longer can, but are still whole.
    virtual void RemoveNode(N&) {}

  protected:
    ~INodeEngine() = default;
};

namespace Inside {

size_t NewNodeIndex();
[[noreturn]] void ThrowNoImplementer(const std::type_info& node, const char* field);

template <class N>
size_t NodeIndex() {
    static const size_t index = NewNodeIndex();
    return index;
}

// What the store needs to know of a class of nodes.
struct NodeType {
    size_t (*index)();
    Node* (*make)();
    void (*fill)(Node& node, std::span<IComponent* const> implementers);
    void* (*followerOf)(Engine& engine);
    void (*tell)(void* follower, Node& node, bool added);
};

template <class C>
void FillField(Ref<C>& field, std::span<IComponent* const> implementers) {
    for (size_t i = implementers.size(); i-- > 0 && !field;) field = dynamic_cast<C*>(implementers[i]);
}

// A template of its own, so that Engine has to be complete only where a kind is built.
template <class N, class E>
void* FollowerOf(E& engine) {
    return dynamic_cast<INodeEngine<N>*>(&engine);
}

template <class N>
inline constexpr NodeType NodeTypeOf = {
    &NodeIndex<N>,
    []() -> Node* { return new N; },
    [](Node& node, std::span<IComponent* const> implementers) {
        EachField(static_cast<N&>(node), [&](const char* name, auto& field) {
            FillField(field, implementers);
            if (!field) ThrowNoImplementer(typeid(N), name);
        });
    },
    &FollowerOf<N, Engine>,
    [](void* follower, Node& node, bool added) {
        auto& engine = *static_cast<INodeEngine<N>*>(follower);
        if (added) {
            engine.AddNode(static_cast<N&>(node));
        } else {
            engine.RemoveNode(static_cast<N&>(node));
        }
    },
};

}

// A kind of entity: its nodes, in the order in which engines are told of them.
template <class First, class... More>
struct Descriptor {
    using FirstNode = First;

    static std::span<const Inside::NodeType* const> NodesToBuild() {
        static constexpr const Inside::NodeType* types[] = {&Inside::NodeTypeOf<First>,
                                                            &Inside::NodeTypeOf<More>...};
        return types;
    }
};

}
