/*
 * Runs the page for a single favourite deck, and the transitions into and out of it. A transition
 * hands the chosen deck to Setup, which shows its name and job icon at once and its preview after
 * the job has been fetched. Each button, Back and main menu included, goes through Act, which
 * settles the typed name before it runs the step asked for. Saving and loading wait for the
 * player's consent, call the favourites controller and then keep the slot selected.
 */
#include "data/events/DialogEvents.h"
#include "data/masterdata/MasterDataTable.h"
#include "features/equipment/deck/FavoriteDeckController.h"
#include "features/equipment/deck/WeaponDeckState.h"
#include "platform/motion/ObjectAnimations.h"
#include "ui/framework/graph/UITransitionBehaviour.h"
#include "ui/widgets/input/InputField.h"

namespace Tovanel::UI {

namespace {

// One favourite deck is shown, to be named, saved over or loaded.
class FavoriteDeckOperationState final : public WeaponDeckState {
    using Self = FavoriteDeckOperationState;

  public:
    // None changes nothing.
    void Setup(FavoriteDeckPtr deckInfo) {
        if (!deckInfo) return;
        // Set before ShowKnownName runs, which reads the name from this field.
        _currentFavoriteWeaponDeckInfo = deckInfo;
        ShowJobIcon(deckInfo->MasterJobId);
        _deckNameInputField->SetCharacterLimit(NameLimit);
        ShowKnownName();
        // A name that failed to save for the former deck must not count as a first try for this
        // one.
        _unsavedName.clear();
        // The pointer is moved away here, so this has to stay its last use. The routine holds its
        // own copy and doesn't depend on the field while it waits.
        _setup.Start(*this, ShowPreview(std::move(deckInfo)));
    }

    void OnCreated() override {
        Wire(_favoriteDeckListButton, WhileAlive(*this, [this] { Act(&Self::OpenList); }));
        Wire(_saveFavoriteDeckButton, WhileAlive(*this, [this] { Act(&Self::Save); }));
        Wire(_loadFavoriteDeckButton, WhileAlive(*this, [this] { Act(&Self::Load); }));
    }
    // Paired with the pop in OnEnd, so that the exit button is changed only while this page is up.
    void OnStart() override { Controller().PushExitButton(ExitButtonType::Return); }
    void OnEnd() override { Controller().PopExitButton(); }

    void OnClickBackButton() override {
        // Until KeepSelected has run, going back leaves no slot selected. Leaving by the main menu
        // doesn't touch the selection here.
        if (!_operated) Favorites().SelectingFavoriteDeckSlotIndex.reset();
        Act(&Self::Return);
    }
    void OnClickMainMenuButton() override { Act(&Self::Exit); }

    FIELDS_AFTER(WeaponDeckState, _favoriteDeckListButton, _saveFavoriteDeckButton, _loadFavoriteDeckButton,
                 _toDeckEdit, _toFavoriteDeckListWindow, _deckNameInputField, _favoriteDeckJobIcon);

  private:
    using Action = Routine<> (Self::*)();
    static constexpr int NameLimit = 8;
    // Each is also the id of the button that agrees.
    static constexpr int32_t SaveDialog = 40010000, LoadDialog = 40010001;
    static constexpr int32_t LoadedNotice = 40000006, SavedNotice = 40000008;
    static constexpr glm::vec3 JobIconPunchScale{0.25f, 1.25f, 1};
    static constexpr float JobIconPunchDuration = Data::Globals::SilverRatio * 0.1f;

    int32_t Slot() const { return _currentFavoriteWeaponDeckInfo->DeckSlotNumber; }
    const std::string& JobName() const {
        return Data::Master().JobTable->FindOrDefault(_currentFavoriteWeaponDeckInfo->MasterJobId).Name;
    }

