/*
 * Reports deaths and a revival to the battle status engine and counts how often the window that
 * offers to continue a quest is shown or hidden.
 */
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Quests.h"
#include "tests/world/TestWorld.h"
#include "world/ecs/entities/QuestEntities.h"
#include "world/ecs/entities/UnitFactory.h"
#include "world/mediators/battle/BattleStatusMediator.h"
#include "world/mediators/hud/KnockedOutWindowMediator.h"

namespace World {

namespace {

using KnockedOutTest = WorldTest;

TEST_F(KnockedOutTest, ContinuingIsOfferedOnceAndNotToOneWhoHasRisenMeanwhile) {
    MakeWorld({EngineId::BattleStatusUpdateEngine, EngineId::KnockedOutWindowEngine});
    Get<UnitFactory>().BuildPlayer(Player, {0, 0, 0});
    const auto& quest = Data::Master().QuestTable->items.at(0);
    constexpr int32_t Falls = 9001;
    auto& accepted = *Get<QuestInProgressFactory>().Build(1).AcceptedQuest;
    // Of 3 continues 2 remain, which the window must be given. The death trigger stands at 3 and
    // loses the quest at 4.
    accepted.SetupAcceptedQuest(quest, nullptr, {}, 3, 2, {},
                                {{Falls, Types::QuestEventTriggerKind::Death, 3, 4}});
    int offers = 0, hidings = 0;
    auto& window = Get<KnockedOutWindowMediator>();
    window.NotifyHideKnockedOutWindow += [&] { ++hidings; };
    window.NotifyShowKnockedOutWindow +=
        [&](int32_t questId, std::optional<int32_t> remaining, std::optional<int32_t> limit, bool,
            const std::vector<Types::QuestContinueResource>&) {
            ++offers;
            EXPECT_EQ(std::tuple(questId, remaining, limit), std::tuple(quest.ID, 2, 3));
        };
    auto& server = Get<BattleStatusMediator>();

    // The revival comes 1 second after the death, before any offer, so the wait ends in one hiding
    // and no showing.
    server.NotifyDead.Raise(Player);
    Pass(1);
    server.NotifyRevive.Raise(Player, {0, 0, 0});
    Pass(4);
    EXPECT_EQ(std::pair(offers, hidings), std::pair(0, 1));

    // Two reports of one death still make a single offer.
    server.NotifyDead.Raise(Player);
    server.NotifyDead.Raise(Player);
    Pass(4);
    EXPECT_EQ(offers, 1);

    // With the trigger at 4 a further death adds no offer.
    accepted.UpdateProgress(Falls, 4);
    server.NotifyDead.Raise(Player);
    Pass(4);
    EXPECT_EQ(offers, 1) << "the quest is lost";
}

}

}
