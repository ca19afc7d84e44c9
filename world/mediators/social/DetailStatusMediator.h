/*
 * Carries a character's detailed status to whoever asks for it: one query takes no id and means
 * the player, the other takes a character id.
 */
#pragma once

#include <cstdint>
#include <string>

#include "world/mediators/Mediator.h"

namespace World {

struct DetailCharacterStatus {
    int64_t Id = 0;
    std::string Name;
    int32_t MasterMainWeaponId = 0;
    int64_t OverallPower = 0;
    int64_t Hp = 0;
    int64_t Attack = 0;
    int64_t Critical = 0;
    int64_t DamageLimit = 0;
    int64_t HealLimit = 0;
    int64_t CollectionLevel = 0;
    std::string AvatarDigest;
};

using RequestCharacterStatusResponse = Delegate<void(const DetailCharacterStatus&)>;

// The full status of the player or of another character. Nothing uses it yet.
struct DetailStatusMediator : UIMediator {
    Query<void(RequestCharacterStatusResponse, LogicFailedResponse)> RequestPlayerStatus;
    // Shares RequestPlayerStatus's response type, so one handler can serve both queries.
    Query<void(int64_t characterId, RequestCharacterStatusResponse, LogicFailedResponse)>
        RequestCharacterStatus;
};

}
