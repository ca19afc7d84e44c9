#include <sys/inotify.h>
#include <unistd.h>

#include "network/http/AccountEndpoints.h"
#include "network/http/MissionsEndpoints.h"
#include "network/http/ProfilesEndpoints.h"
#include "network/http/QuestsEndpoints.h"
#include "platform/frame/Clock.h"
#include "server/battle/Hand.h"
#include "server/content/Menus.h"
#include "server/field/Realm.h"
#include "server/quests/Deeds.h"
#include "tests/server/Guest.h"

using namespace Network;
using namespace Types;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

namespace {

using Accepted = QuestAcceptanceResultCode;

class ServersQuests : public GuestTest {
  protected:
    static constexpr int64_t Guardian = 6, Lord = 8;

    static Accepted Accept(Guest& guest, int64_t questId, std::optional<QuestAcceptanceResource> price = {}) {
        return std::get<0>(guest.Quest.SendQuestAcceptRequest(questId, price));
    }
    static void Advance(Guest& guest) {
        const auto [questId, state] = guest.Quest.OnQuestStateUpdateNotification.All.back();
        EXPECT_EQ(guest.Quest.SendQuestAdvanceStateRequest(questId, state),
                  QuestAdvanceStateResultCode::Success);
    }
    // From its result back to the town.
    static void Finish(Guest& guest) {
        ASSERT_TRUE(guest.Hears("ReAcceptWaiting"));
        Advance(guest);
        guest.Arrive();
        guest.Heard();
    }
    // A boss is worn down already: a guest has no friends, and doesn't answer its heavy blows.
    void Hunt(Guest& guest, int64_t masterCreatureId, int count) {
        for (int i = 0; i < count; ++i) {
            ASSERT_TRUE(Wire::StepUntil(
                [&] { return !Stage().CreaturesAround(guest.Id, masterCreatureId).empty(); }, 20));
            const int64_t foe = Stage().CreaturesAround(guest.Id, masterCreatureId)[0];
            if (masterCreatureId == Guardian || masterCreatureId == Lord) Stage().SetHp(foe, 300);
            ASSERT_TRUE(guest.Defeat(foe));
        }
    }
    // Without the fight.
    void Kill(Guest& guest, int64_t masterCreatureId, int count = 1) {
        for (int i = 0; i < count; ++i) {
            const int64_t id = Stage().SpawnNear(guest.Id, masterCreatureId, Stage().PositionOf(guest.Id));
            guest.BattleGroup.SendJoinRequest(id);
            Stage().SetHp(id, 0);
        }
    }
    // By a blow that is still to be seen.
    void StrikeDownASlime(Guest& guest) {
        const int64_t slime = Stage().SpawnNear(guest.Id, 1, Stage().PositionOf(guest.Id));
        guest.BattleGroup.SendJoinRequest(slime);
        Stage().SetHp(slime, 1);
        guest.Skill.SendUseSkillRequest(Server::NormalSkillId, slime);
        EXPECT_THAT(guest.Heard(), EndsWith("Dying"));
        guest.BattleGroup.SendLeaveRequest();
    }
    static void PassDays(int days) {
        Platform::Clock::SetUtcMilliseconds(Server::Now() + days * int64_t(86'400'000));
    }
};

}

TEST_F(ServersQuests, ANewPlayerWhoUsesTheCardsWinsEveryQuest) {
    Guest& lina = Enter();
    EXPECT_EQ(Accept(lina, 202), Accepted::LackReleaseCondition);
    EXPECT_EQ(Accept(lina, 301), Accepted::LackGroupReleaseCondition);
    lina.Heard();
    Accept(lina, 201);
    Advance(lina);
    Advance(lina);
    EXPECT_EQ(lina.Heard(),
              "answer Start FirstSkit answer Success Obtain QuestSucceed ReAcceptWaiting ReleaseContentsList "
              "answer QuestEnd");

    const auto win = [&](int64_t questId, int64_t creature, int count) {
        ASSERT_EQ(Accept(lina, questId), Accepted::Success);
        lina.Arrive();
        Hunt(lina, creature, count);
        Finish(lina);
    };
    win(202, 1, 5);
    Accept(lina, 203);
    lina.Arrive();
    const auto& points = lina.Teleport.OnAppearCollectObjectNotification.All;
    lina.Collect.SendCollectBeginRequest(std::get<1>(points.at(points.size() - 2)).Id);
    ASSERT_TRUE(lina.Hears("SystemInvincibleStart", 31));
    Finish(lina);
    win(204, 2, 3);

    Accept(lina, 205);
    lina.Arrive();
    EXPECT_NE(lina.Teleport.OnBeginTeleportNotification.Last<1>(), 1) << "a town of its own";
    lina.Food.SendCreateFoodRequest(1, 5);
    Finish(lina);
    const QuestGroup chapter = lina.Get<QuestGroupList>({lina.Id, 2}).QuestGroups->at(0);
    EXPECT_EQ(std::ranges::count(chapter.Quests, 1, &Quest::ClearCount), 5);
    EXPECT_TRUE(lina.Get<QuestGroupSummaryList>({lina.Id, QuestGroupCategory::Scenario})
                    .QuestGroupSummaries->at(2)
                    .IsReleased);

    // The rest by fighting alone, with the tickets, coins and levels that the way has given.
    const auto fight = [&](int64_t questId, int64_t creature,
                           std::optional<QuestAcceptanceResource> price = {}) {
        SCOPED_TRACE(questId);
        ASSERT_EQ(Accept(lina, questId, price), Accepted::Success);
        lina.Arrive();
        if (lina.Hears("FirstSkit", 0)) Advance(lina);
        for (int foes = 0; !lina.Hears("SystemInvincibleStart", 2); ++foes) {
            ASSERT_LT(foes, 30);
            Hunt(lina, creature, 1);
            if (HasFailure()) return;
        }
        if (lina.Hears("SuccessSkit", 3)) Advance(lina);
        Finish(lina);
    };
    Stage().MarkCleared(lina.Id, {301});
    fight(302, 5);
    fight(303, 3);
    fight(305, Guardian);
    fight(1001, Lord);
    fight(1002, Lord, QuestAcceptanceResource{QuestAcceptanceResourceKind::Ticket, 2, 1});
    lina.Quest.SendRandomQuestLotRequest(20);
    const auto drawn =
        lina.Get<QuestGroupList>({lina.Id, 20}).QuestGroups->at(0).Quests.at(0).LottedMasterQuestId;
    const auto* course =
        Platform::FirstWith(Server::Plan().Quests, &Server::WorldPlan::Quest::Id, drawn.value());
    fight(2001, Platform::Need(course).Spawns.at(0).Id);
    fight(2002, 1);
}

