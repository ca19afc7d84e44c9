/*
 * Keeps returned nodes on a stack, so that the last one in is the first one out. An entry can lose
 * its node or its object while it waits, so Pop discards such entries until it finds a usable one
 * or the stack is empty.
 */
#include "world/ecs/entities/SceneFactory.h"

#include <algorithm>

namespace World {

AnySceneObjectPool::AnySceneObjectPool(Composition& world, int32_t maxPoolStack)
    : SceneFactory(world), _maxPoolStack(maxPoolStack), _root(CreateRoot()) {}

SceneNode* AnySceneObjectPool::Pop() {
    while (!_pool.empty()) {
        SceneNode* const node = _pool.back().Get();
        _pool.pop_back();
        if (node && !node->IsGone()) return node;
        if (node) node->RemoveEntity();
    }
    return nullptr;
}

void AnySceneObjectPool::Push(SceneNode* node) {
    // Twice in the pool, it would be handed to two units.
    if (!node || std::ranges::find(_pool, node, &Ref<SceneNode>::Get) != _pool.end()) return;
    // At a depth of 16, a node returned while 16 wait is destroyed.
    if (std::ssize(_pool) < _maxPoolStack && !node->IsGone()) {
        _pool.emplace_back(node);
    } else {
        node->DestroyEntity();
    }
}

void AnySceneObjectPool::Clear() {
    while (SceneNode* const node = Pop()) node->DestroyEntity();
}

}
