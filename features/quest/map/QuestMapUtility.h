#pragma once

#include <span>

#include "data/masterdata/QuestMaps.h"
#include "platform/core/Rect.h"

// Places on a quest map are in its own units, with y upwards.
namespace Tovanel::UI {

using namespace Platform;
using QuestMapLayout = Data::QuestMapLayoutTable::QuestMapLayout;
using QuestMapNodeKind = Data::QuestMapLayoutTable::NodeKind;
using QuestMapRouteKind = Data::QuestMapLayoutTable::RouteKind;

namespace QuestMapUtility {

// Between neighbouring cells of the grid.
inline const glm::vec2 QuestMapNodeDistance{4.2f, 4.5f};
// What a unit of the map is in the templates of its nodes.
inline constexpr float ResizeSymbol = 100;

inline bool IsValidIconId(int32_t iconId) { return iconId >= 0; }
inline bool IsEmptyQuest(int32_t masterQuestId) { return masterQuestId < 0; }
// No points give the origin.
Rect CalcurateBounds(std::span<const glm::vec2> points);
// The nodes of that map that hold a quest.
int32_t GetQuestCount(int32_t questMapId);
// The whole percents that are reached.
std::string AchievementText(float rate);

}

}
