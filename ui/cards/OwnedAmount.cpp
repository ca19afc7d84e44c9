/*
 * Asks the currency bag how much the player has and waits for the answer up to
 * World::AnswerSeconds. Without an answer the result is the unknown amount, not zero.
 */
#include "ui/cards/OwnedAmount.h"

#include "world/mediators/Asking.h"
#include "world/mediators/currency/PlayerCurrencyBagMediator.h"

namespace Tovanel::UI {

Platform::Routine<OwnedAmount> AskOwnedAmount(ItemValue currency) {
    World::Receiver<World::PlayerCurrencyBagMediator> bag;
    bag.Register();
    auto owned = co_await Ask(bag->RequestPlayerCurrencyItem, currency.Category, currency.Id)
                     .Within(World::AnswerSeconds);
    co_return owned ? OwnedAmount(owned.Value<0>()) : OwnedAmount();
}

}
