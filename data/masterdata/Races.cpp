/*
 * Lists the model paths of the face or hair parts that a geoset mask selects; both GetPaths pair
 * each part with its path and leave the choice to PathsOf.
 */
#include "data/masterdata/Races.h"

#include <initializer_list>
#include <utility>

namespace Data {

namespace {

using Part = std::pair<Geosets, const std::string&>;

// A Part refers to the path in the row without copying it, so the list must not outlive the call.
// The result follows the order of the list.
std::vector<std::string> PathsOf(Geosets mask, std::initializer_list<Part> parts) {
    std::vector<std::string> paths;
    for (const auto& [part, path] : parts) {
        // A part without a model has an empty path and is skipped: a mask with ears and eyes gives
        // one path if only the eyes have one.
        if (Contains(mask, part) && !path.empty()) paths.push_back(path);
    }
    return paths;
}

}

std::vector<std::string> FaceShapeTable::FaceShape::GetPaths(Geosets geosetMask) const {
    // The decals are missing here on purpose of the split: EyesDecal and MouthDecal answer for
    // them.
    return PathsOf(geosetMask, {{Geosets::Face_Ears, EarsAssetPath},
                                {Geosets::Face_Eyes, EyesAssetPath},
                                {Geosets::Face_Mouth, MouthAssetPath},
                                {Geosets::Face_Neck, NeckAssetPath}});
}

std::vector<std::string> HairShapeTable::HairShape::GetPaths(Geosets geosetMask) const {
    return PathsOf(geosetMask, {{Geosets::Hair_Front, FrontAssetPath},
                                {Geosets::Hair_Top, TopAssetPath},
                                {Geosets::Hair_Under, UnderAssetPath},
                                {Geosets::Hair_Nape, NapeAssetPath},
                                {Geosets::Hair_Aho, AhoAssetPath},
                                {Geosets::Hair_Ponytail, PonytailAssetPath},
                                {Geosets::Hair_Long, LongAssetPath},
                                {Geosets::Hair_Sides, SidesAssetPath},
                                {Geosets::Hair_Tails, TailsAssetPath}});
}

}
