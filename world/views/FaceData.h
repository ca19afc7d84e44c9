#pragma once

#include "platform/drawing/pictures/Texture.h"
#include "platform/scene/DataAsset.h"
#include "world/views/ViewTypes.h"

namespace World {

// One look of an eye or a mouth, for every race.
class FaceDecalData : public DataAsset {
  public:
    struct Decal {
        Types::Race Race{};
        Asset<Platform::Texture> Texture;
        FIELDS(Race, Texture);
    };

    std::vector<Decal> Decals;
    FIELDS(Decals);
};

// That of the race, else the last one for all races, else none.
std::shared_ptr<Texture> GetTexture(const Asset<FaceDecalData>& data, Types::Race race);

// What is left out stays as it was.
struct FaceDecals {
    Asset<FaceDecalData> LeftEye, RightEye, Mouth;
    FIELDS(LeftEye, RightEye, Mouth);
};

class FaceExpressionData : public DataAsset, public FaceDecals {};

class FaceAnimationData : public DataAsset {
  public:
    static constexpr float FrameDuration = 1.0f / 30;

    struct Frame : FaceDecals {
        // In FrameDurations.
        int32_t Duration = 0;
        FIELDS_AFTER(FaceDecals, Duration);
    };

    std::vector<Frame> Frames;
    FIELDS(Frames);
};

}
