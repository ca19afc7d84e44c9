/*
 * Joins the battle panel's hand of weapon cards to the game. Events follow a hand from its
 * building through selecting, charging, performing and recasting cards, with changes of MP, anima,
 * combat and usability beside them. The panel asks back for the hand, or to select, draw or trash
 * cards.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "world/ecs/components/ActivatableWeapon.h"
#include "world/mediators/Mediator.h"
#include "world/mediators/battle/ActiveWeaponDeckMediator.h"
#include "world/mediators/hud/AnimaGaugeMediator.h"

namespace World {

using WeaponCardList = std::vector<std::shared_ptr<ActivatableWeapon>>;  // an empty slot is null
using FirstHandResponse =
    Delegate<void(const std::shared_ptr<ActivatableWeapon>& mainWeapon, const WeaponCardList& leadHand,
                  int32_t maxHandCount, int32_t masterJobId)>;
using PlayerDrawWeaponCardSuccessResponse =
    Delegate<void(const std::shared_ptr<ActivatableWeapon>& weapon, const WeaponCardList& remainWeapons)>;

// The fixed underlying type makes the enum complete here, so it can be passed by value without its
// values being listed. Code that names a value needs the full definition.
enum class PanelRefusal : int32_t;

// The hand of weapon cards on the battle panel.
struct ActiveWeaponPanelMediator : UIMediator {
    using Card = std::shared_ptr<ActivatableWeapon>;

    // Carries the same four values in the same order as FirstHandResponse, so a panel opened late
    // can ask for the hand and build it the same way.
    Event<const Card& /*mainWeapon*/, const WeaponCardList& /*leadHand*/, int32_t /*maxHandCount*/,
          int32_t /*masterJobId*/>
        NotifyBuildFirstHand;
    Event<const Card& /*oldCard*/, const Card& /*newCard*/, const WeaponCardList& /*remainWeapons*/>
        NotifyUseCard;
    Event<const Card&> NotifySelectCard, NotifyDeselectCard, NotifyStartChargeCardSkill,
        NotifyStartPerformCardSkill, NotifyStartRecastWeaponCard;
    // These carry no data: a listener learns that something changed and must find the new state
    // elsewhere.
    Event<> NotifyInterruptChargeCardSkill, NotifySkillCostChanged, NotifyCardLevelChanged;
    Event<int32_t /*mp*/> NotifyMpStatusChanged;
    Event<const AnimaCounts&, const AnimaAvailability&> NotifyPlayerAnimaUpdated;
    Event<bool /*isInCombat*/> NotifyCombatStatusChanged;
    Event<bool /*isUsable*/> NotifyPanelUsableStateChanged;

    Query<void(FirstHandResponse, LogicFailedResponse)> RequestHandInfo;
    Request<bool(const Card&)> RequestSelectWeaponCard;
    // Draws for a single slot and answers with the weapon drawn and those that remain; selecting a
    // card, by contrast, returns a bool directly.
    Request<void(int32_t slotIndex, PlayerDrawWeaponCardSuccessResponse, LogicFailedResponse)>
        RequestPlayerDrawWeaponCard;
    Request<void(TrashWeaponCardHandSuccessResponse, LogicFailedResponse)> RequestPlayerTrashWeaponCardHand;
    // Tells the player why his touch does nothing.
    Request<void(PanelRefusal)> RequestRefusal;
};

}
