/*
 * Sorts an answer into one result from its HTTP status and its header; the body plays no part.
 */
#include "network/http/Response.h"

namespace Network {

bool IsGood(int64_t httpStatus) { return httpStatus >= 200 && httpStatus < 300; }

ResponseResult IResponse::GetResult() const {
    if (Succeeded()) return ResponseResult::Succeed;
    if (IsMaintenanceMode()) return ResponseResult::MaintenanceMode;
    // What is left for ParseError is a good status without a header, such as a 200 whose bytes
    // could not be read.
    return Failed() ? ResponseResult::Failed : ResponseResult::ParseError;
}

bool IResponse::Succeeded() const {
    return IsGood(HttpStatusCode) && ResponseHeader && ResponseHeader->ErrorCode == 0;
}

bool IResponse::IsMaintenanceMode() const {
    return (HttpStatusCode >= 500 && HttpStatusCode < 600) || (ResponseHeader && ResponseHeader->Maintenance);
}

bool IResponse::Failed() const {
    return !IsGood(HttpStatusCode) || (ResponseHeader && ResponseHeader->ErrorCode != 0);
}

}
