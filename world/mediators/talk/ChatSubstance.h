#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "network/records/Characters.h"
#include "network/records/Chat.h"
#include "platform/core/Enum.h"
#include "platform/core/Fields.h"
#include "world/mediators/talk/TalkValue.h"

namespace World {

struct ChatMessageFormatOfStandardMessageForJson {
    std::string message;
    FIELDS(message);
};

struct ChatMessageFormatOfStampForJson {
    int64_t stamp_package = 0;
    int64_t stamp_id = 0;  // row of StampTable
    FIELDS(stamp_package, stamp_id);
};

// What a chat message carries on the wire. Other players write it: what can't be read gives none.
struct Payload {
    static std::string CreateMessageJson(const std::string& message);
    static std::string CreateStampJson(int64_t stampId);
    static std::optional<ChatMessageFormatOfStandardMessageForJson> ToObjectAsMessage(std::string_view json);
    static std::optional<ChatMessageFormatOfStampForJson> ToObjectAsStamp(std::string_view json);
};

// None is what could not be understood; the divisions are what the views put between the messages.
ENUM(ChatSubstanceType, (None, 0), (Message, 1), (Stamp, 2), (SystemMessage, 3), (DivisionDate, 4),
     (DivisionUnread, 5), (DivisionOverflow, 6));

// One line of a chat stream.
struct ChatSubstance {
    static ChatSubstance From(const Types::ChatMessage& message, World::TalkValue room);
    static ChatSubstance From(const Types::RecruitmentChatMessage& post, World::TalkValue room);
    // A time on the day that begins below it.
    static ChatSubstance Create_DateSeparator(int64_t time) {
        return {.Type = ChatSubstanceType::DivisionDate, .TimeStamp = time};
    }
    // The time up to which the room had been read.
    static ChatSubstance Create_UnreadSeparator(int64_t time) {
        return {.Type = ChatSubstanceType::DivisionUnread, .TimeStamp = time};
    }
    static ChatSubstance Create_DivisionOverflow() { return {.Type = ChatSubstanceType::DivisionOverflow}; }

    World::TalkValue TalkValue;
    ChatSubstanceType Type{};
    int64_t TimeStamp = 0;    // Unix milliseconds; LocalTime gives what is shown
    int64_t CharacterId = 0;  // -1 where the server names no sender
    std::optional<std::string> CharacterName;
    std::optional<Types::Avatar> Avatar;
    std::optional<Types::PartyGroupRecruitmentState> RecruitmentState;  // of a post that looks for members
    ChatMessageFormatOfStandardMessageForJson Message;                  // of a system message too
    ChatMessageFormatOfStampForJson Stamp;
};

struct ChatUtility {
    // As if the player had posted it just now.
    static ChatSubstance CreateChatSubstance(TalkValue room, Types::ChatMessageType type,
                                             const std::string& json);
};

}
