/*
 * Hands out waiting gifts and daily login bonuses, and answers whether gifts wait and which were
 * received. Both ways of giving follow the same path: the grants and the marks that prevent giving
 * twice are made within one hero.Change, and grants.Tell follows only when that has succeeded.
 */
#include <algorithm>
#include <utility>

#include "network/http/EconomyEndpoints.h"
#include "network/tcp/EconomyFamilies.h"
#include "platform/frame/Clock.h"
#include "server/Subjects.h"
#include "server/belongings/Grants.h"
#include "server/field/Hero.h"
#include "server/quests/Missions.h"

// What comes for nothing: gifts and the login bonus.
namespace Server {

using namespace Network;

namespace {

void ReceiveGifts(Hero& hero, bool& areLeft) {
    Character& character = hero.Character;
    Grants grants(hero);
    const auto receive = [&] {
        // The list is emptied before the first grant, and the loop walks what was taken out. A
        // gift that is lost to a limit is therefore gone too, with a receipt that says ReachLimit.
        for (const Character::Gift& gift : std::exchange(character.Gifts, {})) {
            const Outcome outcome = grants.Grant(ObtainedReason::Gift, {gift.Item})[0];
            // Ids count on from the receipt at the front, 7 giving 8, so the newest has to stand
            // there.
            const int64_t id = character.GiftReceipts.empty() ? 1 : character.GiftReceipts.front().GiftId + 1;
            Remember(character.GiftReceipts,
                     GiftReceipt{id, Now(),
                                 outcome.Lost ? GiftReceiptResult::ReachLimit : GiftReceiptResult::Success,
                                 gift.Message, Distributable(gift.Item), outcome.ObtainedPart(),
                                 outcome.LostPart(), outcome.Replacement()});
        }
    };
    // An empty list causes no save. The flag below is read after the change, so it tells what is
    // left then.
    if (!character.Gifts.empty() && hero.Change(receive)) grants.Tell(hero);
    areLeft = !character.Gifts.empty();
}

// The bonuses never end; the game shows this year and the next as their term, by this machine's own clock, so
// that who begins in December sees that there is time for every day.
int64_t NewYear(int yearsFromNow) {
    namespace Clock = Platform::Clock;
    const int64_t inUtc = Clock::FromCalendar({.Year = Clock::LocalTime(Now()).Year + yearsFromNow});
    // Takes off the local offset that holds at that new year. Where clocks are an hour ahead,
    // midnight in UTC reads as 01:00, so the result is an hour earlier, which is midnight there.
    return inUtc - (Clock::FromCalendar(Clock::LocalTime(inUtc)) - inUtc);
}

// Asked at every arrival in the town, and whenever a menu closes there.
void ReceiveLoginBonuses(Hero& hero, std::vector<LoginBonusReceipt>& receipts) {
    // A mission counts the same days.
    BeginDay(hero);
    Character& character = hero.Character;
    for (const auto& bonus : Rows().LoginBonusTable->items) {
        if (character.BonusDays.Of(bonus.ID) == Today()) continue;
        int64_t lastDay = 1;
        for (const auto& reward : bonus.Rewards) lastDay = std::max<int64_t>(lastDay, reward.LoginCount);
        // The count stored is the day last given, not a total. With 7 days, 6 gives day 7 and 7
        // gives day 1 again; missed days don't set it back. As lastDay is at least 1, a bonus
        // without rewards doesn't divide by zero.
        const int64_t day = character.BonusCounts.Of(bonus.ID) % lastDay + 1;
        std::vector<Item> items;
        for (const auto& reward : bonus.Rewards) {
            if (reward.LoginCount == day) items.push_back(ItemOfReward(reward));
        }
        Grants grants(hero);
        const bool isSaved = hero.Change([&] {
            character.BonusDays[bonus.ID] = Today();
            character.BonusCounts[bonus.ID] = day;
            grants.Grant(ObtainedReason::LoginBonus, items);
        });
        // The other bonuses are still tried.
        if (!isSaved) continue;
        grants.Tell(hero);
        // The term ends one second before the new year after next: in 2030 it runs to the last
        // second of 2031.
        receipts.push_back(
            {bonus.ID, day, NewYear(0), NewYear(2) - 1000, {grants.SetOf(ObtainedReason::LoginBonus)}});
    }
}

}

void AnswerGifts(Servers& servers) {
    servers.Api.Answer<GiftBoxCheck>([](Character& character, const auto&, auto& answer) {
        answer.GiftExists = !character.Gifts.empty();
    });
    servers.Api.Answer<GiftHistoryList>([](Character& character, const auto&, auto& answer) {
        answer.GiftReceipts = character.GiftReceipts;
    });
    servers.Game.Gift->SendReceiveRequest.Serve(ReceiveGifts);
    servers.Game.LoginBonus->SendReceiveRequest.Serve(
        [&servers](Hero& hero, std::vector<LoginBonusReceipt>& receipts) {
            if (servers.GivesLoginBonuses) ReceiveLoginBonuses(hero, receipts);
        });
}

}
