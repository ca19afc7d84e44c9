#pragma once

#include "platform/core/Request.h"

namespace App {

// Whether a story scene holds the screen. Its player answers.
struct SkitStatus {
    static bool IsPlaying() { return RequestIsPlaying().value_or(false); }
    static inline Platform::Request<bool()> RequestIsPlaying;
};

}
