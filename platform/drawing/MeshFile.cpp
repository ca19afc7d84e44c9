#include "platform/drawing/MeshFile.h"

#include <cstring>
#include <type_traits>

#include "platform/drawing/Mesh.h"
#include "platform/scene/Asset.h"

namespace Platform {

namespace {

constexpr std::string_view s_mark = "MESH1";

// One after the other: how many, then that many.
template <class Visit>
void EachList(auto& mesh, const Visit& visit) {
    visit(mesh.Vertices);
    visit(mesh.Normals);
    visit(mesh.TexCoords);
    visit(mesh.TexCoords2);
    visit(mesh.Colors);
    visit(mesh.BoneWeights);
    visit(mesh.BindPoses);
}

void PutCount(std::string& to, size_t count) {
    const auto number = uint32_t(count);
    to.append(reinterpret_cast<const char*>(&number), sizeof number);
}

template <class T>
void Put(std::string& to, const std::vector<T>& list) {
    static_assert(std::is_standard_layout_v<T>);
    PutCount(to, list.size());
    to.append(reinterpret_cast<const char*>(list.data()), list.size() * sizeof(T));
}

class Reader {
  public:
    explicit Reader(std::string_view bytes) : _rest(bytes) {}

    uint32_t Count(size_t smallest) {
        uint32_t count = 0;
        if (_rest.size() < sizeof count) return Fail();
        std::memcpy(&count, _rest.data(), sizeof count);
        _rest.remove_prefix(sizeof count);
        return count > _rest.size() / smallest ? Fail() : count;
    }

    template <class T>
    void Read(std::vector<T>& list) {
        list.resize(Count(sizeof(T)));
        if (list.empty()) return;
        std::memcpy(static_cast<void*>(list.data()), _rest.data(), list.size() * sizeof(T));
        _rest.remove_prefix(list.size() * sizeof(T));
    }

    bool IsWhole() const { return !_failed && _rest.empty(); }

  private:
    uint32_t Fail() {
        _failed = true;
        _rest = {};
        return 0;
    }

    std::string_view _rest;
    bool _failed = false;
};

Result<AssetType::Maker> DecodeMesh(const std::string& address, std::string bytes) {
    auto mesh = UnpackMesh(bytes);
    if (!mesh) return Failure{address + ": " + mesh.Error()};
    (*mesh)->Name = address;
    return AssetType::Maker([mesh = std::move(*mesh)] { return mesh; });
}
const RegisterAsset<Mesh> s_mesh("Mesh", &DecodeMesh);

}

std::string PackMesh(const Mesh& mesh) {
    std::string bytes(s_mark);
    EachList(mesh, [&](const auto& list) { Put(bytes, list); });
    PutCount(bytes, mesh.SubMeshes.size());
    for (const auto& triangles : mesh.SubMeshes) Put(bytes, triangles);
    return bytes;
}

Result<std::shared_ptr<Mesh>> UnpackMesh(std::string_view bytes) {
    if (!bytes.starts_with(s_mark)) return Failure{"this is no mesh"};
    Reader reader(bytes.substr(s_mark.size()));
    const auto mesh = std::make_shared<Mesh>();
    EachList(*mesh, [&](auto& list) { reader.Read(list); });
    mesh->SubMeshes.resize(reader.Count(sizeof(uint32_t)));
    for (auto& triangles : mesh->SubMeshes) reader.Read(triangles);
    if (!reader.IsWhole()) return Failure{"the mesh is cut short"};
    try {
        mesh->Check();
    } catch (const Error& error) {
        return Failure{error.what()};
    }
    mesh->RecalculateBounds();
    return mesh;
}

}
