/*
 * Holds a start request that answers with a bool, a stop request without an answer, and an event
 * for a stop.
 */
#pragma once

#include "world/mediators/Mediator.h"

namespace World {

// The switch for automatic combat.
struct AutoCombatPanelMediator : UIMediator {
    Event<> NotifyPlayerStopAutoCombat;
    Request<bool()> RequestPlayerStartAutoCombat;
    Request<void()> RequestPlayerStopAutoCombat;
};

}
