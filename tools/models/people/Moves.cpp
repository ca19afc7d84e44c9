/*
 * Builds the clips for standing, walking, fighting, jumping and falling out of a few postures.
 * Small helpers take a posture by value and return a changed copy, so they can be nested, for
 * example a reeling guard lifted into the air. A clip then either samples a function of the
 * fraction played or passes Through postures at given fractions, with events on the same scale.
 * Each weapon style supplies a guard, a ready and a strike posture, and CombatClips derives the
 * whole set of fighting clips from these three.
 */
#include "tools/models/people/Moves.h"

#include <algorithm>

namespace Models::People {

namespace {

// The order of a race's SoundPaths.
enum Sounds { Step = ClipEvent::Sound, Ouch, Falls };

const Posture Standing;

// Half a cycle lies between left and right, as between the feet in Running. There the left foot
// touches down at about .94 of the cycle, so its step at .02 comes just after.
const std::vector<ClipEvent> Steps = {
    {.02f, ClipEvent::LeftStep}, {.02f, Step}, {.52f, ClipEvent::RightStep}, {.52f, Step}};
const ClipEvent CalmAgain{.95f, ClipEvent::ResetFace};

// Feet apart; while it lunges, the weight is on the front one.
Posture Fighter(vec3 right, vec3 aim, vec3 left, vec3 body, float lunge = 0) {
    // A lunge of .2 moves the body .2 forward and .04 lower, the left foot from .11 to .37 and the
    // right one from -.11 to -.03. A negative lunge leans back and lowers the body too, but leaves
    // the feet where they are.
    return {.Facing = 50,
            .Shift = {0, -.035f - std::abs(lunge) * .2f, lunge},
            .Body = body,
            .Head = {0, -14, 0},
            .Right = right,
            .Left = left,
            .Aim = aim,
            .RightFoot = {.03f, 0, -.11f + std::max(lunge, 0.f) * .4f},
            .LeftFoot = {.03f, 0, .11f + std::max(lunge, 0.f) * 1.3f}};
}

// Adds a breath to any posture; depth scales all of it. At part 0 and 1 nothing is added, so a
// breathing loop joins clips that start or end on the bare posture.
Posture Breathing(Posture posture, float part, float depth) {
    // The chest and the weapon follow a little after the body. Subtracting the value at 0 makes
    // this delayed wave start from nothing as well.
    const float late = Wave(part - .12f) - Wave(-.12f);
    posture.Shift.y -= depth * (1 - Round(part).x) * .5f;
    posture.Body.x += 90 * depth * late;
    posture.Head.z += 60 * depth * Wave(part);
    posture.Aim.x += 200 * depth * late;
    return posture;
}

Posture InTheAir(Posture posture, float height) {
    posture.Shift.y += height;
    posture.RightFoot.y += height * 1.25f;
    posture.LeftFoot.y += height * 1.1f;
    return posture;
}

// The feet stay where they are, so lowering the body bends the knees.
Posture Crouching(Posture posture) {
    posture.Shift.y -= .11f;
    posture.Body.x += 20;
    return posture;
}

// Force scales the lean and the step back, but the left arm is thrown out to the same place
// whatever the force.
Posture Reeling(Posture posture, float force) {
    posture.Shift += vec3(0, -.03f, -.1f) * force;
    posture.Body.x -= 24 * force;
    posture.Head.x -= 8 * force;
    posture.Left = {.24f, -.05f, .12f};
    posture.RightFoot.z -= .08f * force;
    return posture;
}

// The way through the air is the unit's own: the clips only tuck the legs in.
void AddJump(std::vector<Clip>& clips, const std::string& prefix, const Posture& from) {
    // Both clips use this posture. JumpStart reaches it at .7 and holds it, and JumpEnd starts
    // from it, so the time spent in the air may be of any length.
    const Posture flying = With(InTheAir(from, .12f), [](Posture& p) {
        p.Facing = 55;
        p.Left = {.25f, .1f, 0};
        p.LeftFoot += vec3(0, .12f, .14f);
    });
    clips.push_back(ClipOf(prefix + "JumpStart", .4f, false,
                           Through({{0, from}, {.25f, Crouching(from)}, {.7f, flying}, {1, flying}})));
    clips.push_back(ClipOf(prefix + "JumpEnd", .3f, false,
                           Through({{0, flying}, {.45f, Crouching(from)}, {1, from}}),
                           {{.4f, ClipEvent::LeftStep}, {.4f, Step}}));
}

Posture LookingAround(float part) {
    Posture posture = Breathing(Standing, part, .012f);
    // The stretch comes after the two glances. In Idle1 the eyes close at .58 and the face is
    // reset at .86, on either side of its height.
    const float stretch = Swell(part, .5f, .65f, .8f, .95f);
    // The second glance begins at .22, before the first has faded at .28, so the head swings
    // across without stopping in the middle.
    posture.Head.y += -45 * Swell(part, 0, .1f, .18f, .28f) + 25 * Swell(part, .22f, .32f, .4f, .5f);
    posture.Right = posture.Left = mix(Standing.Right, vec3(.28f, .16f, 0), stretch);
    posture.Body.x -= 12 * stretch;
    return posture;
}

Posture Dizzy(float part) {
    // The body and head follow a circle. StunEnd starts from Dizzy(0), which is also where the
    // loop closes.
    const vec2 sway = Round(part);
    return {.Shift = {.04f * sway.x, -.06f, .03f * sway.y},
            .Body = {14 + 6 * sway.y, 0, -10 * sway.x},
            .Head = {8 + 8 * sway.y, 0, -10 * sway.x},
            .Right = {.06f, -.3f, .1f},
            .RightFoot = {.05f, 0, 0}};
}

// Reels, flies back, lands at .6, bounces by .04 and lies still. The last two keys are the same
// posture, so the clip ends at rest.
Move Falling() {
    const Posture lying{.Facing = 72,
                        .Shift = {0, -.36f, .1f},
                        .Tumble = -78,
                        .Head = {6, -35, 0},
                        .Right = {.28f, -.1f, -.08f},
                        .RightFoot = {.06f, 0, .49f}};
    // Nearly halfway between reeling and lying, then lifted by .2, so that the fall goes through
    // an arc instead of sinking straight down.
    const Posture thrown =
        With(Mix(Reeling(Standing, 1), lying, .45f), [](Posture& p) { p = InTheAir(p, .2f); });
    return Through({{0, Standing},
                    {.15f, Reeling(Standing, 1.2f)},
                    {.38f, thrown},
                    {.6f, lying},
                    {.72f, InTheAir(lying, .04f)},
                    {.85f, lying},
                    {1, lying}});
}

}

// The list is built on the first call and kept, and callers get a reference to that one list.
// WriteMoves relies on this when it compares the address of a style, and it finds the unarmed one
// by its place in the list.
const std::vector<Style>& Styles() {
    // Two places for the idle hand, at the side and behind the body. In most rows the ready
    // posture leans back and the strike lunges forward; Bow and Gun strike with a negative lunge,
    // leaning back as they shoot.
    const vec3 free(.14f, -.2f, .08f), back(.18f, -.18f, -.14f);
    static const std::vector<Style> styles = {
        {"Unarmed", Fighter({.02f, -.1f, .17f}, {70, 0, 0}, {0, -.06f, .22f}, {6, -8, 0}),
         Fighter({.14f, -.08f, -.1f}, {70, 0, 0}, {0, -.04f, .26f}, {0, -35, 0}, -.04f),
         Fighter({-.04f, 0, .33f}, {70, 0, 0}, back, {14, 35, 0}, .16f)},
        {"Swing", Fighter({.08f, -.19f, .2f}, {62, 5, 0}, free, {6, 0, 0}),
         Fighter({.22f, .17f, -.08f}, {-55, -25, 0}, {.05f, -.08f, .24f}, {-8, -35, 0}, -.05f),
         Fighter({-.02f, -.1f, .31f}, {108, 15, 0}, back, {20, 30, 0}, .2f)},
        {"Heavy", Fighter({.17f, -.12f, .1f}, {-42, 10, 22}, free, {4, -8, 0}),
         Fighter({.22f, .2f, -.05f}, {-70, -10, 0}, {-.1f, .02f, .24f}, {-16, -30, 0}, -.06f),
         Fighter({-.1f, -.16f, .27f}, {92, 10, 0}, {-.14f, -.18f, .24f}, {30, 12, 0}, .18f)},
        {"Shield", Fighter({0, -.19f, .25f}, {0, -12, 0}, free, {8, 10, 0}),
         Fighter({.12f, -.14f, .06f}, {-8, -25, 0}, {.05f, -.1f, .2f}, {-2, -30, 0}, -.08f),
         Fighter({-.08f, -.06f, .32f}, {6, 10, 0}, back, {20, 35, 0}, .26f)},
        {"Bow", Fighter(free, {28, 0, 0}, {.02f, -.2f, .24f}, {4, -10, 0}),
         Fighter({0, -.01f, .05f}, {0, 15, 0}, {-.02f, -.02f, .33f}, {-4, -40, 0}, -.02f),
         Fighter({.2f, .02f, -.16f}, {8, 15, 0}, {-.02f, 0, .33f}, {-8, -45, 0}, -.06f)},
        {"Gun", Fighter({.06f, -.2f, .2f}, {108, 10, 0}, free, {4, 8, 0}),
         Fighter({-.08f, -.05f, .32f}, {90, 20, 0}, back, {4, 35, 0}, .03f),
         Fighter({-.05f, .02f, .26f}, {62, 20, 0}, back, {-10, 30, 0}, -.07f)},
        {"Staff", Fighter({.25f, -.17f, .04f}, {-10, 0, 14}, {.04f, -.12f, .22f}, {2, -6, 0}),
         Fighter({.26f, .12f, -.04f}, {-25, 0, 12}, {0, -.04f, .28f}, {-10, -25, 0}, -.04f),
         Fighter({-.02f, -.06f, .31f}, {72, 15, 0}, back, {14, 30, 0}, .12f)},
        {"Charm", Fighter({0, -.22f, .24f}, {0, -20, 0}, free, {2, 0, 0}),
         Fighter({.2f, -.05f, .14f}, {-10, -25, 0}, {.22f, .12f, 0}, {-10, -15, 0}, -.04f),
         Fighter({-.04f, -.1f, .32f}, {12, -10, 0}, {.06f, 0, .32f}, {12, 10, 0}, .1f)},
    };
    return styles;
}

Posture Running(float part, Posture posture) {
    // This has to be read before Facing is overwritten below. A guard made by Fighter faces 50,
    // which tells it from someone walking without a weapon.
    const bool armed = posture.Facing > Standing.Facing;
    const auto foot = [](float at) {
        // The foot is off the ground while the wave is negative, about half of the cycle, and the
        // max keeps it from sinking below the ground for the rest.
        return vec3(0, .17f * std::max(0.f, -Wave(at + .06f)), .23f * Round(at).x - .02f);
    };
    const auto hand = [](float swing) { return vec3(.09f, -.17f + .05f * swing, .04f + .17f * swing); };
    const float swing = Round(part).x;
    posture.Facing = 58;
    // Doubling part makes the body bob once for each step, twice in a cycle.
    posture.Shift = {0, -.035f + .03f * Round(2 * part + .1f).x, 0};
    posture.Body = {14, 14 * swing, 0};
    posture.Head = {-4, -16, 0};
    // The feet are half a cycle apart. The right hand swings forward together with the left foot,
    // and the left hand with the right.
    posture.LeftFoot = foot(part);
    posture.RightFoot = foot(part + .5f);
    // An armed right hand keeps its place in the guard and sways by .04 at most, which holds the
    // weapon steady. The left hand goes halfway between guard and free swing.
    posture.Right = armed ? posture.Right + vec3(0, 0, .04f * swing) : hand(swing);
    posture.Left = armed ? mix(posture.Left, hand(-swing), .5f) : hand(-swing);
    return posture;
}

std::vector<Clip> PeacefulClips() {
    std::vector<Clip> clips = {
        ClipOf("Idle0", 2.4f, true, [](float part) { return Breathing(Standing, part, .012f); }),
        ClipOf("Idle1", 4, false, &LookingAround, {Shows(Asleep, .58f), {.86f, ClipEvent::ResetFace}}),
        ClipOf(
            "Walk", .54f, true, [](float part) { return Running(part); }, Steps),
        ClipOf("StunLoop", 1.2f, true, &Dizzy, {Shows(Pained)}),
        ClipOf("StunEnd", .3f, false, Through({{0, Dizzy(0)}, {1, Standing}}), {CalmAgain}),
        ClipOf("Dead", 1.1f, false, Falling(), {Shows(Pained), {.05f, Falls}, Shows(Asleep, .7f)}),
    };
    // InTheAir would lift the feet to 1.5 and 1.32 here. Setting both to 1.25, just .05 more than
    // the body, lets the legs hang down. Spawn starts from this posture and Despawn ends on it.
    const Posture above = With(InTheAir(Standing, 1.2f), [](Posture& p) {
        p.RightFoot.y = p.LeftFoot.y = 1.25f;
        p.Right = p.Left = {.25f, .12f, 0};
    });
    clips.push_back(ClipOf("Spawn", .6f, false,
                           Through({{0, above}, {.55f, Crouching(Standing)}, {1, Standing}}),
                           {{.5f, ClipEvent::LeftStep}, {.5f, Step}}));
    clips.push_back(
        ClipOf("Despawn", .5f, false, Through({{0, Standing}, {.4f, Crouching(Standing)}, {1, above}})));
    AddJump(clips, "", Standing);
    return clips;
}

// Repeats two names from PeacefulClips, which the "Aged-" prefix in WriteMoves keeps apart.
// Stooping goes on last, over the finished posture. The events are fractions, so they fit the
// longer clips unchanged.
std::vector<Clip> AgedClips() {
    return {
        ClipOf("Idle0", 3, true, [](float part) { return Stooping(Breathing(Standing, part, .012f)); }),
        ClipOf("Idle1", 5, false, [](float part) { return Stooping(LookingAround(part)); },
               {Shows(Asleep, .58f), {.86f, ClipEvent::ResetFace}}),
    };
}

std::vector<Clip> CombatClips(const Style& style) {
    // These are names for the caller's style, not copies, so the style has to stay alive while
    // they are used.
    const Posture &guard = style.Guard, &ready = style.Ready, &strike = style.Strike;
    // Over the shoulder, where the weapon is carried.
    const Posture reaching = With(Mix(Standing, guard, .5f), [](Posture& p) {
        p.Right = {.17f, .08f, -.14f};
        p.Aim = {-130, 0, 0};
    });
    // Shared by RaiseWeapon, Cast and Roar. The feet stay as in the guard, so these clips do not
    // slide on the ground.
    const Posture raised = With(guard, [](Posture& p) {
        p.Facing = 35;
        p.Shift.y = -.005f;
        p.Body = {-8, 0, -6};
        p.Head = {-10, -5, 0};
        p.Right = {.26f, .18f, .06f};
        p.Left = {.24f, -.05f, .1f};
        p.Aim = {0, 0, 14};
    });
    // Of the 20 that crouching leans forward, 8 are taken back. The right hand goes .6 of the way
    // to a place in front of the body.
    const Posture covered = With(Crouching(guard), [](Posture& p) {
        p.Body.x -= 8;
        p.Right = mix(p.Right, vec3(-.02f, -.02f, .26f), .6f);
        p.Left = {0, -.02f, .24f};
        p.RightFoot.z -= .06f;
    });
    // A full turn looks the same but is a different number, so moving towards it spins the body
    // once. Skill1 therefore ends on the turned guard; with the plain guard as its last key it
    // would spin back.
    const auto turned = [](const Posture& posture) {
        return With(posture, [](Posture& p) { p.Facing += 360; });
    };
    // Events around a blow that lands at the given fraction: the shout .15 before it, the sound .1
    // and the missile .04. The fraction has to be at least .15, or the shout would fall before the
    // clip.
    const auto blow = [](float at) {
        return std::vector<ClipEvent>{Shows(Shouting, at - .15f),
                                      {at - .1f, ClipEvent::WeaponSound},
                                      {at - .04f, ClipEvent::ReleaseMissile},
                                      CalmAgain};
    };
    // The landing times are divided by the clip's length to give fractions. The keys have to stay
    // in order, so hit belongs between .15 and .65, and bigHit between .38 and .75.
    constexpr float attack = .7f, skill = 1, hit = AttackLands / attack, bigHit = SkillLands / skill;

    // Fighting moves start and end on the guard, so they can follow one another; DrawWeapon and
    // SheatheWeapon link it to standing. Skill2 strikes twice and writes its event times out as
    // numbers, so they do not follow when bigHit changes.
    std::vector<Clip> clips = {
        ClipOf("CombatIdle0", 1.2f, true, [&](float part) { return Breathing(guard, part, .022f); },
               {{.05f, ClipEvent::ResetFace}}),
        // Behind a shield, and waiting for the right moment.
        ClipOf("CombatIdle1", 1.6f, true, [=](float part) { return Breathing(covered, part, .014f); }),
        ClipOf("CombatIdle2", 1.6f, true,
               [&](float part) { return Breathing(Mix(guard, ready, .75f), part, .014f); }),
        ClipOf(
            "CombatWalk", .54f, true, [&](float part) { return Running(part, guard); }, Steps),
        ClipOf("DrawWeapon", .4f, false, Through({{0, Standing}, {.4f, reaching}, {1, guard}}),
               {{.4f, ClipEvent::DrawWeapon}, CalmAgain}),
        ClipOf("SheatheWeapon", .5f, false, Through({{0, guard}, {.55f, reaching}, {1, Standing}}),
               {{.55f, ClipEvent::SheatheWeapon}}),
        ClipOf("RaiseWeapon", .4f, false, Through({{0, guard}, {.4f, raised}, {.7f, raised}, {1, guard}})),
        ClipOf("Channel", .6f, true,
               [&](float part) { return Breathing(Mix(guard, Crouching(guard), .35f), part, .03f); }),
        ClipOf("Attack", attack, false,
               Through({{0, guard}, {hit - .15f, ready}, {hit, strike}, {.65f, strike}, {1, guard}}),
               blow(hit)),
        ClipOf("Cast", skill, false,
               Through({{0, guard}, {.25f, Crouching(guard)}, {bigHit, raised}, {.8f, raised}, {1, guard}})),
        // A leap, a whirl, a flurry and a mighty blow from the spot.
        ClipOf("Skill0", skill, false,
               Through({{0, guard},
                        {.14f, Crouching(ready)},
                        {.36f, InTheAir(ready, .55f)},
                        {bigHit, Crouching(strike)},
                        {.75f, strike},
                        {1, guard}}),
               blow(bigHit)),
        ClipOf("Skill1", skill, false,
               Through({{0, guard},
                        {.18f, Crouching(ready)},
                        {bigHit, turned(strike)},
                        {.75f, turned(strike)},
                        {1, turned(guard)}}),
               blow(bigHit)),
        ClipOf("Skill2", skill, false,
               Through({{0, guard},
                        {.12f, ready},
                        {.22f, strike},
                        {.38f, ready},
                        {bigHit, strike},
                        {.75f, strike},
                        {1, guard}}),
               {Shows(Shouting, .1f),
                {.15f, ClipEvent::WeaponSound},
                {.42f, ClipEvent::WeaponSound},
                {.46f, ClipEvent::ReleaseMissile},
                CalmAgain}),
        ClipOf("Skill3", skill, false,
               Through({{0, guard},
                        {.2f, ready},
                        {.38f, Reeling(ready, .3f)},
                        {bigHit, strike},
                        {.8f, strike},
                        {1, guard}}),
               blow(bigHit)),
        ClipOf("Roar", skill, false, Through({{0, guard}, {.3f, raised}, {.75f, raised}, {1, guard}}),
               {Shows(Shouting, .2f), CalmAgain}),
        ClipOf("DamagedNormal", .4f, false, Through({{0, guard}, {.25f, Reeling(guard, .7f)}, {1, guard}}),
               {Shows(Pained), {0, Ouch}, CalmAgain}),
        ClipOf("DamagedBig", .7f, false,
               Through({{0, guard},
                        {.2f, InTheAir(Reeling(guard, 1.6f), .12f)},
                        {.55f, Crouching(guard)},
                        {1, guard}}),
               {Shows(Pained), {0, Ouch}, CalmAgain}),
    };
    // The same jump as in PeacefulClips, but from and to the guard; the prefix keeps the names
    // apart.
    AddJump(clips, "Combat", guard);
    return clips;
}

}
