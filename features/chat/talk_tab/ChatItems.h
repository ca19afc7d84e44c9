#pragma once

#include <optional>
#include <vector>

#include "features/chat/model/ChatLog.h"

namespace Tovanel::UI {

// What a stream shows of a log, the oldest first: its entries, a bar where a day begins, one where the unread
// begin, and one on top where there were more.
class ChatItems {
  public:
    int Count() const { return int(_items.size()); }
    const World::ChatSubstance& At(int index) const { return _items[size_t(index)]; }
    std::optional<int> UnreadBarIndex() const;

    void EmbellishFull(const World::ChatLog& log, int64_t readedTime,
                       const Platform::Delegate<bool(int64_t characterId)>& isBlocked);
    // For what has just joined the log; the oldest may have to go for it. Answers how many items are new at
    // the end.
    int Add(const World::ChatLog& log, const World::ChatSubstance& message, int64_t readedTime);
    // Before the first entry that is later, unless there is a bar already.
    void InsertUnreadBar(int64_t readedTime);
    void RemoveUnreadBar();
    void Clear() { _items.clear(); }

  private:
    void Append(const World::ChatSubstance& entry, int64_t readedTime);
    void DropOldest();
    void MarkOverflow(const World::ChatLog& log);

    std::vector<World::ChatSubstance> _items;
};

}
