#include "tools/media/Model.h"

#define TINYGLTF_NO_STB_IMAGE
#define TINYGLTF_NO_STB_IMAGE_WRITE
#include <algorithm>
#include <cmath>
#include <functional>
#include <glm/gtc/quaternion.hpp>
#include <glm/gtc/type_ptr.hpp>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <tiny_gltf.h>

#include "platform/animation/Clip.h"
#include "platform/drawing/Mesh.h"
#include "platform/drawing/MeshFile.h"
#include "platform/scene/Rotation.h"

namespace Media {

using namespace Platform;

namespace {

using Json = nlohmann::ordered_json;

// Seen from the front both worlds look the same, but there z comes towards the viewer.
glm::vec3 Turned(const glm::vec3& v) { return {v.x, v.y, -v.z}; }
glm::quat Turned(const glm::quat& q) { return {q.w, -q.x, -q.y, q.z}; }
glm::mat4 Turned(glm::mat4 m) {
    for (int i = 0; i < 4; ++i) m[i].z = -m[i].z;
    m[2] = -m[2];
    return m;
}

Json ToList(const glm::vec3& v) { return {v.x, v.y, v.z}; }

class ModelReader {
  public:
    ModelReader(const std::string& address, std::string_view bytes);
    std::vector<BundleItem> Read();

  private:
    std::string Address(const std::string& name, const char* ending) const {
        return _address + '/' + name + ending;
    }
    void Add(std::string address, const char* type, std::string bytes) {
        _items.push_back({std::move(address), type, std::move(bytes)});
    }

    // Up to four numbers each.
    std::vector<glm::vec4> Numbers(int accessor) const;
    template <class T>
    void Append(std::vector<T>& list, size_t before, const tinygltf::Primitive& part, const char* attribute,
                const std::function<T(const glm::vec4&)>& convert) const;

    void NameNodes(const std::vector<int>& nodes, const std::string& above);
    Json ReadNode(int index) const;
    Json ReadRenderer(const tinygltf::Node& node) const;
    Json ReadMaterial(const tinygltf::Material& material) const;
    std::string AddressOf(const tinygltf::Image& image) const;
    void AddVertices(Platform::Mesh& mesh, const tinygltf::Primitive& part) const;
    std::string ReadMesh(int index) const;
    std::string ReadClip(const tinygltf::Animation& animation) const;

