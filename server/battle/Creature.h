#pragma once

#include <vector>

#include "server/field/Hero.h"

namespace Server {

// Left alone it strolls around its home and heals. One that acts by itself goes for who walks up to it, but
// only to drive him away.
struct Creature : Unit {
    Creature(Server::Area& area, const WorldPlan::Spawn& spawn, const GmclPosition& home);

    const WorldPlan::Spawn Spawn;
    const WorldPlan::Creature& Kind;
    const Data::ExcelCreatureTable::Creature& Row;
    const GmclPosition Home;

    // Each creature is a skirmish of its own, and goes for the first member.
    std::vector<Hero*> Members;
    int64_t SkirmishId = 0;
    // Who has struck it since it last rested.
    Ids Strikers;

    Creature* AsCreature() override { return this; }

    void Show(Hero& to) const;
    // After its first member has come, and after its last has gone.
    void Engage();
    void Calm();
    // Of who has come near it on his way.
    void Notice(const Hero& hero);
    // How far from its home it follows.
    float Leash() const;
    // After its death: it goes in so many seconds, and its successor comes in its time.
    void Vanish(double seconds);

  private:
    // It has begun the fight, and nobody has struck it.
    bool IsUnanswered() const { return _hpAtAttack && Hp >= *_hpAtAttack; }
    bool Threatens(const Hero& hero) const;
    void Attack(int64_t heroId);
    void Linger();
    void Stroll();
    void StepUp(const Hero& target);
    void RestIn(double seconds);
    void Fight();
    // How deep it would stand in another creature there; 0 where it has room.
    float OverlapAt(const GmclPosition& place) const;
    // The same, with what it costs to stand before somebody's face.
    float CrowdingAt(const GmclPosition& place) const;
    bool HidesSomebody(const GmclPosition& place, float fightWidth) const;
    GmclPosition PlaceBeside(const GmclPosition& target, float range) const;
    Cast CastOf(int64_t skillId, int64_t targetId, int64_t attack = 0) const;
    void Strike(const Hero& target);

    Timer _next, _nextRest;
    double _readyAt = 0, _peacefulUntil = 0;
    bool _isFresh = true;                // it has not struck since it rested
    int32_t _blows = 0, _warnings = 0;   // the latter are what is left for who doesn't strike back
    std::optional<int64_t> _hpAtAttack;  // where it has begun the fight
};

// Everybody in the area sees it come.
Creature& Spawn(Area& area, const WorldPlan::Spawn& spawn, const GmclPosition& home);

// Before an arrival. Does nothing where it has been done.
void Populate(Area& area);

}
