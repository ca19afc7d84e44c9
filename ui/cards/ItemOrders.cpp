/*
 * Defines the transitions that carry an order from the opener of a window to the window itself.
 * Each pairs a getter on the opener with a setter on the window, and is registered as a component
 * under the name that the doors use.
 */
#include "ui/cards/ItemOrders.h"

namespace Tovanel::UI {

namespace {

// The only transition here that keeps OrderTransition's default hand-over; the others pass
// HandOver::Last.
struct OpenFoodOrderTransition : OrderTransition<&IFoodOrderGet::GetFoodOrder, &IFoodOrderSet::SetFoodOrder> {
};
COMPONENT(OpenFoodOrderTransition);

struct WeaponOrderTransition
    : OrderTransition<&IWeaponOrderGet::GetWeaponOrder, &IWeaponOrderSet::SetWeaponOrder, HandOver::Last> {};
COMPONENT(WeaponOrderTransition);

struct OpenAvatarDescriptionOrderTransition
    : OrderTransition<&IAvatarDescriptionOrderGet::GetAvatarOrder,
                      &IAvatarDescriptionOrderSet::SetAvatarOrder, HandOver::Last> {};
COMPONENT(OpenAvatarDescriptionOrderTransition);

struct OpenRelicDescriptionOrderTransition
    : OrderTransition<&IRelicDescriptionOrderGet::GetRelicOrder, &IRelicDescriptionOrderSet::SetRelicOrder,
                      HandOver::Last> {};
COMPONENT(OpenRelicDescriptionOrderTransition);

// The order holds plain pointers to master rows, so copying it doesn't keep those rows alive.
struct OpenBonusOrderTransition
    : OrderTransition<&IBonusOrderGet::GetBonusOrder, &IBonusOrderSet::SetBonusOrder, HandOver::Last> {};
COMPONENT(OpenBonusOrderTransition);

struct OpenSkillEnchantDetailOrderTransition
    : OrderTransition<&ISkillEnchantDetailOrderGet::GetSkillEnchantDetailOrder,
                      &ISkillEnchantDetailOrderSet::SetSkillEnchantDetailOrder, HandOver::Last> {};
COMPONENT(OpenSkillEnchantDetailOrderTransition);

// This order owns its text, so the window can keep it after the opener's string is gone.
struct TextDescriptionTransition
    : OrderTransition<&ITextDescriptionOrderGet::GetTextDescriptionOrder,
                      &ITextDescriptionOrderSet::SetTextDescriptionOrder, HandOver::Last> {};
COMPONENT(TextDescriptionTransition);

}

}
