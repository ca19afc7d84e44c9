/*
 * Writes a model as one binary glTF file: a JSON tree that describes it and a single buffer with
 * the vertices, indices, pictures and tracks. Data is appended to the buffer first, and the index
 * of its view or accessor then goes into the tree. Bones are written before everything else,
 * because skins and clips refer to them by node number. Places, turns and triangles are converted
 * to glTF's right-handed space on the way.
 */
#include <algorithm>

#include "tools/models/kit/Json.h"
#include "tools/models/kit/Model.h"

namespace Models {

namespace {

// The glTF codes for 16-bit and 32-bit unsigned integers and for floats. AddList does not check
// that the code fits its element type.
enum Numbers { Word = 5123, Whole = 5125, Float = 5126 };

// Indexed by the value of Shader, so the order must follow that enum.
constexpr const char* ShaderNames[] = {"Tovanel/Scenery",    "Plain",
                                       "Tovanel/Background", "Tovanel/Unit",
                                       "Tovanel/Unit Hair",  "Tovanel/Unit Eyes",
                                       "Tovanel/Unit Mouth", "Tovanel/Effect"};
constexpr float ClipStepsPerSecond = 30;

// In the file z comes towards the viewer.
vec3 Mirrored(vec3 place) { return {place.x, place.y, -place.z}; }
// Mirroring z reverses turns about x and y and leaves those about z. The result is in the order x,
// y, z, w that glTF expects.
vec4 Mirrored(quat turn) { return {-turn.x, -turn.y, turn.z, turn.w}; }

// Gives the index of the new item, which is how glTF objects refer to each other.
int Append(Json& list, Json item) {
    list.push_back(std::move(item));
    return int(list.size()) - 1;
}

template <class List, class F>
auto Each(const List& list, F get) {
    std::vector<decltype(get(list[0]))> values;
    for (const auto& item : list) values.push_back(get(item));
    return values;
}

// Good for one Write: a second would append everything again to the same tree and buffer. It keeps
// a reference, so the model must outlive it.
class Writer {
  public:
    explicit Writer(const Model& model) : _model(model) {}

    std::string Write() {
        AddBones();
        for (const auto& [name, parts] : _model.Meshes) AddMesh(name, parts);
        for (const Clip& clip : _model.Clips) AddClip(clip);
        // Chunks must be a multiple of four bytes long: 5 becomes 8. The padding comes before the
        // length is recorded, so that both agree.
        _bytes.resize((_bytes.size() + 3) / 4 * 4);
        _json["buffers"] = ListOf({{"byteLength", _bytes.size()}});
        std::string text = _json.dump();
        // The JSON chunk is filled up with spaces, which a parser skips, where the binary one has
        // zeros.
        text.resize((text.size() + 3) / 4 * 4, ' ');
        const auto number = [](size_t value) {
            const auto small = uint32_t(value);
            // Copies the bytes in the machine's order, which must be little-endian as the format
            // is.
            return std::string(reinterpret_cast<const char*>(&small), 4);
        };
        // The 28 bytes are the file header of 12 and two chunk headers of 8. The total counts
        // them, the chunk lengths do not.
        return "glTF" + number(2) + number(28 + text.size() + _bytes.size()) + number(text.size()) + "JSON" +
               text + number(_bytes.size()) + std::string("BIN", 4) + _bytes;
    }

  private:
    int AddBytes(const void* data, size_t size) {
        // Each block starts at a multiple of four, as floats and indices need. With 10 bytes
        // present and 8 to add, the buffer grows to 12, then 20, and the offset is 20 - 8 = 12.
        _bytes.resize((_bytes.size() + 3) / 4 * 4);
        _bytes.append(static_cast<const char*>(data), size);
        return Append(_json["bufferViews"],
                      {{"buffer", 0}, {"byteOffset", _bytes.size() - size}, {"byteLength", size}});
    }

    template <class T>
    int AddList(const std::vector<T>& list, const char* type, Numbers numbers = Float) {
        const int view = AddBytes(list.data(), list.size() * sizeof(T));
        return Append(
            _json["accessors"],
            {{"bufferView", view}, {"componentType", numbers}, {"count", list.size()}, {"type", type}});
    }

