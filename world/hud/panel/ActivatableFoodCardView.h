#pragma once

#include <memory>

#include "platform/ui/CanvasGroup.h"
#include "ui/cards/CardViews.h"
#include "world/ecs/components/ActivatableFood.h"
#include "world/hud/panel/RecastOverlay.h"

namespace World {

class ActivatableWeaponCardView;

// A food of the battle panel: how often it may still be eaten in this fight, and out of one how many are
// held.
class ActivatableFoodCardView final : public Tovanel::UI::FoodCardViewBase {
  public:
    void SetupCard(std::shared_ptr<ActivatableFood> food);
    const std::shared_ptr<ActivatableFood>& Food() const { return _food; }

    void SetSituation(bool isPanelUsable, bool isInCombat);
    bool IsUsable() const;
    void StartCooldownAnimation();
    void UpdateView() override;

    // Where the marker of a reserved card sits.
    SceneObject& SelectorIconDocker() const { return *_selectorIconDocker; }

    void OnCreated() override;

    FIELDS_AFTER(FoodCardViewBase, _costFrame, _costText, _face, _cooldown, _selectorIconDocker);

  private:
    void UpdateAmountText();
    void UpdateUsableState() { _face->SetGrey(!IsUsable()); }

    Ref<Image> _costFrame;
    Ref<TextElement> _costText;
    Ref<CanvasGroup> _face;
    Ref<RecastOverlay> _cooldown;
    Ref<SceneObject> _selectorIconDocker;

    std::shared_ptr<ActivatableFood> _food;
    bool _isPanelUsable = false, _isInCombat = false;
};

// The marker on the card that is to be played next.
class CardSelector final : public Component {
  public:
    void SelectCard(Tovanel::UI::CardViewBase& card, SceneObject& docker);
    // It waits below `root`, since a card takes along what is on it.
    void Hide(SceneObject& root);
    Tovanel::UI::CardViewBase* SelectingCard() const { return _selectingCard.Get(); }
    // Null for a card of the other kind. Nothing uses these yet.
    ActivatableFoodCardView* FoodCard() const;
    ActivatableWeaponCardView* WeaponCard() const;

  private:
    Ref<Tovanel::UI::CardViewBase> _selectingCard;
};

}
