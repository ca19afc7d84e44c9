/*
 * Hands on results that touch guild coins, with a step that says which kind has come. All kinds
 * share one record of optionals, so a receiver goes by the step first and then reads the matching
 * field.
 */
#pragma once

#include <optional>

#include "network/records/Gachas.h"
#include "network/records/Obtained.h"
#include "network/records/Quests.h"
#include "world/ecs/core/Sequencer.h"

namespace World {

struct GuildCoinBagStep {
    enum Value {
        QuestAcceptanceResourceResultUpdate = 0,
        QuestContinueResourceResultUpdate = 1,
        MissionReward = 2
    };
};

// Holds only what the condition names.
struct GuildCoinBagUpdateInformation {
    // An empty optional means no such result came, not a cost of zero.
    std::optional<Types::QuestAcceptanceResourceResult> QuestAcceptanceResourceResult;
    std::optional<Types::QuestContinueResourceResult> QuestContinueResourceResult;
    std::optional<Types::GachaConsumedItem> GachaConsumedItem;
    std::optional<Types::ObtainedGuildCoin> ObtainedGuildCoin;
};

// A quest has cost guild coins.
class GuildCoinBagSequencer final : public Sequencer {
    void Setup() override;
};

}
