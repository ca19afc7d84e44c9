/*
 * Places parts and bends them with a skeleton. A pose holds each bone relative to its parent, and
 * InModel multiplies these down the tree in one pass, which needs parents to come before their
 * children. Posed blends the resulting matrices by each vertex's weights.
 */
#include "tools/models/kit/Model.h"

#include <glm/gtc/matrix_transform.hpp>

namespace Models {

namespace {

void Move(Vertex& vertex, const glm::mat4& matrix) {
    vertex.Place = matrix * vec4(vertex.Place, 1);
    vertex.Normal = normalize(glm::mat3(matrix) * vertex.Normal);
}

}

glm::mat4 Placement::Matrix() const { return scale(translate(glm::mat4(1), Place) * mat4_cast(Turn), Scale); }

Parts Placed(Parts parts, const Placement& placement) {
    for (Part& part : parts)
        part.Shape = part.Shape.Scaled(placement.Scale).Turned(placement.Turn).Moved(placement.Place);
    return parts;
}

Pose AtRest(const Skeleton& bones) {
    Pose pose;
    for (const Bone& bone : bones)
        pose.push_back({bone.Parent < 0 ? bone.Place : bone.Place - bones[bone.Parent].Place, bone.Turn});
    return pose;
}

std::vector<glm::mat4> InModel(const Skeleton& bones, const Pose& pose) {
    std::vector<glm::mat4> matrices;
    for (size_t i = 0; i < bones.size(); ++i)
        matrices.push_back((bones[i].Parent < 0 ? glm::mat4(1) : matrices[bones[i].Parent]) *
                           pose[i].Matrix());
    return matrices;
}

Parts Posed(Parts parts, const Skeleton& bones, const Pose& pose) {
    std::vector<glm::mat4> matrices = InModel(bones, pose);
    const std::vector<glm::mat4> rest = InModel(bones, AtRest(bones));
    // The inverse takes a vertex from the model into its bone at rest and the pose's matrix brings
    // it out again, so the rest pose moves nothing. Weights must add up to 1 for that.
    for (size_t i = 0; i < bones.size(); ++i) matrices[i] *= inverse(rest[i]);
    for (Part& part : parts)
        for (Vertex& vertex : part.Shape.Vertices) {
            glm::mat4 sum(0);
            for (int i = 0; i < 4; ++i) sum += matrices[vertex.Bones[i]] * vertex.Weights[i];
            Move(vertex, sum);
        }
    return parts;
}

}
