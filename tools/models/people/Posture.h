#pragma once

#include "tools/models/people/Body.h"

namespace Models::People {

// A pose as one would describe it: where hands and feet are, and elbows and knees follow. Places are
// (outwards, up, forwards), turns are degrees (forwards, to its left, sideways).
struct Posture {
    float Facing = 30;         // from the viewer to the right
    vec3 Shift{0, -.008f, 0};  // of the hips
    float Tumble = 0;          // all of it, forwards about the hips
    vec3 Body, Head;
    vec3 Right{.11f, -.29f, .03f}, Left = Right;  // hands, from their shoulders
    vec3 Aim{70, 0, 0};                           // of a weapon, which points up without a turn
    vec3 RightFoot{.01f, 0, 0}, LeftFoot = RightFoot;

    Pose ToPose() const;
};
// As an old man would have it, with a staff in his right hand.
Posture Stooping(Posture posture);
Posture Mix(const Posture& from, const Posture& to, float part);

// The posture at each part of a clip.
using Move = std::function<Posture(float part)>;
// Through these, slowing down at each.
Move Through(std::vector<std::pair<float, Posture>> keys);
Clip ClipOf(std::string name, float seconds, bool loops, Move move, std::vector<ClipEvent> events = {});

}
