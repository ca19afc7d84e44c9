/*
 * Turns simple motion curves into the clips of a creature. Functions such as Walking and Attacking
 * take part, the share of the clip that has passed from 0 to 1, and give a Motion; Mover::PoseOf
 * spreads it over the joints as the gait demands and then sets the height. ClipsOf makes one Mover
 * and binds it to each motion, so the clips share its skeleton and its thinned skin. The curves
 * need not care about the floor, since PoseOf puts the lowest sampled point back on it, or at
 * flying height, before Lift counts.
 */
#include <algorithm>

#include "tools/models/creatures/Clay.h"

// One set of clips serves all creatures. They never blend, so each begins and ends at rest.
namespace Models::Creatures {

namespace {

// The order of a creature's SoundPaths.
enum Sounds { Attacks = ClipEvent::Sound, Ouch, Falls };

// What a creature is doing at one moment. Turns are degrees.
struct Motion {
    float Forward = 0, Lift = 0;
    float Stretch = 0;  // upwards, at the cost of its width
    float Size = 1;
    float Bow = 0, Roll = 0, Spin = 0;
    float Nod = 0, Wag = 0;
    float Stride = 0, Arms = 0, Flap = 0;
    float Grounded = 0;  // 1 brings down one that flies
};

// Callers pass a rate of 1 or 2. With the clip lengths, Idle0 moves on by 1 / 2 s = .5 a second
// and CombatIdle0 by 2 / 1.6 s = 1.25, so a fighter breathes faster.
Motion Resting(float part, float rate) {
    return {.Stretch = .02f * Wave(part * rate),
            .Nod = 3 * Wave(part * rate),
            .Wag = 14 * Wave(part * rate),
            .Arms = 5 * Wave(part * rate),
            .Flap = 8 * Wave(part * rate)};
}

// It looks about, or hops on the spot, and shakes itself.
Motion Stirring(float part, Gait gait) {
    // The second swell is subtracted, so it looks one way and then the other. Shaking starts at
    // .58, after looking has ended at .56.
    const float looking = Swell(part, 0, .12f, .2f, .3f) - Swell(part, .26f, .38f, .46f, .56f),
                shaking = Swell(part, .58f, .68f, .82f, .95f);
    Motion motion = Resting(part, 2);
    motion.Wag += 30 * shaking * Wave(part * 9);
    motion.Roll = 5 * shaking * Wave(part * 12);
    motion.Flap += 25 * shaking;
    motion.Arms += 35 * shaking;
    // A hopper returns early, without the Spin and Nod of looking: it hops in the first half of
    // the clip instead, and the shaking follows.
    if (gait == Gait::Hops) {
        const float hop = std::max(Wave(part * 4), 0.f) * Swell(part, 0, .05f, .45f, .5f);
        motion.Lift = .2f * hop;
        motion.Stretch += .06f * hop;
        return motion;
    }
    motion.Spin = 24 * looking;
    motion.Nod += gait == Gait::FourLegs ? 26 * std::abs(looking) : -8 * std::abs(looking);
    return motion;
}

Motion Walking(float part, Gait gait) {
    const float step = Wave(part);
    if (gait == Gait::Hops)
        return {.Lift = .25f * std::max(step, 0.f), .Stretch = .07f * step, .Nod = 14 * Wave(part - .2f)};
    return {.Lift = .04f * std::abs(step),
            .Bow = gait == Gait::FourLegs ? 0.f : 7.f,
            .Roll = gait == Gait::TwoLegs ? 6 * step : 0,
            .Nod = 6 * Wave(2 * part - .16f),
            .Wag = 22 * Wave(part - .24f),
            .Stride = 38 * step,
            .Flap = 14 * step};
}

// The marks of back end at .46 but those of lunge begin at .32, so the pull back flows into the
// blow. ClipsOf divides by lunge's second mark, .48: whoever moves one must move the other.
Motion Attacking(float part) {
    const float back = Swell(part, 0, .28f, .32f, .46f), lunge = Swell(part, .32f, .48f, .6f, 1);
    return {.Forward = .55f * lunge - .14f * back,
            .Lift = .16f * Swell(part, .3f, .42f, .42f, .56f),
            .Stretch = .05f * lunge - .07f * back,
            .Bow = 18 * lunge - 12 * back,
            .Spin = 20 * lunge,
            .Nod = 14 * lunge - 18 * back,
            .Wag = 25 * back,
            .Arms = 70 * back + 20 * lunge,
            .Flap = 35 * back - 25 * lunge};
}

Motion Roaring(float part) {
    const float crouch = Swell(part, 0, .18f, .2f, .36f), roar = Swell(part, .22f, .4f, .75f, 1);
    return {.Stretch = .06f * roar - .07f * crouch,
            .Bow = 10 * crouch - 18 * roar,
            .Roll = 2.5f * roar * Wave(part * 9),
            .Nod = 12 * crouch - 22 * roar,
            .Wag = 25 * roar * Wave(part * 4),
            .Arms = 80 * roar,
            .Flap = 35 * roar};
}

Motion Gathering(float part) {
    return {.Forward = -.04f,
            .Stretch = -.04f + .012f * Wave(part * 2),
            .Bow = -5,
            .Roll = 2 * Wave(part * 3),
            .Nod = 8,
            .Wag = 25 * Wave(part * 2),
            .Arms = 25,
            .Flap = 15};
}

// Force counts twice in Lift: at 1 the factor force - 1 keeps the feet down, at 1.8 a full swell
// gives .1 * .8 * 1.8 = .144.
Motion Hurt(float part, float force) {
    const float hit = force * Swell(part, 0, .18f, .3f, 1);
    return {.Forward = -.16f * hit,
            .Lift = .1f * (force - 1) * hit,
            .Stretch = -.045f * hit,
            .Bow = -14 * hit,
            .Nod = -14 * hit,
            .Arms = 30 * hit,
            .Flap = 20 * hit};
}

// Much scales each value, so 0 gives the resting Motion. StunEnd keeps part at 0, where StunLoop
// begins, and lets much run from 1 to 0.
Motion Dizzy(float part, float much) {
    return {.Stretch = -.03f * much,
            .Bow = (6 + 5 * Round(part).x) * much,
            .Roll = 9 * Wave(part) * much,
            .Nod = 14 * much,
            .Flap = -15 * much};
}

// The gait is asked before the wings: a winged hopper still collapses, and a winged beast on four
// legs still rolls over. The fall is complete at .6, and the body stays down from there, so part 1
// is the pose of the corpse.
Motion Dying(float part, Gait gait, bool winged) {
    const float down = smoothstep(.1f, .6f, part), thrown = Wave(std::min(part / .6f, 1.f) / 2);
    Motion motion{.Forward = -.25f * down,
                  .Lift = .3f * thrown + .05f * Swell(part, .6f, .7f, .7f, .8f),
                  .Nod = -15 * down,
                  .Arms = 35 * down,
                  .Flap = -20 * down,
                  .Grounded = down};
    if (gait == Gait::Hops)
        motion.Stretch = .05f * thrown - .18f * smoothstep(.5f, .7f, part);
    else if (gait == Gait::FourLegs)
        motion.Roll = -88 * down;
    else if (winged) {
        motion.Bow = 72 * down;
        motion.Nod = -55 * down;
    } else {
        motion.Bow = -80 * down;
        motion.Spin = 35 * down;
    }
    return motion;
}

// Off the ground at 0, in the air at a half, down again at 1. The way through the air is the unit's own.
Motion Jumping(float part) {
    // JumpStart plays 0 to .5 and JumpEnd .5 to 1, so both meet in the same Motion. The crouches
    // lie clear of that seam, before .25 and after .65.
    const float flying = Swell(part, .1f, .35f, .5f, .75f);
    const float crouch = Swell(part, 0, .1f, .1f, .25f) + Swell(part, .65f, .78f, .78f, 1);
    return {.Stretch = .06f * flying - .08f * crouch,
            .Bow = -12 * flying,
            .Arms = 50 * flying,
            .Flap = 30 * flying};
}

// Size is full at .45 and Spin is back to 0 at .65, so the squash of landing, from .62 on, meets a
// grown body.
Motion Appearing(float part) {
    return {.Lift = .35f * Wave(std::min(part / .7f, 1.f) / 2),
            .Stretch = -.08f * Swell(part, .62f, .76f, .76f, 1),
            .Size = mix(.02f, 1, smoothstep(0.f, .45f, part)),
            .Spin = -360 * (1 - smoothstep(0.f, .65f, part))};
}

class Mover {
  public:
    Mover(const Creature& creature, const Skeleton& bones, const Mesh& skin)
        : _gait(creature.Moves), _winged(creature.Winged), _facing(creature.Facing), _bones(bones), _hull(1) {
        // Lowest poses this hull anew for each pose, so a fifth of the vertices stands in for the
        // whole skin.
        for (size_t i = 0; i < skin.Vertices.size(); i += 5) _hull[0].Shape.Add(skin.Vertices[i]);
        // The hull must be filled by now, since Lowest would give its starting value of 9 for an
        // empty one. For a flier this height becomes the floor.
        _lowestAtRest = Lowest(AtRest(bones));
    }

