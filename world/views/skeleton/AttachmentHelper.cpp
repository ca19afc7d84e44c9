/*
 * Resolves an attachment or bone name to a bone, then either moves an object there once in world
 * space or parents it below the bone. Attachment names go through the table to a bone and an
 * offset; bone names go straight to the skeleton. Lookups by attachment name reorder the table, so
 * those methods are not const.
 */
#include "world/views/skeleton/AttachmentHelper.h"

#include <algorithm>

namespace World {

namespace {

void AttachSceneObject(SceneObject& object, const LegacyBone& bone, const Placement& placement,
                       bool preserveScale) {
    object.SetParent(bone.Transform.Get(), Keep::Local);
    object.SetLocalPosition(placement.Offset);
    object.SetLocalRotation(placement.Rotation);
    // Dividing by the bone's accumulated scale cancels what the parents will multiply in: a
    // placement of 1 below a bone of 2 becomes 0.5 locally, and 1 again in the world.
    object.SetLocalScale(preserveScale ? placement.Scale / bone.Scale : placement.Scale);
}

}

bool AttachmentHelper::HasAttachment(AttachmentName name) const {
    return std::ranges::count(_attachments, name, &LegacyAttachment::Name) > 0;
}

// The result refers to the table's front slot, which a later call for another name overwrites by
// its swap. Copy what has to last longer.
const LegacyAttachment& AttachmentHelper::GetAttachment(AttachmentName name) {
    static const LegacyAttachment none{};
    const auto found = std::ranges::find(_attachments, name, &LegacyAttachment::Name);
    if (name == AttachmentName::None || found == _attachments.end()) return none;
    // Only two entries trade places: asking for C in A, B, C leaves C, B, A.
    if (found != _attachments.begin()) std::iter_swap(found, _attachments.begin());
    return _attachments.front();
}

AttachmentHelper::Point AttachmentHelper::GetAttachmentBoneAndOffset(AttachmentName name) {
    const LegacyAttachment& attachment = GetAttachment(name);
    if (const LegacyBone* bone = _skeleton->GetBone(attachment.Bone)) return {*bone, attachment.Offset};
    // The offset is dropped with the missing bone, as it was measured from that bone and not from
    // the root.
    return {_skeleton->GetRootBone(), {}};
}

glm::vec3 AttachmentHelper::Mirrored(const glm::vec3& offset) const {
    // Offsets are given for a unit that faces right; facing left, (0.5, 1, 0) becomes (-0.5, 1,
    // 0).
    return {_unitFacing == Facing::Left ? -offset.x : offset.x, offset.y, offset.z};
}

glm::vec3 AttachmentHelper::GetAttachmentPosition(AttachmentName name) {
    const Point point = GetAttachmentBoneAndOffset(name);
    // Mirrored before the transform, so the flip is along the bone's own x axis.
    return point.Bone.LocalToWorldSpace(Mirrored(point.Offset));
}

SceneObject& AttachmentHelper::GetAttachmentTransform(AttachmentName name) {
    return *GetAttachmentBoneAndOffset(name).Bone.Transform;
}

void AttachmentHelper::MoveTo(SceneObject& object, const glm::vec3& position,
                              const Placement& placement) const {
    // Here the offset is added along the world's axes, whatever the rotation of the bone. The
    // scale below is local, so the object's present parent still counts.
    object.SetWorldPosition(position + Mirrored(placement.Offset));
    object.SetWorldRotation(placement.Rotation);
    object.SetLocalScale(placement.Scale);
}

void AttachmentHelper::MoveTo(SceneObject& object, AttachmentName name, const Placement& placement) {
    MoveTo(object, GetAttachmentPosition(name), placement);
}

void AttachmentHelper::MoveTo(SceneObject& object, std::string_view boneName,
                              const Placement& placement) const {
    MoveTo(object, GetBonePosition(boneName), placement);
}

void AttachmentHelper::AttachTo(SceneObject& object, AttachmentName name, Placement placement,
                                bool preserveScale) {
    const Point point = GetAttachmentBoneAndOffset(name);
    // Both offsets lie in the bone's space and simply add up, without mirroring. The placement is
    // taken by value, so the caller's stays as it was.
    placement.Offset += point.Offset;
    AttachSceneObject(object, point.Bone, placement, preserveScale);
}

void AttachmentHelper::AttachTo(SceneObject& object, std::string_view boneName, const Placement& placement,
                                bool preserveScale) const {
    AttachSceneObject(object, GetBone(boneName), placement, preserveScale);
}

}
