/*
 * Describes how the things shown over a unit are laid out and styled. One table has a row of
 * positions for the widgets, the other a row with the size and colour of the name. The two are
 * separate tables with IDs of their own, and neither refers to the other here.
 */
#pragma once

#include <cstdint>
#include <glm/vec3.hpp>
#include <vector>

#include "data/masterdata/DataTable.h"
#include "platform/core/Color.h"
#include "platform/core/Enum.h"

namespace Data {

// The numbers are written out, so a new colour needs a number of its own and the existing ones
// should keep theirs.
ENUM(UnitNameColor, (Default, 0), (Creature_Normal, 1), (Creature_Champion, 2), (Creature_Rare, 3),
     (Creature_Unique, 4));

// Where the widgets float over a unit.
struct HeadUpDisplayStyleTable : DataTable<HeadUpDisplayStyleTable> {
    // A record within HUDStyle and without an ID; it is reached only through the style that
    // contains it.
    struct HitNoticeHUDStyle {
        glm::vec3 LeftSidePosition;
        glm::vec3 RightSidePosition;
        glm::vec3 Scale;
        FIELDS(LeftSidePosition, RightSidePosition, Scale);
    };

    struct HUDStyle {
        int32_t ID = 0;
        glm::vec3 AnimaGaugePosition;
        glm::vec3 BattleRecruitPosition;
        glm::vec3 ChatBalloonPosition;
        glm::vec3 ExpGaugePosition;
        glm::vec3 HarvestBalloonPosition;
        glm::vec3 HealthBarPosition;
        HitNoticeHUDStyle HitNotice;
        glm::vec3 NamePosition;
        glm::vec3 SkillBalloonPosition;
        glm::vec3 SkirmishCapacityPosition;
        glm::vec3 TargetCursorPosition;
        glm::vec3 XMarkCursorPosition;
        FIELDS(ID, AnimaGaugePosition, BattleRecruitPosition, ChatBalloonPosition, ExpGaugePosition,
               HarvestBalloonPosition, HealthBarPosition, HitNotice, NamePosition, SkillBalloonPosition,
               SkirmishCapacityPosition, TargetCursorPosition, XMarkCursorPosition);
    };

    std::vector<HUDStyle> items;
    FIELDS(items);
};

// Size and colour of the name over a unit.
struct UnitNameStyleTable : DataTable<UnitNameStyleTable> {
    struct UnitNameStyle {
        int32_t ID = 0;
        // A row made without a size gets 24, not 0.
        int32_t FontSize = 24;
        // A choice from UnitNameColor, not a colour value; it starts as Default.
        UnitNameColor FontColor{};
        FIELDS(ID, FontSize, FontColor);
    };

    std::vector<UnitNameStyle> items;
    FIELDS(items);
};

}
