/*
 * Turns a level-up of the player's unit into a PlayerJobLevelUpEvent on the event bus. Both steps
 * put a routine into the UI queue, and the routine builds its event from the job as it stands when
 * it runs, not as it stood at the step. The last event posted is remembered, so that a repeat can
 * be dropped.
 */
#include "data/events/GameEvents.h"
#include "foundation/EventBus.h"
#include "platform/core/Waits.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/holdings/JobHoldings.h"
#include "world/ecs/sequencers/JobChangeSequencer.h"
#include "world/ecs/sequencers/StatusUpdateSequencer.h"
#include "world/ecs/sequencers/UIQueueingSequencer.h"

namespace World {

namespace {

using Tovanel::Events::PlayerJobLevelUpEvent;

// Announces the player's new level when the screen is free for it, and each level only once.
class JobLevelUpNotificationEngine : public Engine,
                                     public Follows<JobNode>,
                                     public Steps<CharacterJobLevelUpInfo, DebugPlayerJobLevelUpInfo> {
  public:
    using Engine::Engine;

    void AddNode(JobNode& node) override {
        if (node.ID != PlayerId()) return;
        _playerJobNode = node;
        // A new node for the player starts with nothing announced, so a level announced under the
        // former node can be announced again.
        _lastEventInfo.reset();
    }

    void Step(CharacterJobLevelUpInfo& info, int condition) override {
        if (condition == CharacterStatusUpdateCondition::PlayerLevelUp && info.UnitId == PlayerId())
            Queue(info.FromLevel, false);
    }
    void Step(DebugPlayerJobLevelUpInfo& info, int) override { Queue(info.FromLevel, true); }

  private:
    void Queue(int32_t fromLevel, bool forced) {
        UIQueueingInfo info{Post(fromLevel, forced)};
        _uiQueueingSequencer.Next(this, info);
    }

    Routine<> Post(int32_t fromLevel, bool forced) {
        co_await NextFrame();
        const auto job = _playerJobNode ? _playerJobNode->Jobs->CurrentJob() : nullptr;
        // Without a player node or a current job there is no level to tell, and the queued turn
        // ends with no event.
        if (!job) co_return;
        const PlayerJobLevelUpEvent event{fromLevel, _playerJobNode->Jobs->CurrentMasterJobId, job->Level};
        // Job and reached level decide, not FromLevel: after 4 to 6, a step from 5 to 6 in the
        // same job is a repeat, while level 6 in another job is news.
        const bool isAnnounced = _lastEventInfo && _lastEventInfo->MasterJobId == event.MasterJobId &&
                                 _lastEventInfo->ToLevel == event.ToLevel;
        if (isAnnounced && !forced) co_return;
        _lastEventInfo = event;
        Foundation::EventBus::Post(PlayerJobLevelUpEvent(event));
    }

    UIQueueingSequencer& _uiQueueingSequencer = Get<UIQueueingSequencer>();
    Ref<JobNode> _playerJobNode;
    std::optional<PlayerJobLevelUpEvent> _lastEventInfo;
};

ENGINE(JobLevelUpNotificationEngine);

}

}