    const std::string _address;
    tinygltf::Model _model;
    std::vector<std::string> _paths;
    std::vector<BundleItem> _items;
};

ModelReader::ModelReader(const std::string& address, std::string_view bytes) : _address(address) {
    tinygltf::TinyGLTF loader;
    loader.SetStoreOriginalJSONForExtrasAndExtensions(true);
    // Pictures stay as they are.
    loader.SetImageLoader(
        [](tinygltf::Image* image, int, std::string*, std::string*, int, int, const unsigned char* file,
           int size, void*) {
            image->image.assign(file, file + size);
            return true;
        },
        nullptr);
    std::string error, warning;
    if (!loader.LoadBinaryFromMemory(&_model, &error, &warning,
                                     reinterpret_cast<const unsigned char*>(bytes.data()),
                                     unsigned(bytes.size())))
        throw std::runtime_error(error.empty() ? "this is no model" : error);
}

std::vector<glm::vec4> ModelReader::Numbers(int index) const {
    const tinygltf::Accessor& accessor = _model.accessors.at(size_t(index));
    const tinygltf::BufferView& view = _model.bufferViews.at(size_t(accessor.bufferView));
    const std::vector<unsigned char>& data = _model.buffers.at(size_t(view.buffer)).data;
    const int stride = accessor.ByteStride(view),
              count = tinygltf::GetNumComponentsInType(uint32_t(accessor.type)),
              size = tinygltf::GetComponentSizeInBytes(uint32_t(accessor.componentType));
    const size_t start = view.byteOffset + accessor.byteOffset;
    const bool fits =
        stride > 0 && start <= data.size() && accessor.count <= (data.size() - start) / size_t(size * count);
    if (!fits || start + (accessor.count - 1) * size_t(stride) + size_t(size * count) > data.size())
        throw std::runtime_error("numbers lie outside the file");
    const auto read = [&](const unsigned char* at) -> float {
        const auto as = [&]<class T>(T value) {
            std::memcpy(&value, at, sizeof value);
            if constexpr (std::is_floating_point_v<T>) return float(value);
            return accessor.normalized ? float(value) / float(std::numeric_limits<T>::max()) : float(value);
        };
        switch (accessor.componentType) {
            case TINYGLTF_COMPONENT_TYPE_BYTE:
                return as(int8_t());
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE:
                return as(uint8_t());
            case TINYGLTF_COMPONENT_TYPE_SHORT:
                return as(int16_t());
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT:
                return as(uint16_t());
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT:
                return as(uint32_t());
            default:
                return as(float());
        }
    };
    std::vector<glm::vec4> numbers;
    for (size_t i = 0; i < accessor.count; ++i) {
        const unsigned char* const at = data.data() + start + i * size_t(stride);
        for (int row = 0; row < count; row += 4) {
            glm::vec4& one = numbers.emplace_back(0);
            for (int j = 0; j < std::min(4, count - row); ++j) one[j] = read(at + (row + j) * size);
        }
    }
    return numbers;
}

void ModelReader::NameNodes(const std::vector<int>& nodes, const std::string& above) {
    for (const int index : nodes) {
        const tinygltf::Node& node = _model.nodes.at(size_t(index));
        std::string& path = _paths.at(size_t(index));
        if (!path.empty()) throw std::runtime_error("a node has two parents");
        path = above + (node.name.empty() ? "Object" : node.name);
        NameNodes(node.children, path + '/');
    }
}

Json ModelReader::ReadNode(int index) const {
    const tinygltf::Node& node = _model.nodes[size_t(index)];
    const std::string& path = _paths[size_t(index)];
    Json object;
    object["name"] = path.substr(path.rfind('/') + 1);
    if (!node.matrix.empty())
        throw std::runtime_error(path + " has a matrix; write position, rotation and scale");
    if (node.translation.size() == 3)
        object["position"] = ToList(Turned(glm::vec3(glm::make_vec3(node.translation.data()))));
    if (node.rotation.size() == 4) {
        const auto& r = node.rotation;
        object["rotation"] =
            ToList(ToEuler(Turned(glm::quat(float(r[3]), float(r[0]), float(r[1]), float(r[2])))));
    }
    if (node.scale.size() == 3) object["scale"] = {node.scale[0], node.scale[1], node.scale[2]};
    if (node.mesh >= 0) object["components"].push_back(ReadRenderer(node));
    for (const int child : node.children) object["children"].push_back(ReadNode(child));
    return object;
}

Json ModelReader::ReadRenderer(const tinygltf::Node& node) const {
    const tinygltf::Mesh& mesh = _model.meshes.at(size_t(node.mesh));
    Json renderer;
    renderer["type"] = node.skin >= 0 ? "SkinnedMeshRenderer" : "MeshRenderer";
    renderer["mesh"] = Address(mesh.name, ".mesh");
    for (const tinygltf::Primitive& part : mesh.primitives)
        if (part.material >= 0)
            renderer["materials"].push_back(
                Address(_model.materials.at(size_t(part.material)).name, ".material"));
    if (node.skin >= 0)
        for (const int bone : _model.skins.at(size_t(node.skin)).joints)
            renderer["bones"].push_back('#' + _paths.at(size_t(bone)));
    return renderer;
}

std::string ModelReader::AddressOf(const tinygltf::Image& image) const {
    return Address(image.name, image.mimeType == "image/jpeg" ? ".jpg" : ".png");
}

Json ModelReader::ReadMaterial(const tinygltf::Material& material) const {
    Json look{{"shader", "Tovanel/Scenery"}};
    const tinygltf::PbrMetallicRoughness& surface = material.pbrMetallicRoughness;
    look["values"]["_Color"] = surface.baseColorFactor;
    if (material.alphaMode == "BLEND") look["values"]["_BlendMode"] = 2;
    if (surface.baseColorTexture.index >= 0) {
        const tinygltf::Texture& texture = _model.textures.at(size_t(surface.baseColorTexture.index));
        look["textures"]["_MainTex"] = AddressOf(_model.images.at(size_t(texture.source)));
        look["repeat"] = true;
        look["mipLevels"] = true;
    }
    if (material.extras_json_string.empty()) return look;
    Json extras = Json::parse(material.extras_json_string);
    if (extras.contains("textures"))
        for (Json& texture : extras["textures"])
            for (const tinygltf::Image& image : _model.images)
                if (texture == image.name) texture = AddressOf(image);
    look.merge_patch(extras);
    return look;
}

template <class T>
void ModelReader::Append(std::vector<T>& list, size_t before, const tinygltf::Primitive& part,
                         const char* attribute, const std::function<T(const glm::vec4&)>& convert) const {
    const auto found = part.attributes.find(attribute);
    if (found == part.attributes.end()) return;
    // Parts before may have had none.
    list.resize(before);
    for (const glm::vec4& numbers : Numbers(found->second)) list.push_back(convert(numbers));
}

void ModelReader::AddVertices(Platform::Mesh& mesh, const tinygltf::Primitive& part) const {
    const size_t before = mesh.Vertices.size();
    const auto place = [](const glm::vec4& n) { return Turned(glm::vec3(n)); };
    // Rows of pictures count from the bottom.
    const auto onPicture = [](const glm::vec4& n) { return glm::vec2(n.x, 1 - n.y); };
    Append<glm::vec3>(mesh.Vertices, before, part, "POSITION", place);
    Append<glm::vec3>(mesh.Normals, before, part, "NORMAL", place);
    Append<glm::vec2>(mesh.TexCoords, before, part, "TEXCOORD_0", onPicture);
    Append<glm::vec2>(mesh.TexCoords2, before, part, "TEXCOORD_1", onPicture);
    Append<Color>(mesh.Colors, before, part, "COLOR_0", [](const glm::vec4& n) { return Color(n); });
    Append<BoneWeight>(mesh.BoneWeights, before, part, "JOINTS_0", [](const glm::vec4& n) {
        return BoneWeight{{int(n.x), int(n.y), int(n.z), int(n.w)}, {}};
    });
    if (const auto weights = part.attributes.find("WEIGHTS_0"); weights != part.attributes.end()) {
        const std::vector<glm::vec4> numbers = Numbers(weights->second);
        if (before + numbers.size() != mesh.BoneWeights.size())
            throw std::runtime_error("weights without bones");
        for (size_t i = 0; i < numbers.size(); ++i)
            for (int j = 0; j < 4; ++j) mesh.BoneWeights[before + i].Weights[size_t(j)] = numbers[i][j];
    }
    const size_t count = mesh.Vertices.size();
    if (!mesh.Normals.empty()) mesh.Normals.resize(count);
    if (!mesh.TexCoords.empty()) mesh.TexCoords.resize(count);
    if (!mesh.TexCoords2.empty()) mesh.TexCoords2.resize(count);
    if (!mesh.Colors.empty()) mesh.Colors.resize(count, Color(1));
    if (!mesh.BoneWeights.empty()) mesh.BoneWeights.resize(count);
}

std::string ModelReader::ReadMesh(int index) const {
    Platform::Mesh mesh;
    // Parts may share their vertices: where those of each list begin and end.
    std::map<std::map<std::string, int>, std::pair<size_t, size_t>> known;
    for (const tinygltf::Primitive& part : _model.meshes[size_t(index)].primitives) {
        const auto [vertices, isNew] = known.try_emplace(part.attributes);
        auto& [first, end] = vertices->second;
        if (isNew) {
            first = mesh.Vertices.size();
            AddVertices(mesh, part);
            end = mesh.Vertices.size();
        }
        std::vector<int32_t>& triangles = mesh.SubMeshes.emplace_back();
        if (part.indices >= 0)
            for (const glm::vec4& n : Numbers(part.indices))
                triangles.push_back(int32_t(first) + int32_t(n.x));
        else
            for (size_t i = first; i < end; ++i) triangles.push_back(int32_t(i));
        // Fronts run the other way round here.
        for (size_t i = 0; i + 2 < triangles.size(); i += 3) std::swap(triangles[i + 1], triangles[i + 2]);
    }
    if (!mesh.BoneWeights.empty() && !_model.skins.empty()) {
        // A mesh that no node shows, such as a piece of clothing, belongs to the first skin.
        const auto node = std::ranges::find(_model.nodes, index, &tinygltf::Node::mesh);
        const int skin = node == _model.nodes.end() ? 0 : std::max(node->skin, 0);
        const std::vector<glm::vec4> columns = Numbers(_model.skins.at(size_t(skin)).inverseBindMatrices);
        for (size_t i = 0; i + 3 < columns.size(); i += 4)
            mesh.BindPoses.push_back(
                Turned(glm::mat4(columns[i], columns[i + 1], columns[i + 2], columns[i + 3])));
    }
    if (mesh.Normals.empty()) mesh.RecalculateNormals();
    mesh.Check();
    return PackMesh(mesh);
}

std::string ModelReader::ReadClip(const tinygltf::Animation& animation) const {
    Clip clip;
    if (!animation.extras_json_string.empty()) {
        const Json extras = Json::parse(animation.extras_json_string);
        clip.loop = extras.value("loop", false);
        for (const Json& event : extras.value("events", Json::array()))
            clip.events.push_back(
                {event.value("time", 0.0f), event.value("call", ""), event.value("number", 0)});
    }
    for (const tinygltf::AnimationSampler& sampler : animation.samplers)
        clip.length = std::max(clip.length, Numbers(sampler.input).back().x);
    const auto steps = size_t(std::ceil(clip.length * clip.StepsPerSecond - 0.01f)) + 1;
    std::map<int, BoneTrack> tracks;
    for (const tinygltf::AnimationChannel& channel : animation.channels) {
        const tinygltf::AnimationSampler& sampler = animation.samplers.at(size_t(channel.sampler));
        const std::vector<glm::vec4> times = Numbers(sampler.input), values = Numbers(sampler.output);
        if (values.size() != times.size())
            throw std::runtime_error("its keys need linear or stepped ways between them");
        BoneTrack& track = tracks[channel.target_node];
        track.Path = _paths.at(size_t(channel.target_node));
        const auto sample = [&]<class T>(std::vector<T>& list, auto convert, auto between) {
            for (size_t step = 0; step < steps; ++step) {
                const float time = std::min(float(step) / clip.StepsPerSecond, clip.length);
                const auto next =
                    std::ranges::upper_bound(times, time, {}, [](const glm::vec4& t) { return t.x; });
                const size_t to = std::min(size_t(next - times.begin()), times.size() - 1),
                             from = next == times.begin() ? 0 : size_t(next - times.begin()) - 1;
                const float span = times[to].x - times[from].x;
                const float part =
                    span > 0 && sampler.interpolation != "STEP" ? (time - times[from].x) / span : 0;
                list.push_back(between(convert(values[from]), convert(values[to]), part));
            }
            const bool moves =
                std::ranges::any_of(list, [&](const T& value) { return value != list.front(); });
            if (!moves) list.resize(1);
        };
        const auto straight = [](const glm::vec3& a, const glm::vec3& b, float part) {
            return a + (b - a) * part;
        };
        if (channel.target_path == "translation") {
            sample(track.Positions, [](const glm::vec4& n) { return Turned(glm::vec3(n)); }, straight);
        } else if (channel.target_path == "scale") {
            sample(track.Scales, [](const glm::vec4& n) { return glm::vec3(n); }, straight);
        } else if (channel.target_path == "rotation") {
            sample(
                track.Rotations, [](const glm::vec4& n) { return Turned(glm::quat(n.w, n.x, n.y, n.z)); },
                [](const glm::quat& a, const glm::quat& b, float part) { return glm::slerp(a, b, part); });
        }
    }
    for (auto& [node, track] : tracks) clip.Bones.push_back(std::move(track));
    clip.OnLoaded();
    return clip.Pack();
}

std::vector<BundleItem> ModelReader::Read() {
    if (_model.scenes.empty()) throw std::runtime_error("there is no scene");
    const std::vector<int>& tops = _model.scenes[size_t(std::max(_model.defaultScene, 0))].nodes;
    _paths.resize(_model.nodes.size());
    NameNodes(tops, "");

    for (const tinygltf::Image& image : _model.images)
        Add(AddressOf(image), "Texture", {image.image.begin(), image.image.end()});
    for (const tinygltf::Material& material : _model.materials)
        Add(Address(material.name, ".material"), "Material", ReadMaterial(material).dump());
    for (size_t i = 0; i < _model.meshes.size(); ++i)
        Add(Address(_model.meshes[i].name, ".mesh"), "Mesh", ReadMesh(int(i)));
    for (const tinygltf::Animation& animation : _model.animations)
        Add(Address(animation.name, ".clip"), "Clip", ReadClip(animation));

    Json top{{"name", _address.substr(_address.rfind('/') + 1)}};
    for (const int node : tops) top["children"].push_back(ReadNode(node));
    _items.push_back({_address, "Template", top.dump()});
    return std::move(_items);
}

}

Result<std::vector<BundleItem>> ConvertModel(const std::string& address, std::string_view bytes) {
    try {
        return ModelReader(address, bytes).Read();
    } catch (const std::exception& error) {
        return Failure{address + ": " + error.what()};
    }
}

}
