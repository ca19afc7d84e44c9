/*
 * Plays the party and group windows with taps and typing, and checks both what is shown and what
 * the servers hold in their rooms. The other side of each story is トーマ, who founds, invites,
 * updates and leaves by sending requests himself. With Tell the servers are made to fail, answer
 * late or keep silent, and that lasts until Forget, so the order of the two around a tap matters.
 * Two plain tests at the start cover the rules for lapsed invitations and for notifications
 * without a window.
 */
#include "features/social/DescriptionOrders.h"
#include "features/social/circles/CircleSheet.h"
#include "features/social/circles/Circles.h"
#include "features/social/circles/InvitationRules.h"
#include "network/ServerTime.h"
#include "platform/frame/Clock.h"
#include "platform/scene/Search.h"
#include "platform/system/System.h"
#include "platform/window/Input.h"
#include "server/content/Menus.h"
#include "server/content/Rows.h"
#include "server/field/Realm.h"
#include "server/people/Chat.h"
#include "server/people/Rooms.h"
#include "tests/features/social/SocialTest.h"
#include "tests/whole/Tour.h"
#include "ui/framework/windows/OpenWindow.h"
#include "ui/widgets/UIButton.h"

using namespace Fingers;
using namespace Tovanel::UI;
using namespace Types;

