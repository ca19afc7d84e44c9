/*
 * Answers the quest record requests, four over HTTP and the random lot over the game server
 * connection. An HTTP handler sends its request with a callback tied to the provider's life,
 * checks the answer and only then unpacks the body for the asker. ListSucceeded does that check
 * for the endpoints with an error type, ConditionSucceeded for those without one. News of cleared
 * quests and changed groups comes from the quest protocol and is raised as events.
 */
#include "app/session/AccountAgent.h"
#include "data/records/CharacterStatus.h"
#include "network/http/QuestsEndpoints.h"
#include "network/tcp/QuestsFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/quests/QuestRecordMediator.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;
using App::AccountAgent;

auto& Records() { return GameServer::Instance().QuestProtocol(); }

// A refusal without a known error counts as a bad request.
template <class Response, class Error>
bool ListSucceeded(const Response& response, const HttpFailedResponse<Error>& failed) {
    // The wrapper holds failed by reference, so it may only be called before this function
    // returns.
    return Succeeded(response, HttpFailedResponse<Error>([&](ResponseResult result, Error error) {
                         // Only the error is replaced; the result goes through as it came. An
                         // asker thus only has to handle errors that the enum knows.
                         failed(result, IsKnown(error) ? error : Error::InvalidRequestParameter);
                     }));
}

// These endpoints have no errors of their own.
template <class Response>
bool ConditionSucceeded(const Response& response, const FailedResponse& failed) {
    // There are three ways out: success returns true, a plain refusal tells the asker, and
    // anything else goes to LeaveOnHttpError. On that last way neither callback runs.
    const ResponseResult result = ResultOf(response);
    if (result == ResponseResult::Failed) {
        // With no error to pass on, -1 fills the place of the code.
        failed(-1);
    } else if (result != ResponseResult::Succeed) {
        LeaveOnHttpError(result);
    }
    return result == ResponseResult::Succeed;
}

void OnReceiveRandomQuestLotRequest(int64_t masterQuestGroupId, SuccessResponse success,
                                    FailedResponse failed) {
    // Touches no member of the provider, so it stays a free function, and its answer is not tied
    // to the provider's life as the HTTP ones are.
    Records().SendRandomQuestLotRequest(masterQuestGroupId, [=](RandomQuestLotteryResultCode code) {
        if (Succeeded(code, failed)) success();
    });
}

// Its HTTP answers end with it: one that came later could send the next session to the error scene.
class QuestRecordProvider : public Provider {
  public:
    // The HTTP handlers are bound to this object because they need it for WhileAlive. The lambda
    // below captures the mediator itself, which must outlive the subscription.
    explicit QuestRecordProvider(QuestRecordMediator& mediator) {
        using Self = QuestRecordProvider;
        mediator.RequestQuestMap = Bind<&Self::OnReceiveQuestMapRequest>(this);
        mediator.RequestQuestGroupSummary = Bind<&Self::OnReceiveQuestGroupSummaryRequest>(this);
        mediator.RequestAcceptQuestCondition = Bind<&Self::OnReceiveQuestAcceptConditionRequest>(this);
        mediator.RequestReleaseQuestCondition = Bind<&Self::OnReceiveQuestReleaseConditionRequest>(this);
        mediator.RequestRandomQuestLot = OnReceiveRandomQuestLotRequest;
        // The statuses before and after are ignored here, since the event only tells which quest
        // it was. The id is cut to the event's 32 bits.
        Keep(Records().OnQuestSucceedNotification.Add(
            [&](int64_t masterQuestId, const Types::CharacterStatus&, const Types::CharacterStatus&) {
                mediator.NotifyQuestCleared.Raise(int32_t(masterQuestId));
            }));
        Keep(Relay(Records().OnQuestGroupUpdateNotification, mediator.NotifyQuestGroupUpdate));
    }

  private:
    void OnReceiveQuestMapRequest(int64_t characterId, int32_t masterQuestGroupId,
                                  QuestGroupListResponse success, QuestMapFailedResponse failed) {
        QuestGroupListRequest({characterId, masterQuestGroupId})
            .Send(WhileAlive(*this, [=](const Network::QuestGroupListResponse& response) {
                // Must come before the body is touched, as the next lines dereference Data.
                if (!ListSucceeded(response, failed)) return;
                // A missing list is passed on as an empty one, so the asker needs no case of its
                // own for it.
                success(OrEmpty(response.Data->QuestGroups),
                        std::optional<int32_t>(response.Data->LastClearedMasterQuestId));
            }));
    }

    void OnReceiveQuestGroupSummaryRequest(int64_t characterId, QuestGroupCategory category,
                                           QuestGroupSummaryListResponse success,
                                           QuestGroupSummaryFailedResponse failed) {
        QuestGroupSummaryListRequest({characterId, category})
            .Send(WhileAlive(*this, [=](const Network::QuestGroupSummaryListResponse& response) {
                // The summary needs one list only, so check and unpacking fit together; Data is
                // read only when the check has passed.
                if (ListSucceeded(response, failed)) success(OrEmpty(response.Data->QuestGroupSummaries));
            }));
    }

    void OnReceiveQuestAcceptConditionRequest(int32_t masterQuestId,
                                              RequestQuestAcceptConditionResponse success,
                                              FailedResponse failed) {
        // The character is read when the request is made, so the answer belongs to whoever was
        // current then.
        QuestAcceptanceConditionGetRequest({AccountAgent::CurrentCharacterId(), masterQuestId})
            .Send(WhileAlive(*this, [=](const QuestAcceptanceConditionGetResponse& response) {
                if (!ConditionSucceeded(response, failed)) return;
                // A good result may still come without a condition, so there is a second check
                // before the dereference. Success runs only with a real condition.
                if (const auto& condition = response.Data->QuestAcceptanceCondition;
                    Carries(condition, failed))
                    success(*condition);
            }));
    }

    void OnReceiveQuestReleaseConditionRequest(int32_t masterQuestId,
                                               RequestQuestReleaseConditionResponse success,
                                               FailedResponse failed) {
        QuestReleaseConditionGetRequest({AccountAgent::CurrentCharacterId(), masterQuestId})
            .Send(WhileAlive(*this, [=](const QuestReleaseConditionGetResponse& response) {
                // The same two steps as for the acceptance condition: first the result, then
                // whether the condition is there.
                if (!ConditionSucceeded(response, failed)) return;
                if (const auto& condition = response.Data->QuestReleaseCondition; Carries(condition, failed))
                    success(*condition);
            }));
    }
};
PROVIDER(QuestRecordProvider, QuestRecordMediator);

}

}
