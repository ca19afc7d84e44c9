#pragma once

#include <cstdint>

namespace Platform {

enum class Blend : uint8_t { None, Alpha, Add, Multiply };
enum class Cull : uint8_t { None, Back, Front };

// How one pass of a shader meets what is drawn already.
struct PassState {
    Blend Blending = Blend::None;
    Cull Culling = Cull::Back;
    bool DepthTest = true;
    bool DepthWrite = true;
    // Shows only where something stands in front.
    bool Behind = false;

    friend bool operator==(const PassState&, const PassState&) = default;
};

}
