#pragma once

#include "network/records/Quests.h"
#include "platform/core/Event.h"
#include "platform/core/Ref.h"

// What a screen offers to the quest windows that it opens. Their edges read it.
namespace Tovanel::UI {

using namespace Platform;

// The open quest map, for windows that lead to a quest on it.
struct IQuestMapJump {
    virtual void JumpQuestMap(int32_t masterQuestId) = 0;
    // Behind the fade, before the map moves: time for windows to close.
    Event<int32_t /*masterQuestId*/> NotifyJumpQuestMap;
};

ENUM(QuestInformationTab, (Quest, 0), (Drop, 1));

// {"window": "ui/quest/QuestInformation", "in": "OpenQuestInformationTransitionBehaviour"}
struct IQuestInformationLookup {
    virtual int32_t MasterQuestId() const = 0;
    // 0 or less where none was drawn.
    virtual int32_t LottedQuestMasterId() const = 0;
    // Without a map the window is about the quest that the player is on.
    virtual Ref<IQuestMapJump> QuestMapJump() const { return {}; }
    // The window opens on it, and leaves here the one that it closes on.
    QuestInformationTab CurrentTab = QuestInformationTab::Quest;
};

// EntrustToTransition leaves it to the door.
ENUM(QuestConditionType, (Release, 0), (Accept, 1), (EntrustToTransition, 2), (ReleaseGroup, 3));

struct QuestGroupReleaseConditionData {
    std::vector<int32_t> QuestGroupReleaseConditionList;
    Types::QuestReleaseConditionReason Reason{};
};

// The list that the condition window is to show: the type says which of the three counts.
struct QuestConditionOrder {
    QuestConditionType ConditionType = QuestConditionType::EntrustToTransition;
    Types::QuestAcceptanceCondition QuestAcceptanceCondition;
    Types::QuestReleaseCondition QuestReleaseCondition;
    UI::QuestGroupReleaseConditionData QuestGroupReleaseConditionData;
    // With a map, each quest of a release condition leads there.
    Ref<IQuestMapJump> QuestMapJump;
    // Not named while they are closed.
    std::vector<int32_t> HideQuestNameIds;
};
// What opens a whole chapter. None where it is open from the beginning.
std::optional<QuestConditionOrder> GroupReleaseCondition(int32_t masterQuestGroupId);
// What opens a quest. One that has no condition of its own is opened with its chapter.
QuestConditionOrder ReleaseCondition(const Types::QuestReleaseCondition& own, int32_t masterQuestGroupId);

// {"window": "ui/quest/QuestCondition", "in": "QuestConditionTransition"}; OpenWindow takes the order itself.
struct IQuestConditionLookup {
    QuestConditionOrder Condition;

  protected:
    virtual ~IQuestConditionLookup() = default;
};

// {"window": "ui/quest/QuestTarget", "in": "QuestTargetInformationTransition"}
struct IQuestTargetInformationLookup {
    virtual int32_t MasterQuestEventId() const = 0;
};

}
