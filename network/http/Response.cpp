#include "network/http/Response.h"

namespace Network {

ResponseResult IResponse::GetResult() const {
    const bool good = HttpStatusCode >= 200 && HttpStatusCode < 300;
    if (good && ResponseHeader && ResponseHeader->ErrorCode == 0) return ResponseResult::Succeed;
    if (HttpStatusCode >= 500 && HttpStatusCode < 600) return ResponseResult::MaintenanceMode;
    if (ResponseHeader && ResponseHeader->Maintenance) return ResponseResult::MaintenanceMode;
    return good && !ResponseHeader ? ResponseResult::ParseError : ResponseResult::Failed;
}

}
