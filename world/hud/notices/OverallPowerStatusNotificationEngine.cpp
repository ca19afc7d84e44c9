/*
 * Gathers what can lead to the banner of the overall power and passes it on as signals of the
 * mediator. A status that has risen sets one flag, and a level-up, a job change or a treasure drop
 * sets the other. Whichever comes second raises the banner.
 */
#include "world/ecs/core/Engine.h"
#include "world/ecs/sequencers/DropSequencer.h"
#include "world/ecs/sequencers/JobChangeSequencer.h"
#include "world/ecs/sequencers/StatusUpdateSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/mediators/hud/OverallPowerStatusNotificationMediator.h"

namespace World {

namespace {

// Raises the banner of the overall power once there is both an occasion and a new status, in either order.
class OverallPowerStatusNotificationEngine
    : public Engine,
      public Steps<CharacterStatusUpdateInfo, CharacterJobLevelUpInfo, JobChangeInfo,
                   ConsumeDropItemCompleteEvent, TeleportInformation> {
  public:
    using Engine::Engine;

    void Step(CharacterStatusUpdateInfo& info, int condition) override {
        if (condition != CharacterStatusUpdateCondition::StatusUp || info.CharacterUnitId != PlayerId())
            return;
        // The numbers go out before TryShow, so the mediator has had them when the signal to show
        // follows. Each rise sends its own pair, even while no occasion has come yet.
        _banner.NotifyOverallPowerStatusUpdated.Raise(info.Before.OverallPower, info.After.OverallPower);
        _statusHasUpdated = true;
        TryShow();
    }
    void Step(CharacterJobLevelUpInfo& info, int condition) override {
        if (condition == CharacterStatusUpdateCondition::PlayerLevelUp && info.UnitId == PlayerId())
            RequestShow();
    }
    void Step(JobChangeInfo& info, int) override {
        // The job change that comes with a login is no occasion for a banner.
        if (info.UnitId == PlayerId() && !info.IsLoginEvent) RequestShow();
    }
    void Step(ConsumeDropItemCompleteEvent&, int condition) override {
        if (condition == DropCondition::DropTreasure) RequestShow();
    }
    void Step(TeleportInformation&, int condition) override {
        if (condition == TeleportStep::ClearMemory) _banner.NotifyClearViewInstances.Raise();
    }

  private:
    void RequestShow() {
        _hasShowStatusRequest = true;
        TryShow();
    }

    void TryShow() {
        if (!_hasShowStatusRequest || !_statusHasUpdated) return;
        // Both flags are used up together, so the next banner needs a new occasion and a new
        // status. Two level-ups followed by one rise give one banner: the first two calls return
        // above, and the third shows it.
        _hasShowStatusRequest = _statusHasUpdated = false;
        _banner.NotifyShowOverallPowerStatusUpdate.Raise();
    }

    OverallPowerStatusNotificationMediator& _banner = Get<OverallPowerStatusNotificationMediator>();
    bool _hasShowStatusRequest = false, _statusHasUpdated = false;
};

ENGINE(OverallPowerStatusNotificationEngine);

}

}
