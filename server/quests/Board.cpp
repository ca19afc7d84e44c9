/*
 * Works out from the master rows and a character's clears which quests are open, what they cost
 * and what they give, and answers the game's questions about them. A quest is open when its own
 * conditions and those of its group are met. A random quest stands for another row: ScheduleOf
 * finds the schedule row that holds, DrawLot stores a quest under that row's id, and PlayedRow
 * reads it back for records and prices. The lists only read lots, so a quest whose lot is still to
 * be drawn is listed without a price.
 */
#include "server/quests/Board.h"

#include <algorithm>

#include "network/http/QuestsEndpoints.h"
#include "network/tcp/CharactersFamilies.h"
#include "network/tcp/QuestsFamilies.h"
#include "server/Subjects.h"
#include "server/field/Hero.h"
#include "server/field/Realm.h"

namespace Server {

using namespace Network;

namespace {

// Serves the rows of quests and of groups alike. Each row must be met, so no rows at all means
// open. Within a row QuestAnd asks for all targets, and any other reason for one of them. With 1
// and 3 cleared, an "and" row of 1 and 2 fails and a row of 2 or 3 is met, so the whole is not
// achieved.
QuestReleaseCondition ReleaseCondition(const Character& character, const auto& rows) {
    QuestReleaseCondition condition{.IsAchieved = true};
    for (const auto& row : rows) {
        QuestReleaseRequirement& requirement = condition.QuestReleaseRequirements.emplace_back(row.ID);
        for (const int32_t id : row.TargetIds)
            requirement.Targets.push_back({id, character.Clears.Of(id) > 0});
        // The targets must be filled in before this, as the second case reads their results.
        // Without targets that case is never met.
        requirement.IsAchieved =
            row.Reason == QuestReleaseConditionReason::QuestAnd
                ? character.HasCleared(row.TargetIds)
                : std::ranges::any_of(requirement.Targets, &QuestReleaseRequirementTarget::IsAchieved);
        condition.IsAchieved &= requirement.IsAchieved;
    }
    return condition;
}

// Names what the quest itself requires. It is met only where the quest's chapter is open too.
QuestReleaseCondition ReleaseConditionOf(const Character& character, const QuestRow& quest) {
    QuestReleaseCondition condition = ReleaseCondition(
        character, Rows().QuestReleaseConditionTable->TryFindQuestReleaseCondition(quest.ID));
    // Only the result takes in the group. All the listed requirements can be met while the whole
    // is not, for example when the group is closed.
    condition.IsAchieved &= IsGroupReleased(character, quest.QuestGroupId);
    return condition;
}

// Both kinds of prices are tickets or coins.
template <class Kind>
std::optional<Item> Price(const Character& character, Kind kind, int32_t id, int32_t cost) {
    // Kind is one of two enums, for taking a quest and for continuing it, which both have None and
    // Ticket. Whatever is neither of these is paid in coins, which need no id.
    if (kind == Kind::None || cost <= 0 || character.IsInTutorial()) return std::nullopt;
    return kind == Kind::Ticket ? Item{ItemCategory::Ticket, id, cost}
                                : Item{ItemCategory::GuildCoin, 0, cost};
}

// The row that holds today, or null.
const Data::ExcelRandomQuestScheduleTable::RandomQuestSchedule* ScheduleOf(const QuestRow& quest) {
    const Data::ExcelRandomQuestScheduleTable::RandomQuestSchedule* found = nullptr;
    for (const auto& row : Rows().RandomQuestTable->items) {
        // The search doesn't stop at the first match: of several rows that have come, the one
        // furthest down the table holds. The table's order therefore decides, not the dates.
        if (row.RandomQuestId == quest.ID && HasCome(row.LotteryDate)) found = &row;
    }
    return found;
}

// Whether another player who is on it looks for companions. Residents never leave the town.
bool IsHelpWanted(const Servers& servers, const Character& character, const QuestRow& quest) {
    // Nobody meets another in his lessons.
    if (character.IsInTutorial() || quest.CannotFriendWarpFlag) return false;
    // A hero who is on no quest has no run, so that is checked before anything is read from it.
    // The character's own call doesn't count, nor do those of players it has blocked.
    return std::ranges::any_of(servers.Realm.Heroes(), [&](const auto& hero) {
        const Run* run = hero->Quest.get();
        return hero->Id != character.Id && run && run->HasCalledForHelp && run->IsInPlay() &&
               run->Row->ID == quest.ID && !Contains(character.Blocks, hero->Id);
    });
}

Quest RecordOf(const Servers& servers, const Character& character, const QuestRow& quest) {
    // Null for a random quest without a lot. The record then counts the clears of the quest's own
    // id and names neither a drawn quest nor a price.
    const QuestRow* played = PlayedRow(character, quest);
    // One that is drawn anew is not cleared for having been another before.
    Quest record{.MasterQuestId = quest.ID,
                 .ClearCount = character.Clears.Of(played ? played->ID : quest.ID),
                 .EntryWanted = IsHelpWanted(servers, character, quest)};
    if (played && played != &quest) record.LottedMasterQuestId = played->ID;
    // The price is that of the drawn row, not of the random quest that stands in the list.
    if (const auto price = played ? PriceOf(character, *played) : std::nullopt)
        record.AcceptanceResources.push_back(
            {played->QuestAcceptanceResourcesKind, Distributable(*price).MasterId, price->Amount});
    return record;
}

void ListGroups(const Servers& servers, Character& character, const QuestGroupList::Arguments& asked,
                QuestGroupList::ResponseData& answer) {
    for (const auto& row : Rows().ExcelQuestGroupTable->items) {
        if (row.QuestMapId != asked.MasterQuestMapId) continue;
        // The reference is good only until the next group is added, so a group is filled
        // completely before the loop goes on.
        QuestGroup& group = answer.QuestGroups->emplace_back(row.ID);
        for (const QuestRow& quest : Rows().QuestTable->TryFindQuestGroup(row.ID))
            (IsReleased(character, quest) ? group.Quests : group.UnreleasedQuests)
                .push_back(RecordOf(servers, character, quest));
    }
    // Clears stand in the order in which they first came.
    for (const auto& clear : character.Clears.Entries) {
        // Each match replaces the one before. With clears of 7, 9 and 4, where 4 lies on another
        // map, the answer is 9. Clears whose quest has no row any more are passed over.
        const auto* quest = RowOf(Rows().QuestTable, clear.Id);
        if (quest && FirstWith(*answer.QuestGroups, &QuestGroup::MasterQuestGroupId, quest->QuestGroupId))
            answer.LastClearedMasterQuestId = clear.Id;
    }
}

void Summarize(const Menus& menus, Character& character, const QuestGroupSummaryList::Arguments& asked,
               QuestGroupSummaryList::ResponseData& answer) {
    for (const auto& row : Rows().ExcelQuestGroupTable->items) {
        if (row.Category != asked.QuestGroupCategory) continue;
        QuestGroupSummary summary{.MasterQuestGroupId = row.ID,
                                  .IsReleased = IsGroupReleased(character, row.ID)};
        const Menus::Offer terms = TermsOfGroup(menus, row.ID);
        summary.EventSchedule = terms.ScheduleRecord();
        summary.ContentStop = terms.StopRecord();
        // Counts quests, not clears: one that was cleared five times adds 1, as the comparison
        // gives only 0 or 1.
        for (const QuestRow& quest : Rows().QuestTable->TryFindQuestGroup(row.ID))
            summary.QuestClearCount += character.Clears.Of(quest.ID) > 0;
        answer.QuestGroupSummaries->push_back(summary);
    }
}

// Asked whenever a map opens.
void DrawLots(Hero& hero, int64_t mapId, RandomQuestLotteryResultCode& result) {
    for (const QuestRow& quest : Rows().QuestTable->items) {
        // An ordinary quest is its own played row and so never due. Only a random quest without a
        // lot for the schedule row that holds gets further, which spares the account a change each
        // time a map opens.
        const bool isDue = !PlayedRow(hero.Character, quest) &&
                           Rows().ExcelQuestGroupTable->FindOrDefault(quest.QuestGroupId).QuestMapId == mapId;
        // Each lot is a change of its own. One that fails leaves the others drawn, and the failure
        // stays in the result whatever follows.
        if (isDue && !hero.Change([&] { DrawLot(hero.Character, quest); }))
            result = RandomQuestLotteryResultCode::Failure;
    }
}

}

Menus::Offer TermsOfGroup(const Menus& menus, int32_t groupId) {
    // A chapter is an offer with an id. What is returned is a copy of its offer part, or an offer
    // with the defaults for a group that the menus don't list.
    const Menus::Offer* terms = FirstWith(menus.Chapters, &Menus::Chapter::Id, groupId);
    return terms ? *terms : Menus::Offer();
}

bool IsGroupReleased(const Character& character, int32_t groupId) {
    const auto* group = Rows().ExcelQuestGroupTable->Find(groupId);
    // An unknown group counts as closed. The terms from the menus play no part here: a group can
    // be released by its quests and still have a schedule or a stop, which Summarize sends beside
    // it.
    return group && !group->CloseFlag && character.HasCleared(group->PreconditionQuestIds) &&
           ReleaseCondition(
               character, Rows().QuestGroupReleaseConditionsTable->TryFindQuestGroupReleaseCondition(groupId))
               .IsAchieved;
}

bool IsReleased(const Character& character, const QuestRow& quest) {
    return ReleaseConditionOf(character, quest).IsAchieved;
}

// A quest without a condition row may be taken by anybody. Otherwise each target becomes one
// requirement, which asks either for the current job or for the level of a job.
QuestAcceptanceCondition AcceptanceConditionOf(const Character& character, const QuestRow& quest) {
    const auto* row = Rows().QuestAcceptanceConditionTable->TryFindQuestAcceptanceCondition(quest.ID);
    if (!row) return {.IsAchieved = true};
    QuestAcceptanceCondition condition{.MasterQuestAcceptanceConditionId = row->ID};
    auto& requirements = condition.QuestAcceptanceRequirements;
    for (const auto& target :
         Rows().QuestAcceptanceConditionTargetTable->TryFindQuestAcceptanceConditionTargets(row->ID)) {
        // A target without an id means the current job: id 0 with a necessary progress of 20 asks
        // for level 20 in whatever job the character has now. A job that isn't found fails the
        // requirement.
        const Job* job = character.FindJob(target.TargetId > 0 ? target.TargetId : character.JobId);
        requirements.push_back({target.ID, target.Reason == QuestAcceptanceConditionReason::Job
                                               ? character.JobId == target.TargetId
                                               : job && job->Level >= target.NecessaryProgress});
    }
    const auto achieved = std::ranges::count(requirements, true, &QuestAcceptanceRequirement::IsAchieved);
    // With two of three requirements met, Or is achieved and any other operator is not. A row
    // without targets is achieved, as 0 equals 0.
    condition.IsAchieved = achieved == std::ssize(requirements) ||
                           (row->Operator == QuestAcceptanceConditionOperator::Or && achieved > 0);
    return condition;
}

std::optional<Item> PriceOf(const Character& character, const QuestRow& quest) {
    return Price(character, quest.QuestAcceptanceResourcesKind, quest.QuestAcceptanceResourcesId,
                 quest.QuestAcceptanceCost);
}

std::optional<Item> ContinuePriceOf(const Character& character, const QuestRow& quest) {
    return Price(character, quest.QuestContinueResourcesKind, quest.QuestContinueResourcesId,
                 quest.QuestContinueCost);
}

const QuestRow* PlayedRow(const Character& character, const QuestRow& quest) {
    // Lots are stored under the id of the schedule row, not of the quest. When another row comes
    // to hold, the old lot no longer counts and the quest is due for a new one.
    if (!quest.RandomQuestFlag) return &quest;
    const auto* schedule = ScheduleOf(quest);
    return schedule ? RowOf(Rows().QuestTable, character.Lots.Of(schedule->ID)) : nullptr;
}

void DrawLot(Character& character, const QuestRow& quest) {
    const auto* schedule = ScheduleOf(quest);
    // A lot that has been drawn stays for as long as its schedule row holds, so opening the map
    // again can't draw a better one.
    if (!schedule || PlayedRow(character, quest)) return;
    // Each lot takes the place of those before it with its share of the chances so far.
    int32_t chances = 0;
    for (const auto& lot : Rows().RandomQuestLotTable->items) {
        // The sum grows only for rows of this lot, because the id is compared first. Weights of
        // 50, 30 and 20 are rolled as 50 of 50, 30 of 80 and 20 of 100. The first is thus kept in
        // 50 of 100 cases, and the weights need no fixed total.
        if (lot.LotId == schedule->LotId && Roll(lot.Probability, chances += lot.Probability))
            character.Lots[schedule->ID] = lot.QuestId;
    }
}

std::vector<Item> RewardsOf(const QuestRow& quest, int64_t clears) {
    // Those of the highest count that has been reached.
    std::vector<Item> rewards;
    int64_t highest = 0;
    // Tells whether rewards for this count belong in the list, and empties the list when a higher
    // count takes over. With 7 clears and rows for 1, 1, 5 and 10, both for 1 are taken, 5 throws
    // them out and 10 is refused. Rows may come in any order, as a lower count after a higher one
    // is refused too.
    const auto offer = [&](int64_t count) {
        if (count > clears || count < highest) return false;
        if (count > std::exchange(highest, count)) rewards.clear();
        return true;
    };
    // The schedule is found by the id of the random quest, so its rewards need that row and not
    // the drawn one. Without a schedule the quest's own rewards are used.
    if (const auto* schedule = quest.RandomQuestFlag ? ScheduleOf(quest) : nullptr) {
        for (const auto& row : Rows().RandomQuestRewardTable->TryFindReward(schedule->RewardGroupId)) {
            if (offer(row.ClearCount)) rewards.push_back(ItemOfReward(row));
        }
        return rewards;
    }
    for (const auto& entry : Rows().QuestRewardTable->FindOrDefault(quest.ID).ClearRewards) {
        // Asked once for each entry, as an entry holds all rewards of its count. The random table
        // above has one reward to a row and asks for each.
        if (!offer(entry.ClearCount)) continue;
        for (const auto& reward : entry.Rewards) rewards.push_back(ItemOfReward(reward));
    }
    return rewards;
}

void TellSeals(Hero& hero) {
    std::vector<SealContent> seals;
    for (const auto& row : Rows().ExcelReleaseContentTable->items) {
        if (hero.Character.Clears.Of(row.MasterQuestId) == 0)
            seals.push_back({row.Content, SealReason::NotReleased});
    }
    // Sent even when the list is empty, which says that nothing is sealed.
    hero.Tell(hero.Game.Character->OnSealContentsListNotification, seals);
}

// Doesn't look at the clears: the caller must know that the quest has been cleared. Quests that
// open nothing send nothing.
void TellReleasedBy(Hero& hero, int64_t questId) {
    std::vector<ContentCategory> released;
    for (const auto& row : Rows().ExcelReleaseContentTable->items) {
        if (row.MasterQuestId == questId) released.push_back(row.Content);
    }
    if (!released.empty()) hero.Tell(hero.Game.Character->OnReleaseContentsListNotification, released);
}

void AnswerBoard(Servers& servers) {
    Api& api = servers.Api;
    // The handlers keep a reference to the servers, which must therefore outlive them.
    api.Answer<QuestGroupList>([&servers](Character& character, const auto& asked, auto& answer) {
        ListGroups(servers, character, asked, answer);
    });
    api.Answer<QuestGroupSummaryList>([&servers](Character& character, const auto& asked, auto& answer) {
        Summarize(servers.Menus, character, asked, answer);
    });
    api.Answer<QuestReleaseConditionGet>([](Character& character, const auto& asked, auto& answer) {
        const QuestRow* quest = RowOf(Rows().QuestTable, asked.MasterQuestId);
        if (quest) answer.QuestReleaseCondition = Present(ReleaseConditionOf(character, *quest));
        // An id without a row is refused, so that the game doesn't take an empty condition for an
        // answer.
        return quest ? Api::NoError : Api::BadRequest;
    });
    api.Answer<QuestAcceptanceConditionGet>([](Character& character, const auto& asked, auto& answer) {
        const QuestRow* quest = RowOf(Rows().QuestTable, asked.MasterQuestId);
        if (quest) answer.QuestAcceptanceCondition = Present(AcceptanceConditionOf(character, *quest));
        return quest ? Api::NoError : Api::BadRequest;
    });
    servers.Game.Quest->SendRandomQuestLotRequest.Serve(DrawLots);
}

}
