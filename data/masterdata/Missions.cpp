#include "data/masterdata/Missions.h"

namespace Data {

using Types::MentionTriggerKind;

const MentionTable::Mention* MentionTable::TryFind(int32_t masterQuestId, MentionTriggerKind triggerKind,
                                                   int32_t targetId) const {
    // These have no target.
    if (triggerKind >= MentionTriggerKind::QuestStart && triggerKind <= MentionTriggerKind::Revive)
        targetId = 0;
    for (const Mention& mention : _ofTrigger.All(items, triggerKind)) {
        const bool isForQuest = mention.MasterQuestId == masterQuestId || mention.MasterQuestId <= 0;
        const bool isForTarget = mention.TargetId == targetId || mention.TargetId < 1;
        if (isForQuest && isForTarget) return &mention;
    }
    return nullptr;
}

std::vector<const MentionTable::Mention*> MentionTable::TryFind(int32_t masterQuestId,
                                                                MentionTriggerKind triggerKind) const {
    std::vector<const Mention*> found;
    for (const Mention& mention : _ofTrigger.All(items, triggerKind)) {
        if (mention.MasterQuestId == masterQuestId) found.push_back(&mention);
    }
    return found;
}

}