    // Wings beat so often in the clip.
    Pose PoseOf(Motion motion, float beats) const {
        // The body sinks as the wings' Flap grows. Grounded fades out both, so a flier that has
        // died lies still.
        if (_gait == Gait::Flies) {
            motion.Flap += 38 * Wave(beats) * (1 - motion.Grounded);
            motion.Lift -= .05f * Wave(beats) * (1 - motion.Grounded);
        }
        Pose pose = AtRest(_bones);
        // Width shrinks by the root of the height, which keeps the volume: height * width * width
        // = 1. Hoppers exaggerate it: a Stretch of -.18 gives 1 - .576 = .424 high and about 1.54
        // wide. The height must stay above 0 for the root.
        const float high = 1 + motion.Stretch * (_gait == Gait::Hops ? 3.2f : 1);
        pose[Stance] = {{motion.Forward, 0, 0},
                        Turn({0, -_facing - motion.Spin, 0}),
                        vec3(1 / std::sqrt(high), high, 1 / std::sqrt(high)) * motion.Size};
        pose[Trunk].Turn = Turn({-motion.Bow * (_gait == Gait::Hops ? .4f : 1), 0, motion.Roll});
        pose[Skull].Turn = Turn({-motion.Nod, 0, 0});
        pose[Tail].Turn = Turn({0, motion.Wag, 0});
        // Front and back legs of one side get opposite signs, so the diagonal pairs swing
        // together. Adding side relies on each right joint following its left one in Joint.
        for (const int side : {0, 1}) {
            const float sign = side ? -1 : 1, arms = motion.Arms * (_gait == Gait::FourLegs ? .5f : 1);
            pose[FrontLeft + side].Turn =
                _winged ? Turn({0, 0, sign * motion.Flap}) : Turn({sign * motion.Stride + arms, 0, 0});
            pose[BackLeft + side].Turn = Turn({-sign * motion.Stride, 0, 0});
        }
        // Whatever it does, it stays on the ground, or as high above it as it flies.
        const float floor = _gait == Gait::Flies ? _lowestAtRest * (1 - motion.Grounded) : 0;
        // This has to come last: Lowest must see the finished turns and sizes, with Stance still
        // at height 0. A body that has rolled over is thus set down again on its new lowest point.
        pose[Stance].Place.y = floor - Lowest(pose) + motion.Lift - .01f;
        return pose;
    }

