#pragma once

#include <cstdint>
#include <glm/vec3.hpp>
#include <vector>

#include "network/records/Items.h"
#include "network/records/Quests.h"
#include "platform/core/Enum.h"

// What parts of the game tell each other through the event bus.
namespace Tovanel::Events {

// A warp button in the field was tapped.
struct QuestWarpButtonClickEvent {
    glm::vec3 Destination{};
};

struct QuestStartEvent {
    int32_t MasterQuestId = 0;
};

struct QuestEventData {
    int32_t MasterQuestEventId = 0;
    Types::QuestEventTriggerKind TriggerKind{};
    int32_t ProgressCount = 0;
    int32_t NeccessoryProgressCount = 0;
};

struct QuestPlayEvent {
    int32_t MasterQuestId = 0;
    int32_t LottedQuestId = 0;
    std::vector<QuestEventData> QuestEvents;
};

struct QuestProgressUpdateEvent {
    int32_t MasterQuestEventId = 0;
    int32_t QuestEventProgress = 0;
};

struct QuestCompletedEvent {
    // Success and Failure come when the quest ends, the others after what is then shown.
    ENUM(QuestResult, (Success, 0), (Succeed, 1), (Failure, 2), (Failed, 3), (Retired, 4));

    int32_t MasterQuestId = 0;
    QuestResult Result{};

    bool IsQuestEnd() const { return Result == QuestResult::Success || Result == QuestResult::Failure; }
};

struct QuestEndEvent {
    int32_t MasterQuestId = 0;
};

struct QuestGroupFirstClearEvent {
    int32_t MasterQuestGroupId = 0;
    int32_t MasterQuestId = 0;
};

// Closes the dialogs that end with the quest.
struct QuestDialogCloseEvent {};

// A banner of the quest board has changed its time.
struct QuestBoardEvent {};

struct QuestButtonBadgeEvent {
    bool NewBadge = false;
};

struct MissionProgressUpdateEvent {
    int32_t MasterMissionId = 0;
    int32_t CurrentProgress = 0;
    int32_t NecessaryProgress = 0;
};

struct MissionClearEvent {
    int32_t MasterMissionId = 0;
};

struct AreaInformationUpdateEvent {
    int32_t AreaLayoutId = 0;
    int32_t MasterAreaId = 0;
    int32_t MasterFieldId = 0;
    int32_t ChannelNumber = 0;
};

// A food, a skill or its recovery takes this long.
struct ActionGaugeStartEvent {
    int64_t StartTime = 0;
    int64_t EndTime = 0;
};

// A drop has reached the player.
struct ConsumeDropItemCompleteEvent {
    bool IsLevelUp = false;
    bool IsNew = false;
    int64_t DropAmount = 0;
    int64_t AvailableAmount = 0;
    Types::ItemCategory ItemCategory{};
    int32_t MasterItemId = 0;
};

// A treasure of the highest rarities lies there.
struct GetRainbowRarityDropItemEvent {};

struct HarvestObtainedFoodMaterialInfo {
    bool IsNewMaterial = false;
    int32_t ObtainedAmount = 0;
    int32_t MasterFoodMaterialId = 0;
    int32_t Amount = 0;
};

struct PlayerObtainHarvestItemEvent {
    std::vector<HarvestObtainedFoodMaterialInfo> FoodMaterialInfos;
};

struct PlayerJobLevelUpEvent {
    int32_t FromLevel = 0;
    int32_t MasterJobId = 0;
    int32_t ToLevel = 0;
};

struct JobLevelUpRewardInfo {
    int64_t Amount = 0;
    bool IsFirstObtained = false;
    bool IsItemLevelUp = false;
    Types::ItemCategory ItemCategory{};
    int32_t MasterId = 0;
};

struct PlayerJobLevelUpRewardObtainEvent {
    std::vector<JobLevelUpRewardInfo> Rewards;
};

struct TutorialCompleteEvent {};

struct NewWeaponEvent {
    bool haveNewWeapon = false;
};

struct UpdateBalanceEvent {
    int32_t TotalPoint = 0;  // of the bought currency
};

// Contents and buttons that can be closed to the player.
ENUM(ContentType, (AvatarChangeWindow, 0), (CollectionBonusWindow, 1), (QuestExitButton, 2),
     (MainMenuButton, 3), (GeneralInformation, 4), (FoodCreate, 5), (FoodRecipe, 6), (QuestEvent, 7),
     (GachaMenu, 8), (JobIcon, 9), (ShopMenu, 10), (QuestBoardClick, 11));

struct ReleaseSealedContentEvent {
    std::vector<ContentType> ReleaseContents;
};

// Contents were stopped by the service, or go on.
struct ContentAccessStatusUpdatedEvent {};

// The screen of a dish that was cooked has ended.
struct WindowCloseEvent {};

}
