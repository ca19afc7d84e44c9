#pragma once

#include <cstdint>
#include <utility>

#include "network/engine/CircularBuffer.h"

namespace ixengine::network::channel {

// One message on its way, and the contract that it belongs to at either end.
struct TransactionData {
    TransactionData(uint32_t contractId, foundation::CircularBuffer payload)
        : ContractId(contractId), Payload(std::move(payload)) {}

    uint32_t ContractId;
    foundation::CircularBuffer Payload;
};

}