  private:
    float Lowest(const Pose& pose) const {
        float lowest = 9;
        for (const Part& part : Posed(_hull, _bones, pose))
            for (const Vertex& vertex : part.Shape.Vertices) lowest = std::min(lowest, vertex.Place.y);
        return lowest;
    }

    Gait _gait;
    bool _winged;
    float _facing, _lowestAtRest;
    Skeleton _bones;
    Parts _hull;
};

}

std::vector<Clip> ClipsOf(const Creature& creature, const Skeleton& bones, const Mesh& skin) {
    const auto mover = std::make_shared<Mover>(creature, bones, skin);
    const Gait gait = creature.Moves;
    const bool winged = creature.Winged;
    const auto clip = [&](const char* name, float seconds, bool loops, std::function<Motion(float)> motion,
                          std::vector<ClipEvent> events = {}) {
        // Whole beats, and at least one: .47 s gives 1.175 and so 1, .3 s gives .75 and so 1, 2 s
        // gives 5.
        const float beats = std::max(std::round(seconds * 2.5f), 1.f);
        // Captured by value, because the clips outlive this call; the shared pointer keeps the
        // Mover alive with them.
        return Clip{name, seconds, loops,
                    [=](float part) { return mover->PoseOf(motion(part), part * beats); }, std::move(events)};
    };
    const auto walking = [=](float part) { return Walking(part, gait); };
    const auto takingOff = [](float part) { return Jumping(part / 2); };
    const auto landing = [](float part) { return Jumping(.5f + part / 2); };
    // Attack lasts .4 / .48 = .833 s, so that part .48, where the lunge is fully out, falls on
    // AttackLands. Despawn ignores its part and holds the last pose of Dead.
    return {clip("Idle0", 2, true, [](float part) { return Resting(part, 1); }),
            clip("Idle1", 3.2f, false, [=](float part) { return Stirring(part, gait); }),
            clip("CombatIdle0", 1.6f, true, [](float part) { return Resting(part, 2); }),
            clip("Walk", .6f, true, walking),
            clip("CombatWalk", .47f, true, walking),
            clip("Attack", AttackLands / .48f, false, &Attacking,
                 {{.3f, Attacks}, {.44f, ClipEvent::ReleaseMissile}}),
            clip("Cast", .9f, false, &Roaring, {{.25f, Attacks}}),
            clip("Roar", 1.4f, false, &Roaring, {{.25f, Attacks}}),
            clip("Channel", .6f, true, &Gathering),
            clip("DamagedNormal", .4f, false, [](float part) { return Hurt(part, 1); }, {{0, Ouch}}),
            clip("DamagedBig", .6f, false, [](float part) { return Hurt(part, 1.8f); }, {{0, Ouch}}),
            clip("StunLoop", 1.2f, true, [](float part) { return Dizzy(part, 1); }),
            clip("StunEnd", .3f, false, [](float part) { return Dizzy(0, 1 - part); }),
            clip("JumpStart", .4f, false, takingOff),
            clip("JumpEnd", .3f, false, landing),
            clip("CombatJumpStart", .4f, false, takingOff),
            clip("CombatJumpEnd", .3f, false, landing),
            clip("Dead", .9f, false, [=](float part) { return Dying(part, gait, winged); }, {{.05f, Falls}}),
            clip("Spawn", .7f, false, &Appearing),
            clip("Despawn", .3f, false, [=](float) { return Dying(1, gait, winged); })};
}

}
