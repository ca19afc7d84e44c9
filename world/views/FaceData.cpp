/*
 * Defines the face data assets and finds a decal's texture for a race, giving null without data or
 * a row.
 */
#include "world/views/FaceData.h"

namespace World {

DATA_ASSET(FaceDecalData);
DATA_ASSET(FaceExpressionData);
DATA_ASSET(FaceAnimationData);

std::shared_ptr<Texture> GetTexture(const Asset<FaceDecalData>& data, Types::Race race) {
    const FaceDecalData::Decal* const decal = data ? Data::ForRace(data->Decals, race) : nullptr;
    return decal ? decal->Texture.Shared() : nullptr;
}

}
