/*
 * Checks when the player is told of progress: a change of overall power, and a new job level. Both
 * tests raise sequencer steps under the id of the engine that would send them, then count what
 * comes out, at a mediator's event in one case and on the event bus in the other.
 */
#include "data/events/GameEvents.h"
#include "foundation/EventBus.h"
#include "tests/world/TestWorld.h"
#include "world/ecs/entities/holdings/JobHoldings.h"
#include "world/ecs/sequencers/JobChangeSequencer.h"
#include "world/ecs/sequencers/StatusUpdateSequencer.h"
#include "world/mediators/hud/OverallPowerStatusNotificationMediator.h"

namespace World {

namespace {

using Tovanel::Events::PlayerJobLevelUpEvent;

class ProgressNotices : public WorldTest {
  protected:
    void LevelUp(int64_t unitId) {
        Raise<StatusUpdateSequencer>(EngineId::HeadUpDisplayExpGaugeEngine,
                                     CharacterJobLevelUpInfo{.UnitId = unitId},
                                     CharacterStatusUpdateCondition::PlayerLevelUp);
    }
    void UpdateStatus(int64_t unitId) {
        Raise<StatusUpdateSequencer>(EngineId::StatusUpdateEngine,
                                     CharacterStatusUpdateInfo{.CharacterUnitId = unitId},
                                     CharacterStatusUpdateCondition::StatusUp);
    }
};

// A notice needs two halves, an occasion (a level-up or a job change) and a status update of the
// player, and uses both up.
TEST_F(ProgressNotices, ThePowerIsToldOnceForAnOccasionAndAStatusInEitherOrder) {
    MakeWorld({EngineId::OverallPowerStatusNotificationEngine});
    int shown = 0;
    const auto subscription =
        Get<OverallPowerStatusNotificationMediator>().NotifyShowOverallPowerStatusUpdate.Add(
            [&] { ++shown; });
    // The level-up waits, and the status of another unit does not complete it. The player's first
    // status does, making 1. The second finds no occasion and is kept, and the job change at login
    // does not count as one.
    LevelUp(Player);
    UpdateStatus(Player + 1);
    EXPECT_EQ(shown, 0);
    UpdateStatus(Player);
    UpdateStatus(Player);
    Raise<JobChangeSequencer>(EngineId::JobUpdateEngine,
                              JobChangeInfo{.IsLoginEvent = true, .UnitId = Player});
    EXPECT_EQ(shown, 1);
    // This real job change meets the status kept from before, so the notice also works with the
    // status first.
    Raise<JobChangeSequencer>(EngineId::JobUpdateEngine, JobChangeInfo{.UnitId = Player});
    EXPECT_EQ(shown, 2);
}

TEST_F(ProgressNotices, ALevelIsAnnouncedOnceUnlessADeveloperAsks) {
    MakeWorld({EngineId::JobLevelUpNotificationEngine, EngineId::UIQueueingEngine});
    // The level-up info carries only a unit id, so the level 5 that is announced has to come from
    // the current job set up here.
    const auto jobs = Get<JobFactory>().Build(Player).Jobs;
    Types::Job job;
    job.MasterJobId = 2;
    job.Level = 5;
    jobs->AddOrUpdateJob(job);
    jobs->SetCurrentJob(2);
    // Nothing in the test ends the subscription, so the handler shares ownership of the list and
    // does not refer to a local that may be gone.
    const auto levels = std::make_shared<std::vector<int32_t>>();
    Foundation::EventBus::Subscribe<PlayerJobLevelUpEvent>([levels](PlayerJobLevelUpEvent& event) {
        levels->push_back(event.ToLevel);
        return true;
    });

    // The same level is raised twice, but after the queue has had its second only one announcement
    // is there.
    LevelUp(Player);
    LevelUp(Player);
    Pass(1);
    EXPECT_EQ(*levels, std::vector{5});
    // The debug request announces level 5 again although it has been told already.
    Raise<JobChangeSequencer>(EngineId::JobUpdateEngine, DebugPlayerJobLevelUpInfo{});
    Pass(1);
    EXPECT_EQ(*levels, (std::vector{5, 5}));
}

}

}
