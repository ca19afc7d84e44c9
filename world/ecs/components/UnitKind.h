#pragma once

namespace World {

// Plain numbers, since the graphs of units branch on them.
struct UnitKind {
    enum Value { Character, Creature, Harvest, Npc, Player, Summon, WarpPoint };
};

}
