#pragma once

#include <optional>

namespace World {

// How a docker looks from the camera.
struct DockerScale {
    struct Size {
        float Scale, UpperY, LowerY;
    };

    bool IsEnabled = true;
    float Alpha = 1;
    // None close to the camera, where it fades and keeps the size that it has.
    std::optional<Size> NewSize;

    // The depth is in steps of DepthUnit; the angle is in degrees.
    static DockerScale At(float depth, float fieldOfView);

    // In metres. The camera follows the player at a depth of 20, where the scale is about one.
    static constexpr float DepthUnit = 0.48f;
};

}
