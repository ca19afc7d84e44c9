/*
 * Holds the quest that the player is on and the records of quests, both as plain data entities.
 * SetupAcceptedQuest fills the accepted quest in one go; afterwards UpdateProgress changes single
 * events in its list, and the queries search that same list by trigger kind or event id. State and
 * performance setters tell their listeners only of real changes.
 */
#include "world/ecs/entities/QuestEntities.h"

#include <algorithm>

namespace World {

using Quest = Data::QuestTable::Quest;

void IQuestStateComponent::SetCurrentState(Types::QuestState state) {
    if (std::exchange(CurrentState, state) != state) OnStateChanged.Raise(state);
}

void IQuestSkitComponent::SetupQuestSkit(const Quest& questData) {
    SkitId = questData.SkitId;
    FirstSkitId = questData.FirstSkitId;
    SuccessSkitId = questData.SuccessSkitId;
}

void IAcceptedQuestComponent::SetupAcceptedQuest(
    const Quest& questData, const Quest* lottedQuesData, const QuestTimeLimitData& timeLimitData,
    std::optional<int32_t> questContinueCountLimit, int32_t questContinueCount,
    std::vector<Types::QuestContinueResource> questContinueResources, std::vector<QuestEventData> eventList) {
    // Only the addresses of the two table rows are kept, so the rows must outlive this component.
    QuestData = &questData;
    LottedQuesData = lottedQuesData;
    AcceptedMasterQuestId = questData.ID;
    if (lottedQuesData) AcceptedLottedQuestId = lottedQuesData->ID;
    TimeLimitData = timeLimitData;
    QuestContinueCountLimit = questContinueCountLimit;
    QuestContinueCount = questContinueCount;
    QuestContinueResourcesIds = std::move(questContinueResources);
    _questEvents = std::move(eventList);
    SetupQuestSkit(lottedQuesData ? *lottedQuesData : questData);
}

int32_t IAcceptedQuestComponent::GetAcceptedMasterQuestId() const {
    // With master quest 100 and drawn quest 205 this gives 205; with 0 for the drawn one it gives
    // 100.
    return AcceptedLottedQuestId != 0 ? AcceptedLottedQuestId : AcceptedMasterQuestId;
}

Types::QuestKind IAcceptedQuestComponent::GetQuestKind() const {
    // Before SetupAcceptedQuest both pointers are null, and Need throws.
    return Need(LottedQuesData ? LottedQuesData : QuestData).QuestKind;
}

bool IAcceptedQuestComponent::IsCreateFoodQuest() const {
    return FirstWith(_questEvents, &QuestEventData::TriggerKind, Types::QuestEventTriggerKind::CreateFood);
}

bool IAcceptedQuestComponent::IsLostByFalling() const {
    const auto* falls =
        FirstWith(_questEvents, &QuestEventData::TriggerKind, Types::QuestEventTriggerKind::Death);
    // Without a Death event falling never loses the quest. With one that needs 3, a count of 2
    // gives false and 3 gives true.
    return falls && falls->ProgressCount >= falls->NeccessoryProgressCount;
}

std::optional<int32_t> IAcceptedQuestComponent::TryGetEventProgress(int32_t masterQuestEventId) const {
    const auto* event = FirstWith(_questEvents, &QuestEventData::MasterQuestEventId, masterQuestEventId);
    // No value means that the quest has no such event, which differs from an event whose count is
    // still 0.
    return event ? std::optional(event->ProgressCount) : std::nullopt;
}

void IAcceptedQuestComponent::UpdateProgress(int32_t questEventId, int32_t count) {
    if (auto* const event = FirstWith(_questEvents, &QuestEventData::MasterQuestEventId, questEventId))
        event->ProgressCount = count;
    // Raised on every call, even if the id matched no event or the count stayed the same.
    OnProgressChanged.Raise();
}

void IQuestPerformanceComponent::SetQuestPerformanceState(World::QuestPerformanceState state) {
    if (std::exchange(QuestPerformanceState, state) != state) OnPerformanceStateChanged.Raise(state);
}

QuestInProgressNode& QuestInProgressFactory::Build(int64_t id) {
    // IQuestSkitComponent is not listed, because IAcceptedQuestComponent derives from it and so
    // serves the node's QuestSkit too.
    return BuildPlain<QuestInProgressNode, IQuestStateComponent, IAcceptedQuestComponent,
                      IQuestPerformanceComponent>(id);
}

QuestRecordNode& QuestRecordFactory::Build(int64_t id) {
    auto& node = BuildPlain<QuestRecordNode, IQuestRecordComponent>(id);
    node.QuestRecord->MasterQuestId = int32_t(id);
    return node;
}

}
