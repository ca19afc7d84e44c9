/*
 * Checks what becomes of invitations and calls for help when the party or group behind them
 * changes in the meantime. The fixture's helpers have トーマ found a party and invite the player, and
 * the tests then edit the server's room directly, behind the game's back, before the next tap.
 * What the player is told is checked by the number of a notice or dialog, and by the row leaving
 * the list. The later tests turn to calls for help, where the room is laid down before the player
 * enters.
 */
#include "features/quest/information/QuestReinforcementView.h"
#include "features/social/DescriptionOrders.h"
#include "server/people/Rooms.h"
#include "tests/features/social/SocialTest.h"
#include "tests/whole/Tour.h"
#include "ui/framework/overlays/UIBlocker.h"
#include "ui/framework/windows/OpenWindow.h"

using namespace Fingers;
using namespace Tovanel::UI;
using namespace Types;

namespace {

class Invitations : public SocialTest {
  protected:
    // Holds the party's name, so it must stay the same as the name that BeInvited founds the party
    // with.
    static constexpr const char* Row = "ReceivedPartyInvitation/朝の探検隊";

    // Looked up anew on each call, since parties are dissolved and founded again within one test.
    // Gives the server's own room, so what is assigned to it counts at once; トーマ must be in a
    // party.
    Server::Room& Party() { return Need(servers->Rooms.PartyOf(toma->Id)); }
    // Five members leave no place. The ids 1 and 2 only fill seats.
    void FillParty() { Party().Members = {toma->Id, Mina, Goro, 1, 2}; }

    // To a party of トーマ alone.
    void BeInvited() {
        // A party left over from an earlier step is used again. It may have been filled since, so
        // its members are set back to トーマ alone before he invites.
        if (!servers->Rooms.PartyOf(toma->Id))
            toma->PartyGroup.SendPartyGroupCreateRequest("朝の探検隊", "", 1, {}, {});
        Party().Members = {toma->Id};
        toma->PartyGroup.SendPartyGroupInviteRequest(Party().Id, {me});
        Tap("OffersPage/InvitationsButton");
        PlaceOf(Row);
    }

