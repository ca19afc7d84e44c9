#pragma once

#include "tools/models/kit/Json.h"
#include "tools/models/kit/Model.h"
#include "tools/models/kit/Output.h"

// The texts that make the game's assets of what is modelled.
namespace Models {

inline void WriteJson(const std::string& path, const Json& json) {
    Write(path + ".json", json.dump() + '\n');
}

// The fields of a MeshRenderer that shows one of the meshes of the model at this address.
inline Json RendererOf(const std::string& address, const Model& model, const std::string& mesh) {
    Json renderer{{"mesh", address + '/' + mesh + ".mesh"}};
    for (const Part& part : model.Meshes.at(mesh))
        renderer["materials"].push_back(address + '/' + part.Surface.Name + ".material");
    return renderer;
}

// The entries of an AnimationKit, for clips that the model has under their names behind this prefix.
inline Json AnimationsOf(const std::string& address, const std::vector<Clip>& clips,
                         const std::string& prefix = "") {
    Json animations;
    for (const Clip& clip : clips)
        animations.push_back({{"Name", clip.Name}, {"Clip", address + '/' + prefix + clip.Name + ".clip"}});
    return animations;
}

// Of a tail or a braid that follows what it hangs from.
inline const Json Swaying{{"offset", .9}, {"stiffness", .15}, {"damping", .85}, {"gravity", .003}};

inline void WriteKit(const std::string& address, const Json& animations) {
    WriteJson(BuiltIn + address + ".asset", {{"type", "AnimationKit"}, {"Animations", animations}});
}

}
