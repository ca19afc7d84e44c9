/*
 * Describes the messages about quests and missions, one templated struct for each of the two
 * families. Requests change something and bring back a result code, while notifications report
 * progress, success and new lists without being asked. A listener therefore has to handle both:
 * the answer to its own request and the updates that arrive on their own.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "network/records/Items.h"
#include "network/records/Missions.h"
#include "network/records/Obtained.h"
#include "network/records/Quests.h"
#include "network/tcp/Family.h"

namespace Network::Families {

using namespace Types;

template <class Side>
struct QuestProtocol : Side::Family {
    FAMILY(Quest, 0xA2A7C9D9);
    /* needTeleport comes beside the optional quest and resource result, so it can be read even
       when those two are empty. */
    REQUEST(QuestAccept, (int64_t masterQuestId, std::optional<QuestAcceptanceResource> acceptanceResource),
            (QuestAcceptanceResultCode resultCode, std::optional<AcceptingQuest> acceptingQuest,
             std::optional<QuestAcceptanceResourceResult> acceptanceResourceResult, bool needTeleport));
    /* Names the quest being left and the one to take next in a single request, so no separate
       QuestRetire has to be sent between them. */
    REQUEST(QuestReaccept,
            (int64_t currentMasterQuestId, int64_t nextMasterQuestId,
             std::optional<QuestAcceptanceResource> acceptanceResource),
            (QuestReacceptanceResultCode resultCode, std::optional<AcceptingQuest> acceptingQuest,
             std::optional<QuestAcceptanceResourceResult> acceptanceResourceResult, bool needTeleport));
    /* Sends the state the quest is in now, not the one wanted. The answer holds only a result
       code; the next state is a field of QuestStateUpdate. */
    REQUEST(QuestAdvanceState, (int64_t masterQuestId, QuestState currentQuestState),
            (QuestAdvanceStateResultCode questAdvanceStateResultCode));
    REQUEST(QuestRetire, (int64_t masterQuestId), (QuestRetireResultCode questRetireResultCode));
    /* Has a single list, the answer's, and its fields are unnamed: their order is all that tells
       them apart. */
    ANSWER_ONLY(QuestAcceptCondition, (int64_t, bool, QuestAcceptanceCondition));
    REQUEST(QuestContinue, (std::optional<QuestContinueResource> continueResource),
            (QuestContinueResultCode resultCode, int32_t continueCount,
             std::optional<QuestContinueResourceResult> continueResourceResult));
    REQUEST(RandomQuestLot, (int64_t masterQuestMapId), (RandomQuestLotteryResultCode resultCode));
    NOTIFICATION(AcceptingQuest, (AcceptingQuest acceptingQuest));
    NOTIFICATION(QuestStateUpdate, (int64_t masterQuestId, QuestState nextQuestState));
    /* Carries the status before and after, so a listener can work out the difference without
       having kept the old one. */
    NOTIFICATION(QuestSucceed, (int64_t masterQuestId, CharacterStatus beforeCharacterStatus,
                                CharacterStatus afterCharacterStatus));
    NOTIFICATION(QuestFail, (int64_t masterQuestId, ReasonToFailQuest reason));
    NOTIFICATION(QuestEventProgressUpdate,
                 (int64_t masterQuestId, std::vector<QuestEventProgress> questEventProgresses));
    NOTIFICATION(QuestEnd, (int64_t masterQuestId));
    NOTIFICATION(QuestGroupUpdate, (QuestGroupUpdateReason reason));
};

template <class Side>
struct MissionProtocol : Side::Family {
    FAMILY(Mission, 0x5C0795B4);
    /* Several missions can be claimed at once, but there is one result code and one
       before-and-after pair for the whole list. */
    REQUEST(MissionRewardReceive, (std::vector<int64_t> missionIds),
            (MissionRewardReceiveResultCode resultCode, std::vector<ObtainedItemSet> obtainedItemSets,
             CharacterStatus beforeCharacterStatus, CharacterStatus afterCharacterStatus));
    REQUEST(MissionReset, (std::vector<int64_t> missionGroupIds), (MissionResetResultCode resultCode));
    NOTIFICATION(FieldMissionList, (std::optional<MissionGroup> missionGroup, int64_t masterFieldId,
                                    int64_t masterAreaId, std::vector<ReleasedMission> fieldMissions));
    NOTIFICATION(MissionSucceed, (int64_t missionId));
    NOTIFICATION(MissionEventProgressUpdate, (int64_t missionId, MissionEventProgress missionEventProgress));
    NOTIFICATION(ReleasedNewMissions, (std::vector<Mission> newMissions));
    NOTIFICATION(ReleasedNewGameServerMissions, (std::vector<ReleasedMission> newMissions));
    NOTIFICATION(MissionInfoUpdate, (MissionInfoUpdateReason reason));
    /* Has the same fields as FieldMissionList, down to the name fieldMissions, so only the message
       itself tells which list has come. */
    NOTIFICATION(EventMissionList, (std::optional<MissionGroup> missionGroup, int64_t masterFieldId,
                                    int64_t masterAreaId, std::vector<ReleasedMission> fieldMissions));
    NOTIFICATION(MissionGroupList,
                 (std::vector<MissionGroup> fieldMissionGroup, std::vector<MissionGroup> eventMissionGroup));
};

}

/* A family added above gets its Make function only once its name stands here too. */
#define QUESTS_FAMILIES Quest, Mission
