#pragma once

#include "features/equipment/deck/WeaponDeckEditor.h"
#include "features/equipment/deck/WeaponDeckView.h"
#include "features/equipment/deck/WeaponStockView.h"
#include "features/menus/contents/ContentBase.h"
#include "world/mediators/equipment/PlayerWeaponBagMediator.h"
#include "world/mediators/equipment/WeaponDeckEditWindowMediator.h"

namespace Tovanel::UI {

// The panels of one page of the deck editor, which come and go together.
struct PageAnimations {
    void Play(const std::string& state) const;
    // To its end, without motion.
    void Reset(const std::string& state) const;
    bool IsFinished() const;

    std::vector<Ref<UIAnimation>> Panels;
    FIELDS(AS(Panels, "panels"));
};

// The deck editor, ui/equipment/DeckEdit: it fetches job and weapons, shows them, and saves the deck.
class WeaponDeckEditController final : public ContentBase {
  public:
    UI::MenuType MenuType() const override { return UI::MenuType::WeaponDeckEdit; }
    bool IsInitialized() const override { return _isInitialized; }
    bool HasFailed() const { return _hasFailed; }

    // Once it is initialized.
    WeaponDeckEditor& Editor() { return _editor.value(); }
    const WeaponDeckModel& EditDeckModel() { return *Editor().EditDeckModel(); }
    UI::WeaponDeckView& WeaponDeckView() const { return *_weaponDeckView; }
    UI::WeaponStockView& WeaponStockView() const { return *_weaponStockView; }
    const PageAnimations& Animations() const { return _deckEditAnimations; }

    // For the card in hand, or for none.
    void CheckForEquippable(const DeckCard* target);

    // What stood in the way, if anything. The recommendation is a change like any other: not saved yet.
    Routine<std::optional<World::RecommendDeckError>> RequestRecommendDeck(bool isChangeMainWeapon);
    // Whether the deck is saved now, or had no need to be. The player hears why not.
    Routine<bool> RequestUpdateWeaponDeck();
    // Before another job's deck may take its place, or the game ends. One with an empty slot is let go.
    Routine<> SaveIfWhole();
    // Null, on the way to the error scene, where it can't be had. Nothing uses it yet.
    Routine<std::shared_ptr<World::JobInfo>> RequestCurrentJobInfo();
    Routine<std::shared_ptr<World::JobInfo>> RequestJobInfo(int32_t masterJobId);
    // Saves a changed deck first, and stays where that has an empty slot.
    void TransitionToExit(const std::string& transitionTo);

    void OnStart() override;
    void OnEnd() override;
    void OnClickBackButton() override;
    void OnClickMainMenuButton() override;

    FIELDS_AFTER(ContentBase, _weaponDeckView, _weaponStockView, _jobInfoView, _deckEditAnimations);

  private:
    Routine<> Initialize();
    void OnReceivePlayerCurrentJobChangedNotify(const std::shared_ptr<World::JobInfo>& currentJob);
    void ShowDeck(bool playAnimation);
    void ShowModels();
    bool ValidateOrTell();
    Routine<bool> Save();
    Routine<bool> SaveOrTell();

    Ref<UI::WeaponDeckView> _weaponDeckView;
    Ref<UI::WeaponStockView> _weaponStockView;
    Ref<WeaponDeckJobInfoView> _jobInfoView;
    PageAnimations _deckEditAnimations;

    World::Receiver<World::WeaponDeckEditWindowMediator> _jobs;
    World::Receiver<World::PlayerWeaponBagMediator> _bag;
    std::optional<WeaponDeckEditor> _editor;
    // The job has changed while the screen was still fetching.
    std::shared_ptr<World::JobInfo> _newerJob;
    RoutineSlot _exit;
    Subscription _quitting;
    bool _isInitialized = false, _hasFailed = false;
};

// For a request of the deck editor that has failed.
void MoveToDeckErrorScene();

}
