/*
 * Checks the menus against the master rows and works out from their dates what is open now, which
 * round an offer is in and what chances a gacha has. Read fills the record through ReadChecked,
 * which then runs Check. The schedule methods build on each other: Round gives RoundStart, both
 * shape ScheduleRecord, and IsInSchedule and ReceiptEnd ask that record. They take the value of
 * MomentOf without looking, so Check must have passed the dates first. Results hang on Now() and
 * are computed anew at each call.
 */
#include "server/content/Menus.h"

#include "data/masterdata/EventScheduleExtensions.h"
#include "platform/frame/Clock.h"
#include "server/content/Reading.h"

namespace Server {

using Platform::Format;

namespace {

constexpr int64_t Day = 24 * 3'600'000;

void CheckDate(const std::string& date, Faults& faults) {
    faults.Expect(Menus::MomentOf(date).has_value(), "this is no date: \"" + date + "\"");
}

// Looks at both ends singly and doesn't compare them, since a period such as 18:00 to 02:00
// rightly runs past midnight.
void CheckHours(const std::vector<Menus::Period>& hours, Faults& faults) {
    for (const Menus::Period& period : hours) {
        for (const std::string& time : {period.From, period.To})
            faults.Expect(Platform::ParseDate("HH:mm", time).has_value(),
                          "this is no hour: \"" + time + "\"");
    }
}

void CheckOffer(const Menus::Offer& offer, Faults& faults) {
    CheckHours(offer.Hours, faults);
    // Without a Schedule there is no ScheduleRecord to carry days and hours, so they would have no
    // effect.
    faults.Expect(offer.Schedule || (offer.Days.empty() && offer.Hours.empty()),
                  "days and hours need a Schedule");
    if (!offer.Schedule) return;
    CheckDate(offer.Schedule->From, faults);
    CheckDate(offer.Schedule->To, faults);
}

void CheckGacha(const Menus::Gacha& gacha, Faults& faults) {
    CheckOffer(gacha, faults);
    faults.Expect(!gacha.Pickups.empty(), Format("gacha {0} has no pickup", gacha.Id));
    for (const int64_t id : gacha.Pickups) faults.ExpectRow(Rows().WeaponTable, "weapon", id);
    faults.ExpectItems(gacha.Omake);
    for (const Menus::Payment& payment : gacha.Payments) {
        using enum ItemCategory;
        faults.ExpectItems({payment});
        faults.Expect(
            payment.Category == RozizIvuvo || payment.Category == GuildCoin || payment.Category == Ticket,
            Format("a draw can't be paid with {0}", payment.Category));
    }
    // Sums what the weapons got, not the Probability of their rarity. A rarity with no weapon out
    // yet hands its share to nobody, so the sum falls short and is reported here.
    int64_t sum = 0;
    for (const GachaRarityProbability& rate : gacha.Rates())
        for (const GachaItemProbability& weapon : rate.GachaItemProbabilities) sum += weapon.Probability;
    faults.Expect(sum == Menus::AllChances,
                  Format("the chances of gacha {0} sum to {1}, not {2}: each weapon of a rarity has its own",
                         gacha.Id, sum, Menus::AllChances));
}

}

// Midnight in Japan is 15:00 UTC of the day before, hence the nine hours taken off: 2026-01-31
// becomes 15:00 UTC on 30 January.
std::optional<int64_t> Menus::MomentOf(const std::string& date) {
    const auto day = Platform::ParseDate("yyyy-MM-dd", date);
    return day ? std::optional(Platform::Clock::FromCalendar(*day) - 9 * 3'600'000) : std::nullopt;
}

std::vector<EventScheduleOpenPeriod> Menus::OpenPeriodsOf(const std::vector<Period>& hours) {
    std::vector<EventScheduleOpenPeriod> periods;
    for (const Period& period : hours) periods.push_back({period.From, period.To});
    return periods;
}

// Whole rounds since the start, counted from 0: with RoundDays 7, fifteen days in give 15 / 7 = 2.
// Before the start it stays 0. The end of the schedule doesn't stop the count.
int64_t Menus::Offer::Round() const {
    return RoundDays > 0 && Schedule
               ? std::max<int64_t>(Now() - MomentOf(Schedule->From).value(), 0) / (RoundDays * Day)
               : 0;
}

// Without RoundDays this is the start of the schedule itself.
int64_t Menus::Offer::RoundStart() const {
    return Schedule ? MomentOf(Schedule->From).value() + Round() * RoundDays * Day : 0;
}

// StartAt stays the first start in all rounds; just EndAt moves on. The end is the midnight at
// which the day To begins, so that day is no longer part of it.
std::optional<EventSchedule> Menus::Offer::ScheduleRecord() const {
    if (!Schedule) return std::nullopt;
    int64_t end = MomentOf(Schedule->To).value();
    // The last round is cut short by the schedule. From 1 to 20 January in rounds of 7 days, round
    // 2 begins on the 15th and would end on the 22nd, so the 20th is told.
    if (RoundDays > 0) end = std::min(end, RoundStart() + RoundDays * Day);
    return EventSchedule{.StartAt = MomentOf(Schedule->From).value(),
                         .EndAt = end,
                         .OpenPeriods = OpenPeriodsOf(Hours),
                         .DayOfWeek = Days,
                         .NoticeDisplay = true};
}

// An offer without a schedule counts as within it. Stopped isn't looked at here; whoever asks
// whether something is open must heed StopRecord too.
bool Menus::Offer::IsInSchedule() const {
    const auto schedule = ScheduleRecord();
    return !schedule || std::ranges::any_of(
                            Data::EventScheduleExtensions::StartDateTimeList(*schedule, Now(), Now()),
                            [](const auto& window) { return window.Start <= Now() && Now() <= window.End; });
}

// With RoundDays set, the days of grace follow the end of the current round, as EndAt does.
std::optional<int64_t> Menus::MissionEvent::ReceiptEnd() const {
    const auto schedule = ScheduleRecord();
    return schedule ? std::optional(schedule->EndAt + ReceiptDays * Day) : std::nullopt;
}

std::vector<GachaRarityProbability> Menus::Gacha::Rates() const {
    std::vector<GachaRarityProbability> rates;
    for (const Lot& lot : Lots) {
        // This reference holds until the next emplace_back may move the list, so it must not be
        // kept beyond the turn of the loop.
        GachaRarityProbability& rate = rates.emplace_back(lot.Rarity);
        std::vector<GachaItemProbability>& weapons = rate.GachaItemProbabilities;
        for (const auto& weapon : Rows().WeaponTable->items) {
            if (weapon.Rarity != lot.Rarity) continue;
            // Counts weapons yet to come as well, so the total of a rarity stays the same on the
            // day one of them appears.
            rate.Probability += lot.Each;
            if (HasCome(weapon.CollectionRevealDatetime))
                weapons.push_back({ItemCategory::Weapon, weapon.ID});
        }
        // Divides what is left by the weapons left, so that rounding loses nothing: 1,000 among
        // three gives 333, then 667 / 2 = 333, then 334. With no weapons the loop doesn't run and
        // nothing is divided by zero.
        int64_t left = rate.Probability;
        for (size_t i = 0; i < weapons.size(); ++i)
            left -= weapons[i].Probability = left / int64_t(weapons.size() - i);
    }
    return rates;
}

Platform::Result<Menus> Menus::Read(const std::string& file) { return ReadChecked<Menus>(file); }

void Menus::Check(Faults& faults) const {
    // Kinds are listed by position from ticket 1 on, so the list must reach as far as the highest
    // ticket ID.
    for (const auto& ticket : Rows().TicketTable->items) {
        faults.Expect(ticket.ID >= 1 && size_t(ticket.ID) <= TicketKinds.size(),
                      Format("ticket {0} has no kind", ticket.ID));
    }
    for (const auto& group : Rows().ExcelQuestGroupTable->items) {
        faults.Expect(group.QuestMapId == group.ID,
                      Format("quest group {0} has the map {1}: records are asked for by either id", group.ID,
                             group.QuestMapId));
    }
    for (const std::string& word : NgWords) faults.Expect(!word.empty(), "one of NgWords is empty");
    faults.ExpectItems(Welcome.Items);
    for (const Chapter& chapter : Chapters) {
        CheckOffer(chapter, faults);
        faults.ExpectRow(Rows().ExcelQuestGroupTable, "quest group", chapter.Id);
    }
    for (const MissionEvent& event : MissionEvents) {
        CheckOffer(event, faults);
        faults.ExpectRow(Rows().MissionGroupTable, "mission group", event.Id);
    }
    for (const Shop& shop : Shops) {
        CheckOffer(shop, faults);
        faults.ExpectRow(Rows().ShopTable, "shop", shop.Id);
        for (const ShopContent& content : shop.Contents) {
            CheckOffer(content, faults);
            // Terms for a content whose group this shop doesn't sell are refused; the row is
            // tested first, for an unknown id gives null.
            const auto* row = RowOf(Rows().ShopContentTable, content.Id);
            faults.Expect(row && shop.Sells(row->ContentGroupId),
                          Format("shop {0} does not sell content {1}", shop.Id, content.Id));
        }
    }
    for (const DrawEffect& shown : DrawEffects)
        faults.ExpectRow(Rows().GachaEffectSequenceTable, "gacha effect", shown.Effect);
    for (const Gacha& gacha : Gachas) CheckGacha(gacha, faults);
    for (const Product& product : Products) {
        CheckOffer(product, faults);
        faults.Expect(product.Days.empty() && product.Hours.empty(),
                      "the store sells \"" + product.Id + "\" at any hour");
        faults.ExpectRow(Rows().PurchaseIconTable, "purchase icon", product.Icon);
        faults.ExpectItems(product.Bonus);
    }
    for (const Article& article : News) {
        CheckDate(article.From, faults);
        if (!article.To.empty()) CheckDate(article.To, faults);
    }
    for (const Telop& telop : Telops) {
        CheckDate(telop.From, faults);
        // A telop needs To unless Seconds or Hours limit it; where To is written all the same, it
        // must be a date.
        if (!telop.To.empty() || (!telop.Seconds && telop.Hours.empty())) CheckDate(telop.To, faults);
        CheckHours(telop.Hours, faults);
    }
    for (const Resident& resident : Residents) {
        faults.Expect(resident.Id > 0 && resident.Id < 1000, "residents have the numbers 1 to 999");
        const auto* job = RowOf(Rows().JobTable, resident.Job);
        // The size itself is no level: with 51 entries, levels 1 to 50 pass.
        faults.Expect(job && resident.Level >= 1 && resident.Level < std::ssize(job->jobLevelInformation),
                      Format("there is no job {0} of level {1}", resident.Job, resident.Level));
        for (const int32_t id : resident.Answers) faults.ExpectRow(Rows().ProfileAnswerTable, "answer", id);
    }
}

}
