/*
 * Turns the server's emote notifications into mediator events and the player's emote requests into
 * server calls. Starting and stopping go out through the same server request, and a reserved id
 * marks a stop in both directions. No state is kept between calls: each handler converts what
 * arrives and raises it at once.
 */
#include "network/tcp/FieldFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/units/EmotionMediator.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;

auto& Emotions() { return GameServer::Instance().EmotionProtocol(); }

// Sent as an emote id it asks for a stop; received in an execute notification it means that the
// unit has stopped.
constexpr int64_t StopMasterEmotionId = -1;

void OnReceivePlayerUseEmotionRequest(int32_t masterEmotionId, SuccessResponse success,
                                      FailedResponse failed) {
    Emotions().SendUseEmotionRequest(masterEmotionId, [=](UseEmotionRequestResult result) {
        if (Succeeded(result, failed, "Failed Request use emotion because <{0}>")) success();
    });
}

void OnReceivePlayerStopEmotionRequest(SuccessResponse success, FailedResponse failed) {
    Emotions().SendUseEmotionRequest(StopMasterEmotionId, [=](UseEmotionRequestResult result) {
        if (Succeeded(result, failed, "Failed Request stop emotion because <{0}>")) success();
    });
}

struct EmotionProvider : Provider {
    explicit EmotionProvider(EmotionMediator& mediator) {
        mediator.RequestPlayerStartEmotion = OnReceivePlayerUseEmotionRequest;
        mediator.RequestPlayerStopEmotion = OnReceivePlayerStopEmotionRequest;
        // The bag is rebuilt in full from each notification, so an empty list from the server
        // raises an empty bag.
        Keep(Emotions().OnEmotionListNotification.Add([&](const std::vector<Emotion>& emotions) {
            std::vector<int32_t> ids;
            for (const Emotion& emotion : emotions) ids.push_back(int32_t(emotion.MasterEmotionId));
            mediator.NotifyPlayerEmotionBag.Raise(ids);
        }));
        Keep(Emotions().OnExecuteEmotionNotification.Add([&](int64_t unitId, const Emotion& emotion) {
            if (emotion.MasterEmotionId == StopMasterEmotionId)
                return mediator.NotifyCharacterStopEmotion.Raise(unitId);
            mediator.NotifyCharacterExecuteEmotion.Raise(unitId, int32_t(emotion.MasterEmotionId));
        }));
        Keep(Emotions().OnExecutingEmotionNotification.Add([&](int64_t unitId, const Emotion& emotion) {
            // This event tells of emotes already under way, so a stop has nothing to report here,
            // whereas in the handler above it ends a running emote.
            if (emotion.MasterEmotionId == StopMasterEmotionId) return;
            mediator.NotifyCharacterExecutingEmotion.Raise(unitId, int32_t(emotion.MasterEmotionId));
        }));
    }
};
PROVIDER(EmotionProvider, EmotionMediator);

}

}
