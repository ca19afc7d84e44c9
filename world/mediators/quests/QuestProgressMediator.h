/*
 * Declares what the world code can ask and hear about an accepted quest on the game server. Events
 * carry what the server announces, and requests carry what the player wants, each with one
 * callback for success and one for failure. Accepting and reaccepting answer through the same
 * delegate type, so a caller can take up the new quest in one way for both. The provider fills in
 * the requests and raises the events.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "network/records/Items.h"
#include "network/records/Obtained.h"
#include "network/records/Quests.h"
#include "world/mediators/Mediator.h"

namespace World {

// What clearing a quest has made of the character.
struct QuestSucceedResult {
    // Before and after come as pairs so that a receiver can work out the gain: 1200 before and
    // 1500 after is a rise of 300.
    int64_t BeforeOverallPower = 0;
    int64_t AfterOverallPower = 0;
    Types::CollectionBonus BeforeCollectionStatus;
    Types::CollectionBonus AfterCollectionStatus;
};

using AcceptQuestResponse =
    Delegate<void(const Types::AcceptingQuest&, const std::optional<Types::QuestAcceptanceResourceResult>&)>;
using ContinueQuestResponse =
    Delegate<void(int32_t continueCount, const std::optional<Types::QuestContinueResourceResult>&)>;

// The life of an accepted quest, on the game server.
struct QuestProgressMediator : NetworkMediator {
    Event<const Types::AcceptingQuest&> NotifyAcceptingQuest;
    Event<int32_t /*masterQuestId*/, Types::QuestState> NotifyQuestStateUpdate;
    Event<int32_t /*masterQuestId*/, const std::vector<Types::QuestEventProgress>&> NotifyQuestEventProgress;
    Event<int32_t /*masterQuestId*/, const QuestSucceedResult&> NotifyQuestSucceed;
    Event<int32_t /*masterQuestId*/> NotifyQuestFailed, NotifyQuestEndNotification;
    Event<const Types::ObtainedItemSet&> NotifyQuestRewardObtainItem;
    // With every grant, whatever its reason.
    Event<const std::vector<Types::DisplayAvatarPassive>&> NotifyQuestRewardAvatarPassiveResult;

    Request<void(int32_t masterQuestId, const std::optional<Types::QuestAcceptanceResource>&,
                 AcceptQuestResponse, FailedResponse)>
        RequestQuestAccept;
    // Both ids are plain 32-bit numbers, so swapping them would still compile; the order here is
    // the order sent to the server.
    Request<void(int32_t masterQuestId, int32_t nextMasterQuestId,
                 const std::optional<Types::QuestAcceptanceResource>&, AcceptQuestResponse, FailedResponse)>
        RequestQuestReaccept;
    Request<void(int32_t masterQuestId, Types::QuestState current, SuccessResponse, FailedResponse)>
        RequestQuestAdvanceState;
    Request<void(int32_t masterQuestId, SuccessResponse, FailedResponse)> RequestQuestRetire;
    // Pays with the first.
    Request<void(const std::vector<Types::QuestContinueResource>&, ContinueQuestResponse, FailedResponse)>
        RequestQuestContinue;
};

}
