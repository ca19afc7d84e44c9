/*
 * Tells of enchantments on units from their arrival to their removal. Adding, acting and removing
 * each carry an EnchantInstanceId, so a receiver can match a later effect or removal to the one
 * that was added. A unit that comes into view brings its whole list in a single message instead.
 */
#pragma once

#include <optional>
#include <vector>

#include "network/records/Battle.h"
#include "platform/core/Delegate.h"
#include "world/ecs/components/BattleValues.h"
#include "world/ecs/core/Sequencer.h"

namespace World {

struct EnchantCondition {
    enum Value {
        AddEnchant = 0,
        EnchantEffect = 1,
        RemoveEnchant = 2,
        AppearEnchant = 3,
        EmitEnchant = 4,
        EmitEnchantByHitEffect = 5,
    };
};

struct EnchantAddInfo {
    int64_t CasterUnitId = 0;
    Types::EnchantEffect EffectType{};
    int64_t EnchantInstanceId = 0;
    int64_t TargetUnitId = 0;
    // Either id may be absent, so test both before use; zero would count as a present value.
    std::optional<int32_t> MasterEnchantId;
    std::optional<int32_t> EnchantVisualKitId;
};

struct EnchantEffectInfo {
    int64_t EffectAmount = 0;
    Types::EnchantEffect EffectType{};
    int64_t EnchantInstanceId = 0;
    int64_t UnitId = 0;
};

struct EnchantRemoveInfo {
    Types::EnchantEffect EffectType{};
    int64_t EnchantInstanceId = 0;
    int64_t UnitId = 0;
    std::optional<int32_t> MasterEnchantId;
    std::optional<int32_t> EnchantVisualKitId;
};

// What a unit carries as it comes into view.
struct EnchantAppearInfo {
    int64_t UnitId = 0;
    std::vector<EnchantInfo> Enchants;
};

struct EnchantEmitInfo {
    int64_t CasterUnitId = 0;
    int64_t TargetUnitId = 0;
    // Travels with the message, so the receiver decides when it runs.
    Platform::Delegate<void()> EmitImmediatelyCallback;
};

struct EnchantHitEffectInfo {
    int64_t UnitId = 0;
    int64_t EnchantInstanceId = 0;
    int32_t EnchantVisualKitId = 0;
};

// Enchantments begin, act and end.
class EnchantEffectSequencer final : public Sequencer {
    void Setup() override;
};

}
