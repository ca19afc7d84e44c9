/*
 * Puts timed effects on a unit, lets them act at intervals and takes them off again. Each lives as
 * an entry in the unit's Enchantments with two timers of its own: one ends it, the other acts
 * every EnchantActsEvery seconds and starts itself anew. The callbacks keep references to the unit
 * and the entry, so an entry must stay at its address while its timers run. Whatever is put on or
 * taken off is told to the area.
 */
#include "server/battle/Enchantments.h"

#include <algorithm>

#include "network/tcp/BattleFamilies.h"
#include "server/battle/Casts.h"
#include "server/battle/Death.h"
#include "server/battle/Rules.h"
#include "server/belongings/Status.h"
#include "server/field/Realm.h"

namespace Server {

namespace {

// How long a unit that an effect has felled stays in view, handed to Die as its showTime.
constexpr double LastEffectShows = 0.5;  // seconds

// Tells first and removes afterwards, since the message needs the entry's id and row. The id is
// copied for the search because the reference dies with the entry.
void End(Unit& unit, const Enchantment& enchantment) {
    unit.Area->Tell(unit.Game.Enchant->OnRemoveEnchantNotification, unit.Id, unit.Status(), enchantment.Id,
                    enchantment.Row->ID);
    Hero* const full = enchantment.Row->EnchantEffect == EnchantEffect::MaxHp ? unit.AsHero() : nullptr;
    unit.Enchantments.remove_if([id = enchantment.Id](const Enchantment& other) { return other.Id == id; });
    if (!full) return;
    // It takes only what goes beyond.
    const int64_t hp = full->Hp;
    // With 1150 HP and a maximum that falls from 1200 to 1000, 1000 remain; 700 would stay 700.
    full->FitHp();
    full->Hp = std::min(hp, full->MaxHp);
    full->TellBattleStatus();
}

// Starts the next wait before anything else, so a turn on which nothing happens doesn't break the
// chain.
void AwaitEffect(Unit& unit, Enchantment& enchantment) {
    enchantment.NextEffect.Start(unit.Servers.Timers, EnchantActsEvery, [&unit, &enchantment] {
        AwaitEffect(unit, enchantment);
        const EnchantEffect effect = enchantment.Row->EnchantEffect;
        // A cure stops at the maximum: 50 for a unit at 980 of 1000 becomes 20. Harm is negative
        // and passes uncut.
        const int64_t hp = std::min(HpChangeOf(effect, unit.MaxHp), unit.MaxHp - unit.Hp);
        const int32_t mp = effect == EnchantEffect::MpRegen && unit.Mp < unit.MaxMp;
        if ((hp == 0 && mp == 0) || unit.IsInvincible) return;
        Hero* const caster = unit.Area->FindHero(enchantment.CasterId);
        ChangeHp(unit, hp, caster);
        unit.Mp += mp;
        unit.Area->Tell(unit.Game.Enchant->OnEnchantEffectNotification, unit.Id, unit.Status(),
                        enchantment.Id, GmclEnchantEffect{effect, std::abs(hp) + mp});
        // Only after the effect has been told, as Die requires.
        if (!unit.IsAlive()) Die(unit, caster, LastEffectShows);
    });
}

}

void Enchant(Unit& unit, const Data::EnchantTable::Enchant& row, int64_t id, int64_t casterId,
             int64_t skillLevel) {
    // Taken before End, which may cut HP along with the maximum. A repeat at 1150 of 1200 would
    // otherwise drop to 1000 and stay there.
    const int64_t hp = unit.Hp;
    const Enchantment* const same = FirstWith(unit.Enchantments, &Enchantment::Row, &row);
    const bool isRepeat = same;
    if (same) End(unit, *same);
    const double seconds = TimeOf(row.EnchantEffect, skillLevel);
    Enchantment& enchantment =
        unit.Enchantments.emplace_back(id, casterId, Now(), Now() + int64_t(seconds * 1000), &row);
    enchantment.End.Start(unit.Servers.Timers, seconds, [&unit, &enchantment] { End(unit, enchantment); });
    AwaitEffect(unit, enchantment);
    unit.Area->Tell(unit.Game.Enchant->OnAddEnchantNotification, casterId, unit.Id, unit.Status(), id, row.ID,
                    enchantment.ExpiresAt);
    if (Hero* const hero = row.EnchantEffect == EnchantEffect::MaxHp ? unit.AsHero() : nullptr) {
        hero->FitHp();
        // Only the first one fills what it adds.
        if (isRepeat) hero->Hp = std::min(hp, hero->MaxHp);
        hero->TellBattleStatus();
    }
    if (row.EnchantEffect != EnchantEffect::Stun) return;
    // A plain stun of 3 seconds thus keeps the next one off until 11 seconds from now.
    unit.FirmUntil = enchantment.ExpiresAt + int64_t(FirmTime * 1000);
    CancelCharge(unit);
    unit.Stand();
}

std::vector<const Data::EnchantTable::Enchant*> GiftsOf(const Hero& hero, PassiveTiming timing,
                                                        int64_t weaponId) {
    const auto* area = hero.Area ? RowOf(Rows().ExcelAreaTable, hero.Area->Plan.Id) : nullptr;
    return PassiveEnchantsOf(hero.Character, timing, weaponId,
                             area ? area->PlayerPassiveIds : std::vector<int32_t>());
}

void EnchantByPassives(Hero& hero, PassiveTiming timing, int64_t weaponId) {
    for (const auto* row : GiftsOf(hero, timing, weaponId))
        Enchant(hero, *row, hero.Servers.Realm.NewId(), hero.Id);
}

// Takes the front one again and again, because End removes the entry that it is given.
void EndEnchantments(Unit& unit) {
    while (!unit.Enchantments.empty()) End(unit, unit.Enchantments.front());
}

void ShowEnchantments(const Unit& unit, Hero& to) {
    std::vector<GmclAppearEnchant> shown;
    for (const Enchantment& it : unit.Enchantments) shown.push_back({it.Id, it.Row->ID, it.ExpiresAt});
    if (!shown.empty()) to.Tell(to.Game.Enchant->OnAppearEnchantNotification, unit.Id, shown);
}

}
