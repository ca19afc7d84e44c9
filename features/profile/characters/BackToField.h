#pragma once

namespace Tovanel::UI {

// The servers take the player to another character, and the windows that led to its profile make way.
struct BackToFieldEvent {};

// A window that stays then, with those below it, if something was written or chosen in it.
struct IDraftHolder {
    virtual bool HasDraft() const = 0;
};

}
