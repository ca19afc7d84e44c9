#pragma once

#include "tools/models/people/Posture.h"

namespace Models::People {

// Somebody to be drawn: put together here as the game does it for the field.
struct Person {
    Race Build = Man;
    Hair HairStyle = Hair::Short;
    int HairColor = 0x8a5230;
    int EyeColor = 0x3f9a62;
    int SkinColor = 0xffdcc0;
    Face FaceStyle = Face::Round;
    Outfit Clothes = Outfit::Traveller;
    std::vector<std::string> Wears;
    std::string Weapon;   // in the hand
    bool IsBent = false;  // by age

    Parts Figure(const Pose& pose, Expression expression = Calm) const;
    // A posture as this person has it.
    Pose PoseIn(const Posture& posture) const { return (IsBent ? Stooping(posture) : posture).ToPose(); }
    // The middle of the face in such a pose.
    vec3 FaceAt(const Pose& pose) const;
};

}
