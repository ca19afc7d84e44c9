/*
 * Builds combat texts from the templates' table and hands them out again in turn. The first
 * request creates the root and a ring of empty slots for each kind; a slot gets its text only when
 * its turn comes. Callers may keep references to the texts, but the rings hold them too.
 */
#include "world/hud/CombatTextFactory.h"

#include "platform/core/Log.h"

namespace World {

void CombatTextFactory::Initialize() {
    _root = CreateRoot();
    for (const auto& row : Templates().CombatText.DataTable) {
        if (!row.Template) {
            Log::Error("CombatText's Prefab is null");
            continue;
        }
        const auto* const view = row.Template->Get<ICombatTextView>();
        // A ring without slots would make the step to the next one divide by zero.
        if (!view || row.MaxInstance < 1) continue;
        // The first row of a kind holds.
        _pools.try_emplace(view->TextType(), row.Template,
                           std::vector<Ref<CombatTextNode>>(size_t(row.MaxInstance)));
    }
}

CombatTextNode* CombatTextFactory::TryBuildCombatText(CombatTextType type) {
    if (!_root) Initialize();
    const auto found = _pools.find(type);
    if (found == _pools.end()) return nullptr;
    Pool& pool = found->second;
    Ref<CombatTextNode>& slot = pool.instances[pool.next];
    // With three slots the turns go 0, 1, 2 and 0 again.
    pool.next = (pool.next + 1) % pool.instances.size();
    if (slot && slot->IsGone()) slot->RemoveEntity();
    if (!slot) {
        SceneObject& object = *Instantiate(pool.original, _root.Get());
        slot = BuildView<Descriptor<CombatTextNode>, SceneImplementer>(object, object.InstanceId());
    }
    return slot.Get();
}

void CombatTextFactory::ClearInactiveInstances(Stacks& inactiveStacks) {
    for (auto& [type, stack] : inactiveStacks) {
        // The stack is already empty while its texts are being destroyed.
        for (const Ref<CombatTextNode>& text : std::exchange(stack, {})) {
            if (text) text->DestroyEntity();
        }
    }
}

void CombatTextFactory::ClearAll() {
    for (auto& [type, pool] : _pools) {
        for (const Ref<CombatTextNode>& text : pool.instances) {
            if (text) text->DestroyEntity();
        }
        pool.next = 0;
    }
}

}
