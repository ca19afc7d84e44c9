#pragma once

#include <glm/vec3.hpp>
#include <map>
#include <span>
#include <string>

#include "platform/drawing/Picture.h"
#include "tools/models/ModelFile.h"

// What the files of the human model share. It is built looking at the viewer and then turned to the right.
namespace Models {

constexpr float LooksRight = -50;

enum Bone : int {
    Root,
    Hips,
    Belt,
    L_Skirt0,
    R_Skirt0,
    L_UpperLeg,
    L_LowerLeg,
    L_Foot,
    L_foot,
    R_UpperLeg,
    R_LowerLeg,
    R_Foot,
    R_foot,
    Spine,
    Chest,
    Head,
    L_ShoulderArmor,
    L_UpperArm,
    L_LowerArm,
    L_Hand,
    L_Weapon,
    R_ShoulderArmor,
    R_UpperArm,
    R_LowerArm,
    R_Hand,
    R_Weapon,
};

struct BoneAtRest {
    const char* Name;
    int Parent;
    glm::vec3 Place;
};
std::span<const BoneAtRest> HumanBones();

// By their names; those of clothes, the face and hair are as large as their places in the picture of the
// whole.
std::map<std::string, Platform::Picture> PaintHuman();
void AddHumanMoves(ModelFile& file);

}
