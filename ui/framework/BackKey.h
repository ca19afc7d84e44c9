#pragma once

#include "foundation/EventBus.h"

namespace Tovanel::UI {

// The back key has come as far as the field. What stands before it without being a window takes the key, and
// does what a tap on it would.
struct BackKeyEvent {
    bool IsTaken = false;
};

inline bool IsBackKeyTaken() {
    BackKeyEvent key;
    Foundation::EventBus::Post(key);
    return key.IsTaken;
}

}
