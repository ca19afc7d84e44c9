#pragma once

#include "ui/cards/OwnedAmount.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/widgets/UIAnimation.h"
#include "ui/widgets/UITextReference.h"
#include "world/mediators/currency/PlayerCurrencyBagMediator.h"
#include "world/mediators/hud/KnockedOutWindowMediator.h"
#include "world/mediators/quests/QuestInprogressMediator.h"
#include "world/mediators/quests/QuestReceptionMediator.h"

namespace Tovanel::UI {

struct BackKeyEvent;

// Offers a player who has fallen to get up again, for nothing or at a price, or to give the quest up.
class QuestContinueView final : public UIBehaviour {
  public:
    // True before the player gives up, false when that has failed.
    Delegate<void(bool)> OnRetireTap;

    void OnCreated() override;
    void OnStart() override;
    void OnEnd() override;

    FIELDS_AFTER(UIBehaviour, _windowRoot, _window, AS(_continueDescriptionText, "continueDescription"),
                 AS(_continueCountText, "continueCount"), _reviveButton, _giveupButton, _giveupButtonText);

  private:
    using Resources = std::vector<Types::QuestContinueResource>;

    Routine<> Listen();
    bool OnBackKey(BackKeyEvent& key);
    void OnReceiveShowKnockedOutWindowNotify(int32_t questMasterId, std::optional<int32_t> usedCount,
                                             std::optional<int32_t> continueCountLimit,
                                             bool showContinueButton, const Resources& resources);
    void OnReceiveHideKnockedOutWindowNotify();
    // No number of continues is no limit.
    Routine<> SetupView(std::optional<int32_t> continuesLeft, Resources resources);
    Routine<> CountOwned();
    void ShowOffer(OwnedAmount owned);
    // Of what it costs.
    ItemValue PriceItem() const;
    std::string PriceName() const;
    Routine<> OnClickedReviveButton();
    Routine<> OnClickedGiveupButton();

    Ref<SceneObject> _windowRoot;
    Ref<UIAnimation> _window;
    Ref<UITextReference> _continueDescriptionText, _continueCountText, _giveupButtonText;
    Ref<UIButton> _reviveButton, _giveupButton;

    bool _isSearch = false, _isOutOfContinues = false;
    // None where it is free.
    std::optional<Types::QuestContinueResource> _price;
    World::Receiver<World::KnockedOutWindowMediator> _knockedOut;
    World::Receiver<World::QuestReceptionMediator> _reception;
    World::Receiver<World::QuestInprogressMediator> _inprogress;
    World::Receiver<World::PlayerCurrencyBagMediator> _purse;
    RoutineSlot _registration, _setup, _counting;
};

}
