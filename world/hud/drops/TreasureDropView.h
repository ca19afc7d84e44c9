#pragma once

#include "platform/animation/Animator.h"
#include "ui/widgets/AssetImage.h"
#include "world/ecs/components/DropInfo.h"
#include "world/hud/drops/DropView.h"
#include "world/hud/drops/TreasureDropViewSettings.h"

namespace World {

// A box that pops out of a creature, bounces, opens to show its item, and flies to its owner.
class TreasureDropView final : public DropView {
  public:
    using Item = TreasureDropInfo::DropItemInfo;

    // With the value "rarity" and the trigger "show".
    Ref<Animator> animator;
    std::vector<Ref<Image>> auraRarityEffect;
    Ref<Tovanel::UI::AssetImage> dropIcon, treasureBoxCloseIcon, treasureBoxOpenIcon;
    Ref<SceneObject> rearEffectRoot, frontEffectRoot;
    Asset<TreasureDropViewSettings> settings;
    FIELDS_AFTER(DropView, animator, auraRarityEffect, dropIcon, treasureBoxCloseIcon, treasureBoxOpenIcon,
                 rearEffectRoot, frontEffectRoot, settings);

    // Until this is called, a drop is over at once.
    static void CacheAnimationInfo();

    void Drop(const Item& item, SceneObject& owner, SceneObject* ownerConsumeRoot,
              const glm::vec3& dropPosition, Delegate<void()> consumeCompleted);

  private:
    Routine<> Run(Item item, Ref<SceneObject> consumeRoot, Delegate<void()> consumeCompleted);
    void SetupDropIcon(const Item& item);
    void ReleaseIcon();
    void ShowEffects(bool show);
    Routine<> DropAnimation(glm::vec3 speed);
    Routine<> Linger(double seconds);
    Routine<> IdleAnimation(Types::DropTreasureBoxRarity boxRarity);

    Types::Rarity _itemRarity{};
    RoutineSlot _routine;
};

}
