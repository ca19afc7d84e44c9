#include "features/items/lists/Listing.h"

#include "network/GameTime.h"
#include "platform/frame/Clock.h"

namespace Tovanel::UI {

using namespace Platform;

Listing Listing::Now(std::string logKey) {
    return {std::move(logKey), Clock::ToTicks(Clock::FromCalendar(App::GameTime::Get(true)->DateTimeNow()))};
}

}
