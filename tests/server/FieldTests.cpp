/*
 * Guests log in, travel, walk and harvest against servers in the same process, and each test
 * compares what a client hears with what the servers must send. A test reads either the names of
 * new messages, which Heard() returns and empties, or the typed notifications, whose lists outlive
 * Heard(). Calls through Stage() change the world past the network. LogIn() leaves the first
 * teleport under way, while Enter() also arrives and drops the messages, so the choice between
 * them decides what a later Heard() holds.
 */
#include "network/http/AccountEndpoints.h"
#include "platform/frame/Clock.h"
#include "tests/server/Guest.h"

using namespace Types;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

using ServersField = GuestTest;

TEST_F(ServersField, LoginAndArrivalKeepTheirOrder) {
    // LogIn() empties the notes before it selects the character, so the text below starts with the
    // answer to the selection, not with that to the creation.
    Guest& lina = LogIn();
    EXPECT_EQ(
        lina.Heard(),
        "answer BeginSyncData CharacterInfo MainDeck UpdateWeaponSkillCostCorrection Character.StatusUpdate "
        "Food.Deck CollectTools EmotionList SealContentsList NgCharacter.List RecommendedCharacter "
        "EndSyncData "
        "Teleport BeginTeleport EndTeleport");
    const int64_t teleportId = lina.Teleport.OnEndTeleportNotification.Last();
    // A wrong number must leave the teleport as it is: Arrive() still ends it below with the right
    // one. The Heard() in between drops the answer to this refused call.
    EXPECT_EQ(lina.Teleport.SendLoadEndRequest(teleportId + 1), TeleportResultCode::FAILURE);
    lina.Heard();
    lina.Arrive();
    EXPECT_EQ(
        lina.Heard(),
        "answer BeginAppear Battle.StatusUpdate DeckReload AnimaStatusUpdate Food.Deck AppearAreaWarpPoint "
        "AppearNpc AppearNpc AppearNpc AppearNpc SkirmishList EndAppear MissionGroupList");
    EXPECT_EQ(lina.Teleport.SendLoadEndRequest(teleportId), TeleportResultCode::FAILURE) << "it has arrived";

    const GmclAppearPlayer& own = lina.Teleport.OnBeginAppearNotification.Last<1>();
    EXPECT_EQ(own.Unit.GroupId, 1);
    EXPECT_EQ(own.Avatar.MasterWeaponId, 101);
    EXPECT_EQ(own.Avatar.MasterArmorIds.size(), 4u);
    EXPECT_EQ(lina.Battle.OnStatusUpdateNotification.Last<1>().BattleMp.MaxMp, 10);
}

TEST_F(ServersField, WarpsLeadOnOnceTheirQuestIsCleared) {
    Guest& lina = Enter();
    auto& warps = lina.Teleport.OnAppearAreaWarpPointNotification;
    EXPECT_EQ(lina.Teleport.SendTeleportByWarpPointRequest(warps.Last<1>().Id),
              TeleportByWarpPointResultCode::Success);
    EXPECT_EQ(lina.Heard(), "answer Teleport BeginTeleport EndTeleport");
    lina.Arrive();
    EXPECT_THAT(lina.Heard(), HasSubstr("AppearCreature Battle.StatusUpdate AppearCollectObject"));
    EXPECT_EQ(lina.Teleport.OnAppearCreatureNotification.All.size(), 5u);
    EXPECT_EQ(lina.Teleport.OnAppearCreatureNotification.Last<1>().Unit.GroupId, 2);

    const GmclAreaWarpPoint toWood = warps.Last<1>();
    EXPECT_FALSE(toWood.Variable.Enable);
    EXPECT_EQ(lina.Teleport.SendTeleportByWarpPointRequest(toWood.Id),
              TeleportByWarpPointResultCode::Failure);
    EXPECT_EQ(lina.Teleport.SendTeleportToAreaRequest(3, {}), TeleportToAreaResultCode::BadRequest);
    EXPECT_EQ(lina.Teleport.SendTeleportToAreaRequest(99, {}), TeleportToAreaResultCode::NotFound);
    // Clearing the quest opens the point at once: the guest neither leaves the area nor gets a new
    // number for it.
    Stage().MarkCleared(lina.Id, {205});
    EXPECT_EQ(lina.Teleport.SendTeleportByWarpPointRequest(toWood.Id),
              TeleportByWarpPointResultCode::Success);
    EXPECT_EQ(lina.Teleport.OnBeginTeleportNotification.Last<2>(), 3);
}

