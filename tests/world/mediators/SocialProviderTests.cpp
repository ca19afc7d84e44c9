/*
 * Checks how talk, friendship, party and profile providers turn what the servers send into events
 * and answers. Tests either push notifications and count what a Heard has collected, or script a
 * response and read it through AnswerTo. Sending returns only after both links have settled, so
 * counts can be compared right away. Much of the interest lies in edge cases: new links,
 * unreadable messages, empty lists and absent records.
 */
#include "network/http/GroupsEndpoints.h"
#include "network/http/ProfilesEndpoints.h"
#include "network/tcp/ChatsFamilies.h"
#include "network/tcp/SocialFamilies.h"
#include "tests/world/mediators/ScriptedServers.h"
#include "world/mediators/social/CharacterProfileMediator.h"
#include "world/mediators/social/FriendshipMediator.h"
#include "world/mediators/social/PartyMediator.h"
#include "world/mediators/talk/ChatSubstance.h"
#include "world/mediators/talk/DirectTalkMediator.h"
#include "world/mediators/talk/GroupTalkMediator.h"
#include "world/mediators/talk/PartyTalkMediator.h"
#include "world/mediators/talk/PublicTalkMediator.h"

using namespace Types;
using namespace World;

namespace {

using SocialProviders = ScriptedServers;

ChatMessage Said(const std::string& words) {
    return {.CharacterId = 8, .MessageJson = Payload::CreateMessageJson(words)};
}

}

// A provider has to listen again on every new chat link, but not twice on the same one. Counts
// that rise from 1 to 2 after the second ConnectChat show both: a lost subscription would leave 1,
// a doubled one would give 3.
TEST_F(SocialProviders, TalkIsHeardOnceAfterEveryNewLink) {
    auto& everybody = Join<PublicTalkMediator>();
    const Heard world(everybody.NotifyWorldTalk);
    const Heard area(everybody.NotifyAreaTalk);
    const Heard party(Join<PartyTalkMediator>().NotifyPartyTalk);
    // Says one thing in each of the three places and returns the totals so far. World and party
    // talk come over the chat link, area talk over the game link, which is not renewed here.
    const auto talk = [&] {
        SendOnChat(servers->Chat.WorldChat->OnWorldChatNotification, {Said("やあ")});
        SendOnChat(servers->Chat.PartyGroupChat->OnPartyGroupChatNotification, 5, Said("いこう"));
        Send(game.Chat->OnAreaChatNotification, Said("こんにちは"));
        return std::tuple(world.size(), party.size(), area.size());
    };
    EXPECT_EQ(talk(), std::tuple(1u, 1u, 1u));
    ConnectChat();
    EXPECT_EQ(talk(), std::tuple(2u, 2u, 2u));
    // With the providers gone, neither the new chat link nor the old game link may raise anything,
    // so the totals stay at 2.
    EndProviders();
    ConnectChat();
    EXPECT_EQ(talk(), std::tuple(2u, 2u, 2u));

    // Party talk is raised with several values, so Heard keeps tuples; the second is the line. The
    // 5 it was sent with must turn up in its TalkValue.
    const ChatSubstance& line = std::get<1>(party[0]);
    EXPECT_EQ(line.TalkValue, (TalkValue{TalkType::Party, 5}));
    EXPECT_EQ(line.Message.message, "いこう");
}

TEST_F(SocialProviders, AMessageThatCannotBeReadSpoilsNoHistory) {
    using enum ChatSubstanceType;
    const auto sent = [](ChatMessageType type, const char* json) {
        return ChatMessage{.MessageType = type, .MessageJson = json};
    };
    servers->Chat.GroupChat->SendGroupChatHistoryRequest.Handler = [&](auto&, int64_t, bool& more,
                                                                       auto& messages) {
        more = true;
        // Between two good messages stand three bad ones: text that isn't JSON, a stamp id of the
        // wrong type and an unknown message type.
        messages = {sent(ChatMessageType::SystemMessage, R"({"message":"ようこそ"})"),
                    sent(ChatMessageType::Message, "[[["),
                    sent(ChatMessageType::Stamp, R"({"stamp_id":"x"})"), sent(ChatMessageType(9), "{}"),
                    sent(ChatMessageType::Stamp, R"({"stamp_package":0,"stamp_id":12})")};
    };
    const auto [more, lines] = *AnswerTo(Join<GroupTalkMediator>().RequestGroupTalkHistory, 5);
    EXPECT_TRUE(more);
    std::vector<ChatSubstanceType> types;
    for (const ChatSubstance& line : lines) types.push_back(line.Type);
    // Bad messages keep their place, so the list still has five lines. Those of a known type keep
    // it; only type 9 becomes None and is logged.
    ASSERT_EQ(types, (std::vector{SystemMessage, Message, Stamp, None, Stamp}));
    EXPECT_EQ(std::tie(lines[0].CharacterId, lines[0].Message.message), std::tuple(-1, "ようこそ"));
    // Writing the stamp id out again must give the JSON that came in.
    EXPECT_EQ(Payload::CreateStampJson(lines[4].Stamp.stamp_id), R"({"stamp_package":0,"stamp_id":12})");
    EXPECT_LOGGED("unknown type : 9");
}

