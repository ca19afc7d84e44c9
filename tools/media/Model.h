#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Result.h"
#include "platform/system/BundleFile.h"

namespace Media {

// What a model file (binary glTF 2.0) holds: ADDRESS/NAME.mesh, .clip, .material and .png. The address itself
// is the template that puts them together; its bones and meshes keep their names.
//
// The extras of a material are what the game's own have, with pictures by their names:
//     { "shader": "Tovanel/Unit Eyes", "values": { "_EyeColor": [0, 1, 0, 1] },
//       "textures": { "_LeftEyeTex": "Open" } }
// and those of an animation
//     { "loop": true, "events": [ { "time": 0.3, "call": "FireEvent", "number": 10003 } ] }
Platform::Result<std::vector<Platform::BundleItem>> ConvertModel(const std::string& address,
                                                                 std::string_view bytes);

}
