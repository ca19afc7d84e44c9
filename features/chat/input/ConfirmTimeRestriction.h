#pragma once

#include <string>

#include "world/mediators/talk/ChatSubstance.h"

namespace Tovanel::UI {

// For the question before a post to the world. With "Yes" the window hands back the ChatSubstance that is to
// be sent: the one that it has shown, without its forbidden words. Where these could not be looked for, it
// hands back the player's own with "No".
struct ConfirmTimeRestrictionOrder {
    static constexpr const char* ResultParam_Yes = "Yes";
    static constexpr const char* ResultParam_No = "No";

    std::string Text;
    World::ChatSubstance Talk;
};

struct IConfirmTimeRestrictionOrderGet {
    virtual ConfirmTimeRestrictionOrder GetConfirmTimeRestrictionOrder() = 0;
};

// Why a message was not sent: for its words, its length, or for anything else.
void TellWhyNotSent(Types::ChatResult result);

}
