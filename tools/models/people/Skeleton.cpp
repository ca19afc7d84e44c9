/*
 * Holds the one skeleton that posing, reaching and weapon placement share, as a table built on
 * first use and handed out by reference.
 */
#include "tools/models/people/Body.h"

namespace Models::People {

// The rows are found by number through names such as Hips and LeftArm, so their order has to match
// those constants, and a parent comes before its children. Upper bone, lower bone and end of a
// limb stay in successive rows, because Reach finds the other two by adding 1 and 2.
const Skeleton& Bones() {
    // Places are in the model at rest, not relative to the parent: the left shin is at height .28,
    // below its thigh at .49.
    static const Skeleton bones = {
        {"Root", -1, {}, Bone::Still},
        {"Stance", Root, {}},
        {"Hips", Stance, {0, .52f, 0}, Bone::Turns | Bone::Shifts},
        {"Belt", Hips, {0, .58f, 0}, Bone::Still},
        {"L_Skirt0", Belt, {.1f, .54f, -.04f}},
        {"R_Skirt0", Belt, {-.1f, .54f, -.04f}},
        {"L_UpperLeg", Hips, {.09f, .49f, 0}},
        {"L_LowerLeg", LeftThigh, {.09f, .28f, 0}},
        {"L_Foot", LeftShin, {.09f, .075f, 0}},
        {"R_UpperLeg", Hips, {-.09f, .49f, 0}},
        {"R_LowerLeg", RightThigh, {-.09f, .28f, 0}},
        {"R_Foot", RightShin, {-.09f, .075f, 0}},
        {"Spine", Hips, {0, .62f, 0}},
        {"Chest", Spine, {0, .75f, 0}},
        {"Head", Chest, {0, .95f, 0}},
        {"L_ShoulderArmor", Chest, {.17f, .88f, 0}, Bone::Still},
        {"L_UpperArm", Chest, {.15f, .85f, 0}},
        {"L_LowerArm", LeftArm, {.265f, .73f, 0}},
        {"L_Hand", LeftForearm, {.37f, .61f, 0}, Bone::Still},
        {"L_Weapon", LeftHand, {.4f, .575f, 0}},
        {"R_ShoulderArmor", Chest, {-.17f, .88f, 0}, Bone::Still},
        {"R_UpperArm", Chest, {-.15f, .85f, 0}},
        {"R_LowerArm", RightArm, {-.265f, .73f, 0}},
        {"R_Hand", RightForearm, {-.37f, .61f, 0}, Bone::Still},
        {"R_Weapon", RightHand, {-.4f, .575f, 0}},
        // The game lets the tip's z axis, which points down, follow a weight below it.
        {"BraidJoint", Head, {0, 1.12f, .03f}, Bone::Still, quat(vec3(0, 0, 1), -Up)},
        {"BraidTip", BraidJoint, {0, 1.12f, .03f}, Bone::Still},
    };
    return bones;
}

}