TEST_F(ServersField, TwoGamesSeeEachOtherComeWalkAndGo) {
    Guest& lina = Enter();
    lina.Emotion.SendUseEmotionRequest(7);
    // Not Enter(), which would swallow the messages of the arrival that are compared here.
    Guest& toma = LogIn("トマ");
    toma.Arrive();
    EXPECT_THAT(toma.Heard(), HasSubstr("AppearPlayer Battle.StatusUpdate ExecutingEmotion"));
    EXPECT_EQ(lina.Heard(), "answer ExecuteEmotion AppearPlayer Battle.StatusUpdate");
    EXPECT_GT(Stage().PositionOf(toma.Id).X, Stage().PositionOf(lina.Id).X + 0.5f) << "he stands beside her";

    auto& moves = toma.Move.OnMoveUnitNotification;
    // The repeated point makes a leg of no length, which gets no notification. The first leg takes
    // 7 / 3.5 = 2 s, so after 2.2 s the way back has begun, is about 0.7 long so far, and two
    // notifications have come.
    const auto [result, speed, way] =
        lina.Move.SendBeginMoveUnitRequest({0, 0, 0}, {{7, 0, 0}, {7, 0, 0}, {0, 0, 0}});
    EXPECT_EQ(speed, 3.5f);
    Wire::Pass(2.2);
    ASSERT_EQ(moves.All.size(), 2u) << "one for each leg";
    EXPECT_EQ(moves.Last<3>().Angle, Angle::Left);

    Guest& late = LogIn("ノエ");
    late.Arrive();
    EXPECT_THAT(late.Heard(), Not(HasSubstr("ExecutingEmotion"))) << "walking has ended her dance";
    EXPECT_NEAR(late.Move.OnMoveUnitNotification.Last<2>().X, 3.5, 3) << "in the middle of her way";

    // A path that ends where it starts is a stop. It yields the third notification, and the 3 s
    // after it bring none for the rest of the old way.
    lina.Move.SendBeginMoveUnitRequest({3, 0, 0}, {{3, 0, 0}});
    Wire::Pass(3);
    EXPECT_EQ(moves.All.size(), 3u);
    EXPECT_EQ(moves.Last<2>().X, moves.Last<3>().X) << "a stop";

    // Drops the arrival of the third guest. Leave() then destroys the first one, so lina must not
    // be used after it.
    toma.Heard();
    Leave("リナ");
    EXPECT_EQ(toma.Heard(), "Disappear");
}

TEST_F(ServersField, WhoHasNoNameYetIsNotSeen) {
    Guest& lina = Enter();
    // Set only after lina has entered, so that it bears on the second character alone.
    servers->SkipsTutorial = false;
    Guest& nameless = LogIn("トマ");
    nameless.Arrive();
    EXPECT_THAT(nameless.Heard(), Not(HasSubstr("AppearPlayer")));
    EXPECT_EQ(lina.Heard(), "");
}

TEST_F(ServersField, WhoIsOnTheWayOrGoesNowhereDoesNotMove) {
    Guest& lina = LogIn();
    const auto [result, speed, way] = lina.Move.SendBeginMoveUnitRequest({5, 0, 0}, {{6, 0, 0}});
    EXPECT_EQ(result, MoveResult::NotMoveState);
    EXPECT_EQ(way.at(0).X, 0) << "where the servers have it";
    lina.Arrive();
    // 1e30 is finite, so a check for NAN and INFINITY alone would let it through.
    for (const float x : {NAN, INFINITY, 1e30f})
        EXPECT_EQ(std::get<0>(lina.Move.SendBeginMoveUnitRequest({}, {{x, 0, 0}})),
                  MoveResult::MovePathFailed);
}

// The game keeps whom it shows, with all that it knows of them.
TEST_F(ServersField, WhoTeleportsWithinAnAreaMissesNothingThatEndsThere) {
    Guest &lina = Enter(), &toma = Enter("トマ");
    for (Guest* guest : {&lina, &toma}) SendTo(*guest, 2);
    // This player has no guest and no connection, so the test has to remove it by itself.
    const int64_t noe = Stage().AddPlayer("ノエ", 2);
    toma.BattleGroup.SendJoinRequest(Stage().SpawnNear(toma.Id, 1, Stage().PositionOf(toma.Id)));
    Stage().Enchant(toma.Id, 1);
    lina.Heard();
    const auto teleport = [&] { lina.Teleport.SendTeleportToAreaRequest(2, {}); };
    teleport();
    // lina's teleport has begun and she has not arrived, yet what befalls toma must reach her.
    // AllOf asks for each part in whatever order; only Disappear has to be the last.
    Stage().SetHp(toma.Id, 0);
    Leave("トマ");
    EXPECT_THAT(lina.Heard(), testing::AllOf(HasSubstr("EndTeleport"), HasSubstr("Dying RemoveEnchant"),
                                             HasSubstr("Delete"), testing::EndsWith("Disappear")));
    lina.Arrive();

    // Here she leaves in the middle of a teleport, and the servers only have to get through it.
    // The lambda refers to lina and must not be called after Leave().
    teleport();
    Leave("リナ");
    Stage().RemovePlayer(noe);
}

