/*
 * Turns meshes into bytes and back, and registers the reading side for assets of the kind "Mesh".
 * Name and bounds are not in the bytes: the name comes from the address, and the bounds are
 * reckoned again.
 */
#include "platform/drawing/MeshFile.h"

#include "platform/core/PackedLists.h"
#include "platform/drawing/Mesh.h"
#include "platform/scene/Asset.h"

namespace Platform {

namespace {

constexpr std::string_view FileMark = "MESH1";

// Writing and reading both go through this order, so it is part of the format: changing it makes
// bytes packed earlier unreadable.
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

Result<AssetType::Maker> DecodeMesh(const std::string& address, std::string bytes) {
    auto mesh = UnpackMesh(bytes);
    if (!mesh) return Failure{address + ": " + mesh.Error()};
    (*mesh)->Name = address;
    // The maker holds one mesh and returns that same one at each call, so its users share changes.
    return AssetType::Maker([mesh = std::move(*mesh)](AssetFinder&) { return mesh; });
}
const RegisterAsset<Mesh> s_mesh("Mesh", &DecodeMesh);

}

std::string PackMesh(const Mesh& mesh) {
    PackedWriter writer(FileMark);
    EachList(mesh, [&](const auto& list) { writer.Put(list); });
    writer.Put(uint32_t(mesh.SubMeshes.size()));
    for (const auto& triangles : mesh.SubMeshes) writer.Put(triangles);
    return writer.Take();
}

Result<std::shared_ptr<Mesh>> UnpackMesh(std::string_view bytes) {
    PackedReader reader(bytes, FileMark);
    const auto mesh = std::make_shared<Mesh>();
    EachList(*mesh, [&](auto& list) { reader.Read(list); });
    mesh->SubMeshes.resize(reader.Count(sizeof(uint32_t)));
    for (auto& triangles : mesh->SubMeshes) reader.Read(triangles);
    if (!reader.IsWhole()) return Failure{"this is no mesh, or it is cut short"};
    try {
        // Whole bytes may still hold indices beyond the vertices; the exception becomes a Failure
        // like that above.
        mesh->Check();
    } catch (const Error& error) {
        return Failure{error.what()};
    }
    mesh->RecalculateBounds();
    return mesh;
}

}
