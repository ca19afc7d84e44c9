/*
 * Decides from plain values whether a weapon card can be played or a food eaten, and gives the
 * first reason against it. It changes nothing and tells nobody; the caller passes the reason on.
 */
#include "world/player/panel/CardRules.h"

#include <algorithm>

#include "world/ecs/components/ActivatableFood.h"
#include "world/ecs/components/ActivatableWeapon.h"

namespace World {

int32_t CostOf(const ActivatableWeapon& card) {
    return card.IsSpecialityWeaponClass ? 0 : card.FatalSkill.Cost;
}

std::optional<PanelRefusal> CardMeans::WhyNotPaid(const ActivatableWeapon& card) const {
    const auto isHeld = [this](const Data::Anima& needed) {
        // An element outside the array counts as none held: a need of 1 is then refused, a need of
        // 0 met.
        return needed.Count <= (size_t(needed.Element) < Animas.size() ? Animas[size_t(needed.Element)] : 0);
    };
    if (!card.IsSpecialityWeaponClass && Mp < card.FatalSkill.Cost) return PanelRefusal::NotEnoughMp;
    if (!std::ranges::all_of(card.FatalSkill.RequireAnimas, isHeld)) return PanelRefusal::NotEnoughAnima;
    return std::nullopt;
}

std::optional<PanelRefusal> CardMeans::WhyNotPlayed(const ActivatableWeapon& card, int64_t now) const {
    // Charge and cooldown are tested before the price, so a card that is both cooling down and too
    // dear gives NotNow.
    const ActivatableWeapon::Skill& skill = card.FatalSkill;
    // One that has to be charged is for fights only.
    if ((skill.WaitTime >= 1 && !IsInCombat) || now < skill.ReusableTime) return PanelRefusal::NotNow;
    return WhyNotPaid(card);
}

std::optional<FoodRefusal> WhyNotEaten(const ActivatableFood& food, bool isInCombat, int64_t now) {
    using enum PanelRefusal;
    // Holding none at all is tested first, so FoodUsedUp means that some is held but none is
    // available.
    if (food.Amount < 1) return FoodRefusal{FoodNotHeld, "food amount is less than 0"};
    if (food.AvailableAmount < 1) return FoodRefusal{FoodUsedUp, "food availableAmount is less than 0"};
    if (food.Skill->WaitTime >= 1 && !isInCombat) return FoodRefusal{NotNow};
    if (now < food.ReusableTime) return FoodRefusal{NotNow, "food is in cooldown"};
    return std::nullopt;
}

}
