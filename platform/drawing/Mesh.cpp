/*
 * Packs a mesh's separate lists into one vertex buffer and one index buffer on the device, and
 * draws parts of them. Upload does this after Check; IsSolid and Draw call it themselves while
 * there is no vertex array yet, so they can throw what Check throws. After that, changed lists go
 * unnoticed until somebody calls Upload again: the parts and the solid mark describe what was last
 * uploaded, not what the lists hold now.
 */
#include "platform/drawing/Mesh.h"

#include <algorithm>
#include <cstddef>
#include <glm/geometric.hpp>

#include "platform/core/Error.h"
#include "platform/drawing/DrawList.h"
#include "platform/drawing/Gl.h"

namespace Platform {

namespace {

// The layout of one vertex in the buffer. DescribeVertices tells the device the same fields, so a
// change here needs one there.
struct DeviceVertex {
    glm::vec3 Position;
    glm::vec3 Normal;
    glm::vec2 TexCoord;
    glm::vec2 TexCoord2;
    uint32_t Color = 0xffffffff;
    uint8_t Bones[4] = {};
    float Weights[4] = {};
};

void DescribeVertices() {
    const auto add = [](GLuint attribute, GLint size, GLenum type, size_t offset) {
        Gl::DescribeField(attribute, size, type, sizeof(DeviceVertex), offset);
    };
    add(0, 3, GL_FLOAT, offsetof(DeviceVertex, Position));
    add(1, 2, GL_FLOAT, offsetof(DeviceVertex, TexCoord));
    add(2, 4, GL_UNSIGNED_BYTE, offsetof(DeviceVertex, Color));
    add(3, 2, GL_FLOAT, offsetof(DeviceVertex, TexCoord2));
    add(4, 3, GL_FLOAT, offsetof(DeviceVertex, Normal));
    glVertexAttribIPointer(5, 4, GL_UNSIGNED_BYTE, sizeof(DeviceVertex),
                           reinterpret_cast<const void*>(offsetof(DeviceVertex, Bones)));
    glEnableVertexAttribArray(5);
    add(6, 4, GL_FLOAT, offsetof(DeviceVertex, Weights));
}

}

Mesh::~Mesh() {
    Gl::Free(Gl::Kind::VertexArray, _array);
    Gl::Free(Gl::Kind::Buffer, _vertexBuffer);
    Gl::Free(Gl::Kind::Buffer, _indexBuffer);
}

void Mesh::RecalculateBounds() {
    Bounds = {};
    if (Vertices.empty()) return;
    // Begins at a vertex instead of zero, so that a mesh away from the origin is not stretched to
    // it. Vertices at x 2 and 6 give centre 4 and size 4.
    glm::vec3 min = Vertices[0], max = min;
    for (const glm::vec3& vertex : Vertices) {
        min = glm::min(min, vertex);
        max = glm::max(max, vertex);
    }
    Bounds = Bounds3((min + max) * 0.5f, max - min);
}

void Mesh::RecalculateNormals() {
    // The loops below use indices unchecked. Old normals are checked too: if vertices were added
    // since, empty Normals first, or this throws.
    Check();
    Normals.assign(Vertices.size(), {});
    for (const auto& triangles : SubMeshes)
        for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
            const size_t a = size_t(triangles[i]), b = size_t(triangles[i + 1]), c = size_t(triangles[i + 2]);
            // Clockwise is the front in a left-handed world.
            const glm::vec3 normal = glm::cross(Vertices[b] - Vertices[a], Vertices[c] - Vertices[a]);
            // The cross product is as long as twice the triangle's area, so large triangles count
            // for more in a shared corner.
            for (const size_t corner : {a, b, c}) Normals[corner] += normal;
        }
    // A vertex that no triangle uses, or whose normals cancel out, keeps a zero normal instead of
    // being divided by zero.
    for (glm::vec3& normal : Normals)
        if (const float length = glm::length(normal); length > 0) normal /= length;
}

