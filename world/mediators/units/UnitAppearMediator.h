/*
 * Describes units as they enter an area, in plain records that carry what a listener needs to
 * build them, and declares the events that deliver these records. Each record holds the unit's own
 * id, while the event's first argument gives the context: an area, a teleport or a caster. Leaving
 * takes no record, just the ids.
 */
#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <optional>
#include <string>

#include "data/records/Facing.h"
#include "network/records/Areas.h"
#include "network/records/Characters.h"
#include "world/ecs/components/CharacterAvatarInformation.h"
#include "world/mediators/Mediator.h"

namespace World {

struct CharacterAppearance {
    int64_t UnitId = 0;
    int64_t UnitGroupId = 0;
    std::string CharacterName;
    Types::Race Race{};
    int32_t Level = 0;
    int32_t MasterJobId = 0;
    CharacterAvatarInformation AvatarInfo;
    glm::vec3 AppearPosition;
    // The type is qualified because the member has the same name and hides it inside the struct.
    World::Facing Facing{};
};

struct CreatureAppearance {
    int64_t UnitId = 0;
    int64_t UnitGroupId = 0;
    int32_t MasterCreatureId = 0;
    // 0 when master data has no row for the creature.
    int32_t CreatureVisualKitId = 0;
    glm::vec3 AppearPosition;
    World::Facing Facing{};
    std::optional<int32_t> MaxCapacity;
    bool DoSpawnAnimation = false;  // not for those that were there before the player
};

struct HarvestAppearance {
    int64_t UnitId = 0;
    int32_t MasterHarvestId = 0;
    glm::vec3 AppearPosition;
    glm::vec3 ColliderCenter;
    glm::vec3 ColliderSize;
};

// Filled by position, so the order of the fields matters: swapped ids of the same type would still
// compile.
struct NpcAppearance {
    int64_t UnitId = 0;
    int32_t MasterNpcId = 0;
    int32_t NpcVisualKitId = 0;
    glm::vec3 AppearPosition;
    World::Facing Facing{};
};

struct WarpPointAppearance {
    int64_t UnitId = 0;
    int64_t WarpDestinationArea = 0;
    Types::WarpPointType WarpPointType{};
    glm::vec3 AppearPosition;
    // Holds the warp point's visual offset as the server sent it; AppearPosition isn't added.
    glm::vec3 ButtonPosition;
    glm::vec2 ColliderSize;
    bool Available = false;
};

// Has no position of its own, just the unit it belongs to. It too is filled by position.
struct SummonAppearance {
    int64_t UnitId = 0;
    int64_t OwnerId = 0;
    int32_t MasterServantId = 0;
    int32_t CreatureVisualKitId = 0;
};

// Who and what comes into the area, and leaves it.
struct UnitAppearMediator : NetworkMediator {
    Event<int64_t /*areaId*/, const CharacterAppearance&> NotifyCharacterAppear;
    Event<int64_t /*teleportId*/, const CharacterAppearance&> NotifyPlayerAppear;
    Event<int64_t /*areaId*/, const CreatureAppearance&> NotifyCreatureAppear;
    Event<int64_t /*areaId*/, const HarvestAppearance&> NotifyHarvestAppear;
    Event<int64_t /*areaId*/, const NpcAppearance&> NotifyNpcAppear;
    Event<int64_t /*areaId*/, const WarpPointAppearance&> NotifyWarpPointAppear;
    Event<int64_t /*areaId*/, const SummonAppearance&> NotifySummonAppear;
    // The caster may differ from the record's OwnerId, which is the skill's target.
    Event<int64_t /*casterUnitId*/, const SummonAppearance&> NotifySummonAppearFromSkillAction;
    Event<int64_t /*areaId*/, int64_t /*unitId*/> NotifySummonDisappear, NotifyUnitDisappear;
};

}
