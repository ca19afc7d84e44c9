/*
 * Runs the engines for talk, blocking, profiles and notification settings in a bare world, with no
 * game on a screen and no real server. The tests play the server by raising its notifications and
 * by setting the handlers of its requests, and they play the screens by asking the mediators that
 * the engines answer. What the engines keep between the two sides, such as logs, rooms, profiles
 * and the wait for world talk, is then read back through those same questions. A request whose
 * handler has not been set gets no answer.
 */
#include "data/savedata/SaveData.h"
#include "features/chat/model/ChatLog.h"
#include "tests/world/TestWorld.h"
#include "world/ecs/entities/UnitFactory.h"
#include "world/mediators/Asking.h"
#include "world/mediators/menus/PlayerNotificationSettingMediator.h"
#include "world/mediators/social/CharacterProfileCacheMediator.h"
#include "world/mediators/social/FriendshipMediator.h"
#include "world/mediators/social/NgCharacterMediator.h"
#include "world/mediators/talk/DirectTalkMediator.h"
#include "world/mediators/talk/DirectTalkRoomCacheMediator.h"
#include "world/mediators/talk/GroupTalkMediator.h"
#include "world/mediators/talk/PublicTalkMediator.h"
#include "world/mediators/talk/TalkAgencyMediator.h"

namespace World {

namespace {

using namespace Types;
using Ids = std::vector<int64_t>;

struct TalkEngines : WorldTest {
    TalkEngines() { Make(); }
    // Can be called again after EndWorld, to get a fresh world or one of another kind. The
    // listener takes the place of the balloons and records each message that would be shown in
    // one.
    void Make(WorldKind kind = WorldKind::Main) {
        MakeWorld({EngineId::TalkAgencyEngine, EngineId::NgCharacterEngine, EngineId::CharacterProfileEngine,
                   EngineId::NotificationSettingEngine,
                   Listener<ChatSubstance>(EngineId::HeadUpDisplayChatBalloonEngine)},
                  kind);
    }

