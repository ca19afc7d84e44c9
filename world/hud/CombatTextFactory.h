#pragma once

#include <map>
#include <vector>

#include "world/ecs/entities/SceneFactory.h"
#include "world/views/text/ICombatTextView.h"

namespace World {

using CombatTextNode = ViewNode<ICombatTextView>;

// Keeps a ring of texts for each kind, filled as they are asked for: however fast the hits come, there are no
// more texts than that.
class CombatTextFactory final : public SceneFactory {
  public:
    using Stacks = std::map<CombatTextType, std::vector<Ref<CombatTextNode>>>;

    using SceneFactory::SceneFactory;

    int32_t MaxCombatTextOnScreen() const { return Templates().CombatText.MaxDisplayOnScreen; }

    // The next of the ring, even if it is still shown. Null for a kind that has no ring.
    CombatTextNode* TryBuildCombatText(CombatTextType type);
    // Destroys these hidden texts and empties the stacks; the rings go on where they are.
    void ClearInactiveInstances(Stacks& inactiveStacks);
    void ClearAll();

  private:
    struct Pool {
        ContextTemplateHolder::Template original;
        std::vector<Ref<CombatTextNode>> instances;
        size_t next = 0;
    };

    void Initialize();

    Ref<SceneObject> _root;
    std::map<CombatTextType, Pool> _pools;
};

}
