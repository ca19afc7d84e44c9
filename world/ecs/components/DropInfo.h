/*
 * Holds what a defeated creature leaves, items in one record and experience in the other, each
 * with the creature's unit id, its master id and a position. An item can turn itself into the
 * event that tells of its consumption.
 */
#pragma once

#include <cstdint>
#include <glm/vec3.hpp>
#include <optional>
#include <vector>

#include "data/events/GameEvents.h"
#include "network/records/Drops.h"

namespace World {

// The items that a defeated creature leaves.
struct TreasureDropInfo {
    struct DropItemInfo {
        int32_t MasterItemId = 0;
        std::optional<int64_t> OverwriteDropIconId;
        int32_t TreasureBoxVisualKitId = 0;
        Types::ItemCategory ItemCategory{};
        int64_t DropAmount = 0;
        int64_t AvailableAmount = 0;
        bool IsLevelUp = false;
        bool IsNew = false;

        Tovanel::Events::ConsumeDropItemCompleteEvent ToConsumeDropItemCompleteEvent() const {
            // Filled by position: the two flags, or the two amounts, could be swapped without a
            // compile error.
            return {IsLevelUp, IsNew, DropAmount, AvailableAmount, ItemCategory, MasterItemId};
        }
    };

    int64_t CreatureUnitId = 0;
    glm::vec3 Position{0};
    int32_t MasterCreatureId = 0;
    std::vector<DropItemInfo> DropItemInfos;
};

// The experience that it leaves.
struct ExpDropInfo {
    int64_t CreatureUnitId = 0;
    glm::vec3 Position{0};
    int32_t MasterCreatureId = 0;
    std::vector<Types::GmclDropExperience> DropExps;
};

}
