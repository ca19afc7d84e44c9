#pragma once

#include <optional>

#include "app/session/ErrorHandler.h"
#include "data/masterdata/Creatures.h"
#include "data/masterdata/MasterDataTable.h"

namespace World {

// These report a row that is missing.
inline const Data::CreatureInfoTable::CreatureInfo* FindCreatureVisual(int32_t visualKitId) {
    const auto* const visual = Data::Master().CreatureInfoTable->Find(visualKitId);
    if (!visual) App::ErrorHandler::AddDevError("Missing CreatureVisualKitId {0}", {visualKitId});
    return visual;
}

// The width, height and depth that its shadow and its collider take.
inline std::optional<glm::vec3> FindCreatureSize(int32_t masterCreatureId) {
    const auto* const creature = Data::Master().CreatureTable->Find(masterCreatureId);
    if (creature)
        return glm::clamp(glm::vec3(creature->ScaleX, creature->ScaleY, creature->ScaleZ), 1.f, 10.f);
    App::ErrorHandler::AddDevError("Missing CreatureMasterId {0}", {masterCreatureId});
    return {};
}

}
