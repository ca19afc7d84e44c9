#include "features/quest/board/QuestBoardSchedules.h"

#include "data/masterdata/MasterDataTable.h"
#include "data/util/ScheduleUtility.h"
#include "platform/frame/Clock.h"

namespace Tovanel::UI::QuestBoardSchedules {

namespace {

using Clock::FromCalendar;

constexpr int64_t Minute = 60'000, Hour = 60 * Minute, Day = 24 * Hour;
constexpr int32_t DaysLeftTextId = 10010001, HoursLeftTextId = 10010002, MinutesLeftTextId = 10010003,
                  StartTextId = 10010010, SundayTextId = 10020000;

}

std::vector<CalendarTime> LotteryTimes(int32_t masterQuestGroupId) {
    const Data::MasterDataTable& master = *Data::MasterDataTable::Get();
    std::vector<CalendarTime> times;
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
    const int64_t dayAfter = FromCalendar(Data::ScheduleUtility::StartOfDay(lastAccess)) + Day;
    return std::ranges::any_of(lotteries, [&](const CalendarTime& lottery) {
        return FromCalendar(lottery) >= dayAfter && FromCalendar(lottery) <= FromCalendar(now);
    });
}

std::string GetLeftScheduleText(const CalendarTime& now, const CalendarTime& end,
                                std::span<const CalendarTime> lotteries) {
    const auto next = std::ranges::find_if(
        lotteries, [&](const CalendarTime& lottery) { return now < lottery && lottery < end; });
    const int64_t left =
        std::max<int64_t>(FromCalendar(next != lotteries.end() ? *next : end) - FromCalendar(now), 0);
    if (left >= Day) return QuestUtility::Text(DaysLeftTextId, left / Day);
    if (left >= Hour) return QuestUtility::Text(HoursLeftTextId, left / Hour);
    return QuestUtility::Text(MinutesLeftTextId, left / Minute);
}

std::string GetStartText(const CalendarTime& start) {
    return QuestUtility::Text(StartTextId, start.Month, start.Day, start.Hour, start.Minute,
                              QuestUtility::Text(SundayTextId + start.Weekday));
}

}
