/*
 * Holds the data of one emote: clip kits for the body, hat and cloak, the template of an effect,
 * and sounds.
 */
#pragma once

#include "data/sound/SoundDefs.h"
#include "world/views/animation/AnimationKit.h"

namespace World {

// All that one emote shows and sounds.
class EmotionKit : public DataAsset {
  public:
    bool HideWeapons = false;
    Asset<AnimationKit> CharacterAnimations, HatAnimations, CloakAnimations;
    Asset<SceneObject> Skill;
    SoundList Sounds;
    FIELDS(HideWeapons, CharacterAnimations, HatAnimations, CloakAnimations, Skill, Sounds);
};

}
