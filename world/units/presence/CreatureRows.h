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

// The width, height and depth of its body, its shadow and its collider.
inline glm::vec3 SizeOf(const Data::ExcelCreatureTable::Creature& row) {
    return glm::clamp(glm::vec3(row.ScaleX, row.ScaleY, row.ScaleZ), 1.f, 10.f);
}

inline std::optional<glm::vec3> FindCreatureSize(int32_t masterCreatureId) {
    if (const auto* const creature = Data::Master().CreatureTable->Find(masterCreatureId))
        return SizeOf(*creature);
    App::ErrorHandler::AddDevError("Missing CreatureMasterId {0}", {masterCreatureId});
    return {};
}

}
