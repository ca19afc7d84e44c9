/*
 * Plays short scenes of quests, guide mentions, missions and rewards in small test worlds and
 * checks what the player is told, how often and in what order. Most scenes make a world from a few
 * engines, put lambdas in the place of the servers behind the mediators' Request members, and then
 * raise sequencer steps or Notify events. Pass runs the frames in which queued work can happen,
 * and the lists that the handlers filled are compared at the end. Some answers are held back on
 * purpose, so that an old one can arrive after a newer event. The scenes near the end need no
 * world and check master data or plain rule functions.
 */
#include <gmock/gmock.h>

#include "data/events/GameEvents.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "features/quest/progress/MentionRules.h"
#include "features/quest/records/MissionRules.h"
#include "foundation/EventBus.h"
#include "platform/core/Waits.h"
#include "platform/frame/Loop.h"
#include "tests/world/TestWorld.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/QuestEntities.h"
#include "world/ecs/sequencers/DropSequencer.h"
#include "world/ecs/sequencers/MentionInvokeSequencer.h"
#include "world/ecs/sequencers/QuestProgressSequencer.h"
#include "world/ecs/sequencers/RewardInvokeSequencer.h"
#include "world/ecs/sequencers/StatusUpdateSequencer.h"
#include "world/ecs/sequencers/UIQueueingSequencer.h"
#include "world/mediators/Asking.h"
#include "world/mediators/menus/MentionViewMediator.h"
#include "world/mediators/quests/MissionRecordMediator.h"
#include "world/mediators/quests/MissionViewMediator.h"
#include "world/mediators/quests/QuestGroupSummaryMediator.h"
#include "world/mediators/quests/QuestInformationMediator.h"
#include "world/mediators/quests/QuestInprogressMediator.h"
#include "world/mediators/quests/QuestProgressMediator.h"
#include "world/mediators/quests/QuestReceptionMediator.h"
#include "world/mediators/quests/QuestRecordMediator.h"

