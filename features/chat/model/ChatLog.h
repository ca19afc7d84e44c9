#pragma once

#include <vector>

#include "features/chat/model/CircularBuffer.h"
#include "platform/core/Event.h"
#include "world/mediators/talk/ChatSubstance.h"

namespace World {

// The recent talk of one room, the oldest first. It keeps twice as much as is shown, so that a view can tell
// that there is more.
class ChatLog {
  public:
    explicit ChatLog(int displaySize)
        : MaximumNumberOfMessageDisplay(displaySize),
          MaximumNumberOfMessageStocks(2 * displaySize),
          _log(MaximumNumberOfMessageStocks) {}

    const int MaximumNumberOfMessageDisplay, MaximumNumberOfMessageStocks;
    // What the player has said here and was not refused: it is in the log or on its way.
    int OwnMessages = 0;
    // For what is added, not for the history.
    Platform::Event<const ChatSubstance&> OnReceiveNotify;

    int Count() const { return _log.Count(); }
    const ChatSubstance& At(int index) const { return _log[index]; }
    // By time, sender and content: the system says several things at a time.
    bool Has(const ChatSubstance& message) const;
    // There is more than is shown: here, or on the server.
    bool OverflowDynamic() const { return Count() > MaximumNumberOfMessageDisplay; }
    bool OverflowStatic() const { return _overflowStatic; }
    bool Imported() const { return _imported; }

    void Add(ChatSubstance item);
    // To its place in time: something said later may be there already.
    void AddMissed(ChatSubstance item);
    // Puts the server's history before what has come meanwhile. Only the first call counts.
    void RegisterHistory(bool undisplayableMessageExists, std::vector<ChatSubstance> history);
    // Answers how many it has removed.
    int RemoveAll(const Platform::Delegate<bool(const ChatSubstance&)>& match);

  private:
    void Refill(std::vector<ChatSubstance> items);

    CircularBuffer<ChatSubstance> _log;
    bool _overflowStatic = false, _imported = false;
};

}
