/*
 * Checks how values, dates and colours are written as text, how dates are read back, and how text
 * is measured, cut and compared. The expected strings fix the exact output, including what happens
 * to malformed patterns, odd numbers and broken UTF-8. Evening is the shared sample date for
 * writing, and a date that is read is compared with it.
 */
#include <gtest/gtest.h>
#include <limits>

#include "platform/core/Color.h"
#include "platform/core/Date.h"
#include "platform/core/Format.h"
#include "platform/core/Text.h"

using namespace Platform;

namespace {

ENUM(Element, (Fire, 1), (Water, 2));

// Year, month, day, hour, minute, second, millisecond and weekday, where 4 is a Thursday counted
// from Sunday as 0.
const CalendarTime Evening{2019, 3, 7, 18, 5, 9, 250, 4};

}

TEST(Format, FillsPlaceholdersInOnePass) {
    // The second argument looks like a placeholder itself. It must come out as it is, so inserted
    // text is not searched again.
    EXPECT_EQ(Format("{0:D3}-{1} {2}", 7, "{0}"), "007-{0} {2}");
    EXPECT_EQ(Format("{{0}} {0}{1}{0}", "a", Element::Water), "{0} aWatera");
    EXPECT_EQ(Format("{0} {1} [{2}{3}]", true, std::optional(5), std::nullopt, std::optional<int>()),
              "True 5 []");
    EXPECT_EQ(Format("{0:yyyy/MM/dd HH:mm}", Evening), "2019/03/07 18:05");
    const std::vector<FormatArgument> list{int64_t(3), "x"};
    EXPECT_EQ(Format("{1}{0}", list), "x3");
}

TEST(Format, LeavesWhatItCannotReadAsWritten) {
    // Besides broken syntax, the list has an index too large for 64 bits, an unknown pattern and
    // an index beyond the single argument. Format neither throws nor drops them.
    for (const char* text :
         {"{", "}", "{}", "{a}", "{-1}", "{99999999999999999999}", "{0:X9}", "{1}", "{0 }"}) {
        EXPECT_EQ(Format(text, 5), text);
    }
    // {0} becomes 5 and {7} stays because there is no such argument. The two braces after it
    // shrink to one, and the unclosed {0 at the end is kept.
    EXPECT_EQ(Format("{ {0} {7}}} {0", 5), "{ 5 {7}} {0");
}

TEST(Format, WritesNumbersByTheirPattern) {
    // Halves go away from zero, so 42.25 gives 42.3, and 2.675 gives 2.68 although the nearest
    // double lies slightly below it. A result that rounds to zero loses its minus sign. Without a
    // pattern a float shows up to 7 digits and a double up to 15, with no exponent.
    const struct {
        const char* pattern;
        FormatArgument value;
        const char* text;
    } cases[] = {
        {"{0}", std::numeric_limits<int64_t>::min(), "-9223372036854775808"},
        {"{0}", std::numeric_limits<uint64_t>::max(), "18446744073709551615"},
        {"{0:d2}", -5, "-05"},
        {"{0:00}", 7, "07"},
        {"{0:#,0}", 1234567, "1,234,567"},
        {"{0:N0}", -999.5, "-1,000"},
        {"{0:#,0}", 0, "0"},
        {"{0:F1}", 42.25, "42.3"},
        {"{0:F2}", 2.675, "2.68"},
        {"{0:F1}", -0.04f, "0.0"},
        {"{0:F1}", 0.96f, "1.0"},
        {"{0:0.0#}", 3, "3.0"},
        {"{0}", 0.1f, "0.1"},
        {"{0}", 1.0f / 3, "0.3333333"},
        {"{0}", 2.0 / 3, "0.666666666666667"},
        {"{0}", 1e-7, "0.0000001"},
        {"{0}", 1e20, "100000000000000000000"},
        {"{0}", std::numeric_limits<double>::infinity(), "Infinity"},
    };
    for (const auto& [pattern, value, text] : cases) EXPECT_EQ(Format(pattern, {value}), text) << pattern;
}

TEST(Date, IsWrittenAndReadByAPattern) {
    // A backslash or quotes make the letters after or between them plain text, and yyy, which is
    // no known field, is written as it stands.
    EXPECT_EQ(FormatDate("yy年M月d日 H:m:s \\d'd\"d' yyy", Evening), "19年3月7日 18:5:9 dd\"d yyy");
    const auto read = ParseDate("yyyy-MM-dd HH:mm:ss", "2019-03-07 18:05:09");
    ASSERT_TRUE(read);
    // The pattern has no milliseconds, so they are 0, and the weekday is worked out from the date.
    // That leaves the result 250 ms before Evening.
    EXPECT_EQ(*read, (CalendarTime{2019, 3, 7, 18, 5, 9, 0, 4}));
    EXPECT_LT(*read, Evening);
    // Parts missing from the pattern start at their lowest value. That makes this 31 January of
    // the year 1, a Wednesday.
    EXPECT_EQ(ParseDate("d/M", "31/1"), (CalendarTime{1, 1, 31, 0, 0, 0, 0, 3}));
    for (const char* wrong : {"", "2019-02-29", "2019-3-07", "2019-03-07x", "2019-13-01", "0000-01-01"}) {
        EXPECT_FALSE(ParseDate("yyyy-MM-dd", wrong)) << wrong;
    }
}

TEST(Text, IsCountedAndCutIn16BitUnits) {
    const std::string text = "aあ𠮷b";
    EXPECT_EQ(Utf16Length(text), 5);
    // The third character takes two UTF-16 units, so the whole is 1 + 1 + 2 + 1 = 5. A cut after 3
    // units would split it and leaves it out entirely.
    EXPECT_EQ(CutUtf16(text, 3), "aあ");
    EXPECT_EQ(CutUtf16(text, 4), "aあ𠮷");
    EXPECT_EQ(CutUtf16(text, 99), text);
    EXPECT_EQ(CutUtf16(text, -1), "");
    // The invalid byte counts as one unit, and so does the three-byte character that breaks off
    // after two.
    EXPECT_EQ(Utf16Length("\xff\xe3\x81"), 2);
}

TEST(Text, KnowsJapaneseSpacesAndOrder) {
    EXPECT_TRUE(IsBlank("") && IsBlank(" \t　") && !IsBlank("　あ"));
    // Zero-width joiners alone show nothing and count as blank, but inside a joined emoji they do
    // not make it so.
    EXPECT_TRUE(IsBlank("\u200d\u200d") && !IsBlank("👨‍👩‍👧"));
    EXPECT_TRUE(HasBlank("あ　い") && !HasBlank("あい"));
    EXPECT_LT(CompareNames("あさ", "いえ"), 0);
    // Katakana is sorted by sound among the hiragana, ka before ki. By code point it would come
    // after.
    EXPECT_LT(CompareNames("カサ", "きた"), 0);
    EXPECT_EQ(CompareNames("猫", "猫"), 0);
}

// Half of 255 is 127.5 and is rounded up to 128, hex 80; the alpha of 2 is held at 1, hex FF.
TEST(Color, IsWrittenInEightDigits) { EXPECT_EQ(Hex({1, 0.5f, 0, 2}), "FF8000FF"); }