namespace World {

namespace {

using testing::ElementsAre, Tovanel::Events::MissionClearEvent;
using Types::QuestState;
using enum EngineId;

class QuestEngines : public WorldTest {
  protected:
    // Runs the loop in steps of a tenth of a second until the time is used up. The count is done
    // in doubles, so rounding can add a step: Pass(0.3) takes three, Pass(1) takes eleven. Choose
    // spans with some room instead of relying on an exact frame.
    static void Pass(double seconds) {
        for (; seconds > 0; seconds -= 0.1) Loop::Step(0.1);
    }
};

// Writes its number as soon as it begins to run and then lasts one second, so the order shows when
// the queue started it. Number 1 throws after its wait, not before, which means that it has been
// shown when it fails. The vector is reached through a pointer after the call has returned and
// must outlive the routine.
Routine<> Note(std::vector<int>* order, int number) {
    order->push_back(number);
    co_await Seconds(1);
    if (number == 1) throw InvalidOperation("a faulty presentation");
}

TEST_F(QuestEngines, TheQueueWaitsForTheMenuAndOutlivesAFault) {
    MakeWorld({UIQueueingEngine});
    IContentsUIStatusComponent& menu = *Get<ContentsUIStatusFactory>().Build().Status;
    menu.SetShowingMenu(true);
    std::vector<int> order;
    // Both are queued while the menu is open. The routines must not have run at their creation
    // either, or the order would not be empty after two seconds.
    for (const int number : {1, 2})
        Raise<UIQueueingSequencer>(QuestProgressEngine, UIQueueingInfo{Note(&order, number)});
    Pass(2);
    EXPECT_TRUE(order.empty());
    menu.SetShowingMenu(false);
    // Half a second is enough for the first to begin but not to finish its wait, so a 2 in the
    // list here would mean that the two ran side by side.
    Pass(0.5);
    EXPECT_THAT(order, ElementsAre(1));
    // Now 1.5 seconds have gone by since the menu closed: the first has thrown, and the second
    // must begin in spite of it.
    Pass(1);
    EXPECT_THAT(order, ElementsAre(1, 2));
}

TEST_F(QuestEngines, AQuestThatIsTakenAgainOutlivesTheLateEndOfItsFormerRun) {
    MakeWorld({QuestProgressEngine, UIQueueingEngine});
    auto& server = Get<QuestProgressMediator>();
    auto& menus = Get<QuestInprogressMediator>();
    using Resource = std::optional<Types::QuestAcceptanceResource>;
    // The servers agree at once and give back the quest that was asked for, so a refusal in this
    // test comes from the client's own checks.
    server.RequestQuestReaccept = [](int32_t, int32_t next, const Resource&, AcceptQuestResponse success,
                                     FailedResponse) { success({.MasterQuestId = next}, {}); };
    // Puts the callback request into a form that can be read on the spot: true where an accepted
    // quest came back, false where the request was turned down.
    const auto reaccept = [&](int32_t id) {
        return bool(Ask(Get<QuestReceptionMediator>().RequestReacceptQuest, id, Resource()).Result());
    };

    // The same id goes through two runs here, so the id alone cannot tell whose end is being
    // reported.
    server.NotifyAcceptingQuest.Raise({.MasterQuestId = 202, .State = QuestState::Play});
    EXPECT_FALSE(reaccept(202)) << "while it is being played";
    server.NotifyQuestStateUpdate.Raise(202, QuestState::ReAcceptWaiting);
    EXPECT_FALSE(reaccept(99999)) << "without a row";
    EXPECT_TRUE(reaccept(202));
    // The first end of 202 belongs to the run before the reaccept and must be swallowed, and the
    // end of 203 concerns a quest that is not the accepted one. Neither may clear the accepted id.
    server.NotifyQuestEndNotification.Raise(202);
    server.NotifyQuestEndNotification.Raise(203);
    EXPECT_EQ(menus.TryGetAcceptedQuestMasterId(), 202);
    // One late end is forgiven for the one reaccept. The second end of 202 is that of the present
    // run and clears it.
    server.NotifyQuestEndNotification.Raise(202);
    EXPECT_FALSE(menus.TryGetAcceptedQuestMasterId());
}

TEST_F(QuestEngines, AMentionThatIsNotShownSaysSo) {
    MakeWorld({MentionInvokeEngine, UIQueueingEngine}, WorldKind::Tutorial);
    // A request must end up in one of these two lists. One that appears in neither would leave its
    // asker waiting without an answer.
    std::vector<int32_t> shown, dropped;
    auto& view = Get<MentionViewMediator>();
    view.NotifyShowMention +=
        [&](const Data::MentionTable::Mention& mention) { shown.push_back(mention.ID); };
    view.NotifyMentionDropped += [&](int32_t id) { dropped.push_back(id); };
    // The frames between two requests let the queue deal with the first before the next is raised.
    const auto say = [&](int32_t id) {
        Raise<MentionInvokeSequencer>(TutorialProgressEngine, MentionInvokeInfo{id});
        Pass(0.3);
    };
    say(1001);
    say(5);
    // Once the quest has reached its result, 1002 is dropped, while 1001 was shown before that
    // step.
    Raise<QuestProgressSequencer>(QuestProgressEngine, QuestProgressInfo{}, QuestProgressStep::Result);
    say(1002);
    EXPECT_THAT(shown, ElementsAre(1001));
    EXPECT_THAT(dropped, ElementsAre(5, 1002));
}

TEST_F(QuestEngines, WhatIsSaidOnEveryQuestIsNotSaidIntoALesson) {
    MakeWorld({MentionInvokeEngine, UIQueueingEngine}, WorldKind::Tutorial);
    std::vector<int32_t> shown;
    // The list is not emptied between the two stages, so its size counts over both.
    Get<MentionViewMediator>().NotifyShowMention +=
        [&](const Data::MentionTable::Mention& mention) { shown.push_back(mention.ID); };
    const auto& tutorial = *Data::Master().TutorialParameterTable;
    for (const int32_t id :
         {tutorial.TutorialStage1MasterQuestId(), tutorial.TutorialStage2MasterQuestId()}) {
        Raise<QuestProgressSequencer>(QuestProgressEngine, QuestProgressInfo{.MasterQuestId = id},
                                      QuestProgressStep::Play);
        Pass(0.3);
        // The comparison gives 0 or 1: nothing may have been said after stage 1, and exactly one
        // mention after stage 2. The order of the stages in the loop matters for this.
        EXPECT_EQ(shown.size(), id == tutorial.TutorialStage2MasterQuestId());
    }
}

TEST_F(QuestEngines, TheGuideCongratulatesOnWhatWasWonAtTheBoardUnlessTheNextQuestHasBegun) {
    using Stage = QuestProgressStep;
    constexpr int32_t Story = 201, Slimes = 202, Congratulation = 2002;
    MakeWorld({MentionInvokeEngine, UIQueueingEngine});
    IContentsUIStatusComponent& menu = *Get<ContentsUIStatusFactory>().Build().Status;
    std::vector<int32_t> said;
    auto& view = Get<MentionViewMediator>();
    view.NotifyShowMention += [&](const Data::MentionTable::Mention& mention) { said.push_back(mention.ID); };
    // Raises the given steps one after another without a frame between them, so the engine sees a
    // whole quest go by while the board is still open.
    const auto reach = [&](int32_t quest, const std::vector<int>& steps) {
        for (const int step : steps)
            Raise<QuestProgressSequencer>(QuestProgressEngine, QuestProgressInfo{.MasterQuestId = quest},
                                          step);
    };
    // Closes the menu, gives the queue time to speak, and reports the mention as hidden so that it
    // does not stand in the way of the next round. The exchange hands back what was said and
    // leaves an empty list for that round.
    const auto closeTheBoard = [&] {
        menu.SetShowingMenu(false);
        Pass(0.3);
        view.NotifyMentionHidden();
        return std::exchange(said, {});
    };

    // The round without a next quest has to come first, because the quest built in the other round
    // stays in the world.
    for (const bool setsOut : {false, true}) {
        menu.SetShowingMenu(true);
        // The story quest is won twice behind the open menu, yet one congratulation is expected
        // and not two.
        for (int i = 0; i < 2; ++i)
            reach(Story, {Stage::Start, Stage::Play, Stage::Result, Stage::Succeed, Stage::End});
        // Its start is told only once its field is seen.
        if (setsOut) Get<QuestInProgressFactory>().Build(Slimes);
        EXPECT_EQ(closeTheBoard(), setsOut ? std::vector<int>() : std::vector{Congratulation});
    }
}

TEST_F(QuestEngines, WhoGoesOnWithAQuestIsNotAskedAgainForWhatHeHasDone) {
    constexpr int32_t Salt = 402, Bats = 40202, Opening = 2402;
    MakeWorld({MentionInvokeEngine, UIQueueingEngine});
    std::vector<int32_t> said;
    auto& view = Get<MentionViewMediator>();
    view.NotifyShowMention += [&](const Data::MentionTable::Mention& mention) { said.push_back(mention.ID); };
    auto& quest = *Get<QuestInProgressFactory>().Build(Salt).AcceptedQuest;
    // Two conditions are set up: the bats, which start at 0 of 3, and a Death entry at 1 of 4. The
    // second is not touched between the rounds, so the quest as a whole is still unfinished when
    // the bats are done.
    quest.SetupAcceptedQuest(Data::Master().QuestTable->FindOrDefault(Salt), nullptr, {}, {}, 0, {},
                             {{Bats, Types::QuestEventTriggerKind::KillCreature, 0, 3},
                              {9001, Types::QuestEventTriggerKind::Death, 1, 4}});
    // With 0 bats the opening mention 2402 asks for them. With 3 the same Play step must stay
    // silent, as the player would be told to do what is done. Progress is updated before the step
    // is raised, because the step is what makes the guide look at it.
    for (const int32_t bats : {0, 3}) {
        quest.UpdateProgress(Bats, bats);
        Raise<QuestProgressSequencer>(QuestProgressEngine, QuestProgressInfo{.MasterQuestId = Salt},
                                      QuestProgressStep::Play);
        Pass(0.3);
        view.NotifyMentionHidden();
        EXPECT_EQ(std::exchange(said, {}), bats == 0 ? std::vector{Opening} : std::vector<int32_t>());
    }
}

TEST_F(QuestEngines, TheGuideBreaksOffAsAQuestBeginsAndAsItIsWon) {
    MakeWorld({MentionInvokeEngine, UIQueueingEngine});
    int ended = 0;
    // The handler is added before the quest is built, since the building itself must raise the
    // first end.
    Get<MentionViewMediator>().NotifyEndMention += [&] { ++ended; };
    IQuestStateComponent& quest = *Get<QuestInProgressFactory>().Build(202).QuestState;
    EXPECT_EQ(ended, 1);
    // The count goes 1, 1, 2: building ends a running mention, the change to Play leaves it alone,
    // and Success ends it again. No frame is run between, so the end has to be told within the
    // change itself.
    quest.SetCurrentState(QuestState::Play);
    EXPECT_EQ(ended, 1);
    quest.SetCurrentState(QuestState::Success);
    EXPECT_EQ(ended, 2);
}

// What is missing may be new.
TEST_F(QuestEngines, TheBadgeAsksOnAfterACategoryThatFailsAndStaysAsItWas) {
    MakeWorld({QuestRecordEngine});
    // A single badge event fails the test. An unanswered question says nothing about whether there
    // is something new, so the badge may be neither lit nor put out.
    Foundation::EventBus::Subscribe<Tovanel::Events::QuestButtonBadgeEvent>([](auto&) {
        ADD_FAILURE();
        return true;
    });
    std::vector<Types::QuestGroupCategory> asked;
    // Fails within the call itself, so the next category is asked from inside the failure of the
    // one before. Three entries show that the chain went through to its end.
    Get<QuestRecordMediator>().RequestQuestGroupSummary = [&](int64_t, Types::QuestGroupCategory category,
                                                              auto, auto failed) {
        asked.push_back(category);
        failed({}, {});
    };
    Get<QuestGroupSummaryMediator>().RequestUpdateQuestButtonBadge();
    Pass(1);
    EXPECT_EQ(asked.size(), 3);
}

TEST_F(QuestEngines, TheGuideSpeaksOfATreasureOnceItIsPickedUp) {
    const auto master = std::make_shared<Data::MasterDataTable>();
    // The table holds one row, so a mention that is shown can have come from nowhere else.
    // OnLoaded runs after the rows are in place, and the table is set before the world is made.
    master->MentionTable->items = {
        {.ID = 1, .TriggerKind = Types::MentionTriggerKind::ObtainedWeapon, .TargetId = 101}};
    master->OnLoaded();
    Data::MasterDataTable::Set(master);
    MakeWorld({MentionInvokeEngine, UIQueueingEngine});
    std::vector<int32_t> shown;
    Get<MentionViewMediator>().NotifyShowMention +=
        [&](const Data::MentionTable::Mention& mention) { shown.push_back(mention.ID); };
    // Both drops carry the id 101 and differ in their category alone. The armor comes first and
    // must not set off the mention meant for the weapon, so one entry is expected for two drops.
    for (const auto category : {Types::ItemCategory::Armor, Types::ItemCategory::Weapon}) {
        Raise<DropSequencer>(DropEngine,
                             ConsumeDropItemCompleteEvent{.ItemCategory = category, .MasterItemId = 101},
                             DropCondition::DropTreasure);
    }
    Pass(0.3);
    EXPECT_THAT(shown, ElementsAre(1));
}

// A player who has just begun, or begun again, has not opened the map before the win.
TEST_F(QuestEngines, TheServersCountTheClearsAndEachFirstIsCelebratedOnce) {
    MakeWorld({QuestRecordEngine});
    auto& map = Get<QuestInformationMediator>();
    std::vector<Types::QuestGroup> groups{{.MasterQuestGroupId = 1, .Quests = {{.MasterQuestId = 101}}}};
    std::vector<std::function<void()>> answers;
    // The inner lambda copies the groups at the moment of asking. An answer given later therefore
    // still tells the clear count of that earlier time, as a slow server would.
    Get<QuestRecordMediator>().RequestQuestMap = [&](int64_t, int32_t, QuestGroupListResponse success, auto) {
        answers.push_back([=] { success(groups, {}); });
    };
    int32_t clears = -1;
    const auto openMap = [&] {
        map.RequestQuestRecords(
            1, [&](const std::vector<QuestRecord>& records) { clears = records.at(0).ClearCount; }, {});
    };
    // The servers count first and the win is told afterwards, so a list asked for after this holds
    // the new number.
    const auto win = [&] {
        ++groups[0].Quests[0].ClearCount;
        Raise<QuestProgressSequencer>(QuestProgressEngine, QuestProgressInfo{.MasterQuestId = 101},
                                      QuestProgressStep::Success);
    };
    // Gives the held answers from the newest to the oldest, then reads the first clears of group 1
    // and removes them. Without the removal the next call would count the same quest again. No ids
    // at all count as 0.
    const auto celebrated = [&] {
        for (; !answers.empty(); answers.pop_back()) answers.back()();
        const auto ids = map.TryGetFirstClearedMasterQuestIds(1);
        map.RequestQuestIdsRemove(1);
        return ids.value_or(std::vector<int32_t>()).size();
    };

    // One list is asked for before the win with a count of 0 and one after it with 1. The 1 is
    // delivered first, and the 0 that follows must neither lower the record nor undo the
    // celebration.
    openMap();
    win();
    openMap();
    EXPECT_EQ(celebrated(), 1u) << "also where the older list comes last";
    // The record must take the servers' 1. A 2 would mean that the win was added on top of their
    // count, and a 0 that the older list had overwritten it.
    EXPECT_EQ(NodesDB().TryQueryNode<QuestRecordNode>(101)->QuestRecord->ClearCount, 1);
    win();
    openMap();
    EXPECT_EQ(celebrated(), 0u);
    EXPECT_EQ(clears, 2);

    // It may be told before it is counted.
    groups[0].Quests[0] = {.MasterQuestId = 102};
    // In the first round the win is told while the list still says 0, so nothing is celebrated
    // until the count has risen to 1. In the second round the count goes from 1 to 2, which is no
    // first clear.
    for (const size_t expected : {1, 0}) {
        Get<QuestInProgressFactory>().Build(102);
        Raise<QuestProgressSequencer>(QuestProgressEngine, QuestProgressInfo{.MasterQuestId = 102},
                                      QuestProgressStep::Success);
        EXPECT_EQ(celebrated(), 0u);
        ++groups[0].Quests[0].ClearCount;
        openMap();
        EXPECT_EQ(celebrated(), expected);
    }
}

TEST_F(QuestEngines, ThoseWhoWantTheSameMissionsShareOneQuestionAndItsFailure) {
    MakeWorld({MissionRecordEngine});
    // Keeps the callbacks without calling them, so the test decides when a question is answered,
    // and the size tells how many reached the servers.
    std::vector<std::pair<FieldMissionListResponse, MissionListFailedResponse>> asked;
    Get<MissionRecordMediator>().RequestFieldMissionList =
        [&](int64_t, int32_t, FieldMissionListResponse success, MissionListFailedResponse failed) {
            asked.emplace_back(success, failed);
        };
    // Successes and failures share one list: a success adds its number of missions, a failure its
    // error, which arrives as -1.
    std::vector<int> answers;
    const auto want = [&] {
        Get<MissionViewMediator>().RequestFieldMissionRecords(
            1,
            [&](const MissionRecordList& missions, const MissionViewMediator::GroupRecord&) {
                answers.push_back(int(missions.size()));
            },
            [&](int64_t error) { answers.push_back(int(error)); });
    };
    want();
    want();
    // Both waiting callers hear of the failure, which gives -1 twice. It must not be kept as an
    // answer, so the next want asks the servers a second time.
    asked.at(0).second({}, {});
    want();
    asked.at(1).first({{.Id = 1, .MasterMissionId = 101, .EventProgress = {101, 3}}},
                      Types::MissionGroup{.MasterMissionGroupId = 1});
    // Comes after a success and is answered from what is already known: four wants, but two
    // questions.
    want();
    EXPECT_EQ(asked.size(), 2);
    EXPECT_THAT(answers, ElementsAre(-1, -1, 1, 1));
}

TEST_F(QuestEngines, AMissionIsClearedOnceHoweverLongItsRewardWaits) {
    MakeWorld({MissionRecordEngine});
    auto& server = Get<MissionRecordMediator>();
    // 1001 is already achieved when the world first hears of it. It has been told in an earlier
    // session as far as the player is concerned, so it must not be announced now.
    std::vector<Types::ReleasedMission> missions{{1001, 1001, {1001, 1}, Types::MissionState::Achieved}};
    server.RequestPlayerMissionList = [&](int64_t, PlayerMissionListResponse success, auto) {
        success(missions, 1);
    };
    server.RequestMissionSearch = [&](int64_t, Types::QuestEventTriggerKind kind, MissionListResponse success,
                                      auto) {
        // Other kinds get no answer at all, so the test also shows that an open search for them
        // does not hold up the one for quest clears.
        if (kind == Types::QuestEventTriggerKind::QuestClear) success(missions);
    };
    server.RequestMissionReset = [](const std::vector<int64_t>&, SuccessResponse success, auto) {
        success();
    };
    // The handler holds its own share of the list, so the list lives as long as the subscription
    // does, even past the end of this test.
    const auto cleared = std::make_shared<std::vector<int32_t>>();
    Foundation::EventBus::Subscribe<MissionClearEvent>([cleared](MissionClearEvent& event) {
        cleared->push_back(event.MasterMissionId);
        return true;
    });
    const auto win = [&] {
        Raise<QuestProgressSequencer>(QuestProgressEngine, QuestProgressInfo{}, QuestProgressStep::Success);
        Pass(0.3);
    };

    win();
    win();
    EXPECT_THAT(*cleared, ElementsAre());
    // 1002 is new and achieved, and its reward is not fetched. It stays in that state over both
    // wins and must be told at the first one alone.
    missions.push_back({1002, 1002, {1002, 1}, Types::MissionState::Achieved});
    win();
    win();
    EXPECT_THAT(*cleared, ElementsAre(1002));

    // The missions that begin anew today get no answer.
    server.RequestMissionReset = [](const std::vector<int64_t>&, auto, auto) {};
    missions.push_back({1003, 1003, {1003, 1}, Types::MissionState::Achieved});
    win();
    // The reset is now left open. Once the time allowed for an answer is over, 1003 must still be
    // announced: a silent server may delay the news but not swallow it.
    Pass(AnswerSeconds);
    EXPECT_THAT(*cleared, ElementsAre(1002, 1003));
}

// The mission asks for level 5. The servers' lists take their time.
TEST_F(QuestEngines, ALevelIsCongratulatedOnOnceAndItsRewardTakenOnce) {
    MakeWorld({MissionRecordEngine});
    auto& server = Get<MissionRecordMediator>();
    auto& view = Get<MissionViewMediator>();
    int64_t level = 4, clearCount = 0;
    std::vector<std::function<void()>> lists;
    // The mission as the servers see it at this moment. Progress stops at 5 of 5, so levels 6 and
    // 7 give the same entry as level 5.
    const auto listed = [&] {
        const auto state = level < 5 ? Types::MissionState::Progressing : Types::MissionState::Achieved;
        return std::vector<Types::ReleasedMission>{{1010, 1010, {1010, std::min<int64_t>(level, 5)}, state}};
    };
    server.RequestPlayerMissionList = [&](int64_t, PlayerMissionListResponse success, auto) {
        // Missions and clear count are fixed when the list is asked for, not when it is delivered.
        // That lets a list grow old while the level rises.
        lists.push_back([=, missions = listed(), count = int32_t(clearCount)] { success(missions, count); });
    };
    server.RequestMissionSearch = [&](int64_t, Types::QuestEventTriggerKind kind, MissionListResponse success,
                                      auto) {
        // The search answers at once, in contrast to the lists, so the news of a level can
        // overtake a list that is still on its way.
        if (kind == Types::QuestEventTriggerKind::JobLevel) success(listed());
    };
    server.RequestMissionRewardReceive = [](const auto&, MissionRewardReceiveResponse success, auto) {
        success({}, 0, 0, {}, {});
    };
    const auto cleared = std::make_shared<std::vector<int32_t>>();
    Foundation::EventBus::Subscribe<MissionClearEvent>([cleared](MissionClearEvent& event) {
        cleared->push_back(event.MasterMissionId);
        return true;
    });
    std::string shown;
    const auto show = [&](const MissionRecordList& missions, float rate, bool) {
        shown = missions.empty() ? "none" : Format("{0}/5", missions[0]->Progress);
        shown += rate > 0 ? ", counted" : "";
    };
    const auto answer = [&] {
        // The lists are taken out before they are called, because an answer may lead to a new
        // question. Such a question lands in the emptied vector and waits for the next call.
        for (const auto& list : std::exchange(lists, {})) list();
        view.RequestPlayerMissionRecords(true, show, {});
    };

    view.RequestPlayerMissionRecords(false, show, {});
    answer();
    EXPECT_EQ(shown, "4/5");
    // Runs for the levels 5, 6 and 7. Each step up is told like a fresh one, while the mission was
    // completed at 5, hence the single entry in the cleared list afterwards.
    while (++level < 8) {
        clearCount = 1;
        Raise<StatusUpdateSequencer>(HeadUpDisplayExpGaugeEngine,
                                     CharacterJobLevelUpInfo{int32_t(level) - 1, 2, int32_t(level), Player},
                                     CharacterStatusUpdateCondition::PlayerLevelUp);
        answer();
        EXPECT_EQ(shown, "5/5, counted") << level;
    }
    EXPECT_THAT(*cleared, ElementsAre(1010));

    // The order matters: the list is asked for while the mission still has its reward, the reward
    // is taken, and then the old list arrives. It must not bring 1010 back, or the reward could be
    // taken again.
    view.RequestPlayerMissionRecords(false, show, {});
    view.RequestMissionRewardReceiveRecords({1010}, {}, {});
    answer();
    EXPECT_EQ(shown, "none, counted");
}

TEST_F(QuestEngines, TwoMissionRewardsInARowKeepTheirOwnItems) {
    MakeWorld({MissionRecordEngine, Listener<RewardShowInfo>(RewardInvokeEngine)});
    auto& server = Get<MissionRecordMediator>();
    // Returns the mission's id in the place that later shows up as the overall power, which marks
    // the response that a reward came from.
    server.RequestMissionRewardReceive = [](const std::vector<int64_t>& ids,
                                            MissionRewardReceiveResponse success,
                                            FailedResponse) { success({}, 0, ids[0], {}, {}); };
    for (const int64_t id : {1, 2})
        Get<MissionViewMediator>().RequestMissionRewardReceiveRecords({id}, {}, {});
    // The items come after both responses and carry no id, so they can be matched by their order
    // alone: 100 coins to mission 1 and 200 to mission 2.
    for (const int64_t coins : {100, 200}) {
        Types::ObtainedItemSet items;
        items.ObtainedGuildCoin = {0, coins};
        server.NotifyMissionRewardObtainItem.Raise(items, {});
    }
    // Without this check the loop below would pass on an empty list.
    ASSERT_EQ(Heard<RewardShowInfo>().size(), 2);
    for (const auto& shown : Heard<RewardShowInfo>())
        EXPECT_EQ(shown.Payload.ObtainedItemSet.ObtainedGuildCoin->AfterGuildCoin,
                  100 * shown.Payload.AfterOverallPower);
}

TEST_F(QuestEngines, AQuestWithoutARewardTellsOfNoneThatWasWonBefore) {
    constexpr int32_t Unpaid = 2001;
    // The test depends on this quest having no reward row. Should the data change, it stops here
    // and not with a puzzling failure below.
    ASSERT_FALSE(Data::Master().QuestRewardTable->Find(Unpaid));
    MakeWorld({QuestProgressEngine, UIQueueingEngine, Listener<RewardShowInfo>(RewardInvokeEngine)});
    Get<QuestInformationMediator>().RequestQuestRecords = [](int32_t, QuestRecordsResponse success, auto) {
        success({});
    };
    auto& server = Get<QuestProgressMediator>();
    // Coins and a passive left over from an earlier quest, told before this one is accepted. They
    // must not turn up in its result.
    server.NotifyQuestRewardObtainItem.Raise({.ObtainedGuildCoin = Types::ObtainedGuildCoin{0, 100}});
    server.NotifyQuestRewardAvatarPassiveResult.Raise({Types::DisplayAvatarPassive()});
    server.NotifyAcceptingQuest.Raise({.MasterQuestId = Unpaid, .State = QuestState::Play});
    server.NotifyQuestSucceed.Raise(Unpaid, {});
    Pass(5);
    // The player still gets one reward screen, though no reward notice came for this quest. It is
    // an empty one.
    ASSERT_EQ(Heard<RewardShowInfo>().size(), 1);
    const RewardShowInfo& shown = Heard<RewardShowInfo>()[0].Payload;
    EXPECT_TRUE(shown.DisplayAvatarPassiveList.empty());
    EXPECT_FALSE(shown.ObtainedItemSet.ObtainedGuildCoin);
}

TEST_F(QuestEngines, ARewardIsShownAlsoWhereTheServersDoNotTellHowOftenTheQuestWasWon) {
    MakeWorld({QuestProgressEngine, UIQueueingEngine, Listener<RewardShowInfo>(RewardInvokeEngine)});
    Get<QuestInformationMediator>().RequestQuestRecords = [](int32_t, auto, FailedResponse failed) {
        failed(-1);
    };
    auto& server = Get<QuestProgressMediator>();
    server.NotifyAcceptingQuest.Raise({.MasterQuestId = 202, .State = QuestState::Play});
    server.NotifyQuestSucceed.Raise(202, {});
    Pass(1);
    // The items arrive a second after the success and the failed record request. The screen has to
    // wait for them, so that one is shown with the coins in it.
    server.NotifyQuestRewardObtainItem.Raise({.ObtainedGuildCoin = Types::ObtainedGuildCoin{0, 100}});
    Pass(1);
    ASSERT_EQ(Heard<RewardShowInfo>().size(), 1);
    EXPECT_TRUE(Heard<RewardShowInfo>()[0].Payload.ObtainedItemSet.ObtainedGuildCoin);
}

TEST_F(QuestEngines, NoMentionStandsBehindOneThatIsSaidInItsPlace) {
    const auto& mentions = *Data::Master().MentionTable;
    // The row is bound by reference because its address is compared below. Where two rows share
    // quest, kind and target, the lookup finds one of them and the other fails here under its id.
    for (const auto& row : mentions.items) {
        if (row.TriggerKind == Types::MentionTriggerKind::Request) continue;
        EXPECT_EQ(mentions.TryFind(row.MasterQuestId, row.TriggerKind, row.TargetId), &row) << row.ID;
    }
}

TEST_F(QuestEngines, WhoFallsIsToldWhatItTakesToGetUpAndHowOftenHeMay) {
    using enum Types::QuestKind;
    const Data::MasterDataTable& master = Data::Master();
    for (const auto& quest : master.QuestTable->items) {
        if (quest.QuestKind != Quest && quest.QuestKind != Search) continue;
        std::string said;
        // The words are joined before the search, so a phrase that runs over two of them is found
        // as well.
        for (const auto& word :
             Need(master.MentionTable->TryFind(quest.ID, Types::MentionTriggerKind::Dead, 0)).Words)
            said += word.Text;
        // The feather must be named where getting up has a cost and must be absent where it has
        // none.
        EXPECT_EQ(said.find("復活の羽") != said.npos, quest.QuestContinueCost > 0) << quest.ID;
        const int32_t most = quest.QuestContinueCount;
        // A limit of 3 asks for "3回" in the text. A negative count stands for no limit, and then
        // "-1回" must not appear.
        EXPECT_EQ(said.find(std::to_string(most) + "回") != said.npos, most >= 0) << quest.ID;
    }
}

TEST(Mentions, ComeAtEveryNthTimeUpToTheirLimit) {
    const struct {
        int32_t every, limit;
        std::vector<int32_t> times;
    } cases[] = {{3, 2, {3, 6}}, {0, 1, {1}}, {4, 0, {4, 8}}, {0, 0, {1, 2, 3, 4, 5, 6, 7, 8, 9}}};
    for (const auto& [every, limit, expected] : cases) {
        Data::MentionTable::Mention mention;
        mention.TriggerCount = every;
        mention.TriggerLimitCount = limit;
        std::vector<int32_t> times;
        for (int32_t count = 1; count <= 9; ++count) {
            if (CheckTriggerCount(count, mention)) times.push_back(count);
        }
        EXPECT_EQ(times, expected);
    }
}

TEST(Missions, OpenOnTheGroupOfTheHighestPriority) {
    using Group = Data::MissionGroupTable::MissionGroup;
    const auto chosen = [](const Group& first, const Group& second) {
        return OpenMissionGroupSetting(std::vector{&first, &second})->ID;
    };
    const auto group = [](int32_t id, int32_t priority) {
        Group row;
        row.ID = id;
        row.Priority = priority;
        return row;
    };
    // The larger number wins wherever it stands in the list, and on a tie the smaller id does: 3
    // against 3 gives group 1 although it comes second. A priority of 0 loses in second place but
    // wins in first, so the order handed in matters there.
    EXPECT_EQ(chosen(group(1, 2), group(2, 3)), 2);
    EXPECT_EQ(chosen(group(2, 3), group(1, 0)), 2);
    EXPECT_EQ(chosen(group(2, 3), group(1, 3)), 1);
    EXPECT_EQ(chosen(group(2, 0), group(1, 3)), 2) << "the first has none";
}

}

}
