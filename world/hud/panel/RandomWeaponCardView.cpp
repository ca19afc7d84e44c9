/*
 * Swaps the face of the card at random for three seconds, at first quickly and then at growing
 * intervals, and at the end reloads the drawn card and raises OnEndAnimation. With an empty list
 * no face is set, yet the wait, the closing sound and the event still come.
 */
#include "world/hud/panel/RandomWeaponCardView.h"

#include "platform/core/Waits.h"
#include "platform/frame/Random.h"
#include "ui/framework/UISound.h"

namespace World {

COMPONENT(RandomWeaponCardView);

namespace {

using Tovanel::UI::PlayUISound;

constexpr double ShuffleSeconds = 3, FirstInterval = 0.05, SlowsAfter = 1.168, SlowsBy = 1.168;

}

void RandomWeaponCardView::StartShuffle(WeaponCardList remainWeapons, ActivatableWeaponCardView& drawnCard,
                                        int32_t currentMp) {
    _shuffle.Start(*this, Shuffle(std::move(remainWeapons), drawnCard, currentMp));
}

Routine<> RandomWeaponCardView::Shuffle(WeaponCardList weapons, Ref<ActivatableWeaponCardView> drawnCard,
                                        int32_t currentMp) {
    const auto count = int32_t(weapons.size());
    int32_t shown = Random::Range(0, count);
    if (count > 0) Show(*weapons[size_t(shown)], currentMp);
    PlayUISound("RandomCardStart");

    double interval = FirstInterval, nextSwap = interval;
    for (double time = 0; time < ShuffleSeconds; time += Clock::GameDelta()) {
        if (count > 1 && time >= nextSwap) {
            // The step is at least 1 and less than count, so the index always changes: of 4 cards,
            // 3 plus a step of 2 gives 1.
            shown = (shown + Random::Range(1, count)) % count;
            Show(*weapons[size_t(shown)], currentMp);
            PlayUISound("RandomCardShuffle");
            // The gap stays at 0.05 s until SlowsAfter, then grows with each swap: 0.058, 0.068
            // and so on.
            if (time >= SlowsAfter) interval *= SlowsBy;
            nextSwap = time + interval;
        }
        co_await NextFrame();
    }

    if (drawnCard) drawnCard->ReloadAnimation();
    OnEndAnimation.Raise();
    PlayUISound("RandomCardEnd");
}

void RandomWeaponCardView::Show(const ActivatableWeapon& weapon, int32_t currentMp) {
    if (const auto face = Tovanel::UI::CardFace::Of(Types::ItemCategory::Weapon, weapon.MasterWeaponId))
        SetFace(*face);
    Need(Object().Get<CanvasGroup>()).SetGrey(currentMp < weapon.FatalSkill.Cost);
}

}
