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

}