    // Sets the icon, and punches it only when it replaces a different one. With no former sprite,
    // or with the same one, it changes without motion.
    void ShowJobIcon(int32_t masterJobId) {
        // Read before SetSprite, which would overwrite what the new icon is compared with.
        const SpritePtr former = _favoriteDeckJobIcon->GetSprite();
        const SpritePtr icon = FavoriteDeckController::JobIcon(masterJobId);
        _favoriteDeckJobIcon->SetSprite(icon);
        if (!former || former == icon) return;
        // Ends a punch that may still be running, so that two don't work on the same scale at
        // once.
        _punch.Complete();
        _punch = PunchScale(_favoriteDeckJobIcon->Object(), {JobIconPunchScale, JobIconPunchDuration});
    }

    // The model needs the job's cost table, so the job is fetched first. A null job leaves the
    // preview as it was.
    Routine<> ShowPreview(FavoriteDeckPtr deckInfo) {
        const auto job = co_await Controller().RequestJobInfo(deckInfo->MasterJobId);
        if (!job) co_return;
        const auto* const jobSrc = Data::Master().JobTable->Find(job->MasterJobId);
        Favorites().FavoriteDeckPreview().ApplyDeckModel(
            std::make_shared<WeaponDeckModel>(*deckInfo, job->WeaponCostCorrectionTable, jobSrc,
                                              Editor().UpdateWeaponIds()),
            false);
    }

    // One at a time, and only when the typed name is kept.
    void Act(Action action) {
        // A press while the page is disabled or an earlier step still runs is dropped, not queued.
        if (IsEnable() && !_action.Running()) _action.Start(*this, SettleName(action));
    }
    // Decides the fate of the typed name, then runs the action. An empty field falls back to the
    // stored name. A refused name is replaced by the stored one, and the action is dropped.
    Routine<> SettleName(Action action) {
        using enum FavoriteDeckController::Naming;
        if (_deckNameInputField->Text().empty()) ShowKnownName();
        // Kept as a copy: the field may change during the wait, and the test below is about the
        // name that was sent.
        const std::string name = _deckNameInputField->Text();
        const auto naming = co_await Favorites().SaveFavoriteDeckName(name, Slot());
        if (naming == Refused) co_return ShowKnownName();
        // Who can't save it and leaves once more leaves without it.
        const bool leaves = action == &Self::Return || action == &Self::Exit;
        // With "Alpha" failing twice on Back, the first exchange returns the former value, which
        // differs, and the page stays; the second returns "Alpha", which matches, and the page is
        // left. The test of leaves comes first, so a failed press on save, load or the list
        // doesn't record the name.
        if (naming == NotSaved && !(leaves && std::exchange(_unsavedName, name) == name)) co_return;
        co_await (this->*action)();
    }
    void ShowKnownName() { _deckNameInputField->SetText(_currentFavoriteWeaponDeckInfo->DeckName); }

    Routine<> OpenList() { co_return Transition(_toFavoriteDeckListWindow); }
    Routine<> Return() { co_return Transition(_toDeckEdit); }
    Routine<> Exit() { co_return Controller().TransitionToExit(ContentBase::MainMenuExit); }

    // Nothing is sent before the player agrees, and a failed save leaves notice, icon, preview and
    // selection untouched. After a success, icon and preview come from the deck being edited, not
    // from the favourite that Setup received.
    Routine<> Save() {
        if (!co_await Confirm(SaveDialog)) co_return;
        if (!co_await Favorites().SaveFavoriteDeck(_deckNameInputField->Text(), Slot())) co_return;
        Events::SimpleNotificationEvent::Post(SavedNotice, {_deckNameInputField->Text()});
        ShowJobIcon(Controller().EditDeckModel().CurrentJobId());
        Favorites().FavoriteDeckPreview().ApplyDeckModel(Editor().EditDeckModel(), true);
        KeepSelected();
    }

    // Follows the same order as Save, but leaves the icon and the preview as they are.
    Routine<> Load() {
        if (!co_await Confirm(LoadDialog)) co_return;
        if (!co_await Favorites().LoadFavoriteDeck(Slot())) co_return;
        Events::SimpleNotificationEvent::Post(LoadedNotice, {_deckNameInputField->Text()});
        KeepSelected();
    }

