/*
 * Checks how objects, enums and errors turn into text, along with list helpers, the line reader,
 * bit flags and the logger. Limb, Friend and Order are sample types: Limb and its marks feed the
 * enum test, the other two go through ToStringBuilder. The logger test listens through a sink in
 * the platform's log and has to take it off again, because the sink writes to a local list.
 */
#include <gtest/gtest.h>
#include <sstream>

#include "foundation/EnumInfo.h"
#include "foundation/Logger.h"
#include "foundation/Throw.h"
#include "foundation/bytes/LineReader.h"
#include "foundation/bytes/ToStringBuilder.h"
#include "foundation/collections/EnumerableExtensions.h"
#include "foundation/numbers/Bits.h"
#include "foundation/numbers/BoundsExtensions.h"
#include "platform/core/Log.h"

using namespace Foundation;

namespace {

// The values do not rise in this order, so the enum test can tell declaration order from numeric
// order: Old is 1 but comes second.
ENUM(Limb, (leftArm, 3), (Old, 1), (Gone, 7), (Tail, 2));
constexpr auto MarksOf(Limb) {
    using enum EnumMark::Obsolete;
    return std::array{EnumMark{.Member = "leftArm", .Group = "Body"},
                      EnumMark{.Member = "Old", .IsObsolete = Yes},
                      EnumMark{.Member = "Gone", .IsObsolete = AsError},
                      EnumMark{.Member = "Tail", .Group = "Beast", .Display = "Long tail"}};
}

struct Friend {
    const Friend* best = nullptr;
    std::string ToString() const {
        return ToStringBuilder(*this, ToStringStyle::Compact).Append("best", best).ToString();
    }
};

struct Order {
    std::string ToString(const ToStringStyle& style) const {
        // The extra true for items asks for the count in place of the contents: three items become
        // <length=3>, while tags with the same items shows two of them and dots.
        return ToStringBuilder(*this, style)
            .Append("id", 7)
            .Append("name", std::optional<std::string>())
            .Append("tags", std::vector{1, 2, 3})
            .Append("items", std::vector{1, 2, 3}, true)
            .ToString();
    }
};

}

TEST(ToStringBuilder, ShowsWhatTheStyleWants) {
    const std::pair<const ToStringStyle&, const char*> cases[] = {
        {ToStringStyle::Compact, "Order[id=7,name=<null>,tags=[1,2,...],items=<length=3>]"},
        {ToStringStyle::Simple, "[7,<null>,[1,2,...],<length=3>]"},
        {ToStringStyle::MultilineCompact,
         "Order[\n  id=7\n  name=<null>\n  tags=[1,2,...]\n  items=<length=3>\n]"},
    };
    for (const auto& [style, text] : cases) EXPECT_EQ(Order().ToString(style), text);
    EXPECT_EQ(Order().ToString(ToStringStyle::ShortClassName).find("Order@"), 0u);
}

TEST(EnumerableExtensions, ShowAndReachTheItemsOfAList) {
    std::vector<int> list;
    EXPECT_EQ(EnumerableExtensions::ToString(list), "[]");
    EXPECT_THROW(EnumerableExtensions::First(list), Platform::InvalidOperation);
    // Twenty items have 20! orders, so a fair shuffle practically never gives back the sorted one.
    // Sorting afterwards shows that no item was lost or doubled.
    for (int i = 0; i < 20; ++i) list.push_back(i);
    const std::vector<int> sorted = list;
    EnumerableExtensions::Shuffle(list);
    EXPECT_NE(list, sorted);
    std::ranges::sort(list);
    EXPECT_EQ(list, sorted);
    EXPECT_EQ(EnumerableExtensions::ToString(std::vector<std::optional<std::string>>{"", {}, "a"}),
              "[, null, a]");
}

TEST(LineReader, JoinsWhatGoesOnAndSkipsComments) {
    // A backslash at a line's end joins the next line without its leading spaces. A # that begins
    // such a joined line is text, so a#b comes out whole.
    std::istringstream text("key=1,\\\n  2\n# why\n\nx\na\\\n#b\n");
    LineReader reader(text);
    for (const char* line : {"key=1,2", "x", "a#b"}) EXPECT_EQ(reader.ReadLine(), line);
    EXPECT_EQ(reader.ReadLine(), std::nullopt);
}

