#pragma once

#include "world/views/skeleton/LegacySkeleton.h"
#include "world/views/skeleton/Placement.h"

namespace World {

// Puts things at the bones of a model, and at the named points that its table adds to them. What is unknown
// is the root.
class AttachmentHelper {
  public:
    AttachmentHelper(std::shared_ptr<const LegacySkeleton> skeleton,
                     std::vector<LegacyAttachment> attachments)
        : _skeleton(std::move(skeleton)), _attachments(std::move(attachments)) {}

    void SetFacing(Facing facing) { _unitFacing = facing; }

    bool HasAttachment(AttachmentName name) const;
    // An empty one for a name that the table lacks. What is asked for moves to the table's front.
    const LegacyAttachment& GetAttachment(AttachmentName name);
    glm::vec3 GetAttachmentPosition(AttachmentName name);
    SceneObject& GetAttachmentTransform(AttachmentName name);

    const LegacyBone& GetBone(std::string_view boneName) const { return _skeleton->GetBoneOrRoot(boneName); }
    SceneObject& GetBoneTransform(std::string_view boneName) const { return *GetBone(boneName).Transform; }
    glm::vec3 GetBonePosition(std::string_view boneName) const { return GetBone(boneName).Position(); }

    // There in the world, the offset mirrored with the unit; the object keeps its parent.
    void MoveTo(SceneObject& object, AttachmentName name, const Placement& placement);
    void MoveTo(SceneObject& object, std::string_view boneName, const Placement& placement) const;
    // Below the bone. With `preserveScale` the scales of the bones do not count.
    void AttachTo(SceneObject& object, AttachmentName name, Placement placement, bool preserveScale);
    void AttachTo(SceneObject& object, std::string_view boneName, const Placement& placement,
                  bool preserveScale) const;

  private:
    struct Point {
        const LegacyBone& Bone;
        glm::vec3 Offset;
    };

    Point GetAttachmentBoneAndOffset(AttachmentName name);
    glm::vec3 Mirrored(const glm::vec3& offset) const;
    void MoveTo(SceneObject& object, const glm::vec3& position, const Placement& placement) const;

    std::shared_ptr<const LegacySkeleton> _skeleton;
    std::vector<LegacyAttachment> _attachments;
    Facing _unitFacing = Facing::Right;
};

}
