/*
 * Wires changes in jobs, bags and food to the panels, gauges and notices that depend on them. To
 * gives a message one list of receivers without naming a condition, while On picks the list by
 * condition.
 */
#include "world/ecs/core/Engine.h"
#include "world/ecs/core/EngineId.h"
#include "world/ecs/sequencers/CollectionStatusUpSequencer.h"
#include "world/ecs/sequencers/FoodOperationSequencer.h"
#include "world/ecs/sequencers/GuildCoinBagSequencer.h"
#include "world/ecs/sequencers/JobChangeSequencer.h"
#include "world/ecs/sequencers/TicketBagSequencer.h"

namespace World {

using enum EngineId;

void JobChangeSequencer::Setup() {
    From<JobChangeInfo>(JobUpdateEngine)
        .To({HeadUpDisplayExpGaugeEngine, OverallPowerStatusNotificationEngine});
    // The debug level-up also reaches JobLevelUpNotificationEngine; the debug experience gain
    // below goes to the gauge alone.
    From<DebugPlayerJobLevelUpInfo>(JobUpdateEngine)
        .To({HeadUpDisplayExpGaugeEngine, JobLevelUpNotificationEngine});
    From<DebugPlayerJobExpGainInfo>(JobUpdateEngine).To({HeadUpDisplayExpGaugeEngine});
}

void CollectionStatusUpSequencer::Setup() {
    From<CollectionStatusUpInfo>(JobUpdateEngine).To({HeadUpDisplayStatusUpNotifyEngine});
}

void TicketBagSequencer::Setup() {
    using enum TicketBagStep::Value;
    From<TicketBagUpdateInformation>(QuestProgressEngine)
        .On({QuestAcceptanceResourceResultUpdate, QuestContinueResourceResultUpdate}, {CurrencyBagEngine});
}

// Same sender, receiver and enumerator names as for tickets. The using enum stays inside each
// Setup because the two enums would clash at namespace scope.
void GuildCoinBagSequencer::Setup() {
    using enum GuildCoinBagStep::Value;
    From<GuildCoinBagUpdateInformation>(QuestProgressEngine)
        .On({QuestAcceptanceResourceResultUpdate, QuestContinueResourceResultUpdate}, {CurrencyBagEngine});
}

void FoodOperationSequencer::Setup() {
    using enum FoodOperationCondition::Value;
    From<FoodObtainInfo>(FoodRelatedBagEngine).On(ObtainFood, {ActiveFoodPanelEngine});
    From<FoodConsumeInfo>(FoodRelatedBagEngine).On(ConsumeFood, {ActiveFoodPanelEngine});
}

}
