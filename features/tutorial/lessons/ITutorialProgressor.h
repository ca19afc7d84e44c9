#pragma once

#include <optional>

#include "world/mediators/menus/TutorialCursorMediator.h"

namespace World {

struct ActivatableWeapon;
struct MovableUnitNode;
struct PlayerStateNode;
struct QuestInProgressNode;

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
    // Nothing uses these yet. Stages rest while he teleports.
    virtual bool IsPlayerTeleporting() const = 0;
    virtual const ActivatableWeapon* GetMainWeapon() const = 0;
    virtual const MovableUnitNode* GetPlayerMovableUnitNode() const = 0;
    virtual const PlayerStateNode* GetPlayerStateNode() const = 0;
    virtual const QuestInProgressNode* GetQuestInProgressNode() const = 0;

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
