/*
 * Declares the panel that shows carried foods as cards and lets the player touch, select and have
 * them explained. OnStart launches Join, and the OnReceive methods take the mediator's news about
 * the deck, combat, panel usability and single foods. SelectCard and ExplainCard work from a
 * touched scene object, while the notifications name a food, so CardOf leads from the food to its
 * card.
 */
#pragma once

#include <vector>

#include "ui/framework/UIBehaviourHooks.h"
#include "world/hud/panel/ActivatableFoodCardView.h"
#include "world/hud/panel/ActiveDeckSkillInformationView.h"
#include "world/hud/panel/PressSession.h"
#include "world/mediators/hud/ActiveFoodPanelMediator.h"

namespace World {

// The foods that the player carries, in the place of the weapon cards.
class ActiveFoodPanelView final : public Tovanel::UI::UIBehaviour, public Tovanel::UI::IUpdatableBehaviour {
  public:
    // A finger is on it, or a card is being explained.
    bool IsBusy() const { return _press->IsBusy(); }

    void OnCreated() override;
    void OnStart() override { _joining.Start(*this, Join()); }
    void OnEnd() override;
    void OnUpdate() override;

    FIELDS_AFTER(UIBehaviour, _cardPrefab, _cardSlots, _selector, _press, _skillInformationView, _mealSign);

  private:
    using CardView = ActivatableFoodCardView;
    using Food = std::shared_ptr<ActivatableFood>;

    Routine<> Join();
    void OnReceivePlayerActiveFoodDeckUpdateNotify(const FoodCardList& foods);
    void OnReceiveCombatStatusChangedNotify(bool isInCombat);
    void OnReceivePanelUsableStateChangedNotify(bool isUsable);
    void OnReceiveSelectFoodCardNotify(const Food& food);
    void OnReceiveDeselectFoodCardNotify(const Food& food);
    void OnReceiveUseFoodCardNotify(const Food& food);
    void OnReceiveObtainFoodNotify(const Food& food);
    void OnReceiveStartRecastFoodCardNotify(const Food& food);

    bool SelectCard(SceneObject& card);
    void ExplainCard(SceneObject& card);
    // The pointer is borrowed: _foodCardViews holds the reference, so don't keep it beyond a
    // change of the deck.
    CardView* CardOf(const Food& food) const;
    void UpdateCards();

    Asset<CardView> _cardPrefab;
    std::vector<Ref<SceneObject>> _cardSlots;
    Ref<CardSelector> _selector;
    Ref<PressSession> _press;
    Ref<ActiveDeckSkillInformationView> _skillInformationView;
    // On the button that leads here from the weapons.
    Ref<SceneObject> _mealSign;

    Receiver<ActiveFoodPanelMediator> _panel;
    RoutineSlot _joining;
    std::vector<Ref<CardView>> _foodCardViews;
    // All three start false, so until news arrives the panel counts as not usable, out of combat
    // and not low on health.
    bool _isPanelUsable = false, _isInCombat = false, _isHealthLow = false;
};

}