TEST_F(ServersField, OnlyTheSameChannelIsSeen) {
    Guest &lina = Enter(), &toma = Enter("トマ");
    EXPECT_EQ(toma.Teleport.SendSwitchChannelRequest(1, 4), SwitchChannelResultCode::BadRequest);
    EXPECT_EQ(toma.Teleport.SendSwitchChannelRequest(1, 2), SwitchChannelResultCode::Success);
    toma.Arrive();
    EXPECT_EQ(toma.Teleport.OnBeginTeleportNotification.Last<3>(), 2);
    EXPECT_THAT(toma.Heard(), Not(HasSubstr("AppearPlayer")));

    const auto channels = lina.Get<Network::ChannelSelectionList>({lina.Id, 1});
    // The second entry is toma's channel, where he is the one connection.
    EXPECT_EQ(channels.OwnChannel->Source.Number, 1);
    EXPECT_EQ(channels.Channels->at(1).NumberOfConnections, 1);
    EXPECT_EQ(channels.RecommendedCharacters->at(0).Position.ChannelNumber, 2);
}

TEST_F(ServersField, AHundredWalkersFillAnAreaAndItsChannel) {
    Guest& lina = Enter();
    lina.Teleport.SendSwitchChannelRequest(1, 2);
    lina.Arrive();
    Stage().AddWalkers(1, 100);
    EXPECT_EQ(lina.Teleport.SendSwitchChannelRequest(1, 1), SwitchChannelResultCode::Full);
    Guest& toma = Enter("トマ");
    EXPECT_EQ(toma.Teleport.OnAppearPlayerNotification.All.size(), 100u);
    // Cleared so that the count covers the next 7 s alone: over 100 moves from 100 walkers means
    // more than one each on average.
    toma.Move.OnMoveUnitNotification.All.clear();
    Wire::Pass(7);
    EXPECT_GT(toma.Move.OnMoveUnitNotification.All.size(), 100u);
}

TEST_F(ServersField, AHarvestGoesOnUntilItsToolIsWornAndTheToolRecovers) {
    Guest& lina = Enter();
    SendTo(lina, 2);
    const GmclAppearCollectObject pond = lina.Teleport.OnAppearCollectObjectNotification.Last<1>();
    EXPECT_EQ(pond.Rect.X, pond.Position.X) << "the centre";
    EXPECT_EQ(lina.Collect.SendCollectBeginRequest(1), CollectBeginRequestResult::ObjectNotFound);
    lina.Heard();

    lina.Collect.SendCollectBeginRequest(pond.Id);
    // Hears() leaves the notes in place, so the Heard() below still has the whole harvest. Its end
    // shows that CollectEnd comes before the answer to the request that caused it.
    ASSERT_TRUE(lina.Hears("CollectResult"));
    lina.Collect.SendCollectEndRequest();
    EXPECT_THAT(lina.Heard(), testing::AllOf(StartsWith("answer CollectBegin CollectResult Obtain"),
                                             testing::EndsWith("CollectEnd answer")));

    // The first CollectEnd is gone with Heard(), so only a new one can end this wait. No request
    // ends this harvest: the tool wears out, and the 8 results count both harvests.
    lina.Collect.SendCollectBeginRequest(pond.Id);
    ASSERT_TRUE(lina.Hears("CollectEnd", 30));
    EXPECT_EQ(lina.Collect.OnCollectResultNotification.All.size(), 8u);
    EXPECT_EQ(lina.Collect.OnCollectResultNotification.Last<1>().Durability, 0);
    lina.Heard();
    EXPECT_EQ(lina.Collect.SendCollectEndRequest(), CollectEndRequestResult::Success);
    EXPECT_EQ(lina.Heard(), "answer");
    EXPECT_EQ(lina.Collect.SendCollectBeginRequest(pond.Id), CollectBeginRequestResult::UnusableTool);

    // In 500'000 ms, which are 500 s, the tool gets from 0 back to 2. Restart() destroys lina, and
    // Enter() finds the same account again by its name.
    Platform::Clock::SetUtcMilliseconds(Server::Now() + 500'000);
    Restart();
    EXPECT_EQ(Enter().Collect.OnCollectToolsNotification.Last().at(1).Durability, 2);
}

TEST_F(ServersField, EmotesAreRefusedInAFightButAStopNeverIs) {
    Guest& lina = Enter();
    SendTo(lina, 2);
    EXPECT_EQ(lina.Emotion.SendUseEmotionRequest(99), UseEmotionRequestResult::NotFound);
    lina.BattleGroup.SendJoinRequest(Stage().CreaturesAround(lina.Id).at(0));
    EXPECT_EQ(lina.Emotion.SendUseEmotionRequest(1), UseEmotionRequestResult::Unusable);
    // -1 stops an emotion instead of starting one, and is announced under that same number.
    EXPECT_EQ(lina.Emotion.SendUseEmotionRequest(-1), UseEmotionRequestResult::Success);
    EXPECT_EQ(lina.Emotion.OnExecuteEmotionNotification.Last<1>().MasterEmotionId, -1);
}
