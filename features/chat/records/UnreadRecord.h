#pragma once

#include "platform/core/Event.h"

namespace Tovanel::UI {

using namespace Platform;

// Knows what of one kind the player has not seen yet, for the new marks. The field's screen holds them all.
template <class Self, class Unseen>
class UnreadRecord {
  public:
    // Null outside the field.
    static Self* Instance() { return Self::Exists() ? Self::Get(false) : nullptr; }

    // It is called at once, and then after every change.
    Subscription Listen(Delegate<void(const Unseen&)> listener) {
        listener(Unreads());
        return _onNotifyUpdateAction.Add(std::move(listener));
    }
    virtual Unseen Unreads() const = 0;

  protected:
    ~UnreadRecord() = default;
    void Notify() { _onNotifyUpdateAction.RaiseSafely(Unreads()); }

  private:
    Event<const Unseen&> _onNotifyUpdateAction;
};

}
