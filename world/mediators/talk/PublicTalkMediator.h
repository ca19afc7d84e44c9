/*
 * Carries three open channels, each with an event and a call to post. No room id appears, and
 * messages arrive as server records, so turning them into chat lines is left to the listener.
 */
#pragma once

#include <string>
#include <vector>

#include "network/records/Chat.h"
#include "world/mediators/Mediator.h"
#include "world/mediators/talk/TalkResponses.h"

namespace World {

// What everybody can read: the world's talk, the area's, and posts that look for members.
struct PublicTalkMediator : UIMediator {
    // World and recruitment messages come in batches, those of the area one at a time.
    Event<const std::vector<Types::ChatMessage>&> NotifyWorldTalk;
    Event<const Types::ChatMessage&> NotifyAreaTalk;
    Event<const std::vector<Types::RecruitmentChatMessage>&> NotifyRecruitmentTalk;

    Request<void(Types::ChatMessageType, const std::string& messageJson, TalkSendMessageResponse)>
        RequestWorldTalk, RequestAreaTalk;
    Request<void(Types::ChatMessageType, const std::string& messageJson, Types::PartyGroupRecruitmentState,
                 TalkSendMessageResponse)>
        RequestRecruitmentTalk;
};

}
