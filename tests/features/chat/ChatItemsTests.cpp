/*
 * Checks how a chat log becomes the rows of the talk list, with bars for what has dropped out, for
 * each day and for the unread. Messages are made from two-digit numbers and drawn back into the
 * same numbers, so a case reads as one line of text. Each case fills the log, builds all rows at
 * once, adds more one by one, and compares.
 */
#include <gtest/gtest.h>

#include "features/chat/records/TalkRecord.h"
#include "features/chat/talk_tab/ChatItems.h"
#include "features/chat/talk_tab/ChatListItemViews.h"

namespace Tovanel::UI {

namespace {

using World::ChatSubstance;
using enum World::ChatSubstanceType;

constexpr int64_t Day = 86'400'000, Blocked = 9, AllRead = TalkRecord::AllRead;

// The tens are the day, and who says the ninth of a day is blocked.
int64_t TimeOf(int64_t number) { return number / 10 * Day + number % 10; }
// Said(23) is a message by character 3, three milliseconds into day 2, and Drawn writes it as 23
// again.
ChatSubstance Said(int64_t number) {
    return {.Type = Message, .TimeStamp = TimeOf(number), .CharacterId = number % 10};
}

std::string Drawn(const ChatItems& items) {
    std::string text;
    for (int i = 0; i < items.Count(); ++i) {
        const ChatSubstance& item = items.At(i);
        const std::string day = std::to_string(item.TimeStamp / Day);
        text += (i ? " " : "") + (item.Type == DivisionOverflow ? "more"
                                  : item.Type == DivisionUnread ? "unread"
                                  : item.Type == DivisionDate   ? "day" + day
                                                                : day + std::to_string(item.CharacterId));
    }
    return text;
}

TEST(ChatItems, BarsStandWhereDaysTheUnreadAndTheKeptBegin) {
    // With the log {11, 12, 13}, the first unread is 12. When 14 and 15 push it out, the bar moves
    // on to 13. Four blocked messages are not drawn, yet they fill the log, so "more" stands
    // alone.
    const struct {
        std::vector<int64_t> logged, added;
        int64_t read;
        const char* drawn;
    } cases[] = {
        {{}, {}, AllRead, ""},
        {{11, 21, 22}, {}, AllRead, "day1 11 day2 21 22"},
        {{11, 12, 21}, {}, TimeOf(11), "day1 11 unread 12 day2 21"},
        {{11}, {21, 22}, TimeOf(11), "day1 11 day2 unread 21 22"},
        {{11, 12, 13, 21}, {}, AllRead, "more day1 12 13 day2 21"},
        {{11, 21, 22}, {23}, AllRead, "more day2 21 22 23"},
        {{11, 12, 13}, {14}, TimeOf(11), "more day1 unread 12 13 14"},
        {{11, 12, 13}, {14, 15}, TimeOf(11), "more day1 unread 13 14 15"},
        {{19, 19, 19, 19}, {}, AllRead, "more"},
        {{19, 19, 19, 19}, {21, 22}, AllRead, "more day2 21 22"},
    };
    for (const auto& it : cases) {
        World::ChatLog log(3);
        for (const int64_t number : it.logged) log.Add(Said(number));
        ChatItems items;
        items.EmbellishFull(log, it.read, [](int64_t sender) { return sender == Blocked; });
        for (const int64_t number : it.added) {
            log.Add(Said(number));
            items.Add(log, Said(number), it.read);
        }
        EXPECT_EQ(Drawn(items), it.drawn);

        // It comes back to the same place when the panel is hidden and shown.
        items.RemoveUnreadBar();
        items.InsertUnreadBar(it.read);
        EXPECT_EQ(Drawn(items), it.drawn);
    }
}

TEST(ChatItems, ACallForHelpHasOnlySoManyLines) {
    EXPECT_EQ(ChatListItemViewBarInputField::ToRestrictRowCount("あ\nい\nう", 2), "あ\nい");
    // The carriage return and the line feed count as a break each, so the pair uses up both rows
    // and the text is cut at the second.
    EXPECT_EQ(ChatListItemViewBarInputField::ToRestrictRowCount("あ\r\nい", 2), "あ\r");
}

}

}