TEST_F(ServersQuests, AnEventKeepsToItsScheduleAndASearchIsWonByUsingUpItsTime) {
    Guest& lina = Enter();
    Stage().MarkAllCleared(lina.Id);
    const QuestAcceptanceResource coins{QuestAcceptanceResourceKind::GuildCoin, {}, 50};
    Server::Menus::Chapter& event = servers->Menus.Chapters.at(0);
    event.Stopped = true;
    EXPECT_EQ(Accept(lina, 2003, coins), Accepted::ContentStop);
    event = {{.Schedule = {{"2026-01-01", "2026-02-01"}}}, 20};
    EXPECT_EQ(Accept(lina, 2003, coins), Accepted::NotPlayable);

    event.Schedule.reset();
    ASSERT_EQ(Accept(lina, 2003, coins), Accepted::Success);
    Platform::Clock::SetUtcMilliseconds(Server::Now() + 1'799'000);
    lina.Arrive();
    ASSERT_TRUE(lina.Hears("SystemInvincibleStart"));
    EXPECT_EQ(lina.Quest.SendQuestAdvanceStateRequest(2003, QuestState::Play),
              QuestAdvanceStateResultCode::Success)
        << "he has had enough just then";
    EXPECT_TRUE(lina.Hears("QuestSucceed"));
}

TEST_F(ServersQuests, TheBossComesLateAndBeatsWhoUsesNoCards) {
    Guest& lina = Enter();
    StartQuest(lina, 305);
    EXPECT_TRUE(Stage().CreaturesAround(lina.Id).empty());
    ASSERT_TRUE(lina.Hears("AppearCreature", 9));
    EXPECT_EQ(lina.Teleport.OnAppearCreatureNotification.Last<2>(), 10);
    const int64_t boss = Stage().CreaturesAround(lina.Id).at(0);
    Stage().SetHp(lina.Id, 60);
    EXPECT_FALSE(lina.Defeat(boss, false));

    lina.Quest.SendQuestContinueRequest(QuestContinueResource{QuestContinueResourceKind::Ticket, 3, 1});
    Stage().SetHp(boss, 300);
    EXPECT_TRUE(lina.Defeat(boss));
    ASSERT_TRUE(lina.Hears("SuccessSkit"));
    EXPECT_THAT(lina.Heard(), EndsWith("Delete Disappear SuccessSkit"));
    Advance(lina);
    EXPECT_THAT(lina.Heard(), StartsWith("answer Success Obtain"));
}

