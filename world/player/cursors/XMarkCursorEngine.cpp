/*
 * Keeps a single cross mark and hangs it on the head-up display of the unit named by a join
 * command. The mark is built at first need and moved from unit to unit after that. It is hidden
 * when its unit disappears, and its entity is destroyed on a teleport.
 */
#include "world/ecs/components/PlayerCommands.h"
#include "world/ecs/entities/FieldObjects.h"
#include "world/ecs/entities/HeadUpDisplayDocker.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/UnitDisappearSequencer.h"
#include "world/player/cursors/CursorViews.h"

namespace World {

namespace {

// Crosses out the unit whose fight the player could not join.
class XMarkCursorEngine : public Engine,
                          public Steps<PlayerJoinSkirmishCommand, UnitDisappearedInfo, TeleportInformation> {
  public:
    using Engine::Engine;

    void Step(PlayerJoinSkirmishCommand& join, int) override {
        const auto* const docker = nodesDB.TryQueryNode<HeadUpDisplayDockerNode>(join.TargetUnitId);
        if (!docker) return;
        // A mark that is already gone is removed before the test for an empty reference, so that a
        // new one can be built in its place.
        if (_mark && _mark->IsGone()) _mark->RemoveEntity();
        if (!_mark) _mark = _factory.Build();
        if (!_mark) return;
        _mark->View().Show(*docker->HUDDocker->XMarkCursorRoot);
        // Remembered so that the unit's disappearance can be matched to the mark.
        _mark->XMark->CurrentTargetId = join.TargetUnitId;
    }

    void Step(UnitDisappearedInfo& unit, int) override {
        if (!_mark || _mark->IsGone() || _mark->XMark->CurrentTargetId != unit.UnitId) return;
        _mark->XMark->CurrentTargetId.reset();
        // Detaches the mark from the disappearing unit and keeps it for the next command. The view
        // may already have hidden itself at the end of its clip, as that does not clear
        // CurrentTargetId.
        _mark->View().Hide();
    }

    void Step(TeleportInformation&, int) override {
        if (_mark) _mark->DestroyEntity();
    }

  private:
    XMarkCursorFactory& _factory = Get<XMarkCursorFactory>();
    Ref<XMarkCursorNode> _mark;
};
ENGINE(XMarkCursorEngine);

}

}
