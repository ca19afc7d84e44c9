/*
 * Brings the records of all kinds of reward into one flat Gain, so that callers can compare levels
 * and amounts without knowing the kind. Gain::Of visits the record, and the GainOf overload for
 * its type fills in what that kind has. Kinds with levels go through Grown.
 */
#include "features/rewards/Gain.h"

#include "ui/cards/RecordExtensions.h"

namespace Tovanel::UI {

namespace {

using namespace Types;
using ObtainedExt::BlanceAmount;

// Without a former item a default one stands in, so a new weapon that comes at level 3 goes from 0
// to 3 and IsFirst is set.
template <class Item>
Gain Grown(ItemCategory category, int64_t masterId, const std::optional<Item>& before, const Item& after) {
    const Item former = before.value_or(Item{});
    // Filled by position, so the order must follow the fields of Gain. Amount stays empty, as for
    // a thing that is not counted.
    return {category,
            int32_t(masterId),
            !before,
            int32_t(former.Level),
            int32_t(after.Level),
            former.ExperiencePoint,
            after.ExperiencePoint};
}

// An empty record gives the defaults, with -1 as its id.
Gain GainOf(std::monostate) { return {}; }
Gain GainOf(const ObtainedAccessory& of) {
    return Grown(ItemCategory::Accessory, of.AfterAccessory.MasterAccessoryId, of.BeforeAccessory,
                 of.AfterAccessory);
}
Gain GainOf(const ObtainedArmor& of) {
    return Grown(ItemCategory::Armor, of.AfterArmor.MasterArmorId, of.BeforeArmor, of.AfterArmor);
}
Gain GainOf(const ObtainedWeapon& of) {
    return Grown(ItemCategory::Weapon, of.AfterWeapon.MasterWeaponId, of.BeforeWeapon, of.AfterWeapon);
}
Gain GainOf(const ObtainedFoodRecipe& of) {
    return Grown(ItemCategory::FoodRecipe, of.AfterFoodRecipe.MasterFoodRecipeId, of.BeforeFoodRecipe,
                 of.AfterFoodRecipe);
}
// This kind has levels and is counted too, so the amounts are added to what Grown has found.
Gain GainOf(const ObtainedFoodMaterial& of) {
    Gain gain = Grown(ItemCategory::FoodMaterial, of.AfterFoodMaterial.MasterFoodMaterialId,
                      of.BeforeFoodMaterial, of.AfterFoodMaterial);
    gain.Amount = BlanceAmount(of);
    gain.LostAmount = of.LostAmount;
    return gain;
}
Gain GainOf(const ObtainedFood& of) {
    return {.Category = ItemCategory::Food,
            .MasterId = int32_t(of.AfterFood.MasterFoodId),
            .IsFirst = !of.BeforeFood,
            .Amount = BlanceAmount(of),
            .LostAmount = of.LostAmount};
}
Gain GainOf(const ObtainedJob& of) {
    // The levels and experience stay 0, so HasGrown is false for a job.
    return {ItemCategory::Job, int32_t(of.AfterJob.MasterJobId), !of.BeforeJob};
}
Gain GainOf(const ObtainedExperienceMaterial& of) {
    // IsFirst stays false for this kind, as it does for tickets and guild coins.
    return {.Category = ItemCategory::ExperienceMaterial,
            .MasterId = int32_t(of.AfterExperienceMaterial.MasterExperienceMaterialId),
            .Amount = BlanceAmount(of)};
}
Gain GainOf(const ObtainedTicket& of) {
    return {.Category = ItemCategory::Ticket,
            .MasterId = int32_t(of.AfterTicket.MasterTicketId),
            .Amount = BlanceAmount(of)};
}
Gain GainOf(const ObtainedGuildCoin& of) {
    // Guild coins have no master id here, so it remains -1.
    return {.Category = ItemCategory::GuildCoin, .Amount = BlanceAmount(of)};
}

}

Gain Gain::Of(const RewardItem::Record& record) {
    // A type added to the variant needs a GainOf of its own for this to compile.
    return std::visit([](const auto& obtained) { return GainOf(obtained); }, record);
}

}
