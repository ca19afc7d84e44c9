#pragma once

#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/HeadUpDisplayDocker.h"
#include "world/ecs/sequencers/PartySequencer.h"
#include "world/ecs/sequencers/SkirmishSequencer.h"
#include "world/hud/overhead/UnitStanding.h"

namespace World {

struct BattleStatusCombatNode;
struct ISkirmishComponent;

// What the engines share that decide, unit by unit, what floats over it.
class HeadUpDisplayEngine : public Engine {
  public:
    using Engine::Engine;

  protected:
    HeadUpDisplayDockerNode* DockerOf(int64_t unitId) const;
    // One without a docker is not visible.
    UnitStanding StandingOf(int64_t unitId) const;
    const ISkirmishComponent* PlayerSkirmish() const;
    static bool IsTown(int32_t masterAreaId);

    // Whether the player's party may be another now. Only engines that call it know party members.
    bool TrackParty(const PartyEventInfo& event, int condition);

    // Calls one of the four below; a change of skirmish is a join. StandingOf is up to date by then.
    void DispatchSkirmish(const SkirmishEventInfo& event, int condition);
    virtual void OnPlayerJoinSkirmish() {}
    virtual void OnPlayerLeaveSkirmish() {}
    virtual void OnUnitJoinSkirmish(int64_t /*unitId*/) {}
    virtual void OnUnitLeaveSkirmish(int64_t /*unitId*/) {}

  private:
    const BattleStatusCombatNode* CombatOf(int64_t unitId) const;

    std::optional<int64_t> _playerPartyId;
    // Its combat state is cleared only after these engines have heard of it.
    std::optional<int64_t> _leavingUnitId;
};

}
