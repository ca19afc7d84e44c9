#pragma once

#include "world/ecs/core/Sequencer.h"

namespace World {

struct ActiveWeaponPanelCondition {
    enum Value { DrawWeaponCard = 0, DeckReload = 1 };
};

struct PlayerDrawWeaponInfo {
    int32_t MasterWeaponId = 0;
};

struct PlayerDeckReloadInfo {};

// A card has been drawn, or the whole deck laid out anew.
class PlayerActiveWeaponPanelSequencer final : public Sequencer {
    void Setup() override;
};

}
