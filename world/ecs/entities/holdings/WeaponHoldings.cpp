/*
 * Keeps the weapons owned, the deck in battle and the favorite decks. The weapon bag merges its
 * first full list with what it already holds, so that shared objects stay the same. The battle
 * deck is built anew from each deck info, and the costs and available animas are then worked out
 * from its cards.
 */
#include "world/ecs/entities/holdings/WeaponHoldings.h"

#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/frame/Clock.h"
#include "world/ecs/entities/holdings/Search.h"

namespace World {

using Holdings::FindShared;

int32_t IWeaponBagComponent::ElementWeaponCount(Types::Element element) const {
    int32_t count = 0;
    for (const auto& weapon : Weapons) {
        // Counts copies that fit in a deck, not weapons: two of the element with limits of 1 and 3
        // give 4.
        if (weapon->Element() == element) count += weapon->MaxCountPerDeck();
    }
    return count;
}

void IWeaponBagComponent::SetBag(std::vector<std::shared_ptr<WeaponInfo>> weapons) {
    // Later lists are dropped whole, and the time stamp stays as it was.
    if (std::exchange(AlreadySetBag, true)) return;
    for (auto& weapon : weapons) {
        const auto held = FindWeapon(weapon->MasterWeaponId());
        if (!held) continue;
        held->UpdateWeaponStatus(weapon->WeaponData(), weapon->ToGmclWeapon());
        // The held object takes the new status and then the place of the new one, so those who
        // share it keep a live weapon.
        weapon = held;
    }
    // Weapons that came before the list and are not in it are kept at its end. With A and B held,
    // a list of A and C becomes A, C, B, where A is the old object.
    for (const auto& held : Weapons) {
        if (!FindShared(weapons, held->MasterWeaponId(), &WeaponInfo::MasterWeaponId))
            weapons.push_back(held);
    }
    Weapons = std::move(weapons);
    LastUpdatedTimeStamp = Clock::GameTime();
}

std::shared_ptr<WeaponInfo> IWeaponBagComponent::AddOrUpdateWeapon(const WeaponInfo::Row& weaponData,
                                                                   const Types::Weapon& weapon) {
    LastUpdatedTimeStamp = Clock::GameTime();
    const auto held = FindWeapon(weaponData.ID);
    if (!held) return Weapons.emplace_back(std::make_shared<WeaponInfo>(weaponData, weapon));
    held->UpdateWeaponStatus(weaponData, weapon);
    // Raised only for a weapon that was already held, after its status is updated; a new weapon
    // returns earlier.
    OnWeaponGrown.Raise(*held);
    return held;
}

std::shared_ptr<WeaponInfo> IWeaponBagComponent::FindWeapon(int32_t masterWeaponId) const {
    return FindShared(Weapons, masterWeaponId, &WeaponInfo::MasterWeaponId);
}

void IActiveWeaponDeckComponent::SetDeckInfo(const ActiveWeaponDeckInfo& info, int32_t masterJobId,
                                             const WeaponClasses& specialityWeaponClasses) {
    MasterJobId = masterJobId;
    DeckId = info.DeckId;
    // Counts empty slots too: a hand of four with one empty gives 4.
    LeadDeckSlotCount = int32_t(info.Hand.size());
    MainWeapon = std::make_shared<ActivatableWeapon>(info.MainWeapon);
    Hand.clear();
    for (const auto& slot : info.Hand)
        Hand.push_back(slot ? std::make_shared<ActivatableWeapon>(*slot) : nullptr);
    Stock.clear();
    for (const ActiveWeaponInfo& weapon : info.Stock)
        Stock.push_back(std::make_shared<ActivatableWeapon>(weapon));

    // MarkAvailable only ever sets entries to true, so those of the former deck must be cleared
    // first.
    AvailableAnimas = {};
    for (ActivatableWeapon* card : AllCards()) {
        card->UpdateSpecialityStatus(specialityWeaponClasses);
        MarkAvailable(card->FatalSkill.RequireAnimas);
        MarkAvailable(card->FatalSkill.ConsumeAnimas);
    }
    // Must follow the loop, as it reads the speciality status of each card. The correction table
    // outlives the deck, so corrections received earlier apply to the new cards.
    UpdateCosts();
}

void IActiveWeaponDeckComponent::UpdateLevel(const WeaponInfo& weapon) {
    for (ActivatableWeapon* card : AllCards()) {
        // Goes on after a match, since more than one card may be of this weapon.
        if (card->MasterWeaponId != weapon.MasterWeaponId()) continue;
        card->Level = weapon.Level();
        card->FatalSkill.Level = weapon.FatalSkillLevel();
    }
}

void IActiveWeaponDeckComponent::UpdateWeaponSkillCostCorrectionInfo(
    const std::vector<Types::GmclWeaponSkillCostCorrectionInfo>& corrections) {
    _weaponCostCorrectionTable.Update(corrections);
    UpdateCosts();
}

// Gives the main weapon, then the hand, then the stock. The pointers do not own the cards and are
// good only until the deck is set again.
std::vector<ActivatableWeapon*> IActiveWeaponDeckComponent::AllCards() const {
    std::vector cards{MainWeapon.get()};
    for (const Card& card : Hand) cards.push_back(card.get());
    for (const Card& card : Stock) cards.push_back(card.get());
    // Takes out empty slots, so the callers can use each pointer without a check.
    std::erase(cards, nullptr);
    return cards;
}

void IActiveWeaponDeckComponent::UpdateCosts() {
    for (ActivatableWeapon* card : AllCards()) {
        // Speciality cards are left out, so corrections do not change their cost.
        if (!card->IsSpecialityWeaponClass) card->UpdateCost(_weaponCostCorrectionTable);
    }
}

void IActiveWeaponDeckComponent::MarkAvailable(const std::vector<Data::Anima>& animas) {
    for (const Data::Anima& anima : animas) {
        // The element serves as an index below, so an unknown one is logged and skipped. A known
        // one with a count of 0 marks nothing.
        if (!IsKnown(anima.Element)) {
            Log::Error(
                Format("A skill names an anima of the element {0}, which there is not", anima.Element));
        } else if (anima.Count > 0) {
            AvailableAnimas[size_t(anima.Element)] = true;
        }
    }
}

void IFavoriteWeaponDeckComponent::SetFavoriteDecks(std::vector<Deck> decks) {
    FavoriteDecks = std::move(decks);
    AlreadySetDecks = true;
}

IFavoriteWeaponDeckComponent::Deck IFavoriteWeaponDeckComponent::AddOrUpdateFavoriteDeck(Deck deck) {
    const Deck held = FindFavoriteDeck(Need(deck).DeckSlotNumber);
    if (!held) return FavoriteDecks.emplace_back(std::move(deck));
    // Copies into the held object, so callers should go on with the returned deck and not the one
    // they passed. A new deck is stored as the very object that was given.
    held->UpdateDeck(*deck);
    return held;
}

IFavoriteWeaponDeckComponent::Deck IFavoriteWeaponDeckComponent::FindFavoriteDeck(
    int32_t deckSlotNumber) const {
    return FindShared(FavoriteDecks, deckSlotNumber, &FavoriteWeaponDeckInfo::DeckSlotNumber);
}

WeaponBagNode& WeaponBagFactory::Build(int64_t id) {
    return BuildPlain<WeaponBagNode, IWeaponBagComponent>(id);
}

ActiveWeaponDeckNode& WeaponDeckFactory::BuildActiveDeck() {
    // Takes no id from the caller: the active deck is built under 0, the favorite decks under the
    // id given.
    return BuildPlain<ActiveWeaponDeckNode, IActiveWeaponDeckComponent>(0);
}

FavoriteWeaponDeckNode& WeaponDeckFactory::BuildFavoriteDeck(int64_t id) {
    return BuildPlain<FavoriteWeaponDeckNode, IFavoriteWeaponDeckComponent>(id);
}

}
