/*
 * Flattens a tree of objects into a list sorted by name, which lookups search by halves. After the
 * sort a bone's index is its number in the walk, not its place in the list.
 */
#include "world/views/skeleton/LegacySkeleton.h"

#include <algorithm>

namespace World {

LegacySkeleton::LegacySkeleton(SceneObject& root) {
    Collect(root, -1);
    // Stable, so of several bones with one name the first in the walk is the one found.
    std::ranges::stable_sort(_bones, {}, &LegacyBone::Name);
    // The sort has moved the root, so it is looked up again by its index 0.
    _root = size_t(std::ranges::find(_bones, 0, &LegacyBone::Index) - _bones.begin());
}

std::shared_ptr<LegacySkeleton> LegacySkeleton::OfModel(SceneObject& model) {
    SceneObject* const root = model.ChildByName("Root");
    return std::make_shared<LegacySkeleton>(root ? *root : model);
}

void LegacySkeleton::Collect(SceneObject& object, int32_t parent) {
    const auto index = int32_t(_bones.size());
    // During the walk index and place still agree, so the parent can be read directly.
    const glm::vec3 above = parent < 0 ? glm::vec3(1) : _bones[size_t(parent)].Scale;
    _bones.push_back({object, index, parent, object.Name(), above * object.LocalScale()});
    for (int i = 0; i < object.ChildCount(); ++i) Collect(*object.Child(i), index);
}

const LegacyBone* LegacySkeleton::GetBone(std::string_view boneName) const {
    const auto found = std::ranges::lower_bound(_bones, boneName, std::less<>(), &LegacyBone::Name);
    // The search yields the first name not below the wanted one, which may be a different name.
    return !boneName.empty() && found != _bones.end() && found->Name == boneName ? &*found : nullptr;
}

const LegacyBone& LegacySkeleton::GetBoneOrRoot(std::string_view boneName) const {
    const LegacyBone* const bone = GetBone(boneName);
    return bone ? *bone : GetRootBone();
}

int32_t LegacySkeleton::GetBoneIndex(std::string_view boneName) const {
    const LegacyBone* const bone = GetBone(boneName);
    return bone ? bone->Index : -1;
}

}
