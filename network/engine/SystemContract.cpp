/*
 * Packs and reads the messages that keep a connection going. Each begins with a 32-bit function
 * id; on arrival that id decides which method of the connection is called, and an unknown one
 * throws.
 */
#include "network/engine/SystemContract.h"

#include "network/engine/Connection.h"

namespace ixengine::network::connection {

using foundation::CircularBuffer;

void ClientSystemContract::Ping(uint32_t time) {
    // Function id 4, request id 8 and time 4 make 16 bytes.
    CircularBuffer message(16);
    message.Push(uint32_t{FUNCTION_ID_Ping});
    message.Push(int64_t{-1});
    message.Push(time);
    Send(std::move(message));
}

void ClientSystemContract::Terminate() {
    CircularBuffer message(4);
    message.Push(uint32_t{FUNCTION_ID_Terminate});
    Send(std::move(message));
}

void ClientSystemContract::ReceiveSendDataMessage(channel::TransactionData& data) {
    const std::shared_ptr<Connection> connection = GetConnection();
    uint32_t function;
    data.Payload.Pop(function);
    switch (function) {
        case FUNCTION_ID_Ping_Response: {
            // All three fields must be there, 8 + 4 + 4 = 16 bytes after the function id, though
            // only the client's time is used. A shorter answer counts as a breach of the protocol.
            int64_t requestId;
            uint32_t clientTime, serverTime;
            try {
                data.Payload.Pop(requestId);
                data.Payload.Pop(clientTime);
                data.Payload.Pop(serverTime);
            } catch (const CircularBuffer::BufferUsedSizeTooShortException&) {
                throw IProtocolParseFailedException();
            }
            return connection->NotePing(clientTime);
        }
        case FUNCTION_ID_CompletePreparation:
            return connection->CompletePreparation();
        case FUNCTION_ID_Terminate:
            return connection->AskForEnd();
        default:
            throw UnknownProcedureCallException();
    }
}

}
