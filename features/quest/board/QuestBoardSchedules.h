#pragma once

#include <span>

#include "data/masterdata/EventScheduleExtensions.h"
#include "features/quest/QuestUtility.h"

// What the calendar means for the chapters on the board. Times are as a calendar shows them.
namespace Tovanel::UI::QuestBoardSchedules {

// Whether the player can go in now. Nothing else is marked as new.
bool CanBeEntered(const Types::QuestGroupSummary& summary);
// When the chapter's random quests are drawn anew.
std::vector<CalendarTime> LotteryTimes(int32_t masterQuestGroupId);
// A lottery of a later day than the last visit has come.
bool IsNextLotTime(const CalendarTime& lastAccess, const CalendarTime& now,
                   std::span<const CalendarTime> lotteries);
// Until the end, or the next lottery by then.
std::string GetLeftScheduleText(const CalendarTime& now, const CalendarTime& end,
                                std::span<const CalendarTime> lotteries);

}
