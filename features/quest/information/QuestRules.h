#pragma once

#include "features/quest/QuestUtility.h"

// A quest's rules and conditions in words.
namespace Tovanel::UI::QuestRules {

std::string TimeLimitText(int32_t seconds, bool isUnderWay);
std::string ContinueText(const QuestRow& quest, int32_t usedCount);
// None where its job has no row.
std::optional<std::string> Describe(
    const Data::QuestAcceptanceConditionTargetTable::QuestAcceptanceConditionTarget& target);

struct Block {
    std::string Caption;
    std::vector<std::string> Lines;
    bool operator==(const Block&) const = default;
};
// Who may take it and what it costs, then the remarks.
std::vector<Block> SpecialRules(const QuestRow& quest);

}
