/*
 * Connects quest progress to the game server's quest protocol. A request is sent on as one
 * message, and the result code in the answer decides whether the asker's success callback runs. In
 * the other direction, server notifications become mediator events, some unchanged and some cut
 * down to what the event carries. The request handlers are free functions without state, while the
 * provider keeps the subscriptions.
 */
#include "data/records/CharacterStatus.h"
#include "network/tcp/QuestsFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/quests/QuestProgressMediator.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;

auto& Quests() { return GameServer::Instance().QuestProtocol(); }

using Resource = std::optional<QuestAcceptanceResource>;

// Whether a teleport follows shows by itself.
template <class Code>
auto OnAccepted(AcceptQuestResponse success, FailedResponse failed, const char* failureLine) {
    // Captures copies because the answer may come after the handler has returned. Of failureLine
    // only the pointer is copied, so it must be a literal or other text that outlives the answer.
    return [=](Code code, const std::optional<AcceptingQuest>& quest,
               const std::optional<QuestAcceptanceResourceResult>& paid, bool /*needTeleport*/) {
        // The order matters: Carries is asked only once the code is good, and the quest is
        // dereferenced only after both have passed. A good code without a quest therefore never
        // reaches success.
        if (Succeeded(code, failed, failureLine) && Carries(quest, failed)) success(*quest, paid);
    };
}

void OnReceiveQuestAcceptRequest(int32_t masterQuestId, const Resource& resource, AcceptQuestResponse success,
                                 FailedResponse failed) {
    // The code type is spelled out because none of OnAccepted's parameters would let the compiler
    // deduce it.
    Quests().SendQuestAcceptRequest(
        masterQuestId, resource,
        OnAccepted<QuestAcceptanceResultCode>(success, failed, "Failed QuestAcceptRequest : {0}"));
}

void OnReceiveQuestReacceptRequest(int32_t masterQuestId, int32_t nextMasterQuestId, const Resource& resource,
                                   AcceptQuestResponse success, FailedResponse failed) {
    Quests().SendQuestReacceptRequest(
        masterQuestId, nextMasterQuestId, resource,
        OnAccepted<QuestReacceptanceResultCode>(success, failed, "Failed QuestReacceptRequest : {0}"));
}

void OnReceiveAdvanceQuestStateRequest(int32_t masterQuestId, QuestState current, SuccessResponse success,
                                       FailedResponse failed) {
    // The answer is a bare code, so success runs without data.
    Quests().SendQuestAdvanceStateRequest(masterQuestId, current, [=](QuestAdvanceStateResultCode code) {
        if (Succeeded(code, failed, "Failed AdvanceQuestStateRequest : {0}")) success();
    });
}

void OnReceiveQuestRetireRequest(int32_t masterQuestId, SuccessResponse success, FailedResponse failed) {
    Quests().SendQuestRetireRequest(masterQuestId, [=](QuestRetireResultCode code) {
        if (Succeeded(code, failed, "Failed QuestRetireRequest : {0}")) success();
    });
}

void OnReceiveQuestContinueRequest(const std::vector<QuestContinueResource>& resources,
                                   ContinueQuestResponse success, FailedResponse failed) {
    // Only the front entry is sent: a list of A and B sends A. The empty case is split off because
    // front() on an empty vector is undefined; it sends no resource at all.
    const auto resource = resources.empty() ? std::nullopt : std::optional(resources.front());
    Quests().SendQuestContinueRequest(resource, [=](QuestContinueResultCode code, int32_t count,
                                                    const std::optional<QuestContinueResourceResult>& paid) {
        if (Succeeded(code, failed, "Failed QuestContinueRequest : {0}")) success(count, paid);
    });
}

struct QuestProgressProvider : Provider {
    // The lambdas below capture a reference parameter by reference, which binds them to the
    // mediator itself and not to this constructor's frame. The mediator must therefore live as
    // long as the subscriptions.
    explicit QuestProgressProvider(QuestProgressMediator& mediator) {
        mediator.RequestQuestAccept = OnReceiveQuestAcceptRequest;
        mediator.RequestQuestReaccept = OnReceiveQuestReacceptRequest;
        mediator.RequestQuestAdvanceState = OnReceiveAdvanceQuestStateRequest;
        mediator.RequestQuestRetire = OnReceiveQuestRetireRequest;
        mediator.RequestQuestContinue = OnReceiveQuestContinueRequest;

        Keep(Relay(Quests().OnAcceptingQuestNotification, mediator.NotifyAcceptingQuest));
        Keep(Relay(Quests().OnQuestStateUpdateNotification, mediator.NotifyQuestStateUpdate));
        Keep(Relay(Quests().OnQuestEventProgressUpdateNotification, mediator.NotifyQuestEventProgress));
        Keep(Relay(Quests().OnQuestEndNotification, mediator.NotifyQuestEndNotification));
        // Relay does not fit here: the notification brings a 64-bit id and a reason, and the event
        // takes a 32-bit id alone. The reason is dropped, and the id has to fit into 32 bits.
        Keep(Quests().OnQuestFailNotification.Add([&](int64_t masterQuestId, ReasonToFailQuest) {
            mediator.NotifyQuestFailed.Raise(int32_t(masterQuestId));
        }));
        Keep(Quests().OnQuestSucceedNotification.Add([&](int64_t masterQuestId,
                                                         const Types::CharacterStatus& before,
                                                         const Types::CharacterStatus& after) {
            // The braces fill QuestSucceedResult by position. Two neighbours share a type each
            // time, so reordering the fields there would swap before and after without a compile
            // error.
            mediator.NotifyQuestSucceed.Raise(
                int32_t(masterQuestId),
                {before.OverallPower, after.OverallPower, before.CollectionBonus, after.CollectionBonus});
        }));
        // The if guards the item event alone, so a grant with no quest reward still raises the
        // passive event.
        Keep(OnObtained([&](const ObtainedResult& grant) {
            if (const auto* reward = FirstSetFor(grant, ObtainedReason::QuestReward))
                mediator.NotifyQuestRewardObtainItem.Raise(*reward);
            mediator.NotifyQuestRewardAvatarPassiveResult.Raise(
                grant.AvatarPassiveResult.DisplayAvatarPassives);
        }));
    }
};
PROVIDER(QuestProgressProvider, QuestProgressMediator);

}

}
