#pragma once

#include "features/equipment/deck/WeaponDeckEditController.h"
#include "world/mediators/equipment/FavoriteDeckWindowMediator.h"

namespace Tovanel::UI {

using FavoriteDeckPtr = std::shared_ptr<World::FavoriteWeaponDeckInfo>;

// What the list of favourites closes with when one was chosen.
struct FavoriteDeckListWindowExitResult : UIWindowExitResult {
    explicit FavoriteDeckListWindowExitResult(FavoriteDeckPtr deckInfo)
        : UIWindowExitResult("Selected"), FavoriteWeaponDeckInfo(std::move(deckInfo)) {}

    FavoriteDeckPtr FavoriteWeaponDeckInfo;
};

// The deck editor's favourite decks. What the servers refuse here leads to the error scene, but for the
// edited deck: there the player hears why it can't be saved.
class FavoriteDeckController final : public UIBehaviour {
  public:
    // Fetches the list, which then lasts as long as the screen.
    Routine<> Initialize();
    bool IsInitialized() const { return _isInitialized; }

    // The engine's own records: they show what was saved or renamed.
    const std::vector<FavoriteDeckPtr>& FavoriteDecks() const { return _favoriteDecks; }
    FavoriteDeckPtr GetFavoriteDeck(int32_t slotNumber) const;
    // Null for a job without rows.
    static SpritePtr JobIcon(int32_t masterJobId);

    // Saves the edited deck as its job's, and then into the slot.
    Routine<bool> SaveFavoriteDeck(std::string deckName, int32_t slotNumber);
    enum class Naming { Saved, Refused, NotSaved };
    // An empty name changes nothing.
    Routine<Naming> SaveFavoriteDeckName(std::string deckName, int32_t slotNumber);
    Routine<bool> LoadFavoriteDeck(int32_t slotNumber);

    WeaponDeckView& FavoriteDeckPreview() const { return *_favoriteDeckPreview; }
    const PageAnimations& Animations() const { return _favoriteDeckAnimations; }

    // The slot that was last chosen, saved or loaded.
    std::optional<int32_t> SelectingFavoriteDeckSlotIndex;

    void OnStart() override { _favorites.Register(); }
    void OnEnd() override { _favorites.Unregister(); }

    FIELDS_AFTER(UIBehaviour, _favoriteDeckPreview, _favoriteDeckAnimations);

  private:
    Ref<WeaponDeckView> _favoriteDeckPreview;
    PageAnimations _favoriteDeckAnimations;

    World::Receiver<World::FavoriteDeckWindowMediator> _favorites;
    std::vector<FavoriteDeckPtr> _favoriteDecks;
    bool _isInitialized = false;
};

}
