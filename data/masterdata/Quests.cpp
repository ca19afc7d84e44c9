/*
 * Tells from the schedule of a random quest which row holds today and whether a draw falls on the
 * next day.
 */
#include "data/masterdata/Quests.h"

#include "data/masterdata/EventScheduleExtensions.h"
#include "data/masterdata/ScheduleUtility.h"
#include "platform/frame/Clock.h"

namespace Data {

using namespace Platform;

const ExcelRandomQuestScheduleTable::RandomQuestSchedule*
ExcelRandomQuestScheduleTable::TryFindRandomQuestNow(int32_t randomQuestId) const {
    const CalendarTime today = ScheduleUtility::StartOfDay(EventScheduleExtensions::CurrentDateTime());
    const RandomQuestSchedule* found = nullptr;
    for (const RandomQuestSchedule& schedule : _ofQuest.All(items, randomQuestId)) {
        // There is no early exit: the last due row visited wins, so this is the latest draw only
        // while a quest's rows stand in order of date.
        if (ScheduleUtility::TickTimeToDateTime(schedule.LotteryDate) <= today) found = &schedule;
    }
    return found;
}

bool ExcelRandomQuestScheduleTable::IsExistsTomorrowLottery(int32_t randomQuestId,
                                                            const CalendarTime& checkDateTime) const {
    constexpr int64_t day = 24 * 3'600'000;
    const int64_t today = Clock::FromCalendar(ScheduleUtility::StartOfDay(checkDateTime));
    for (const RandomQuestSchedule& schedule : _ofQuest.All(items, randomQuestId)) {
        const int64_t lottery =
            Clock::FromCalendar(ScheduleUtility::TickTimeToDateTime(schedule.LotteryDate));
        // Counted in whole days of milliseconds from the start of today: a draw 24 or 47 hours
        // later gives 1, one after 23 hours gives 0 and one after 48 gives 2.
        if (lottery > today && (lottery - today) / day == 1) return true;
    }
    return false;
}

}
