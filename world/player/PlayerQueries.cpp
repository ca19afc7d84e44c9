/*
 * Answers questions about the player and the units around it from the current entity nodes,
 * without keeping results of its own. Simple checks on combat, stun, movement and weapons are the
 * building blocks for larger ones, such as whether the player can set off, which enemy is nearest
 * or where there is room to stand. A missing node usually yields false, null or an empty result,
 * but a unit without a death node counts as dead. The place searches instead require the view
 * nodes they use. At the end, a player command can be put in reserve.
 */
#include "world/player/PlayerQueries.h"

#include "app/session/AccountAgent.h"
#include "network/ServerTime.h"
#include "platform/core/Log.h"
#include "platform/navigation/NavigationAgent.h"
#include "platform/navigation/NavigationSurface.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/NodesDBUtility.h"
#include "world/ecs/entities/PlayerControl.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/entities/holdings/FoodHoldings.h"
#include "world/ecs/entities/holdings/WeaponHoldings.h"
#include "world/player/Reach.h"
#include "world/views/LegacyUnit.h"

namespace World {

namespace {

using enum UnitControllerState;

// A null unit is in none of the states, so callers can pass a lookup result straight in.
bool IsIn(const UnitViewNode* unit, std::initializer_list<UnitControllerState> states) {
    return unit && std::ranges::any_of(states, [&](UnitControllerState state) {
               return unit->View->UnitView->CurrentStateIs(state);
           });
}

// Around where it stands or is heading for.
Reach ReachOf(const UnitViewNode& target, const glm::vec3& skillRange) {
    // For a moving target this is the agent's steering target, whereas PlaceOf uses the final
    // destination.
    const glm::vec3 aim =
        target.Movable->IsMoving ? target.Movable->NavAgent->SteeringTarget() : target.Transform->Position();
    return {aim, target.ViewScale->ViewScale, skillRange};
}

}

int64_t PlayerQueries::PlayerId() { return App::AccountAgent::CurrentCharacterId(); }

int64_t PlayerQueries::ServerNow() { return App::ServerNow(); }

bool PlayerQueries::IsUnitDead(int64_t unitId) const {
    const auto* const node = TryGetNode<BattleStatusDeathNode>(unitId);
    // A unit without the node counts as dead, so one that has already left isn't taken for a
    // living target.
    return !node || node->Death->IsDead;
}

bool PlayerQueries::IsUnitInCombat(int64_t unitId) const {
    const auto* const node = TryGetNode<BattleStatusCombatNode>(unitId);
    return node && node->Combat->IsInCombat;
}

bool PlayerQueries::IsInvincible() const {
    const auto* const node = Own<BattleStatusInvincibleNode>();
    return node && node->Invincible->IsInvincible;
}

bool PlayerQueries::HasStunEffect(int64_t unitId) const {
    const auto* const node = TryGetNode<EnchantNode>(unitId);
    return node && node->Enchant->ContainEnchantEffect(Types::EnchantEffect::Stun);
}

// Covers more than the effect itself: the unit still counts as stunned while its view is in one of
// the listed states, even after the effect has gone. Without an EnchantNode the answer is false
// whatever the view shows.
bool PlayerQueries::IsUnitStun(int64_t unitId) const {
    if (!TryGetNode<EnchantNode>(unitId)) return false;
    return HasStunEffect(unitId) || IsIn(TryGetNode<UnitViewNode>(unitId), {StunLoop, StunEnd, DrawWeapon});
}

bool PlayerQueries::IsEnemy(int64_t unitId) const {
    const auto *const player = Own<TouchableUnitNode>(), *const unit = TryGetNode<TouchableUnitNode>(unitId);
    // A unit whose GroupId is unset is no enemy, and neither is one of the player's own group.
    return player && unit && unit->Group->GroupId && unit->Group->GroupId != player->Group->GroupId;
}

bool PlayerQueries::CheckSkillRange(const glm::vec3& skillRange, int64_t casterUnitId,
                                    int64_t targetUnitId) const {
    const auto* const caster = TryGetNode<UnitViewNode>(casterUnitId);
    const auto* const target = TryGetNode<UnitViewNode>(targetUnitId);
    // Measures between the present positions of both units, even while they move; ReachOf looks
    // ahead for a moving target.
    return caster && target &&
           Reach{target->Transform->Position(), target->ViewScale->ViewScale, skillRange}.Holds(
               caster->Transform->Position());
}

ISkirmishComponent* PlayerQueries::SkirmishOf(int64_t unitId) const {
    // Also guarantees that the combat node exists, so the lookup below can be dereferenced without
    // another check.
    if (!IsUnitInCombat(unitId)) return nullptr;
    const auto* const node =
        TryGetNode<SkirmishNode>(TryGetNode<BattleStatusCombatNode>(unitId)->Combat->SkirmishId);
    return node ? node->Skirmish.Get() : nullptr;
}

std::vector<glm::vec3> PlayerQueries::GetAllCharacterPosition() const {
    std::vector<glm::vec3> positions;
    for (const CharacterViewNode& unit : _nodesDB.QueryNodes<CharacterViewNode>()) {
        // Moving characters count with their destination, so a spot that is about to be taken is
        // in the list as well.
        if (unit.ID != PlayerId()) positions.push_back(PlaceOf(unit.ID));
    }
    return positions;
}

glm::vec3 PlayerQueries::PlaceOf(int64_t unitId) const {
    // The unit must have a view node; callers have to make sure of that.
    const auto& unit = Need(TryGetNode<UnitViewNode>(unitId));
    return unit.Movable->IsMoving ? unit.Movable->Destination : unit.Transform->Position();
}

// Decides who keeps its place when a character and the player compete for room. One that stands
// idle stays. Otherwise a fighter stays before one who isn't fighting, and between equals the
// lower id stays.
bool PlayerQueries::Stays(int64_t unitId) const {
    const bool isFighting = IsUnitInCombat(unitId);
    if (!isFighting && !Need(TryGetNode<UnitViewNode>(unitId)).Movable->IsMoving) return true;
    // With both fighting and the player's id 20, unit 10 stays and unit 30 doesn't. Seen from 10's
    // side the same rule gives 20 no right to stay, so the two don't both give way.
    return isFighting == IsUnitInCombat(PlayerId()) ? unitId < PlayerId() : isFighting;
}

// The search starts from where the player is now, not from where it is heading, and takes in the
// places of all other characters.
glm::vec3 PlayerQueries::FindPlace(const glm::vec3& skillRange, const UnitViewNode& target) const {
    const glm::vec3 from = Need(Own<UnitViewNode>()).Transform->Position();
    return ReachOf(target, skillRange).FindPlace(from, GetAllCharacterPosition(), Navigation::Sample);
}

std::optional<glm::vec3> PlayerQueries::FindRoom(const glm::vec3& place, const glm::vec3& skillRange,
                                                 const UnitViewNode& target) const {
    // A subset of all the places: those whose holders won't give way to the player. The search
    // gets both lists, so it can tell the two kinds apart.
    std::vector<glm::vec3> staying;
    for (const CharacterViewNode& unit : _nodesDB.QueryNodes<CharacterViewNode>()) {
        if (unit.ID != PlayerId() && Stays(unit.ID)) staying.push_back(PlaceOf(unit.ID));
    }
    return ReachOf(target, skillRange)
        .FindRoom(place, staying, GetAllCharacterPosition(), Navigation::Sample);
}

bool PlayerQueries::IsMoving() const {
    const auto* const player = Own<MovableUnitNode>();
    return player && player->Movable->IsMoving;
}

bool PlayerQueries::IsJumping() const {
    const auto* const player = Own<MovableUnitNode>();
    return player && player->Movable->IsJump;
}

bool PlayerQueries::IsHandlingWeapon() const {
    return IsIn(Own<UnitViewNode>(), {DrawWeapon, SheatheWeapon});
}

bool PlayerQueries::CanSetOff() const {
    const auto* const player = Own<UnitViewNode>();
    // The jump is checked twice, as a movement flag and as view states, and either one blocks.
    // Checking the player first matters, because the later terms dereference it.
    return player && !IsJumping() && !IsIn(player, {JumpStart, CombatJumpStart}) && !IsHandlingWeapon() &&
           !player->View->UnitView->IsCurrentSkillActivating() && !IsUnitStun(player->ID);
}

bool PlayerQueries::IsFightingWith(int64_t unitId) const {
    const ISkirmishComponent* const skirmish = SkirmishOf(PlayerId());
    // The owner is compared separately, so it counts as an opponent even if it isn't among the
    // members.
    return skirmish && (skirmish->MemberIds.contains(unitId) || skirmish->OwnerUnitId == unitId);
}

std::optional<int64_t> PlayerQueries::TargetingUnitId() const {
    const auto* const player = Own<PlayerTargetNode>();
    return player ? player->Target->TargetingUnitId : std::nullopt;
}

// The black list is taken by value because it may grow below, and the caller's set must stay as it
// was.
std::optional<int64_t> PlayerQueries::TryGetNearestEnemyUnitId(std::set<int64_t> blackList) const {
    const auto* const player = Own<TouchableUnitNode>();
    if (!player || !player->Group->GroupId) return std::nullopt;
    // A fight outlasts its enemy by a moment.
    const ISkirmishComponent* const fight = SkirmishOf(player->ID);
    // IsUnitDead is also true for an owner that has no death node any more, so that one is left
    // out as well.
    if (fight && fight->OwnerUnitId && IsUnitDead(*fight->OwnerUnitId)) blackList.insert(*fight->OwnerUnitId);
    return NodesDBUtility::TryGetNearestEnemyUnitId(_nodesDB, player->Transform->Position(),
                                                    player->Group->GroupId, blackList);
}

bool PlayerQueries::IsShowingMenu() const {
    const auto* const menus = _nodesDB.TryGetSingletonNode<ContentsUIStatusNode>();
    return menus && menus->Status->IsShowingMenu;
}

// The pointer is borrowed from the deck, so it shouldn't be kept beyond the immediate use. A
// missing deck or weapon is logged as an error on every call, which makes this a poor way to ask
// whether there is a weapon.
const ActivatableWeapon* PlayerQueries::MainWeapon() const {
    const auto* const deck = _nodesDB.TryGetSingletonNode<ActiveWeaponDeckNode>();
    if (deck && deck->ActiveDeck->MainWeapon) return deck->ActiveDeck->MainWeapon.get();
    Log::Error(deck ? "MainWeapon is null." : "ActiveDeck is null.");
    return nullptr;
}

bool PlayerQueries::IsMainWeaponFatalSkill(int32_t masterWeaponId, int64_t skillId) const {
    const ActivatableWeapon* const weapon = MainWeapon();
    // Weapon and skill must both match, so the same skill on another weapon doesn't count.
    return weapon && weapon->MasterWeaponId == masterWeaponId && weapon->FatalSkill.SkillId == skillId;
}

bool PlayerQueries::IsMainWeaponNormalSkill(int32_t masterWeaponId, int64_t skillId) const {
    const ActivatableWeapon* const weapon = MainWeapon();
    // The normal skill can be absent, unlike the fatal one, and has to be checked before its id is
    // read.
    return weapon && weapon->MasterWeaponId == masterWeaponId && weapon->NormalSkill &&
           weapon->NormalSkill->SkillId == skillId;
}

std::shared_ptr<ActivatableWeapon> PlayerQueries::TryGetActivatableWeapon(int32_t masterWeaponId,
                                                                          int64_t skillId) const {
    const auto* const node = _nodesDB.TryGetSingletonNode<ActiveWeaponDeckNode>();
    if (!node) return nullptr;
    const IActiveWeaponDeckComponent& deck = *node->ActiveDeck;
    const auto fits = [&](const std::shared_ptr<ActivatableWeapon>& card) {
        // Empty slots fail the first test, so gaps in the hand are passed over.
        return card && card->MasterWeaponId == masterWeaponId && card->TryGetSkill(skillId);
    };
    // The main weapon wins over an equal card in the hand. The stock isn't searched here.
    if (fits(deck.MainWeapon)) return deck.MainWeapon;
    const auto card = std::ranges::find_if(deck.Hand, fits);
    return card != deck.Hand.end() ? *card : nullptr;
}

std::shared_ptr<ActivatableWeapon> PlayerQueries::TryGetActivatableWeaponBySkillId(int64_t skillId) const {
    const auto* const node = _nodesDB.TryGetSingletonNode<ActiveWeaponDeckNode>();
    if (!node) return nullptr;
    using Cards = std::span<const IActiveWeaponDeckComponent::Card>;
    const IActiveWeaponDeckComponent& deck = *node->ActiveDeck;
    // Without a weapon id the first card with the skill wins: main weapon, then hand, then stock.
    // The main weapon is wrapped in a span of one so that the same loop can handle it.
    for (const Cards cards : {Cards(&deck.MainWeapon, 1), Cards(deck.Hand), Cards(deck.Stock)}) {
        for (const auto& card : cards) {
            if (card && card->TryGetSkill(skillId)) return card;
        }
    }
    return nullptr;
}

std::shared_ptr<ActivatableFood> PlayerQueries::TryGetActivatableFood(int32_t masterFoodId) const {
    const auto* const deck = Own<ActiveFoodDeckNode>();
    return deck ? deck->ActiveDeck->TryGetFood(masterFoodId) : nullptr;
}

void ReserveCommand(const Entities& nodesDB, std::shared_ptr<IPlayerCommand> command) {
    // Without a command node the command is dropped silently, and the caller isn't told.
    if (const auto* node = nodesDB.TryGetSingletonNode<PlayerCommandNode>())
        node->Command->SetReserveCommand(std::move(command));
}

}
