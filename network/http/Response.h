#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string_view>

#include "network/records/MessagePack.h"
#include "network/records/Schedules.h"
#include "platform/core/Enum.h"

namespace Network {

// How a call went, whatever the endpoint.
ENUM(ResponseResult, (Succeed, 0), (Failed, 1), (MaintenanceMode, 2), (ParseError, 3));

// Every endpoint can answer with these.
#define COMMON_ERRORS                                                                         \
    (None, 0), (FailedToGenerateId, 1), (InvalidRequestParameter, 2), (CharacterNotFound, 3), \
        (ChatServerRequestFailed, 4), (TransactionProcessing, 5)

bool IsGood(int64_t httpStatus);

struct IResponse {
    uint64_t RequestId = 0;
    int64_t HttpStatusCode = 0;  // 0 without an answer
    std::shared_ptr<Types::ResponseHeader> ResponseHeader;

    ResponseResult GetResult() const;
    // The result is the first of these that holds: a 503 is maintenance and has failed as well.
    bool Succeeded() const;
    bool IsMaintenanceMode() const;
    bool Failed() const;
};

// An answer is a map of a header and a body, in any order.
template <class Endpoint>
struct EndpointResponse : IResponse {
    using ResponseData = typename Endpoint::ResponseData;

    // None where the answer had no body: read it through Need, and its lists too.
    std::shared_ptr<ResponseData> Data;

    // None without a header, and for a number that the endpoint does not know.
    auto ErrorCode() const {
        using Error = typename Endpoint::Error;
        const auto error = ResponseHeader ? std::optional(Error(ResponseHeader->ErrorCode)) : std::nullopt;
        return error && int64_t(*error) == ResponseHeader->ErrorCode && Platform::IsKnown(*error)
                   ? error
                   : std::nullopt;
    }

    // Throws for what is no answer.
    static EndpointResponse Deserialize(std::string_view bytes) {
        EndpointResponse response;
        Types::MessagePackReader from(bytes);
        for (uint32_t left = from.Map(); left > 0; --left) {
            const std::string_view key = from.Text();
            if (key == "body") {
                Types::Unpack(from, response.Data);
            } else if (key == "header") {
                Types::Unpack(from, response.ResponseHeader);
            } else {
                from.Skip();
            }
        }
        return response;
    }
};

}
