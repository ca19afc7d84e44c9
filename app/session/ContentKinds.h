#pragma once

#include "data/events/GameEvents.h"
#include "network/records/Schedules.h"

// The server seals contents by category, the game gates them by type. What has no counterpart is logged.
namespace App {

using Tovanel::Events::ContentType;

ContentType ToContentType(Types::ContentCategory category);
Types::ContentCategory ToContentCategory(ContentType type);

}
