/*
 * Stamps a list with its log key and the current game time, which IsRevealed compares.
 */
#include "features/items/lists/Listing.h"

#include "data/masterdata/ScheduleUtility.h"
#include "network/GameTime.h"

namespace Tovanel::UI {

Listing Listing::Now(std::string logKey) {
    return {std::move(logKey),
            Data::ScheduleUtility::DateTimeToTickTime(App::GameTime::Get(true)->DateTimeNow())};
}

}
