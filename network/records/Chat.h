/*
 * Holds chat rooms with their members, single messages, and the results of sending and of checking
 * words. A RecruitmentChatMessage contains a whole ChatMessage and adds only a state, so code that
 * handles messages can be given the inner one.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "network/records/Characters.h"
#include "platform/core/Enum.h"
#include "platform/core/Fields.h"

namespace Types {

ENUM(ChatCategory, (Direct, 0), (Group, 1), (PartyGroup, 2));

struct ChatMember {
    int64_t CharacterId = 0;
    std::string Name;
    bool Online = false;
    bool PushNotification = false;
    FIELDS(CharacterId, Name, Online, PushNotification);
};

struct ChatRoom {
    int64_t Id = 0;
    ChatCategory Category{};
    std::string Name;
    int64_t IconId = 0;
    int64_t MaximumNumberOfMembers = 0;
    std::vector<ChatMember> ChatMembers;
    std::optional<std::string> LastMessage;
    // Separate from LastMessage, and either can be absent. Sorting rooms by time needs a rule for
    // those without one.
    std::optional<int64_t> LastMessagedAt;
    FIELDS(Id, Category, Name, IconId, MaximumNumberOfMembers, ChatMembers, LastMessage, LastMessagedAt);
};

ENUM(ChatMessageType, (Message, 0), (SystemMessage, 1), (Stamp, 2));

// It can come without a sender.
struct ChatMessage {
    // The sender's id, name and avatar are three separate optionals: having one does not promise
    // the others, so test each before reading it.
    std::optional<int64_t> CharacterId;
    std::optional<std::string> CharacterName;
    std::optional<Types::Avatar> Avatar;
    ChatMessageType MessageType{};
    std::string MessageJson;
    int64_t MessagedAt = 0;
    FIELDS(CharacterId, CharacterName, Avatar, MessageType, MessageJson, MessagedAt);
};

ENUM(PartyGroupRecruitmentState, (None, 0), (DirectJoin, 1));

// A post that looks for party members.
struct RecruitmentChatMessage {
    Types::ChatMessage ChatMessage;
    PartyGroupRecruitmentState RecruitmentState{};
    FIELDS(ChatMessage, RecruitmentState);
};

ENUM(ChatResult, (Success, 0), (InvalidState, 1), (FailToPassWordFillter, 2), (WorldChatTimeRestricted, 3),
     (TooLong, 4));

ENUM(ChatDirectCreateResultCode, (Success, 0), (Failure, 1));

// A name is checked by other rules than what is said.
ENUM(SystemWordCheckCategory, (Name, 0), (Post, 1));
// Unknown is not Ok; a test against NgWord alone would let it pass.
ENUM(SystemWordCheckResultCode, (Ok, 0), (WhiteSpace, 1), (IllegalCharacters, 2), (NgWord, 3), (Unknown, 4));

}
