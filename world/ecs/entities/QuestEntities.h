#pragma once

#include <optional>
#include <vector>

#include "data/masterdata/Quests.h"
#include "world/ecs/components/QuestEventData.h"
#include "world/ecs/components/QuestRecord.h"
#include "world/ecs/entities/PlainFactory.h"

namespace World {

struct IQuestStateComponent : virtual IComponent {
    Event<Types::QuestState> OnStateChanged;
    Types::QuestState CurrentState{};
    bool AbleToReacceptQuest = false;
    // Success or Failure, while that waits until a menu or a window is closed.
    std::optional<Types::QuestState> UntoldResult;

    void SetCurrentState(Types::QuestState state);
};

struct IQuestSkitComponent : virtual IComponent {
    static constexpr int32_t InvalidSkitId = 0;

    int32_t SkitId = InvalidSkitId, FirstSkitId = InvalidSkitId, SuccessSkitId = InvalidSkitId;

    void SetupQuestSkit(const Data::QuestTable::Quest& questData);
};

// Where a quest's content is drawn by lot, the drawn quest gives it its kind and its skits.
struct IAcceptedQuestComponent : IQuestSkitComponent {
    int32_t AcceptedMasterQuestId = 0;
    int32_t AcceptedLottedQuestId = 0;  // 0 for none
    const Data::QuestTable::Quest* QuestData = nullptr;
    const Data::QuestTable::Quest* LottedQuesData = nullptr;
    QuestTimeLimitData TimeLimitData;
    std::optional<int32_t> QuestContinueCountLimit;
    int32_t QuestContinueCount = 0;
    std::vector<Types::QuestContinueResource> QuestContinueResourcesIds;
    Event<> OnProgressChanged;

    void SetupAcceptedQuest(const Data::QuestTable::Quest& questData,
                            const Data::QuestTable::Quest* lottedQuesData,
                            const QuestTimeLimitData& timeLimitData,
                            std::optional<int32_t> questContinueCountLimit, int32_t questContinueCount,
                            std::vector<Types::QuestContinueResource> questContinueResources,
                            std::vector<QuestEventData> eventList);

    // The id of the drawn quest, if there is one.
    int32_t GetAcceptedMasterQuestId() const;
    Types::QuestKind GetQuestKind() const;
    bool IsCreateFoodQuest() const;
    // Its player may not get up again: its end follows.
    bool IsLostByFalling() const;

    const std::vector<QuestEventData>& GetQuestEvents() const { return _questEvents; }
    std::optional<int32_t> TryGetEventProgress(int32_t masterQuestEventId) const;
    void UpdateProgress(int32_t questEventId, int32_t count);
    void UpdateContinue(int32_t continueCount) { QuestContinueCount = continueCount; }

  private:
    std::vector<QuestEventData> _questEvents;
};

struct IQuestPerformanceComponent : virtual IComponent {
    Event<World::QuestPerformanceState> OnPerformanceStateChanged;
    World::QuestPerformanceState QuestPerformanceState{};

    void SetQuestPerformanceState(World::QuestPerformanceState state);
};

struct IQuestRecordComponent : virtual IComponent, QuestRecord {};

// There is one while the player is on a quest, under that quest's master id.
struct QuestInProgressNode : Node {
    Ref<IQuestStateComponent> QuestState;
    Ref<IAcceptedQuestComponent> AcceptedQuest;
    Ref<IQuestSkitComponent> QuestSkit;
    Ref<IQuestPerformanceComponent> QuestPerformance;
    FIELDS(QuestState, AcceptedQuest, QuestSkit, QuestPerformance);
};

// One for each quest that the server has told of, under its master id.
struct QuestRecordNode : Node {
    Ref<IQuestRecordComponent> QuestRecord;
    FIELDS(QuestRecord);
};

struct QuestInProgressFactory final : PlainFactory {
    using PlainFactory::PlainFactory;
    QuestInProgressNode& Build(int64_t id);
};

struct QuestRecordFactory final : PlainFactory {
    using PlainFactory::PlainFactory;
    QuestRecordNode& Build(int64_t id);
};

}
