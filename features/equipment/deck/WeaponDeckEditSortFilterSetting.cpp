/*
 * Turns the numeric ids of the player's sort and filter choice into functions on deck cards: a
 * group id and an element id lead to a predicate, a sort id to a comparison of two cards. Both
 * tables are built once by the constructor, and Process then runs a list of cards through the
 * filter and after that through the sort. The helpers Of, OneOf and By make these functions from
 * member function pointers, so a further criterion is usually one more table row.
 */
#include "features/equipment/deck/WeaponDeckEditSortFilterSetting.h"

namespace Tovanel::UI {

namespace {

using Card = const DeckCard::Ptr&;
using World::WeaponInfo;

constexpr const char* SettingName = "Weapon-DeckEdit";

// Reads a card's master rows, or the player's own weapon.
template <class Value>
auto Of(Value (WeaponCardModel::*read)() const) {
    return [read](Card card) { return (*card->Model().*read)(); };
}
template <class Value>
auto Of(Value (WeaponInfo::*read)() const) {
    // Needs a card whose WeaponInfo() is not null, since it is dereferenced here.
    return [read](Card card) { return (*card->WeaponInfo().*read)(); };
}

// An element for each value, with the ids from 1 on.
template <class Read, class Value>
FilterElementFuncs<DeckCard::Ptr> OneOf(Read read, std::initializer_list<Value> values) {
    FilterElementFuncs<DeckCard::Ptr> funcs;
    // Ids follow the order of the list: with {Common, Silver, Gold}, id 3 tests for Gold. A value
    // put in the middle would shift the ids behind it.
    for (int32_t id = 1; const Value value : values)
        funcs[id++] = [=](Card card) { return read(card) == value; };
    return funcs;
}

FilterItemFuncs<DeckCard::Ptr> NewFilterItemFuncs(const std::string& keyFilterGroups) {
    using enum Types::Rarity;
    using enum Types::SkillCategory;
    using enum Types::Element;
    FilterItemFuncs<DeckCard::Ptr> funcs{
        {10, OneOf(Of(&WeaponCardModel::WeaponRarity), {Common, Silver, Gold, Platinum, Rainbow})},
        {20, OneOf(Of(&WeaponCardModel::FatalSkillCategory), {Attack, Healing, Support})},
        {30, FilterItemFuncCreate::ByFilterGroup<DeckCard::Ptr>(
                 keyFilterGroups, 30,
                 [](Card card, int32_t value) { return int32_t(card->Model()->WeaponClass()) == value; })},
        {40, OneOf(Of(&WeaponCardModel::Element), {Normal, Fire, Water, Wind, Light, Dark})},
        {50, OneOf(Of(&WeaponInfo::MaxCountPerDeck), {1, 2, 3})},
        {60, OneOf(Of(&WeaponInfo::ConsumeAnimaCount), {1, 2, 3})},
    };
    // Ids 1 to 3 ask for exactly that many copies, this one for any number above: 5 passes here
    // and at no other id of the group.
    funcs[50][4] = [](Card card) { return card->WeaponInfo()->MaxCountPerDeck() > 3; };
    funcs[60][1000] = [](Card card) { return card->WeaponInfo()->ConsumeAnimaCount() == 0; };
    return funcs;
}

template <class Read>
auto By(Read read) {
    // For a member function pointer std::invoke also goes through the shared pointer, so By takes
    // &DeckCard::EpCost as well as a function made by Of.
    return [read](Card a, Card b) { return Compare(std::invoke(read, a), std::invoke(read, b)); };
}

// What is free for the job, then what is cheaper, then what may be its main weapon.
int CompareFitForJob(Card a, Card b) {
    // The arguments are swapped, which reverses the order of By. With a speciality weapon as a and
    // another as b this is Compare(false, true), the sign of a lesser a.
    if (const int sign = Compare(b->IsSpecialityWeapon(), a->IsSpecialityWeapon())) return sign;
    if (const int sign = Compare(b->IsCostReduced(), a->IsCostReduced())) return sign;
    // Both cards have the same flag here, so asking one of them is enough.
    return a->IsCostReduced()
               ? Compare(a->EpCost(), b->EpCost())
               : Compare(b->IsEquippableMainWeaponClasses(), a->IsEquippableMainWeaponClasses());
}

SortItemFuncs<DeckCard::Ptr> NewSortItemFuncs() {
    return {
        {10, By(&DeckCard::MasterWeaponId)},
        {12, CompareFitForJob},
        {20, By(Of(&WeaponCardModel::WeaponRarity))},
        {30, By(Of(&WeaponInfo::Level))},
        {40, By(Of(&WeaponCardModel::WeaponClass))},
        {50, By(Of(&WeaponCardModel::FatalSkillCategory))},
        {60, By(&DeckCard::EpCost)},
        {70, By(Of(&WeaponInfo::RequireAnimaCount))},
        {80, By(Of(&WeaponInfo::ConsumeAnimaCount))},
        {90, By(Of(&WeaponInfo::ObtainedAt))},
        {1010, By(Of(&WeaponInfo::Hp))},
        {1020, By(Of(&WeaponInfo::Attack))},
        {1030, By(Of(&WeaponInfo::MagicAttack))},
        {1040, By(Of(&WeaponInfo::Critical))},
        {1050, By(Of(&WeaponInfo::DamageLimit))},
        {1060, By(Of(&WeaponInfo::HealLimit))},
    };
}

}

WeaponDeckEditSortFilterSetting::WeaponDeckEditSortFilterSetting()
    : SortFilterSetting(SortFilter::Create(SettingName)),
      FilterItemFuncs(NewFilterItemFuncs(SettingName)),
      SortItemFuncs(NewSortItemFuncs()) {}

DeckCards WeaponDeckEditSortFilterSetting::Process(DeckCards cards) const {
    // The list is this method's own copy, so the caller's keeps its order and length, though the
    // cards in it are shared.
    SortFilterSetting->Filter.Process(cards, FilterItemFuncs);
    SortFilterSetting->Sort2.Process(cards, SortItemFuncs);
    return cards;
}

}
