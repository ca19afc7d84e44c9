/*
 * Describes gestures as functions that turn a fraction of a clip's length, 0 to 1, into a posture.
 * Once and Lasting wrap such a function into clips: either one pass from standing and back, or a
 * short start followed by a loop. Emotes pairs the functions with names, lengths and faces, and
 * WriteMoves turns that list into clips and kits. The functions keep no state between calls, so a
 * posture depends on the fraction alone.
 */
#include "tools/models/people/Moves.h"

namespace Models::People {

namespace {

// Turned a little more to the viewer than at rest.
const Posture Showing{.Facing = 15};

// Out of standing, and back.
Emote Once(std::string name, float seconds, Expression face, Move move) {
    // The blend brings the gesture in by .14 and lets it go from .84 on, so a move need not begin
    // or end in standing itself. In a clip of 2 seconds the face changes at .16 s and is reset at
    // 1.84 s.
    const auto eased = [=](float part) { return Mix({}, move(part), Swell(part, 0, .14f, .84f, 1)); };
    return {std::move(name),
            {ClipOf("EmoteStart", seconds, false, eased, {Shows(face, .08f), {.92f, ClipEvent::ResetFace}})}};
}

Emote Lasting(std::string name, float seconds, Expression face, Move move) {
    // The start clip ends on move(0), where the loop begins. The loop has to come back to that
    // posture too, so the moves used here put whole multiples of part into Wave.
    return {std::move(name),
            {ClipOf("EmoteStart", .35f, false, Through({{0, {}}, {1, move(0)}}), {Shows(face)}),
             ClipOf("EmoteLoop", seconds, true, move, {Shows(face, .02f)})}};
}

Posture Bowing(float part) {
    // The bow is over at .82, just before Once begins to blend back at .84.
    const float deep = Swell(part, .12f, .35f, .6f, .82f);
    return {.Facing = 40,
            .Shift = {0, -.01f, -.05f * deep},
            .Body = {48 * deep, 0, 0},
            .Head = {16 * deep, 0, 0},
            .Right = {-.07f, -.27f, .13f - .1f * deep}};
}

Posture Laughing(float part) {
    const float shake = Wave(part * 7);
    return {.Facing = 20,
            .Shift = {0, -.02f + .012f * shake, 0},
            .Body = {-14 + 4 * shake, 0, 0},
            .Head = {-12 + 3 * shake, 0, 4},
            .Right = {0, -.22f, .14f}};
}

Posture Crying(float part) {
    const float sob = Wave(part * 2);
    return {.Facing = 18,
            .Shift = {0, -.03f + .01f * sob, 0},
            .Body = {10 + 3 * sob, 10 * Wave(part), 0},
            .Head = {8, 10 * Wave(part), 0},
            .Right = {.02f, .12f + .02f * sob, .25f}};
}

Posture Stamping(float part) {
    // One half of the wave lifts the right foot and the other half the left, so they are never
    // both off the ground.
    const float stamp = Wave(part * 4);
    return {.Facing = 22,
            .Shift = {0, -.035f, 0},
            .Body = {12, 0, 4 * stamp},
            .Right = {.2f, -.12f + .1f * stamp, .06f},
            .Left = {.2f, -.12f - .1f * stamp, .06f},
            .RightFoot = {.04f, .13f * std::max(stamp, 0.f), .03f},
            .LeftFoot = {.04f, .13f * std::max(-stamp, 0.f), .03f}};
}

Posture Dancing(float part) {
    // The absolute value makes two hops out of one sway: the body is highest at either side, at
    // -.005, and lowest in the middle, at -.06.
    const float sway = Wave(part), hop = std::abs(sway);
    return {.Facing = 10 + 28 * sway,
            .Shift = {.07f * sway, -.06f + .055f * hop, 0},
            .Body = {0, 0, 14 * sway},
            .Head = {0, 0, 6 * sway},
            .Right = {.25f, -.17f * sway, .08f},
            .Left = {.25f, .17f * sway, .08f},
            .RightFoot = {.02f, .12f * std::max(sway, 0.f), .08f * sway},
            .LeftFoot = {.02f, .12f * std::max(-sway, 0.f), -.08f * sway}};
}

Posture Dozing(float part) {
    const float nod = Wave(part);
    return {.Facing = 40,
            .Shift = {0, -.36f, -.1f},
            .Body = {16 + 3 * nod, 0, 0},
            .Head = {12 + 6 * nod, -10, 10},
            .Right = {.05f, -.26f, .16f},
            .RightFoot = {.07f, 0, .28f}};
}

Posture Gathering(float part) {
    const float pick = Wave(part);
    return {.Facing = 52,
            .Shift = {0, -.2f, -.04f},
            .Body = {34, 12 * pick, 0},
            .Head = {4, -10, 0},
            .Right = {0, -.17f, .2f + .1f * pick},
            .Left = {0, -.17f, .2f - .1f * pick},
            .RightFoot = {.04f, 0, -.1f},
            .LeftFoot = {.04f, 0, .1f}};
}

Posture Fishing(float part) {
    // The jerk lies between .6 and .9 of the loop, so it has died away before the loop starts
    // again.
    const float tug = Swell(part, .6f, .68f, .72f, .9f);
    return {.Facing = 55,
            .Shift = {0, -.025f, 0},
            .Body = {4 - 12 * tug, 0, 0},
            .Head = {6, -12, 0},
            .Right = {-.1f, -.18f + .05f * tug, .23f},
            .Left = {-.14f, -.2f + .05f * tug, .18f},
            .Aim = {55 + 2 * Wave(part) - 14 * tug, 15, 0},
            .RightFoot = {.02f, 0, -.07f},
            .LeftFoot = {.02f, 0, .07f}};
}

Posture Eating(float part) {
    const float bite = Wave(part * 3);
    return {.Facing = 25,
            .Body = {4, 0, 0},
            .Head = {6 + 5 * bite, 0, 0},
            .Right = {-.06f, .02f + .03f * bite, .27f}};
}

}

Posture Waving(float part) {
    return With(Showing, [=](Posture& p) {
        p.Right = {.27f + .05f * Wave(part * 4), .15f - .06f * Wave(part * 4), .08f};
        p.Body.z = -5;
        p.Head.z = -6;
    });
}

Posture Cheering(float part) {
    // At most one of the two is above zero. A jump raises the body by .2 but the feet by .25,
    // which draws the legs up; a dip lowers the body alone, so the knees bend.
    const float jump = std::max(Wave(part), 0.f), dip = std::max(-Wave(part), 0.f);
    return With(Showing, [=](Posture& p) {
        p.Shift.y += .2f * jump - .08f * dip;
        p.RightFoot.y = p.LeftFoot.y = .25f * jump;
        p.Right = p.Left = {.25f, .08f + .14f * Wave(part), .08f};
        p.Head.x = -8 * jump;
    });
}

std::vector<Emote> Emotes() {
    // In WriteMoves the name also becomes the clip prefix, the asset's file name and the end of
    // the skill's address. The number is the whole length for Once, but the loop's alone for
    // Lasting, whose start adds .35 s.
    return {Once("Hello", 2, Happy, &Waving),         Once("Thanks", 2, Happy, &Bowing),
            Lasting("Cheer", .7f, Happy, &Cheering),  Once("Laugh", 2, Happy, &Laughing),
            Lasting("Cry", 1.4f, Sad, &Crying),       Once("Angry", 2, Shouting, &Stamping),
            Lasting("Dance", 1.2f, Happy, &Dancing),  Lasting("Sleep", 3, Asleep, &Dozing),
            Lasting("Gather", .8f, Calm, &Gathering), Lasting("Fish", 2.4f, Calm, &Fishing),
            Once("Eat", 1.2f, Happy, &Eating)};
}

}
