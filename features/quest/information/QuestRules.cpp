/*
 * Puts a quest's limits, conditions and remarks into words taken from the quest texts. The time
 * and continue texts are single strings. SpecialRules gathers captioned blocks in display order,
 * using Describe for each acceptance target, then adds the cost and finally the remarks.
 */
#include "features/quest/information/QuestRules.h"

#include "data/masterdata/Jobs.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/MasterIdUtility.h"
#include "platform/core/Log.h"

namespace Tovanel::UI::QuestRules {

namespace {

using QuestUtility::Text;
using Reason = Types::QuestAcceptanceConditionReason;

constexpr int32_t NothingTextId = 2, JobTextId = 30010002, JobLevelTextId = 30010004, CostTextId = 30010005,
                  TimeLimitTextId = 60030001, ContinueTextId = 60030002, NoLimitTextId = 60030003,
                  MinutesTextId = 60030005, HoursTextId = 60030006, TimeLeftTextId = 60030007,
                  NoConditionTextId = 60040001, AnyTextId = 30000004, ConditionCaptionId = 60040100,
                  RemarksCaptionId = 60040400;

}

// 5400 seconds give 1 hour and 30 minutes; 3599 give 59 minutes with no hours part. Leftover
// seconds are dropped.
std::string TimeLimitText(int32_t seconds, bool isUnderWay) {
    const std::string hours = seconds >= 3600 ? Text(HoursTextId, seconds / 3600) : "";
    return Text(isUnderWay ? TimeLeftTextId : TimeLimitTextId,
                hours + Text(MinutesTextId, seconds / 60 % 60));
}

// A negative count means no limit. Otherwise the uses are subtracted: 3 allowed and 1 used leaves
// 2.
std::string ContinueText(const QuestRow& quest, int32_t usedCount) {
    const int32_t allowed = quest.QuestContinueCount;
    return Text(ContinueTextId, allowed < 0 ? Text(NoLimitTextId) : std::to_string(allowed - usedCount));
}

std::optional<std::string> Describe(
    const Data::QuestAcceptanceConditionTargetTable::QuestAcceptanceConditionTarget& target) {
    // A written description wins. Only the two job reasons can be worded from data; for others the
    // description is returned even if empty.
    if (!target.Description.empty() || (target.Reason != Reason::Job && target.Reason != Reason::JobLevel))
        return target.Description;
    const auto* const job = Data::Master().JobTable->Find(target.TargetId);
    if (!job) {
        Data::MasterIdUtility::LogMissing("ジョブデータ", target.TargetId, "Job");
        return std::nullopt;
    }
    return Text(target.Reason == Reason::Job ? JobTextId : JobLevelTextId, job->Name,
                target.NecessaryProgress);
}

std::vector<Block> SpecialRules(const QuestRow& quest) {
    const std::string caption = Text(ConditionCaptionId);
    std::vector<Block> blocks;
    if (const auto* condition =
            Data::Master().QuestAcceptanceConditionTable->TryFindQuestAcceptanceCondition(quest.ID)) {
        const bool isAnyEnough = condition->Operator == Types::QuestAcceptanceConditionOperator::Or;
        if (isAnyEnough) blocks.push_back({caption, {Text(AnyTextId)}});
        for (const auto& target :
             Data::Master().QuestAcceptanceConditionTargetTable->TryFindQuestAcceptanceConditionTargets(
                 condition->ID)) {
            // With Or, all targets join the block opened above, so three targets make one block of
            // four lines. Otherwise each opens its own, which gives back() a block to write to.
            if (!isAnyEnough) blocks.push_back({caption, {}});
            blocks.back().Lines.push_back(Describe(target).value_or(""));
        }
    }
    if (const std::optional<ItemValue> payment = QuestUtility::AcceptanceItem(quest)) {
        blocks.push_back(
            {caption,
             {Text(CostTextId, UiItem::ToName(payment->Category, payment->Id), quest.QuestAcceptanceCost)}});
    }
    // Has to come before the remarks are added, since afterwards the list is never empty.
    if (blocks.empty()) blocks.push_back({caption, {Text(NoConditionTextId)}});
    blocks.push_back(
        {Text(RemarksCaptionId), {quest.QuestRemarks.empty() ? Text(NothingTextId) : quest.QuestRemarks}});
    return blocks;
}

}
