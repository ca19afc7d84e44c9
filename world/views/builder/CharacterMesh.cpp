/*
 * Merges the parts of a character's body into one mesh with five sub-meshes and paints their
 * textures into one picture. Parts and textures are gathered first with AddMesh and SetTexture;
 * the Build methods then make the whole or share one already made from the same parts. The table
 * of slots ties both halves together: it moves texture coordinates into the cell that belongs to
 * the slot. Eyes and mouth stay outside the picture and keep materials of their own.
 */
#include "world/views/builder/CharacterMesh.h"

#include <bitset>
#include <map>

#include "platform/core/Format.h"
#include "platform/core/Id.h"
#include "platform/drawing/Graphics.h"
#include "platform/drawing/materials/Material.h"
#include "platform/drawing/materials/Shader.h"
#include "platform/drawing/pictures/RenderTexture.h"
#include "world/views/skeleton/CharacterComponent.h"

namespace World {

namespace {

// These values index both the sub-meshes and the materials of the race's model, so the two must
// keep the same order.
enum SubMesh : size_t { HairMesh, FaceMesh, EyesMesh, MouthMesh, BodyMesh, SubMeshCount };

// Each body slot needs a row, as AddMesh uses the one it finds without checking.
struct SlotRow {
    BodySlot Slot;
    SubMesh Goes;
    size_t Capacity;
    // Its place in the picture: which cell, and how large the cells are.
    glm::vec2 Cell, CellSize;
};

// In the order of the mesh's vertices.
constexpr SlotRow s_slots[] = {
    {BodySlot::Hair, HairMesh, 9, {0, 1}, {0.25f, 0.5f}},
    {BodySlot::Face, FaceMesh, 4, {3, 3}, {0.25f, 0.25f}},
    {BodySlot::Arms, BodyMesh, 1, {2, 0}, {0.25f, 0.5f}},
    {BodySlot::Chest, BodyMesh, 1, {0, 0}, {0.25f, 0.5f}},
    {BodySlot::Pants, BodyMesh, 1, {1, 0}, {0.25f, 0.5f}},
    {BodySlot::Boots, BodyMesh, 1, {2, 1}, {0.25f, 0.5f}},
    {BodySlot::Eyes, EyesMesh, 1, {0, 0}, {1, 1}},
    {BodySlot::Mouth, MouthMesh, 1, {0, 0}, {1, 1}},
};

// The passes of the shader that paints the cells.
constexpr BodySlot s_passes[] = {BodySlot::Chest, BodySlot::Pants, BodySlot::Arms,
                                 BodySlot::Boots, BodySlot::Face,  BodySlot::Hair};

// Zeros for a part that has none.
void AppendInCell(std::vector<glm::vec2>& to, const std::vector<glm::vec2>& from, size_t count,
                  const SlotRow& slot) {
    // A face coordinate of (0.5, 0.5) becomes (0.5 + 3) * 0.25 = 0.875 on both axes; the same one
    // on hair becomes (0.125, 0.75).
    for (const glm::vec2& place : from) to.push_back((place + slot.Cell) * slot.CellSize);
    // The count is that of all vertices merged so far. Without this, a part lacking coordinates
    // would shift those of all later parts onto the wrong vertices.
    to.resize(count);
}

// Only the first sub-mesh of a part is read; the slot decides where its triangles go.
void Append(Mesh& merged, const Mesh& part, const SlotRow& slot) {
    const std::vector<int32_t>& triangles = part.SubMeshes.at(0);
    if (triangles.size() > CharacterMesh::MostIndicesOfPart)
        throw ArgumentOutOfRange(part.Name, Format("A part of a body has {0} indices", triangles.size()));
    // Taken before the part's vertices are added: with 100 merged already, the part's index 5
    // becomes 105.
    const auto first = int32_t(merged.Vertices.size());
    for (const int32_t index : triangles) merged.SubMeshes[slot.Goes].push_back(first + index);

    const auto append = [](auto& to, const auto& from) { to.insert(to.end(), from.begin(), from.end()); };
    append(merged.Vertices, part.Vertices);
    append(merged.Normals, part.Normals);
    append(merged.BoneWeights, part.BoneWeights);
    AppendInCell(merged.TexCoords, part.TexCoords, merged.Vertices.size(), slot);
    AppendInCell(merged.TexCoords2, part.TexCoords2, merged.Vertices.size(), slot);
}

// What is made of the same parts is made once, for as long as somebody has it: in a town many wear the same.
template <class Whole>
std::shared_ptr<Whole> MadeOnce(std::vector<int32_t> partIds, const auto& make) {
    // Each type of whole has its own map. The weak pointers keep nothing alive; the callers'
    // shared ones do.
    static std::map<std::vector<int32_t>, std::weak_ptr<Whole>> s_known;
    // Must come before the search: an expired entry would give a null pointer.
    std::erase_if(s_known, [](const auto& known) { return known.second.expired(); });
    if (const auto known = s_known.find(partIds); known != s_known.end()) return known->second.lock();
    const std::shared_ptr<Whole> whole = make();
    s_known.emplace(std::move(partIds), whole);
    return whole;
}

// Works on a copy, since the given material may be shared with other characters.
Asset<Material> CreateMaterial(std::string name, const Asset<Material>& material,
                               std::shared_ptr<Texture> texture) {
    const std::shared_ptr<Material> copy = material->Copy(std::move(name));
    copy->SetMainTexture(std::move(texture));
    return copy;
}

}

// Only the address is kept, so the part must live until the mesh is built. The tenth piece of hair
// or the second chest throws.
void CharacterMesh::AddMesh(BodySlot slot, const CharacterComponent& part) {
    auto& parts = _parts[size_t(slot)];
    if (parts.size() == std::ranges::find(s_slots, slot, &SlotRow::Slot)->Capacity)
        throw ArgumentOutOfRange(NameOf(slot), "Too many parts of a body");
    parts.push_back(&part);
}

void CharacterMesh::SetTexture(BodySlot slot, std::shared_ptr<Texture> texture) {
    _textures[size_t(slot)] = std::move(texture);
}

std::shared_ptr<Mesh> CharacterMesh::BuildMesh() const {
    std::vector<int32_t> ids;
    for (const auto& parts : _parts) {
        for (const CharacterComponent* part : parts) ids.push_back(part->InstanceId());
        // Closes each slot. Without it, part 7 in the first slot and part 7 in the second would
        // share the key 7 instead of having 7, 0, 0 and 0, 7, 0.
        ids.push_back(0);
    }
    return MadeOnce<Mesh>(std::move(ids), [this] { return MergeParts(); });
}

std::shared_ptr<Mesh> CharacterMesh::MergeParts() const {
    const auto mesh = std::make_shared<Mesh>();
    mesh->Name = "Mesh";
    // Sized in advance, so a slot without parts leaves an empty sub-mesh and the materials still
    // line up.
    mesh->SubMeshes.resize(SubMeshCount);
    mesh->BindPoses.assign(MostBones, glm::mat4(1));
    // The first part that names a bone says how it stands at rest.
    std::bitset<MostBones> posed;
    for (const SlotRow& slot : s_slots) {
        for (const CharacterComponent* part : _parts[size_t(slot.Slot)]) {
            Append(*mesh, *part->mesh, slot);
            for (size_t i = 0; i < part->BindPoses().size(); ++i) {
                const auto bone = size_t(part->GetBoneIndex(i));
                // Also catches a negative index, which becomes a huge number when cast to size_t.
                if (bone >= MostBones)
                    throw ArgumentOutOfRange(part->mesh->Name, "A body has too many bones");
                if (!posed[bone]) mesh->BindPoses[bone] = part->BindPoses()[i];
                posed[bone] = true;
            }
        }
    }
    mesh->RecalculateBounds();
    mesh->Upload();
    return mesh;
}

std::shared_ptr<Texture> CharacterMesh::BuildTexture() const {
    std::vector<int32_t> ids;
    for (const BodySlot slot : s_passes) {
        const std::shared_ptr<Texture>& part = _textures[size_t(slot)];
        // One entry for each pass, with 0 for a missing texture, so the position tells the slot
        // and no separator is needed.
        ids.push_back(part ? part->InstanceId() : 0);
    }
    return MadeOnce<Texture>(std::move(ids), [this] { return PaintParts(); });
}

std::shared_ptr<Texture> CharacterMesh::PaintParts() const {
    static const int32_t partProperty = Id("_Texture");
    Material painter(Shader::Find("Hidden/Tovanel/Internal-CharacterTexturesBuilder"));
    // Each pass reads what the one before has painted. The last target is kept: reading it back would stall.
    const std::shared_ptr<RenderTexture> targets[] = {
        RenderTexture::Borrow(TextureWidth, TextureHeight),
        std::make_shared<RenderTexture>(TextureWidth, TextureHeight)};
    // Passes alternate between the targets, the first writing to targets[0]. With six, the last
    // writes to targets[1], the one returned; an odd number would end in the borrowed one.
    static_assert(std::size(s_passes) % 2 == 0);
    // The first pass has nothing painted before it, so it starts from black.
    Texture* source = Texture::Black().get();
    for (size_t pass = 0; pass < std::size(s_passes); ++pass) {
        painter.SetTexture(partProperty, _textures[size_t(s_passes[pass])]);
        Graphics::Copy(*source, targets[pass % 2].get(), painter, int(pass));
        source = targets[pass % 2].get();
    }
    targets[0]->Discard();
    return targets[1];
}

std::vector<Asset<Material>> CharacterMesh::BuildMaterials(std::vector<Asset<Material>> materials) const {
    // Checked before any is indexed. Materials beyond the fifth are handed back unchanged.
    if (materials.size() < SubMeshCount) throw ArgumentError("The model of a race needs five materials");
    const std::shared_ptr<Texture> texture = BuildTexture();
    materials[HairMesh] = CreateMaterial("Hair", materials[HairMesh], texture);
    // Body and face share one copy, made from the face's material; the body's own is replaced.
    materials[BodyMesh] = materials[FaceMesh] = CreateMaterial("Armor", materials[FaceMesh], texture);
    // The copy loses its main texture, because the painted picture has no cell for eyes or mouth.
    materials[EyesMesh] = CreateMaterial("Eyes", materials[EyesMesh], nullptr);
    materials[MouthMesh] = CreateMaterial("Mouth", materials[MouthMesh], nullptr);
    return materials;
}

}
