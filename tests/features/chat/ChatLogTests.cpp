/*
 * Checks a buffer of fixed size and the chat log, with messages that carry only a time, so that
 * order and loss can be read from lists of numbers.
 */
#include <gtest/gtest.h>

#include "features/chat/model/ChatLog.h"

namespace World {

namespace {

using Times = std::vector<int64_t>;

Times TimesOf(const ChatLog& log) {
    Times times;
    for (int i = 0; i < log.Count(); ++i) times.push_back(log.At(i).TimeStamp);
    return times;
}

std::vector<ChatSubstance> SaidAt(const Times& times) {
    std::vector<ChatSubstance> items;
    for (const int64_t time : times) items.push_back({.TimeStamp = time});
    return items;
}

TEST(ChatBuffer, AFullOneOverwritesItsOtherEnd) {
    CircularBuffer<int> buffer(3, {1, 2, 3});
    // With three places taken, the 4 pushes out the 1 in front, and then the 0 in front pushes out
    // the 4 at the back.
    buffer.PushBack(4);
    EXPECT_EQ(buffer.ToArray(), (std::vector{2, 3, 4}));
    buffer.PushFront(0);
    EXPECT_EQ(buffer.ToArray(), (std::vector{0, 2, 3}));
    EXPECT_THROW(buffer[3], Platform::ArgumentError);
    buffer.PopFront();
    buffer.PopFront();
    EXPECT_EQ(std::pair(buffer.Front(), buffer.Back()), std::pair(3, 3));
    buffer.PopBack();
    EXPECT_THROW(buffer.PopBack(), Platform::InvalidOperation);
}

TEST(ChatLog, TheHistoryGoesOnceBeforeWhatCameLive) {
    // With {5, 9} live, only the 0 of the history {0, 5, 7} is older than the first live message,
    // so it alone is put before them. Of six old messages the newest four stay.
    const struct {
        Times live, history, merged;
    } cases[] = {
        {{5, 9}, {0, 5, 7}, {0, 5, 9}},
        {{5}, {}, {5}},
        {{}, {1, 2, 3, 4, 5, 6}, {3, 4, 5, 6}},
        {{5, 6, 7, 8, 9}, {1}, {6, 7, 8, 9}},
    };
    for (const auto& it : cases) {
        ChatLog log(2);
        for (const ChatSubstance& item : SaidAt(it.live)) log.Add(item);
        log.RegisterHistory(true, SaidAt(it.history));
        // A second history must change nothing: -1 would stand first, and the false would take
        // back the overflow.
        log.RegisterHistory(false, SaidAt({-1}));
        EXPECT_EQ(TimesOf(log), it.merged);
        EXPECT_TRUE(log.OverflowStatic());
    }
}

TEST(ChatLog, WhatWasMissedStandsBeforeWhatWasSaidLater) {
    ChatLog log(2);
    for (const ChatSubstance& item : SaidAt({3, 9})) log.Add(item);
    // Although 9 is already there, 5 and 7 go before it by their times.
    for (const ChatSubstance& item : SaidAt({5, 7})) log.AddMissed(item);
    EXPECT_EQ(TimesOf(log), (Times{3, 5, 7, 9}));
}

}

}
