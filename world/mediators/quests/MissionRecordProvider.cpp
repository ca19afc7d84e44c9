/*
 * Serves the mission mediator from two sources. The six lists are fetched over HTTP by member
 * functions, whose answers are bound to the provider's life and share ListSucceeded as their
 * check. Reward and reset requests go over the game server's connection through free functions.
 * The constructor fills in all the request handlers, then relays the server's mission
 * notifications and picks mission rewards out of what the player obtains.
 */
#include "data/records/CharacterStatus.h"
#include "network/http/MissionsEndpoints.h"
#include "network/tcp/QuestsFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/quests/MissionRecordMediator.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;

// Returns a reference, so that the relays attach to the connection's own protocol object and not
// to a copy.
auto& Missions() { return GameServer::Instance().MissionProtocol(); }

// The check before a list's Data is read. It adds a log entry for one case and leaves the verdict
// and the failure callback to Succeeded. It is a template because each list has its own response
// type.
template <class Response>
bool ListSucceeded(const Response& response, const MissionListFailedResponse& failed,
                   const char* requestName) {
    // Only a failure that brings no error code is logged here, with the request's name in place of
    // {0}. One that has a code, or a result other than Failed, goes straight on to Succeeded.
    if (response.GetResult() == ResponseResult::Failed && !response.ErrorCode()) {
        Log::Error(Format("{0}で不明なエラーコードが返っています。", requestName));
    }
    return Succeeded(response, failed);
}

void OnReceiveMissionRewardReceiveRequest(const std::vector<int64_t>& missionIds,
                                          MissionRewardReceiveResponse success, FailedResponse failed) {
    Missions().SendMissionRewardReceiveRequest(
        missionIds, [=](MissionRewardReceiveResultCode code, const std::vector<ObtainedItemSet>& sets,
                        const Types::CharacterStatus& before, const Types::CharacterStatus& after) {
            // The code is not tested: whether there is a set decides. An empty answer with the
            // code 0 calls failed(0), so the failure callback must not take 0 for a success. The
            // return also keeps front() from being called on an empty vector.
            if (sets.empty()) return failed(int64_t(code));
            // Only the first set is handed on. Power and collection bonus go as values before and
            // after, for example 1000 and 1200, and the receiver works out the difference.
            success(sets.front(), before.OverallPower, after.OverallPower, before.CollectionBonus,
                    after.CollectionBonus);
        });
}

void OnReceiveMissionResetRequest(const std::vector<int64_t>& groupIds, SuccessResponse success,
                                  FailedResponse failed) {
    // The callbacks are copied into the lambda because the answer may come after this function has
    // returned; the group ids are not needed by then.
    Missions().SendMissionResetRequest(groupIds, [=](MissionResetResultCode code) {
        if (Succeeded(code, failed)) success();
    });
}

// Its HTTP answers end with it: one that came later could send the next session to the error scene.
class MissionRecordProvider : public Provider {
  public:
    // The mediator must live as long as the subscriptions made here, since the handler for
    // obtained items holds it by reference.
    explicit MissionRecordProvider(MissionRecordMediator& mediator) {
        using Self = MissionRecordProvider;
        // The six list handlers are bound to this object because they need it to guard their
        // answers with WhileAlive.
        mediator.RequestFieldMissionGroupList = Bind<&Self::OnReceiveFieldMissionGroupListRequest>(this);
        mediator.RequestEventMissionGroupList = Bind<&Self::OnReceiveEventMissionGroupListRequest>(this);
        mediator.RequestFieldMissionList = Bind<&Self::OnReceiveFieldMissionListRequest>(this);
        mediator.RequestEventMissionList = Bind<&Self::OnReceiveEventMissionListRequest>(this);
        mediator.RequestPlayerMissionList = Bind<&Self::OnReceivePlayerMissionListRequest>(this);
        mediator.RequestMissionSearch = Bind<&Self::OnReceiveMissionSearchRequest>(this);
        // These two are free functions and use nothing of the provider, so its end does not cut
        // off their answers through WhileAlive.
        mediator.RequestMissionRewardReceive = OnReceiveMissionRewardReceiveRequest;
        mediator.RequestMissionReset = OnReceiveMissionResetRequest;

        Keep(Relay(Missions().OnMissionSucceedNotification, mediator.NotifyMissionSucceed));
        Keep(Relay(Missions().OnMissionEventProgressUpdateNotification, mediator.NotifyMissionEventProgress));
        Keep(Relay(Missions().OnMissionInfoUpdateNotification, mediator.NotifyMissionInfoUpdate));
        Keep(Relay(Missions().OnMissionGroupListNotification, mediator.NotifyMissionGroupList));
        // The two notifications of new missions have similar names but different records: this one
        // feeds NotifyReleasedNewMissions, the next one NotifyNewMissions.
        Keep(Relay(Missions().OnReleasedNewGameServerMissionsNotification,
                   mediator.NotifyReleasedNewMissions));
        Keep(Relay(Missions().OnReleasedNewMissionsNotification, mediator.NotifyNewMissions));
        // Grants of every kind arrive here. One without a set for MissionReward gives a null
        // pointer and raises nothing. The avatar passives are taken from the whole grant, not from
        // the set that was found.
        Keep(OnObtained([&](const ObtainedResult& grant) {
            if (const auto* reward = FirstSetFor(grant, ObtainedReason::MissionReward)) {
                mediator.NotifyMissionRewardObtainItem.Raise(*reward,
                                                             grant.AvatarPassiveResult.DisplayAvatarPassives);
            }
        }));
    }

