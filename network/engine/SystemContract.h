#pragma once

#include <cstdint>

#include "network/engine/Contract.h"

namespace ixengine::network::connection {

// What keeps every connection going:
//
//   Ping                  to the server   i64 request id, always -1; u32 client time
//   Ping_Response         to the client   i64 request id, u32 client time, u32 server time
//   CompletePreparation   to the client   from now on messages may be sent
//   Terminate             both ways       the link is about to be closed
class ClientSystemContract : public Contract {
  public:
    static constexpr uint32_t ContractId = 0xCEE114BD;
    enum FunctionId : uint32_t {
        FUNCTION_ID_Ping = 0x9A0A9F38,
        FUNCTION_ID_Ping_Response = 0x92098231,
        FUNCTION_ID_Terminate = 0x4F8A9E4F,
        FUNCTION_ID_CompletePreparation = 0xFCD10D5D,
    };

    ClientSystemContract() : Contract(ContractId) {}

    // The time comes back with the answer.
    void Ping(uint32_t time);
    void Terminate();

    void ReceiveSendDataMessage(channel::TransactionData& data) override;
};

}
