/*
 * Checks the message families of the TCP protocols without any connection. Messages are encoded in
 * the test and handed straight to a family's receiving method, which looks up the function number,
 * reads the fields and calls the listeners. The tests fix the numbers of families and functions,
 * the byte layout, the delivery of notifications, and what is raised, logged and thrown when a
 * message can't be handled.
 */
#include <gmock/gmock.h>

#include "network/tcp/ContractBuilder.h"
#include "network/tcp/Family.h"
#include "network/tcp/SessionFamilies.h"
#include "network/tcp/SocialFamilies.h"
#include "tests/data/LogLines.h"

using namespace Network;
using ixengine::network::channel::TransactionData;

namespace {

void Deliver(ClientFamily& to, CircularBuffer message) {
    // The data is addressed with the family's own number, so the message is judged by its function
    // alone.
    TransactionData data(to.Id, std::move(message));
    to.ReceiveSendDataMessage(data);
}

}

TEST(Family, IdsAreTheChecksumsOfTheirNames) {
    EXPECT_EQ(FunctionId("CharacterList", "_Request"), 1596100970u);
    EXPECT_EQ(FunctionId("CharacterList", "_Response"), 4090017910u);
    const GameContractBuilder game;
    const ChatContractBuilder chat;
    EXPECT_EQ(game.Families().size(), 36u);
    EXPECT_EQ(chat.Families().size(), 21u);
    // The casts give both pointers one type, without which the loop could not take them as a list.
    for (const ContractBuilder* server :
         {static_cast<const ContractBuilder*>(&game), static_cast<const ContractBuilder*>(&chat)}) {
        for (const auto& family : server->Families()) {
            // One was renamed after its number had been given out.
            const uint32_t id = family->Word == "RozizIvuvo"
                                    ? 0x6A77AACD
                                    : Foundation::CRC32::GetCrc32(family->Word + "Protocol");
            EXPECT_EQ(family->Id, id) << family->Word;
        }
    }
}

TEST(Family, AMessageIsItsFunctionItsRequestAndItsFieldsInOrder) {
    const int64_t id = 1;
    CircularBuffer message =
        Encode(FunctionId("CharacterList", "_Request"), &id, std::string("ab"), Types::StoreType::GooglePlay);
    // Four bytes of function number (0x5F22916A, or 1596100970, lowest byte first), eight of
    // request number, the text's length and its two bytes, and four for the store: 22 in all.
    const uint8_t expected[] = {0x6A, 0x91, 0x22, 0x5F, 1, 0,   0,   0, 0, 0, 0,
                                0,    2,    0,    0,    0, 'a', 'b', 2, 0, 0, 0};
    ASSERT_EQ(message.GetUsedSize(), int32_t(sizeof expected));
    for (size_t i = 0; i < sizeof expected; ++i) EXPECT_EQ(message.GetByte(int32_t(i)), expected[i]) << i;
}

TEST(Family, NotificationsReachTheirListenersUntilTheyAreCleared) {
    Families::LoginProtocol<ClientSide> login;
    std::string heard;
    // The handles are kept until the end of the test, so the silence after clearing can't come
    // from a listener that went out of scope.
    const auto first =
        login.OnBeginSyncDataNotification.Add([&](int64_t id) { heard += "a" + std::to_string(id); });
    const auto second =
        login.OnBeginSyncDataNotification.Add([&](int64_t id) { heard += "b" + std::to_string(id); });
    const uint32_t function = FunctionId("BeginSyncData", "_Notification");
    // A notification answers no request, so null stands in place of the request number.
    Deliver(login, Encode(function, nullptr, int64_t(7), int32_t(0)));
    EXPECT_EQ(heard, "a7b7") << "and what follows the last field is ignored";
    login.ClearNotificationListener();
    // A known notification without listeners is no error: this must not throw.
    Deliver(login, Encode(function, nullptr, int64_t(8)));
    EXPECT_EQ(heard, "a7b7");
}

TEST(Family, WhatIsUnknownOrCutShortIsToldAndThrown) {
    const LogLines log;
    Families::FollowProtocol<ClientSide> follow;
    std::string unknown;
    follow.OnUnknownMessage.Add([&](const std::string& id) { unknown = id; }).Forever();
    // This number is CharacterList_Response, which belongs to Login, so Follow doesn't know it.
    EXPECT_THROW(Deliver(follow, Encode(4090017910u, nullptr)),
                 ixengine::network::UnknownProcedureCallException);
    EXPECT_EQ(unknown, "4090017910");

    Families::LoginProtocol<ClientSide> login;
    login.OnUnknownMessage.Add([&](const std::string& id) { unknown = id; }).Forever();
    const uint32_t list = FunctionId("CharacterList", "_Response");
    const int64_t id = 1;
    // The same number is known to Login, but neither a negative count nor one far beyond the
    // remaining bytes can be read. The event is raised here too, and the text is emptied first so
    // that each round has to set it anew.
    for (const int32_t count : {-1, 0x7FFFFFFF}) {
        unknown.clear();
        EXPECT_THROW(Deliver(login, Encode(list, &id, int32_t(0), count)),
                     ixengine::network::IProtocolParseFailedException);
        EXPECT_EQ(unknown, "4090017910");
    }
    // Only the beginning is compared, because the second bad count may add to the log after these
    // lines.
    EXPECT_THAT(log.Text(),
                testing::StartsWith("Follow has no message 4090017910\nMessage 4090017910 of Login "
                                    "can't be read: CharacterList_Response\n"));
}

TEST(Family, SendingBeforeAnyConnectionThrows) {
    Families::SystemProtocol<ClientSide> system;
    // The request fails at once in the caller's hands; it is not kept until there is a connection.
    EXPECT_THROW(system.SendGetServerTimeRequest([](uint64_t) {}), Platform::NullReference);
}