// The reason is the answer itself, a ChatResult, so the asker needs no failure callback to learn
// it: 4 reads as TooLong for direct chat, 3 as WorldChatTimeRestricted for world chat.
TEST_F(SocialProviders, ARefusedMessageIsAnsweredWithItsReason) {
    servers->Tell("DirectChat error 4\nWorldChat error 3");
    EXPECT_EQ(*AnswerTo(Join<DirectTalkMediator>().RequestDirectTalk, 5, ChatMessageType::Message, "{}"),
              ChatResult::TooLong);
    EXPECT_LOGGED("SendDirectChatRequest Failed : TooLong");
    EXPECT_EQ(*AnswerTo(Join<PublicTalkMediator>().RequestWorldTalk, ChatMessageType::Message, "{}"),
              ChatResult::WorldChatTimeRestricted);
}

TEST_F(SocialProviders, WhoIsInNoPartyHasNoRoom) {
    Serve<Network::PartyGroupGet>({});
    Serve<Network::ChatPartyGroupGet>({});
    auto& party = Join<PartyMediator>();
    // The dereference matters: an answer did arrive, and it is its content that is empty.
    EXPECT_FALSE(*AnswerTo(party.RequestPartyAffiliation, Me));
    EXPECT_TRUE(AnswerTo(party.RequestPartyTalkList, Me)->empty());
}

TEST_F(SocialProviders, AnEmptyBlockListCountsAndEmptyRecommendationsDoNot) {
    auto& friends = Join<FriendshipMediator>();
    const Heard blocked(friends.NotifyNgCharacterList);
    const Heard recommended(friends.NotifyRecommendedCharacter);
    // An empty block list is news, since it says that nobody is blocked, and so raises the event.
    // Of the two recommendations below, only the one with a character does.
    Send(game.NgCharacter->OnListNotification, {});
    Send(game.Recommended->OnRecommendedCharacterNotification, {});
    Send(game.Recommended->OnRecommendedCharacterNotification, {{.CharacterId = Other}});
    EXPECT_EQ(blocked.size(), 1u);
    EXPECT_EQ(recommended.size(), 1u);
}

TEST_F(SocialProviders, AProfileNamesTheQuestOnlyOfWhoIsOnOne) {
    Network::CharacterProfileGetResponseData sent{
        .Name = "ベニ",
        .Avatar = std::make_shared<Avatar>(Avatar{.MasterWeaponId = 101}),
        .UnitStatus = std::make_shared<UnitStatus>(UnitStatus{.Hp = 30, .DamageLimit = 999}),
        .CurrentJob = std::make_shared<Job>()};
    Serve<Network::CharacterProfileGet>(sent);
    auto& profiles = Join<CharacterProfileMediator>();
    EXPECT_FALSE(AnswerTo(profiles.RequestCharacterProfileGet, Me, Other)->AcceptingQuestMasterId);
    const CharacterProfile status = *AnswerTo(profiles.RequestCharacterProfile, Me, Other);
    // The response names no id, so the profile takes it from the question. The damage limit of 999
    // comes out as 100.
    EXPECT_EQ(std::tie(status.Id, status.Hp, status.MasterMainWeaponId, status.DamageLimit),
              std::tuple(Other, 30, 101, 100));

    sent.AcceptingQuest =
        std::make_shared<AcceptingQuest>(AcceptingQuest{.MasterQuestId = 3, .LottedMasterQuestId = 4});
    // Serving again replaces the earlier answer, as the response was packed when it was first
    // served and doesn't follow later changes to sent.
    Serve<Network::CharacterProfileGet>(sent);
    const auto onQuest = *AnswerTo(profiles.RequestCharacterProfileGet, Me, Other);
    EXPECT_EQ(std::tie(onQuest.AcceptingQuestMasterId, onQuest.LottedMasterQuestId), std::tuple(3, 4));
}
