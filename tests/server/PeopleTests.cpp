#include "network/http/GroupsEndpoints.h"
#include "network/http/ProfilesEndpoints.h"
#include "platform/frame/Clock.h"
#include "tests/server/Guest.h"

using namespace Network;
using namespace Types;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;

namespace {

constexpr ChatMessageType Message = ChatMessageType::Message;

std::string Saying(const std::string& text) { return R"({"message":")" + text + R"("})"; }

class ServersPeople : public GuestTest {
  protected:
    ServersPeople() { lina.Heard(); }

    static int64_t FoundParty(Guest& guest, std::vector<int64_t> invited,
                              PartyGroupRecruitmentState state = {}) {
        return std::get<1>(guest.PartyGroup.SendPartyGroupCreateRequest("討伐隊", "", 1, invited, state))
            .value()
            .Id;
    }

    Guest& lina = Enter();
    Guest& toma = Enter("トマ");
};

}

TEST_F(ServersPeople, APostIsCheckedMaskedAndToldToItsSenderToo) {
    const struct {
        ChatMessageType type;
        std::string json;
        ChatResult result;
    } cases[] = {{ChatMessageType::SystemMessage, Saying("お知らせ"), ChatResult::InvalidState},
                 {Message, "{", ChatResult::InvalidState},
                 {Message, R"({"message":7})", ChatResult::InvalidState},
                 {ChatMessageType::Stamp, Saying("やあ"), ChatResult::InvalidState},
                 {Message, Saying(std::string(101, 'a')), ChatResult::TooLong}};
    for (const auto& c : cases) EXPECT_EQ(lina.Chat.SendAreaChatRequest(c.type, c.json), c.result) << c.json;
    EXPECT_EQ(toma.Heard(), "");

    lina.Chat.SendAreaChatRequest(Message, Saying("ばかだなあ"));
    EXPECT_THAT(lina.Heard(), EndsWith("answer AreaChat"));
    const ChatMessage& post = toma.Chat.OnAreaChatNotification.Last();
    EXPECT_EQ(post.MessageJson, Saying("**だなあ"));
    EXPECT_EQ(post.CharacterName, "リナ");
    EXPECT_EQ(lina.Chat.SendAreaChatRequest(ChatMessageType::Stamp, R"({"stamp_package":0,"stamp_id":1})"),
              ChatResult::Success);

    EXPECT_EQ(lina.WorldChat.SendWorldChatRequest(Message, Saying("やあ")), ChatResult::Success);
    EXPECT_EQ(lina.RecruitmentChat.SendRecruitmentChatRequest(Message, Saying("募集"), {}),
              ChatResult::WorldChatTimeRestricted);
    Platform::Clock::SetUtcMilliseconds(Server::Now() + 178'000);
    toma.Heard();
    EXPECT_EQ(lina.RecruitmentChat.SendRecruitmentChatRequest(Message, Saying("募集"), {}),
              ChatResult::Success);
    EXPECT_EQ(toma.Heard(), "RecruitmentChat");
}

TEST_F(ServersPeople, NamesAreCheckedAndPostsOnlyMasked) {
    using enum SystemWordCheckResultCode;
    const std::pair<const char*, SystemWordCheckResultCode> cases[] = {{"リナ", Ok},
                                                                       {"　 ", WhiteSpace},
                                                                       {"<b>", IllegalCharacters},
                                                                       {"リナ😀", IllegalCharacters},
                                                                       {"𠮷野", Ok},
                                                                       {"リナ❤️", Ok},
                                                                       {"あほう", NgWord},
                                                                       {"\u200d\u200d", WhiteSpace},
                                                                       {"リ\u200dナ", IllegalCharacters},
                                                                       {"⸻⸻", IllegalCharacters}};
    for (const auto& [name, result] : cases)
        EXPECT_EQ(std::get<0>(lina.System.SendWordCheckRequest(name, SystemWordCheckCategory::Name)), result)
            << name;
    // A party may have a blank in its name, a new character not.
    servers->SkipsTutorial = false;
    Guest& noe = Enter("ノエ");
    for (const auto& [guest, result] : {std::pair(&lina, Ok), {&noe, WhiteSpace}})
        EXPECT_EQ(std::get<0>(guest->System.SendWordCheckRequest("ノ エ", SystemWordCheckCategory::Name)),
                  result);
    // Not where only the letters are the same.
    for (const auto& [said, shown] : {std::pair("あほう", "**う"),
                                      {"このばか。はじめたばかりなのに", "この**。はじめたばかりなのに"},
                                      {"じゃあほかの海でバカンス", "じゃあほかの海でバカンス"},
                                      {"あほんと？やばかったね", "あほんと？やばかったね"}})
        EXPECT_EQ(lina.System.SendWordCheckRequest(said, SystemWordCheckCategory::Post),
                  std::tuple(Ok, shown));
    const auto party = std::get<1>(lina.PartyGroup.SendPartyGroupCreateRequest("討伐隊2️⃣❤️", "❤️", 1, {}, {}));
    EXPECT_EQ(party.value().Name, "討伐隊2❤") << "as any other heart looks in a name";
}

TEST_F(ServersPeople, TwoWriteToEachOtherAndNobodyElseReadsAlong) {
    Guest& noe = Enter("ノエ");
    EXPECT_EQ(lina.Chat.SendDirectChatCreateRequest(lina.Id), ChatDirectCreateResultCode::Failure);
    for (int i = 0; i < 2; ++i) lina.Chat.SendDirectChatCreateRequest(toma.Id);
    toma.Heard();
    ASSERT_EQ(toma.DirectChat.OnDirectChatCreateNotification.All.size(), 2u) << "also when the room exists";
    const auto [other, room] = toma.DirectChat.OnDirectChatCreateNotification.All[1];
    EXPECT_EQ(other, lina.Id);
    EXPECT_EQ(room.Name, "リナ");

    lina.DirectChat.SendDirectChatRequest(room.Id, Message, Saying("ひみつ"));
    EXPECT_EQ(noe.DirectChat.SendDirectChatRequest(room.Id, Message, Saying("やあ")),
              ChatResult::InvalidState);
    EXPECT_TRUE(std::get<1>(noe.DirectChat.SendDirectChatHistoryRequest(room.Id)).empty());
    EXPECT_EQ(toma.Heard(), "DirectChat");

    Restart();
    Guest& back = Enter("トマ");
    const auto rooms = *back.Get<ChatDirectList>({back.Id}).ChatRooms;
    ASSERT_EQ(rooms.size(), 1u);
    EXPECT_EQ(rooms[0].LastMessage, "ひみつ");

    // The clock was wrong, and is set right.
    Restart();
    Platform::Clock::SetUtcMilliseconds(*rooms[0].LastMessagedAt - 86'400'000);
    Guest& later = Enter("トマ");
    later.Chat.SendAreaChatRequest(Message, Saying("やあ"));
    EXPECT_LT(later.Chat.OnAreaChatNotification.Last().MessagedAt, *rooms[0].LastMessagedAt);
    later.DirectChat.SendDirectChatRequest(room.Id, Message, Saying("なに？"));
    EXPECT_GT(later.DirectChat.OnDirectChatNotification.Last<1>().MessagedAt, *rooms[0].LastMessagedAt);
}

TEST_F(ServersPeople, ARoomKeepsItsLastHundredPostsInARisingOrder) {
    const int64_t talker = Stage().AddPlayer("ノエ", 1);
    for (int i = 0; i <= 100; ++i) Stage().WriteTo(talker, lina.Id, std::to_string(i));
    lina.Heard();
    const auto [hasDropped, posts] =
        lina.DirectChat.SendDirectChatHistoryRequest(lina.DirectChat.OnDirectChatNotification.Last());
    EXPECT_TRUE(hasDropped);
    ASSERT_EQ(posts.size(), 100u);
    EXPECT_EQ(posts[0].MessageJson, Saying("1"));
    EXPECT_LT(posts[0].MessagedAt, posts[1].MessagedAt);
}

TEST_F(ServersPeople, APartyIsFoundedJoinedKeptOverARestartAndLeft) {
    using enum PartyGroupInvitationAcceptResultCode;
    const auto [result, party, failed] =
        lina.PartyGroup.SendPartyGroupCreateRequest("討伐隊", "よろしく", 1, {toma.Id, 4711}, {});
    EXPECT_THAT(failed, ElementsAre(4711));
    EXPECT_EQ(lina.Heard(), "answer PartyGroupMembers");
    EXPECT_EQ(toma.Heard(), "PartyGroupInvite");
    const int64_t id = party.value().Id, linaId = lina.Id;
    EXPECT_EQ(std::get<0>(toma.PartyGroup.SendPartyGroupJoinRequest(id)),
              PartyGroupJoinResultCode::NotAllowJoin);
    EXPECT_EQ(std::get<0>(toma.PartyGroup.SendPartyGroupUpdateRequest(id, "乗っ取り", {}, {}, {})),
              PartyGroupUpdateResultCode::Failure);
    EXPECT_EQ(toma.Get<PartyGroupInvitationList>({toma.Id}).PartyGroupInvitations->size(), 1u);
    EXPECT_EQ(std::get<0>(toma.PartyGroup.SendPartyGroupInvitationAcceptRequest(id)), Success);
    EXPECT_EQ(std::get<0>(toma.PartyGroup.SendPartyGroupInvitationAcceptRequest(id)), CharacterReachLimit)
        << "who has not heard the first answer";
    EXPECT_EQ(std::get<1>(toma.PartyGroup.SendPartyGroupUpdateRequest(id, "二人組", {}, {}, {}))->Comment,
              "よろしく");
    toma.PartyGroupChat.SendPartyGroupChatRequest(id, Message, Saying("やあ"));
    EXPECT_EQ(lina.Heard(), "PartyGroupChat PartyGroupMembers PartyGroupMembers PartyGroupChat")
        << "toma has joined, and renamed the party";

    Restart();
    Guest& back = Enter("トマ");
    EXPECT_THAT(back.PartyGroup.OnPartyGroupMembersNotification.Last<1>(), ElementsAre(linaId, back.Id));
    EXPECT_EQ(back.Get<ChatPartyGroupGet>({back.Id}).ChatRoom->Id, id);
    back.PartyGroup.SendPartyGroupLeaveRequest(id);
    EXPECT_TRUE(back.PartyGroup.OnPartyGroupMembersNotification.Last<1>().empty());
    EXPECT_FALSE(back.Get<PartyGroupGet>({back.Id}).PartyGroup);
    Enter().PartyGroup.SendPartyGroupLeaveRequest(id);
    EXPECT_FALSE(back.Get<PartyGroupDetailGet>({id}).PartyGroup) << "the last one ends it";
}

TEST_F(ServersPeople, NobodyIsInvitedIntoAFullParty) {
    const int64_t party = FoundParty(lina, {}, PartyGroupRecruitmentState::DirectJoin);
    for (const char* name : {"ノエ", "ミア", "レン", "ソラ"})
        EXPECT_EQ(std::get<0>(Enter(name).PartyGroup.SendPartyGroupJoinRequest(party)),
                  PartyGroupJoinResultCode::Success);
    EXPECT_THAT(std::get<1>(lina.PartyGroup.SendPartyGroupInviteRequest(party, {toma.Id})),
                ElementsAre(toma.Id));
}

TEST_F(ServersPeople, InvitationsToAPartyLapseAndThoseToAGroupWait) {
    const int64_t party = FoundParty(lina, {toma.Id}), tomaId = toma.Id;
    EXPECT_EQ(std::get<0>(lina.PartyGroup.SendPartyGroupCreateRequest("二つめ", "", 1, {}, {})),
              PartyGroupCreateResultCode::CharacterReachLimit);
    Leave("トマ");
    EXPECT_THAT(std::get<1>(lina.PartyGroup.SendPartyGroupInviteRequest(party, {tomaId})),
                ElementsAre(tomaId))
        << "offline";
    EXPECT_EQ(std::get<0>(lina.Group.SendGroupCreateRequest(std::string(17, 'a'), "", 1, {})),
              GroupCreateResultCode::NameTooLong);
    const int64_t group =
        std::get<1>(lina.Group.SendGroupCreateRequest("食べ歩き会", "", 1, {tomaId})).value().Id;

    Platform::Clock::SetUtcMilliseconds(Server::Now() + 31 * 60'000);
    Guest& back = Enter("トマ");
    EXPECT_EQ(std::get<0>(back.PartyGroup.SendPartyGroupInvitationAcceptRequest(party)),
              PartyGroupInvitationAcceptResultCode::Failure)
        << "the party is still there";
    EXPECT_EQ(back.Get<GroupInvitationList>({back.Id}).GroupInvitations->size(), 1u);
    EXPECT_EQ(std::get<1>(back.Group.SendGroupInvitationAcceptRequest(group)).value().NumberOfMembers, 2);
    back.GroupChat.SendGroupChatRequest(group, Message, Saying("やあ"));
    const auto said = std::get<1>(lina.GroupChat.SendGroupChatHistoryRequest(group));
    ASSERT_EQ(said.size(), 2u);
    EXPECT_EQ(said[0].MessageType, ChatMessageType::SystemMessage);
    EXPECT_LT(said[0].MessagedAt, said[1].MessagedAt);
}

TEST_F(ServersPeople, AGroupIsListedWithoutWhatABlockedMemberSays) {
    const int64_t group =
        std::get<1>(lina.Group.SendGroupCreateRequest("食べ歩き会", "", 1, {toma.Id})).value().Id;
    toma.Group.SendGroupInvitationAcceptRequest(group);
    toma.GroupChat.SendGroupChatRequest(group, Message, Saying("やあ"));
    const auto last = [&] { return lina.Get<ChatGroupList>({lina.Id}).ChatRooms->at(0).LastMessage; };
    EXPECT_EQ(last(), "やあ");
    lina.NgCharacter.SendCreateRequest(toma.Id);
    EXPECT_NE(last(), "やあ");
}

TEST_F(ServersPeople, ProfilesAreFoundFollowedAndBlocked) {
    EXPECT_THAT(toma.Recommended.OnRecommendedCharacterNotification.Last(),
                ElementsAre(testing::Field(&RecommendedCharacter::CharacterId, lina.Id)));
    using Updated = CharacterProfileAnswerUpdateResultCode;
    const ProfileAnswer answer{1, {{Server::Rows().ProfileAnswerTable->items.at(0).ID}}};
    EXPECT_EQ(std::get<0>(lina.CharacterProfile.SendAnswerUpdateRequest(toma.Id, "なりすまし", {})),
              Updated::Failure);
    EXPECT_EQ(std::get<0>(lina.CharacterProfile.SendAnswerUpdateRequest(lina.Id, std::string(51, 'a'), {})),
              Updated::CommentTooLong);
    lina.CharacterProfile.SendAnswerUpdateRequest(lina.Id, "はじめまして", {});
    EXPECT_EQ(std::get<1>(lina.CharacterProfile.SendAnswerUpdateRequest(lina.Id, {}, {answer})),
              "はじめまして");

    Stage().RaiseToLevel(lina.Id, 3);
    const auto profile = toma.Get<CharacterProfileGet>({toma.Id, lina.Id});
    EXPECT_TRUE(profile.IsLoggedIn);
    EXPECT_FALSE(profile.AcceptingQuest);
    EXPECT_EQ(profile.ProfileAnswers->size(), 1u);
    EXPECT_EQ(toma.Get<RankingCharacterGet>({toma.Id, CharacterRankingKind::DailyOverallPower}).Ranking->Rank,
              2);
    std::string code = profile.SearchCode;
    for (const size_t at : {9, 5, 1}) code.insert(at, "-");
    EXPECT_EQ(toma.Get<CharacterSearch>({code}).SimpleProfile->CharacterId, lina.Id);
    EXPECT_FALSE(toma.Get<CharacterSearch>({"0-0000-0000-0000"}).SimpleProfile);

    EXPECT_NE(toma.Follow.SendCreateRequest(toma.Id), 0);
    toma.Follow.SendCreateRequest(lina.Id);
    EXPECT_THAT(toma.Heard(), EndsWith("answer RecommendedCharacterAssort"));
    EXPECT_THAT(*toma.Get<CharacterFollowingList>({toma.Id}).CharacterIds, ElementsAre(lina.Id));
    toma.NgCharacter.SendCreateRequest(lina.Id);
    EXPECT_THAT(toma.Heard(), EndsWith("answer RecommendedCharacterAssort"));
    EXPECT_TRUE(toma.Kept().Follows.empty());
    EXPECT_EQ(lina.Chat.SendDirectChatCreateRequest(toma.Id), ChatDirectCreateResultCode::Failure);
    FoundParty(lina, {toma.Id});
    EXPECT_THAT(toma.Heard(), testing::Not(HasSubstr("PartyGroupInvite")));
    toma.NgCharacter.SendDeleteRequest({lina.Id});
    EXPECT_EQ(toma.Heard(), "answer RecommendedCharacterAssort");
    EXPECT_EQ(
        toma.Recommended.OnRecommendedCharacterAssortNotification.Last().at(0).AddCharacter->CharacterId,
        lina.Id)
        << "again";

    toma.Notification.SendNotificationSettingUpdateRequest(
        {{NotificationSettingCategory::GroupChatInGame, false}});
    const auto settings = *toma.Get<NotificationSettingList>({toma.Id}).NotificationSettings;
    EXPECT_EQ(std::ranges::count(settings, true, &NotificationSetting::CanReceive), 4);
}

TEST_F(ServersPeople, WhoIsStillChoosingHisNameIsListedNowhere) {
    servers->SkipsTutorial = false;
    Guest& novice = LogIn("冒険者");
    Guest& noe = Enter("ノエ");
    const auto idsIn = [](const auto& list) {
        std::vector<int64_t> ids;
        for (const auto& it : list) ids.push_back(it.CharacterId);
        return ids;
    };
    const auto others = testing::UnorderedElementsAre(lina.Id, toma.Id);
    EXPECT_THAT(idsIn(noe.Recommended.OnRecommendedCharacterNotification.Last()), others);
    const auto ranking = noe.Get<RankingCharacterGet>({noe.Id, CharacterRankingKind::DailyOverallPower});
    EXPECT_THAT(idsIn(*ranking.Leaderboard), others);
    EXPECT_FALSE(toma.Get<CharacterProfileGet>({toma.Id, novice.Id}).OverallPowerRanking->Rank);

    lina.Follow.SendCreateRequest(novice.Id);
    lina.Heard();
    toma.Heard();
    novice.Tutorial.SendTutorialProgressUpdateRequest(TutorialProgress::Completed);
    EXPECT_EQ(toma.Heard(), "RecommendedCharacterAssort");
    EXPECT_EQ(toma.Recommended.OnRecommendedCharacterAssortNotification.Last()[0].AddCharacter->CharacterId,
              novice.Id);
    EXPECT_EQ(lina.Heard(), "") << "she follows him already";
}

TEST_F(ServersPeople, TheResidentsGreetOnceAnswerAndKeepCompany) {
    Stage().BringResidents();
    Guest& noe = Enter("ノエ");
    EXPECT_EQ(noe.Teleport.OnAppearPlayerNotification.All.size(), 4u) << "the third is in channel 2";
    Wire::Pass(2.5);
    EXPECT_THAT(noe.Heard(),
                testing::AllOf(HasSubstr("DirectChatCreate DirectChat"), HasSubstr("GroupInvite"),
                               HasSubstr("PartyGroupInvite"), HasSubstr("RecruitmentChat")));
    noe.DirectChat.SendDirectChatRequest(noe.DirectChat.OnDirectChatNotification.Last(), Message,
                                         Saying("やあ"));
    noe.Chat.SendAreaChatRequest(Message, Saying("やあ"));
    Wire::Pass(7);
    EXPECT_EQ(noe.DirectChat.OnDirectChatNotification.All.size(), 3u);
    EXPECT_EQ(noe.Chat.OnAreaChatNotification.Last().CharacterId, noe.Id) << "players talk in peace";

    const int64_t party = FoundParty(noe, {901, 902, 903});
    const int64_t group =
        std::get<1>(noe.Group.SendGroupCreateRequest("会", "", 1, {901, 902, 903})).value().Id;
    const int64_t hosts = noe.Get<GroupInvitationList>({noe.Id}).GroupInvitations->at(0).Group.Id;
    noe.Group.SendGroupInvitationAcceptRequest(hosts);
    Wire::Pass(2.5);
    EXPECT_THAT(noe.PartyGroup.OnPartyGroupMembersNotification.Last<1>(), ElementsAre(noe.Id, 901, 902));
    EXPECT_EQ(noe.PartyGroupChat.OnPartyGroupChatNotification.Last<1>().CharacterId, 902)
        << "each says that he stays";
    noe.PartyGroup.SendPartyGroupLeaveRequest(party);
    for (const int64_t id : {group, hosts}) noe.Group.SendGroupLeaveRequest(id);
    Wire::Pass(2.5);
    EXPECT_FALSE(noe.Get<GroupGet>({group}).Group);
    EXPECT_TRUE(noe.Get<GroupGet>({hosts}).Group) << "the host keeps his own";
    EXPECT_FALSE(noe.Get<PartyGroupDetailGet>({party}).PartyGroup);
    const int64_t theirs = noe.Get<PartyGroupGet>({903}).PartyGroup->Id;
    EXPECT_EQ(std::get<0>(noe.PartyGroup.SendPartyGroupJoinRequest(theirs)),
              PartyGroupJoinResultCode::Success);

    Restart();
    Stage().BringResidents();
    Guest& back = Enter("ノエ");
    Wire::Pass(3);
    EXPECT_THAT(back.Heard(), testing::AllOf(HasSubstr("RecruitmentChat"), Not(HasSubstr("DirectChat"))));
    EXPECT_THAT(back.PartyGroup.OnPartyGroupMembersNotification.Last<1>(), ElementsAre(903, back.Id));

    back.Chat.SendAreaChatRequest(Message, Saying("だれかいる？"));
    Wire::Pass(2.5);
    EXPECT_EQ(back.Chat.OnAreaChatNotification.Last().CharacterId, 901);

    back.Heard();
    Guest& haru = Enter("ハル");
    Wire::Pass(3);
    EXPECT_THAT(haru.Heard(), HasSubstr("RecruitmentChat"));
    EXPECT_THAT(back.Heard(), Not(HasSubstr("RecruitmentChat"))) << "he has heard the call";
    const auto calledAt = [](const Guest& guest) {
        return guest.RecruitmentChat.OnRecruitmentChatNotification.Last()[0].ChatMessage.MessagedAt / 1000;
    };
    EXPECT_EQ(calledAt(haru), calledAt(back)) << "it was the same call";

    for (int seconds = 0; seconds < 20 * 60; seconds += 5) {
        Platform::Clock::PassRealTime(5);
        Wire::Pass(0.1);
    }
    EXPECT_THAT(back.Heard(), HasSubstr("RecruitmentChat")) << "the first call is soon forgotten";
}
