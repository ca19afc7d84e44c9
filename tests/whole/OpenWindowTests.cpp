#include <gmock/gmock.h>
#include <set>

#include "server/field/Realm.h"
#include "server/people/Rooms.h"
#include "tests/features/social/SocialTest.h"

// A window or list that stands open asks the servers nothing by itself: they tell what there is to tell.
namespace {

using namespace Fingers;

struct Window {
    const char* Name;
    // What is tapped in the town to open it.
    std::vector<const char*> Taps;
};

const Window Windows[] = {
    {"Friends", {"FriendTab"}},
    {"Neighbours", {"FriendTab", "AreaChoice"}},
    {"Profile", {"FriendTab", "Follows/トーマ"}},
    {"Channels", {"ChannelButton"}},
    {"PartyOfAnother", {"FriendTab", "Follows/トーマ", "JoinButton"}},
    {"PartyOffers", {"TalkTab", "PartyChannel"}},
    {"PartyInvitations", {"TalkTab", "PartyChannel", "OffersPage/InvitationsButton"}},
    {"DirectTalks", {"TalkTab", "DirectChannel"}},
    {"QuestMap", {"QuestBoardButton", "QuestBanner_2"}},
    {"Group", {"TalkTab", "GroupChannel", "GroupsPage/釣り同好会", "GroupPage/DescriptionButton"}},
    {"GroupInvitations", {"TalkTab", "GroupChannel", "GroupsPage/InvitationsButton"}},
};

// The player follows トーマ, whose party is open to all, and shares a group with him.
class LeftOpen : public SocialTest, public testing::WithParamInterface<Window> {};

TEST_P(LeftOpen, AsksNothingForAMinute) {
    using namespace Types;
    RestartGame();
    Server::Hero& hero = Platform::Need(servers->Realm.Find(me));
    ASSERT_TRUE(hero.Change([&] { hero.Character.Follows = {toma->Id}; }));
    ASSERT_TRUE(servers->Rooms.Change([&] {
        servers->Rooms.Add(
            {.Category = ChatCategory::Group, .Name = "釣り同好会", .IconId = 1, .Members = {me, toma->Id}});
    }));
    toma->PartyGroup.SendPartyGroupCreateRequest("朝の探検隊", "", 1, {},
                                                 PartyGroupRecruitmentState::DirectJoin);
    Enter();
    servers->Stage.MarkCleared(me, {201});
    for (const char* what : GetParam().Taps) Tap(what);
    Wait(15);
    std::multiset<std::string> asked;
    servers->Troubles.OnAsked = [&](std::string_view place) {
        // By which the game sets its clock.
        if (place != "System.GetServerTime") asked.emplace(place);
    };
    Wait(60);
    EXPECT_THAT(asked, testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(Window, LeftOpen, testing::ValuesIn(Windows),
                         [](const auto& info) { return std::string(info.param.Name); });

}
