/*
 * Hands on quest and gacha results that touch tickets, under a step that says which quest result
 * has come. The results are optionals in one record, so a receiver tests a field before reading
 * it.
 */
#pragma once

#include <optional>

#include "network/records/Gachas.h"
#include "network/records/Quests.h"
#include "world/ecs/core/Sequencer.h"

namespace World {

struct TicketBagStep {
    enum Value { QuestAcceptanceResourceResultUpdate = 0, QuestContinueResourceResultUpdate = 1 };
};

// Holds only what the condition names.
struct TicketBagUpdateInformation {
    std::optional<Types::QuestAcceptanceResourceResult> questAcceptanceResourceResult;
    std::optional<Types::QuestContinueResourceResult> questContinueResourceResult;
    std::optional<Types::GachaConsumedItem> gachaConsumedItem;
};

// A quest has cost tickets.
class TicketBagSequencer final : public Sequencer {
    void Setup() override;
};

}
