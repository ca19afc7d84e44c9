#pragma once

#include <glm/vec3.hpp>
#include <memory>
#include <optional>
#include <set>
#include <vector>

#include "world/ecs/core/Entities.h"

namespace World {

struct ActivatableFood;
struct ActivatableWeapon;
struct IPlayerCommand;
struct ISkirmishComponent;
struct UnitViewNode;

// What the player's engines and tasks ask of the field. It keeps nothing: a unit that is not there, or not
// yet, gives the harmless answer.
class PlayerQueries {
  public:
    explicit PlayerQueries(const Entities& nodesDB) : _nodesDB(nodesDB) {}

    static int64_t PlayerId();
    // In Unix milliseconds.
    static int64_t ServerNow();

    template <class N>
    N* TryGetNode(int64_t id) const {
        return _nodesDB.TryQueryNode<N>(id);
    }
    // A node of the player's own unit.
    template <class N>
    N* Own() const {
        return TryGetNode<N>(PlayerId());
    }

    // One that the server has not told of counts as dead.
    bool IsUnitDead(int64_t unitId) const;
    bool IsUnitInCombat(int64_t unitId) const;
    // Once the quest has ended.
    bool IsInvincible() const;
    bool HasStunEffect(int64_t unitId) const;
    // True also while it still reels, or draws its weapon.
    bool IsUnitStun(int64_t unitId) const;
    bool IsEnemy(int64_t unitId) const;
    bool CheckSkillRange(const glm::vec3& skillRange, int64_t casterUnitId, int64_t targetUnitId) const;
    // The one that it is fighting in.
    ISkirmishComponent* SkirmishOf(int64_t unitId) const;
    // Where the other players stand or are going.
    std::vector<glm::vec3> GetAllCharacterPosition() const;
    // Where the player goes to strike the target.
    glm::vec3 FindPlace(const glm::vec3& skillRange, const UnitViewNode& target) const;
    // Where else he would reach the target from, when at this place he and another hide each other.
    // Who fights or only stands there stays; of two fighters, and of two who are on their way, the one with
    // the greater id makes room.
    std::optional<glm::vec3> FindRoom(const glm::vec3& place, const glm::vec3& skillRange,
                                      const UnitViewNode& target) const;

    bool IsMoving() const;
    bool IsJumping() const;
    bool IsHandlingWeapon() const;
    // Not in a jump, a skill or a stun, nor while the weapon is drawn or put away.
    bool CanSetOff() const;
    bool IsFightingWith(int64_t unitId) const;
    std::optional<int64_t> TargetingUnitId() const;
    std::optional<int64_t> TryGetNearestEnemyUnitId(std::set<int64_t> blackList = {}) const;
    bool IsShowingMenu() const;

    // The log tells where there is none.
    const ActivatableWeapon* MainWeapon() const;
    bool IsMainWeaponFatalSkill(int32_t masterWeaponId, int64_t skillId) const;
    bool IsMainWeaponNormalSkill(int32_t masterWeaponId, int64_t skillId) const;
    // The main weapon or a card of the hand.
    std::shared_ptr<ActivatableWeapon> TryGetActivatableWeapon(int32_t masterWeaponId, int64_t skillId) const;
    // The stock counts too.
    std::shared_ptr<ActivatableWeapon> TryGetActivatableWeaponBySkillId(int64_t skillId) const;
    std::shared_ptr<ActivatableFood> TryGetActivatableFood(int32_t masterFoodId) const;

  private:
    glm::vec3 PlaceOf(int64_t unitId) const;
    // Rather than the player, where both have chosen one place.
    bool Stays(int64_t unitId) const;

    const Entities& _nodesDB;
};

// The executor takes it up at its next tick, unless a later one has taken its place by then.
void ReserveCommand(const Entities& nodesDB, std::shared_ptr<IPlayerCommand> command);

}
