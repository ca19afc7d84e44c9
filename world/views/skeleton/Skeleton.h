#pragma once

#include <array>

#include "platform/core/Event.h"
#include "world/views/ViewTypes.h"

namespace World {

// The bones of a model as a table that comes with it, found by the hashes of their names.
// Nothing uses it yet.
class Skeleton : public Component {
  public:
    struct Attachment {
        AttachmentName Name{};
        int32_t BoneNameHash = 0;
        glm::vec3 Offset{};
        FIELDS(Name, BoneNameHash, Offset);
    };

    // For tools that draw it.
    Platform::Color Color{1, 1, 1, 1};
    float BoneSize = 1;
    bool DrawSkeleton = false;
    static inline Event<Skeleton&> Enabled, Disabled;

    static int32_t StringToHash(std::string_view text);
    // Among the bones that are found without a search; -1 for any other.
    static int32_t GetKeyBoneIndex(int32_t hash);

    // The hashes ascend; each has the index of its bone beside it. The pose of this moment is the bind pose.
    void SetBones(SceneObject* root, std::vector<Ref<SceneObject>> bones, std::vector<int32_t> nameHashes,
                  std::vector<int32_t> bonesIndices);
    void SetAttachments(const std::vector<LegacyAttachment>& attachments);
    const std::vector<Attachment>& Attachments() const { return _attachments; }

    int32_t BoneCount() const { return int32_t(_nameHashes.size()); }
    SceneObject* operator[](int32_t index) const { return _bones.at(size_t(index)).Get(); }
    SceneObject* GetRootTransform() const { return _rootTransform.Get(); }
    // -1 where there is no such bone.
    int32_t IndexOf(int32_t hash) const;
    SceneObject* GetBoneOtherwise(int32_t hash, SceneObject* fallback) const;
    SceneObject* GetBone(int32_t hash) const { return GetBoneOtherwise(hash, nullptr); }
    SceneObject* GetBone(std::string_view name) const { return GetBone(StringToHash(name)); }
    SceneObject* GetBoneOrRoot(int32_t hash) const { return GetBoneOtherwise(hash, GetRootTransform()); }
    SceneObject* GetBoneOrRoot(std::string_view name) const { return GetBoneOrRoot(StringToHash(name)); }
    // In the order of the hashes.
    void GetBoneNames(std::vector<std::string>& names, std::vector<int32_t>& hashes) const;

    void GoToBindPose();

    void OnCreated() override;
    void OnStart() override;
    void OnEnabled() override { Enabled.Raise(*this); }
    void OnDisabled() override { Disabled.Raise(*this); }

    FIELDS(AS(_rootTransform, "root"), _bones, _attachments, BoneSize, DrawSkeleton);

  private:
    static constexpr size_t KeyBoneCount = 18;

    struct Pose {
        glm::vec3 Position;
        glm::quat Rotation;
        glm::vec3 Scale;
    };

    Ref<SceneObject> _rootTransform;
    std::vector<Ref<SceneObject>> _bones;
    std::vector<int32_t> _nameHashes, _bonesIndices;
    std::vector<int32_t> _keyBones = std::vector<int32_t>(KeyBoneCount, -1);
    std::vector<Pose> _importPoses;
    std::vector<Attachment> _attachments;
};

}
