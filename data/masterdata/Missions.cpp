/*
 * Finds what the guide says for a trigger, and the mission groups whose reset date has come. Both
 * mention lookups narrow the rows by trigger kind, then compare quests. The reset lookup is const,
 * yet it changes the shared save data.
 */
#include "data/masterdata/Missions.h"

#include <algorithm>

#include "data/masterdata/EventScheduleExtensions.h"
#include "data/masterdata/ScheduleUtility.h"
#include "data/savedata/MissionSaveData.h"
#include "data/savedata/SaveDataManager.h"
#include "platform/frame/Clock.h"

namespace Data {

using Types::MentionTriggerKind;

const MentionTable::Mention* MentionTable::TryFind(int32_t masterQuestId, MentionTriggerKind triggerKind,
                                                   int32_t targetId) const {
    // These have no target.
    if (triggerKind >= MentionTriggerKind::QuestStart && triggerKind <= MentionTriggerKind::Revive)
        targetId = IgnoreTargetId;
    for (const Mention& mention : _ofTrigger.All(items, triggerKind)) {
        const bool isForQuest =
            mention.MasterQuestId == masterQuestId || mention.MasterQuestId <= IgnoreQuestId;
        // A row with target 0 or less fits any target. When the asked target was set to 0 above, a
        // row for target 7 no longer fits.
        const bool isForTarget = mention.TargetId == targetId || mention.TargetId <= IgnoreTargetId;
        if (isForQuest && isForTarget) return &mention;
    }
    return nullptr;
}

std::vector<const MentionTable::Mention*> MentionTable::TryFind(int32_t masterQuestId,
                                                                MentionTriggerKind triggerKind) const {
    std::vector<const Mention*> found;
    for (const Mention& mention : _ofTrigger.All(items, triggerKind)) {
        // A row for any quest is left out here, unless quest 0 itself is asked for.
        if (mention.MasterQuestId == masterQuestId) found.push_back(&mention);
    }
    return found;
}

std::vector<int64_t> ExcelMissionResetScheduleTable::TryFindMissionResetNow() const {
    SaveDataManager& saved = SaveDataManager::Get();
    // Must come before TryGet, whose result is used unchecked.
    saved.Load<MissionSaveData>();
    MissionSaveData& missions = *saved.TryGet<MissionSaveData>();

    const Platform::CalendarTime now = EventScheduleExtensions::CurrentDateTime();
    const int64_t nowTicks = Platform::Clock::ToTicks(Platform::Clock::FromCalendar(now));
    std::vector<int64_t> groups;
    for (const MissionResetSchedule& reset : items) {
        // Past dates pass as well; a time after the start of today waits until tomorrow.
        if (ScheduleUtility::TickTimeToDateTime(reset.ResetDate) > ScheduleUtility::StartOfDay(now)) continue;
        // Several due rows of one group count once.
        if (std::ranges::count(groups, reset.MissionGroupId)) continue;
        groups.push_back(reset.MissionGroupId);
        missions.SetMissionResetGroupId(reset.MissionGroupId, nowTicks);
    }
    return groups;
}

}
