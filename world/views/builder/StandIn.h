#pragma once

namespace World {

class LegacyUnit;

// A plain figure that shows where a unit is whose model could not be built. It is no model: the unit plays
// nothing on it. The next build that gets as far as a model takes it away.
void ShowStandIn(LegacyUnit& unit);
bool HasStandIn(const LegacyUnit& unit);
void RemoveStandIn(LegacyUnit& unit);

}
