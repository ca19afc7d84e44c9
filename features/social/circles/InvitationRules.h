#pragma once

#include <optional>

#include "network/records/Groups.h"

namespace Tovanel::UI {

// Why an invitation into a party can't be accepted any more, if so. Times are Unix milliseconds.
inline std::optional<Types::PartyGroupInvitationRejectReason> WhyLapsed(
    const Types::PartyGroupInvitation& invitation, int64_t now) {
    using enum Types::PartyGroupInvitationRejectReason;
    constexpr int64_t lifetime = 30 * 60 * 1000;
    if (now - lifetime >= invitation.RequestedAt) return Expired;
    if (invitation.PartyGroup.NumberOfMembers >= invitation.PartyGroup.MaximumNumberOfMembers) return Full;
    return {};
}

}
