/*
 * Small helpers for the quest map: they enclose points in a rectangle, count a map's quests and
 * write a rate as text.
 */
#include "features/quest/map/QuestMapUtility.h"

#include "data/masterdata/MasterDataTable.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"

namespace Tovanel::UI::QuestMapUtility {

Rect CalcurateBounds(std::span<const glm::vec2> points) {
    if (points.empty()) return {};
    // Both corners start at a real point, so zero is included only if the points reach it.
    glm::vec2 min = points.front(), max = min;
    for (const glm::vec2& point : points) {
        min = glm::min(min, point);
        max = glm::max(max, point);
    }
    return Rect::Between(min, max);
}

int32_t GetQuestCount(int32_t questMapId) {
    const QuestMapLayout* const layout = Data::Master().QuestMapLayoutTable->Find(questMapId);
    if (!layout) {
        Log::Error(Format("Error : Don't Found questMapLayoutData from masterQuestGroupId<{0}>", questMapId));
        return 0;
    }
    int32_t count = 0;
    // A general node is left out even when it carries a quest id.
    for (const auto& group : layout->Groups)
        for (const auto& node : group.Nodes)
            count += !IsEmptyQuest(node.QuestId) && node.NodeKind != QuestMapNodeKind::General;
    return count;
}

// The cast cuts the fraction off: 0.699 reads 69%.
std::string AchievementText(float rate) {
    // Seven of ten are a hair less than 0.7.
    return Format("{0}%", int32_t(rate * 100 + 1e-3f));
}

}
