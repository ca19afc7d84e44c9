/*
 * Builds the animation clips of the human. A move turns a moment from 0 to 1 into degrees for the
 * bones it needs and a shift of the hips, written through its second parameter. AddHumanMoves
 * gives each clip its length and events, and wraps the move in a function that ModelFile::AddClip
 * calls key by key. The wrapper carries degrees and shift from the viewer's axes to where the
 * model looks. Bones go into the file as node numbers, so the nodes have to follow the order of
 * the Bone enum.
 */
#include <algorithm>
#include <cmath>
#include <glm/gtc/constants.hpp>

#include "platform/scene/Rotation.h"
#include "tools/models/Human.h"

namespace Models {

using namespace Platform;

namespace {

// Degrees, as if it looked at the viewer: x bends forward, y turns, z leans.
using Turns = std::map<int, glm::vec3>;

// One full swing while t goes from 0 to 1, so a looping clip made of it ends as it began.
float Wave(float t) { return std::sin(t * glm::two_pi<float>()); }

// From 0 to 1 between two moments.
float Rise(float t, float from, float to) {
    // The clamp holds 0 before the first moment and 1 after the second, which must differ.
    // Rise(0.05, 0, 0.2) has a part of 0.25 and gives 0.0625 * 2.5 = 0.156.
    t = std::clamp((t - from) / (to - from), 0.0f, 1.0f);
    return t * t * (3 - 2 * t);
}

// The lean of an upper arm, negative on the left and positive on the right. Moves that raise an
// arm overhead fade it out.
constexpr float ArmsDown = 18;

Turns Idle(float t, glm::vec3& hips) {
    // Chest, head and arms trail the spine by 0.12 of the clip, about 0.29 of its 2.4 seconds.
    const float s = Wave(t), late = Wave(t - 0.12f);
    hips.y = -0.005f * s;
    return {{Spine, {-1.2f * s, 0, 0}},
            {Models::Chest, {-1.5f * late, 0, 0}},
            {Head, {1.5f * late, 0, 1 * s}},
            {L_UpperArm, {4, 0, -ArmsDown + 2 * late}},
            {R_UpperArm, {4, 0, ArmsDown - 2 * late}},
            {L_LowerArm, {10, 0, 0}},
            {R_LowerArm, {10, 0, 0}},
            {L_UpperLeg, {0.6f * s, 0, 2}},
            {R_UpperLeg, {0.6f * s, 0, -2}}};
}

Turns Step(float t, glm::vec3& hips, float legs, float arms, float lean, float bounce) {
    const float s = Wave(t), knees = legs * 1.3f;
    hips.y = bounce * std::abs(Wave(t)) - bounce;
    // A knee bends most while its leg swings forward through the middle and keeps 6 degrees
    // otherwise. With legs = 28 the left one is at -42.4 when t = 0 and at -6 from 0.25 to 0.75;
    // the right one is half a cycle behind.
    const auto knee = [&](float at) { return -knees * std::max(0.0f, Wave(at + 0.25f)) - 6; };
    // The turns of hips, spine, chest and head add up to 0 (5 - 4 - 8 + 7). A change to one needs
    // a change to another.
    return {{Hips, {0, 5 * s, 0}},
            {Spine, {lean * 0.5f, -4 * s, 0}},
            {Models::Chest, {lean * 0.5f, -8 * s, 0}},
            {Head, {-lean * 0.7f, 7 * s, 0}},
            {L_UpperLeg, {legs * s + 5, 0, 0}},
            {R_UpperLeg, {-legs * s + 5, 0, 0}},
            {L_LowerLeg, {knee(t), 0, 0}},
            {R_LowerLeg, {knee(t + 0.5f), 0, 0}},
            {L_Foot, {8 * s, 0, 0}},
            {R_Foot, {-8 * s, 0, 0}},
            {L_UpperArm, {-arms * s, 0, -ArmsDown}},
            {R_UpperArm, {arms * s, 0, ArmsDown}},
            {L_LowerArm, {arms * 0.8f + 10, 0, 0}},
            {R_LowerArm, {arms * 0.8f + 10, 0, 0}},
            {L_Skirt0, {std::max(0.0f, legs * 1.1f * s), 0, 0}},
            {R_Skirt0, {std::max(0.0f, -legs * 1.1f * s), 0, 0}}};
}

Turns Attack(float t, glm::vec3& hips) {
    // One fades into the other from 0.35 to 0.5, where they add up to 1. Both are 0 at the end.
    const float back = Rise(t, 0, 0.3f) - Rise(t, 0.35f, 0.5f), hit = Rise(t, 0.35f, 0.5f) - Rise(t, 0.7f, 1);
    // Before it is turned the model looks towards negative z, so the blow carries the hips
    // forward.
    hips = {0, -0.03f * hit, 0.03f * back - 0.08f * hit};
    return {{Hips, {0, 12 * back - 14 * hit, 0}},
            {Spine, {-6 * back + 10 * hit, 10 * back - 12 * hit, 0}},
            {Models::Chest, {-6 * back + 12 * hit, 14 * back - 18 * hit, 0}},
            {Head, {4 * back - 12 * hit, -26 * back + 28 * hit, 0}},
            {R_UpperArm, {165 * back + 75 * hit, 0, ArmsDown * (1 - back)}},
            {R_LowerArm, {10 + 45 * back + 5 * hit, 0, 0}},
            {L_UpperArm, {20 * back - 35 * hit, 0, -ArmsDown}},
            {L_LowerArm, {10 + 40 * hit, 0, 0}},
            {L_UpperLeg, {5 * back + 38 * hit, 0, 0}},
            {L_LowerLeg, {-32 * hit, 0, 0}},
            {R_UpperLeg, {-22 * hit, 0, 0}},
            {R_LowerLeg, {-12 * hit, 0, 0}},
            {L_Skirt0, {25 * hit, 0, 0}}};
}

Turns Damage(float t, glm::vec3& hips) {
    // Quick to come, held until 0.45 and slow to go.
    const float hurt = Rise(t, 0, 0.2f) - Rise(t, 0.45f, 1);
    hips = {0, -0.04f * hurt, 0.1f * hurt};
    return {{Spine, {-14 * hurt, 0, 0}},
            {Models::Chest, {-16 * hurt, 8 * hurt, 0}},
            {Head, {26 * hurt, -10 * hurt, 6 * hurt}},
            {L_UpperArm, {45 * hurt, 0, -ArmsDown + 45 * hurt}},
            {R_UpperArm, {35 * hurt, 0, ArmsDown - 45 * hurt}},
            {L_LowerArm, {10 + 40 * hurt, 0, 0}},
            {R_LowerArm, {10 + 40 * hurt, 0, 0}},
            {L_UpperLeg, {24 * hurt, 0, 0}},
            {L_LowerLeg, {-38 * hurt, 0, 0}},
            {R_UpperLeg, {-8 * hurt, 0, 0}}};
}

Turns Cast(float t, glm::vec3& hips) {
    // Here the throw is laid over the raised arms instead of replacing them: with both at 1 the
    // upper arms are at 130 - 45 = 85 degrees. They fade together after 0.7.
    const float raised = Rise(t, 0, 0.25f) - Rise(t, 0.7f, 1),
                thrown = Rise(t, 0.35f, 0.5f) - Rise(t, 0.7f, 1);
    hips = {0, -0.02f * thrown, -0.04f * thrown};
    return {{Spine, {-6 * raised + 14 * thrown, 0, 0}},
            {Models::Chest, {-6 * raised + 10 * thrown, 0, 0}},
            {Head, {6 * raised - 16 * thrown, 0, 0}},
            {L_UpperArm, {130 * raised - 45 * thrown, 0, -ArmsDown * (1 - raised)}},
            {R_UpperArm, {130 * raised - 45 * thrown, 0, ArmsDown * (1 - raised)}},
            {L_LowerArm, {10 + 30 * raised - 35 * thrown, 0, 0}},
            {R_LowerArm, {10 + 30 * raised - 35 * thrown, 0, 0}},
            {L_UpperLeg, {18 * thrown, 0, 0}},
            {L_LowerLeg, {-16 * thrown, 0, 0}},
            {R_UpperLeg, {-12 * thrown, 0, 0}}};
}

Turns Dead(float t, glm::vec3& hips) {
    // The fall begins before the kneeling is done, and neither goes back, so the last key leaves
    // the body lying: hips turned by -85 degrees and 0.45 lower.
    const float kneels = Rise(t, 0, 0.4f), falls = Rise(t, 0.3f, 0.8f);
    hips = {0, -0.16f * kneels - 0.29f * falls, 0.12f * falls};
    return {{Hips, {-85 * falls, 0, 0}},
            {Spine, {12 * kneels - 10 * falls, 0, 0}},
            {Head, {20 * kneels - 18 * falls, 0, 12 * falls}},
            {L_UpperArm, {10 * falls, 0, -ArmsDown + 50 * falls}},
            {R_UpperArm, {10 * falls, 0, ArmsDown - 50 * falls}},
            {L_UpperLeg, {50 * kneels - 35 * falls, 0, 6 * falls}},
            {R_UpperLeg, {40 * kneels - 38 * falls, 0, -8 * falls}},
            {L_Skirt0, {55 * kneels - 40 * falls, 0, 0}},
            {R_Skirt0, {45 * kneels - 42 * falls, 0, 0}},
            {L_LowerLeg, {-90 * kneels + 65 * falls, 0, 0}},
            {R_LowerLeg, {-80 * kneels + 72 * falls, 0, 0}}};
}

}

void AddHumanMoves(ModelFile& file) {
    const glm::quat turn = FromEuler({0, LooksRight, 0});
    const auto add = [&](const char* name, float seconds, auto move, Json extras) {
        // The references in the pose function hold because AddClip calls it only before returning.
        file.AddClip(
            name, seconds,
            [&](float t) {
                ModelFile::Pose pose;
                glm::vec3 hips(0);
                // The move fills hips here, so they can be read only after this loop. Turning
                // back, bending and turning again makes the same bend around the turned axes.
                for (const auto& [bone, degrees] : move(t, hips))
                    pose.Turns[bone] = turn * FromEuler(degrees) * glm::conjugate(turn);
                // A clip's place replaces that of the node, so the place at rest has to be in it.
                pose.Places[Hips] = turn * (HumanBones()[Hips].Place + hips);
                return pose;
            },
            std::move(extras));
    };
    const auto steps = [](float seconds) {
        // A quarter and three quarters are where the legs are farthest apart: 0.2 and 0.6 seconds
        // in a walk of 0.8. The seconds must match those of the clip.
        return Json{{"loop", true},
                    {"events",
                     {{{"time", seconds * 0.25f}, {"call", "FireEvent"}, {"number", 10001}},
                      {{"time", seconds * 0.75f}, {"call", "FireEvent"}, {"number", 10002}}}}};
    };
    add("Idle", 2.4f, &Idle, {{"loop", true}});
    add("Walk", 0.8f, [](float t, glm::vec3& hips) { return Step(t, hips, 28, 24, 4, 0.02f); }, steps(0.8f));
    add("Run", 0.6f, [](float t, glm::vec3& hips) { return Step(t, hips, 46, 50, 16, 0.05f); }, steps(0.6f));
    // 0.36 of 0.8 seconds is t = 0.45, where hit has reached 0.74 and the arm is coming down.
    add("Attack", 0.8f, &Attack, {{"events", {{{"time", 0.36f}, {"call", "FireEvent"}, {"number", 10000}}}}});
    add("Cast", 1, &Cast, {{"events", {{{"time", 0.45f}, {"call", "FireEvent"}, {"number", 10000}}}}});
    add("Damage", 0.6f, &Damage, nullptr);
    add("Dead", 1.2f, &Dead, nullptr);
}

}
