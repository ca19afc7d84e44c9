/*
 * Two helpers for views: one plays an entry of a sound list at a position, the other mirrors an
 * object through the sign of its x scale.
 */
#include "world/views/ViewTypes.h"

#include "data/sound/SoundManager.h"

namespace World {

bool PlaySoundOf(const SoundList& sounds, int32_t index, const glm::vec3& position) {
    if (index < 0 || index >= std::ssize(sounds)) return false;
    auto* const manager = Tovanel::Sound::SoundManager::Get(false);
    if (manager && sounds[size_t(index)]) manager->PlaySoundEntry(*sounds[size_t(index)], position);
    return true;
}

void FacingUtils::UpdateFacing(SceneObject& object, Facing facing) {
    const glm::vec3 scale = object.LocalScale();
    // Only the sign is corrected, so 1.5 becomes -1.5 for left and a repeated call changes
    // nothing.
    const bool isWrong = facing == Facing::Right ? scale.x < 0 : scale.x > 0;
    if (isWrong) object.SetLocalScale({-scale.x, scale.y, scale.z});
}

}
