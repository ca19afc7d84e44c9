/*
 * Checks when event schedules are open, which windows they break down into, and which master rows
 * are due at the server's current time. The schedule tests build a span with Between, narrow it by
 * hours or days of the week, move the clock with SetNow and then ask the schedule functions. Shown
 * turns a list of windows into short texts, so a whole list is compared in one go. Schedules hold
 * moments in milliseconds while the table rows here hold ticks, so the former are dated with Japan
 * and the latter with Ticks.
 */
#include <gtest/gtest.h>

#include "data/masterdata/EventScheduleExtensions.h"
#include "data/masterdata/Missions.h"
#include "data/masterdata/Quests.h"
#include "data/masterdata/ScheduleUtility.h"
#include "data/savedata/MissionSaveData.h"
#include "data/savedata/SaveDataManager.h"
#include "tests/data/ServerTimeFixture.h"
#include "tests/platform/system/TemporaryFolder.h"

using namespace Data;
using namespace Data::EventScheduleExtensions;
using Platform::CalendarTime;
using Platform::Clock::FromCalendar;
using Types::DayOfWeek;

namespace {

// 2026-01-05 is a Monday.
struct EventScheduleTest : ServerTimeTest {
    static Types::EventSchedule Between(std::string_view start, std::string_view end) {
        return {.StartAt = Japan(start), .EndAt = Japan(end)};
    }
    // The texts carry the day of the month but neither month nor year, so windows a month apart
    // would read alike; keep such schedules within one month.
    static std::vector<std::string> Shown(const std::vector<Window>& windows) {
        std::vector<std::string> texts;
        for (const auto& [start, end] : windows) {
            const auto show = [](int64_t moment) {
                return Platform::FormatDate("d HH:mm:ss", ConvertMilliSecondToDatatime(moment));
            };
            texts.push_back(show(start) + " - " + show(end));
        }
        return texts;
    }
    using Texts = std::vector<std::string>;
};

// Both ends belong to the window: at 18:00:00 it is still open, one second later it is closed.
// Before the start it is neither open nor closed, so IsClose is not the opposite of IsOpen.
TEST_F(EventScheduleTest, IsOpenFromStartToEnd) {
    const Schedule schedule = Between("2026-01-05 10:00:00", "2026-01-07 18:00:00");
    struct {
        const char* Now;
        bool IsOpen, IsClosed;
    } const cases[] = {{"2026-01-05 09:59:59", false, false},
                       {"2026-01-05 10:00:00", true, false},
                       {"2026-01-07 18:00:00", true, false},
                       {"2026-01-07 18:00:01", false, true}};
    for (const auto& c : cases) {
        SetNow(c.Now);
        EXPECT_EQ(IsOpen(schedule), c.IsOpen) << c.Now;
        EXPECT_EQ(IsClose(schedule), c.IsClosed) << c.Now;
    }
    // Ten hours ahead of the start nothing has begun and nothing is open, which the functions tell
    // by sentinels: Latest for a start already past, Earliest for the end of an open window, and 0
    // for the time left.
    SetNow("2026-01-05 00:00:00");
    EXPECT_EQ(StartNearDateTime(schedule), schedule->StartAt);
    EXPECT_EQ(BeforeStartNearDateTime(schedule), Latest);
    EXPECT_EQ(EndNearDateTime(schedule), Earliest);
    EXPECT_EQ(TimeLeft(schedule), 0);
    SetNow("2026-01-07 17:59:00");
    EXPECT_EQ(TimeLeft(schedule), 60'000);
}

TEST_F(EventScheduleTest, WithoutAScheduleAllIsOpen) {
    EXPECT_TRUE(IsOpen(std::nullopt));
    EXPECT_FALSE(IsClose(std::nullopt));
    EXPECT_EQ(StartNearDateTime(std::nullopt), Earliest);
}

TEST_F(EventScheduleTest, HoursOfADayCanRunPastMidnight) {
    auto schedule = Between("2026-01-05 00:00:00", "2026-01-07 00:00:00");
    // An end earlier than its start falls on the next day. The other three entries give no window,
    // as "noon" is not a time, 25:00 lies outside the day and the last has no start. The second
    // window begins within the schedule and so keeps its end at 02:00, two hours after EndAt.
    schedule.OpenPeriods = {
        {"22:00", "02:00"}, {"noon", "13:00"}, {"25:00", "26:00"}, {std::nullopt, "13:00"}};
    EXPECT_EQ(Shown(StartDateTimeList(schedule)),
              (Texts{"5 22:00:00 - 6 02:00:00", "6 22:00:00 - 7 02:00:00"}));
}

TEST_F(EventScheduleTest, HoursAreNotCutByTheSchedule) {
    auto schedule = Between("2026-01-05 12:00:00", "2026-01-06 00:00:00");
    schedule.OpenPeriods = {{"10:00", "14:00"}};
    // The schedule starts at noon, yet 11:00 counts as open because the window of that day runs
    // from 10:00 to 14:00 in full.
    SetNow("2026-01-05 11:00:00");
    EXPECT_TRUE(IsOpen(schedule));
    // The 5th is a Monday, so asking for Tuesdays closes the same moment although the hours still
    // match.
    schedule.DayOfWeek = {DayOfWeek::Tuesday};
    EXPECT_FALSE(IsOpen(schedule));
}

TEST_F(EventScheduleTest, DaysOfTheWeekInARowAreOneWindow) {
    // The span runs from Friday noon to Monday noon. Saturday and Sunday are given in reverse
    // order and still join into one window, which ends on the last second of Sunday.
    auto schedule = Between("2026-01-09 12:00:00", "2026-01-12 12:00:00");
    schedule.DayOfWeek = {DayOfWeek::Sunday, DayOfWeek::Saturday};
    EXPECT_EQ(Shown(StartDateTimeList(schedule)), (Texts{"10 00:00:00 - 11 23:59:59"}));

    // No Wednesday lies between the 9th and the 12th, so there is no window at all and the next
    // start is Latest.
    schedule.DayOfWeek = {DayOfWeek::Wednesday};
    SetNow("2026-01-10 00:00:00");
    EXPECT_FALSE(IsOpen(schedule));
    EXPECT_EQ(StartNearDateTime(schedule), Latest);

    // With all seven days chosen the windows still break between Sunday the 11th and Monday the
    // 12th. The outer ends are cut to the schedule, here noon on the 5th and noon on the 14th.
    schedule = Between("2026-01-05 12:00:00", "2026-01-14 12:00:00");
    for (const DayOfWeek day : Platform::Values<DayOfWeek>()) schedule.DayOfWeek.push_back(day);
    EXPECT_EQ(Shown(StartDateTimeList(schedule)),
              (Texts{"5 12:00:00 - 11 23:59:59", "12 00:00:00 - 14 12:00:00"}));
}

TEST_F(EventScheduleTest, OneWithoutAnEndIsAnsweredAtOnce) {
    // The span reaches from one sentinel to the other, so the answer has to be found near the
    // present rather than by going through all Fridays in between.
    Types::EventSchedule schedule{.StartAt = Earliest, .EndAt = Latest, .DayOfWeek = {DayOfWeek::Friday}};
    SetNow("2026-01-07 08:00:00");
    EXPECT_EQ(StartNearDateTime(schedule), Japan("2026-01-09 00:00:00"));
    EXPECT_FALSE(IsOpen(schedule));
    SetNow("2026-01-09 08:00:00");
    EXPECT_EQ(EndNearDateTime(schedule), Japan("2026-01-09 23:59:59"));
}

// Takes the full list of windows as the reference and compares the functions that answer for the
// present with it, hour by hour over ten days.
TEST_F(EventScheduleTest, WhatBeganYearsAgoIsOpenAtTheSameTimes) {
    auto weekend = Between("2011-03-09 12:00:00", "2026-03-01 00:00:00"), week = weekend, nights = weekend;
    weekend.DayOfWeek = {DayOfWeek::Friday, DayOfWeek::Saturday, DayOfWeek::Sunday};
    for (const DayOfWeek day : Platform::Values<DayOfWeek>()) week.DayOfWeek.push_back(day);
    nights.OpenPeriods = {{"22:00", "02:00"}};
    for (const auto& schedule : {weekend, week, nights}) {
        const std::vector<Window> all = StartDateTimeList(schedule);
        for (int hour = 0; hour < 10 * 24; ++hour) {
            // Starting at half past keeps the samples away from the edges of windows at 22:00,
            // 02:00 and midnight, so no result hangs on a boundary.
            const int64_t now = server->now = Japan("2026-01-05 00:30:00") + hour * 3'600'000ll;
            const auto open =
                std::ranges::find_if(all, [&](const Window& it) { return it.Start <= now && now <= it.End; });
            EXPECT_EQ(EndNearDateTime(schedule), open == all.end() ? Earliest : open->End) << hour;
            // The expected value is the start of the very first window, years back, and not that
            // of the window begun most recently.
            EXPECT_EQ(BeforeStartNearDateTime(schedule), all.front().Start);
        }
    }
}

int64_t Ticks(int year, int month, int day, int hour = 0, int minute = 0) {
    return Platform::Clock::ToTicks(
        FromCalendar({.Year = year, .Month = month, .Day = day, .Hour = hour, .Minute = minute}));
}

TEST(ScheduleUtility, DatesBeforeLeapYearsComeOutADayEarly) {
    // The expected dates are what the conversion returns, which is not always the date put in: 28
    // February and 1 March 2015 both give 28 February, while 1 March 2024 stays as it is.
    struct {
        int64_t Ticks;
        int Year, Month, Day;
    } const cases[] = {{0, 1, 1, 1},
                       {Ticks(2015, 3, 1), 2015, 2, 28},
                       {Ticks(2015, 2, 28), 2015, 2, 28},
                       {Ticks(2024, 2, 29), 2024, 2, 28},
                       {Ticks(2024, 3, 1), 2024, 3, 1},
                       {Ticks(2026, 1, 5), 2026, 1, 5}};
    for (const auto& c : cases) {
        const CalendarTime time = ScheduleUtility::TickTimeToDateTime(c.Ticks);
        EXPECT_EQ(std::tie(time.Year, time.Month, time.Day), std::tie(c.Year, c.Month, c.Day)) << c.Ticks;
    }
}

TEST_F(EventScheduleTest, TheRandomQuestOfTodayIsTheLastRowThatHasCome) {
    ExcelRandomQuestScheduleTable table;
    table.items = {{.ID = 1, .RandomQuestId = 7, .LotteryDate = Ticks(2026, 1, 4)},
                   {.ID = 2, .RandomQuestId = 7, .LotteryDate = Ticks(2026, 1, 3)},
                   {.ID = 3, .RandomQuestId = 7, .LotteryDate = Ticks(2026, 1, 6, 23, 59)},
                   {.ID = 4, .RandomQuestId = 8, .LotteryDate = Ticks(2026, 1, 5)}};
    SetNow("2026-01-05 00:00:00");
    // Rows 1 and 2 have both come by the 5th. Row 2 wins because it stands later in the table,
    // though its date is the earlier one; row 3 is still ahead.
    EXPECT_EQ(table.TryFindRandomQuestNow(7)->ID, 2);
    EXPECT_EQ(table.TryFindRandomQuestNow(8)->ID, 4);
    EXPECT_EQ(table.TryFindRandomQuestNow(9), nullptr);
    // Row 3 is dated 23:59 on the 6th, so the whole of the next day counts and not just the next
    // 24 hours from midnight to some earlier time.
    EXPECT_TRUE(table.IsExistsTomorrowLottery(7, CurrentDateTime()));
    EXPECT_FALSE(table.IsExistsTomorrowLottery(8, CurrentDateTime()));
    SetNow("2026-01-04 12:00:00");
    // Seen from the 4th, tomorrow is the 5th. A row with that date exists, but it belongs to quest
    // 8.
    EXPECT_FALSE(table.IsExistsTomorrowLottery(7, CurrentDateTime()));
}

TEST_F(EventScheduleTest, MissionGroupsThatAreDueAreNamedOnce) {
    const TemporaryFolder folder;
    ExcelMissionResetScheduleTable table;
    table.items = {{.ID = 1, .MissionGroupId = 5, .ResetDate = Ticks(2026, 1, 1)},
                   {.ID = 2, .MissionGroupId = 5, .ResetDate = Ticks(2026, 1, 5)},
                   {.ID = 3, .MissionGroupId = 6, .ResetDate = Ticks(2026, 1, 6)}};
    SetNow("2026-01-05 10:00:00");
    // Both rows of group 5 are due and yield one entry. The call also has a side effect: it
    // records the present as the access time of the groups it names, which the lines below read
    // back.
    EXPECT_EQ(table.TryFindMissionResetNow(), std::vector<int64_t>{5});
    const auto* const saved = SaveDataManager::Get().TryGet<MissionSaveData>();
    EXPECT_EQ(saved->TryGetMissionGroupAccessTime(5), Ticks(2026, 1, 5, 10));
    EXPECT_EQ(saved->TryGetMissionGroupAccessTime(6), std::nullopt);
    // The save data manager is reached through a global accessor, so the times recorded here are
    // dropped before other tests run. The folder still exists at this point.
    Foundation::ResetForTests();
}

}
