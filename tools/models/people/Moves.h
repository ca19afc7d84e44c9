#pragma once

#include "tools/models/people/Posture.h"

// The clips of people, named as the game's animations are. Clips never blend, so each begins and ends in the
// posture of those around it.
namespace Models::People {

// How a kind of weapon is held and used.
struct Style {
    const char* Name;
    Posture Guard, Ready, Strike;
};
enum StyleNumber { Unarmed, Swing, Heavy, Shield, Bow, Gun, Staff, Charm };
const std::vector<Style>& Styles();

// Seconds from the start of a clip to its blow.
constexpr float AttackLands = .3f, SkillLands = .5f;

std::vector<Clip> PeacefulClips();
std::vector<Clip> CombatClips(const Style& style);
// In place of the peaceful ones of the same names.
std::vector<Clip> AgedClips();

// Played once where it has no loop.
struct Emote {
    std::string Name;
    std::vector<Clip> Clips;
};
std::vector<Emote> Emotes();

Posture Running(float part, Posture upperBody = {});
Posture Waving(float part);
Posture Cheering(float part);

inline ClipEvent Shows(Expression expression, float at = 0) {
    return {at, ClipEvent::Expression + int(expression)};
}
// The same with some of it changed: With(guard, [](Posture& p) { p.Aim.x = 90; })
inline Posture With(Posture posture, const std::function<void(Posture&)>& change) {
    change(posture);
    return posture;
}

}
