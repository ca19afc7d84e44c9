/*
 * Listens to steps of the game and steers the one third person camera by them. The player's
 * appearance gives the camera its target, on which the later calls rely; a loaded area renews its
 * rails; death, revival or a stun calls it back if the player is out of view. A missing camera is
 * logged and the step skipped, except for quest progress, which passes silently.
 */
#include "platform/core/Log.h"
#include "platform/navigation/NavigationAgent.h"
#include "world/camera/ThirdPersonCamera.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/FieldObjects.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/EnchantEffectSequencer.h"
#include "world/ecs/sequencers/QuestProgressSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/UnitAppearSequencer.h"
#include "world/ecs/sequencers/UnitDeadSequencer.h"
#include "world/ecs/sequencers/UnitReviveSequencer.h"

namespace World {

namespace {

// Points the field camera at the player, and calls it back when something happens to him out of sight.
class ThirdPersonCameraEngine : public Engine,
                                public Steps<PlayerAppearInfo, TeleportInformation, UnitDeadInfo,
                                             UnitReviveInfo, EnchantAddInfo, QuestProgressInfo> {
  public:
    using Engine::Engine;

    void OnFrameworkInitialized() override { _cameraFactory.Build(); }

    void Step(PlayerAppearInfo& player, int) override {
        ThirdPersonCamera* const camera = NeedCamera();
        if (!camera) return;
        const auto* const unit = nodesDB.TryQueryNode<MovableUnitNode>(player.UnitId);
        if (!unit) return Log::Error("Missing playerMovableNode");
        // The target is set first, so that the focus that follows is on the new agent.
        camera->SetTargetAgent(unit->Movable->NavAgent.Get());
        camera->ForceFocusTargetObject();
    }

    void Step(TeleportInformation&, int step) override {
        ThirdPersonCamera* const camera = NeedCamera();
        // Rails() looks again only once the old rails are gone; this fetches them anew even if the
        // old ones still live.
        if (camera && step == TeleportStep::LoadAreaCompleted) camera->UpdateRailsData();
    }

    void Step(UnitDeadInfo& unit, int) override { LookBackAt(unit.UnitId); }
    void Step(UnitReviveInfo& unit, int) override { LookBackAt(unit.UnitId); }
    void Step(EnchantAddInfo& enchant, int) override {
        if (enchant.EffectType == Types::EnchantEffect::Stun) LookBackAt(enchant.TargetUnitId);
    }

    void Step(QuestProgressInfo&, int) override {
        // FindCamera does not log, so progress without a camera or a target passes quietly.
        ThirdPersonCamera* const camera = FindCamera();
        if (camera && camera->TargetAgent()) camera->ForceFocusTargetObject();
    }

  private:
    ThirdPersonCamera* FindCamera() const {
        const auto* const node = nodesDB.TryGetSingletonNode<CameraNode>();
        return node ? node->ThirdPersonCamera->ThirdPersonCamera.Get() : nullptr;
    }

    ThirdPersonCamera* NeedCamera() const {
        ThirdPersonCamera* const camera = FindCamera();
        if (!camera) Log::Error("Camera is null");
        return camera;
    }

    void LookBackAt(int64_t unitId) const {
        ThirdPersonCamera* const camera = NeedCamera();
        // Steps about other units come here too, so the id is compared with the player's. A camera
        // without a target counts as not seeing it, and is called back as well.
        if (camera && unitId == PlayerId() && !camera->IsTargetAgentVisible())
            camera->ForceBackToTargetObject();
    }

    CameraFactory& _cameraFactory = Get<CameraFactory>();
};

ENGINE(ThirdPersonCameraEngine);

}

}
