#pragma once

#include "data/events/DialogEvents.h"

// For a touch that has come to nothing, where its screen has no words of its own for that.
namespace Tovanel::Events {

inline void NotifyNotLoaded() { SimpleNotificationEvent::Post(10000000); }
inline void NotifyNotSaved() { SimpleNotificationEvent::Post(10000001); }
// Where it was neither of these.
inline void NotifyNotDone() { SimpleNotificationEvent::Post(110090002); }
// For a tap on what is off: for a while, or for want of this.
inline void NotifyNotNow() { SimpleNotificationEvent::Post(80000000); }
inline void NotifyShortOf(const std::string& name) { SimpleNotificationEvent::Post(10000002, {name}); }

}
