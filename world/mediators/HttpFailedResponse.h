#pragma once

#include "network/http/Response.h"
#include "platform/core/Delegate.h"

namespace World {

// The server has refused an HTTP request; the error is one of that request's own.
template <class Error>
using HttpFailedResponse = Platform::Delegate<void(Network::ResponseResult result, Error error)>;

}
