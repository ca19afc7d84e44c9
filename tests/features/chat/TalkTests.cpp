/*
 * Plays the talk panel as a player would, against servers that run beside the game. Taps and
 * typing go in through the fingers, and what is on the screen is found by paths such as
 * "DirectPage/やあ". A second client speaks as ミオ, while other players write through the stage.
 * servers->Tell brings on a fault and servers->Forget lifts it. Messages, marks and windows need
 * time to arrive, so steps wait for a condition, and a check that something is absent is often
 * given a pause first. RestartGame begins the client anew, while the servers and the device's
 * stored preferences last.
 */
#include "app/session/AccountAgent.h"
#include "app/session/SceneDirector.h"
#include "assets/AssetSystem.h"
#include "features/chat/records/ReceivedInvitationRecords.h"
#include "features/chat/records/TalkRecord.h"
#include "features/chat/talk_tab/PrivateListItems.h"
#include "features/chat/toaster/TalkToasterItemView.h"
#include "features/profile/panel/GeneralInformationAdjuster.h"
#include "platform/scene/Search.h"
#include "platform/scene/Template.h"
#include "platform/system/Preferences.h"
#include "platform/text/TextElement.h"
#include "platform/ui/Sight.h"
#include "platform/ui/controls/VirtualList.h"
#include "platform/window/Input.h"
#include "server/field/Realm.h"
#include "server/people/Chat.h"
#include "server/people/Rooms.h"
#include "tests/TestGame.h"
#include "tests/server/Guest.h"
#include "tests/whole/Tour.h"
#include "tools/fingers/Fingers.h"
#include "ui/framework/windows/OpenWindow.h"
#include "world/mediators/social/FollowingCharacterMediator.h"
#include "world/mediators/social/GroupCacheMediator.h"
#include "world/mediators/social/NgCharacterMediator.h"
#include "world/mediators/social/PartyCacheMediator.h"

namespace Tovanel::UI {

namespace {

using namespace Fingers;
using namespace Types;
using App::SceneDirector, World::Payload;

constexpr auto Message = ChatMessageType::Message;
// The first is shown when a message did not go out, the second when no answer came, so that it may
// or may not have gone out.
constexpr const char *NotSent = "送信できませんでした",
                     *Unanswered = "送信できたかどうか、確かめられませんでした";

// The game, and ミオ, who plays a second one over the wire.
struct Talk : TestGame {
    Talk() {
        SetStep([this] { Step(0.05); });
    }

    // Brings the player in, then ミオ on a device of her own. The character has to be created before
    // its id can be read from the account, and the selection and all later calls need that id.
    void EnterWithMio() {
        Enter();
        const Server::Account& account = Need(servers->Accounts.OfDevice(servers->Accounts.NewDevice()));
        mio = std::make_unique<Guest>(*servers, account);
        mio->Login.SendCharacterCreateRequest("ミオ", Race::Woman, {1, 1, 3, 1, 1});
        mio->Id = account.Characters.at(0)->Id;
        mio->Login.SendCharacterSelectRequest(mio->Id);
        mio->Arrive();
    }
    // Leaves the player in the open room with ミオ after her one message has been seen, so that the
    // tests that follow begin with nothing unread.
    void EnterAndReadMio() {
        EnterWithMio();
        servers->Stage.WriteTo(mio->Id, Me(), "やあ");
        Tap("TalkTab");
        Tap("DirectChannel");
        Tap("DirectsPage/ミオ");
        WaitFor("DirectPage/やあ");
    }

    static int64_t Me() { return App::AccountAgent::CurrentCharacterId(); }
    static std::string Saying(const std::string& text) { return Payload::CreateMessageJson(text); }
    // Opens the field, types and sends. Text that is still in the field stays before the new text
    // and is sent with it.
    static void Write(const std::string& text) {
        Tap("ChatButtons");
        Type(text);
        Return();
    }
    // Waits for the tab or channel itself and then asks whether its mark is drawn. The mark's
    // object is there either way, so finding it would prove nothing.
    static bool IsMarked(const std::string& what) {
        return WaitFor(what).ChildByName("NewMark")->Get<Graphic>()->IsEnabled();
    }
    // Goes back until no Blocker is left. The first second gives a window that is just opening the
    // time to be seen.
    static void CloseWindows() {
        for (Wait(1); Shows("Blocker"); Wait(0.5)) Back();
    }
    // Sends requests as a screen of the game would. The receiver lives only as long as the call,
    // so an answer that matters is waited for inside use.
    template <class Mediator>
    static void With(const auto& use) {
        World::Receiver<Mediator> mediator;
        mediator.Register();
        use(mediator);
    }
    // Speaks straight to the player's own connection and not through a sender's request, so any
    // sender, type or broken text can be brought in.
    void SendToArea(const ChatMessage& message) {
        servers->Realm.Find(Me())->Tell(servers->Game.Chat->OnAreaChatNotification, message);
    }

    // The fault stays until servers->Forget, so the client cannot get its link back in the
    // meantime.
    void LoseTheChatServer() {
        servers->Tell("chat hang-up");
        Wait(0.5);
    }
    size_t MostToastsAtOnceWhenItIsBack() {
        servers->Forget();
        size_t most = 0;
        // 600 waits of 0.05 make thirty seconds. The toasts are counted after each step, so one
        // that shows only briefly is not missed.
        for (int i = 0; i < 600; ++i) {
            Wait(0.05);
            most = std::max(most, FindAll<TalkToasterItemView>().size());
        }
        return most;
    }

