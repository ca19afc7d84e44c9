#include "network/http/Response.h"

namespace Network {

Result IResponse::GetResult() const {
    const bool good = HttpStatusCode >= 200 && HttpStatusCode < 300;
    if (good && ResponseHeader && ResponseHeader->ErrorCode == 0) return Result::Succeed;
    if (HttpStatusCode >= 500 && HttpStatusCode < 600) return Result::MaintenanceMode;
    if (ResponseHeader && ResponseHeader->Maintenance) return Result::MaintenanceMode;
    return good && !ResponseHeader ? Result::ParseError : Result::Failed;
}

}
