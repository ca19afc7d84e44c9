/*
 * Tests the character profiles: editing the own one, following, blocking, inviting, joining
 * parties and warping to others. The tests act on the client by taps, while a second player, toma,
 * sends his requests directly and the servers are told to fail or delay. What was done is then
 * compared with the servers' record. Follows and blocks are switched in an open profile and looked
 * for in that record after it has closed, so closing is a step of the test and not mere tidying.
 * Several tests change the other side while a profile is open, to see that it catches up.
 */
#include "features/profile/characters/FriendWarp.h"
#include "features/profile/characters/ProfileAnswerModel.h"
#include "platform/scene/Search.h"
#include "server/field/Realm.h"
#include "server/people/Rooms.h"
#include "tests/features/social/SocialTest.h"
#include "tests/ui/UiTest.h"
#include "tests/whole/Tour.h"
#include "ui/framework/windows/CharacterIdTransition.h"
#include "ui/widgets/UIButton.h"
#include "world/area/SceneSettings.h"
#include "world/ecs/contexts/FieldContext.h"
#include "world/ecs/core/Composition.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/mediators/social/PartyCacheMediator.h"

namespace Tovanel::UI {

namespace {

using App::AccountAgent;
using testing::ElementsAre, testing::IsEmpty;

class ProfileRules : public UiTest {};

TEST_F(ProfileRules, AnswersFromTheServerAreCleaned) {
    // Question 3 takes two of the answers 9 to 12.
    const auto models = ProflieAnswerModelExt::ToModels({{99, {{1}}}, {3, {{12}, {5}, {12}, {9}, {10}}}});
    // Question 99 is unknown and falls away, while 1 and 2 appear without answers. For question 3,
    // 5 is no answer of its own, the second 12 is a repetition and 10 comes after two are taken,
    // which leaves 12 and 9 in the order given.
    EXPECT_THAT(models, ElementsAre(ProfileAnswerModel{1, {}}, ProfileAnswerModel{2, {}},
                                    ProfileAnswerModel{3, {12, 9}}));
}

TEST_F(ProfileRules, TheWhereaboutsNameOnlyWhatTheMapDoes) {
    // Without a login the quest is ignored. An unknown quest is told as a secret place, unless a
    // lotted quest with a known name comes along with it, whose name is then used.
    const std::pair<Whereabouts, std::string> cases[] = {
        {{.QuestId = 303}, "ログアウト中"},
        {{.IsLoggedIn = true}, "自由に冒険中"},
        {{.IsLoggedIn = true, .QuestId = 303}, "ゴブリンのいたずら"},
        {{.IsLoggedIn = true, .QuestId = 99999}, "ひみつの場所を冒険中"},
        {{.IsLoggedIn = true, .QuestId = 99999, .LottedQuestId = 303}, "ゴブリンのいたずら"},
    };
    for (const auto& [whereabouts, text] : cases) EXPECT_EQ(whereabouts.Text(), text);
}

class Profiles : public SocialTest {
  protected:
    // This is the servers' own record, so a check against it proves that a change was sent and
    // accepted, not just drawn. It is a reference and shows later changes too.
    const Server::Character& Kept() const { return servers->Stage.Of(me); }
    // Waits for a button of the window, so that what follows finds the profile open.
    static void OpenProfile(int64_t id) {
        ShowWindow("CharacterProfileUI", nullptr, id);
        Fingers::WaitFor("WarpButton");
    }
    static void OpenTheOwnProfile() {
        Fingers::Tap("MenuButton");
        Fingers::PlaceOf("WeaponDeckEditCard/Title");
        // The drag moves the menu before the card is tapped, and the wait after it lets the menu
        // come to rest.
        Fingers::Drag({20, 1700}, {20, 300}, 0.2);
        Fingers::Wait(1.5);
        Fingers::Tap("CharacterProfileCard/Title");
    }
    // The window's close button is looked up first, so that the back key can't act on something
    // else before the window is there. Waiting for it to go keeps the next step from meeting it.
    static void CloseByKey(const char* window) {
        Fingers::PlaceOf(std::string(window) + "/Close");
        Fingers::Back();
        Fingers::WaitUntilGone(window);
    }
    // Counts the figures in the entity database and not on the screen, so a figure left behind by
    // a closed window would be noticed.
    static size_t CountFigures() {
        auto& nodes = Need(Platform::Find<World::FieldContext>()).GetComposition().NodesDB();
        return nodes.QueryNodes<World::CaptureStudioCharacterViewNode>().size();
    }
    // Tells whether the button reacts as enabled. A button that is present but disabled gives
    // false.
    static bool IsUsable(const char* button) {
        return Fingers::WaitFor(button).Get<UIButton>()->IsInteractable();
    }
};

TOUR(Profiles, ThePlayerEditsTheOwnProfileAndFindsOthersInTheRanking) {
    OpenTheOwnProfile();
    Fingers::PlaceOf("Comment");
    NotePicture("own profile: empty", 1.5);
    Write("Comment", "よろしく");
    Fingers::WaitUntil([&] { return !Kept().Comment.empty(); }, "the comment");

    // The third question takes two answers; leaving without applying sends nothing.
    Fingers::Tap("EditButton", 2);
    Fingers::Tap("AnswerChoice");
    CloseByKey("AnswerSelect");
    EXPECT_THAT(Kept().Answers, IsEmpty());
    Fingers::Tap("EditButton", 2);
    // The choices count from 0 and stand for the answers 9 to 12: 3 is 12, 0 is 9 and 1 is 10. The
    // third tap exceeds the two allowed and brings the notice.
    for (const size_t choice : {3, 0, 1}) Fingers::Tap("AnswerChoice", choice);
    WaitForNotice(130030010);
    NotePicture("own profile: answers");
    Fingers::Tap("ApplyButton");
    Fingers::WaitUntil([&] { return !Kept().Answers.empty(); }, "the answers");
    // The answers are kept in the order in which they were tapped, 12 before 9.
    EXPECT_EQ(ProflieAnswerModelExt::ToModel(Kept().Answers[0]), (ProfileAnswerModel{3, {12, 9}}));
    Fingers::WaitFor("Question/指揮");
    NotePicture("own profile: filled");

    Fingers::Tap("RankingButton");
    Fingers::WaitFor("OwnItem");
    NotePicture("ranking");
    Fingers::Tap("RankingButton/TextName");
    Fingers::WaitFor("WarpButton");
    CloseByKey("CharacterProfile");

    // A warp from there leaves the menu, and the field in its own light.
    Fingers::Tap("RankingButton/ルゥ");
    Fingers::Tap("WarpButton");
    Fingers::WaitUntilGone("OwnProfile", 30);
    WaitForField();
    Fingers::PlaceOf("チャンネル2");
    EXPECT_TRUE(Need(World::SceneSettings::Get()).IsEnabled());
}

// Nobody writes over what he could not read, and what the servers have refused can be sent again.
TEST_F(Profiles, ACommentStaysAsItIsUntilAnotherIsKept) {
    OpenTheOwnProfile();
    Write("Comment", "よろしく");
    Fingers::WaitUntil([&] { return Kept().Comment == "よろしく"; }, "the comment");
    servers->Tell("CharacterProfile.AnswerUpdate error 1");
    // What is written is added to the text that stands there, so the field reads よろしく！ although
    // the servers still keep the old comment.
    Write("Comment", "！");
    WaitForNotice(NotSaved);
    EXPECT_TRUE(Fingers::Shows("Comment/よろしく！"));
    servers->Forget();
    // Nothing new is typed. Finishing the entry again is enough to send the text that was refused
    // before.
    Write("Comment", "");
    Fingers::WaitUntil([&] { return Kept().Comment == "よろしく！"; }, "the second try");
    Fingers::Tap("MenuButton");
    Fingers::Wait(2);

    servers->Tell("/character/profile/get error 1");
    Fingers::Tap("CharacterProfileCard/Title");
    Fingers::WaitFor("Unread");
    Fingers::Wait(1);
    // The comment couldn't be read, so a tap on it must not open an entry that would replace it.
    // The tap elsewhere would end such an entry, and the kept text is compared after that.
    Fingers::TryTap("Comment");
    Fingers::Wait(0.5);
    Fingers::Tap(glm::vec2(30, 1000));
    Fingers::Wait(1);
    EXPECT_EQ(Kept().Comment, "よろしく！");
}

TOUR(Profiles, TheOwnOneLeadsToThoseWhomThePlayerFollows) {
    OpenProfile(Mina);
    Fingers::Tap("FollowButton");
    // The profile has to close before the own one is opened, since the follow is sent on closing
    // and the list is expected to show it.
    CloseByKey("CharacterProfile");
    OpenTheOwnProfile();
    Fingers::Tap("FollowListButton");
    Fingers::PlaceOf("FollowList/ミナ");
    NotePicture("own profile: followed");
    Fingers::Tap("FollowList/ミナ");
    Fingers::Tap("FollowButton");
    CloseByKey("CharacterProfile");
    // The list stayed open behind the profile and has to lose its row once the follow is taken
    // back there.
    Fingers::WaitFor("だれもフォローしていません");
    NotePicture("own profile: nobody followed");
    CloseByKey("FollowList");
}

TOUR(Profiles, FollowingAndBlockingReachTheCharacterThatIsShown) {
    OpenProfile(Mina);
    Fingers::Tap("FollowButton");
    Fingers::Tap("TalkButton");
    WaitForNotice(130050010);
    NotePicture("profile: followed", 0);
    // While the window is open, the switch is known to the client alone; the servers get it when
    // the window closes.
    EXPECT_THAT(Kept().Follows, IsEmpty());
    CloseByKey("CharacterProfile");
    EXPECT_THAT(Kept().Follows, ElementsAre(Mina));

    // The profile is turned to another character, of whom nothing can be learnt. What was switched is his
    // before.
    OpenProfile(Goro);
    Fingers::Tap("NgButton");
    EXPECT_FALSE(IsUsable("TalkButton"));
    NotePicture("profile: blocked");
    // The open window is given another id after the block was switched. The block must still go to
    // Goro and not to 424242.
    Fingers::WaitFor("CharacterProfile").Get<ICharacterIdSet>()->SetCharacterId(424242);
    Fingers::WaitFor("Unread");
    EXPECT_FALSE(IsUsable("WarpButton"));
    NotePicture("profile: unknown");
    CloseByKey("CharacterProfile");
    EXPECT_THAT(Kept().Blocks, ElementsAre(Goro));

    // Whom the servers don't block is still followed.
    for (const char* trouble : {"NgCharacter error 1", "NgCharacter late 0"}) {
        // On the second pass this shows that the refused block of the first has left the follow
        // alone. Once the block is kept, further down, the follow is gone as well.
        EXPECT_THAT(Kept().Follows, ElementsAre(Mina));
        servers->Tell(trouble);
        OpenProfile(Mina);
        Fingers::Tap("NgButton");
        CloseByKey("CharacterProfile");
    }
    servers->Forget();
    WaitForNotice(NotSaved);
    EXPECT_THAT(Kept().Blocks, ElementsAre(Goro, Mina));
    EXPECT_THAT(Kept().Follows, IsEmpty());

    Fingers::Tap("FriendTab");
    Fingers::Tap("NgListButton");
    Fingers::Tap("ButtonNg");
    // Of two blocked characters one is left in the count before anything has been sent. Closing
    // the list sends it, and this time it is refused.
    Fingers::WaitFor("1/100");
    NotePicture("blocked list");
    servers->Tell("NgCharacter error 1");
    CloseByKey("NgCharacterList");
    Fingers::WaitFor("保存できませんでした");
    servers->Forget();
    // After the refusal the list is opened again and the same row is unblocked once more. Goro
    // remains, so the row tapped was Mina's.
    Fingers::Tap("NgListButton");
    Fingers::Tap("ButtonNg");
    CloseByKey("NgCharacterList");
    EXPECT_THAT(Kept().Blocks, ElementsAre(Goro));
}

TEST_F(Profiles, WhoHasJustBeenUnblockedCanBeTalkedTo) {
    OpenProfile(Goro);
    Fingers::Tap("NgButton");
    CloseByKey("CharacterProfile");
    OpenProfile(Goro);
    // The tap goes to the place of the button, because the button is disabled for a blocked
    // character and still has to explain why.
    Fingers::Tap(Fingers::PlaceOf("TalkButton"));
    WaitForNotice(130050013);
    Fingers::Tap("NgButton");
    WaitForNotice(130030021);
    // The profile has not been closed since the unblocking; the talk button has to go by the
    // switch as it stands now.
    Fingers::Tap("TalkButton");
    WaitForNotice(130050010);
    CloseByKey("CharacterProfile");
    EXPECT_THAT(Kept().Blocks, IsEmpty());
}

// What is not known yet is neither none nor no.
TEST_F(Profiles, AProfileShowsWhatComesLate) {
    // These three texts claim no rank, no party and no follows. None of them may stand there while
    // the answers are missing.
    const auto saysWhatItCannotKnow = [] {
        return Fingers::Shows("ランキング外") || Fingers::Shows("パーティに入っていません") ||
               Fingers::Shows("フォロー 0/");
    };
    // The restart lets the troubles meet the requests of the login itself, where the follows and
    // the party are first asked for.
    RestartGame();
    servers->Tell("/character/following error 1");
    servers->Tell("/party_group/get error 1");
    Enter();
    HearNotices();
    servers->Tell("/character/profile error 1");
    OpenProfile(Mina);
    EXPECT_FALSE(saysWhatItCannotKnow());
    NotePicture("profile: nothing could be loaded");
    WaitForNotice(NotLoaded);
    CloseByKey("CharacterProfile");

    servers->Forget();
    for (const char* place : {"/character/following", "/party_group/get", "/character/profile"})
        servers->Tell(Format("{0} late 12", place));
    // Opens the window without OpenProfile, since the button is given a limit of its own while the
    // answers are late.
    ShowWindow("CharacterProfileUI", nullptr, Mina);
    Fingers::WaitFor("WarpButton", 12);
    EXPECT_FALSE(saysWhatItCannotKnow());
    Fingers::WaitFor("CharacterProfile/ミナ");
    Fingers::WaitFor("フォロー 0/100", 40);
    Fingers::WaitFor("パーティに入っていません");
}

TEST_F(Profiles, AFullListIsToldAsFull) {
    Server::Hero& hero = Need(servers->Realm.Find(me));
    // Fills both lists to their limit of 100 on the servers. The game is then restarted, so that
    // it loads the full lists at its login.
    EXPECT_TRUE(hero.Change([&] {
        hero.Character.Follows.assign(100, Goro);
        hero.Character.Blocks.assign(100, toma->Id);
    }));
    RestartGame();
    Enter();
    HearNotices();
    OpenProfile(Mina);
    Fingers::Tap("FollowButton");
    WaitForNotice(130030023);
    Fingers::Tap("NgButton");
    WaitForNotice(130030022);
    Fingers::WaitFor("フォロー 100/100");
    CloseByKey("CharacterProfile");
    // The last entries are the old ones, so neither the follow nor the block of Mina has been
    // added.
    EXPECT_EQ(Kept().Follows.back(), Goro);
    EXPECT_EQ(Kept().Blocks.back(), toma->Id);
}

TOUR(Profiles, ThePlayerJoinsAPartyInvitesToItAndWarpsAfterFriends) {
    constexpr int64_t Ruu = 903, Goblins = 303;
    Fingers::Tap("FriendTab");
    Fingers::Tap("CatalogButton");
    Fingers::Tap("CharacterCatalog/ルゥ");
    Fingers::WaitUntil([] { return CountFigures() == 1; }, "her figure");
    Fingers::Tap("FollowButton");
    Fingers::Tap("JoinButton");
    NotePicture("profile: her party", 1.5);

    // A second profile has a figure of its own, and takes only that away.
    Fingers::Tap("PartyDescription/ルゥ");
    Fingers::WaitUntil([] { return CountFigures() == 2; }, "the second figure");
    Fingers::Back();
    Fingers::Tap("AcceptButton");
    Fingers::WaitUntilGone("PartyDescription");
    // Once the player is in the party, the button that joined it is disabled, and a tap on its
    // place tells the reason.
    Fingers::WaitUntil([] { return !IsUsable("JoinButton"); }, "the party's section");
    EXPECT_EQ(CountFigures(), 1u);
    Fingers::Tap(Fingers::PlaceOf("JoinButton"));
    WaitForNotice(130030037);

    // The warp closes the windows that led to it, and what was switched is not lost.
    Fingers::Tap("WarpButton");
    Fingers::WaitFor("チャンネル2", 30);
    Fingers::WaitUntilGone("CharacterCatalog");
    WaitForField();
    // The follow was switched before the warp and the profile was never closed by hand, so the
    // warp has to send it.
    EXPECT_THAT(Kept().Follows, ElementsAre(Ruu));

    // The quest is started for toma on the servers, and he arrives there before the profile is
    // opened, which then finds him inside.
    servers->Stage.StartQuest(toma->Id, Goblins);
    toma->Arrive();
    OpenProfile(toma->Id);
    // The invitation is tried three times: the servers fail, then toma has the player blocked,
    // then it succeeds. Each time the question has to be confirmed anew, and each outcome is told
    // in its own way.
    servers->Tell("PartyGroup.PartyGroupInvite error 1");
    Fingers::Tap("InviteButton");
    Answer(130030010, "招待する");
    WaitForNotice(130010200);
    servers->Forget();
    // He can be invited once he takes invitations.
    toma->NgCharacter.SendCreateRequest(me);
    Fingers::Tap("InviteButton");
    Answer(130030010, "招待する");
    Answer(131010020, "OK");
    toma->NgCharacter.SendDeleteRequest({me});
    Fingers::Tap("InviteButton");
    Answer(130030010, "招待する");
    WaitForNotice(130010299);
    NotePicture("profile: in a quest", 2);
    EXPECT_FALSE(IsUsable("InviteButton"));
    // He has been invited already, so the disabled button answers with a notice instead of a
    // second invitation.
    Fingers::Tap(Fingers::PlaceOf("InviteButton"));
    WaitForNotice(130030032);

    servers->Tell("Teleport.TeleportByFriendWarp error 1001");
    Fingers::Tap("WarpButton");
    Answer(130020040, "OK");
    servers->Forget();
    Fingers::Tap("WarpButton");
    NotePicture("warp: conditions", 1.5);
    // The conditions of the quest are not met yet, and the warp ends in their list. With
    // everything cleared, the next one goes through.
    CloseByKey("QuestCondition");
    servers->Stage.MarkAllCleared(me);
    Fingers::Tap("WarpButton");
    Fingers::WaitFor("クエスト開始！", 30);
    Fingers::WaitUntilGone("CharacterProfile");
    EXPECT_FALSE(Fingers::Shows("ChannelButton"));
    Fingers::WaitFor("クリア条件");
    Fingers::WaitUntilGone("クリア条件");

    // The same again only leads to the friend's side.
    OpenProfile(toma->Id);
    Fingers::Tap("WarpButton");
    Fingers::WaitUntilGone("CharacterProfile");
    NotePicture("warp: within a quest", 3);
    EXPECT_FALSE(Fingers::Shows("クエスト開始！"));
    EXPECT_TRUE(Fingers::Shows("TimeLeft"));

    // Back to the town costs the quest.
    OpenProfile(Mina);
    Fingers::Tap("WarpButton");
    EXPECT_EQ(NextDialog(), 130020030);
    NotePicture("warp: giving up the quest");
    Fingers::Wait(1.5);
    // The return key must not confirm the dialog, because that would give up the quest; the text
    // still has to be there afterwards.
    Fingers::Return();
    Fingers::Wait(0.5);
    EXPECT_TRUE(Fingers::Shows("挑戦の途中なら")) << "no key gives it up";
    Fingers::Tap("ワープ", 1);  // after the title
    Fingers::WaitFor("チャンネル1", 30);
    WaitForField();
    EXPECT_FALSE(Fingers::Shows("TimeLeft"));
}

TEST_F(Profiles, NobodyIsAdvisedToDoWhatWouldNotHelp) {
    // IsAway follows NeedsOwnParty and so has the value 130030031.
    enum { NeedsOwnParty = 130030030, IsAway, IsInAParty = 130030033, IsByInvitation = 130030035 };
    using enum Types::PartyGroupRecruitmentState;
    // Taps the place of a button that may be disabled, and expects the notice that names the
    // obstacle.
    const auto expect = [&](int64_t id, const char* button, int32_t notice) {
        OpenProfile(id);
        Fingers::Tap(Fingers::PlaceOf(button));
        WaitForNotice(notice);
        CloseByKey("CharacterProfile");
    };
    expect(toma->Id, "InviteButton", NeedsOwnParty);
    // Adding and removing a player leaves a character who exists but is logged out. The player has
    // no party here either, yet the absence is what he is told, since forming a party would not
    // help.
    const int64_t away = servers->Stage.AddPlayer("ハル", 1);
    servers->Stage.RemovePlayer(away);
    expect(away, "InviteButton", IsAway);
    OpenProfile(me);
    Fingers::WaitFor("パーティに入っていません");
    EXPECT_FALSE(Fingers::Shows("InviteButton"));
    CloseByKey("CharacterProfile");

    toma->PartyGroup.SendPartyGroupCreateRequest("朝の探検隊", "", 1, {}, None);
    const int64_t party = Need(servers->Rooms.PartyOf(toma->Id)).Id;
    Fingers::Tap("TalkTab");
    Fingers::Tap("PartyChannel");
    Fingers::Tap("パーティを作る");
    Write("EditName", "夜の討伐隊");
    Fingers::Tap("結成する");
    Fingers::WaitUntilGone("PartyCreate");
    const int64_t guest = servers->Stage.AddPlayer("ナギ", 1);
    OpenProfile(guest);
    Fingers::Tap("InviteButton");
    Answer(130030010, "招待する");
    WaitForNotice(130010299);
    // The guest leaves while his profile is open. The failed warp makes the profile show him as
    // logged out, and the invitation then names his absence and not that he was invited before.
    servers->Stage.RemovePlayer(guest);
    Fingers::Tap("WarpButton");
    Answer(130020040, "OK");
    Fingers::WaitFor("CharacterProfile/ログアウト中");
    Fingers::Tap(Fingers::PlaceOf("InviteButton"));
    WaitForNotice(IsAway);
    CloseByKey("CharacterProfile");
    // Two things stand in the way: toma's party takes nobody directly, and the player has a party
    // of his own. The first is told as long as it holds; after the change to DirectJoin the second
    // is named.
    expect(toma->Id, "JoinButton", IsByInvitation);
    toma->PartyGroup.SendPartyGroupUpdateRequest(party, {}, {}, {}, DirectJoin);
    expect(toma->Id, "JoinButton", IsInAParty);
}

TEST_F(Profiles, WhoJoinsThePartyOrLeavesItDoesSoInHisOpenProfileToo) {
    World::Receiver<World::PartyCacheMediator> parties;
    parties.Register();
    // The party is asked for through the client's own mediator instead of its windows, and the
    // test goes on once the servers have it.
    parties->RequestPartyCreate("夜の討伐隊", "", 1, {}, {}, {}, {});
    Fingers::WaitUntil([&] { return servers->Rooms.PartyOf(me); }, "the party");
    const int64_t party = servers->Rooms.PartyOf(me)->Id;
    OpenProfile(toma->Id);
    Fingers::WaitFor("CharacterProfile/パーティに入っていません");
    Fingers::Tap("InviteButton");
    Answer(130030010, "招待する");
    WaitForNotice(130010299);
    toma->PartyGroup.SendPartyGroupInvitationAcceptRequest(party);
    // The profile is not touched after the acceptance, so the party has to appear in it by itself
    // within 2 seconds.
    Fingers::WaitFor("CharacterProfile/夜の討伐隊", 2);

    // The player has asked for nothing: he hears of no failure, and reads nothing that is not known.
    servers->Tell("/party_group/get error 1");
    toma->PartyGroup.SendPartyGroupLeaveRequest(party);
    Fingers::WaitUntilGone("CharacterProfile/夜の討伐隊", 2);
    Fingers::Wait(1);
    EXPECT_FALSE(Fingers::Shows("読み込めませんでした") || Fingers::Shows("パーティに入っていません"));
    servers->Forget();
    // With the trouble gone, a tap on the button makes the profile learn that he is in no party,
    // and it becomes usable again.
    Fingers::Tap(Fingers::PlaceOf("InviteButton"));
    Fingers::WaitFor("CharacterProfile/パーティに入っていません", 2);
    EXPECT_TRUE(IsUsable("InviteButton")) << "he may come back";
}

TEST_F(Profiles, AnInvitationThatComesTooLateShowsWhatHasBecomeOfHim) {
    World::Receiver<World::PartyCacheMediator> parties;
    parties.Register();
    parties->RequestPartyCreate("夜の討伐隊", "", 1, {}, {}, {}, {});
    Fingers::WaitUntil([&] { return servers->Rooms.PartyOf(me); }, "the party");
    OpenProfile(toma->Id);
    const int64_t haru = servers->Stage.AddPlayer("ハル", 1);
    // The profile was opened while toma had no party. He founds one behind its back, so the
    // invitation fails, and the profile has to turn to what is true now.
    toma->PartyGroup.SendPartyGroupCreateRequest("朝の探検隊", "", 1, {}, {});
    Fingers::Tap("InviteButton");
    Answer(130030010, "招待する");
    Answer(131010020, "OK");
    Fingers::WaitFor("CharacterProfile/朝の探検隊");
    CloseByKey("CharacterProfile");

    OpenProfile(haru);
    // The same with a player who logs out after his profile was opened.
    servers->Stage.RemovePlayer(haru);
    Fingers::Tap("InviteButton");
    Answer(130030010, "招待する");
    Answer(131010020, "OK");
    Fingers::WaitFor("CharacterProfile/ログアウト中");
}

TEST_F(Profiles, WhoFollowsAFriendHearsWhatHisQuestAsksOfHimInTurn) {
    constexpr int64_t Slimes = 202, OpenedWithItsChapter = 1001, ForLevel5AndATicket = 1002;
    // Sends toma into a quest, tries to warp after him and expects the given condition. The answer
    // runs between the tap and the list, for the dialogs that come before it; both windows are
    // closed so that the next call starts afresh.
    const auto follow = [&](int64_t quest, const char* condition, auto answer) {
        servers->Stage.StartQuest(toma->Id, quest);
        toma->Arrive();
        OpenProfile(toma->Id);
        Fingers::Tap("WarpButton");
        answer();
        Fingers::WaitFor(condition);
        CloseByKey("QuestCondition");
        CloseByKey("CharacterProfile");
    };
    const auto giveUp = [&] { Answer(130020030, "Buttons/ワープ"); };
    servers->Stage.StartQuest(me, Slimes);
    Fingers::WaitFor("クリア条件", 30);
    // The player is in a quest himself and agrees to give it up, but the list of conditions comes
    // instead of the warp.
    follow(OpenedWithItsChapter, "「トトの晩ごはん」をクリア", giveUp);
    follow(ForLevel5AndATicket, "「草原のぬし・初級」をクリア", [] {});
    servers->Stage.MarkAllCleared(me);
    servers->Stage.Give(me, Types::ItemCategory::Ticket, 2, 1);
    // With everything cleared and a ticket in hand, two dialogs come first, one of them about
    // giving up the own quest, and then the level is what is missing.
    follow(ForLevel5AndATicket, "ソードマンがLv.5以上", [&] {
        Answer(110020000, "はい");
        giveUp();
    });
    // None of the three warps took place, so agreeing to give up the quest has not ended it.
    EXPECT_TRUE(Fingers::Shows("TimeLeft")) << "his own goes on";
}

TEST_F(Profiles, WhoHasWonIsAskedBeforeHePaysToJoinHisFriendOnceMore) {
    constexpr int64_t ForATicket = 1002;
    servers->Stage.MarkAllCleared(me);
    servers->Stage.RaiseToLevel(me, 10);
    servers->Stage.StartQuest(me, ForATicket);
    Fingers::WaitFor("クリア条件", 30);
    Fingers::WaitUntilGone("クリア条件");
    servers->Stage.StartQuest(toma->Id, ForATicket);
    toma->Arrive();
    OpenProfile(toma->Id);
    Fingers::WaitFor("CharacterProfile/草原のぬし・上級");
    // Both are in the same quest, but the player has won his before he taps. The warp must then
    // ask with the dialog seen before for the quest that takes a ticket, and not simply lead to
    // his friend's side.
    servers->Stage.WinQuest(me);
    Fingers::Wait(5);
    Fingers::Tap("WarpButton");
    EXPECT_EQ(NextDialog(), 110020000);
}

TEST_F(Profiles, AWarpThatComesTooLateShowsWhereTheOtherIsNow) {
    constexpr int64_t Goblins = 303;
    servers->Stage.MarkAllCleared(me);
    servers->Stage.StartQuest(toma->Id, Goblins);
    toma->Arrive();
    OpenProfile(toma->Id);
    Fingers::WaitFor("CharacterProfile/ゴブリンのいたずら");
    // Toma leaves the quest while the profile still names it. His requests go out in this order,
    // and Arrive ends the move before the player tries to warp.
    toma->Quest.SendQuestRetireRequest(Goblins);
    toma->Quest.SendQuestAdvanceStateRequest(Goblins, Types::QuestState::EndWaiting);
    toma->Arrive();
    Fingers::Tap("WarpButton");
    Answer(130020040, "OK");
    // The warp is refused and the profile turns to his present state, so the second tap goes by
    // that and leads to him.
    Fingers::WaitFor("CharacterProfile/自由に冒険中");
    Fingers::Tap("WarpButton");
    Fingers::WaitUntilGone("CharacterProfile", 30);
}

}

}