  private:
    // The pattern for all the lists: send the request, drop the answer if the provider has gone,
    // check it, then hand on the list. The character is the one the caller names, not one looked
    // up here.
    void OnReceiveFieldMissionGroupListRequest(int64_t characterId, MissionGroupListResponse success,
                                               MissionListFailedResponse failed) {
        FieldMissionGroupListRequest({characterId})
            .Send(WhileAlive(*this, [=](const FieldMissionGroupListResponse& response) {
                if (ListSucceeded(response, failed, "FieldMissionGroupListRequest"))
                    success(OrEmpty(response.Data->MissionGroups));
            }));
    }

    void OnReceiveEventMissionGroupListRequest(int64_t characterId, MissionGroupListResponse success,
                                               MissionListFailedResponse failed) {
        // Differs from the field groups only in the request and its response type; the callbacks
        // have the same types, so a handler bound to the wrong query would still compile.
        EventMissionGroupListRequest({characterId})
            .Send(WhileAlive(*this, [=](const EventMissionGroupListResponse& response) {
                if (ListSucceeded(response, failed, "EventMissionGroupListRequest"))
                    success(OrEmpty(response.Data->MissionGroups));
            }));
    }

    void OnReceiveFieldMissionListRequest(int64_t characterId, int32_t groupId,
                                          FieldMissionListResponse success,
                                          MissionListFailedResponse failed) {
        // Network:: is needed in the lambda because World has a callback type of the same name.
        // The group id is the master id, placed after the character.
        FieldMissionListRequest({characterId, groupId})
            .Send(WhileAlive(*this, [=](const Network::FieldMissionListResponse& response) {
                if (!ListSucceeded(response, failed, "FieldMissionListRequest")) return;
                // The missions and their group come from the same answer, so the receiver gets a
                // matching pair, or a list with no group.
                success(OrEmpty(response.Data->FieldMissions), IfAny(response.Data->MissionGroup));
            }));
    }

    void OnReceiveEventMissionListRequest(int64_t characterId, int32_t groupId,
                                          EventMissionListResponse success,
                                          MissionListFailedResponse failed) {
        EventMissionListRequest({characterId, groupId})
            .Send(WhileAlive(*this, [=](const Network::EventMissionListResponse& response) {
                if (!ListSucceeded(response, failed, "EventMissionListRequest")) return;
                // The missions are in EventMissions here, not in FieldMissions, though the
                // callback has the same type as for fields.
                success(OrEmpty(response.Data->EventMissions), IfAny(response.Data->MissionGroup));
            }));
    }

    void OnReceivePlayerMissionListRequest(int64_t characterId, PlayerMissionListResponse success,
                                           MissionListFailedResponse failed) {
        PlayerMissionListRequest({characterId})
            .Send(WhileAlive(*this, [=](const Network::PlayerMissionListResponse& response) {
                if (!ListSucceeded(response, failed, "PlayerMissionListRequest")) return;
                // The callback takes a 32-bit count, so the cast is explicit; a count above
                // 2147483647 would not fit.
                success(OrEmpty(response.Data->PlayerMissions), int32_t(response.Data->ClearCount));
            }));
    }

    void OnReceiveMissionSearchRequest(int64_t characterId, QuestEventTriggerKind triggerKind,
                                       MissionListResponse success, MissionListFailedResponse failed) {
        // The trigger kind narrows the search on the server's side; nothing is filtered here once
        // the answer is in.
        MissionSearchRequest({characterId, triggerKind})
            .Send(WhileAlive(*this, [=](const MissionSearchResponse& response) {
                if (ListSucceeded(response, failed, "MissionSearchRequest"))
                    success(OrEmpty(response.Data->Missions));
            }));
    }
};
PROVIDER(MissionRecordProvider, MissionRecordMediator);

}

}
