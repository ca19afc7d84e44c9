#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "network/records/Schedules.h"

namespace Tovanel::UI {

// Where an event's group of missions stands in its schedule. Moments are Unix milliseconds.
struct MissionSchedule {
    // Receipt: the event has ended, and its rewards can still be had.
    enum class Phase { Open, Receipt, Announced, Over };

    int64_t Now = 0;
    std::optional<int64_t> TimeLeft;  // in milliseconds, while it is open
    // When the next window begins or, where none follows, the first.
    int64_t Start = 0;
    std::optional<int64_t> AcceptanceEndTime;
    bool NoticeDisplay = false;

    static MissionSchedule Of(const Types::EventSchedule& schedule, std::optional<int64_t> acceptanceEndTime);

    Phase CurrentPhase() const;
    // Empty for a closed event that is not to be announced.
    std::string Text() const;
};

}