    static ChatMessage From(int64_t sender) {
        return {.CharacterId = sender, .MessageJson = Payload::CreateMessageJson("やあ")};
    }
    // Passes 0 as the id of the room, so it fits the public talks it is used for, but not a group
    // such as {Group, 5}.
    int CountIn(TalkType type) {
        return (*AskNow(Get<TalkAgencyMediator>().RequestTalkLog, type, 0))->Count();
    }
    static Ids Balloons() {
        Ids speakers;
        for (const auto& step : Heard<ChatSubstance>()) speakers.push_back(step.Payload.CharacterId);
        return speakers;
    }
    // The end of the wait as a server time. Where there is no wait it lies in the past, so it is
    // compared with ServerNow().
    int64_t Until(TalkType type) {
        return *AskNow(Get<TalkAgencyMediator>().RequestTalkRestrictionTime, type);
    }
};

TEST_F(TalkEngines, AllIsLoggedButOnlyTheFirstOfABatchWhoIsNotBlockedIsHeard) {
    auto& server = Get<PublicTalkMediator>();
    server.NotifyAreaTalk.Raise(From(1));
    EXPECT_EQ(Balloons(), Ids()) << "It is not known yet who is blocked";

    Get<FriendshipMediator>().NotifyNgCharacterList.Raise({1});
    // Player 1 is blocked and 3 is not the first, so this batch gives one balloon, for 2. The call
    // for members is a batch of its own and gives another, for 4.
    server.NotifyWorldTalk.Raise({From(1), From(2), From(3)});
    server.NotifyRecruitmentTalk.Raise({{From(4)}});
    EXPECT_EQ(Balloons(), (Ids{2, 4}));
    EXPECT_EQ(CountIn(TalkType::Area), 1);
    // Four lines: the three of the batch, with the blocked sender among them, and the call for
    // members, which is logged here as well as under recruitment.
    EXPECT_EQ(CountIn(TalkType::World), 4);
    EXPECT_EQ(CountIn(TalkType::Recruitment), 1);
}

// What the system says has no sender, and what happens together has one time.
TEST_F(TalkEngines, BothLinesOfOneMomentAreKept) {
    const TalkValue room{TalkType::Group, 5};
    for (const char* line : {"ハルが脱退しました", "ナギが参加しました"}) {
        // The two lines share time, room and missing sender and differ only in their text. A log
        // that took equal time and sender for a repeat would lose the second.
        const ChatMessage message{.MessageType = ChatMessageType::SystemMessage,
                                  .MessageJson = Payload::CreateMessageJson(line),
                                  .MessagedAt = ServerNow()};
        Get<GroupTalkMediator>().NotifyGroupTalk.Raise(room.Id, ChatSubstance::From(message, room));
    }
    EXPECT_EQ((*AskNow(Get<TalkAgencyMediator>().RequestTalkLog, room.Type, room.Id))->Count(), 2);
}

TEST_F(TalkEngines, TheTutorialHearsOnlyPublicTalk) {
    EndWorld();
    Make(WorldKind::Tutorial);
    // Nothing is heard before it is known who is blocked, so even an empty list has to be raised.
    // Without it the test could not tell the tutorial's silence from that one.
    Get<FriendshipMediator>().NotifyNgCharacterList.Raise({});
    Get<PublicTalkMediator>().NotifyAreaTalk.Raise(From(1));
    Get<DirectTalkMediator>().NotifyDirectTalk.Raise(5, ChatSubstance::From(From(2), {TalkType::Direct, 5}));
    EXPECT_EQ(Balloons(), Ids{1});
}

TEST_F(TalkEngines, TheWorldsWaitOutlastsTheWorldButNeverItsOwnLength) {
    bool answers = false;
    auto& server = Get<PublicTalkMediator>();
    // The handler holds answers by reference, so the same server refuses first with InvalidState
    // and later with the restriction.
    server.RequestWorldTalk = [&](ChatMessageType, const std::string&, TalkSendMessageResponse answer) {
        answer(answers ? ChatResult::WorldChatTimeRestricted : ChatResult::InvalidState);
    };
    server.RequestAreaTalk = [](ChatMessageType, const std::string&, TalkSendMessageResponse answer) {
        answer(ChatResult::Success);
    };
    const auto& send = Get<TalkAgencyMediator>().RequestTalkSendMessage;
    // Success in the area and failures of another kind must not start the wait for the world.
    AskNow(send, TalkValue{TalkType::Area}, "やあ");
    for (const TalkType type : {TalkType::World, TalkType::Recruitment})
        EXPECT_EQ(AskNow(send, TalkValue{type}, "やあ"), ChatResult::InvalidState);
    EXPECT_LT(Until(TalkType::World), ServerNow()) << "Nothing has reached the world";
    answers = true;
    // A refusal because of the wait starts it on this side too, at its full length of 180,000
    // milliseconds from now.
    EXPECT_EQ(AskNow(send, TalkValue{TalkType::World}, "やあ"), ChatResult::WorldChatTimeRestricted);
    const int64_t end = ServerNow() + 180'000;

    // The new world remembers nothing, so the same end can only come from what was stored.
    EndWorld();
    Make();
    EXPECT_EQ(Until(TalkType::World), end);
    EXPECT_LT(Until(TalkType::Area), ServerNow());

    // The stored text is changed beneath the running world. An end too far ahead is cut to one
    // full wait from now, so a bad record cannot silence the player for longer. Text that does not
    // read as a record counts as no wait.
    const std::string stored = Data::SaveData::GetSaveDataName("NoTalkTime.World");
    Preferences::SetText(stored, R"({"Until":9999999999999})");
    EXPECT_EQ(Until(TalkType::World), ServerNow() + 180'000);
    Preferences::SetText(stored, "9999999999999/05/06");
    EXPECT_LT(Until(TalkType::World), ServerNow());
}

TEST_F(TalkEngines, DirectRoomsJoinTheServersListWheneverThatComes) {
    auto& server = Get<DirectTalkMediator>();
    auto& screens = Get<DirectTalkRoomCacheMediator>();
    Ids joined;
    screens.NotifyDirectTalkJoinHandler += [&](const ChatRoom& room) { joined.push_back(room.Id); };
    const auto listed = [&] {
        Ids ids;
        const auto rooms = AskNow(screens.RequestDirectTalkList);
        for (const ChatRoom& room : rooms.value()) ids.push_back(room.Id);
        return ids;
    };

    EXPECT_EQ(AskNow(screens.RequestDirectTalkCreate, 8), std::nullopt) << "Nobody sends it";
    server.RequestDirectTalkCreate = [](int64_t, SuccessResponse success, FailedResponse) { success(); };
    // The first try answers false. The second answers true, since the creation for player 8 has
    // been sent by then, though no room has been announced.
    EXPECT_EQ(AskNow(screens.RequestDirectTalkCreate, 8), false);
    EXPECT_EQ(AskNow(screens.RequestDirectTalkCreate, 8), true);
    // Room 80 is announced before the server's list is fetched. The list holds only room 10 and
    // must not wipe 80 out.
    server.NotifyDirectTalkCreate.Raise(8, {.Id = 80});
    server.RequestDirectTalkList = [](int64_t, TalkListResponse success, FailedResponse) {
        success({{.Id = 10}});
    };
    EXPECT_EQ(listed(), (Ids{80, 10}));

    // Room 80 is shown empty because it was asked for on this side. Room 90 was not, so it stays
    // hidden until something is said in it.
    server.NotifyDirectTalkCreate.Raise(9, {.Id = 90});
    EXPECT_EQ(listed(), (Ids{80, 10})) << "Nothing has been said in it";
    // Two lines are said, but the room is listed once and its joining is told once.
    for (int i = 0; i < 2; ++i) server.NotifyDirectTalk.Raise(90, {.TalkValue = {TalkType::Direct, 90}});
    EXPECT_EQ(listed(), (Ids{90, 80, 10}));
    EXPECT_EQ(joined, Ids{90});
}

TEST_F(TalkEngines, RoomsOfWhichTheChatServerHasNotToldAreLookedFor) {
    auto& server = Get<DirectTalkMediator>();
    auto& screens = Get<DirectTalkRoomCacheMediator>();
    // An empty list at first, then a failure while it is reset, and at last three rooms. The
    // handler holds it by reference, so each try meets the state of that moment.
    std::optional<std::vector<ChatRoom>> rooms{std::in_place};
    server.RequestDirectTalkList = [&](int64_t, TalkListResponse success, FailedResponse failed) {
        if (rooms) {
            success(*rooms);
        } else {
            failed(1);
        }
    };
    server.RequestDirectTalkCreate = [](int64_t, SuccessResponse success, FailedResponse) { success(); };
    Ids joined;
    screens.NotifyDirectTalkJoinHandler += [&](const ChatRoom& room) { joined.push_back(room.Id); };
    AskNow(screens.RequestDirectTalkList);

    // By now the tries for this room are far between.
    rooms.reset();
    server.NotifyDirectTalk.Raise(70, {.TalkValue = {TalkType::Direct, 70}});
    Pass(40);
    // The creation succeeds, but no notification of the room follows and the list cannot be had.
    // Once the search has had its time the player must not stay stuck with true, hence the false
    // below.
    AskNow(screens.RequestDirectTalkCreate, 8);
    Pass(5);
    EXPECT_EQ(AskNow(screens.RequestDirectTalkCreate, 8), false) << "It may be tried again";

    // Room 80 is known by its member 8, rooms 70 and 90 by the ids in their messages. The new
    // message brings the next try soon, and the one list settles all three searches, though not in
    // the list's order.
    rooms = {{{.Id = 90}, {.Id = 80, .ChatMembers = {{.CharacterId = 8}}}, {.Id = 70}}};
    server.NotifyDirectTalk.Raise(90, {.TalkValue = {TalkType::Direct, 90}});
    Pass(5);
    EXPECT_EQ(joined, (Ids{70, 80, 90}));
}

TEST_F(TalkEngines, OnlyProfilesThatAreNotKnownAreAskedForAndHisOwn) {
    std::vector<Ids> asked;
    Get<CharacterProfileMediator>().RequestSimpleProfile = [&](const Ids& ids, SimpleProfileResponse success,
                                                               FailedResponse) {
        asked.push_back(ids);
        // Only the first id gets a profile, so in a question for several the others stay without
        // an answer from here.
        success({{.CharacterId = ids.front()}});
    };
    const auto found = [&](const Ids& ids) {
        Ids answered;
        const auto profiles = AskNow(Get<CharacterProfileCacheMediator>().RequestSimpleProfile, ids);
        for (const SimpleProfile& profile : profiles.value()) answered.push_back(profile.CharacterId);
        return answered;
    };
    EXPECT_EQ(found({7}), Ids{7});
    EXPECT_EQ(found({5, 6, 7}), (Ids{5, 7}));
    EXPECT_EQ(found({7, 5}), (Ids{7, 5}));
    // Profile 7, his own, is asked for each time although it is known. Profile 5 is not asked for
    // again once it has come. Profile 6 was never answered and is simply left out of the result.
    EXPECT_EQ(asked, (std::vector<Ids>{{7}, {5, 6, 7}, {7}}));

    // Character 5 now stands in the field at level 3, and that level goes before the one in the
    // profile that was kept.
    Get<UnitFactory>().BuildCharacter(5, {});
    NodesDB().TryQueryNode<CharacterInformationNode>(5)->Information->Level = 3;
    const auto near = AskNow(Get<CharacterProfileCacheMediator>().RequestSimpleProfile, Ids{5});
    EXPECT_EQ(near->at(0).JobLevel, 3) << "as it stands over his head";

    // What his profile says is newer too, and after a while the servers are asked again.
    Get<CharacterProfileMediator>().RequestCharacterProfileGet =
        [](int64_t, int64_t, CharacterProfileGetResponse success, FailedResponse) {
            success({.Comment = "やあ"});
        };
    const auto comment = [&] {
        return AskNow(Get<CharacterProfileCacheMediator>().RequestSimpleProfile, Ids{5})->at(0).Comment;
    };
    AskNow(Get<CharacterProfileCacheMediator>().RequestCharacterProfileGet, 7, 5);
    EXPECT_EQ(comment(), "やあ");
    // The kept profile is too old by now. It is fetched again, and as this server's short profile
    // has no comment, the comment is gone.
    Pass(11);
    EXPECT_EQ(comment(), "");
}

TEST_F(TalkEngines, SomebodyIsBlockedOnlyOnceTheServersAgree) {
    auto& screens = Get<NgCharacterMediator>();
    SuccessResponse agree;
    // The callback is kept instead of called, so the test decides when the servers agree to the
    // blocking.
    Get<FriendshipMediator>().RequestNgCharacterCreate = [&](int64_t, SuccessResponse success,
                                                             FailedResponse) { agree = success; };
    Get<FriendshipMediator>().RequestNgCharacterDelete = [](const Ids&, SuccessResponse success,
                                                            FailedResponse) { success(); };
    Get<FriendshipMediator>().NotifyNgCharacterList.Raise({7, 3, 5});
    screens.RequestNgCharacterSet(2, true, {}, {});
    EXPECT_EQ(AskNow(screens.RequestNgCharacterContains, 2), false);
    agree();
    screens.RequestNgCharacterSet(3, false, {}, {});
    // Blocking is told only after agree(). Player 3 is taken out, the others keep their order and
    // 2 goes to the end: {7, 3, 5} becomes {7, 5, 2}.
    EXPECT_EQ(AskNow(screens.RequestNgCharacterList), (Ids{7, 5, 2}));
}

TEST_F(TalkEngines, SettingsSentWithoutAListDoNotPassForTheWhole) {
    using Settings = std::vector<NotificationSetting>;
    auto& server = Get<NotificationSettingMediator>();
    auto& screens = Get<PlayerNotificationSettingMediator>();
    int reads = 0;
    server.RequestNotificationSettingListHandler = [&](NotificationSettingListResponse success,
                                                       FailedResponse) {
        ++reads;
        success(Settings(5));
    };
    server.RequestNotificationSettingUpdateHandler = [](const Settings&, SuccessResponse success,
                                                        FailedResponse) { success(); };
    // One setting is sent before any list was read. If it were kept as the whole list, the next
    // question would give 1 instead of the server's 5.
    screens.RequestUpdateNotificationSetting(Settings(1), {}, {});
    EXPECT_EQ(AskNow(screens.RequestNotificationSettingList)->size(), 5);
    // Now that a list has been read, the six that are sent take its place without another question
    // to the server, so reads stays at 1.
    screens.RequestUpdateNotificationSetting(Settings(6), {}, {});
    EXPECT_EQ(AskNow(screens.RequestNotificationSettingList)->size(), 6);
    EXPECT_EQ(reads, 1);
}

}

}