TEST(Logger, PutsItsNameBeforeTheMessageAndKeepsItsColour) {
    std::vector<std::string> lines;
    const int64_t sink = Platform::Log::AddSink([&](auto, auto text, auto) { lines.emplace_back(text); });
    Logger::Get("TestSounds").Log("{1} <i>ready");
    Logger::Get("TestBombs", "yellow").LogWarning("ready");
    // The colour given first stays with the name, so red changes nothing here.
    Logger::Get("TestBombs", "red").LogError("again");
    Platform::Log::RemoveSink(sink);
    EXPECT_EQ(lines, (std::vector<std::string>{"<b>TestSounds</b> {1} <i>ready",
                                               "<color=yellow><b>TestBombs</b></color> ready",
                                               "<color=yellow><b>TestBombs</b></color> again"}));
    EXPECT_THROW(Logger::Get(""), Platform::ArgumentNull);
}

TEST(Throw, NamesTheArgumentAndFillsTheText) {
    const auto message = [](auto act) -> std::string {
        try {
            act();
        } catch (const Platform::ArgumentError& error) {
            return error.Argument() + ": " + error.what();
        }
        // Reached when act throws nothing, which makes the comparison fail instead of passing in
        // silence.
        return "nothing";
    };
    EXPECT_EQ(message([] { Throw::ArgumentException_DuplicateKey(42); }),
              "key: An item with the same key has already been added. Key: 42");
    EXPECT_EQ(message([] { Throw::ArgumentOutOfRangeException_Negative(ExceptionArgument::capacity); }),
              "capacity: Non negative number required: capacity");
    EXPECT_EQ(message([] { Throw::GetArgumentName(ExceptionArgument(45)); }),
              "argument: No such code: 45: argument");
}

TEST(ToStringBuilder, ShowsObjectsInsideObjectsButEachOnlyOnce) {
    Friend a, b;
    a.best = &b;
    EXPECT_EQ(a.ToString(), "Friend[best=Friend[best=<null>]]");
    // Now a and b point at each other. When a turns up the second time, its type name stands in
    // for it, which ends the recursion.
    b.best = &a;
    EXPECT_EQ(a.ToString(), "Friend[best=Friend[best=" + Platform::TypeName(typeid(Friend)) + "]]");
    EXPECT_EQ(ToStringBuilder(typeid(Friend)).ToString(), "Friend[]");
    EXPECT_EQ(ToString(Bounds2({1, 2.5f}, {2, 4})), "Bounds2[center=(1.000,2.500),extends=(1.000,2.000)]");
}

TEST(BitVector64, HasSixtyFourFlags) {
    BitVector64 flags;
    flags[0] = flags[62] = true;
    // The highest flag comes first: 63 is clear, 62 is set, 61 to 1 are clear, and 0 is set.
    EXPECT_EQ(flags.ToString(), "BitVector64[bits=01" + std::string(61, '0') + "1]");
    EXPECT_ANY_THROW(flags[64]);
    EXPECT_ANY_THROW(flags[-1]);
    EXPECT_EQ(BitUtil::ToString(5, 4), "0101");
}

TEST(EnumInfo, ListsMembersAsTheyAreMarked) {
    using Texts = std::vector<std::string>;
    EXPECT_EQ(EnumInfo::GetValues<Limb>(), (std::array{Limb::leftArm, Limb::Old, Limb::Tail}));
    // Old has no group of its own and falls under Body, the group of the member before it. Gone is
    // left out because it is marked AsError, and Tail shows its Display text instead of its name.
    EXPECT_EQ(EnumInfo::GetEnumData<Limb>().DisplayNames,
              (Texts{"Body/Left Arm", "Body/Old (Obsolete)", "Beast/Long tail"}));
    EXPECT_EQ(EnumInfo::GetEnumData<Limb>(true).Names, (Texts{"leftArm", "Tail"}));
    // A prefix goes only if something is left behind it, so m_ alone stays m_.
    for (const auto& [name, nice] :
         {std::pair("m_maxCount", "Max Count"), {"_speed", "Speed"}, {"m_", "m_"}, {"", ""}})
        EXPECT_EQ(EnumInfo::NicifyVariableName(name), nice);
}
