#pragma once

#include <optional>

#include "world/views/ViewTypes.h"

namespace Platform {
class PropertyBlock;
class Texture;
}

namespace World {

// A body that crumbles away along a pattern.
struct Dissolve {
    std::shared_ptr<Platform::Texture> Texture;
    float Scale = 1;
    Platform::Color Color{};
    float Cutoff = 0;
    float Speed = 1;

    // The body begins to crumble now.
    void WriteTo(PropertyBlock& block) const;
};

// The look that a unit shares with its weapon and accessories. What was never set is left to the materials.
struct MaterialProperties {
    struct OutlineLook {
        Platform::Color Color;
        float Thickness;
    };

    std::optional<OutlineLook> Outline;
    std::optional<Color> HitColor;
    std::optional<World::Dissolve> Dissolve;
    std::optional<float> DitherAlpha;
    Color EyeColor0{}, EyeColor1{}, HairColor0{}, HairColor1{}, SkinColor0{}, SkinColor1{};
    std::shared_ptr<Texture> LeftEyeTex, RightEyeTex, MouthTex;

    // In place of all that the block held.
    void WriteTo(PropertyBlock& block) const;
};

}
