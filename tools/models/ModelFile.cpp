/*
 * Gathers a model and writes it as binary glTF: a JSON description and one block of bytes. Each
 * Add method appends numbers or pictures to the block, describes them in the JSON and mostly
 * returns an index for later calls to refer to, so things have to be added before what uses them.
 * Callers work with z pointing away from the viewer; places, normals, turns and triangles are
 * mirrored on their way in. Write joins the two halves at the end.
 */
#include "tools/models/ModelFile.h"

#include <algorithm>
#include <cmath>

namespace Models {

using namespace Platform;

namespace {

// The codes glTF uses for the type of a number.
constexpr int Float = 5126, Whole = 5125, Short = 5123;

// In the file z comes towards the viewer.
glm::vec3 Turned(const glm::vec3& v) { return {v.x, v.y, -v.z}; }

// The index is what other parts of the JSON use as a reference. A list that is still null becomes
// an array with the first item.
int Append(Json& list, Json item) {
    list.push_back(std::move(item));
    return int(list.size()) - 1;
}

}

int ModelFile::AddBytes(const void* data, size_t size) {
    // Each piece starts at a multiple of 4, as glTF wants for floats. After a picture that ends at
    // byte 10, the next piece starts at 12.
    _bytes.resize((_bytes.size() + 3) / 4 * 4);
    const size_t start = _bytes.size();
    _bytes.append(static_cast<const char*>(data), size);
    return Append(_json["bufferViews"], {{"buffer", 0}, {"byteOffset", start}, {"byteLength", size}});
}

int ModelFile::AddNumbers(const void* data, size_t count, const char* type, int componentType, size_t size) {
    // size is the bytes of one whole element, not of one component: 12 for a VEC3 of floats.
    const int view = AddBytes(data, count * size);
    return Append(_json["accessors"],
                  {{"bufferView", view}, {"componentType", componentType}, {"count", count}, {"type", type}});
}

int ModelFile::AddVectors(const std::vector<glm::vec3>& list) {
    std::vector<glm::vec3> turned;
    std::ranges::transform(list, std::back_inserter(turned), &Turned);
    const int accessor = AddNumbers(turned.data(), turned.size(), "VEC3", Float, sizeof(glm::vec3));
    // glTF demands the limits for positions, and they must be those of the mirrored values. An
    // empty list throws here.
    glm::vec3 min = turned.at(0), max = min;
    for (const glm::vec3& v : turned) min = glm::min(min, v), max = glm::max(max, v);
    _json["accessors"][size_t(accessor)]["min"] = {min.x, min.y, min.z};
    _json["accessors"][size_t(accessor)]["max"] = {max.x, max.y, max.z};
    return accessor;
}

int ModelFile::AddPicture(const std::string& name, const Picture& picture) {
    const std::vector<uint8_t> file = EncodePng(picture);
    const int view = AddBytes(file.data(), file.size());
    const int image =
        Append(_json["images"], {{"name", name}, {"mimeType", "image/png"}, {"bufferView", view}});
    // Materials refer to textures and not to images, so this is the index to hand to AddMaterial.
    return Append(_json["textures"], {{"source", image}});
}

int ModelFile::AddMaterial(const std::string& name, int picture, Json extras) {
    Json material{{"name", name}};
    // A negative index means no picture.
    if (picture >= 0) material["pbrMetallicRoughness"]["baseColorTexture"]["index"] = picture;
    if (!extras.is_null()) material["extras"] = std::move(extras);
    return Append(_json["materials"], std::move(material));
}

int ModelFile::AddMesh(const Mesh& mesh, const std::vector<int>& materials) {
    Json attributes{{"POSITION", AddVectors(mesh.Vertices)}, {"NORMAL", AddVectors(mesh.Normals)}};
    std::vector<glm::vec2> onPicture = mesh.TexCoords;
    // glTF counts from the top of the picture, the meshes from the bottom.
    for (glm::vec2& place : onPicture) place.y = 1 - place.y;
    attributes["TEXCOORD_0"] =
        AddNumbers(onPicture.data(), onPicture.size(), "VEC2", Float, sizeof(glm::vec2));
    if (!mesh.BoneWeights.empty()) {
        std::vector<uint16_t> bones;
        std::vector<float> weights;
        for (const BoneWeight& weight : mesh.BoneWeights) {
            bones.insert(bones.end(), weight.Bones.begin(), weight.Bones.end());
            weights.insert(weights.end(), weight.Weights.begin(), weight.Weights.end());
        }
        // Four bones of 2 bytes and four weights of 4 bytes for each vertex. There has to be one
        // BoneWeight per vertex, in the same order.
        attributes["JOINTS_0"] = AddNumbers(bones.data(), mesh.BoneWeights.size(), "VEC4", Short, 8);
        attributes["WEIGHTS_0"] = AddNumbers(weights.data(), mesh.BoneWeights.size(), "VEC4", Float, 16);
    }
    Json parts;
    for (size_t part = 0; part < mesh.SubMeshes.size(); ++part) {
        std::vector<int32_t> triangles = mesh.SubMeshes[part];
        // Mirroring z turns triangles inside out; swapping two corners turns them back, so (0, 1,
        // 2) becomes (0, 2, 1).
        for (size_t i = 0; i + 2 < triangles.size(); i += 3) std::swap(triangles[i + 1], triangles[i + 2]);
        // The parts share one set of vertices and differ in their indices and material.
        parts.push_back({{"attributes", attributes},
                         {"indices", AddNumbers(triangles.data(), triangles.size(), "SCALAR", Whole, 4)}});
        if (part < materials.size()) parts.back()["material"] = materials[part];
    }
    return Append(_json["meshes"], {{"name", mesh.Name}, {"primitives", std::move(parts)}});
}

int ModelFile::AddNode(const std::string& name, int parent, const glm::vec3& place, int mesh) {
    // Callers give places in the whole model, but the file wants them relative to the parent. A
    // parent at height 1 and a child at 1.5 give 0.5. The parent must have been added already.
    const glm::vec3 at = Turned(parent < 0 ? place : place - _places[size_t(parent)]);
    Json node{{"name", name}, {"translation", {at.x, at.y, at.z}}};
    if (mesh >= 0) node["mesh"] = mesh;
    const int index = Append(_json["nodes"], std::move(node));
    // Grows in step with the nodes, so the index of a node also finds its place.
    _places.push_back(place);
    (parent < 0 ? _json["scenes"][0]["nodes"] : _json["nodes"][size_t(parent)]["children"]).push_back(index);
    return index;
}

void ModelFile::AddSkin(const std::vector<int>& bones) {
    std::vector<glm::mat4> toBones;
    // Moving back by the place is the whole inverse, because nodes are written without a turn. The
    // numbers in JOINTS_0 count positions in this list.
    for (const int bone : bones) toBones.emplace_back(1)[3] = glm::vec4(-Turned(_places[size_t(bone)]), 1);
    _json["skins"] = {
        {{"joints", bones},
         {"inverseBindMatrices", AddNumbers(toBones.data(), toBones.size(), "MAT4", Float, 64)}}};
}

void ModelFile::AddClip(const std::string& name, float seconds, const std::function<Pose(float)>& pose,
                        Json extras) {
    // 15 keys a second and one for the end: 0.8 seconds make 13. There must be at least two, as
    // the part is divided by steps - 1.
    const int steps = int(std::lround(seconds * 15)) + 1;
    std::vector<float> times;
    std::map<int, std::vector<glm::vec4>> turns;
    std::map<int, std::vector<glm::vec3>> places;
    for (int i = 0; i < steps; ++i) {
        const float part = float(i) / float(steps - 1);
        times.push_back(seconds * part);
        const Pose now = pose(part);
        // Mirroring z reverses turns around x and y and keeps those around z. A bone has to be in
        // each pose of a clip or in none, else its list is shorter than the times.
        for (const auto& [bone, q] : now.Turns) turns[bone].push_back({-q.x, -q.y, q.z, q.w});
        for (const auto& [bone, p] : now.Places) places[bone].push_back(p);
    }
    const int input = AddNumbers(times.data(), times.size(), "SCALAR", Float, 4);
    _json["accessors"][size_t(input)]["min"] = {0};
    _json["accessors"][size_t(input)]["max"] = {times.back()};
    Json clip{{"name", name}};
    const auto add = [&](int bone, const char* what, int output) {
        const int sampler = Append(clip["samplers"], {{"input", input}, {"output", output}});
        clip["channels"].push_back({{"sampler", sampler}, {"target", {{"node", bone}, {"path", what}}}});
    };
    for (const auto& [bone, list] : turns)
        add(bone, "rotation", AddNumbers(list.data(), list.size(), "VEC4", Float, 16));
    // Places are mirrored by AddVectors, so they are gathered unchanged above.
    for (const auto& [bone, list] : places) add(bone, "translation", AddVectors(list));
    if (!extras.is_null()) clip["extras"] = std::move(extras);
    _json["animations"].push_back(std::move(clip));
}

std::string ModelFile::Write() {
    // Both halves must end at a multiple of 4. The text is filled up with spaces, which JSON
    // ignores.
    _bytes.resize((_bytes.size() + 3) / 4 * 4);
    _json["buffers"] = {{{"byteLength", _bytes.size()}}};
    std::string text = _json.dump();
    text.resize((text.size() + 3) / 4 * 4, ' ');
    std::string file;
    const auto put = [&](uint32_t number) { file.append(reinterpret_cast<const char*>(&number), 4); };
    put(0x46546C67);
    put(2);
    // The length of the whole file: 12 bytes of header, and 8 in front of each half. A text of 104
    // and 12 bytes of data give 144.
    put(uint32_t(12 + 8 + text.size() + 8 + _bytes.size()));
    put(uint32_t(text.size()));
    put(0x4E4F534A);
    file += text;
    put(uint32_t(_bytes.size()));
    put(0x004E4942);
    return file + _bytes;
}

}
