/*
 * Joins the getter of one window to the setter of another, so that an order passes between them
 * without either knowing the other's class. Each pairing is a named type because it is registered
 * as a component.
 */
#include "features/social/DescriptionOrders.h"
#include "features/social/circles/Circles.h"
#include "ui/framework/windows/ModalWindowTransition.h"

namespace Tovanel::UI {

namespace {

// The one pairing here that leaves the hand-over mode at its default.
struct InviteOrderModalTransition final
    : OrderTransition<&IInviteOrderGet::GetInviteOrder, &IInviteOrderSet::SetInviteOrder> {};
struct CharactersTransition final
    : OrderTransition<&ICharactersGet::GetCharacters, &ICharactersSet::SetCharacters, HandOver::Last> {};
// CircleDescription has both ends: it gives out its icon and takes the chosen one back.
struct GroupIconIdTransition final
    : OrderTransition<&IGroupIconIdGet::GetGroupIconId, &IGroupIconIdSet::SetGroupIconId, HandOver::Last> {};
struct OpenPartyDescriptionTransition final
    : OrderTransition<&IPartyDescriptionOrderGet::GetPartyDescriptionOrder,
                      &IPartyDescriptionOrderSet::SetPartyDescriptionOrder, HandOver::Last> {};
struct OpenGroupDescriptionTransition final
    : OrderTransition<&IGroupDescriptionOrderGet::GetGroupDescriptionOrder,
                      &IGroupDescriptionOrderSet::SetGroupDescriptionOrder, HandOver::Last> {};

COMPONENT(InviteOrderModalTransition);
COMPONENT(CharactersTransition);
COMPONENT(GroupIconIdTransition);
COMPONENT(OpenPartyDescriptionTransition);
COMPONENT(OpenGroupDescriptionTransition);

}

}
