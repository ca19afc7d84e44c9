/*
 * Checks how a remaining time in milliseconds is put into words, from days down to minutes.
 */
#include "tests/ui/UiTest.h"
#include "ui/widgets/ScheduleTexts.h"

namespace Tovanel::UI {

namespace {

class ScheduleTextsTest : public UiTest {};

TEST_F(ScheduleTextsTest, WhatIsLeftIsToldInItsLargestWholeUnit) {
    constexpr int64_t minute = 60'000, hour = 60 * minute;
    // Units are rounded down: 53 hours are 2 days and 5 hours, told as 2 days. Exactly 24 hours
    // already count as a day, and half a minute is told as 0 minutes.
    const std::pair<int64_t, const char*> cases[] = {{53 * hour, "あと2日"},
                                                     {24 * hour, "あと1日"},
                                                     {3 * hour + 20 * minute, "あと3時間"},
                                                     {45 * minute + minute / 2, "あと45分"},
                                                     {minute / 2, "あと0分"}};
    for (const auto& [left, text] : cases)
        EXPECT_EQ(ScheduleTexts::TimeLeft(left, UiTextType::UiPurchaseText, 10010010), text) << left;
}

}

}
