#pragma once

#include <algorithm>
#include <memory>
#include <utility>
#include <vector>

#include "network/engine/TransactionData.h"

namespace ixengine::network::channel {

// A stage that changes data on its way out, and changes it back on the way in. With false it goes no further.
class ICheckpoint {
  public:
    virtual ~ICheckpoint() = default;
    virtual bool TransferForward(TransactionData& data) = 0;
    virtual bool TransferBackward(TransactionData& data) = 0;
};

// Stages one behind the other. What one of them throws comes out.
class Channel {
  public:
    // Answers its place.
    int32_t AddCheckPoint(std::unique_ptr<ICheckpoint> checkPoint) {
        _checkPoints.push_back(std::move(checkPoint));
        return static_cast<int32_t>(_checkPoints.size()) - 1;
    }

    // False where a stage has kept it.
    bool ExecuteForward(TransactionData& data) {
        return std::ranges::all_of(_checkPoints, [&](auto& stage) { return stage->TransferForward(data); });
    }
    bool ExecuteBackward(TransactionData& data) {
        return std::all_of(_checkPoints.rbegin(), _checkPoints.rend(),
                           [&](auto& stage) { return stage->TransferBackward(data); });
    }

  private:
    std::vector<std::unique_ptr<ICheckpoint>> _checkPoints;
};

// Gives a connection its stages.
class IChannelFactory {
  public:
    // Those of single messages.
    virtual Channel CreateSerializer() const = 0;
    // Those of whole batches, on the worker. Together they may not make one longer than the compressor may.
    virtual Channel CreateTransporter() const = 0;

  protected:
    ~IChannelFactory() = default;
};

// What the game's servers speak: messages as they are, batches through the compressor.
class DefaultChannelFactory : public IChannelFactory {
  public:
    Channel CreateSerializer() const override { return {}; }
    Channel CreateTransporter() const override;
};

}
