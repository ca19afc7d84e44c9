/*
 * Tables of the chat messages: area chat and the creation of direct rooms, then direct, group,
 * party, recruitment and world chat. Each list gives the fields in the order in which they go over
 * the wire, so both ends must agree on it. Chat belongs to the game server's families, the other
 * five to the chat server's.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "network/records/Chat.h"
#include "network/tcp/Family.h"

namespace Network::Families {

using namespace Types;

template <class Side>
struct ChatProtocol : Side::Family {
    FAMILY(Chat, 0x11C128F6);
    REQUEST(AreaChat, (ChatMessageType messageType, std::string messageJson), (ChatResult resultCode));
    /* Asked over the game link, while the new room is announced over the chat link by DirectChat's
       notification of the same name. */
    REQUEST(DirectChatCreate, (int64_t targetCharacterId), (ChatDirectCreateResultCode resultCode));
    /* Shares its name with the first request; the ids still differ, because the ending _Request,
       _Response or _Notification is hashed with the name. */
    NOTIFICATION(AreaChat, (ChatMessage chatMessage));
};

template <class Side>
struct DirectChatProtocol : Side::Family {
    FAMILY(DirectChat, 0x0DF78493);
    REQUEST(DirectChat, (int64_t roomId, ChatMessageType messageType, std::string messageJson),
            (ChatResult resultCode));
    REQUEST(DirectChatHistory, (int64_t chatRoomId),
            (bool undisplayableMessageExists, std::vector<ChatMessage> chatMessages));
    NOTIFICATION(DirectChatCreate, (int64_t targetCharacterId, ChatRoom chatRoom));
    NOTIFICATION(DirectChat, (int64_t roomId, ChatMessage chatMessage));
};

template <class Side>
struct GroupChatProtocol : Side::Family {
    FAMILY(GroupChat, 0x4467B733);
    REQUEST(GroupChat, (int64_t roomId, ChatMessageType messageType, std::string messageJson),
            (ChatResult resultCode));
    REQUEST(GroupChatHistory, (int64_t chatRoomId),
            (bool undisplayableMessageExists, std::vector<ChatMessage> chatMessages));
    NOTIFICATION(GroupChat, (int64_t roomId, ChatMessage chatMessage));
};

template <class Side>
struct PartyGroupChatProtocol : Side::Family {
    FAMILY(PartyGroupChat, 0x1F2A789A);
    REQUEST(PartyGroupChat, (int64_t roomId, ChatMessageType messageType, std::string messageJson),
            (ChatResult resultCode));
    NOTIFICATION(PartyGroupChat, (int64_t roomId, ChatMessage chatMessage));
};

template <class Side>
struct RecruitmentChatProtocol : Side::Family {
    FAMILY(RecruitmentChat, 0xD770EA72);
    REQUEST(RecruitmentChat,
            (ChatMessageType messageType, std::string messageJson,
             PartyGroupRecruitmentState recruitmentState),
            (ChatResult resultCode));
    /* A list, so one notification can bring several messages; WorldChat does the same. */
    NOTIFICATION(RecruitmentChat, (std::vector<RecruitmentChatMessage> recruitmentChatMessage));
};

template <class Side>
struct WorldChatProtocol : Side::Family {
    FAMILY(WorldChat, 0xB86DB0AA);
    REQUEST(WorldChat, (ChatMessageType messageType, std::string messageJson), (ChatResult resultCode));
    NOTIFICATION(WorldChat, (std::vector<ChatMessage> chatMessage));
};

}

/* A new table has to be named here too, or its maker isn't compiled. */
#define CHATS_FAMILIES Chat, DirectChat, GroupChat, PartyGroupChat, RecruitmentChat, WorldChat
