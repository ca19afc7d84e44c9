#pragma once

#include <string>

#include "platform/core/Delegate.h"

namespace Tovanel::UI {

// For the window in which a call to all players is worded:
// {"window": "ui/chat/RecruitConfirm", "in": "ConfirmTimeRestrictionInputFieldTransition"}
struct ConfirmTimeRestrictionInputFieldOrder {
    std::string Detail, DefaultText;
    Platform::Delegate<void(const std::string& text, bool allowsDirectJoin)> OnTalkButton;
};

struct IConfirmTimeRestrictionInputFieldOrderGet {
    virtual ConfirmTimeRestrictionInputFieldOrder GetConfirmTimeRestrictionOrder() = 0;
};

// That window. The quest's end closes it, and doesn't wait for it.
struct ICallForHelp {};

}
