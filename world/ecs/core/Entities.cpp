#include "world/ecs/core/Entities.h"

#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/scene/SceneObject.h"
#include "world/ecs/core/Engine.h"

namespace World {

struct Entity {
    Entities* owner = nullptr;
    std::span<const Inside::NodeType* const> types;
    std::unique_ptr<Implementer> implementer;
    Ref<SceneObject> object;
    std::vector<std::unique_ptr<Node>> nodes;
    size_t slot = 0;
    bool removed = false;
};

size_t Inside::NewNodeIndex() {
    static size_t next = 0;
    return next++;
}

void Inside::ThrowNoImplementer(const std::type_info& node, const char* field) {
    throw NullReference(Format("No implementer serves {0}.{1}", ShortTypeName(node), field));
}

Node::Node() = default;
Node::~Node() = default;

void Node::RemoveEntity() { _entity->owner->Remove(*_entity, true); }

void Node::Keep(Subscription subscription) {
    if (GetLife()) _kept.push_back(std::move(subscription));
}

Entities::Entities(const std::vector<std::unique_ptr<Engine>>& engines) : _engines(engines) {}
Entities::~Entities() = default;

Node* Entities::Find(size_t index, int64_t id) const {
    if (index >= _stores.size() || !_stores[index]) return nullptr;
    const auto& byId = _stores[index]->byId;
    const auto found = byId.find(id);
    return found == byId.end() ? nullptr : found->second;
}

Entities::Store& Entities::StoreOf(size_t index) const {
    if (index >= _stores.size()) _stores.resize(index + 1);
    if (!_stores[index]) _stores[index] = std::make_unique<Store>();
    return *_stores[index];
}

Node* Entities::Build(int64_t id, const std::type_info& kind, NodeTypes types,
                      std::unique_ptr<Implementer> implementer) {
    IComponent* const implementers[] = {implementer.get()};
    auto made = std::make_unique<Entity>(Entity{.types = types, .implementer = std::move(implementer)});
    return Build(id, kind, std::move(made), implementers);
}

Node* Entities::Build(int64_t id, const std::type_info& kind, NodeTypes types, SceneObject& object) {
    return Build(id, kind, std::make_unique<Entity>(Entity{.types = types, .object = object}),
                 object.GetAllBelow<IComponent>(Inactive::Include));
}

Node* Entities::Build(int64_t id, const std::type_info& kind, std::unique_ptr<Entity> made,
                      std::span<IComponent* const> implementers) {
    Entity& entity = *made;
    try {
        for (const Inside::NodeType* type : entity.types) {
            Node& node = *entity.nodes.emplace_back(type->make());
            node.ID = id;
            node._entity = &entity;
            type->fill(node, implementers);
        }
    } catch (const std::exception& error) {
        Log::Error(Format("[{0}] : {1}", TypeName(kind), error.what()));
        return nullptr;
    }

    entity.owner = this;
    entity.slot = _entities.size();
    _entities.push_back(std::move(made));
    for (size_t i = 0; i < entity.nodes.size(); ++i) {
        Store& store = StoreOf(entity.types[i]->index());
        Node& node = *entity.nodes[i];
        node._slot = store.all.size();
        store.all.push_back(&node);
        store.byId[id] = &node;
    }
    for (size_t i = 0; i < entity.nodes.size(); ++i) Tell(*entity.types[i], *entity.nodes[i], true);
    return entity.removed ? nullptr : entity.nodes.front().get();
}

void Entities::Remove(Entity& entity, bool tell) {
    if (std::exchange(entity.removed, true)) return;
    for (size_t i = 0; i < entity.nodes.size(); ++i) {
        Store& store = StoreOf(entity.types[i]->index());
        const Node& node = *entity.nodes[i];
        store.all.back()->_slot = node._slot;
        store.all[node._slot] = store.all.back();
        store.all.pop_back();
        // A later entity may have taken the id.
        const auto known = store.byId.find(node.ID);
        if (known != store.byId.end() && known->second == &node) store.byId.erase(known);
    }
    _entities.back()->slot = entity.slot;
    std::swap(_entities[entity.slot], _entities.back());
    _removed.push_back(std::move(_entities.back()));
    _entities.pop_back();

    for (size_t i = 0; tell && i < entity.nodes.size(); ++i) Tell(*entity.types[i], *entity.nodes[i], false);
    for (const auto& node : entity.nodes) {
        node->EndLife();
        node->_kept.clear();
    }
}

void Entities::Tell(const Inside::NodeType& type, Node& node, bool added) {
    Store& store = StoreOf(type.index());
    if (!std::exchange(store.knowsFollowers, true)) {
        for (const auto& engine : _engines) {
            if (void* const follower = type.followerOf(*engine)) store.followers.push_back(follower);
        }
    }
    for (void* const follower : store.followers) {
        // An earlier engine has removed it already.
        if (added && node._entity->removed) return;
        try {
            type.tell(follower, node, added);
        } catch (...) {
            Log::Exception(std::current_exception(),
                           Format("{0} a {1}", added ? "Adding" : "Removing", ShortTypeName(typeid(node))));
        }
    }
}

void Entities::Sweep() { _removed.clear(); }

void Entities::Clear() {
    while (!_entities.empty()) {
        Entity& entity = *_entities.back();
        Remove(entity, false);
        Destroy(entity.object);
    }
}

}
