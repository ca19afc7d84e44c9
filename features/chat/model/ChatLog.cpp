/*
 * Holds a room's messages by time in a ring that drops its oldest when full. Live messages go to
 * the end, missed ones are moved back to their place, and the history goes in front by way of a
 * rebuild. The two ways of adding raise OnReceiveNotify; a rebuild through Refill does not.
 */
#include "features/chat/model/ChatLog.h"

#include <algorithm>

namespace World {

bool ChatLog::Has(const ChatSubstance& message) const {
    return std::ranges::any_of(_log.Items(), [&](const ChatSubstance& item) {
        return item.TimeStamp == message.TimeStamp && item.CharacterId == message.CharacterId &&
               item.Message.message == message.Message.message &&
               item.Stamp.stamp_id == message.Stamp.stamp_id;
    });
}

void ChatLog::Add(ChatSubstance item) {
    // Listeners are told of a copy, since they may prune the log.
    _log.PushBack(item);
    OnReceiveNotify.RaiseSafely(item);
}

void ChatLog::AddMissed(ChatSubstance item) {
    _log.PushBack(item);
    // Moves the new item back past those with a later time and stops at an equal one. A 15 pushed
    // after 10, 20, 30 swaps with 30, then with 20, and rests behind 10.
    for (int i = _log.Count() - 1; i > 0 && _log[i].TimeStamp < _log[i - 1].TimeStamp; --i)
        std::swap(_log[i], _log[i - 1]);
    OnReceiveNotify.RaiseSafely(item);
}

void ChatLog::RegisterHistory(bool undisplayableMessageExists, std::vector<ChatSubstance> history) {
    if (std::exchange(_imported, true)) return;
    _overflowStatic = undisplayableMessageExists;
    if (!_log.IsEmpty()) {
        const int64_t firstLive = _log.Front().TimeStamp;
        // The log already has what came from its first message on. If that bears 50, a history of
        // 40, 50, 60 keeps 40.
        std::erase_if(history, [&](const ChatSubstance& item) { return item.TimeStamp >= firstLive; });
    }
    for (const ChatSubstance& item : _log.Items()) history.push_back(item);
    Refill(std::move(history));
}

int ChatLog::RemoveAll(const Platform::Delegate<bool(const ChatSubstance&)>& match) {
    std::vector<ChatSubstance> items = _log.ToArray();
    const int removed = int(std::erase_if(items, [&](const ChatSubstance& item) { return match(item); }));
    Refill(std::move(items));
    return removed;
}

void ChatLog::Refill(std::vector<ChatSubstance> items) {
    while (!_log.IsEmpty()) _log.PopBack();
    // Oldest first, so that a surplus pushes out the oldest items and not the newest.
    for (ChatSubstance& item : items) _log.PushBack(std::move(item));
}

}