TEST_F(ServersQuests, AFieldQuestKeepsItsOrderFromItsStartToTheNext) {
    Guest& lina = Enter();
    Stage().MarkCleared(lina.Id, {201});
    lina.Heard();
    const AcceptingQuest quest = *std::get<1>(lina.Quest.SendQuestAcceptRequest(202, {}));
    EXPECT_EQ(quest.EndAt - quest.StartAt, 600'000);
    EXPECT_EQ(quest.QuestEventProgresses.size(), 2u);
    EXPECT_EQ(lina.Heard(), "answer") << "the map has yet to show the departure";
    ASSERT_TRUE(lina.Hears("EndTeleport"));
    EXPECT_EQ(lina.Heard(), "Teleport BeginTeleport EndTeleport");
    lina.Arrive();
    EXPECT_THAT(lina.Heard(), testing::AllOf(StartsWith("Start answer BeginAppear"),
                                             EndsWith("EndAppear MissionGroupList Play")));
    EXPECT_EQ(Accept(lina, 202), Accepted::AlreadyAcceptedQuest);
    EXPECT_EQ(std::get<0>(lina.Quest.SendQuestReacceptRequest(202, 202, {})),
              QuestReacceptanceResultCode::LackClosingCondition);
    EXPECT_EQ(lina.Quest.SendQuestAdvanceStateRequest(202, QuestState::Play),
              QuestAdvanceStateResultCode::NotAdvanceFromRequest);
    EXPECT_EQ(lina.Quest.SendQuestAdvanceStateRequest(202, QuestState::SuccessSkit),
              QuestAdvanceStateResultCode::NotMatchState);

    for (const int64_t coins : {200, 60}) {
        Kill(lina, 1, 5);
        EXPECT_THAT(lina.Heard(), HasSubstr("QuestEventProgressUpdate SystemInvincibleStart"));
        ASSERT_TRUE(lina.Hears("Success"));
        EXPECT_THAT(lina.Heard(), HasSubstr("Success Obtain QuestSucceed ReAcceptWaiting"));
        const ObtainedGuildCoin reward =
            *lina.Item.OnObtainNotification.Last().ObtainedItemSets.at(0).ObtainedGuildCoin;
        EXPECT_EQ(reward.AfterGuildCoin - reward.BeforeGuildCoin, coins);
        lina.Quest.SendQuestReacceptRequest(202, 202, {});
        EXPECT_EQ(lina.Heard(), "SystemInvincibleEnd QuestEnd answer Teleport BeginTeleport EndTeleport");
        lina.Arrive();
    }
}

TEST_F(ServersQuests, AFirstSkitBeginsBehindTheLoadingScreenAndHoldsThePlayBack) {
    Guest& lina = Enter();
    Stage().StartQuest(lina.Id, 302);
    lina.Arrive();
    EXPECT_THAT(lina.Heard(), testing::AllOf(HasSubstr("Start FirstSkit answer BeginAppear"),
                                             EndsWith("MissionGroupList")));
    const int64_t end = Stage().Of(lina.Id).Quest->EndAt;
    Platform::Clock::SetUtcMilliseconds(Server::Now() + 200'000);
    Advance(lina);
    EXPECT_EQ(lina.Heard(), "answer Play");
    EXPECT_EQ(Stage().Of(lina.Id).Quest->EndAt, end) << "as the game was told";
}

TEST_F(ServersQuests, AQuestFailsByRetiringByTimeAndByTheFourthFall) {
    Guest& lina = Enter();
    StartQuest(lina, 202);
    lina.Quest.SendQuestRetireRequest(202);
    Advance(lina);
    EXPECT_EQ(lina.Heard(),
              "answer SystemInvincibleStart Failure QuestFail EndWaiting answer SystemInvincibleEnd QuestEnd "
              "Teleport BeginTeleport EndTeleport");
    lina.Arrive();

    StartQuest(lina, 202);
    const QuestContinueResource feather{QuestContinueResourceKind::Ticket, 3, 1};
    EXPECT_EQ(std::get<0>(lina.Quest.SendQuestContinueRequest(feather)), QuestContinueResultCode::Failure)
        << "alive";
    for (int fall = 1; fall <= 3; ++fall) {
        Stage().SetHp(lina.Id, 0);
        EXPECT_EQ(std::get<0>(lina.Quest.SendQuestContinueRequest({})),
                  QuestContinueResultCode::ContinueResourceMismatch);
        const auto [result, used, left] = lina.Quest.SendQuestContinueRequest(feather);
        EXPECT_EQ(used, fall);
        EXPECT_EQ(left.value().Amount, 3 - fall) << "what is left, not the price";
        EXPECT_THAT(lina.Heard(), EndsWith("answer Revive"));
    }
    Stage().SetHp(lina.Id, 0);
    EXPECT_THAT(lina.Heard(), EndsWith("QuestEventProgressUpdate")) << "the fall is still to be seen";
    ASSERT_TRUE(lina.Hears("QuestFail", 3));
    EXPECT_THAT(lina.Heard(), EndsWith("Revive SystemInvincibleStart Failure QuestFail EndWaiting"));
    EXPECT_EQ(lina.Quest.OnQuestFailNotification.Last<1>(), ReasonToFailQuest::FailureCondition);

    StartQuest(lina, 202);
    Platform::Clock::SetUtcMilliseconds(Server::Now() + 595'000);
    Guest& back = Enter();
    ASSERT_TRUE(back.Hears("QuestFail", 6));
    EXPECT_EQ(back.Quest.OnQuestFailNotification.Last<1>(), ReasonToFailQuest::Timeout);
}

TEST_F(ServersQuests, ABlowCountsThoughItsPlayerLeavesOrTheTimeRunsOutBeforeItIsSeen) {
    Guest& lina = Enter();
    StartQuest(lina, 202);
    Kill(lina, 1, 3);
    lina.Heard();
    StrikeDownASlime(lina);
    Platform::Clock::SetUtcMilliseconds(Server::Now() + 595'000);
    Guest& back = Enter();
    const int64_t end = back.Quest.OnAcceptingQuestNotification.Last().EndAt;
    ASSERT_TRUE(Wire::StepUntil([&] { return Server::Now() >= end - 400; }, 6));
    StrikeDownASlime(back);
    ASSERT_TRUE(back.Hears("SystemInvincibleStart", 2));
    EXPECT_TRUE(back.Hears("QuestSucceed"));
}

TEST_F(ServersQuests, NobodyLeavesAQuestThatHisLastBlowHasWon) {
    Guest& lina = Enter();
    const int64_t friendId = Stage().AddPlayer("ノエ", 1);
    const std::function<void()> ways[] = {
        [&] { EXPECT_EQ(lina.Quest.SendQuestRetireRequest(202), QuestRetireResultCode::NotAcceptRetire); },
        [&] {
            const int64_t area = lina.Teleport.OnBeginTeleportNotification.Last<2>();
            EXPECT_EQ(lina.Teleport.SendSwitchChannelRequest(area, 2), SwitchChannelResultCode::BadRequest);
        },
        [&] {
            EXPECT_EQ(std::get<0>(lina.Teleport.SendTeleportByFriendWarpRequest(friendId, {}, {}, {})),
                      TeleportByFriendWarpResultCode::Failure);
        },
        [&] {
            Stage().SetHp(lina.Id, 0);
            EXPECT_THAT(lina.Heard(), HasSubstr("Revive"));
        }};
    for (const auto& leave : ways) {
        StartQuest(lina, 202);
        Kill(lina, 1, 4);
        lina.Heard();
        StrikeDownASlime(lina);
        leave();
        Finish(lina);
    }
}

TEST_F(ServersQuests, WhoHasAllThatHeCameForGathersNoMore) {
    constexpr int64_t RockSalt = 4;
    Guest& lina = Enter();
    StartQuest(lina, 402);
    for (const auto& [hero, point] : lina.Teleport.OnAppearCollectObjectNotification.All) {
        if (point.MasterCollectObjectId == RockSalt) lina.Collect.SendCollectBeginRequest(point.Id);
    }
    ASSERT_TRUE(lina.Hears("CollectEnd", 31));
    EXPECT_EQ(lina.Collect.OnCollectResultNotification.All.size(), 3u);
}

TEST_F(ServersQuests, WhatWasStolenOnceIsFoundOnce) {
    Guest& lina = Enter();
    StartQuest(lina, 307);
    Advance(lina);
    lina.WalkTo({6, 0, 0});
    for (const size_t boxes : {2, 1}) {
        ASSERT_TRUE(Wire::StepUntil([&] { return !Stage().CreaturesAround(lina.Id).empty(); }, 45));
        const int64_t thief = Stage().CreaturesAround(lina.Id)[0];
        lina.BattleGroup.SendJoinRequest(thief);
        Stage().SetHp(thief, 0);
        EXPECT_THAT(lina.Heard(), HasSubstr("CreatureDrop"));
        EXPECT_EQ(lina.Creature.OnCreatureDropNotification.Last<3>().size(), boxes);
    }
}

TEST_F(ServersQuests, AQuestIsResumedAfterARestartWhileItHasTimeLeft) {
    Guest& lina = Enter();
    StartQuest(lina, 202);
    Kill(lina, 1, 2);
    Restart();
    Guest& back = LogIn();
    EXPECT_THAT(back.Heard(), HasSubstr("AcceptingQuest EndSyncData Teleport"));
    const AcceptingQuest& quest = back.Quest.OnAcceptingQuestNotification.Last();
    EXPECT_EQ(quest.State, QuestState::Startup);
    EXPECT_EQ(quest.QuestEventProgresses.at(0).Progress, 2);
    back.Arrive();
    Kill(back, 1, 3);

    Restart();
    ASSERT_TRUE(Enter().Hears("QuestSucceed")) << "a win is not lost before its reward";
    StartQuest(Enter(), 202);
    Restart();
    PassDays(1);
    EXPECT_THAT(LogIn().Heard(), Not(HasSubstr("AcceptingQuest")));
}

TEST_F(ServersQuests, EveryKindOfQuestAndTargetComesToItsResult) {
    Guest& lina = Enter();
    Stage().MarkAllCleared(lina.Id);
    lina.Heard();
    Accept(lina, 306);
    EXPECT_EQ(lina.Heard(), "answer Start Success Obtain QuestSucceed ReAcceptWaiting");
    Advance(lina);

    const auto walkInto = [&lina](float depth) {
        return [&lina, depth] {
            lina.WalkTo({14, 0, depth});
            ASSERT_TRUE(lina.Hears("SuccessSkit"));
            Advance(lina);
        };
    };
    const std::pair<int64_t, std::function<void()>> cases[] = {
        // Also along the edges of what can be walked on.
        {304, walkInto(0)},
        {304, walkInto(3.5f)},
        {304, walkInto(-3)},
        {307,
         [&] {
             Advance(lina);
             lina.WalkTo({6, 0, 0});
             const int64_t thief = Stage().CreaturesAround(lina.Id).at(0);
             lina.BattleGroup.SendJoinRequest(thief);
             Stage().SetHp(thief, 0);
             lina.Teleport.SendTeleportByWarpPointRequest(
                 lina.Teleport.OnAppearAreaWarpPointNotification.Last<1>().Id);
             lina.Arrive();
         }},
        {303,
         [&] {
             while (!lina.Hears("SystemInvincibleStart", 0.1)) {
                 Wire::StepUntil([&] { return !Stage().CreaturesAround(lina.Id).empty(); }, 10);
                 const int64_t goblin = Stage().CreaturesAround(lina.Id).at(0);
                 lina.BattleGroup.SendJoinRequest(goblin);
                 Stage().SetHp(goblin, 0);
             }
         }},
        {2003, [&] { Advance(lina); }},
    };
    for (const auto& [questId, play] : cases) {
        SCOPED_TRACE(questId);
        StartQuest(lina, questId);
        play();
        Finish(lina);
    }
}

TEST_F(ServersQuests, ConditionsPricesAndLotsAreCheckedBeforeAnythingIsPaid) {
    Guest& lina = Enter();
    Stage().MarkAllCleared(lina.Id);
    const QuestAcceptanceResource ticket{QuestAcceptanceResourceKind::Ticket, 2, 1};
    EXPECT_EQ(Accept(lina, (int64_t(1) << 32) + 202), Accepted::Failure);
    EXPECT_EQ(Accept(lina, 1002, ticket), Accepted::LackAcceptingCondition);
    EXPECT_FALSE(lina.Get<QuestAcceptanceConditionGet>({lina.Id, 1002}).QuestAcceptanceCondition->IsAchieved);
    EXPECT_TRUE(lina.Get<QuestReleaseConditionGet>({lina.Id, 201}).QuestReleaseCondition->IsAchieved);
    constexpr int64_t Samurai = 7;
    Stage().SetJob(lina.Id, Samurai);
    Stage().RaiseToLevel(lina.Id, 5);
    EXPECT_EQ(Accept(lina, 1002), Accepted::AcceptanceResourceMismatch) << "any job will do";
    EXPECT_EQ(Accept(lina, 2001), Accepted::RandomQuestLotteryRequired);

    const auto lot = [&] {
        lina.Quest.SendRandomQuestLotRequest(20);
        return lina.Get<QuestGroupList>({lina.Id, 20}).QuestGroups->at(0).Quests.at(0).LottedMasterQuestId;
    };
    const auto drawn = lot();
    EXPECT_THAT(drawn, testing::Optional(testing::AnyOf(2011, 2012, 2013, 2014)));
    for (int i = 0; i < 5; ++i) EXPECT_EQ(lot(), drawn);
    const auto [result, quest, left, teleports] = lina.Quest.SendQuestAcceptRequest(2001, {});
    EXPECT_EQ(quest.value().LottedMasterQuestId, drawn);
    lina.Arrive();
    Stage().WinQuest(lina.Id);
    ASSERT_TRUE(lina.Hears("ReAcceptWaiting"));
    EXPECT_EQ(lina.Item.OnObtainNotification.Last()
                  .ObtainedItemSets.at(0)
                  .ObtainedFoodMaterials.at(0)
                  .AfterFoodMaterial.Amount,
              3);
    EXPECT_EQ(std::get<2>(lina.Quest.SendQuestReacceptRequest(2001, 1002, ticket)).value().Amount, 2);

    const auto clears = [&] {
        return lina.Get<QuestGroupList>({lina.Id, 20}).QuestGroups->at(0).Quests.at(0).ClearCount;
    };
    EXPECT_EQ(clears(), 1);
    for (int weeks = 0; lot() == drawn; ++weeks) {
        ASSERT_LT(weeks, 60);
        Platform::Clock::SetUtcMilliseconds(Server::Now() + 7 * 24 * 3'600'000);
    }
    EXPECT_EQ(clears(), 0) << "of another quest";
}

TEST_F(ServersQuests, AFriendIsFollowedIntoItsCopyOfTheQuest) {
    using Code = TeleportByFriendWarpResultCode;
    Guest &lina = Enter(), &toma = Enter("トマ");
    const auto follow = [&](int64_t id, std::optional<int64_t> questId) {
        return std::get<0>(toma.Teleport.SendTeleportByFriendWarpRequest(id, {}, questId, {}));
    };
    StartQuest(lina, 102);
    EXPECT_EQ(follow(lina.Id, 102), Code::WarpProhibitionQuest);
    StartQuest(lina, 202);
    const auto isHelpWanted = [&] {
        const auto groups = *toma.Get<QuestGroupList>({toma.Id, 2}).QuestGroups;
        return Platform::Need(Platform::FirstWith(groups.at(0).UnreleasedQuests, &Quest::MasterQuestId, 202))
            .EntryWanted;
    };
    EXPECT_FALSE(isHelpWanted());
    lina.RecruitmentChat.SendRecruitmentChatRequest(ChatMessageType::Message, R"({"message":"募集"})", {});
    EXPECT_TRUE(isHelpWanted());
    toma.NgCharacter.SendCreateRequest(lina.Id);
    EXPECT_FALSE(isHelpWanted()) << "by somebody whom he has blocked";
    toma.NgCharacter.SendDeleteRequest({lina.Id});
    EXPECT_EQ(follow(4711, {}), Code::TargetLogout);
    EXPECT_EQ(follow(lina.Id, {}), Code::DifferentQuest);
    EXPECT_EQ(follow(lina.Id, 202), Code::NotReleaseQuest);
    Stage().MarkCleared(toma.Id, {201});
    StartQuest(toma, 102);
    EXPECT_EQ(follow(lina.Id, 202), Code::Success);
    EXPECT_EQ(toma.Heard(), "QuestEnd answer Teleport BeginTeleport EndTeleport");
    toma.Arrive();
    EXPECT_THAT(toma.Heard(), testing::AllOf(HasSubstr("AppearPlayer"), EndsWith("Play")));
    EXPECT_EQ(follow(lina.Id, 202), Code::Success);
    toma.Arrive();
    EXPECT_THAT(toma.Heard(), Not(HasSubstr("Quest"))) << "the quest goes on";

    Kill(lina, 1);
    EXPECT_THAT(toma.Heard(), testing::AllOf(HasSubstr("Dying"), Not(HasSubstr("QuestEventProgressUpdate"))));
    Leave("リナ");
    EXPECT_EQ(follow(Stage().AddPlayer("ノエ", 1), {}), Code::Success);
    EXPECT_THAT(toma.Heard(), EndsWith("QuestEnd answer Teleport BeginTeleport EndTeleport"));
    EXPECT_FALSE(toma.Kept().Quest);
}

// The boss keeps away from who reads, but has come already where a game has loaded for long.
TEST_F(ServersQuests, WhoStillReadsAsHisCompanionWinsGetsABossOfHisOwn) {
    Guest &lina = Enter(), &toma = Enter("トマ");
    for (const Guest* guest : {&lina, &toma}) Stage().MarkAllCleared(guest->Id);
    EXPECT_EQ(Accept(lina, 404), Accepted::Success);
    ASSERT_TRUE(lina.Hears("EndTeleport"));
    EXPECT_EQ(std::get<0>(toma.Teleport.SendTeleportByFriendWarpRequest(lina.Id, {}, 404, {})),
              TeleportByFriendWarpResultCode::Success);
    toma.Arrive();
    ASSERT_TRUE(toma.Hears("AppearCreature", 9));
    lina.Arrive();
    Stage().WinQuest(toma.Id);
    Stage().SetHp(Stage().CreaturesAround(toma.Id).at(0), 0);
    ASSERT_TRUE(lina.Hears("Disappear"));
    lina.Heard();
    Advance(lina);
    EXPECT_TRUE(lina.Hears("AppearCreature", 9));
}

TEST_F(ServersQuests, WhoReadsAStoryOnTheMapIsFoundWhereHeStands) {
    using Code = TeleportByFriendWarpResultCode;
    Guest &lina = Enter(), &toma = Enter("トマ");
    const auto follow = [&] {
        return std::get<0>(toma.Teleport.SendTeleportByFriendWarpRequest(lina.Id, {}, {}, {}));
    };
    lina.Quest.SendQuestAcceptRequest(201, {});
    ASSERT_TRUE(lina.Hears("FirstSkit"));
    EXPECT_FALSE(toma.Get<CharacterProfileGet>({toma.Id, lina.Id}).AcceptingQuest);
    EXPECT_EQ(follow(), Code::Success);
    toma.Arrive();

    // Right after another quest he is still in its copy.
    Stage().MarkAllCleared(lina.Id);
    StartQuest(lina, 202);
    Stage().WinQuest(lina.Id);
    ASSERT_TRUE(lina.Hears("ReAcceptWaiting"));
    lina.Quest.SendQuestReacceptRequest(202, 201, {});
    EXPECT_EQ(follow(), Code::Failure);
}

TEST_F(ServersQuests, FriendsInAWeeksQuestFollowEachOtherAlsoWhenTheNextHasBegun) {
    Guest &lina = Enter(), &toma = Enter("トマ");
    for (const Guest* guest : {&lina, &toma}) Stage().MarkAllCleared(guest->Id);
    const auto follow = [&] {
        const auto code = std::get<0>(toma.Teleport.SendTeleportByFriendWarpRequest(lina.Id, {}, 2001, {}));
        if (code == TeleportByFriendWarpResultCode::Success) toma.Arrive();
        return code;
    };
    const auto passAWeek = [] { Platform::Clock::SetUtcMilliseconds(Server::Now() + 7 * 24 * 3'600'000); };
    // Until both have drawn the same.
    StartQuest(lina, 2001);
    for (int weeks = 0; follow() != TeleportByFriendWarpResultCode::Success; ++weeks) {
        ASSERT_LT(weeks, 60);
        passAWeek();
        StartQuest(lina, 2001);
    }
    for (int weeks = 0; weeks < 5; ++weeks) {
        passAWeek();
        EXPECT_EQ(follow(), TeleportByFriendWarpResultCode::Success);
    }
}

TEST_F(ServersQuests, AChannelListsOnlyWhoWouldBeMetThere) {
    Guest &lina = Enter(), &toma = Enter("トマ");
    Stage().MarkCleared(toma.Id, {201});
    const auto isListedTo = [](Guest& guest) {
        return !guest.Get<ChannelSelectionList>({guest.Id, 1}).RecommendedCharacters->empty();
    };
    EXPECT_TRUE(isListedTo(lina));
    StartQuest(lina, 202);
    EXPECT_FALSE(isListedTo(lina)) << "toma is in the town";
    EXPECT_FALSE(isListedTo(toma)) << "lina is in a copy of her own";
    toma.Teleport.SendTeleportByFriendWarpRequest(lina.Id, {}, 202, {});
    toma.Arrive();
    EXPECT_TRUE(isListedTo(lina) && isListedTo(toma));

    Stage().MarkAllCleared(lina.Id);
    Stage().WinQuest(lina.Id);
    ASSERT_TRUE(lina.Hears("ReAcceptWaiting"));
    lina.Quest.SendQuestReacceptRequest(202, 201, {});
    EXPECT_FALSE(isListedTo(Enter("ノエ"))) << "lina reads a story, still in the copy";
}

TEST_F(ServersQuests, ALostLinkPartsNoFriends) {
    const auto whereabouts = [&](const Guest& guest) {
        return servers->Realm.Find(guest.Id)->Whereabouts.get();
    };
    Guest &lina = Enter(), &toma = Enter("トマ");
    for (Guest* guest : {&lina, &toma}) {
        Stage().MarkCleared(guest->Id, {201});
        guest->Teleport.SendSwitchChannelRequest(1, 2);
        guest->Arrive();
    }
    Leave("リナ");
    Guest& again = Enter();
    EXPECT_EQ(whereabouts(again), whereabouts(toma));

    StartQuest(toma, 202);
    again.Teleport.SendTeleportByFriendWarpRequest(toma.Id, {}, 202, {});
    again.Arrive();
    Leave("トマ");
    Guest& back = Enter("トマ");
    EXPECT_EQ(whereabouts(back), whereabouts(again));
    EXPECT_FALSE(whereabouts(back)->IsShared());

    Restart();
    EXPECT_EQ(whereabouts(Enter()), whereabouts(Enter("トマ"))) << "also where all had left";
}

TEST_F(ServersQuests, WhoMissesAFriendsLastKillGetsCreaturesOfItsOwn) {
    Guest &lina = Enter(), &toma = Enter("トマ");
    Stage().MarkAllCleared(toma.Id);
    StartQuest(lina, 1001);
    toma.Teleport.SendTeleportByFriendWarpRequest(lina.Id, {}, 1001, {});
    toma.Arrive();
    for (Guest* guest : {&lina, &toma}) {
        const int64_t boss = Stage().CreaturesAround(guest->Id).at(0);
        guest->BattleGroup.SendJoinRequest(boss);
        Stage().SetHp(boss, 0);
        ASSERT_TRUE(guest->Hears("QuestSucceed"));
    }
    EXPECT_TRUE(Stage().CreaturesAround(lina.Id).empty());
}

TEST_F(ServersQuests, WhoHasStruckABossSharesItsEndAlsoLyingOnTheGround) {
    Guest &lina = Enter(), &toma = Enter("トマ");
    Stage().MarkAllCleared(toma.Id);
    StartQuest(lina, 1001);
    toma.Teleport.SendTeleportByFriendWarpRequest(lina.Id, {}, 1001, {});
    toma.Arrive();
    const int64_t boss = Stage().CreaturesAround(lina.Id).at(0);
    GmclPosition beside = Stage().PositionOf(boss);
    beside.X -= 1.5f;
    for (Guest* guest : {&lina, &toma}) guest->WalkTo(beside);
    toma.BattleGroup.SendJoinRequest(boss);
    ASSERT_EQ(toma.Skill.SendUseSkillRequest(Server::NormalSkillId, boss), 0);
    ASSERT_TRUE(toma.Hears("ExecuteSkillResult"));
    Stage().SetHp(toma.Id, 0);
    toma.Heard();
    lina.BattleGroup.SendJoinRequest(boss);
    Stage().SetHp(boss, 0);
    EXPECT_THAT(toma.Heard(), HasSubstr("QuestEventProgressUpdate Revive SystemInvincibleStart"));
    for (Guest* guest : {&lina, &toma}) EXPECT_TRUE(guest->Hears("QuestSucceed"));
}

TEST_F(ServersQuests, AQuestBeginsOnlyInItsOwnArea) {
    Guest &lina = Enter(), &toma = Enter("トマ");
    for (const Guest* guest : {&lina, &toma}) Stage().MarkAllCleared(guest->Id);
    // Taken on the way to its goal.
    lina.Teleport.SendTeleportToAreaRequest(3, {});
    Accept(lina, 307);
    lina.Arrive();
    EXPECT_EQ(lina.Teleport.SendTeleportByWarpPointRequest(
                  lina.Teleport.OnAppearAreaWarpPointNotification.Last<1>().Id),
              TeleportByWarpPointResultCode::Failure);
    EXPECT_EQ(std::get<0>(toma.Teleport.SendTeleportByFriendWarpRequest(lina.Id, {}, 307, {})),
              TeleportByFriendWarpResultCode::Failure);
    EXPECT_THAT(lina.Heard(), Not(HasSubstr("Start")));
    lina.Arrive();
    EXPECT_THAT(lina.Heard(), HasSubstr("Start FirstSkit"));
}

TEST_F(ServersQuests, AQuestGoesOnInAnotherChannel) {
    using enum SwitchChannelResultCode;
    Guest& lina = Enter();
    StartQuest(lina, 202);
    Kill(lina, 1, 4);
    EXPECT_EQ(lina.Teleport.SendSwitchChannelRequest(1, 2), BadRequest) << "another area";
    EXPECT_EQ(lina.Teleport.SendSwitchChannelRequest(2, 2), Success);
    lina.Arrive();
    EXPECT_NE(lina.Teleport.OnBeginTeleportNotification.Last<1>(), 2) << "a copy of its own";
    EXPECT_EQ(lina.Teleport.OnBeginTeleportNotification.Last<3>(), 2);

    Stage().SetHp(lina.Id, 0);
    EXPECT_EQ(lina.Teleport.SendSwitchChannelRequest(2, 1), BadRequest) << "no way around a continue";
    lina.Quest.SendQuestContinueRequest(QuestContinueResource{QuestContinueResourceKind::Ticket, 3, 1});
    Kill(lina, 1);
    EXPECT_TRUE(lina.Hears("QuestSucceed"));
}

TEST_F(ServersQuests, MissionsAreCountedRewardedOnceAndResetOnceADate) {
    Guest& lina = Enter();
    SendTo(lina, 2);
    const auto receive = [&](std::vector<int64_t> ids) {
        return std::get<1>(lina.Mission.SendMissionRewardReceiveRequest(ids));
    };
    Kill(lina, 1, 9);
    EXPECT_EQ(lina.Mission.SendMissionResetRequest({1}), MissionResetResultCode::Success)
        << "and nothing is due";
    EXPECT_TRUE(receive({101}).empty());
    Kill(lina, 1);
    EXPECT_THAT(lina.Heard(), HasSubstr("MissionEventProgressUpdate MissionSucceed"));
    EXPECT_EQ(lina.Get<FieldMissionList>({lina.Id, 1}).MissionGroup->AchievedCount, 1);
    EXPECT_TRUE(receive({101, 101}).empty());
    EXPECT_EQ(receive({101, 1001}).size(), 1u);
    EXPECT_THAT(lina.Heard(), EndsWith("answer Obtain"));
    EXPECT_TRUE(receive({101}).empty());
    EXPECT_EQ(lina.Get<FieldMissionList>({lina.Id, 1}).FieldMissions->size(), 2u);

    Stage().RaiseToLevel(lina.Id, 5);
    EXPECT_EQ(lina.Get<MissionSearch>({lina.Id, QuestEventTriggerKind::JobLevel}).Missions->at(0).State,
              MissionState::Achieved);
    StartQuest(lina, 305);
    Stage().WinQuest(lina.Id);
    ASSERT_TRUE(lina.Hears("SuccessSkit"));
    Advance(lina);
    ASSERT_TRUE(lina.Hears("ReAcceptWaiting"));
    EXPECT_THAT(lina.Heard(), EndsWith("ReleasedNewGameServerMissions ReleasedNewMissions"));
}

TEST_F(ServersQuests, AnEventsMissionsCountUntilItEndsAndPayForSomeDaysMore) {
    Guest& lina = Enter();
    Server::Menus::MissionEvent& event = servers->Menus.MissionEvents.at(0);
    const auto cook = [&](int64_t dish, int64_t count) {
        Server::Count(*servers->Realm.Find(lina.Id), {{QuestEventTriggerKind::CreateFood, dish, count}});
    };
    cook(1, 5);
    event.Schedule->To = "2026-06-01";
    cook(10, 1);
    EXPECT_EQ(lina.Get<EventMissionList>({lina.Id, event.Id}).MissionGroup->ClearCount, 1);

    using enum MissionRewardReceiveResultCode;
    for (const auto& [days, result] : {std::pair{7, NotReceivable}, {60, Success}}) {
        event.ReceiptDays = days;
        EXPECT_EQ(std::get<0>(lina.Mission.SendMissionRewardReceiveRequest({2001})), result);
    }
}

TEST_F(ServersQuests, AnEventThatComesBackHasItsMissionsAgainAndStillOwesRewards) {
    const auto missions = [](Guest& guest) {
        std::map<int64_t, MissionState> states;
        const auto list = guest.Get<EventMissionList>({guest.Id, 20});
        for (const ReleasedMission& mission : *list.EventMissions) states[mission.Id] = mission.State;
        return states;
    };
    using enum MissionState;
    Guest& lina = Enter();
    Server::Hero& hero = *servers->Realm.Find(lina.Id);
    Server::Count(hero, {{QuestEventTriggerKind::CreateFood, 1, 5}});
    lina.Mission.SendMissionRewardReceiveRequest({2001});
    Server::Count(hero, {{QuestEventTriggerKind::CreateFood, 10, 1}});
    EXPECT_EQ(missions(lina), (std::map<int64_t, MissionState>{{2002, Achieved}}));
    Leave("リナ");
    PassDays(60);
    EXPECT_EQ(missions(Enter()), (std::map<int64_t, MissionState>{{2001, Progressing}, {2002, Achieved}}));
}

TEST_F(ServersQuests, WhatADeedBringsIsSavedTogetherWithWhatItCountsFor) {
    Guest& lina = Enter();
    SendTo(lina, 2);
    const int changes = inotify_init1(IN_NONBLOCK);
    inotify_add_watch(changes, (folder.Path + "/players/accounts").c_str(), IN_MOVED_TO);
    const auto saves = [&] {
        int files = 0;
        alignas(inotify_event) char events[4096];
        for (ssize_t at = 0, size = read(changes, events, sizeof events); at < size; ++files)
            at += sizeof(inotify_event) + reinterpret_cast<const inotify_event*>(events + at)->len;
        return files / 2;  // each has a copy
    };
    Kill(lina, 1);
    EXPECT_EQ(saves(), 1) << "loot, and a slime for a mission";
    StartQuest(lina, 205);
    saves();
    lina.Food.SendCreateFoodRequest(1, 5);
    EXPECT_EQ(saves(), 1) << "dishes, and the quest's target";
    ASSERT_TRUE(lina.Hears("ReAcceptWaiting"));
    EXPECT_EQ(saves(), 1) << "the reward, and the next mission";
    close(changes);
}

TEST_F(ServersQuests, AQuestThatIsPlayedInThePlaceOfAnotherCountsOnceForAMission) {
    auto& goal = const_cast<Data::ExcelMissionEventTable::MissionEvent&>(
        *Server::Rows().ExcelMissionEventTable->Find(1002));
    const Platform::GiveBack back([&goal, was = goal] { goal = was; });
    goal.TargetId = 0;
    goal.NecessaryProgress = 50;
    Guest& lina = Enter();
    const auto progress = [&] {
        return Platform::FirstWith(lina.Kept().Missions, &ReleasedMission::Id, 1002)->EventProgress.Progress;
    };
    const int64_t before = progress();
    Stage().MarkCleared(lina.Id, {2001, 2011});
    EXPECT_EQ(progress(), before + 1);
}

TEST_F(ServersQuests, FieldMissionsBeginAnewWhenTheirDateHasCome) {
    Platform::Clock::SetUtcMilliseconds(Platform::Clock::FromCalendar({2025, 12, 30}));
    // They may also belong to an event, whose rounds are another matter.
    Server::Menus::MissionEvent& event = servers->Menus.MissionEvents.emplace_back();
    event.Id = 1;
    event.Schedule = {"2025-12-01", "2041-01-01"};
    event.RoundDays = 60;
    Guest& lina = Enter();
    SendTo(lina, 2);
    const auto killsAfterReset = [&] {
        Kill(lina, 1);
        lina.Mission.SendMissionResetRequest({1});
        return Platform::FirstWith(lina.Kept().Missions, &ReleasedMission::Id, 101)->EventProgress.Progress;
    };
    EXPECT_EQ(killsAfterReset(), 1);
    PassDays(3);
    EXPECT_EQ(killsAfterReset(), 0);
    EXPECT_EQ(killsAfterReset(), 1);
    PassDays(1);
    lina.Get<FieldMissionList>({lina.Id, 1});
    EXPECT_EQ(killsAfterReset(), 2);
}

TEST_F(ServersQuests, TheTutorialIsPlayedFromItsFirstStepToItsLast) {
    servers->SkipsTutorial = false;
    Guest& lina = LogIn();
    EXPECT_EQ(lina.Character.SendCharacterMakeRequest("ばかもの", Race::Small, {}),
              CharacterMakeResultCode::NgWordName);
    EXPECT_EQ(lina.Character.SendCharacterMakeRequest("ル　ル", Race::Small, {}),
              CharacterMakeResultCode::NgWordName);
    lina.Heard();
    lina.Character.SendCharacterMakeRequest("ルル", Race::Small, {1, 2, 3, 4, 1});
    EXPECT_EQ(lina.Heard(), "answer AvatarUpdate CharacterInfo");
    lina.Tutorial.SendTutorialProgressUpdateRequest(TutorialProgress::SkitDescTheWorldV2);
    lina.Tutorial.SendTutorialProgressUpdateRequest(TutorialProgress::ProcCharaMake);
    EXPECT_EQ(lina.Get<TutorialProgressGet>({lina.Id}).Progress, TutorialProgress::SkitDescTheWorldV2);

    // Before the town has loaded.
    ASSERT_EQ(Accept(lina, 101), Accepted::Success);
    lina.Arrive();
    EXPECT_THAT(lina.Heard(),
                testing::AllOf(Not(HasSubstr("Start")),
                               EndsWith("EndAppear MissionGroupList Teleport BeginTeleport EndTeleport")));
    lina.Arrive();
    EXPECT_THAT(lina.Heard(),
                testing::AllOf(Not(HasSubstr("AppearCollectObject")), Not(HasSubstr("AppearAreaWarpPoint"))));
    EXPECT_EQ(lina.Character.OnDeckReloadNotification.Last().HandWeaponSlots.size(), 1u);

    const int64_t slime = Stage().CreaturesAround(lina.Id).at(0);
    int64_t hp = 400;
    EXPECT_FALSE(lina.Defeat(slime, false)) << "it holds out until a card is drawn";
    for (const auto& blow : lina.Skill.OnExecuteSkillResultNotification.All) {
        const GmclSkillTargetEffectInfo& hit = std::get<9>(blow).at(0).SkillTargetEffectInfos.at(0);
        if (hit.Id != slime) continue;
        hp -= hit.SkillEffectInfos.at(0).EffectAmount;
        EXPECT_EQ(hit.TargetStatus.BattleHp.NowHp, hp) << "what is shown is so";
    }
    Stage().SetHp(lina.Id, 0);
    EXPECT_EQ(std::get<0>(lina.Quest.SendQuestContinueRequest({})), QuestContinueResultCode::Success);
    EXPECT_TRUE(lina.Defeat(slime));
    ASSERT_TRUE(lina.Hears("ReAcceptWaiting"));
    lina.Heard();
    EXPECT_EQ(std::get<0>(lina.Quest.SendQuestReacceptRequest(101, 102, {})),
              QuestReacceptanceResultCode::Success);
    lina.Arrive();
    Hunt(lina, 1, 2);
    Finish(lina);

    EXPECT_EQ(std::get<1>(lina.Character.SendJobChangeRequest(2)).Level, 2) << "as in the lessons";
    lina.Tutorial.SendTutorialProgressUpdateRequest(TutorialProgress::Completed);
    Restart();
    Guest& back = Enter();
    EXPECT_EQ(back.Character.SendCharacterMakeRequest("べつじん", Race::Big, {}),
              CharacterMakeResultCode::Failure);
    EXPECT_EQ(back.Login.OnCharacterInfoNotification.Last<1>(), "ルル");
    EXPECT_EQ(back.Login.OnCharacterInfoNotification.Last<3>().MasterJobId, 2);
    EXPECT_EQ(back.Teleport.OnAppearAreaWarpPointNotification.All.size(), 1u);
}
