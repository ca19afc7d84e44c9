/*
 * Holds the changing battle values of units, tells listeners of changes, and builds the nodes
 * through which engines reach them. The setters that raise an event store the value first, so a
 * listener that reads the component sees the new state. Setting the same value again is silent,
 * except for animas, which are announced with every update.
 */
#include "world/ecs/entities/BattleStatus.h"

#include "platform/core/Format.h"
#include "platform/core/Guarded.h"
#include "platform/core/Log.h"

namespace World {

namespace {

// Whether that has changed anything.
template <class T>
bool Store(T& value, T& max, T newValue, T newMax) {
    // Compared before the assignments, which would make both sides equal. With 50 of 100 stored,
    // 40 of 100 and 50 of 120 are changes, while 50 of 100 is none.
    const bool changes = value != newValue || max != newMax;
    value = newValue;
    max = newMax;
    return changes;
}

// Guards the use of an element as an index into Animas; an unknown one is logged and refused.
bool IsElement(Types::Element element) {
    if (!IsKnown(element)) Log::Error(Format("There is no anima of the element {0}", element));
    return IsKnown(element);
}

}

void IHpComponent::SetHp(int64_t hp, int64_t maxHp) {
    // The fields start at -1, so even a first value of 0 of 0 counts as a change and is told.
    if (!Store(Hp, MaxHp, hp, maxHp)) return;
    Guarded("Telling of new HP", [&] { OnHpUpdate.Raise(hp, maxHp); });
}

// Writes the same fields as SetHp(), so a later SetHp() with equal values raises nothing. Only the
// listeners of the debug event hear of this change.
void IHpComponent::DebugSetHp(int64_t hp, int64_t maxHp) {
    if (Store(Hp, MaxHp, hp, maxHp)) OnDebugHpUpdate.Raise(hp, maxHp);
}

void IMpComponent::SetMp(int32_t mp, int32_t maxMp) {
    if (Store(Mp, MaxMp, mp, maxMp)) OnMpUpdate.Raise(mp, maxMp);
}

void IMpComponent::DebugSetMp(int32_t mp, int32_t maxMp) {
    if (Store(Mp, MaxMp, mp, maxMp)) OnDebugMpUpdate.Raise(mp, maxMp);
}

int32_t IAnimaComponent::GetAnimaCount(Types::Element element) const {
    return IsElement(element) ? Animas[size_t(element)] : 0;
}

// An unknown element is skipped and the others still apply. If an element comes twice, the last
// count stays. The event is raised once, after all of them.
void IAnimaComponent::UpdateAnimas(const std::vector<Data::Anima>& animas) {
    for (const Data::Anima& anima : animas) {
        if (IsElement(anima.Element)) Animas[size_t(anima.Element)] = anima.Count;
    }
    OnAnimaUpdated.Raise(Animas);
}

void ICombatStatusComponent::SetInCombat(bool isInCombat) {
    // The exchange stores the new flag and returns the old one for the comparison.
    if (std::exchange(IsInCombat, isInCombat) != isInCombat) OnCombatStatusChanged.Raise(isInCombat);
}

void IInvincibleStatusComponent::SetInvincible(bool isInvincible) {
    if (std::exchange(IsInvincible, isInvincible) != isInvincible)
        OnInvincibleStatusChanged.Raise(isInvincible);
}

BattleStatusHpNode& BattleStatusFactory::BuildBattleStatusHp(int64_t id) {
    return BuildPlain<BattleStatusHpNode, IHpComponent>(id);
}

BattleStatusMpNode& BattleStatusFactory::BuildBattleStatusMp(int64_t id) {
    return BuildPlain<BattleStatusMpNode, IMpComponent>(id);
}

BattleStatusAnimaNode& BattleStatusFactory::BuildBattleStatusAnima(int64_t id) {
    return BuildPlain<BattleStatusAnimaNode, IAnimaComponent>(id);
}

BattleStatusCombatNode& BattleStatusFactory::BuildBattleStatusCombat(int64_t id) {
    return BuildPlain<BattleStatusCombatNode, ICombatStatusComponent>(id);
}

BattleStatusDeathNode& BattleStatusFactory::BuildBattleStatusDeath(int64_t id) {
    return BuildPlain<BattleStatusDeathNode, IDeathComponent>(id);
}

BattleStatusInvincibleNode& BattleStatusFactory::BuildBattleStatusInvincible(int64_t id) {
    return BuildPlain<BattleStatusInvincibleNode, IInvincibleStatusComponent>(id);
}

CharacterStatusNode& StatusFactory::BuildCharacterStatus(int64_t id) {
    return BuildPlain<CharacterStatusNode, ICharacterStatusComponent>(id);
}

}
