#pragma once

#include <list>
#include <optional>
#include <vector>

#include "network/records/Battle.h"
#include "server/field/Area.h"

namespace Server {

// A skill on its way from being asked for to its result.
struct Cast {
    int64_t CasterId = 0;
    int64_t SkillId = 0;  // of the card or the food slot; else the master id
    const Data::SkillTable::Skill* Skill = nullptr;
    int64_t TargetId = 0;
    SkillInvoker Invoker{};
    int64_t InvokerId = 0;
    int64_t Level = 1;
    UnitStatus Strength;  // with the weapon that is used
    int32_t PaidMp = 0;
    int64_t ChargedAt = 0;  // none for what needs no charge
};

struct Enchantment {
    int64_t Id = 0, CasterId = 0, BeganAt = 0, ExpiresAt = 0;
    const Data::EnchantTable::Enchant* Row = nullptr;
    Timer End, NextEffect;
};

// Who walks and fights in an area: a character or a creature.
struct Unit {
    Unit(Server::Servers& servers, int64_t id) : Servers(servers), Game(servers.Game), Id(id) {}
    Unit(const Unit&) = delete;
    virtual ~Unit() = default;

    Server::Servers& Servers;
    GameGate& Game;
    const int64_t Id;
    Server::Area* Area = nullptr;  // none on the way to one

    int64_t Hp = 0, MaxHp = 0;
    int32_t Mp = 0, MaxMp = 0;
    bool IsInvincible = false;
    std::list<Enchantment> Enchantments;
    int64_t FirmUntil = 0;  // against being stunned again
    std::optional<Cast> Charge;
    Timer ChargeEnd;

    virtual Hero* AsHero() { return nullptr; }
    virtual Creature* AsCreature() { return nullptr; }

    bool IsAlive() const { return Hp > 0; }
    bool Has(EnchantEffect effect) const;
    bool CanAct() const { return Area && IsAlive() && !Has(EnchantEffect::Stun); }
    GmclBattleStatus Status() const { return {{MaxHp, Hp}, {MaxMp, Mp}}; }
    void TellBattleStatus() const;

    GmclPosition Position() const;
    // Where it will stand.
    const GmclPosition& EndOfWay() const { return _way.back(); }
    // Without telling anybody.
    void Place(const GmclPosition& position);
    // From the first point over the others, in metres a second. A way that leads nowhere is told as a stop.
    void Walk(const std::vector<GmclPosition>& points, float speed);
    void Stand();
    bool IsWalking() const { return _way.size() > 1; }
    // What is left of the present leg.
    void TellWalk(Hero& to) const;

  private:
    void BeginLeg();

    std::vector<GmclPosition> _way{{}};  // from the start of the present leg on
    float _speed = 0;
    double _legBegan = 0;
    Timer _legEnd;
};

}
