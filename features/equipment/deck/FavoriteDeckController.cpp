/*
 * Talks to the favourite deck mediator for the deck editor's screen. Initialize fetches the list
 * that the lookups search; saving and loading also go through the WeaponDeckEditController beside
 * it, so that edits are stored before a favourite is written or another job's deck is loaded. Busy
 * covers the waits for the mediator.
 */
#include "features/equipment/deck/FavoriteDeckController.h"

#include "app/session/ProcessingScreen.h"
#include "data/events/Notices.h"

namespace Tovanel::UI {

COMPONENT(FavoriteDeckController);

namespace {

constexpr int32_t NameRefusedNotice = 20000003;

// Takes the question by value, since a reference could dangle while the routine is suspended.
// False means that the error scene has been asked for already.
Routine<bool> Await(Question<int64_t> question) {
    const Busy busy;
    if (co_await std::move(question)) co_return true;
    MoveToDeckErrorScene();
    co_return false;
}

}

Routine<> FavoriteDeckController::Initialize() {
    const Busy busy;
    auto list = co_await Ask(_favorites->RequestPlayerFavoriteDeckList);
    // _isInitialized stays false here, which is how a caller learns of the failure.
    if (!list) co_return MoveToDeckErrorScene();
    _favoriteDecks = list.Value<1>();
    _isInitialized = true;
}

FavoriteDeckPtr FavoriteDeckController::GetFavoriteDeck(int32_t slotNumber) const {
    auto* const found = FirstWith(_favoriteDecks, &World::FavoriteWeaponDeckInfo::DeckSlotNumber, slotNumber);
    return found ? *found : nullptr;
}

SpritePtr FavoriteDeckController::JobIcon(int32_t masterJobId) {
    const auto* const visual = FindJobVisual(masterJobId);
    return visual ? visual->JobIcon.Shared() : nullptr;
}

// Runs in three steps: the job's deck, the slot, the name. False can come from the last one alone,
// when the deck is in the slot but its name was refused.
Routine<bool> FavoriteDeckController::SaveFavoriteDeck(std::string deckName, int32_t slotNumber) {
    const Busy busy;
    WeaponDeckEditController& controller = Need(FindUIBehaviour<WeaponDeckEditController>());
    if (!co_await controller.RequestUpdateWeaponDeck()) co_return false;
    const FavoriteDeckPtr favorite = GetFavoriteDeck(slotNumber);
    // A slot that holds the same deck already is not written again; only the name may still
    // change.
    const bool isThere = favorite && controller.EditDeckModel().Equals(*favorite);
    if (!isThere && !co_await Await(Ask(_favorites->RequestSavePlayerFavoriteDeck, slotNumber)))
        co_return false;
    co_return co_await SaveFavoriteDeckName(std::move(deckName), slotNumber) == Naming::Saved;
}

Routine<FavoriteDeckController::Naming> FavoriteDeckController::SaveFavoriteDeckName(std::string deckName,
                                                                                     int32_t slotNumber) {
    const FavoriteDeckPtr favorite = GetFavoriteDeck(slotNumber);
    // An unchanged name counts as saved without a request.
    if (deckName.empty() || (favorite && favorite->DeckName == deckName)) co_return Naming::Saved;
    const Busy busy;
    const auto renamed = co_await Ask(_favorites->RequestChangePlayerFavoriteDeckName, slotNumber, deckName);
    if (renamed) co_return Naming::Saved;
    using enum Types::FavoriteDeckNameUpdateResultCode;
    // Only these two codes blame the name itself. Other errors are told as a failed save, and none
    // leads to the error scene.
    if (renamed.Error() == int64_t(NgWordName) || renamed.Error() == int64_t(NameTooLong)) {
        Events::SimpleNotificationEvent::Post(NameRefusedNotice);
        co_return Naming::Refused;
    }
    Events::NotifyNotSaved();
    co_return Naming::NotSaved;
}

Routine<bool> FavoriteDeckController::LoadFavoriteDeck(int32_t slotNumber) {
    const FavoriteDeckPtr favorite = GetFavoriteDeck(slotNumber);
    WeaponDeckEditController& controller = Need(FindUIBehaviour<WeaponDeckEditController>());
    // Only a deck of the same job takes the place of what was changed here.
    const bool replaces = favorite && favorite->MasterJobId == controller.EditDeckModel().CurrentJobId();
    // Loading job 5's deck while job 3's is edited saves the edits first. An empty slot counts as
    // another job. The load goes on whatever the saving gives.
    if (!replaces) co_await controller.SaveIfWhole();
    co_return co_await Await(Ask(_favorites->RequestLoadPlayerFavoriteDeck, slotNumber));
}

}