    std::unique_ptr<Guest> mio;
};

TOUR(Talk, TalkInTheAreaAndTheWorld) {
    EnterWithMio();
    // What ミオ has received over the wire, which shows what really went out, whatever the player's
    // own page says.
    const auto& heard = mio->Chat.OnAreaChatNotification;
    Tap("TalkTab");
    WaitFor("これからの発言が、ここに出ます");
    NotePicture("talk: nothing said yet");
    mio->Chat.SendAreaChatRequest(Message, Saying("いっしょに行こう！"));
    WaitFor("AreaPage/いっしょに行こう！");

    // Through an input method, with a tap elsewhere and Escape in between.
    Tap("ChatButtons");
    Input::Compose("そうげん");
    WaitFor("ChatInput/そうげん");
    NotePicture("talk: composing");
    // What is typed takes the place of the composed text: the field then holds 草原の and not
    // そうげん草原の.
    Type("草原の");
    Tap(glm::vec2(540, 600));
    WaitFor("ChatInput/草原の");
    Tap("ChatButtons");
    Type("入口で");
    Back();
    WaitFor("ChatInput/草原の入口で");
    // Only the line by ミオ has been heard so far. Leaving the field by a tap or by going back keeps
    // the text and sends nothing.
    EXPECT_EQ(heard.All.size(), 1);
    Write("待ってる");
    WaitFor("AreaPage/草原の入口で待ってる");
    EXPECT_EQ(heard.Last().MessageJson, Saying("草原の入口で待ってる"));
    EXPECT_FALSE(Shows("AreaPage/これより前は表示されません"));
    NotePicture("talk: the area");

    // A line too long goes out as it stands there, and its writer knows.
    std::string longest;
    // The phrase has ten characters, so ten of them fill the limit of 100 exactly, and the ね would
    // be the 101st.
    for (int i = 0; i < 10; ++i) longest += "草原の入口で待ってる";
    Tap("ChatButtons");
    Type(longest + "ね");
    WaitFor("発言は100文字までです");
    NotePicture("talk: no room for more");
    Return();
    WaitUntil([&] { return heard.Last().MessageJson == Saying(longest); }, "the whole line");

    // What is refused comes back to the bar.
    servers->Tell("Chat.AreaChat error 2");
    Write("もう行くよ");
    WaitFor("使えない言葉が含まれているため");
    NotePicture("talk: refused for its words");
    // The fault has to go before the text is sent again, or the second try would be refused like
    // the first.
    servers->Forget();
    Tap("ChatButtons");
    WaitFor("ChatInput/もう行くよ");
    Return();
    WaitFor("AreaPage/もう行くよ");

    Tap("StampButton");
    Tap("StampLauncher/CategoryIcon", 1);
    NotePicture("talk: stamps");
    Tap("StampLauncher/Slot", 1);
    WaitFor("AreaPage/OwnStamp");
    NotePicture("talk: a stamp");
    EXPECT_EQ(heard.Last().MessageJson, Payload::CreateStampJson(6));
    mio->Heard();
    Tap("EmotionButton");
    NotePicture("talk: emotes");
    Back();
    WaitUntilGone("EmotionLauncher");
    Tap("EmotionButton");
    Tap("EmotionLauncher/Slot");
    EXPECT_TRUE(mio->Hears("ExecuteEmotion")) << mio->Heard();
    WaitUntilGone("EmotionLauncher");

    // Each spoils its own row at most.
    for (const std::string& json : {Saying("<size=900>大"), Saying(std::string(10'000, 'w')),
                                    std::string("[[["), std::string("{\"message\":\"\xff\"}")})
        SendToArea({.CharacterId = 5, .CharacterName = "\xe3\x81", .MessageJson = json});
    // The id is larger than 32 bits. Cut down to an int it would be 1 and pass for that stamp.
    SendToArea({.CharacterId = 5,
                .MessageType = ChatMessageType::Stamp,
                .MessageJson = Payload::CreateStampJson(1ll << 32 | 1)});
    SendToArea({.MessageType = ChatMessageType::SystemMessage, .MessageJson = Saying("おしらせ")});
    // An ordinary line comes last: when it shows, the rows before it have not stopped the page.
    mio->Chat.SendAreaChatRequest(Message, Saying("まだいる？"));
    WaitFor("AreaPage/まだいる？");
    WaitFor("AreaPage/no name");
    NotePicture("talk: what no honest game sends");

    // A message leads to its sender.
    Tap("AreaPage/まだいる？");
    // The first try to begin a talk is refused. The window stays open, so the same button is used
    // again once the fault is lifted.
    servers->Tell("Chat.DirectChatCreate error 1");
    Tap("TalkButton");
    WaitFor("トークを始められませんでした");
    servers->Forget();
    Tap("TalkButton");
    WaitFor("「トーク」の「個人」を開くと、話せます");
    Tap("NgButton");
    CloseWindows();
    WaitUntilGone("AreaPage/まだいる？");
    mio->Chat.SendAreaChatRequest(Message, Saying("おーい"));
    Wait(0.2);
    EXPECT_FALSE(Shows("おーい"));
    // The line that was said while ミオ was blocked has been kept, so it appears now without being
    // sent again.
    With<World::NgCharacterMediator>([&](auto& it) { it->RequestNgCharacterSet(mio->Id, false, {}, {}); });
    WaitFor("AreaPage/おーい");

    Tap("DirectChannel");
    WaitFor("DirectsPage/ミオ");
    EXPECT_FALSE(Shows("DirectsPage/ImageNewMark")) << "nobody has said anything in it";

    Tap("TalkSelectorButton");
    NotePicture("talk: the selector");
    Tap("ToWorld");
    Tap("ExitArea");
    Write("やめておく");
    Tap("WorldConfirm/NoButton");
    WaitUntilGone("WorldConfirm");
    WaitFor("やめておく");
    // The check of the words fails, so the post must end with the notice, leave no confirmation
    // behind and keep the text in the field.
    servers->Tell("System.WordCheck error 4");
    Write("ばか");
    WaitFor(NotSent);
    WaitUntilGone("WorldConfirm");
    WaitUntilGone(NotSent);
    servers->Forget();
    Tap("ChatButtons");
    WaitFor("ChatInput/ばか");
    Type("な話");
    Return();
    // The field still held ばか, so the whole text is ばかな話. The preview must not show that word, and
    // the world page must later show the same text as the preview.
    const std::string shown = WaitFor("PreviewText/ContentText").Get<TextElement>()->Text();
    EXPECT_EQ(shown.find("ばか"), std::string::npos);
    NotePicture("talk: before a post to the world");
    Wait(1);
    Return();
    WaitFor("WorldPage/" + shown);
    // One was declined, one failed at the word check and one was confirmed, so only a single post
    // may have reached ミオ.
    ASSERT_EQ(mio->WorldChat.OnWorldChatNotification.All.size(), 1);

    // The wait lasts three minutes, so 2:58 is reached two seconds into it.
    WaitFor("2:58");
    NotePicture("talk: the world's wait");
    // The cover belongs to the world channel alone. The area can be spoken to during the wait, and
    // coming back shows the cover again.
    Tap("AreaChannel");
    WaitUntilGone("RestrictionCover");
    Tap("WorldChannel");
    WaitFor("RestrictionCover");
    Pass(180, 2);
    WaitUntilGone("RestrictionCover");
}

TOUR(Talk, TalkInAPartyAGroupAndBetweenTwo) {
    EnterWithMio();
    Tap("TalkTab");
    Tap("PartyChannel");
    WaitFor("これからの募集が、ここに出ます");
    NotePicture("party: no offers");
    const PartyGroup party = *std::get<1>(mio->PartyGroup.SendPartyGroupCreateRequest(
        "草原隊", "", 1, {Me()}, PartyGroupRecruitmentState::DirectJoin));
    WaitFor("TalkToast/パーティへの招待");
    NotePicture("toast: an invitation", 1);
    mio->RecruitmentChat.SendRecruitmentChatRequest(Message, Saying("だれか来て"), party.RecruitmentState);
    WaitFor("OffersPage/公開募集");
    // The offer is on the screen already. It is the invitation that keeps the mark, until it is
    // opened below.
    EXPECT_TRUE(IsMarked("PartyChannel"));
    NotePicture("party: an offer");
    Tap("OffersPage/InvitationsButton");
    NotePicture("party: invitations");
    Tap("ReceivedPartyInvitation/草原隊");
    WaitUntil([] { return !IsMarked("PartyChannel"); }, "the invitation is read");
    NotePicture("party: an invitation");
    Tap("AcceptButton");
    CloseWindows();
    WaitFor("PartyPage/草原隊");
    Write("よろしく");
    WaitFor("PartyPage/よろしく");
    EXPECT_EQ(mio->PartyGroupChat.OnPartyGroupChatNotification.Last<1>().MessageJson, Saying("よろしく"));
    const auto says = [&](const char* text) {
        mio->PartyGroupChat.SendPartyGroupChatRequest(party.Id, Message, Saying(text));
    };
    // Who reads the room needs no toast.
    says("こちらこそ");
    WaitFor("PartyPage/こちらこそ");
    Wait(0.5);
    EXPECT_FALSE(Shows("TalkToast/こちらこそ"));
    mio->PartyGroup.SendPartyGroupUpdateRequest(party.Id, "竜骨の番人", {}, {}, {});
    WaitFor("PartyPage/竜骨の番人");
    // With another tab open the room is no longer in view, so the same kind of line now brings a
    // toast.
    Tap("MissionTab");
    says("いまどこ？");
    WaitFor("TalkToast/いまどこ？");
    NotePicture("party: a toast", 1);
    Tap("TalkTab");

    Tap("PartyPage/NoticeButton");
    Tap("PartyInGame/Switch");
    NotePicture("talk: notices");
    Back();
    WaitUntilGone("CommunicationNoticeEdit");
    // The switch is looked up on the servers once the window is gone, so it has been sent and not
    // merely moved on the screen.
    EXPECT_EQ(servers->Stage.Of(Me()).Silenced,
              std::vector{NotificationSettingCategory::PartyGroupChatInGame});
    Tap("MissionTab");
    says("しずかに");
    WaitUntil([] { return IsMarked("TalkTab"); }, "the tab is marked");
    // The switch takes away the toast but not the mark. The pause gives an unwanted toast time to
    // appear.
    Wait(0.5);
    EXPECT_FALSE(Shows("TalkToast/しずかに"));
    Tap("TalkTab");
    mio->PartyGroup.SendPartyGroupLeaveRequest(party.Id);
    WaitFor("PartyPage/ミオが脱退しました");
    NotePicture("party: a companion has left");
    Tap("PartyPage/DescriptionButton");
    Tap("LeaveButton");
    Tap("Dialog/脱退する");
    // After leaving, the player is back among the offers, where the earlier call by ミオ still
    // stands.
    WaitFor("OffersPage/だれか来て");

    servers->Tell("/chat/group/list error 1");
    Tap("GroupChannel");
    WaitFor("読み込めませんでした");
    servers->Forget();
    // Going to another channel and back asks for the list again, now without the fault.
    Tap("AreaChannel");
    Tap("GroupChannel");
    WaitFor("0/50");
    NotePicture("group: none yet");
    const Group group = *std::get<1>(mio->Group.SendGroupCreateRequest("食べ歩き会", "", 2, {Me()}));
    WaitFor("TalkToast/グループへの招待");
    // Said before the player joins, so the room can show it only from its history.
    mio->GroupChat.SendGroupChatRequest(group.Id, Message, Saying("前からある話"));
    Tap("GroupsPage/InvitationsButton");
    NotePicture("group: invitations");
    Tap("ReceivedGroupInvitation/食べ歩き会");
    NotePicture("group: an invitation");
    Tap("AcceptButton");
    CloseWindows();
    Tap("GroupsPage/食べ歩き会");
    WaitFor("GroupPage/前からある話");

    // The bar still speaks to the group from another tab, and the player's own words are no news.
    Tap("MissionTab");
    Write("おなかすいた");
    Wait(0.5);
    EXPECT_FALSE(IsMarked("TalkTab"));
    Tap("TalkTab");
    WaitFor("GroupPage/おなかすいた");
    EXPECT_FALSE(Shows("ここから未読"));
    Tap("GroupPage/BackButton");
    // The list shows the player's own words as the latest, yet the channel has no mark for them.
    WaitFor("GroupsPage/おなかすいた");
    EXPECT_FALSE(IsMarked("GroupChannel"));
    mio->GroupChat.SendGroupChatRequest(group.Id, Message, Saying("何にする？"));
    WaitFor("GroupsPage/何にする？");
    WaitFor("GroupsPage/ImageNewMark");
    NotePicture("group: the list and a toast", 1);

    // Only those whom the player follows get a toast.
    Tap("DirectChannel");
    WaitFor("0/300");
    NotePicture("direct: none yet");
    mio->Chat.SendDirectChatCreateRequest(Me());
    // The id is the second value of the notification that tells ミオ of the new room, hence Last<1>.
    const int64_t room = mio->DirectChat.OnDirectChatCreateNotification.Last<1>().Id;
    mio->DirectChat.SendDirectChatRequest(room, Message, Saying("ないしょの話"));
    WaitFor("DirectsPage/ないしょの話");
    EXPECT_FALSE(Shows("TalkToast/ないしょの話"));
    With<World::FollowingCharacterMediator>([&](auto& it) { it->RequestFollowSet(mio->Id, true, {}, {}); });
    // The following must have taken hold before the next line is said, or that line would bring no
    // toast either.
    Wait(0.5);
    mio->DirectChat.SendDirectChatRequest(room, Message, Saying("読んでね"));
    WaitFor("TalkToast/読んでね");
    NotePicture("direct: the list and a toast", 1);

    // Neither a new start nor a list that fails takes the marks away.
    mio.reset();
    Pass(1);
    RestartGame();
    servers->Tell("/chat/direct/list error 1");
    Enter();
    // The two are the group with 何にする？ and the talk with ミオ. The list of private talks is refused,
    // so the second cannot have come from there.
    WaitUntil([] { return TalkRecord::Instance()->Unreads().size() == 2; }, "both rooms are unread");
    servers->Forget();
    WaitUntil([] { return IsMarked("TalkTab"); }, "the tab is marked");
    Tap("TalkTab");
    Tap("GroupChannel");
    Tap("GroupsPage/食べ歩き会");
    WaitFor("GroupPage/何にする？");
    NotePicture("group: unread after a new start");
    // Places are measured upwards, so a greater y stands higher: the player's own line is above
    // the bar, and what is unread is below it.
    EXPECT_GT(PlaceOf("GroupPage/おなかすいた").y, Sight::PlaceOf(WaitFor("ここから未読"))->YMax());
    // The group has been read, but the talk with ミオ has not, so the tab keeps its mark.
    EXPECT_TRUE(IsMarked("TalkTab"));

    // Without the chat server a room opens all the same, the field goes on, and sending says so.
    servers->Tell("chat silent");
    Tap("DirectChannel");
    Tap("DirectsPage/ミオ");
    WaitFor("InputBar/ミオに話す");
    // The server gives no answer, neither a history nor an error. The way back must work during
    // that time too.
    Wait(1.5);
    EXPECT_TRUE(TryTap("DirectPage/BackButton"));
    // Now the link breaks, so the room learns at once that its past cannot be had and says so.
    servers->Tell("chat hang-up");
    Wait(0.5);
    Tap("DirectsPage/ミオ");
    WaitFor("DirectPage/読み込めませんでした");
    Write("もしもし");
    WaitFor(NotSent);
    NotePicture("direct: without the chat server");
}

TOUR(Talk, TalkWithTheTownsPeopleAndOnAQuest) {
    servers->Stage.BringResidents();
    Enter();
    WaitUntil([] { return IsMarked("TalkTab"); }, "the newcomer is greeted");
    Tap("TalkTab");
    Tap("DirectChannel");
    Tap("DirectsPage/ミナ");
    Write("はじめまして");
    WaitFor("DirectPage/こんにちは！");
    NotePicture("direct: a room");
    // The answer came into the open room and was seen there, so it leaves no mark.
    EXPECT_FALSE(IsMarked("DirectChannel"));

    const auto wide = Foundation::AssetSystem::LoadAssetAsync<PrivateListItem>("ui/chat/PrivateListItem");
    WaitUntil([&] { return wide.IsCompleted(); }, "the wide row");
    const int64_t time = Clock::UtcMilliseconds();
    // The row is put up by hand to give it a group whose IconId has no picture. Name and time must
    // show all the same. It is destroyed afterwards, so that later searches do not find it.
    PrivateListItem& row = *Instantiate(wide.Result(), &WaitFor("DirectPage/Body"));
    row.SetupItem(ChatRoomPlusExt::ToChatRoomPlus({.Category = ChatCategory::Group,
                                                   .Name = "絵のない会",
                                                   .IconId = 999,
                                                   .LastMessage = "やあ",
                                                   .LastMessagedAt = time}));
    WaitFor("絵のない会");
    WaitFor(FormatDate("MM/dd HH:mm", Clock::LocalTime(time)));
    Destroy(&row.Object());

    // A call for help founds a party, and shares the world's wait.
    Tap("PartyChannel");
    WaitFor("OffersPage/ぬし討伐の作戦会議");
    servers->Stage.StartQuest(Me(), 202);
    Wait(1);
    WaitForField();
    Tap("InformationButton");
    Tap("QuestInformation/DecideButton");
    Tap("RecruitConfirm/InputField");
    // End goes behind the text that the field has already, so the typed words follow it: the world
    // page shows 倒す はじめてです.
    Input::PressKey({.Key = Key::End});
    Return();
    Type("はじめてです");
    Tap("RecruitConfirm/Title");
    NotePicture("talk: a call for help");
    Tap("RecruitConfirm/YesButton");
    CloseWindows();
    Tap("TalkTab");
    WaitFor("PartyPage/スライム大発生");
    Tap("WorldChannel");
    WaitFor("WorldPage/倒す はじめてです");
    // Nothing was written in the world channel itself, so the wait that is seen here comes from
    // the call.
    WaitFor("RestrictionText");
    NotePicture("talk: the call in the world");

    // It soon passes out of the world's talk.
    Pass(61, 1);
    Tap("AreaChannel");
    Tap("WorldChannel");
    WaitFor("WorldPage/これからの発言が、ここに出ます");

    // The party lasts, and the next call is about another quest.
    Pass(180, 2);
    servers->Stage.StartQuest(Me(), 303);
    Wait(1);
    WaitForField();
    Tap("InformationButton");
    Tap("QuestInformation/DecideButton");
    Tap("RecruitConfirm/YesButton");
    CloseWindows();
    // Asks the servers for the party's name: the second call must rename the party that is there,
    // although the first quest gave it another name.
    WaitUntil([&] { return servers->Rooms.PartyOf(Me())->Name == "第2章「ゴブリンのいたずら」"; },
              "its new name");
}

// ミオ's room has no message while six others have one. It must still be found in the list, both
// right after it was begun and after a new start.
TEST_F(Talk, WhoHasJustBegunATalkSeesItAmongMany) {
    EnterWithMio();
    for (const char* name : {"ハル", "ナギ", "ソラ", "ユイ", "レン", "アキ"})
        servers->Stage.WriteTo(servers->Stage.AddPlayer(name, 1), Me(), "やあ");
    Tap("TalkTab");
    Tap("DirectChannel");
    WaitFor("6/300");
    ShowWindow("CharacterProfileUI", nullptr, mio->Id);
    Tap("TalkButton");
    WaitFor("「トーク」の「個人」を開くと、話せます");
    CloseWindows();
    WaitFor("DirectsPage/ミオ");
    RestartGame();
    Enter();
    Tap("TalkTab");
    Tap("DirectChannel");
    WaitFor("DirectsPage/ミオ");
}

TEST_F(Talk, WhatIsSaidWhileThePanelIsCollapsedOrBehindAMenuIsReadOnceItIsSeen) {
    EnterAndReadMio();
    // As on each quest.
    GeneralInformationAdjuster::Get(false)->PutAway();
    Wait(1);
    servers->Stage.WriteTo(mio->Id, Me(), "ねえ");
    // ミオ's room is still the open one, but nothing counts as read while the panel is away. Only
    // when the tap brings it back does the mark go.
    WaitUntil([] { return IsMarked("TalkTab"); }, "the mark");
    Tap("TalkTab");
    WaitFor("DirectPage/ここから未読");
    WaitUntil([] { return !IsMarked("TalkTab"); }, "the mark's end");
    // By the next time it has been read, also where the talk has been gone through anew meanwhile.
    GeneralInformationAdjuster::Get(false)->PutAway();
    Wait(1);
    // Whom one blocks decides which lines are drawn, so blocking somebody who is not in this talk
    // has it gone through anew. The bar must not come back with that.
    With<World::NgCharacterMediator>(
        [&](auto& it) { it->RequestNgCharacterSet(servers->Stage.AddPlayer("ハル", 1), true, {}, {}); });
    Wait(1);
    Tap("TalkTab");
    Wait(1);
    EXPECT_TRUE(Shows("DirectPage/ねえ"));
    EXPECT_FALSE(Shows("ここから未読"));

    Tap("MenuButton");
    WaitFor("WeaponDeckEditCard");
    Wait(1);
    servers->Stage.WriteTo(mio->Id, Me(), "どこ？");
    Wait(1);
    // The record is asked and not the tab, which lies behind the menu at this moment.
    EXPECT_EQ(Need(TalkRecord::Instance()).Unreads().size(), 1);
    Back();
    WaitFor("DirectPage/どこ？");
    WaitUntil([] { return !IsMarked("TalkTab"); }, "the mark's end");
}

TEST_F(Talk, WhatIsSaidBeforeThePlayerSetsOutIsNotReadOnTheWay) {
    EnterAndReadMio();
    servers->Stage.MarkCleared(Me(), {201});
    Tap("QuestBoardButton");
    Tap("QuestBanner_2");
    Tap("QuestMapNode_202");
    WaitFor("StartButton");
    // The message comes while the quest board lies over the open room. On the way into the quest
    // the board goes, and the room must not count as seen in passing.
    servers->Stage.WriteTo(mio->Id, Me(), "どこ？");
    Wait(1);
    Tap("StartButton");
    WaitFor("クリア条件", 20);
    Wait(3);
    EXPECT_TRUE(IsMarked("TalkTab"));
}

TEST_F(Talk, ATalkThatIsChosenWhileThePanelIsCollapsedIsReadOnceItIsSeen) {
    EnterWithMio();
    const PartyGroup party = *std::get<1>(mio->PartyGroup.SendPartyGroupCreateRequest(
        "草原隊", "", 1, {Me()}, PartyGroupRecruitmentState::None));
    With<World::PartyCacheMediator>([&](auto& it) { it->RequestPartyInvitationAccept(party, {}, {}); });
    // The servers must count the player as a member first, or the lines that follow would not
    // reach him.
    WaitUntil([&] { return servers->Rooms.PartyOf(Me()); }, "the party");
    for (int i = 0; i < 12; ++i)
        mio->PartyGroupChat.SendPartyGroupChatRequest(party.Id, Message, Saying("ねえ" + std::to_string(i)));
    GeneralInformationAdjuster::Get(false)->PutAway();
    Wait(1);
    Tap("TalkSelectorButton");
    Tap("ToParty");
    Tap("ExitArea");
    Wait(1);
    // Choosing the party decides whom the bar speaks to. With the panel away none of the twelve
    // lines has been seen, so the mark must stay.
    EXPECT_TRUE(IsMarked("TalkTab"));
    Tap("TalkTab");
    WaitUntil([] { return !IsMarked("TalkTab"); }, "the mark's end");
    WaitFor("PartyPage/ここから未読");
    NotePicture("talk: what was unread", 1);
}

TEST_F(Talk, WhatIsSaidWhileOlderMessagesAreReadIsMarkedUntilItIsSeen) {
    EnterAndReadMio();
    for (int i = 0; i < 12; ++i) servers->Stage.WriteTo(mio->Id, Me(), "ねえ" + std::to_string(i));
    WaitFor("DirectPage/ねえ11");
    VirtualList& list = *WaitFor("DirectPage/List").Get<VirtualList>();
    // Row 0 is the newest, so going to RowCount() leads to the oldest end.
    list.GoTo(list.RowCount(), 0);
    Wait(0.5);
    // Scrolling up through what was already read makes nothing unread.
    EXPECT_FALSE(IsMarked("TalkTab"));
    servers->Stage.WriteTo(mio->Id, Me(), "どこ？");
    WaitUntil([] { return IsMarked("TalkTab"); }, "the mark");
    // It stays the first of the unread.
    Tap("MenuButton");
    WaitFor("WeaponDeckEditCard");
    Wait(1);
    Back();
    Wait(1);
    servers->Stage.WriteTo(mio->Id, Me(), "ねえってば");
    Wait(1);
    // Sixty short of the newest end, the bar is in view. どこ？ must stand below it, which shows that
    // the bar did not move on to the later ねえってば.
    list.GoTo(0, -60);
    Wait(0.5);
    EXPECT_LT(PlaceOf("DirectPage/どこ？").y, PlaceOf("DirectPage/ここから未読").y);
    // A finger need not reach the very end.
    list.GoTo(0, -10);
    WaitUntil([] { return !IsMarked("TalkTab"); }, "the mark's end");
    WaitFor("DirectPage/ここから未読");

    // A tap on a mark leads there.
    const auto read = [&](const char* mark, const std::function<void()>& leave) {
        // Scrolls to the oldest end, leaves in the given way, and has a line arrive. The list is
        // not scrolled by hand afterwards, so the mark can go only if the tap leads to the newest
        // line.
        list.GoTo(list.RowCount(), 0);
        Wait(0.5);
        leave();
        Wait(1);
        servers->Stage.WriteTo(mio->Id, Me(), "まだ？");
        WaitUntil([] { return IsMarked("TalkTab"); }, "the mark");
        Tap(mark);
        WaitUntil([] { return !IsMarked("TalkTab"); }, "the mark's end");
    };
    // The four cases are staying in the room, being in another channel, being in another tab, and
    // having the panel collapsed. The mark that is tapped is the channel's while the talk tab is
    // open, and the tab's otherwise.
    read("DirectChannel", [] {});
    read("DirectChannel", [] { Tap("AreaChannel"); });
    read("TalkTab", [] { Tap("MissionTab"); });
    read("TalkTab", [] { GeneralInformationAdjuster::Get(false)->PutAway(); });
}

TEST_F(Talk, WhatIsSaidBehindAWindowStaysMarkedUntilItIsSeen) {
    EnterAndReadMio();
    ShowWindow("CharacterProfileUI", nullptr, mio->Id);
    Wait(1);
    servers->Stage.WriteTo(mio->Id, Me(), "ねえ");
    Wait(1);
    // The room is open and at its newest line, but a window lies over it, so the line has not been
    // seen.
    EXPECT_TRUE(IsMarked("DirectChannel"));
    CloseWindows();
    WaitFor("DirectPage/ここから未読");
    EXPECT_FALSE(IsMarked("DirectChannel"));
}

TEST_F(Talk, ATalkIsFoundAtItsNewestAfterThePanelWasCollapsed) {
    EnterAndReadMio();
    for (int i = 0; i < 12; ++i) servers->Stage.WriteTo(mio->Id, Me(), "ねえ" + std::to_string(i));
    WaitFor("DirectPage/ねえ11");
    GeneralInformationAdjuster::Get(false)->PutAway();
    Wait(1);
    // The tab is changed while the panel is collapsed, so the list is hidden in two ways before it
    // comes back. It must still stand at ねえ11 and not somewhere among the older lines.
    Tap("MissionTab");
    Wait(1);
    Tap("TalkTab");
    Wait(1);
    EXPECT_TRUE(Shows("DirectPage/ねえ11"));
}

TEST_F(Talk, WhoHasGrownIsListedSoWhenTheListIsSeenAgain) {
    EnterWithMio();
    servers->Stage.WriteTo(mio->Id, Me(), "やあ");
    Tap("TalkTab");
    Tap("DirectChannel");
    WaitFor("DirectsPage/Lv.1");
    servers->Stage.RaiseToLevel(mio->Id, 5);
    // Leaving the tab and coming back is what has the levels asked for again.
    Tap("FriendTab");
    Tap("TalkTab");
    WaitFor("DirectsPage/Lv.5");

    // Nobody has asked for it, so a line that fails ends nothing.
    Wait(11);
    servers->Tell("http hang-up");
    servers->Stage.RaiseToLevel(mio->Id, 6);
    Tap("FriendTab");
    Tap("TalkTab");
    Wait(3);
    EXPECT_FALSE(Shows("Dialog"));
}

TEST_F(Talk, WhatABlockedPlayerSaysIsNeitherListedNorNew) {
    EnterWithMio();
    mio->Chat.SendDirectChatCreateRequest(Me());
    const int64_t room = mio->DirectChat.OnDirectChatCreateNotification.Last<1>().Id;
    const auto says = [&](const char* text) {
        mio->DirectChat.SendDirectChatRequest(room, Message, Saying(text));
    };
    says("やあ");
    Tap("TalkTab");
    Tap("DirectChannel");
    WaitFor("DirectsPage/やあ");
    EXPECT_TRUE(IsMarked("DirectChannel"));

    With<World::NgCharacterMediator>([&](auto& it) { it->RequestNgCharacterSet(mio->Id, true, {}, {}); });
    WaitUntilGone("DirectsPage/やあ");
    says("ねえ");
    Wait(1);
    // The blocked player's row stays in the list, without his latest words and without a mark.
    EXPECT_TRUE(Shows("DirectsPage/ミオ"));
    EXPECT_FALSE(Shows("DirectsPage/ねえ") || Shows("DirectsPage/ImageNewMark") || IsMarked("DirectChannel"));

    // Also before the rooms are listed. A look at his silent talk reads nothing.
    RestartGame();
    // With the list refused, the client knows of no rooms when the line arrives, and must still
    // see that its sender is blocked.
    servers->Tell("/chat/direct/list error 1");
    Enter();
    says("おーい");
    Wait(1);
    EXPECT_FALSE(IsMarked("TalkTab"));
    servers->Forget();
    Tap("TalkTab");
    Tap("DirectChannel");
    Tap("DirectsPage/ミオ");
    Wait(1);
    EXPECT_FALSE(Shows("DirectPage/おーい"));
    Tap("DirectPage/BackButton");

    // Who listens to him again finds it, and has then read it for good.
    With<World::NgCharacterMediator>([&](auto& it) { it->RequestNgCharacterSet(mio->Id, false, {}, {}); });
    WaitFor("DirectsPage/ImageNewMark");
    Tap("DirectsPage/ミオ");
    WaitFor("DirectPage/ねえ");
    WaitFor("DirectPage/おーい");
    Wait(1);
    // That he has been read must be stored on the device, or the new start would bring the mark
    // back.
    RestartGame();
    Enter();
    Tap("TalkTab");
    Tap("DirectChannel");
    WaitFor("DirectsPage/おーい");
    Wait(1);
    EXPECT_FALSE(IsMarked("DirectChannel"));
}

TEST_F(Talk, WhatABlockedFriendHasWrittenIsNewOnceHeIsLetGoHoweverItCame) {
    EnterAndReadMio();
    Tap("DirectPage/BackButton");
    const int64_t room = servers->Rooms.Of(ChatCategory::Direct, Me()).at(0)->Id;
    // Posts on the servers in ミオ's name, so the line is in the room whether or not the player's
    // game is running or linked at that moment.
    const auto says = [&](const std::string& text) {
        Server::PostInRoom(Need(servers->Realm.Find(mio->Id)), ChatCategory::Direct, room,
                           Server::Post::Saying(text));
    };
    const auto setBlocked = [&](bool isBlocked) {
        With<World::NgCharacterMediator>(
            [&](auto& it) { it->RequestNgCharacterSet(mio->Id, isBlocked, {}, {}); });
        Wait(1);
    };
    // The player's own line is newer than the hidden one. Writing in the room must not count as
    // having read what the block has kept from him.
    const auto answer = [&] {
        says("ねえ");
        Tap("DirectsPage/ミオ");
        Write("いそがしい");
        WaitFor("DirectPage/いそがしい");
        EXPECT_FALSE(Shows("ここから未読"));
        Tap("DirectPage/BackButton");
    };
    // The line is said between the restart and the login, so it is already waiting in the room
    // when the player comes in.
    const auto startAnew = [&] {
        RestartGame();
        says("おーい");
        Enter();
        Tap("TalkTab");
        Tap("DirectChannel");
    };
    // The line is said while the link is down, so it comes with what is fetched after the link is
    // back.
    const auto loseTheChatServer = [&] {
        LoseTheChatServer();
        says("いる？");
        servers->Forget();
        WaitUntil([&] { return servers->Realm.Find(Me())->ChatLink; }, "the chat server", 30);
    };
    // text is the hidden line and latest the words that the row shows once the block is lifted.
    // They differ only in the first case, where the player's own いそがしい came after ねえ.
    const struct {
        std::string text, latest;
        std::function<void()> comes;
    } cases[] = {{"ねえ", "いそがしい", answer},
                 {"おーい", "おーい", startAnew},
                 {"いる？", "いる？", loseTheChatServer}};
    for (const auto& [text, latest, comes] : cases) {
        SCOPED_TRACE(text);
        setBlocked(true);
        comes();
        Wait(2);
        EXPECT_FALSE(IsMarked("TalkTab"));
        setBlocked(false);
        // setBlocked has waited a second, so the mark must be there by now, without anything new
        // being said.
        EXPECT_TRUE(IsMarked("TalkTab"));
        Tap("DirectsPage/" + latest);
        WaitFor("DirectPage/" + text);
        WaitFor("DirectPage/ここから未読");
        Tap("DirectPage/BackButton");
    }
    // He has said nothing more.
    setBlocked(true);
    Tap("DirectsPage/ミオ");
    Write("またね");
    WaitFor("DirectPage/またね");
    setBlocked(false);
    EXPECT_FALSE(IsMarked("TalkTab"));
}

TEST_F(Talk, NothingIsLostWhileTheChatServerIsAway) {
    Enter();
    const int64_t haru = servers->Stage.AddPlayer("ハル", 1), nagi = servers->Stage.AddPlayer("ナギ", 1);
    servers->Stage.WriteTo(haru, Me(), "もうすぐ行くね");
    Tap("TalkTab");
    Tap("DirectChannel");
    Tap("DirectsPage/ハル");
    WaitFor("DirectPage/もうすぐ行くね");

    servers->Tell("chat hang-up");
    Wait(0.5);
    Write("待ってる");
    WaitFor(NotSent);
    // One letter goes to the room that is open and one comes from somebody new, so both an old
    // room and a new one have to catch up.
    servers->Stage.WriteTo(haru, Me(), "どこにいる？");
    servers->Stage.WriteTo(nagi, Me(), "はじめまして");
    servers->Forget();
    // The history is held back for two seconds, so that the next live line overtakes the one that
    // was missed.
    servers->Tell("DirectChat.DirectChatHistory late 2");
    WaitUntil([&] { return servers->Realm.Find(Me())->ChatLink; }, "the chat server", 30);
    Wait(0.5);
    servers->Stage.WriteTo(haru, Me(), "先に行くよ");
    WaitFor("DirectPage/先に行くよ");
    EXPECT_FALSE(Shows("DirectPage/どこにいる？"));
    // The missed line comes later but was said earlier, so it must be put in above the live one.
    EXPECT_GT(PlaceOf("DirectPage/どこにいる？").y, PlaceOf("DirectPage/先に行くよ").y);
    Tap("ChatButtons");
    WaitFor("ChatInput/待ってる");
    Return();
    WaitFor("DirectPage/待ってる");
    Tap("DirectPage/BackButton");
    WaitFor("DirectsPage/はじめまして");
    EXPECT_TRUE(IsMarked("DirectChannel"));

    Tap("DirectsPage/ハル");
    servers->Tell("chat hang-up");
    Wait(0.5);
    Write("ないしょだよ");
    WaitFor(NotSent);
    servers->Forget();
    Tap("AreaChannel");
    Tap("ChatButtons");
    WaitFor("ChatInput");
    // Text that could not be sent belongs to the talk it was written for. It must not turn up in
    // the area, and is back once the private talk is chosen again.
    EXPECT_FALSE(Shows("ChatInput/ないしょだよ"));
    Back();
    Tap("DirectChannel");
    WaitFor("ChatInput/ないしょだよ");
}

TEST_F(Talk, WhatIsSaidIsSeenThoughTheRoomsPastIsLate) {
    Enter();
    servers->Stage.WriteTo(servers->Stage.AddPlayer("ハル", 1), Me(), "もうすぐ行くね");
    // After the restart the client has nothing of this room in memory, so its past depends on the
    // delayed answer.
    RestartGame();
    servers->Tell("DirectChat.DirectChatHistory late 9");
    Enter();
    Tap("TalkTab");
    Tap("DirectChannel");
    Tap("DirectsPage/ハル");
    Write("待ってる");
    // Only one second is allowed, far less than the nine of the history, so the line cannot have
    // waited for it.
    WaitFor("DirectPage/待ってる", 1);
    EXPECT_FALSE(Shows("DirectPage/もうすぐ行くね") || Shows("読み込めませんでした"));
    // When the past comes at last, it goes above what was said in the meantime.
    EXPECT_GT(PlaceOf("DirectPage/もうすぐ行くね").y, PlaceOf("DirectPage/待ってる").y);
}

TEST_F(Talk, WhereThePlayerIsJustSpeakingIsNoSilence) {
    Enter();
    Tap("TalkTab");
    const char* silence = "AreaPage/これからの発言が、ここに出ます";
    // At the start of the second round the notice of silence must be back, because the first
    // message was refused.
    for (const char* outcome : {"error 2", "late 3"}) {
        WaitFor(silence);
        servers->Forget();
        servers->Tell(Format("Chat.AreaChat {0}", outcome));
        Write("こんにちは");
    }
    // The answer takes three seconds. One second in, the notice must be gone although the message
    // is not confirmed yet.
    Wait(1);
    EXPECT_FALSE(Shows(silence));
    WaitFor("AreaPage/こんにちは");
}

TEST_F(Talk, APartyThatWasLeftLeavesNoMark) {
    EnterWithMio();
    const PartyGroup party = *std::get<1>(mio->PartyGroup.SendPartyGroupCreateRequest(
        "草原隊", "", 1, {Me()}, PartyGroupRecruitmentState::None));
    Wait(1);
    With<World::PartyCacheMediator>([&](auto& parties) {
        bool hasJoined = false, hasLeft = false;
        parties->RequestPartyInvitationAccept(party, [&] { hasJoined = true; }, {});
        WaitUntil([&] { return hasJoined; }, "the party");
        Tap("TalkTab");
        mio->PartyGroupChat.SendPartyGroupChatRequest(party.Id, Message, Saying("よろしく"));
        WaitUntil([] { return IsMarked("PartyChannel"); }, "the mark");
        // The last word is told only after the way out is confirmed, and its time lies 100
        // milliseconds ahead. By time alone it would be new, so it must be left out because the
        // party was left.
        parties->RequestPartyLeave(party.Id, [&] { hasLeft = true; }, {});
        WaitUntil([&] { return hasLeft; }, "the way out");
        // A last word was on its way.
        servers->Realm.Find(Me())->TellInChat(servers->Chat.PartyGroupChat->OnPartyGroupChatNotification,
                                              party.Id,
                                              ChatMessage{.CharacterId = mio->Id,
                                                          .MessageJson = Saying("またね"),
                                                          .MessagedAt = Clock::UtcMilliseconds() + 100});
    });
    Wait(1);
    EXPECT_FALSE(IsMarked("PartyChannel"));
    EXPECT_FALSE(IsMarked("TalkTab"));

    // Nor is it unread for who comes back.
    mio->PartyGroup.SendPartyGroupInviteRequest(party.Id, {Me()});
    Wait(2);
    With<World::PartyCacheMediator>([&](auto& it) { it->RequestPartyInvitationAccept(party, {}, {}); });
    Wait(1);
    mio->PartyGroupChat.SendPartyGroupChatRequest(party.Id, Message, Saying("おかえり"));
    WaitUntil([] { return IsMarked("PartyChannel"); }, "the mark");
    Tap("PartyChannel");
    // Joining again draws the line: またね, from before it, stands above the bar, and おかえり, said
    // after it, stands below.
    const float bar = PlaceOf("PartyPage/ここから未読").y;
    EXPECT_LT(PlaceOf("PartyPage/おかえり").y, bar);
    EXPECT_GT(PlaceOf("PartyPage/またね").y, bar);
}

// Who arrives is told of the calls for members that still stand.
TEST_F(Talk, ACallThatWasReadIsNotUnreadAfterANewStart) {
    servers->Stage.BringResidents();
    for (const bool isFirst : {true, false}) {
        Enter();
        Wait(4);
        Tap("TalkTab");
        Tap("PartyChannel");
        WaitFor("OffersPage/公開募集");
        // On the first visit the calls are new and have the bar. On the second the same calls are
        // told again, and the stored record must know them.
        EXPECT_EQ(Shows("OffersPage/ここから未読"), isFirst);
        const int64_t now = Clock::UtcMilliseconds();
        RestartGame();
        // The clock is put back to where it stood before the restart, so no time lies between the
        // two visits.
        Clock::SetUtcMilliseconds(now);
    }
}

TEST_F(Talk, WhoComesBackToAGroupReadsWhatWasSaidWithoutHim) {
    EnterWithMio();
    const Group group = *std::get<1>(mio->Group.SendGroupCreateRequest("食べ歩き会", "", 2, {Me()}));
    const auto says = [&](const char* text) {
        mio->GroupChat.SendGroupChatRequest(group.Id, Message, Saying(text));
    };
    const auto open = [&] {
        With<World::GroupCacheMediator>([&](auto& it) { it->RequestGroupInvitationAccept(group, {}, {}); });
        Tap("GroupsPage/食べ歩き会");
    };
    Wait(1);
    Tap("TalkTab");
    Tap("GroupChannel");
    says("よろしく");
    open();
    WaitFor("GroupPage/よろしく");
    With<World::GroupCacheMediator>([&](auto& it) { it->RequestGroupLeave(group.Id, {}, {}); });
    WaitFor("グループに入っていません");
    // Said while the player is out of the group. After he joins again it comes with the history
    // and does not count as unread.
    says("さびしくなるね");
    mio->Group.SendGroupInviteRequest(group.Id, {Me()});
    Wait(1);
    open();
    WaitFor("GroupPage/さびしくなるね");
    EXPECT_FALSE(Shows("ここから未読"));
}

// Each message has the list built anew, for which nobody waits.
TEST_F(Talk, WhoLooksAtHisGroupsStaysAndSeesWhatIsNewWhileTheyCannotBeHad) {
    EnterWithMio();
    const Group group = *std::get<1>(mio->Group.SendGroupCreateRequest("食べ歩き会", "", 2, {Me()}));
    Wait(1);
    With<World::GroupCacheMediator>([&](auto& it) { it->RequestGroupInvitationAccept(group, {}, {}); });
    Tap("TalkTab");
    Tap("GroupChannel");
    WaitFor("1/50");
    servers->Tell("/chat/group/list hang-up");
    mio->GroupChat.SendGroupChatRequest(group.Id, Message, Saying("よろしく"));
    // The count goes once the list is built anew and the request fails. The row must stay, with
    // the new line and its mark, and no dialog may open.
    WaitUntilGone("1/50");
    Wait(3);
    EXPECT_TRUE(Shows("GroupsPage/よろしく") && Shows("GroupsPage/ImageNewMark") && !Shows("Dialog"));
}

TEST_F(Talk, WhatIsSaidWhileTheRoomsAreStillListedStaysMarked) {
    EnterWithMio();
    const PartyGroup party = *std::get<1>(mio->PartyGroup.SendPartyGroupCreateRequest(
        "草原隊", "", 1, {Me()}, PartyGroupRecruitmentState::None));
    With<World::PartyCacheMediator>([&](auto& it) { it->RequestPartyInvitationAccept(party, {}, {}); });
    Wait(1);
    servers->Tell("/chat/group/list late 4");
    // The way through the error scene logs the player in again within the running game, so what
    // the client holds in memory is put to the test as well.
    SceneDirector::MoveToErrorScene(SceneDirector::GeneralErrorDialogId);
    Tap("再接続");
    Enter();
    mio->PartyGroupChat.SendPartyGroupChatRequest(party.Id, Message, Saying("おかえり"));
    WaitUntil([] { return IsMarked("TalkTab"); }, "the mark");
    // Six seconds outlast the four of the delayed list. When the rooms are listed at last, that
    // must not clear a mark set before.
    Wait(6);
    EXPECT_TRUE(IsMarked("TalkTab"));
}

TEST_F(Talk, AnInvitationLosesItsMarkWhenItIsReadAlsoWhereTheListIsRefused) {
    EnterWithMio();
    const PartyGroup party = *std::get<1>(mio->PartyGroup.SendPartyGroupCreateRequest(
        "草原隊", "", 1, {Me()}, PartyGroupRecruitmentState::None));
    WaitUntil([] { return IsMarked("TalkTab"); }, "the mark");
    RestartGame();
    servers->Tell("/party_group/invitation error 1");
    servers->Tell("/group/invitation error 1");
    Enter();
    // The lists of invitations are refused, so the mark cannot come from them after the restart.
    WaitUntil([] { return IsMarked("TalkTab"); }, "the mark");
    // Reading must take the mark away at once, even though no list has confirmed that the
    // invitation is there.
    ReceivedPartyInvitationRecord::Instance()->Read(party.Id);
    EXPECT_FALSE(IsMarked("TalkTab"));

    // By now the tries are far between.
    Wait(40);
    servers->Forget();
    mio->Group.SendGroupCreateRequest("食べ歩き会", "", 2, {Me()});
    // Three seconds are too short to wait for the next rare try, so the news of the second
    // invitation must bring one by itself.
    WaitUntil([] { return IsMarked("TalkTab"); }, "the mark", 3);
}

TEST_F(Talk, WhatComesBackWhileThePlayerTypesIsThereForTheNextMessage) {
    Enter();
    Tap("TalkTab");
    servers->Tell("Chat.AreaChat silent");
    Write("いまどこ？");
    Wait(0.5);
    servers->Forget();
    Tap("ChatButtons");
    Type("もう");
    WaitFor(Unanswered, 40);
    // The text that comes back must not mix with what is being typed. もう stays alone in the field,
    // and いまどこ？ returns only once もう着いた has been sent.
    Tap(glm::vec2(540, 600));
    WaitFor("ChatInput/もう");
    Tap("ChatButtons");
    Type("着いた");
    Return();
    WaitFor("AreaPage/もう着いた");
    WaitFor("ChatInput/いまどこ？");
}

TEST_F(Talk, WhatWasBeingWrittenOutlastsALostLinkAndBlanksSayNothing) {
    Enter();
    Tap("TalkTab");
    // A full-width and an ordinary space. Only one time is found on the page below, so the blanks
    // were not sent.
    Write("　 ");
    Write("やあ");
    WaitFor("AreaPage/やあ");
    EXPECT_EQ(Sight::Find("AreaPage/TimeText").size(), 1u);
    Tap("ChatButtons");
    Type("もうすぐ");
    SceneDirector::MoveToErrorScene(803000000);
    Tap("再接続");
    WaitFor("ChatInput/もうすぐ", 60);
}

TEST_F(Talk, WhatIsSaidAfterThePlayerHasReadStaysMarkedHoweverLateTheRoomsAreListed) {
    Enter();
    const int64_t haru = servers->Stage.AddPlayer("ハル", 1), me = Me();
    servers->Stage.WriteTo(haru, me, "いる？");
    WaitUntil([] { return IsMarked("TalkTab"); }, "the mark");
    Pass(1);
    RestartGame();
    servers->Tell("/chat/direct/list error 1");
    Enter();
    WaitUntil([] { return IsMarked("TalkTab"); }, "the mark");
    Wait(1);
    // Read through the record, as no list of rooms is there to open the talk from.
    TalkRecord::Get_Read(TalkRecord::Instance()->Unreads().at(0));
    EXPECT_FALSE(IsMarked("TalkTab"));
    Tap("TalkTab");
    Tap("DirectChannel");
    WaitFor("読み込めませんでした");
    servers->Stage.WriteTo(haru, me, "おーい");
    servers->Forget();
    WaitFor("DirectsPage/おーい", 30);
    // Only いる？ had been read. When the rooms are listed at last, the earlier reading must not
    // cover おーい as well.
    EXPECT_TRUE(IsMarked("TalkTab"));
}

// The answer to the one who joins may be slower than the talk.
TEST_F(Talk, WhatIsSaidWhileThePlayerJoinsIsMarked) {
    EnterWithMio();
    const Group group = *std::get<1>(mio->Group.SendGroupCreateRequest("食べ歩き会", "", 2, {Me()}));
    Tap("TalkTab");
    // Fetches a list before the joining, so the client holds one without this group when the line
    // arrives.
    With<World::GroupCacheMediator>([&](auto& it) { it->RequestGroupList({}, {}); });
    Wait(1);
    servers->Tell("game lag 60");
    Wait(0.1);
    With<World::GroupCacheMediator>([&](auto& it) { it->RequestGroupInvitationAccept(group, {}, {}); });
    // Asks the servers' own list of members, because the client's answer is held back by the lag
    // and it does not know yet that it has joined.
    const auto hasJoined = [&] {
        return Server::Contains(servers->Rooms.Find(ChatCategory::Group, group.Id)->Members, Me());
    };
    WaitUntil(hasJoined, "the group");
    mio->GroupChat.SendGroupChatRequest(group.Id, Message, Saying("ようこそ"));
    Wait(0.5);
    servers->Forget();
    WaitUntil([] { return IsMarked("GroupChannel"); }, "the mark");
}

TEST_F(Talk, WhatWasMissedComesWithOneToastAndWithoutWhatWasSaidBeforeJoining) {
    EnterWithMio();
    const Group group = *std::get<1>(mio->Group.SendGroupCreateRequest("食べ歩き会", "", 2, {Me()}));
    for (int i = 0; i < 5; ++i) mio->GroupChat.SendGroupChatRequest(group.Id, Message, Saying("昔の話"));
    Wait(1);
    With<World::GroupCacheMediator>([&](auto& it) { it->RequestGroupInvitationAccept(group, {}, {}); });
    With<World::FollowingCharacterMediator>([&](auto& it) { it->RequestFollowSet(mio->Id, true, {}, {}); });
    servers->Stage.WriteTo(mio->Id, Me(), "やあ");
    // Gives the toast for やあ time to go, so that it is not counted below.
    Wait(6);
    LoseTheChatServer();
    // The link comes back with nothing new. The five lines from before the joining must not be
    // taken for something missed.
    EXPECT_EQ(MostToastsAtOnceWhenItIsBack(), 0u);

    LoseTheChatServer();
    // Forty letters from somebody the player follows would each be worth a toast. Coming together
    // after the break, they may show no more than one at a time.
    for (int i = 0; i < 40; ++i) servers->Stage.WriteTo(mio->Id, Me(), Format("第{0}話", i));
    EXPECT_EQ(MostToastsAtOnceWhenItIsBack(), 1u);
}

TEST_F(Talk, ToastsAndTheTickerComeThoughTheLoginCouldNotHaveThem) {
    EnterWithMio();
    With<World::FollowingCharacterMediator>([&](auto& it) { it->RequestFollowSet(mio->Id, true, {}, {}); });
    Wait(1);
    const int64_t me = Me();
    RestartGame();
    servers->Tell("/notification/setting error 1");
    servers->Tell("/telop error 1");
    Enter();
    Wait(3);
    // Both requests have failed at the login. The ticker must come later without a new login, and
    // so must the settings on which the toast depends.
    EXPECT_FALSE(Shows("TelopItem"));
    servers->Forget();
    WaitFor("TelopItem", 20);
    Wait(10);
    servers->Stage.WriteTo(mio->Id, me, "おかえり");
    WaitFor("TalkToast/おかえり");
}

TEST_F(Talk, APartyOfWhichTheServersTellLateIsThereThen) {
    EnterWithMio();
    const PartyGroup party = *std::get<1>(mio->PartyGroup.SendPartyGroupCreateRequest(
        "草原隊", "", 1, {Me()}, PartyGroupRecruitmentState::None));
    With<World::PartyCacheMediator>([&](auto& it) { it->RequestPartyInvitationAccept(party, {}, {}); });
    Wait(1);
    RestartGame();
    servers->Tell("/party_group/get late 14");
    Enter();
    Tap("TalkTab");
    Tap("PartyChannel");
    WaitFor("OffersPage");
    Wait(2);
    // As long as the servers have not told whether he has a party, the player may not be offered
    // to found one.
    EXPECT_FALSE(Shows("パーティを作る"));
    WaitFor("PartyPage/草原隊", 25);
}

// Between the list of rooms and the greeting of the chat server.
TEST_F(Talk, ALetterThatComesDuringTheLoginIsHeardOf) {
    Enter();
    // Me() asks for the character that is logged in, so the id is taken before the restart.
    const int64_t haru = servers->Stage.AddPlayer("ハル", 1), me = Me();
    RestartGame();
    // The device's clock is a minute ahead, until the servers have told theirs.
    Clock::SetUtcMilliseconds(Clock::UtcMilliseconds() + 60'000);
    auto& tellTime = servers->Game.System->SendGetServerTimeRequest.Handler;
    // Wraps the handler that was there. On the first request the clock is put right just before
    // the time is told. std::exchange sees to it that this happens once.
    tellTime = [tell = tellTime, isAhead = true](Server::Player& player, uint64_t& time) mutable {
        if (std::exchange(isAhead, false)) Clock::SetUtcMilliseconds(Clock::UtcMilliseconds() - 60'000);
        tell(player, time);
    };
    servers->Http.Spoil(
        [=, this, isListed = false](const Server::HttpRequest& request, Server::HttpAnswer&) mutable {
            // The letter is written during the first request for the rooms, which is too late for
            // that list and too early for the link to the chat server.
            if (request.Path.ends_with("/chat/direct/list") && !std::exchange(isListed, true))
                servers->Stage.WriteTo(haru, me, "いる？");
        });
    Enter();
    WaitUntil([] { return IsMarked("TalkTab"); }, "the mark", 20);
}

// Nothing had been said there that the device has heard of, and the private talks had not been listed either.
TEST_F(Talk, TheFirstLineInARoomIsMarkedThoughTheGameWasClosed) {
    // Delayed beyond the whole first visit, so the device has no list of private talks to compare
    // with later.
    servers->Tell("/chat/direct late 30");
    EnterWithMio();
    const Group group = *std::get<1>(mio->Group.SendGroupCreateRequest("食べ歩き会", "", 2, {Me()}));
    mio->GroupChat.SendGroupChatRequest(group.Id, Message, Saying("昔の話"));
    Wait(1);
    With<World::GroupCacheMediator>([&](auto& it) { it->RequestGroupInvitationAccept(group, {}, {}); });
    Wait(1);
    const int64_t me = Me();
    // Sets the clock itself, so that what happens meanwhile lies one second after the last visit
    // and one second before the next. Without that, two of these times could be equal, and new
    // could not be told from read.
    const auto enterAgain = [&](const std::function<void()>& meanwhile) {
        const int64_t now = Clock::UtcMilliseconds();
        RestartGame();
        Clock::SetUtcMilliseconds(now + 1000);
        meanwhile();
        Clock::SetUtcMilliseconds(now + 2000);
        Enter();
        Wait(2);
    };
    // 昔の話 was said before the player joined, so it leaves no mark.
    EXPECT_FALSE(IsMarked("TalkTab"));

    enterAgain([&] {
        servers->Forget();
        servers->Stage.WriteTo(mio->Id, me, "いる？");
        mio->GroupChat.SendGroupChatRequest(group.Id, Message, Saying("何にする？"));
    });
    EXPECT_TRUE(IsMarked("TalkTab"));
    Tap("TalkTab");
    EXPECT_TRUE(IsMarked("GroupChannel"));
    Tap("DirectChannel");
    WaitFor("DirectsPage/いる？");
    WaitFor("DirectsPage/ImageNewMark");

    // Who goes on with another device has read it on this one, though the list comes only on his next visit.
    enterAgain([&] {
        // Without the record, and with the account marked as restored, the device is like another
        // one that carries the account on. What was said up to then counts as read.
        Preferences::Remove("TalkRecordSaveData@" + std::to_string(me));
        App::AccountAgent::Get().MarkRestored();
        servers->Tell("/chat/direct late 30");
    });
    servers->Forget();
    enterAgain([] {});
    // The list that was delayed on the visit before comes only now. Its letter is older than the
    // restoring and may not bring a mark, while the one written next must.
    EXPECT_FALSE(IsMarked("TalkTab"));
    enterAgain([&] { servers->Stage.WriteTo(mio->Id, me, "また来たよ"); });
    EXPECT_TRUE(IsMarked("TalkTab"));
}

TEST_F(Talk, WhatWasMissedIsAskedForUntilItComes) {
    Enter();
    const int64_t haru = servers->Stage.AddPlayer("ハル", 1);
    LoseTheChatServer();
    servers->Stage.WriteTo(haru, Me(), "いる？");
    servers->Forget();
    servers->Tell("/chat/direct/list error 1");
    WaitUntil([&] { return servers->Realm.Find(Me())->ChatLink; }, "the chat server", 30);
    // The line breaks once more before the rooms can be listed.
    Wait(45);
    // いる？ was said during the first break and has not been fetched yet. After the second break the
    // search must still reach back to the first, or the letter would be lost.
    LoseTheChatServer();
    servers->Forget();
    WaitUntil([] { return IsMarked("TalkTab"); }, "the mark", 30);
}

TEST_F(Talk, ALetterThatIsNewerThanTheListOfRoomsIsListed) {
    Enter();
    const int64_t haru = servers->Stage.AddPlayer("ハル", 1), me = Me();
    RestartGame();
    servers->Tell("ChatSession.Authentication late 2");
    servers->Http.Spoil(
        [=, this, times = 0](const Server::HttpRequest& request, Server::HttpAnswer& answer) mutable {
            // The counter is part of the closure, so it numbers the requests for this one path and
            // leaves other requests as they are.
            if (!request.Path.ends_with("/chat/direct/list")) return;
            if (++times == 1) servers->Stage.WriteTo(haru, me, "いる？");
            // The first is older than the letter, the third comes when nobody waits for it any more.
            if (times == 1) answer.Delay = 8;
            if (times == 3) answer.Delay = 12;
        });
    Enter();
    Wait(10);
    Tap("TalkTab");
    Tap("DirectChannel");
    WaitFor("DirectsPage/ハル", 30);
}

TEST_F(Talk, TheLineThatIsReadStaysWhileAFullLogGoesOn) {
    Enter();
    int said = 0;
    const auto say = [&](int count) {
        for (int i = 0; i < count; ++i, ++said) {
            // Each third message has two lines, so the rows differ in height and a place cannot be
            // kept by counting rows alone.
            const std::string text = Format("第{0}話", said) + (said % 3 ? "" : "\nつづき");
            SendToArea(
                {.CharacterId = 5, .MessageJson = Saying(text), .MessagedAt = Clock::UtcMilliseconds()});
        }
        Wait(0.1);
    };
    // Fills the log before the panel is opened, so from here on each new line pushes an old one
    // out.
    say(210);
    Tap("TalkTab");
    Wait(0.5);
    say(5);
    WaitFor("AreaPage/第214話");

    VirtualList& list = *WaitFor("AreaPage/List").Get<VirtualList>();
    list.GoTo(20, 0);
    const glm::vec2 place = PlaceOf("AreaPage/第193話");
    // Sixty lines arrive and as many old ones drop out, up to number 274. The row of 第193話 may
    // move by no more than half a unit.
    for (int i = 0; i < 6; ++i) say(10);
    EXPECT_NEAR(PlaceOf("AreaPage/第193話").y, place.y, 0.5);
    // 275 lines have been said by now, but the rows stay bounded.
    EXPECT_EQ(list.RowCount(), 102);
    // The player's own line takes the list to the newest end, away from the place that was kept
    // until now.
    SendToArea(
        {.CharacterId = Me(), .MessageJson = Saying("わたしの話"), .MessagedAt = Clock::UtcMilliseconds()});
    say(1);
    WaitFor("AreaPage/わたしの話");

    // From the oldest end, one more line has to show the bar above which nothing is kept.
    list.GoTo(list.RowCount(), 0);
    say(1);
    WaitFor("これより前は表示されません");
    list.GoToStart();
    // The list changes its height twice while it stands at the newest line. It must still follow
    // afterwards, so number 277, said last, has to be in view.
    Tap("ResizeButton");
    Wait(0.5);
    Tap("ResizeButton");
    Wait(0.5);
    say(1);
    WaitFor("AreaPage/第277話");
}

}

}
