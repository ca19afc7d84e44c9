#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "network/records/Chat.h"
#include "world/mediators/Mediator.h"
#include "world/mediators/talk/ChatSubstance.h"
#include "world/mediators/talk/TalkResponses.h"
#include "world/mediators/talk/TalkValue.h"

namespace World {

class ChatLog;

using TalkLogResponse = Delegate<void(const std::shared_ptr<ChatLog>&)>;
using TalkRestrictionResponce = Delegate<void(int64_t until)>;

// All talk, for the screens. Times are Unix milliseconds.
struct TalkAgencyMediator : UIMediator {
    Event<TalkValue> NotifySetCurrentTalkHandler;
    Event<TalkValue, const ChatSubstance&> NotifyTalk;
    // Nothing of this type may be sent before that time.
    Event<TalkType, int64_t /*until*/> NotifyChangedRestriction;

    // For a screen that begins to listen.
    Request<TalkValue()> RequestCurrentTalk;
    Request<void(TalkValue)> RequestSetCurrentTalk;
    Query<void(TalkType, int64_t id, TalkLogResponse)> RequestTalkLog;
    Query<void(TalkValue, TalkHistoryResponse, LogicFailedResponse)> RequestTalkHistory;
    Request<void(TalkValue, const std::string& message, TalkSendMessageResponse)> RequestTalkSendMessage;
    Request<void(TalkValue, int64_t stampId, TalkSendMessageResponse)> RequestTalkSendStamp;
    Request<void(const std::string& message, Types::PartyGroupRecruitmentState, TalkSendMessageResponse)>
        RequestTalkSendRecruitment;
    Query<void(TalkType, TalkRestrictionResponce)> RequestTalkRestrictionTime;
};

}
