#pragma once

#include <cstdint>
#include <optional>

#include "network/records/Drops.h"

namespace World {

// A harvesting tool. Its durability comes back by the server's clock, without the server saying so.
class HarvestToolInformation {
  public:
    HarvestToolInformation(int32_t masterHarvestToolId, const Types::GmclCollectTool& status);

    // Another tool's record changes nothing.
    void UpdateHarvestToolStatus(int32_t masterHarvestToolId, const Types::GmclCollectTool& status);

    int32_t Durability() const;
    bool IsMaxDurability() const { return Durability() >= MaxDurability; }
    float CurrentDurabilityRate() const;
    // How often it has recovered since the server last told.
    int64_t RecoveryCount() const;
    std::optional<int64_t> NextRecoveredAt() const;

    std::optional<int64_t> LastUsedAt() const { return _status.LastUsedAt; }
    std::optional<int64_t> LastRecoveredAt() const { return _status.LastRecoveredAt; }
    std::optional<int64_t> RecoverInterval() const { return _status.RecoverInterval; }
    std::optional<int64_t> RecoverAmount() const { return _status.RecoverAmount; }

    int32_t MasterHarvestToolId;
    int32_t VisualKitId = 0;
    Types::CollectMethod Method{};
    int32_t MaxDurability = 0;

  private:
    Types::GmclCollectTool _status;
};

}
