/*
 * Turns a chat log into the items of a stream, with bars between the entries. EmbellishFull()
 * starts over from the log, while Add() puts one message at the end and drops the oldest entry
 * once the limit is reached. Both use Append(), which decides on the bars an entry needs, and
 * finish with MarkOverflow(). Bars lie in the same vector as entries, so indices and Count()
 * include them.
 */
#include "features/chat/talk_tab/ChatItems.h"

#include <algorithm>

#include "platform/frame/Clock.h"

namespace Tovanel::UI {

using World::ChatLog;
using World::ChatSubstance;
using enum World::ChatSubstanceType;

namespace {

// Rests on the order of the enum: the bars must come after SystemMessage.
bool IsEntry(const ChatSubstance& item) { return item.Type <= SystemMessage; }

auto DayOf(const ChatSubstance& item) {
    const Platform::CalendarTime time = Platform::Clock::LocalTime(item.TimeStamp);
    return std::tuple(time.Year, time.Month, time.Day);
}

}

std::optional<int> ChatItems::UnreadBarIndex() const {
    const auto bar = std::ranges::find(_items, DivisionUnread, &ChatSubstance::Type);
    return bar == _items.end() ? std::nullopt : std::optional(int(bar - _items.begin()));
}

void ChatItems::EmbellishFull(const ChatLog& log, int64_t readedTime,
                              const Platform::Delegate<bool(int64_t)>& isBlocked) {
    _items.clear();
    // With 120 messages and a limit of 100 it starts at 20, with 30 messages at 0. Blocked senders
    // in that range are not made up for by older messages.
    for (int i = std::max(log.Count() - log.MaximumNumberOfMessageDisplay, 0); i < log.Count(); ++i)
        if (!isBlocked(log.At(i).CharacterId)) Append(log.At(i), readedTime);
    MarkOverflow(log);
}

int ChatItems::Add(const ChatLog& log, const ChatSubstance& message, int64_t readedTime) {
    // By what is shown: a log full of blocked senders must not push the few others out.
    if (std::ranges::count_if(_items, IsEntry) >= log.MaximumNumberOfMessageDisplay) {
        DropOldest();
        // It may have taken the bar along, while what follows is unread too.
        InsertUnreadBar(readedTime);
    }
    // Counted after the drop and before the overflow mark, so that the answer covers just the end:
    // 1 for the entry alone, up to 3 with a date and an unread bar.
    const int before = Count();
    Append(message, readedTime);
    const int added = Count() - before;
    MarkOverflow(log);
    return added;
}

void ChatItems::Append(const ChatSubstance& entry, int64_t readedTime) {
    if (_items.empty() || !IsEntry(_items.back()) || DayOf(_items.back()) != DayOf(entry))
        _items.push_back(ChatSubstance::Create_DateSeparator(entry.TimeStamp));
    // The date is in by now, so the unread bar comes below it. An entry stamped exactly readedTime
    // counts as read.
    if (entry.TimeStamp > readedTime && !UnreadBarIndex())
        _items.push_back(ChatSubstance::Create_UnreadSeparator(readedTime));
    _items.push_back(entry);
}

// With the bars above it. The one that is then the oldest keeps its date.
void ChatItems::DropOldest() {
    // Needs an entry in the list, or the range would run past the end. From overflow, date, A, B
    // it leaves B, which then gets a date of its own.
    _items.erase(_items.begin(), std::ranges::find_if(_items, IsEntry) + 1);
    const auto oldest = std::ranges::find_if(_items, IsEntry);
    if (oldest != _items.end() && _items.front().Type != DivisionDate)
        _items.insert(_items.begin(), ChatSubstance::Create_DateSeparator(oldest->TimeStamp));
}

void ChatItems::MarkOverflow(const ChatLog& log) {
    const bool isMarked = !_items.empty() && _items.front().Type == DivisionOverflow;
    if (!isMarked && (log.OverflowDynamic() || log.OverflowStatic()))
        _items.insert(_items.begin(), ChatSubstance::Create_DivisionOverflow());
}

void ChatItems::InsertUnreadBar(int64_t readedTime) {
    const auto firstUnread = std::ranges::find_if(
        _items, [&](const ChatSubstance& item) { return IsEntry(item) && item.TimeStamp > readedTime; });
    if (firstUnread != _items.end() && !UnreadBarIndex())
        _items.insert(firstUnread, ChatSubstance::Create_UnreadSeparator(readedTime));
}

void ChatItems::RemoveUnreadBar() {
    if (const auto bar = UnreadBarIndex()) _items.erase(_items.begin() + *bar);
}

}
