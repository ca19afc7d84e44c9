#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "network/engine/CircularBuffer.h"

namespace ixengine::network::channel {

// One message on its way, and the contract that it belongs to at either end.
struct TransactionData {
    TransactionData(uint32_t contractId, foundation::CircularBuffer payload)
        : ContractId(contractId), Payload(std::move(payload)) {}

    TransactionData Clone() const {
        TransactionData copy(ContractId, Payload.Clone());
        copy.ForceSend = ForceSend;
        copy.Encryption = Encryption;
        copy.SendTargets = SendTargets;
        return copy;
    }

    uint32_t ContractId;
    // Ends its batch, however short that is.
    bool ForceSend = false;
    // For a stage that enciphers; the usual ones don't.
    bool Encryption = false;
    foundation::CircularBuffer Payload;
    // Task ids of connections of the same service. Without any it leaves by the one that it is given to.
    std::vector<int32_t> SendTargets;
};

}
