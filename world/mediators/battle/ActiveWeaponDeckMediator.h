/*
 * The meeting point for the player's hand of weapon cards. Decks, recasts and cost corrections
 * arrive as events; drawing a card and trashing the hand go out as requests, each answered through
 * a success or a failure delegate.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "data/records/ActiveWeaponDeckInfo.h"
#include "network/records/Battle.h"
#include "world/mediators/Mediator.h"

namespace World {

using DrawWeaponCardSuccessResponse = Delegate<void(int32_t masterWeaponId, int64_t skillInstanceId)>;
using DrawWeaponFailedResponse = Failed<Types::DrawWeaponSkillRequestResult>;
using TrashWeaponCardHandSuccessResponse = Delegate<void(int64_t cooldown)>;

// The player's weapon cards in battle, as the server deals them.
struct ActiveWeaponDeckMediator : NetworkMediator {
    // Both carry a deck in the same form: the first follows a deck reload, the second the server's
    // main deck message.
    Event<const ActiveWeaponDeckInfo&> NotifyActiveDeckReload, NotifyPlayerActiveWeaponDeckDataSync;
    Event<int64_t /*skillId*/, int64_t /*recastEndTime*/> NotifyPlayerSkillRecast;
    Event<const std::vector<Types::GmclWeaponSkillCostCorrectionInfo>&> NotifyWeaponSkillCostCorrectionUpdate;
    // Slots count from 0.
    Request<void(int32_t slotIndex, DrawWeaponCardSuccessResponse, DrawWeaponFailedResponse)>
        RequestDrawWeaponCard;
    // Success brings the reset time as the server sent it; failure brings no code.
    Request<void(TrashWeaponCardHandSuccessResponse, LogicFailedResponse)> RequestTrashWeaponCardHand;
};

}
