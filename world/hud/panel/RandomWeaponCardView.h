#pragma once

#include "ui/cards/CardViewBase.h"
#include "world/hud/panel/ActivatableWeaponCardView.h"
#include "world/mediators/hud/ActiveWeaponPanelMediator.h"

namespace World {

// A face that runs through the stock like a wheel of fortune, ever more slowly, over a card that was drawn.
// Nothing uses it yet.
class RandomWeaponCardView final : public Tovanel::UI::CardViewBase {
  public:
    Event<> OnEndAnimation;

    void StartShuffle(WeaponCardList remainWeapons, ActivatableWeaponCardView& drawnCard, int32_t currentMp);

    FIELDS_AFTER(CardViewBase);

  private:
    Routine<> Shuffle(WeaponCardList weapons, Ref<ActivatableWeaponCardView> drawnCard, int32_t currentMp);
    void Show(const ActivatableWeapon& weapon, int32_t currentMp);

    RoutineSlot _shuffle;
};

}
