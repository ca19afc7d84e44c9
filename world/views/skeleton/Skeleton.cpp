/*
 * Finds bones by the hash of their name. SetBones takes the hashes in ascending order with a
 * parallel list of bone indices, fills a direct table for the key bones and records the current
 * pose. IndexOf asks that table first and searches the hashes for other names, and the lookups by
 * name or hash rest on it.
 */
#include "world/views/skeleton/Skeleton.h"

#include <algorithm>
#include <numeric>

#include "platform/core/Text.h"
#include "platform/frame/Random.h"
#include "platform/scene/ComponentFields.h"

namespace World {

COMPONENT(Skeleton);

int32_t Skeleton::StringToHash(std::string_view text) {
    // Unsigned, so that long names wrap around instead of overflowing. "AB" gives 31 * 65 + 66 =
    // 2081.
    uint32_t hash = 0;
    for (const char16_t unit : ToUtf16(text)) hash = 31 * hash + unit;
    return int32_t(hash);
}

int32_t Skeleton::GetKeyBoneIndex(int32_t hash) {
    // Hashed once, at the first call. A name's place in this list is its slot in _keyBones.
    static const auto hashes = [] {
        constexpr const char* names[KeyBoneCount] = {
            "L_Foot",     "L_Hand",          "R_Foot", "R_Hand",   "L_LowerArm", "L_ShoulderArmor",
            "R_LowerArm", "R_ShoulderArmor", "Belt",   "L_Skirt0", "Root",       "R_Skirt0",
            "Spine",      "L_Weapon",        "Head",   "Hips",     "Chest",      "R_Weapon"};
        std::array<int32_t, KeyBoneCount> all;
        std::ranges::transform(names, all.begin(), &StringToHash);
        return all;
    }();
    const auto found = std::ranges::find(hashes, hash);
    return found == hashes.end() ? -1 : int32_t(found - hashes.begin());
}

// A template names only the bones.
void Skeleton::OnCreated() {
    const auto hashOf = [&](int32_t bone) { return StringToHash(_bones[size_t(bone)]->Name()); };
    std::vector<int32_t> indices(_bones.size()), hashes;
    std::iota(indices.begin(), indices.end(), 0);
    // Sorts the indices, not the bones: hashes 30, 10, 20 give the indices 1, 2, 0 and then the
    // hashes 10, 20, 30.
    std::ranges::sort(indices, {}, hashOf);
    std::ranges::transform(indices, std::back_inserter(hashes), hashOf);
    SetBones(_rootTransform.Get(), _bones, std::move(hashes), std::move(indices));
}

void Skeleton::OnStart() {
    const float hue = Random::Range(0.0f, 6.0f);
    const auto channel = [&](float shift) {
        // Turns a hue from 0 to 6 into one channel of a fully saturated color. At hue 1 the shifts
        // 0, 4 and 2 give 1, 1 and 0, which is yellow.
        return std::clamp(std::abs(std::fmod(hue + shift, 6.0f) - 3) - 1, 0.0f, 1.0f);
    };
    Color = {channel(0), channel(4), channel(2), 1};
}

void Skeleton::SetBones(SceneObject* root, std::vector<Ref<SceneObject>> bones,
                        std::vector<int32_t> nameHashes, std::vector<int32_t> bonesIndices) {
    _rootTransform = root;
    _bones = std::move(bones);
    _nameHashes = std::move(nameHashes);
    _bonesIndices = std::move(bonesIndices);

    // Key bones of an earlier set must not linger where the new one lacks them.
    std::ranges::fill(_keyBones, -1);
    for (size_t i = 0; i < _nameHashes.size(); ++i) {
        const int32_t key = GetKeyBoneIndex(_nameHashes[i]);
        // Where a key name occurs twice, the later entry wins.
        if (key >= 0) _keyBones[size_t(key)] = _bonesIndices.at(i);
    }
    _importPoses.clear();
    for (const Ref<SceneObject>& bone : _bones)
        _importPoses.push_back({bone->LocalPosition(), bone->LocalRotation(), bone->LocalScale()});
}

void Skeleton::SetAttachments(const std::vector<LegacyAttachment>& attachments) {
    _attachments.clear();
    // Bone names are stored as hashes, the form that IndexOf takes.
    for (const LegacyAttachment& attachment : attachments)
        _attachments.push_back({attachment.Name, StringToHash(attachment.Bone), attachment.Offset});
}

int32_t Skeleton::IndexOf(int32_t hash) const {
    // For a key bone the table's answer is final, even when it is -1.
    if (const int32_t key = GetKeyBoneIndex(hash); key >= 0) return _keyBones[size_t(key)];
    // Relies on ascending hashes; in any other order existing bones would be missed.
    const auto found = std::ranges::lower_bound(_nameHashes, hash);
    if (found == _nameHashes.end() || *found != hash) return -1;
    return _bonesIndices.at(size_t(found - _nameHashes.begin()));
}

SceneObject* Skeleton::GetBoneOtherwise(int32_t hash, SceneObject* fallback) const {
    const int32_t index = IndexOf(hash);
    return index < 0 ? fallback : (*this)[index];
}

void Skeleton::GetBoneNames(std::vector<std::string>& names, std::vector<int32_t>& hashes) const {
    hashes = _nameHashes;
    names.clear();
    // Follows the index list, so that each name stands at the same place as its hash.
    for (const int32_t index : _bonesIndices) names.push_back(_bones.at(size_t(index))->Name());
}

void Skeleton::GoToBindPose() {
    for (size_t i = 0; i < _importPoses.size(); ++i) {
        // A bone may have gone since its pose was recorded; the others are still put back.
        if (!_bones[i]) continue;
        _bones[i]->SetLocalPosition(_importPoses[i].Position);
        _bones[i]->SetLocalRotation(_importPoses[i].Rotation);
        _bones[i]->SetLocalScale(_importPoses[i].Scale);
    }
}

}