void Mesh::Check() const {
    const auto fits = [&](const char* what, size_t size) {
        // An empty list passes, as it means that the mesh goes without these values.
        if (size && size != Vertices.size())
            throw ArgumentError("Mesh \"" + Name + "\" has " + std::to_string(size) + " " + what + " for " +
                                std::to_string(Vertices.size()) + " vertices");
    };
    fits("normals", Normals.size());
    fits("texture coordinates", TexCoords.size());
    fits("second texture coordinates", TexCoords2.size());
    fits("colours", Colors.size());
    fits("bone weights", BoneWeights.size());
    for (const auto& triangles : SubMeshes) {
        if (triangles.size() % 3) throw ArgumentError("Mesh \"" + Name + "\" has a part of a triangle");
        for (const int32_t index : triangles)
            if (index < 0 || size_t(index) >= Vertices.size())
                throw ArgumentOutOfRange("vertex " + std::to_string(index) + " of mesh \"" + Name + "\"");
    }
    for (const BoneWeight& weight : BoneWeights)
        for (const int32_t bone : weight.Bones)
            if (bone < 0 || bone >= MostBones)
                throw ArgumentOutOfRange("bone " + std::to_string(bone) + " of mesh \"" + Name + "\"");
    if (BindPoses.size() > size_t(MostBones)) throw ArgumentOutOfRange("bind poses of mesh \"" + Name + "\"");
}

void Mesh::Upload() {
    Check();
    // Each vertex starts with zeros and opaque white, which remain wherever the mesh has no list
    // for a field.
    std::vector<DeviceVertex> vertices(Vertices.size());
    for (size_t i = 0; i < vertices.size(); ++i) {
        DeviceVertex& vertex = vertices[i];
        vertex.Position = Vertices[i];
        if (!Normals.empty()) vertex.Normal = Normals[i];
        if (!TexCoords.empty()) vertex.TexCoord = TexCoords[i];
        if (!TexCoords2.empty()) vertex.TexCoord2 = TexCoords2[i];
        if (!Colors.empty()) vertex.Color = DrawList::Pack(Colors[i]);
        if (BoneWeights.empty()) continue;
        // Check has kept bones within 0 to 63, so they fit into a byte.
        for (size_t b = 0; b < 4; ++b) vertex.Bones[b] = uint8_t(BoneWeights[i].Bones[b]);
        std::copy_n(BoneWeights[i].Weights.data(), 4, vertex.Weights);
    }
    // The topmost byte must be 255: 0xffffffff passes, while 0x80ffffff gives 128 and makes the
    // mesh not solid. Without a colour list every vertex is white and passes.
    _solid = std::ranges::all_of(vertices, [](const auto& vertex) { return vertex.Color >> 24 == 255; });
    std::vector<int32_t> triangles;
    _parts.clear();
    for (const auto& part : SubMeshes) {
        // Noted before the indices are appended, so First is where they will begin, counted in
        // indices: parts of 6 and 3 indices become {6, 0} and {3, 6}.
        _parts.push_back({int32_t(part.size()), triangles.size()});
        triangles.insert(triangles.end(), part.begin(), part.end());
    }

    Gl::Start();
    // A later upload refills the same buffers, and the vertex array's description of them still
    // holds.
    const bool first = !_array;
    if (first) {
        glGenVertexArrays(1, &_array);
        glGenBuffers(1, &_vertexBuffer);
        glGenBuffers(1, &_indexBuffer);
    }
    Gl::EditVertices(_array);
    glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer);
    // The vertex array remembers this binding, so the array has to be chosen before it.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indexBuffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size() * sizeof(DeviceVertex)), vertices.data(),
                 GL_STATIC_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(triangles.size() * sizeof(int32_t)), triangles.data(),
                 GL_STATIC_DRAW);
    if (first) DescribeVertices();
}

bool Mesh::IsSolid() {
    if (!_array) Upload();
    return _solid;
}

void Mesh::Draw(int subMesh) {
    if (!_array) Upload();
    // A part that is unknown or empty draws nothing. One added to SubMeshes since the last upload
    // is still unknown here.
    if (subMesh < 0 || size_t(subMesh) >= _parts.size() || !_parts[size_t(subMesh)].Count) return;
    const Part& part = _parts[size_t(subMesh)];
    Gl::UseVertices(_array);
    Gl::DrawTriangles(part.First, size_t(part.Count));
}

}
