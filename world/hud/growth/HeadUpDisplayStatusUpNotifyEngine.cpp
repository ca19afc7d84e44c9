/*
 * Shows the player which statuses the collection has raised, in two stages. A
 * CollectionStatusUpInfo docks the notice and sets its flags; a ConsumeDropItemCompleteEvent then
 * makes it appear. In between and after, Update tells the notice each frame whether a skill
 * balloon needs its place.
 */
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/HeadUpDisplayDocker.h"
#include "world/ecs/sequencers/CollectionStatusUpSequencer.h"
#include "world/ecs/sequencers/DropSequencer.h"
#include "world/hud/balloons/BalloonViews.h"
#include "world/hud/growth/GrowthViews.h"
#include "world/hud/overhead/DockedWidget.h"

namespace World {

namespace {

// Gathers what the collection has raised, and shows it when the item that did it has reached the player.
class HeadUpDisplayStatusUpNotifyEngine : public Engine,
                                          public Follows<HeadUpDisplayDockerNode>,
                                          public Steps<CollectionStatusUpInfo, ConsumeDropItemCompleteEvent> {
  public:
    using Engine::Engine;

    void RemoveNode(HeadUpDisplayDockerNode& node) override {
        if (node.ID == PlayerId()) _notice.ReturnTo(_factory);
    }

    void Update() override {
        const auto* const docker = nodesDB.TryQueryNode<HeadUpDisplayDockerNode>(PlayerId());
        // Told on each frame, also when no balloon is there, since the notice counts its reading
        // time and comes back in those calls.
        if (docker && !_notice.IsGone())
            _notice->GiveWay(docker->HUDDocker->SkillBalloonRoot->GetBelow<HeadUpDisplaySkillBalloonView>());
    }

    void Step(CollectionStatusUpInfo& info, int) override {
        const auto* const docker = nodesDB.TryQueryNode<HeadUpDisplayDockerNode>(info.UnitId);
        // The order matters: the docker is dereferenced by Take, so it is checked first, and
        // nothing is docked for another unit.
        if (info.UnitId != PlayerId() || !docker ||
            !_notice.Take(_factory, *docker->HUDDocker->ChatBalloonRoot))
            return;
        // Compares one status before and after. Only a strict rise counts: Hp from 100 to 120 sets
        // its flag, Attack from 50 to 50 does not.
        const auto rises = [&](int64_t CharacterStatus::* status) {
            return info.Before.*status < info.After.*status;
        };
        using Status = CharacterStatus;
        _notice->UpdateFlags(rises(&Status::Hp), rises(&Status::Attack), rises(&Status::MagicAttack),
                             rises(&Status::Critical), rises(&Status::DamageLimit),
                             rises(&Status::HealLimit));
    }

    void Step(ConsumeDropItemCompleteEvent&, int) override {
        // If no rise has docked a notice, a consumed drop shows nothing.
        if (!_notice.IsGone()) _notice->ShowAsCollectionLevelUp();
    }

  private:
    HeadUpDisplayStatusUpNotificationFactory& _factory = Get<HeadUpDisplayStatusUpNotificationFactory>();
    DockedWidget<HeadUpDisplayStatusUpNotificationView> _notice;
};
ENGINE(HeadUpDisplayStatusUpNotifyEngine);

}

}
