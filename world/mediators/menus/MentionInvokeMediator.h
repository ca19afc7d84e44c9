#pragma once

#include <cstdint>

#include "world/mediators/Mediator.h"

namespace World {

// Lets a menu have a line of guidance spoken.
struct MentionInvokeMediator : UIMediator {
    // False while another one shows, and for an unknown id.
    Request<bool(int32_t id)> RequestMentionInvokeShowHandler;
};

}