    // Each ends the one before.
    void AcceptQuest() {
        servers->Stage.StartQuest(me, 202);
        // Two waits, as the text is not there yet right after the start: waiting only for its
        // absence would be over before it had appeared.
        HurryUntil([] { return Shows("クエスト開始！"); }, "the quest");
        HurryUntil([] { return !Shows("クエスト開始！"); }, "its play");
    }
    void CallForHelp() {
        AcceptQuest();
        Tap("InformationButton");
        Tap("DecideButton");
        Tap("YesButton");
    }
};

TOUR(Invitations, WhatHasFilledUpGoneOrLapsedSinceTheInvitationSaysSo) {
    constexpr int32_t Withdrawn = 131010510;
    Tap("TalkTab");
    Tap("PartyChannel");

    BeInvited();
    // Filled after the invitation has been listed, so the game learns of it only by the tap on the
    // row.
    FillParty();
    Tap(Row);
    WaitFor("Dialog");
    Wait(1);
    EXPECT_EQ(UIBlocker::Get()->Object().Parent()->Name(), "Dialog") << "not the party's window below it";
    NotePicture("invitation: the party is full");
    Answer(131010030, "OK");
    WaitForNotice(Withdrawn);
    WaitUntilGone(Row);
    NotePicture("invitation: withdrawn");
    Close("ReceivedPartyInvitation");

    // The list is late, but not without what is known.
    BeInvited();
    // The new list is late by 8 but the row must go within 2, so the game has to remove what was
    // rejected by itself.
    servers->Tell("/party_group/invitation late 8");
    Tap(Row);
    Tap("RejectButton");
    WaitUntilGone(Row, 2);
    servers->Forget();
    Close("ReceivedPartyInvitation");

    BeInvited();
    Close("ReceivedPartyInvitation");
    // Moves the invitation back by 1,800,000, thirty minutes in milliseconds, while the list is
    // closed. Opening the list again must find it lapsed.
    Party().Invitations.at(0).RequestedAt -= 30 * 60'000;
    Tap("OffersPage/InvitationsButton");
    WaitForNotice(Withdrawn);
    WaitUntilGone(Row);
    Close("ReceivedPartyInvitation");

    // While its description is read; the button can be tried again.
    BeInvited();
    Tap(Row);
    PlaceOf("AcceptButton");
    FillParty();
    Tap("AcceptButton");
    WaitForNotice(131010302);
    // Back to トーマ alone, so that his leaving empties the party. The same button then meets a party
    // that is gone instead of a full one, hence the other number.
    Party().Members = {toma->Id};
    toma->PartyGroup.SendPartyGroupLeaveRequest(Party().Id);
    Tap("AcceptButton");
    WaitForNotice(131010303);
    Close("PartyDescription");
    WaitUntilGone(Row);
    Close("ReceivedPartyInvitation");
    EXPECT_FALSE(servers->Rooms.PartyOf(me));

    // An offer whose party takes nobody any more.
    toma->PartyGroup.SendPartyGroupCreateRequest("朝の探検隊", "", 1, {}, PartyGroupRecruitmentState::None);
    // The order still says that anybody may join while the room on the server says None, as with
    // an offer that was sent before the change.
    ShowWindow("PartyDescriptionUI", nullptr,
               PartyDescriptionOrder{Party().Id, {}, PartyGroupRecruitmentState::DirectJoin});
    WaitForNotice(131010304);

    toma->Group.SendGroupCreateRequest("釣り同好会", "", 2, {me});
    Tap("GroupChannel");
    Tap("GroupsPage/InvitationsButton");
    PlaceOf("ReceivedGroupInvitation/釣り同好会");
    NotePicture("invitation: to a group");
    // Nobody but トーマ has joined the group, so his leaving ends it while the invitation is on
    // screen.
    toma->Group.SendGroupLeaveRequest(servers->Rooms.Of(ChatCategory::Group, toma->Id).at(0)->Id);
    Tap("ReceivedGroupInvitation/釣り同好会");
    WaitForNotice(130011300);
    WaitUntilGone("ReceivedGroupInvitation/釣り同好会");
    Close("ReceivedGroupInvitation");
}

// The mark depends on トーマ having the quest: it shows after his call and must be gone once he has
// lost the quest and the map is opened again.
TEST_F(Invitations, TheMapMarksWhereSomebodyCallsForHelp) {
    constexpr const char* Mark = "QuestMapNode_202/仲間募集中";
    servers->Stage.MarkCleared(me, {201});
    servers->Stage.StartQuest(toma->Id, 202);
    toma->Arrive();
    toma->RecruitmentChat.SendRecruitmentChatRequest(ChatMessageType::Message, R"({"message":"募集"})", {});
    Tap("QuestBoardButton");
    Tap("QuestBanner_2");
    WaitFor(Mark);
    servers->Stage.LoseQuest(toma->Id);
    Tap("ReturnButtonParent");
    Tap("QuestBanner_2");
    // The node is asked for first, so that the missing mark is not merely a map that has not
    // appeared yet.
    PlaceOf("QuestMapNode_202");
    EXPECT_FALSE(Shows(Mark));
}

TEST_F(Invitations, ACallForHelpOffersNoPlaceInAFullParty) {
    RestartGame();
    // The room is added between the restart and Enter, so the player comes into the game as a
    // member of a full party.
    ASSERT_TRUE(servers->Rooms.Change([&] {
        servers->Rooms.Add({.Category = ChatCategory::PartyGroup,
                            .Name = "朝の探検隊",
                            .IconId = 1,
                            .Members = {me, toma->Id, Mina, Goro, 1}});
    }));
    Enter();
    CallForHelp();
    const auto& calls = toma->RecruitmentChat.OnRecruitmentChatNotification;
    // The list is empty until the first call arrives, so that is tested before Last is read.
    HurryUntil([&] { return !calls.All.empty() && calls.Last()[0].ChatMessage.CharacterId == me; },
               "the call");
    EXPECT_EQ(calls.Last()[0].RecruitmentState, PartyGroupRecruitmentState::None);
}

// It would bear the last quest's name, here that of a week's.
TEST_F(Invitations, ACallForHelpNamesThePartyOfTheLastOneAnew) {
    using Call = QuestReinforcementView;
    // Quest 2011 only lends its name and comment to the party; the call below is for quest 202,
    // and both texts have to change.
    const QuestRow& drawn = *Data::Master().QuestTable->Find(2011);
    const QuestGroupRow& chapter = *Data::Master().ExcelQuestGroupTable->Find(20);
    const Server::Room founded{.Category = ChatCategory::PartyGroup,
                               .Name = Call::PartyName(drawn, chapter),
                               .Comment = Call::PartyComment(drawn),
                               .IconId = 1,
                               .Members = {me}};
    RestartGame();
    ASSERT_TRUE(servers->Rooms.Change([&] { servers->Rooms.Add(founded); }));
    Enter();
    CallForHelp();
    // A lambda, so that each poll reads the room as it is then.
    const auto party = [&]() -> const Server::Room& { return Need(servers->Rooms.PartyOf(me)); };
    HurryUntil([&] { return party().Comment == "スライムを倒す"; }, "the call");
    EXPECT_NE(party().Name, founded.Name);

    // Starting the quest again ends the running one that the call was for, and the party must
    // outlive it.
    AcceptQuest();
    Wait(2);
    EXPECT_TRUE(servers->Rooms.PartyOf(me)) << "it stays after its quest";
}

}
