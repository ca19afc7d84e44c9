/*
 * Shows a level-up effect over other characters when the status sequencer reports a new level. The
 * step passes over the player and units that are not visible, docks an effect at the unit's name
 * and starts it. The effect is given back when it finishes, or when the unit's docker goes away.
 */
#include "platform/ui/Canvas.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/HeadUpDisplayDocker.h"
#include "world/ecs/sequencers/StatusUpdateSequencer.h"
#include "world/hud/growth/GrowthViews.h"
#include "world/hud/overhead/DockedWidget.h"

namespace World {

namespace {

// Celebrates the levels of the characters in sight; the player's own get a banner.
class HeadUpDisplayLevelUpEffectEngine : public Engine,
                                         public Follows<HeadUpDisplayDockerNode>,
                                         public Steps<CharacterJobLevelUpInfo> {
  public:
    using Engine::Engine;

    void RemoveNode(HeadUpDisplayDockerNode& node) override { _activeNodes.Return(node.ID); }
    void OnLowMemory() override { _factory.Clear(); }

    void Step(CharacterJobLevelUpInfo& info, int condition) override {
        if (condition != CharacterStatusUpdateCondition::CharacterLevelUp || info.UnitId == PlayerId())
            return;
        const auto* const docker = nodesDB.TryQueryNode<HeadUpDisplayDockerNode>(info.UnitId);
        if (!docker || !docker->Visible->IsVisible) return;
        // The effect sits at the name, but its sparks are placed under the canvas object. The
        // returner gives the effect back when it calls back.
        if (auto* const effect = _activeNodes.Take(info.UnitId, *docker->HUDDocker->UnitNameRoot))
            effect->Show(docker->HUDDocker->Canvas->Object(), _activeNodes.ReturnerOf(info.UnitId));
    }

  private:
    // Must stay declared before _activeNodes, which is built from it.
    HeadUpDisplayLevelUpEffectFactory& _factory = Get<HeadUpDisplayLevelUpEffectFactory>();
    DockedWidgets<HeadUpDisplayLevelUpEffectView, HeadUpDisplayLevelUpEffectFactory> _activeNodes{_factory};
};
ENGINE(HeadUpDisplayLevelUpEffectEngine);

}

}