    // Applies to the accessor added last, so it must directly follow its AddList.
    void SetRange(Json lowest, Json highest) {
        _json["accessors"].back()["min"] = std::move(lowest);
        _json["accessors"].back()["max"] = std::move(highest);
    }

    // The bones are the first nodes.
    void AddBones() {
        if (_model.Bones.empty()) return;
        const Pose rest = AtRest(_model.Bones);
        Json joints;
        for (const Bone& bone : _model.Bones) {
            // The joints so far count the bones done, so their number is the index of this one.
            const Placement& at = rest[joints.size()];
            const int node =
                Append(_json["nodes"], {{"name", bone.Name}, {"translation", Mirrored(at.Place)}});
            if (at.Turn != quat(1, 0, 0, 0)) _json["nodes"][node]["rotation"] = Mirrored(at.Turn);
            (bone.Parent < 0 ? _json["scenes"][0]["nodes"] : _json["nodes"][bone.Parent]["children"])
                .push_back(node);
            joints.push_back(node);
        }
        const auto toBone = [](const glm::mat4& bone) {
            // The mirror is its own inverse. Applied on both sides, it turns a matrix between game
            // places into one between file places.
            const glm::mat4 mirror = Placement{.Scale = {1, 1, -1}}.Matrix();
            return mirror * inverse(bone) * mirror;
        };
        const int matrices = AddList(Each(InModel(_model.Bones, rest), toBone), "MAT4");
        _json["skins"] = ListOf({{"joints", joints}, {"inverseBindMatrices", matrices}});
    }

    int MaterialOf(const Look& look) {
        // The first look of a name is the one written; later ones with that name only get its
        // index, and their other values are not compared.
        if (const auto known = _materials.find(look.Name); known != _materials.end()) return known->second;
        Json material{{"name", look.Name}}, values = Json::object();
        if (look.Texture) {
            const std::string file = look.Texture->Png();
            const int view = AddBytes(file.data(), file.size());
            const int image = Append(_json["images"],
                                     {{"name", look.Name}, {"mimeType", "image/png"}, {"bufferView", view}});
            material["pbrMetallicRoughness"]["baseColorTexture"]["index"] =
                Append(_json["textures"], {{"source", image}});
        }
        if (look.Outline > 0)
            values = {{"_OutlineColor", vec4(look.OutlineColor, 1)}, {"_OutlineThickness", look.Outline}};
        if (look.Shadowed) values["_Shadowed"] = 1;
        if (look.Fades) material["alphaMode"] = "BLEND";
        material["extras"] = {{"shader", ShaderNames[int(look.Kind)]}, {"values", values}};
        return _materials[look.Name] = Append(_json["materials"], std::move(material));
    }

    Json AddVertices(const std::vector<Vertex>& vertices, bool withPicture) {
        const auto places = Each(vertices, [](const Vertex& vertex) { return Mirrored(vertex.Place); });
        Json lists{{"POSITION", AddList(places, "VEC3")}};
        // A part without vertices throws here, as there is no range to give.
        vec3 low = places.at(0), high = low;
        for (const vec3& place : places) {
            low = min(low, place);
            high = max(high, place);
        }
        // Has to come before the normals are added, while the places are still the last accessor.
        SetRange({low.x, low.y, low.z}, {high.x, high.y, high.z});
        lists["NORMAL"] =
            AddList(Each(vertices, [](const Vertex& vertex) { return Mirrored(vertex.Normal); }), "VEC3");
        lists["COLOR_0"] = AddList(
            Each(vertices, [](const Vertex& vertex) { return clamp(vertex.Color, 0.f, 1.f); }), "VEC4");
        const auto fromTop = [](const Vertex& vertex) {
            // Pictures here count from the bottom and glTF from the top: .25 becomes .75.
            return vec2(vertex.OnPicture.x, 1 - vertex.OnPicture.y);
        };
        if (withPicture) lists["TEXCOORD_0"] = AddList(Each(vertices, fromTop), "VEC2");
        if (!_model.Bones.empty()) {
            lists["JOINTS_0"] =
                AddList(Each(vertices, [](const Vertex& vertex) { return vertex.Bones; }), "VEC4", Word);
            lists["WEIGHTS_0"] =
                AddList(Each(vertices, [](const Vertex& vertex) { return vertex.Weights; }), "VEC4");
        }
        return lists;
    }

