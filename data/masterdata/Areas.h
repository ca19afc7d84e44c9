#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/masterdata/DataTable.h"
#include "platform/core/Bounds.h"

namespace Data {

using namespace Platform;

// How an area looks: its icon, its scenes and its layouts with their target points.
struct AreaTable : DataTable<AreaTable> {
    struct TargetPoint {
        int32_t Id = 0;
        Bounds3 Bounds;
        FIELDS(Id, Bounds);
    };

    struct Layout {
        int32_t Id = 0;
        std::vector<TargetPoint> TargetPoints;
        FIELDS(Id, TargetPoints);
    };

    struct Area {
        int32_t ID = 0;
        std::string IconPath;
        std::vector<std::string> ScenePaths;
        std::vector<Layout> Layouts;
        FIELDS(ID, IconPath, ScenePaths, Layouts);
    };

    std::vector<Area> items;
    FIELDS(items);

    // None when the area is missing, or that layout of it.
    const Layout* TryFind(int32_t areaId, int32_t layoutId) const {
        return FirstWith(FindOrDefault(areaId).Layouts, &Layout::Id, layoutId);
    }
};

// Pictures of areas. The client does not read them.
struct AreaImageTable : DataTable<AreaImageTable> {
    struct AreaImage {
        int32_t ID = 0;
        std::string AreaImageSpritePath;
        FIELDS(ID, AreaImageSpritePath);
    };

    std::vector<AreaImage> items;
    FIELDS(items);
};

// Areas with their game values: field, name, music, layouts, passives, conditions of entry.
struct ExcelAreaTable : DataTable<ExcelAreaTable> {
    struct Area {
        int32_t ID = 0;
        int32_t FieldId = 0;
        std::string Name;
        int32_t VisualKitId = 0;    // row of AreaTable
        int32_t MusicId = 0;        // row of MusicTrackTable
        int32_t BattleMusicId = 0;  // row of MusicTrackTable
        // Layouts of the area's row of AreaTable.
        int32_t LayoutId = 0;
        int32_t WarpLayoutId = 0;
        int32_t TargetLayoutId = 0;
        int32_t NpcLayoutId = 0;
        std::vector<int32_t> PlayerPassiveIds;
        std::vector<int32_t> CreaturePassiveIds;
        std::vector<int32_t> PreconditionQuestIds;
        int32_t CannotWarpMessage = 0;  // row of ExcelUiAreaTextTable; below 1 for none
        FIELDS(ID, FieldId, Name, VisualKitId, MusicId, BattleMusicId, LayoutId, WarpLayoutId, TargetLayoutId,
               NpcLayoutId, PlayerPassiveIds, CreaturePassiveIds, PreconditionQuestIds, CannotWarpMessage);
    };

    std::vector<Area> items;
    FIELDS(items);
};

// Fields, to which areas belong, and the capacities of their channels.
struct ExcelFieldTable : DataTable<ExcelFieldTable> {
    struct Field {
        int32_t ID = 0;
        std::string Name;
        int32_t MissionGroupId = 0;
        int32_t ScaleOutCapacity = 0;
        int32_t SystemCapacity = 0;
        int32_t MinimumAmountOfChannel = 0;
        int32_t NumberOfSteps = 0;
        FIELDS(ID, Name, MissionGroupId, ScaleOutCapacity, SystemCapacity, MinimumAmountOfChannel,
               NumberOfSteps);
    };

    std::vector<Field> items;
    FIELDS(items);
};

// Pictures of the loading screen, with their chances.
struct LoadingScreenTable : DataTable<LoadingScreenTable> {
    struct LoadingScreen {
        int32_t ID = 0;
        std::string BackgroundPath;
        // A running total: a picture is drawn with a number from 0 up to, not including, the last one.
        int32_t Rate = 0;
        FIELDS(ID, BackgroundPath, Rate);
    };

    std::vector<LoadingScreen> items;
    FIELDS(items);
};

// Story scenes (skits): the stage and the timeline of each.
struct NarrativeTable : DataTable<NarrativeTable> {
    struct Narrative {
        int32_t ID = 0;
        std::string StageTemplatePath;
        std::string TimelineAssetPath;
        FIELDS(ID, StageTemplatePath, TimelineAssetPath);
    };

    std::vector<Narrative> items;
    FIELDS(items);
};

}