    // True only when the answer is the dialog's own id, as with 40010000 for SaveDialog. Cancel,
    // which is also the default button, gives false.
    Routine<bool> Confirm(int32_t dialog) {
        co_return dialog == co_await Events::DialogEvent::ShowAsync(
                                {.MasterDialogNotificationId = dialog,
                                 .CommentFormatParameter = {Slot(), _deckNameInputField->Text(), JobName()},
                                 .MasterButtonIds = {Events::CommonButton::Cancel, dialog},
                                 .DefaultButton = Events::CommonButton::Cancel});
    }

    // Runs only after a successful save or load. The flag keeps OnClickBackButton from clearing
    // the slot again.
    void KeepSelected() {
        Favorites().SelectingFavoriteDeckSlotIndex = Slot();
        _operated = true;
    }

    Ref<UIButton> _favoriteDeckListButton, _saveFavoriteDeckButton, _loadFavoriteDeckButton;
    UITransitionDestination _toDeckEdit, _toFavoriteDeckListWindow;
    Ref<Utility::InputField> _deckNameInputField;
    Ref<Image> _favoriteDeckJobIcon;

    FavoriteDeckPtr _currentFavoriteWeaponDeckInfo;
    // A favourite has been saved or loaded since the editor opened.
    bool _operated = false;
    // The name that the last failed try to leave could not save. A second try with the same name
    // gets through.
    std::string _unsavedName;
    // Two slots, so that a preview still being fetched doesn't make Act drop a press.
    RoutineSlot _setup, _action;
    Animation _punch;
};

// When the source page ended with another kind of result, the cast gives null and the page keeps
// what it shows.
void ShowChosenDeck(const UITransitionBehaviour& edge) {
    if (const auto chosen =
            std::dynamic_pointer_cast<const FavoriteDeckListWindowExitResult>(edge.SourceExitResult()))
        Need(edge.GetDestinationNodeUIBehaviour<FavoriteDeckOperationState>())
            .Setup(chosen->FavoriteWeaponDeckInfo);
}

// One page goes and the other comes.
class PageTransition : public UITransitionBehaviour {
  public:
    // Both pages start to move together but may take different times, so the transition waits for
    // the slower one.
    bool IsFinished() override { return Editing().IsFinished() && Favorite().IsFinished(); }

  protected:
    const PageAnimations& Editing() const {
        return Need(GetDestinationParentUIBehaviour<WeaponDeckEditController>()).Animations();
    }
    const PageAnimations& Favorite() const {
        return Need(GetDestinationParentUIBehaviour<FavoriteDeckController>()).Animations();
    }
};

// From the list that the editor opened.
struct TransitionToFavoriteDeckOperationFromFavoriteDeckListWindow1 final : PageTransition {
    void OnStart() override {
        // Comes before the panels move, so that the page enters with its name and icon already
        // set.
        ShowChosenDeck(*this);
        Editing().Play("Hide");
        Favorite().Play("Show");
    }
};

// From the list that a favourite's own page opened.
struct TransitionToFavoriteDeckOperationFromFavoriteDeckListWindow2 final : UITransitionBehaviour {
    void OnStart() override { ShowChosenDeck(*this); }
    // No panel is played here, so there is nothing to wait for.
    bool IsFinished() override { return true; }
};

struct TransitionToDeckEditStateFromFavoriteDeckOparation final : PageTransition {
    void OnStart() override {
        Editing().Play("Show");
        Favorite().Play("Hide");
    }
};

COMPONENT(FavoriteDeckOperationState);
COMPONENT(TransitionToFavoriteDeckOperationFromFavoriteDeckListWindow1);
COMPONENT(TransitionToFavoriteDeckOperationFromFavoriteDeckListWindow2);
COMPONENT(TransitionToDeckEditStateFromFavoriteDeckOparation);

}

}
