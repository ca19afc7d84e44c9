/*
 * Ties a receiver to its mediator through the mediator service and holds its subscriptions until
 * it unregisters.
 */
#include "world/mediators/Mediator.h"

#include <algorithm>

#include "foundation/ServiceRegistry.h"

namespace World {

bool AnyReceiver::Register() {
    if (*this) return true;
    // Also drops what was heard from a mediator whose life is over. A renewed one has its events
    // at the same addresses, and Hears would take them for already heard.
    Unregister();
    IMediators* const mediators = Foundation::ServiceRegistry::GetService<IMediators>();
    Mediator* const found = mediators ? mediators->FindPublished(_type) : nullptr;
    if (!found || !found->TakeReceiver()) return false;
    _mediator = found;
    _life = found->GetLife();
    return true;
}

void AnyReceiver::Unregister() {
    // Only a living mediator gets its place back; one that is gone must not be touched.
    if (*this) _mediator->LetReceiverGo();
    _mediator = nullptr;
    _heard.clear();
}

bool AnyReceiver::Hears(const void* event) const {
    return std::ranges::find(_heard, event, &Heard::event) != _heard.end();
}

void AnyReceiver::Keep(const void* event, Subscription subscription) {
    _heard.push_back({event, std::move(subscription)});
}

}
