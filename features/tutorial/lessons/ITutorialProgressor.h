#pragma once

#include <optional>

#include "world/mediators/menus/TutorialCursorMediator.h"

namespace World {

class Entities;
struct ActivatableWeapon;

// What a stage of the tutorial hears of the player, may ask about him, and can show him.
class ITutorialProgressor {
  public:
    Event<> NotifyPlayerStartMove, NotifyPlayerPositionChanged;
    Event<> NotifyPlayerTargetingEnemy, NotifyTargetingEnemyDead;
    Event<> NotifyPlayerJoinCombat, NotifyPlayerLeaveCombat, NotifyPlayerDead, NotifyPlayerRevive;
    Event<> NotifyPlayerUseNormalSkill, NotifyPlayerDrawWeaponCard;
    Event<bool /*isMainWeapon*/, int64_t /*skillId*/> NotifyPlayerReserveUseFatalSkill,
        NotifyPlayerUseFatalSkillFinish;
    Event<> NotifyQuestCleared;
    Event<int32_t /*masterMentionWordId*/> NotifyShowMentionWord;
    // Raised also for a mention that was cut short, or never shown.
    Event<int32_t /*masterMentionId*/> NotifyShowMentionFinished;

    virtual bool IsPlayerDead() const = 0;
    virtual bool IsPlayerInCombat() const = 0;
    virtual int32_t GetPlayerCurrentMp() const = 0;
    virtual glm::vec3 GetPlayerPosition() const = 0;
    virtual bool IsSubSlotEmpty() const = 0;
    virtual const ActivatableWeapon* GetFirstSlotSubWeapon() const = 0;
    virtual std::optional<int64_t> GetNearestEnemy() const = 0;
    // For whatever else a stage wants to know: his nodes, his quest, the teleport. Nothing uses it yet.
    virtual const Entities& NodesDB() const = 0;

    virtual const TutorialCursorMediator& Cursors() const = 0;
    // Where a cursor hangs on a unit. Null for one that carries no widgets.
    virtual SceneObject* CursorRootOf(int64_t unitId) const = 0;
    virtual void ShowMention(int32_t masterMentionId) = 0;
    // After the word that is being said.
    virtual void EndMention() = 0;
    virtual void NotifyCameraTutorialCompleted() = 0;

  protected:
    ~ITutorialProgressor() = default;
};

}