namespace {

using Ids = std::vector<int64_t>;
using Circles = SocialTest;

// One millisecond beyond the 30 minutes, 1'800'001 in all. The clock jumps at once, but the game
// takes it up after the pause event, so the wait holds the test until the game's time has come
// within a second.
void LetInvitationsLapse() {
    Platform::Clock::SetUtcMilliseconds(Server::Now() + 30 * 60'000 + 1);
    Platform::System::OnPause.Raise(false);
    WaitUntil([] { return App::ServerNow() > Server::Now() - 1000; }, "the clock");
}

TEST(CircleRules, AnInvitationLapsesAfterHalfAnHourOrWhenThePartyIsFull) {
    using enum PartyGroupInvitationRejectReason;
    // The 7 is the time of the invitation, so what counts is the difference of the two times.
    // After 1'799'999 ms it still holds, at 1'800'000 it has expired, and if the party is full as
    // well, Expired goes before Full.
    const std::tuple<int64_t, int64_t, std::optional<PartyGroupInvitationRejectReason>> cases[] = {
        {1'799'999, 4, {}}, {1'800'000, 4, Expired}, {0, 5, Full}, {1'800'000, 5, Expired}};
    for (const auto& [age, members, reason] : cases)
        EXPECT_EQ(WhyLapsed({{.NumberOfMembers = members, .MaximumNumberOfMembers = 5}, 7}, 7 + age), reason);
}

TEST(CircleRules, OnlyARequestsOwnCodesHaveTheirNotification) {
    const int32_t create = PartyKind.FirstCreateFailure, join = PartyKind.FirstJoinFailure;
    EXPECT_EQ(NotificationOf(PartyGroupCreateResultCode::CommentTooLong, create), 131010005);
    // 1004 has a notification as a result of joining but none as a result of founding or
    // accepting, so the type of the code decides and not its number alone. INT32_MIN, which the
    // party cache gives for a failed first load, has none either.
    for (const int32_t code : {1004, -1, INT32_MIN})
        EXPECT_FALSE(NotificationOf(PartyGroupCreateResultCode(code), create));
    EXPECT_EQ(NotificationOf(PartyGroupJoinResultCode(1004), join), 131010304);
    EXPECT_FALSE(NotificationOf(PartyGroupInvitationAcceptResultCode(1004), join));
}

TOUR(Circles, APartyIsFoundedFilledLeftAndJoinedAgain) {
    Tap("TalkTab");
    Tap("PartyChannel");
    Tap("パーティを作る");
    NotePicture("party: founding", 1.2);
    WaitFor("0/16");
    Write("EditName", servers->Menus.NgWords.at(0));
    WaitForNotice(130010110);
    NotePicture("party: a refused name");
    EXPECT_TRUE(Shows("EditName/" + servers->Menus.NgWords.at(0))) << "it stays to be corrected";
    const auto mayCreate = [] { return Need(WaitFor("結成する").GetAbove<UIButton>()).IsInteractable(); };
    EXPECT_FALSE(mayCreate());
    // Looked into and left, it is refused again.
    Tap("EditName");
    Wait(0.2);
    Type("あ");
    Back();
    Tap("結成する");
    WaitForNotice(130010110);
    EXPECT_FALSE(mayCreate());
    Write("EditName", "　");
    WaitFor("0/16");
    EXPECT_FALSE(mayCreate()) << "blanks are no name";
    // The check gets no answer at all here, so the wait below runs until the game gives up on it.
    servers->Tell("System.WordCheck silent");
    Write("EditName", "夜の討伐隊");
    Wait(5);
    WaitForNotice(140010000);
    servers->Forget();
    EXPECT_TRUE(Shows("EditName/夜の討伐隊")) << "what could not be checked is given back";
    Write("EditName", "朝の討伐");
    Tap("AddButton");
    // ルゥ has a party already.
    WaitFor("PartyPicker/トーマ");
    EXPECT_FALSE(Shows("PartyPicker/ルゥ"));
    Tap("AllCheckButton");
    WaitFor("選択中：3人");
    NotePicture("party: whom to invite");
    Tap("DecideButton");
    // ミナ and トーマ have to be the two who remain: the dialog further down names the one, and the
    // other accepts his invitation.
    Tap("DeleteButton", 1);
    WaitFor("招待する人：2人");
    NotePicture("party: ready to be founded");

    servers->Tell("System.WordCheck error 3");
    Tap("EditComment");
    Type("集合");
    Tap("結成する");
    WaitForNotice(130010111);
    Wait(1);
    EXPECT_FALSE(servers->Rooms.PartyOf(me)) << "with a description that was refused";
    servers->Forget();

    // A refusal leaves all as it was, and who has gone meanwhile is named.
    for (const char* refusal : {"error 1000", "error 7"}) {
        servers->Tell(Format("PartyGroup.PartyGroupCreate {0}", refusal));
        Tap("EditComment");
        Type("集合");
        servers->Tell("System.WordCheck late 1");
        Tap("結成する");
        WaitForNotice(131010000);
    }
    servers->Forget();
    servers->Stage.RemovePlayer(Mina);
    servers->Tell("System.WordCheck late 1");
    Write("EditName", "朝");
    Return();
    // The check of "朝" is still open when the longer name is typed. Its late answer must neither
    // put "朝" back nor lock the button: 5/16 counts the five characters of the new name.
    Type("朝の討伐隊");
    Wait(1.5);
    WaitFor("5/16");
    EXPECT_TRUE(mayCreate()) << "while he still writes";
    Tap("結成する");
    WaitFor("Dialog/ミナ");
    NotePicture("party: who could not be invited");
    Answer(131010020, "OK");
    WaitUntilGone("PartyCreate");
    const int64_t partyId = Need(servers->Rooms.PartyOf(me)).Id;
    // It was typed three times and stands here twice: what was typed when the word check failed is
    // gone, and what was typed before each of the two refused foundings is kept.
    EXPECT_EQ(Need(servers->Rooms.PartyOf(me)).Comment, "集合集合");
    toma->PartyGroup.SendPartyGroupInvitationAcceptRequest(partyId);

    Tap("PartyPage/DescriptionButton");
    WaitFor("2/5");
    NotePicture("party: its description");
    Tap("仲間を招待");
    Tap("PartyInvite/AddButton");
    WaitFor("PartyPicker/ゴロー");
    EXPECT_FALSE(Shows("PartyPicker/トーマ"));
    Tap("Toggle");
    Tap("DecideButton");
    NotePicture("party: inviting more");
    Tap("InviteButton");
    WaitForNotice(130010299);
    WaitFor("PartyDescription/ゴロー");
    WaitFor("3/5");
    // As a member's call for help does.
    toma->PartyGroup.SendPartyGroupUpdateRequest(partyId, "昼の討伐隊", "ぬしを倒す", {},
                                                 PartyGroupRecruitmentState::DirectJoin);
    WaitFor("PartyDescription/昼の討伐隊");
    WaitFor("PartyDescription/ぬしを倒す");
    WaitFor("だれでも参加できます");
    // Who only looks into the field, or gives up what he writes, doesn't bring the former words back.
    for (const char* words : {"", "まって"}) {
        Tap("EditComment");
        Wait(0.2);
        Type(words);
        // What トーマ sends differs in each round, 集まれ and then まって集まれ, so the wait can't be met by
        // what the round before left on the screen.
        toma->PartyGroup.SendPartyGroupUpdateRequest(partyId, {}, Format("{0}集まれ", words), {}, {});
        Wait(1);
        Back();
        WaitFor(Format("PartyDescription/{0}集まれ", words));
    }
    Tap("LeaveButton");
    Answer(131010010, "キャンセル");
    Tap("LeaveButton");
    Answer(131010010, "Dialog/脱退する");
    WaitForNotice(131010400);

    // Rejecting comes first, and the check at the head of the second round proves that it led into
    // no party. Accepting then brings him back into the one he left.
    for (const char* answer : {"RejectButton", "AcceptButton"}) {
        EXPECT_FALSE(servers->Rooms.PartyOf(me));
        toma->PartyGroup.SendPartyGroupInviteRequest(partyId, {me});
        Tap("OffersPage/InvitationsButton");
        WaitFor("PlusImage");
        Tap("ReceivedPartyInvitation/昼の討伐隊");
        Tap(answer);
        WaitFor("届いている招待はありません");
        Close("ReceivedPartyInvitation");
    }
    EXPECT_EQ(Need(servers->Rooms.PartyOf(me)).Id, partyId);

    // No party has the id 404. That is told by a notice of its own, unlike NotLoaded in the next
    // test, where the party exists and could not be read.
    ShowWindow("PartyDescriptionUI", nullptr, PartyDescriptionOrder{.PartyId = 404});
    WaitForNotice(131011300);
}

// Whoever can't be read about has not gone.
TEST_F(Circles, APartyThatCannotBeReadIsNotSaidToBeGone) {
    toma->PartyGroup.SendPartyGroupCreateRequest("朝の探検隊", "", 1, {}, {});
    const int64_t partyId = Need(servers->Rooms.PartyOf(toma->Id)).Id;
    const auto open = [&] { ShowWindow("PartyDescriptionUI", nullptr, PartyDescriptionOrder{partyId}); };
    // An error and an answer after 12 seconds end alike: the notice says that nothing was loaded,
    // and the window goes.
    for (const char* trouble : {"/party_group error 1", "/party_group late 12"}) {
        servers->Tell(trouble);
        open();
        WaitForNotice(NotLoaded);
        WaitUntilGone("PartyDescription");
    }
    servers->Forget();
    // Here the party can be read and just the profiles are late. The window must stay and show トーマ
    // when his profile arrives.
    servers->Tell("/simple_profile late 12");
    open();
    WaitFor("PartyDescription/朝の探検隊", 12);
    WaitFor("1/5");
    WaitFor("PartyDescription/トーマ");
}

TOUR(Circles, AGroupIsFoundedAndDescribedAndAnotherIsJoined) {
    Tap("TalkTab");
    Tap("GroupChannel");
    Tap("グループを作る");
    Write("EditName", "夜ふかし組");
    Tap("IconButton");
    // Cells are counted from 0 and icons from 1, so cell 2 is icon 3 and, further below, cell 5 is
    // icon 6.
    Tap("IconCell", 2);
    NotePicture("group: its icon");
    Tap("ApplyButton");
    Tap("AddButton");
    Tap("Toggle");
    NotePicture("group: whom to invite");
    Tap("DecideButton");
    NotePicture("group: ready to be founded");
    Tap("結成する");
    WaitForNotice(130000000);
    const int64_t groupId = servers->Rooms.Of(ChatCategory::Group, me).at(0)->Id;
    const auto group = [&] { return Need(servers->Rooms.Find(ChatCategory::Group, groupId)); };
    EXPECT_EQ(group().IconId, 3);
    WaitUntil([&] { return group().Members == Ids{me, Goro}; }, "ゴロー joins");

    if (!Shows("GroupPage")) Tap("GroupsPage/夜ふかし組");
    NotePicture("group: the room");
    Tap("GroupPage/DescriptionButton");
    // Tapping Members leaves the field, and with that the text is sent to be saved. Called without
    // lines, it opens the field and leaves it unchanged.
    const auto comment = [&](const std::vector<std::string>& lines) {
        Tap("EditComment");
        Wait(0.2);
        for (const std::string& line : lines) {
            Type(line);
            Return();
        }
        Tap("Members");
    };
    // Return follows each of the four, but a description has three lines: after the third the
    // break is dropped and 四 joins 三.
    comment({"一", "二", "三", "四"});
    WaitUntil([&] { return group().Comment == "一\n二\n三四"; }, "no fourth line, and no word less");
    NotePicture("group: its description");
    servers->Tell("Group.GroupUpdate error 1000");
    comment({"！"});
    WaitForNotice(NotSaved);
    servers->Forget();
    // Cancelling comes first, and the check in the next round finds icon 3 still there; applying
    // then makes it 6. The wait gives a save time to reach the servers.
    for (const char* button : {"GroupIcon/CancelButton", "ApplyButton"}) {
        EXPECT_EQ(group().IconId, 3);
        Tap("IconButton");
        Tap("IconCell", 5);
        Tap(button);
        Wait(1.5);
    }
    EXPECT_EQ(group().IconId, 6);
    // What could not be saved is still there, also after a look into the field.
    Tap("EditComment");
    Wait(0.2);
    Back();
    comment({});
    WaitUntil([&] { return group().Comment.find("！") != std::string::npos; }, "the second try");
    Tap("仲間を招待");
    Tap("GroupInvite/AddButton");
    Tap("Toggle");
    Tap("DecideButton");
    NotePicture("group: inviting more");
    // With all who were chosen it can be tried again.
    servers->Tell("Group.GroupInvite error 1");
    Tap("InviteButton");
    WaitForNotice(130010200);
    servers->Forget();
    Tap("InviteButton");
    WaitFor("3/50");
    Tap("LeaveButton");
    Answer(130010010, "Dialog/脱退する");
    WaitForNotice(130010400);

    toma->Group.SendGroupCreateRequest("釣り同好会", "", 2, {me});
    Tap("GroupsPage/InvitationsButton");
    Tap("ReceivedGroupInvitation/ルルカ食べ歩き会");
    Tap("RejectButton");
    Tap("ReceivedGroupInvitation/釣り同好会");
    Tap("AcceptButton");
    WaitFor("届いている招待はありません");
    EXPECT_EQ(servers->Rooms.Of(ChatCategory::Group, me).at(0)->Members, (Ids{toma->Id, me}));
}

TEST_F(Circles, WhoComesAndGoesDoesSoInTheOpenWindowOfTheGroupToo) {
    toma->Group.SendGroupCreateRequest("釣り同好会", "", 2, {me});
    const int64_t groupId = servers->Rooms.Of(ChatCategory::Group, toma->Id).at(0)->Id;
    ShowWindow("GroupDescriptionUI", nullptr, GroupDescriptionOrder{groupId});
    Tap("AcceptButton");
    WaitUntilGone("GroupDescription");
    ShowWindow("GroupDescriptionUI", nullptr, GroupDescriptionOrder{groupId, /*Belong*/ true});
    WaitFor("GroupDescription/トーマ");

    // Who only looks at the icons doesn't bring the former one back.
    Tap("IconButton");
    WaitFor("GroupIcon/CancelButton");
    toma->Group.SendGroupUpdateRequest(groupId, {}, "川で集合", 5);
    servers->Tell("/simple_profile error 1");
    toma->Group.SendGroupInviteRequest(groupId, {Goro});
    WaitFor("3/50");
    EXPECT_TRUE(Shows("GroupDescription/川で集合"));
    EXPECT_EQ(Need(Find<CircleSheet>()).Icon(), 5);
    // The icons were opened before トーマ changed the icon to 5. Cancelling must not send the former
    // one, so 5 is still there two seconds later.
    Tap("GroupIcon/CancelButton");
    Wait(2);
    EXPECT_EQ(Need(servers->Rooms.Find(ChatCategory::Group, groupId)).IconId, 5);

    // Who could not be named is asked for again with the next news.
    EXPECT_FALSE(Shows("GroupDescription/ゴロー"));
    servers->Forget();
    Server::AnnounceInRoom(Need(servers->Realm.Find(Goro)), ChatCategory::Group, groupId,
                           "{0}が参加しました");
    WaitFor("GroupDescription/ゴロー", 4);

    // Nobody else comes under a finger, however late the news is.
    Wait(11);
    servers->Tell("/simple_profile late 1");
    toma->Group.SendGroupLeaveRequest(groupId);
    WaitFor("2/50", 4);
    // The finger stays down until CancelAll. Meanwhile the row of トーマ is kept although he has left
    // and the count says 2/50, so the press can't end up on somebody else. The row goes once the
    // finger is lifted.
    Input::Press(PlaceOf("GroupDescription/トーマ"));
    Wait(11);
    EXPECT_TRUE(Shows("GroupDescription/トーマ"));
    EXPECT_FALSE(Shows("読み込めませんでした"));
    Input::CancelAll();
    WaitUntilGone("GroupDescription/トーマ", 4);
}

TEST_F(Circles, WhoCannotJoinReadsWhyInPlaceOfTheOffer) {
    constexpr auto ReceivedInvitation = PartyDescriptionOrder::Relation::ReceivedInvitation;
    const auto found = [&](PartyGroupRecruitmentState recruitment) {
        toma->PartyGroup.SendPartyGroupCreateRequest("朝の探検隊", "", 1, {me}, recruitment);
        return Need(servers->Rooms.PartyOf(toma->Id)).Id;
    };
    const auto expectRefusal = [&](const char* why) {
        WaitFor(why);
        EXPECT_FALSE(Need(WaitFor("AcceptButton").Get<UIButton>()).IsInteractable());
    };
    int64_t id = found(PartyGroupRecruitmentState::None);
    ShowWindow("PartyDescriptionUI", nullptr, PartyDescriptionOrder{id});
    expectRefusal("PartyDescription/募集を終えました");
    Close("PartyDescription");
    LetInvitationsLapse();
    ShowWindow("PartyDescriptionUI", nullptr, PartyDescriptionOrder{id, ReceivedInvitation});
    expectRefusal("PartyDescription/招待の期限が切れました");
    NotePicture("party: the invitation has lapsed");
    Close("PartyDescription");
    toma->PartyGroup.SendPartyGroupLeaveRequest(id);

    toma->Group.SendGroupCreateRequest("釣り同好会", "", 2, {me});
    Server::Room& group = *servers->Rooms.Of(ChatCategory::Group, toma->Id).at(0);
    // The places up to 50 are filled with トーマ himself. The same id over and over is enough, as
    // fullness goes by the number of entries.
    group.Members.resize(50, toma->Id);
    ShowWindow("GroupDescriptionUI", nullptr, GroupDescriptionOrder{group.Id});
    expectRefusal("GroupDescription/満員です");
    Close("GroupDescription");

    // Into an open party nobody needs his invitation.
    id = found(PartyGroupRecruitmentState::DirectJoin);
    ShowWindow("PartyDescriptionUI", nullptr, PartyDescriptionOrder{id, ReceivedInvitation});
    WaitFor("PartyDescription/参加しますか？");
    LetInvitationsLapse();
    // Four of five places are taken, so his own joining fills the party. From here on each step of
    // 0.02 seconds looks for 満員です: news that counts him as the fifth may come before the window
    // has closed, and he must not read it as a refusal.
    Need(servers->Rooms.PartyOf(toma->Id)).Members = {toma->Id, Mina, Goro, 1};
    SetStep([this] {
        Step(0.02);
        EXPECT_FALSE(Shows("満員です")) << "he is the last for whom there was room";
    });
    Tap("AcceptButton");
    WaitUntilGone("PartyDescription");
    EXPECT_TRUE(servers->Rooms.PartyOf(me));
}

TEST_F(Circles, AnInvitationThatLapsesWhileItIsReadLeadsIntoNoParty) {
    toma->PartyGroup.SendPartyGroupCreateRequest("朝の探検隊", "", 1, {me}, {});
    ShowWindow("PartyDescriptionUI", nullptr,
               PartyDescriptionOrder{Need(servers->Rooms.PartyOf(toma->Id)).Id,
                                     PartyDescriptionOrder::Relation::ReceivedInvitation});
    WaitFor("PartyDescription/参加しますか？");
    LetInvitationsLapse();
    // Unlike the open party in the test before, this one needs an invitation that still holds, so
    // accepting ends in a notice.
    Tap("AcceptButton");
    WaitForNotice(131010300);
    EXPECT_FALSE(servers->Rooms.PartyOf(me));
}

TEST_F(Circles, AGroupThatHasGoneWhileItWasReadAboutCanBeTurnedDown) {
    toma->Group.SendGroupCreateRequest("釣り同好会", "", 2, {me});
    const int64_t groupId = servers->Rooms.Of(ChatCategory::Group, toma->Id).at(0)->Id;
    ShowWindow("GroupDescriptionUI", nullptr, GroupDescriptionOrder{groupId});
    WaitFor("GroupDescription/参加しますか？");
    // トーマ is its sole member, so his leaving ends the group. Rejecting then finds no such room on
    // the servers, and the window must close all the same.
    toma->Group.SendGroupLeaveRequest(groupId);
    ASSERT_FALSE(servers->Rooms.Find(ChatCategory::Group, groupId));
    Tap("RejectButton");
    WaitUntilGone("GroupDescription");
}

TEST_F(Circles, AWarpToSomebodyInTheListLeavesOnlyTheWindowInWhichSomethingIsWritten) {
    const auto warpTo = [](const char* name, const char* channel) {
        Tap("AddButton");
        Tap(name);
        Tap("WarpButton");
        WaitFor(channel, 30);
        WaitUntilGone("GroupPicker");
    };
    Tap("TalkTab");
    Tap("GroupChannel");
    Tap("グループを作る");
    warpTo("GroupPicker/ルゥ", "チャンネル2");
    // Nothing was written in the first window, so the warp closes it. The second holds a name and
    // has to outlast the warp, still fit for founding the group.
    WaitUntilGone("GroupCreate");
    Tap("グループを作る");
    Write("EditName", "夜ふかし組");
    warpTo("GroupPicker/ミナ", "チャンネル1");
    WaitFor("EditName/夜ふかし組");
    Tap("結成する");
    WaitForNotice(130000000);
}

TEST_F(Circles, AWarpToSomebodyInTheListLosesNobodyWhoIsChosenThere) {
    const auto warpTo = [](const char* name) {
        Tap(name);
        Tap("WarpButton");
        WaitUntilGone("CharacterProfile", 30);
        Wait(1);
    };
    Tap("TalkTab");
    Tap("PartyChannel");
    Tap("パーティを作る");
    Write("EditName", "夜の討伐隊");
    Tap("結成する");
    Tap("PartyPage/DescriptionButton");
    Tap("仲間を招待");
    Tap("PartyInvite/AddButton");
    Tap("Toggle");
    // For the first warp the choice lives in the picker, for the second in the invite window. ゴロー
    // gets into the party at the end if neither of them forgot him.
    warpTo("PartyPicker/ミナ");
    Tap("DecideButton");
    warpTo("PartyInvite/ゴロー");
    Tap("InviteButton");
    WaitFor("PartyDescription/ゴロー");
}

}
