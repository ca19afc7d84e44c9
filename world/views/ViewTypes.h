#pragma once

#include "data/masterdata/AnimationNames.h"
#include "data/masterdata/UnitParts.h"
#include "data/records/Facing.h"
#include "platform/core/Color.h"
#include "platform/core/Ref.h"
#include "platform/scene/Asset.h"
#include "platform/scene/SceneObject.h"

namespace Tovanel::Sound {
class SoundEntry;
}

// What all views of units speak of.
namespace World {

using namespace Platform;

using Data::AnimationName;
using Data::AttachmentName;
using Data::CastAnimationName;
using Data::DamageAnimationName;
using Data::ItemAttachment;
using Data::LegacyAttachment;

class AnimationKit;
class LegacyUnit;
class Skill;

using SoundList = std::vector<Asset<Tovanel::Sound::SoundEntry>>;

// False for an index outside the list. An empty entry is silent, and so is all without a sound manager.
bool PlaySoundOf(const SoundList& sounds, int32_t index, const glm::vec3& position);

namespace FacingUtils {

// Models look right; to look left they are mirrored.
void UpdateFacing(SceneObject& object, Facing facing);

}

template <class T>
T& GetOrAdd(SceneObject& object) {
    T* const found = object.Get<T>();
    return found ? *found : *object.Add<T>();
}

template <class T>
std::vector<Ref<T>> RefsOf(const std::vector<T*>& found) {
    return {found.begin(), found.end()};
}

}
