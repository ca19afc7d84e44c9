/*
 * Holds a deck as one main card and two lists of lead and sub cards, built from a job's stored
 * deck or from a favourite, and turns it back into a deck record. Cards() joins the three parts,
 * and searches, counts, checks and commits run over that list. Cards are made and refilled with a
 * provisional count of 1, so the constructors, ApplyRecommendDeck and FitToSlots end by counting
 * the copies again. FitToSlots brings both lists to the slot counts that Validate asks for.
 */
#include "features/equipment/deck/WeaponDeckModel.h"

#include <algorithm>

namespace Tovanel::UI {

using Deck = DeckCard::Deck;
using Reason = DeckCard::UnequippableReason;

namespace {

// Whatever would end up in the main slot must be of an allowed class. With the main card in hand
// that is the weapon in the slot, and with the main slot as the target it is the one in hand.
Reason ReasonOf(const DeckCard& slot, const DeckCard& inHand) {
    const bool isMain = slot.DeckType() == Deck::Main;
    if (inHand.DeckType() == Deck::Main) {
        // What is in the slot would become the main weapon.
        if (isMain || slot.HoldsSameWeapon(inHand)) return Reason::SameWeapon;
        // An empty slot gets no reason here; DropToDeck then leaves the drop without effect.
        return slot.IsEmpty() || slot.IsEquippableMainWeaponClasses() ? Reason::None
                                                                      : Reason::UnequippableForMainWeapon;
    }
    // The class is judged before sameness, so a weapon that fails both is reported as unfit for
    // the main slot.
    if (isMain && !inHand.IsEquippableMainWeaponClasses()) return Reason::UnequippableForMainWeapon;
    return slot.HoldsSameWeapon(inHand) ? Reason::SameWeapon : Reason::None;
}

}

// Needs a job that is not null. A negative slot count becomes 0 before the cast to size_t, which
// would make a huge number of -1.
WeaponDeckModel::WeaponDeckModel(std::shared_ptr<World::JobInfo> jobInfo,
                                 const Data::JobTable::JobRecord* jobSrc, std::set<int32_t> updateWeaponIds)
    : _jobInfo(std::move(jobInfo)),
      _currentJobId(_jobInfo->MasterJobId),
      _leadDeckSlotCount(size_t(std::max(_jobInfo->LeadDeckSlotCount, 0))),
      _subDeckSlotCount(size_t(std::max(_jobInfo->SubDeckSlotCount, 0))),
      _terms{_jobInfo->WeaponCostCorrectionTable, jobSrc, {}, std::move(updateWeaponIds)} {
    // Adds a class only if the terms do not allow it yet, so one named by both the job record and
    // the additions is not listed twice.
    const auto allow = [this](const auto& classes) {
        for (const Types::WeaponClass weaponClass : classes)
            if (!_terms.MayBeMain(weaponClass)) _terms.EquippableMainWeaponClasses.push_back(weaponClass);
    };
    // The classes must be complete before the first card is made from _terms below. Without a job
    // record only the additions count.
    if (jobSrc) allow(jobSrc->EquippableMainWeaponClasses);
    allow(_jobInfo->AdditionMainWeaponClasses);

    World::WeaponDeckInfo deck = _jobInfo->DeckInfo ? *_jobInfo->DeckInfo : World::WeaponDeckInfo();
    // With 3 slots, 5 stored leads are cut to 3, while 2 stay 2 until FitToSlots adds an empty
    // card.
    deck.LeadWeapons.resize(std::min(deck.LeadWeapons.size(), _leadDeckSlotCount));
    _deckId = deck.DeckId;
    _mainWeapon = MakeCard(Deck::Main, deck.MainWeapon);
    Fill(_leadWeapons, Deck::Lead, deck.LeadWeapons);
    Fill(_subWeapons, Deck::Sub, deck.SubWeapons);
    UpdateEquippedWeaponCount();
}

// A favourite has no job info, so its own list lengths serve as slot counts. _terms must be
// declared before _mainWeapon, because MakeCard reads it during initialization.
WeaponDeckModel::WeaponDeckModel(const World::FavoriteWeaponDeckInfo& deckInfo,
                                 const World::WeaponCostCorrectionTable& costCorrectionTable,
                                 const Data::JobTable::JobRecord* jobSrc, std::set<int32_t> updateWeaponIds)
    : _currentJobId(deckInfo.MasterJobId),
      _leadDeckSlotCount(deckInfo.LeadWeapons.size()),
      _subDeckSlotCount(deckInfo.SubWeapons.size()),
      _terms{costCorrectionTable, jobSrc, {}, std::move(updateWeaponIds)},
      _mainWeapon(MakeCard(Deck::Main, deckInfo.MainWeapon)) {
    Fill(_leadWeapons, Deck::Lead, deckInfo.LeadWeapons);
    Fill(_subWeapons, Deck::Sub, deckInfo.SubWeapons);
    UpdateEquippedWeaponCount();
}

DeckCard::Ptr WeaponDeckModel::MakeCard(Deck deckType, WeaponPtr weapon) const {
    return std::make_shared<DeckCard>(deckType, std::move(weapon), _terms, 1);
}

// Reuses the cards that are there, so whoever holds one sees its new weapon, and makes cards only
// for weapons beyond them.
void WeaponDeckModel::Fill(DeckCards& cards, Deck deckType, const World::WeaponSlots& weapons) const {
    if (cards.size() > weapons.size()) cards.erase(cards.begin(), cards.end() - std::ssize(weapons));
    for (size_t i = 0; i < weapons.size(); ++i) {
        if (i < cards.size()) {
            cards[i]->SetWeaponModel(weapons[i], _terms, 1);
        } else {
            cards.push_back(MakeCard(deckType, weapons[i]));
        }
    }
}

// The list is new on each call, but the cards in it are the deck's own, so changes to them reach
// the deck.
DeckCards WeaponDeckModel::Cards() const {
    DeckCards cards{_mainWeapon};
    cards.insert(cards.end(), _leadWeapons.begin(), _leadWeapons.end());
    cards.insert(cards.end(), _subWeapons.begin(), _subWeapons.end());
    return cards;
}

DeckCard::Ptr WeaponDeckModel::SearchWeapon(int32_t masterWeaponId) const {
    for (const DeckCard::Ptr& card : Cards())
        if (card->Holds(masterWeaponId)) return card;
    return nullptr;
}

bool WeaponDeckModel::IsDirty() const { return std::ranges::any_of(Cards(), &DeckCard::IsChanged); }

bool WeaponDeckModel::Validate() const {
    // The main card is among Cards(), so a deck without a main weapon fails as well.
    return _leadWeapons.size() == _leadDeckSlotCount && _subWeapons.size() == _subDeckSlotCount &&
           std::ranges::none_of(Cards(), &DeckCard::IsEmpty);
}

void WeaponDeckModel::Commit() { std::ranges::for_each(Cards(), &DeckCard::Commit); }

World::WeaponDeckInfo WeaponDeckModel::ToWeaponDeckInfo() const {
    World::WeaponDeckInfo deck{
        .DeckId = _deckId, .MainWeapon = _mainWeapon->WeaponInfo(), .MasterJobId = _currentJobId};
    for (const DeckCard::Ptr& card : _leadWeapons) deck.LeadWeapons.push_back(card->WeaponInfo());
    // Locked sub cards are left out, while an empty unlocked one goes in as null.
    for (const DeckCard::Ptr& card : _subWeapons)
        if (!card->IsLocked()) deck.SubWeapons.push_back(card->WeaponInfo());
    return deck;
}

void WeaponDeckModel::CheckForSwappable(const DeckCard* target) {
    // For a floating card the reasons stay as they were last set; a null or empty target clears
    // them instead.
    if (target && target->DeckType() == Deck::Floating) return;
    for (const DeckCard::Ptr& card : Cards())
        card->SetUnequipableReason(target && !target->IsEmpty() ? ReasonOf(*card, *target) : Reason::None);
}

void WeaponDeckModel::ApplyRecommendDeck(const World::WeaponDeckInfo& weaponDeck) {
    _mainWeapon->SetWeaponModel(weaponDeck.MainWeapon, _terms, 1);
    Fill(_leadWeapons, Deck::Lead, weaponDeck.LeadWeapons);
    Fill(_subWeapons, Deck::Sub, weaponDeck.SubWeapons);
    UpdateEquippedWeaponCount();
}

// Missing slots get empty cards at the end, and surplus cards go from the end: 4 leads for 3 slots
// lose the last one. The copies are counted again because a dropped card may have held one.
void WeaponDeckModel::FitToSlots() {
    while (_leadWeapons.size() < _leadDeckSlotCount) _leadWeapons.push_back(MakeCard(Deck::Lead, nullptr));
    while (_subWeapons.size() < _subDeckSlotCount) _subWeapons.push_back(MakeCard(Deck::Sub, nullptr));
    _leadWeapons.resize(_leadDeckSlotCount);
    _subWeapons.resize(_subDeckSlotCount);
    UpdateEquippedWeaponCount();
}

EquippedWeaponCounts WeaponDeckModel::CountEquippedWeapons() const {
    EquippedWeaponCounts counts;
    for (const DeckCard::Ptr& card : Cards())
        if (!card->IsEmpty()) ++counts[card->MasterWeaponId()];
    return counts;
}

int32_t WeaponDeckModel::CountEquippedWeapon(int32_t masterWeaponId) const {
    return int32_t(std::ranges::count_if(
        Cards(), [=](const DeckCard::Ptr& card) { return card->Holds(masterWeaponId); }));
}

void WeaponDeckModel::UpdateEquippedWeaponCount() {
    const EquippedWeaponCounts counts = CountEquippedWeapons();
    // Every filled card was counted just above, so at() finds its id. Weapon 7 in the main slot
    // and in one sub slot gives both cards a count of 2. Empty cards are left alone.
    for (const DeckCard::Ptr& card : Cards())
        if (!card->IsEmpty()) card->SetEquippedCount(counts.at(card->MasterWeaponId()));
}

void WeaponDeckModel::ForceUpdate(int32_t masterWeaponId, DeckCard::UpdateType updateType) const {
    for (const DeckCard::Ptr& card : Cards())
        if (card->Holds(masterWeaponId)) card->NotifyUpdate.Raise(updateType);
}

bool WeaponDeckModel::IsSameDeck(const World::FavoriteWeaponDeckInfo* deckInfo) const {
    const auto holds = [](const DeckCard::Ptr& card, const WeaponPtr& weapon) {
        // A null weapon in the favourite matches nothing, not even an empty slot.
        return weapon && card->Holds(weapon->MasterWeaponId());
    };
    const auto begins = [&](const DeckCards& cards, const World::WeaponSlots& weapons) {
        // The comparison stops at the first difference or at the end of the shorter list, and
        // reaching the end of cards means that each of them matched. A deck with 2 leads matches a
        // favourite with 3 if the first 2 agree, but one with 3 does not match a favourite with 2.
        return std::ranges::mismatch(cards, weapons, holds).in1 == cards.end();
    };
    return deckInfo && holds(_mainWeapon, deckInfo->MainWeapon) &&
           begins(_leadWeapons, deckInfo->LeadWeapons) && begins(_subWeapons, deckInfo->SubWeapons);
}

// Unlike IsSameDeck this needs lists of equal length, since std::ranges::equal fails when one has
// more entries.
bool WeaponDeckModel::Equals(const World::FavoriteWeaponDeckInfo& deckInfo) const {
    return _currentJobId == deckInfo.MasterJobId && _mainWeapon->WeaponInfo() == deckInfo.MainWeapon &&
           std::ranges::equal(_leadWeapons, deckInfo.LeadWeapons, {}, &DeckCard::WeaponInfo) &&
           std::ranges::equal(_subWeapons, deckInfo.SubWeapons, {}, &DeckCard::WeaponInfo);
}

bool WeaponDeckModel::Equals(const WeaponDeckModel& other) const {
    const auto same = [](const DeckCard::Ptr& a, const DeckCard::Ptr& b) { return a->HoldsSameWeapon(*b); };
    return _currentJobId == other._currentJobId && _mainWeapon == other._mainWeapon &&
           std::ranges::equal(_leadWeapons, other._leadWeapons, same) &&
           std::ranges::equal(_subWeapons, other._subWeapons, same);
}

}
