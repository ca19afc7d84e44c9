#pragma once

#include <array>
#include <memory>
#include <vector>

#include "world/ecs/components/ActivatableWeapon.h"
#include "world/ecs/components/FavoriteWeaponDeckInfo.h"
#include "world/ecs/entities/PlainFactory.h"

namespace World {

// At most one weapon of each master row, in the order of arrival.
struct IWeaponBagComponent : virtual IComponent {
    std::vector<std::shared_ptr<WeaponInfo>> Weapons;
    bool AlreadySetBag = false;
    double LastUpdatedTimeStamp = 0;  // game time
    Event<const WeaponInfo&> OnWeaponGrown;

    // Works only the first time. Weapons that have come before stay, as the same objects.
    void SetBag(std::vector<std::shared_ptr<WeaponInfo>> weapons);
    std::shared_ptr<WeaponInfo> AddOrUpdateWeapon(const WeaponInfo::Row& weaponData,
                                                  const Types::Weapon& weapon);
    std::shared_ptr<WeaponInfo> FindWeapon(int32_t masterWeaponId) const;
    int32_t WeaponCount() const { return int32_t(Weapons.size()); }
    // How many cards of the element a deck could hold. Nothing uses it yet.
    int32_t ElementWeaponCount(Types::Element element) const;
};

// The cards of the battle panel.
struct IActiveWeaponDeckComponent : virtual IComponent {
    using Card = std::shared_ptr<ActivatableWeapon>;

    int64_t DeckId = 0;
    int32_t MasterJobId = 0;
    int32_t LeadDeckSlotCount = 0;
    Card MainWeapon;
    std::vector<Card> Hand;   // an entry a slot, null where it is empty
    std::vector<Card> Stock;  // to be drawn
    // By element: whether a fatal skill of the deck needs or uses up that anima.
    std::array<bool, Count<Types::Element>()> AvailableAnimas{};

    // All cards are new ones.
    void SetDeckInfo(const ActiveWeaponDeckInfo& info, int32_t masterJobId,
                     const WeaponClasses& specialityWeaponClasses);
    // Sets the level of that weapon's cards.
    void UpdateLevel(const WeaponInfo& weapon);
    // They hold for later decks too.
    void UpdateWeaponSkillCostCorrectionInfo(
        const std::vector<Types::GmclWeaponSkillCostCorrectionInfo>& corrections);

  private:
    std::vector<ActivatableWeapon*> AllCards() const;
    void UpdateCosts();
    void MarkAvailable(const std::vector<Data::Anima>& animas);

    WeaponCostCorrectionTable _weaponCostCorrectionTable;
};

struct IFavoriteWeaponDeckComponent : virtual IComponent {
    using Deck = std::shared_ptr<FavoriteWeaponDeckInfo>;

    std::vector<Deck> FavoriteDecks;
    bool AlreadySetDecks = false;

    void SetFavoriteDecks(std::vector<Deck> decks);
    // Gives the one that is held from now on. Nothing uses it yet.
    Deck AddOrUpdateFavoriteDeck(Deck deck);
    Deck FindFavoriteDeck(int32_t deckSlotNumber) const;
};

// A world has one.
struct ActiveWeaponDeckNode : Node {
    Ref<IActiveWeaponDeckComponent> ActiveDeck;
    FIELDS(ActiveDeck);
};

// Like all other holdings: under the character's id, built on first need, never removed.
struct WeaponBagNode : Node {
    Ref<IWeaponBagComponent> WeaponBag;
    FIELDS(WeaponBag);
};

struct FavoriteWeaponDeckNode : Node {
    Ref<IFavoriteWeaponDeckComponent> FavoriteDecks;
    FIELDS(FavoriteDecks);
};

struct WeaponBagFactory final : PlainFactory {
    using PlainFactory::PlainFactory;
    WeaponBagNode& Build(int64_t id);
};

struct WeaponDeckFactory final : PlainFactory {
    using PlainFactory::PlainFactory;
    ActiveWeaponDeckNode& BuildActiveDeck();
    FavoriteWeaponDeckNode& BuildFavoriteDeck(int64_t id);
};

}
