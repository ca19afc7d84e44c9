/*
 * Introduces each newly built unit with a record that suits its kind: people bring name, race and
 * job, creatures and others their master and visual ids. UnitId ties the record to later messages
 * about the same unit. A summon may instead come as a callback that builds it later.
 */
#pragma once

#include <glm/vec3.hpp>
#include <optional>
#include <string>

#include "network/records/Areas.h"
#include "network/records/Characters.h"
#include "platform/core/Bounds.h"
#include "platform/core/Delegate.h"
#include "world/ecs/components/UnitKind.h"
#include "world/ecs/core/Sequencer.h"

namespace World {

struct PlayerAppearInfo {
    int32_t Level = 0;
    int32_t MasterJobId = 0;
    std::string Name;
    Types::Race Race{};
    int64_t UnitGroupId = 0;
    int64_t UnitId = 0;
};

struct CharacterAppearInfo {
    int32_t Level = 0;
    int32_t MasterJobId = 0;
    std::string Name;
    Types::Race Race{};
    int64_t UnitGroupId = 0;
    int64_t UnitId = 0;
};

struct CreatureAppearInfo {
    int32_t CreatureVisualKitId = 0;
    int32_t MasterCreatureId = 0;
    std::optional<int32_t> MaxCapacity;  // of its skirmish
    int64_t UnitGroupId = 0;
    int64_t UnitId = 0;
};

struct HarvestAppearInfo {
    Platform::Bounds3 InteractableRange;
    int32_t MasterHarvestId = 0;
    int64_t UnitId = 0;
};

struct NpcAppearInfo {
    int32_t MasterNpcId = 0;
    int32_t NpcVisualKitId = 0;
    int64_t UnitId = 0;
};

struct SummonAppearInfo {
    int32_t CreatureVisualKitId = 0;
    int32_t MasterServantId = 0;
    // Ties the summon to the unit it belongs to, apart from its own UnitId.
    int64_t OwnerUnitId = 0;
    int64_t UnitId = 0;
};

// A summon that is built when its owner's skill comes to that.
struct SummonAppearBySkillInfo {
    int64_t OwnerUnitId = 0;
    // Run this to build the summon; until then it has no id to give, so only the owner is named.
    Platform::Delegate<void()> SpawnSummon;
};

struct WarpAppearInfo {
    // The single 0 fills all three components.
    glm::vec3 ButtonPosition{0};
    glm::vec3 Position{0};
    glm::vec2 Size{};
    int64_t UnitId = 0;
    int64_t WarpDestinationArea = 0;
    bool Available = false;
    Types::WarpPointType WarpPointType{};
};

// A unit has been built: the engines learn who it is. The condition is its UnitKind.
class UnitAppearSequencer final : public Sequencer {
    void Setup() override;
};

}
