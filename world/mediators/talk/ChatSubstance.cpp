/*
 * Turns chat messages as the server sends them into the lines of a chat stream, and builds the
 * JSON payloads of messages and stamps. Both From overloads and CreateChatSubstance end in one
 * conversion, which copies sender and time first and then reads the payload by the message type. A
 * payload that can't be parsed is logged and leaves default content, so the caller gets a line for
 * each message.
 */
#include "world/mediators/talk/ChatSubstance.h"

#include "app/session/AccountAgent.h"
#include "network/ServerTime.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/system/Json.h"

namespace World {

namespace {

using namespace Platform;

// Gives the record only if FromJson reports success, so a half-filled one never reaches the
// caller.
template <class Record>
std::optional<Record> Read(std::string_view json) {
    Record record;
    return FromJson(json, record) ? std::optional(record) : std::nullopt;
}

}

std::string Payload::CreateMessageJson(const std::string& message) {
    return ToJson(ChatMessageFormatOfStandardMessageForJson{message});
}

std::string Payload::CreateStampJson(int64_t stampId) {
    // Only the id is set; stamp_package keeps its default of 0.
    return ToJson(ChatMessageFormatOfStampForJson{.stamp_id = stampId});
}

std::optional<ChatMessageFormatOfStandardMessageForJson> Payload::ToObjectAsMessage(std::string_view json) {
    return Read<ChatMessageFormatOfStandardMessageForJson>(json);
}

std::optional<ChatMessageFormatOfStampForJson> Payload::ToObjectAsStamp(std::string_view json) {
    return Read<ChatMessageFormatOfStampForJson>(json);
}

ChatSubstance ChatSubstance::From(const Types::ChatMessage& message, World::TalkValue room) {
    using Sent = Types::ChatMessageType;
    ChatSubstance item{.TalkValue = room,
                       .TimeStamp = message.MessagedAt,
                       .CharacterId = message.CharacterId.value_or(-1),
                       .CharacterName = message.CharacterName,
                       .Avatar = message.Avatar};
    // Leaves Type at None, its value 0, while room, sender and time are already filled in.
    if (!IsKnown(message.MessageType)) {
        Log::Error(Format("unknown type : {0}", message.MessageType));
        return item;
    }
    // What can't be read stays its sender's, and is empty.
    const auto take = [&item](auto& payload, const auto& read) {
        if (!read)
            return Log::Error(Format("A chat message of character {0} can't be read", item.CharacterId));
        payload = *read;
    };
    // Type is set before the payload is read: a stamp with broken JSON is still a Stamp, with
    // stamp_id 0.
    if (message.MessageType == Sent::Stamp) {
        item.Type = ChatSubstanceType::Stamp;
        take(item.Stamp, Payload::ToObjectAsStamp(message.MessageJson));
    } else {
        // Any known type besides Stamp and Message becomes a SystemMessage, whose payload is read
        // in the same form as a player's message.
        item.Type = message.MessageType == Sent::Message ? ChatSubstanceType::Message
                                                         : ChatSubstanceType::SystemMessage;
        take(item.Message, Payload::ToObjectAsMessage(message.MessageJson));
    }
    return item;
}

ChatSubstance ChatSubstance::From(const Types::RecruitmentChatMessage& post, World::TalkValue room) {
    ChatSubstance item = From(post.ChatMessage, room);
    item.RecruitmentState = post.RecruitmentState;
    return item;
}

ChatSubstance ChatUtility::CreateChatSubstance(TalkValue room, Types::ChatMessageType type,
                                               const std::string& json) {
    // Goes through the same conversion as a received message, so the json must have the form that
    // belongs to the type.
    const Types::ChatMessage message{.CharacterId = App::AccountAgent::CurrentCharacterId(),
                                     .CharacterName = App::AccountAgent::CurrentCharacterName(),
                                     .MessageType = type,
                                     .MessageJson = json,
                                     .MessagedAt = App::ServerNow()};
    return ChatSubstance::From(message, room);
}

}
