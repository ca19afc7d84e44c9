/*
 * Runs harvesting at a point, from the request to begin until the end. Begin checks the hero and
 * its tool and starts a timer; Gather then draws a lot, wears the tool, saves and starts the timer
 * again. The round goes on until the tool is worn out, a save fails or EndHarvest is called. Tools
 * recover by reckoning, not by a timer: Recovered works out the present state from the saved one.
 */
#include "server/field/Harvest.h"

#include <algorithm>

#include "network/tcp/FieldFamilies.h"
#include "platform/frame/Random.h"
#include "server/Subjects.h"
#include "server/belongings/Grants.h"
#include "server/quests/Deeds.h"

namespace Server {

using Platform::Need;

namespace {

constexpr double LotEvery = 3;  // seconds

// As it is now. Time counts from when it was last whole, or last gained.
GmclCollectTool Recovered(GmclCollectTool tool) {
    const auto& row = Need(RowOf(Rows().ExcelCollectToolTable, tool.MasterCollectToolId));
    // At least a second, so that the division below never meets a zero. A tool without a time
    // counts from now and gains nothing yet.
    const int64_t interval = std::max(1, row.RecoveryInterval) * int64_t(1000),
                  since = tool.LastRecoveredAt.value_or(Now());
    const int64_t times = std::max<int64_t>(0, (Now() - since) / interval);
    tool.Durability = std::min<int64_t>(row.Durability, tool.Durability + times * row.RecoveryAmount);
    // Part of an interval is kept: with 60 s each and 150 s gone, it gains twice and the time
    // moves on by 120 s, leaving 30 s towards the next. A whole tool starts afresh from now, so
    // its recovery counts from the use that wears it.
    tool.LastRecoveredAt = tool.Durability == row.Durability ? Now() : since + times * interval;
    tool.RecoverAt = *tool.LastRecoveredAt + interval;
    tool.RecoverInterval = interval;
    tool.RecoverAmount = row.RecoveryAmount;
    return tool;
}

// Goes from the point's method to the first tool row with that method, then to the character's own
// tool of that row. Null where either is lacking.
GmclCollectTool* ToolFor(Character& character, int64_t masterPointId) {
    const CollectMethod method = Need(RowOf(Rows().CollectObjectTable, masterPointId)).CollectMethod;
    const auto* row = FirstWith(Rows().ExcelCollectToolTable->items,
                                &Data::ExcelCollectToolTable::CollectTool::Method, method);
    return row ? FirstWith(character.Tools, &GmclCollectTool::MasterCollectToolId, row->ID) : nullptr;
}

Item DrawLot(int64_t masterPointId) {
    const auto& lots = Need(FirstWith(Plan().Harvests, &WorldPlan::Harvest::Id, masterPointId)).Lots;
    int32_t number = Platform::Random::Range(0, 100);
    // Takes each percent off the number until it falls below 0. With lots of 70 and 30, an 80
    // becomes 10, then -20, and draws the second. The percents must add up to more than the number
    // drawn, or no lot is found.
    return *std::ranges::find_if(lots, [&](const Item& lot) { return (number -= lot.Percent) < 0; });
}

void AwaitLot(Hero& hero, int64_t masterPointId);

void Gather(Hero& hero, int64_t masterPointId) {
    GmclCollectTool& tool = Need(ToolFor(hero.Character, masterPointId));
    const Item lot = DrawLot(masterPointId);
    Grants grants(hero);
    Progress progress(hero, {Obtaining(lot)});
    const bool isSaved = hero.Change([&] {
        // Recovery is written down before the wear, so that the use comes off what the tool has
        // now and not off what was last saved.
        tool = Recovered(tool);
        --tool.Durability;
        tool.LastUsedAt = Now();
        grants.Grant(ObtainedReason::CollectDrop, {lot});
        progress.Save();
    });
    if (!isSaved) return EndHarvest(hero);
    hero.Tell(hero.Game.Collect->OnCollectResultNotification,
              std::vector{grants.SetOf(ObtainedReason::CollectDrop)}, tool);
    grants.Tell(hero);
    const bool isWornOut = tool.Durability <= 0;
    // Started before the progress is told, so that a harvest ended in the course of that also
    // stops this timer.
    AwaitLot(hero, masterPointId);
    progress.Tell();
    if (isWornOut) EndHarvest(hero);
}

void AwaitLot(Hero& hero, int64_t masterPointId) {
    hero.NextLot.Start(hero.Servers.Timers, LotEvery,
                       [&hero, masterPointId] { Gather(hero, masterPointId); });
}

CollectBeginRequestResult Begin(Hero& hero, int64_t pointId) {
    using enum CollectBeginRequestResult;
    const auto* point =
        hero.Area ? FirstWith(hero.Area->Points, &GmclAppearCollectObject::Id, pointId) : nullptr;
    if (!point) return ObjectNotFound;
    if (!hero.IsAlive()) return Dying;
    if (hero.IsInvincible) return SystemInvincible;
    if (hero.Foe) return Battling;
    const GmclCollectTool* tool = ToolFor(hero.Character, point->MasterCollectObjectId);
    // Only a look at a recovered copy; the tool itself is first changed in Gather. One saved at 0
    // may thus be usable again.
    if (!tool || Recovered(*tool).Durability <= 0) return UnusableTool;
    hero.HarvestPointId = pointId;
    hero.EmotionId = 0;
    AwaitLot(hero, point->MasterCollectObjectId);
    AfterAnswer([&hero, pointId] {
        hero.TellAround(hero.Game.Collect->OnCollectBeginNotification, hero.Id, pointId);
    });
    return Success;
}

}

void EndHarvest(Hero& hero) {
    // Clears the point as it asks for it, so a second call returns here and the end is told once.
    if (!std::exchange(hero.HarvestPointId, 0)) return;
    hero.NextLot.Stop();
    hero.TellAround(hero.Game.Collect->OnCollectEndNotification, hero.Id);
}

void TellTools(Hero& hero) {
    std::vector<GmclCollectTool> tools;
    for (const GmclCollectTool& tool : hero.Character.Tools) tools.push_back(Recovered(tool));
    hero.Tell(hero.Game.Collect->OnCollectToolsNotification, tools);
}

void AnswerHarvest(Servers& servers) {
    auto& collect = *servers.Game.Collect;
    collect.SendCollectBeginRequest.Serve([](Hero& hero, int64_t pointId, CollectBeginRequestResult& result) {
        result = Begin(hero, pointId);
    });
    // The game asks this also after an end that it was told of; a notification behind the answer would leave
    // it unable to act.
    collect.SendCollectEndRequest.Serve([](Hero& hero, CollectEndRequestResult&) { EndHarvest(hero); });
}

}
