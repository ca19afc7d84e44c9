/*
 * Attaches editing hints to the view classes, with one static Marked object for each class. A hint
 * without a name applies to the class, and one with a name to the field spelled that way. The
 * names are plain strings, so a field renamed in its class has to be renamed here as well.
 */
#include "foundation/FieldMarks.h"

#include "world/views/EmotionKit.h"
#include "world/views/LegacyUnit.h"
#include "world/views/MotionControl.h"
#include "world/views/animation/AnimatedObject.h"
#include "world/views/animation/AnimationKit.h"
#include "world/views/materials/MaterialAnimation.h"
#include "world/views/skeleton/BoneJiggler.h"
#include "world/views/skeleton/Skeleton.h"
#include "world/views/skills/AttackSkill.h"
#include "world/views/skills/SkillAnimatedObject.h"
#include "world/views/skills/SkillStateActions.h"

using namespace Foundation::FieldMarks;

namespace {

const Marked<World::LegacyUnit> s_legacyUnit{CustomEditClass{}};

const Marked<World::Skeleton> s_skeleton{
    CustomEditClass{},
    {"root", DisabledField{}},
    {"bones", ReorderableListOptions{.Title = "Bones", .Indices = true, .Expanded = false}},
    {"attachments", ReorderableListOptions{.Title = "Attachment points"}},
    {"BoneSize", FoldoutHeader{"As it is drawn"}},
};
const Marked<World::BoneJiggler> s_boneJiggler{SavePlaymodeChanges{}};

// Animations has two entries, since each entry carries a single mark.
const Marked<World::AnimationKit> s_animationKit{
    CustomEditClass{},
    {"Animations", NoLabel{}},
    {"Animations", ReorderableListOptions{.Title = "Clips by what they show", .Draggable = true}},
};
// Each header sits on the first field of its group in the order of EmotionKit's FIELDS:
// CharacterAnimations opens the three kits of clips, and Skill stands before Sounds.
const Marked<World::EmotionKit> s_emotionKit{
    CustomEditClass{},
    {"CharacterAnimations", FoldoutHeader{"Clips"}},
    {"Skill", FoldoutHeader{"Effects and sounds"}},
};
// The dotted name reaches WindStrength inside the WeatherVaneConfig member.
const Marked<World::AnimatedObject> s_animatedObject{{"WeatherVaneConfig.WindStrength", MinMax{0, 10}}};
const Marked<World::MotionControl> s_motionControl{
    SavePlaymodeChanges{},
    {"rotationMask", EnumMask{}},
    {"translationMask", EnumMask{}},
};
const Marked<World::MaterialAnimation> s_materialAnimation{SavePlaymodeChanges{}};

const Marked<World::AttackSkill> s_attackSkill{
    CustomEditClass{},
    {"hitInfo", FoldoutHeader{"Hits on enemies"}},
    {"allyHitInfo", FoldoutHeader{"Hits on friends"}},
};
const Marked<World::SkillAnimatedObject> s_skillAnimatedObject{{"Rotation", EulerAngles{}}};
// The pairs are bounds: 0 and 5 keep amplitude between these two values.
const Marked<World::CameraShakeAction> s_cameraShakeAction{
    CustomEditClass{},
    {"amplitude", ClampedValue{0, 5}},
    {"frequency", ClampedValue{0, 30}},
    {"duration", ClampedValue{0, 10}},
    {"phase", ClampedValue{0, 180}},
    {"decayCoefficient", ClampedValue{0, 50}},
};

}
