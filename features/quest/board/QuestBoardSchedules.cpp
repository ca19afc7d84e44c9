/*
 * Works out from calendar times and master data whether a quest group can be entered, whether a
 * lottery has come since the last visit, and how long is left. Nothing is kept between calls:
 * IsNextLotTime and GetLeftScheduleText are handed the current time and a list such as
 * LotteryTimes gives.
 */
#include "features/quest/board/QuestBoardSchedules.h"

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/ScheduleUtility.h"
#include "platform/frame/Clock.h"
#include "ui/widgets/ScheduleTexts.h"

namespace Tovanel::UI::QuestBoardSchedules {

namespace {

using Clock::FromCalendar;

// In milliseconds, to be added to what FromCalendar gives.
constexpr int64_t Day = 24 * 60 * 60'000;
constexpr int32_t UntilLotteryTextId = 10010020;

}

bool CanBeEntered(const Types::QuestGroupSummary& summary) {
    return summary.IsReleased && summary.ContentStop.ContentStopState == Types::ContentStopState::Opened &&
           Data::EventScheduleExtensions::IsOpen(summary.EventSchedule);
}

std::vector<CalendarTime> LotteryTimes(int32_t masterQuestGroupId) {
    const Data::MasterDataTable& master = Data::Master();
    std::vector<CalendarTime> times;
    // An unknown group gives an empty list, for which IsNextLotTime is false.
    if (const QuestGroupRow* group = master.ExcelQuestGroupTable->Find(masterQuestGroupId)) {
        for (const int64_t ticks :
             master.QuestMapLayoutTable->FindOrDefault(group->QuestMapId).RandomQuestLotList)
            times.push_back(Data::ScheduleUtility::TickTimeToDateTime(ticks));
    }
    return times;
}

bool IsNextLotTime(const CalendarTime& lastAccess, const CalendarTime& now,
                   std::span<const CalendarTime> lotteries) {
    if (lastAccess.Month == now.Month && lastAccess.Day == now.Day) return false;
    // After a visit on 3 May at 22:00 this is 4 May 00:00, so a lottery on 3 May at 23:00 does not
    // count and one on 4 May at 05:00 does, once now has reached it.
    const int64_t dayAfter = FromCalendar(Data::ScheduleUtility::StartOfDay(lastAccess)) + Day;
    return std::ranges::any_of(lotteries, [&](const CalendarTime& lottery) {
        return FromCalendar(lottery) >= dayAfter && FromCalendar(lottery) <= FromCalendar(now);
    });
}

std::string GetLeftScheduleText(const CalendarTime& now, const CalendarTime& end,
                                std::span<const CalendarTime> lotteries) {
    // Takes the first match in list order, which is the nearest one if the list is ascending. A
    // lottery exactly at the end still counts.
    const auto next = std::ranges::find_if(
        lotteries, [&](const CalendarTime& lottery) { return now < lottery && lottery <= end; });
    const bool isLottery = next != lotteries.end();
    const CalendarTime& until = isLottery ? *next : end;
    const std::string left =
        ScheduleTexts::TimeLeft(std::max<int64_t>(FromCalendar(until) - FromCalendar(now), 0));
    // The chapter goes on: nobody needs to hurry.
    return isLottery ? QuestUtility::Text(UntilLotteryTextId, left) : left;
}

}
