/*
 * Checks the rules for what a player types into the account forms, without any window. Text is
 * judged as a whole, so a stray character at the end is enough to refuse it.
 */
#include <gtest/gtest.h>

#include "features/account/AccountRules.h"

using namespace Tovanel::UI;

TEST(AccountRules, AnEmailAddressHasANameAndADomainWithADot) {
    for (const char* good : {"a@b.c", "a+b@c@x-y.co.jp", "たろう@例え.日本", "a@b_c.d-e"})
        EXPECT_TRUE(IsEmailAddress(good)) << good;
    for (const char* bad : {"", "a@b", "@b.c", "a @b.c", "a　b@c.d", "a@b..c", "a@.b.c", "a@b.c.", "a@b-c",
                            "a@b.c\n", "a@b.\xff"})
        EXPECT_FALSE(IsEmailAddress(bad)) << bad;
    // A very long domain without a dot must still get an answer; a matcher that recurses for each
    // character could run out of stack.
    EXPECT_FALSE(IsEmailAddress("a@" + std::string(200'000, 'b')));
}

TEST(AccountRules, ABirthMonthLiesBetween1900AndToday) {
    // Today is handed in, so the results do not depend on the clock. The current month is still
    // accepted and the next one is not.
    const Platform::CalendarTime today{.Year = 2026, .Month = 7, .Day = 1};
    EXPECT_EQ(ReadBirthMonth("1900", "1", today), (BirthMonth{1900, 1}));
    EXPECT_EQ(ReadBirthMonth("2026", "07", today), (BirthMonth{2026, 7}));
    const std::pair<const char*, const char*> bad[] = {{"1899", "12"},      {"2026", "8"}, {"2000", "0"},
                                                       {"2000", "13"},      {"2000", ""},  {"2000x", "1"},
                                                       {"99999999999", "1"}};
    for (const auto& [year, month] : bad)
        EXPECT_FALSE(ReadBirthMonth(year, month, today)) << year << " " << month;
}
