/*
 * Applies changes to the field's shared state and builds the nodes that hold it. Setters store the
 * new values first and raise their event last, so listeners read a finished state. The area and
 * the menu status are built under the fixed id 0, the other nodes under the id that the caller
 * gives.
 */
#include "world/ecs/entities/FieldState.h"

namespace World {

void IContentsUIStatusComponent::SetShowingMenu(bool isShowingMenu) {
    // The exchange stores the value before the comparison; setting the same value again raises
    // nothing.
    if (std::exchange(IsShowingMenu, isShowingMenu) == isShowingMenu) return;
    OnShowingMenuStateChanged.RaiseSafely(isShowingMenu);
}

void ISkirmishComponent::UpdateMembers(const std::vector<int64_t>& memberIds,
                                       const std::vector<int64_t>& reservationMemberIds,
                                       int32_t currentCapacity, int32_t maxCapacity) {
    CurrentCapacity = currentCapacity;
    MaxCapacity = maxCapacity;
    // As sets, so an id listed twice counts once.
    MemberIds = {memberIds.begin(), memberIds.end()};
    ReservationMemberIds = {reservationMemberIds.begin(), reservationMemberIds.end()};
    // Raised on each call, even when the members are the same as before.
    OnMemberUpdated.RaiseSafely();
}

bool IEnchantComponent::ContainEnchantEffect(Types::EnchantEffect effect) const {
    // An effect whose list is empty counts as not held, just like one without an entry.
    const std::vector<EnchantInfo>* const held = Enchants.Find(effect);
    return held && !held->empty();
}

AreaNode& AreaFactory::Build() { return BuildPlain<AreaNode, IAreaInformationComponent>(0); }

ContentsUIStatusNode& ContentsUIStatusFactory::Build() {
    return BuildPlain<ContentsUIStatusNode, IContentsUIStatusComponent>(0);
}

CollectionStatusNode& CollectionStatusFactory::BuildCollectionStatus(int64_t id) {
    return BuildPlain<CollectionStatusNode, ICollectionStatusComponent>(id);
}

TeleportNode& TeleportFactory::Build(int64_t id) {
    return BuildPlain<TeleportNode, ITeleportInformationComponent>(id);
}

bool IsTeleporting(const Entities& nodesDB) { return !nodesDB.QueryNodes<TeleportNode>().empty(); }

SkirmishNode& SkirmishFactory::BuildSkirmish(int64_t id) {
    return BuildPlain<SkirmishNode, ISkirmishComponent>(id);
}

PartyNode& PartyFactory::BuildParty(int64_t id) { return BuildPlain<PartyNode, IPartyMemberComponent>(id); }

}
