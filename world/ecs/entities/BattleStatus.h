#pragma once

#include <vector>

#include "data/masterdata/Weapons.h"
#include "data/records/CharacterStatus.h"
#include "world/ecs/components/BattleValues.h"
#include "world/ecs/entities/PlainFactory.h"

// How each unit stands in battle. Every aspect is an entity of its own under the unit's id, built when the
// server first tells of it.
namespace World {

struct IHpComponent : virtual IComponent {
    Event<int64_t, int64_t> OnHpUpdate, OnDebugHpUpdate;  // hp, maxHp
    int64_t Hp = -1, MaxHp = -1;                          // -1 until the server has told

    // A listener's exception is logged.
    void SetHp(int64_t hp, int64_t maxHp);
    void DebugSetHp(int64_t hp, int64_t maxHp);
};

struct IMpComponent : virtual IComponent {
    Event<int32_t, int32_t> OnMpUpdate, OnDebugMpUpdate;  // mp, maxMp
    int32_t Mp = -1, MaxMp = -1;

    void SetMp(int32_t mp, int32_t maxMp);
    void DebugSetMp(int32_t mp, int32_t maxMp);
};

struct IAnimaComponent : virtual IComponent {
    Event<const AnimaCounts&> OnAnimaUpdated;
    AnimaCounts Animas{};

    // Nothing uses it yet.
    int32_t GetAnimaCount(Types::Element element) const;
    // The elements that it does not name keep their counts. It tells the listeners in any case.
    void UpdateAnimas(const std::vector<Data::Anima>& animas);
};

struct ICombatStatusComponent : virtual IComponent {
    Event<bool> OnCombatStatusChanged;
    bool IsInCombat = false;
    int64_t SkirmishId = -1;

    void SetInCombat(bool isInCombat);
};

struct IDeathComponent : virtual IComponent {
    bool IsDead = false;

    void SetDead(bool isDead) { IsDead = isDead; }
};

struct IInvincibleStatusComponent : virtual IComponent {
    Event<bool> OnInvincibleStatusChanged;
    bool IsInvincible = false;

    void SetInvincible(bool isInvincible);
};

struct ICharacterStatusComponent : virtual IComponent, CharacterStatus {
    const CharacterStatus& Status() const { return *this; }
    void Set(const CharacterStatus& status) { CharacterStatus::operator=(status); }
};

struct BattleStatusHpNode : Node {
    Ref<IHpComponent> Hp;
    FIELDS(Hp);
};

struct BattleStatusMpNode : Node {
    Ref<IMpComponent> Mp;
    FIELDS(Mp);
};

struct BattleStatusAnimaNode : Node {
    Ref<IAnimaComponent> Anima;
    FIELDS(Anima);
};

struct BattleStatusCombatNode : Node {
    Ref<ICombatStatusComponent> Combat;
    FIELDS(Combat);
};

struct BattleStatusDeathNode : Node {
    Ref<IDeathComponent> Death;
    FIELDS(Death);
};

struct BattleStatusInvincibleNode : Node {
    Ref<IInvincibleStatusComponent> Invincible;
    FIELDS(Invincible);
};

struct CharacterStatusNode : Node {
    Ref<ICharacterStatusComponent> Status;
    FIELDS(Status);
};

struct BattleStatusFactory final : PlainFactory {
    using PlainFactory::PlainFactory;
    BattleStatusHpNode& BuildBattleStatusHp(int64_t id);
    BattleStatusMpNode& BuildBattleStatusMp(int64_t id);
    BattleStatusAnimaNode& BuildBattleStatusAnima(int64_t id);
    BattleStatusCombatNode& BuildBattleStatusCombat(int64_t id);
    BattleStatusDeathNode& BuildBattleStatusDeath(int64_t id);
    BattleStatusInvincibleNode& BuildBattleStatusInvincible(int64_t id);
};

struct StatusFactory final : PlainFactory {
    using PlainFactory::PlainFactory;
    CharacterStatusNode& BuildCharacterStatus(int64_t id);
};

}