    void AddMesh(const std::string& name, const Parts& parts) {
        Json primitives;
        for (const auto& [shape, look] : parts) {
            // A part whose vertices all lie at zero on the picture gets no picture coordinates.
            const bool withPicture = std::ranges::any_of(
                shape.Vertices, [](const Vertex& vertex) { return vertex.OnPicture != vec2(); });
            const Json lists = AddVertices(shape.Vertices, withPicture);
            std::vector<uint32_t> corners = shape.Corners;
            // The change of axes leaves the triangles looking clockwise, but glTF takes
            // counterclockwise ones as fronts, so two corners are swapped.
            for (size_t i = 0; i < corners.size(); i += 3) std::swap(corners[i + 1], corners[i + 2]);
            const int triangles = AddList(corners, "SCALAR", Whole), material = MaterialOf(look);
            primitives.push_back({{"attributes", lists}, {"indices", triangles}, {"material", material}});
        }
        const int mesh = Append(_json["meshes"], {{"name", name}, {"primitives", std::move(primitives)}});
        // The other meshes stay in the file without a node, so the scene does not show them.
        if (name != _model.Shown) return;
        Json node{{"name", name}, {"mesh", mesh}};
        if (!_model.Bones.empty()) node["skin"] = 0;
        const int shown = Append(_json["nodes"], std::move(node));
        _json["scenes"][0]["nodes"].push_back(shown);
    }

    // A clip follows another without a transition, so each sets all that any of them moves.
    void AddClip(const Clip& clip) {
        // A clip of half a second has 15 steps and 16 poses, since both its start and its end are
        // written.
        const int steps = int(std::lround(clip.Seconds * ClipStepsPerSecond));
        std::vector<float> times;
        std::vector<Pose> poses;
        for (int i = 0; i <= steps; ++i) {
            times.push_back(clip.Seconds * i / steps);
            poses.push_back(clip.PoseAt(float(i) / steps));
        }
        // All tracks of the clip share this one list of times.
        const int input = AddList(times, "SCALAR");
        SetRange(ListOf(0), ListOf(times.back()));
        Json animation{{"name", clip.Name}, {"extras", {{"loop", clip.Loops}}}};
        for (size_t bone = 0; bone < _model.Bones.size(); ++bone) {
            // Writes a channel only if the bone's Moves has this bit, even when the clip leaves
            // the bone still. The bone's index serves as its node number.
            const auto track = [&](int what, const char* path, const char* type, auto value) {
                if (!(_model.Bones[bone].Moves & what)) return;
                const int output =
                    AddList(Each(poses, [&](const Pose& pose) { return value(pose[bone]); }), type);
                const int sampler = Append(animation["samplers"], {{"input", input}, {"output", output}});
                animation["channels"].push_back(
                    {{"sampler", sampler}, {"target", {{"node", bone}, {"path", path}}}});
            };
            track(Bone::Turns, "rotation", "VEC4", [](const Placement& at) { return Mirrored(at.Turn); });
            track(Bone::Shifts, "translation", "VEC3",
                  [](const Placement& at) { return Mirrored(at.Place); });
            track(Bone::Grows, "scale", "VEC3", [](const Placement& at) { return at.Scale; });
        }
        // Events are given as parts of the clip but stored in seconds: .5 of a clip of 2 seconds
        // is 1.
        for (const auto& [part, number] : clip.Events)
            animation["extras"]["events"].push_back(
                {{"time", part * clip.Seconds}, {"call", "FireEvent"}, {"number", number}});
        _json["animations"].push_back(std::move(animation));
    }

    const Model& _model;
    // The scene's list of nodes exists from the start, so it is an array even for a model that
    // shows nothing.
    Json _json{{"asset", {{"version", "2.0"}}}, {"scene", 0}, {"scenes", ListOf({{"nodes", Json::array()}})}};
    std::string _bytes;
    std::map<std::string, int> _materials;
};

}

std::string Model::File() const { return Writer(*this).Write(); }

}
