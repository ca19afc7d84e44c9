#pragma once

#include <functional>
#include <glm/gtc/quaternion.hpp>
#include <map>
#include <nlohmann/json.hpp>
#include <string>
#include <utility>
#include <vector>

#include "platform/drawing/Mesh.h"
#include "platform/drawing/Picture.h"

namespace Models {

using Json = nlohmann::ordered_json;

// Writes a binary glTF 2.0 file from things as the game has them: z into the screen, fronts clockwise. Each
// Add gives the number by which others name it.
class ModelFile {
  public:
    int AddPicture(const std::string& name, const Platform::Picture& picture);
    // The extras are what the game's own material has.
    int AddMaterial(const std::string& name, int picture, Json extras);
    // Sub-mesh i takes material i.
    int AddMesh(const Platform::Mesh& mesh, const std::vector<int>& materials);
    int AddNode(const std::string& name, int parent, const glm::vec3& place, int mesh = -1);
    // All bones at rest stand as their nodes do, without a turn.
    void AddSkin(const std::vector<int>& bones);
    void UseSkin(int node) { _json["nodes"][size_t(node)]["skin"] = 0; }

    struct Pose {
        std::map<int, glm::quat> Turns;
        std::map<int, glm::vec3> Places;
    };
    // The pose at every step from 0 to 1.
    void AddClip(const std::string& name, float seconds, const std::function<Pose(float)>& pose, Json extras);

    std::string Write();

  private:
    int AddNumbers(const void* data, size_t count, const char* type, int componentType, size_t size);
    int AddVectors(const std::vector<glm::vec3>& list);
    int AddBytes(const void* data, size_t size);

    Json _json{{"asset", {{"version", "2.0"}}}, {"scene", 0}, {"scenes", {{{"nodes", Json::array()}}}}};
    std::string _bytes;
    std::vector<glm::vec3> _places;
};

}
