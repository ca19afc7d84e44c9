/*
 * Takes a cast from its wind-up to its result. BeginCharge keeps the cast in the caster's Charge
 * and starts a timer, whose end empties Charge and hands the cast to Execute; a cast without
 * wind-up goes to Execute directly. Execute finds the units with Reached, lets Hit change their
 * HP, settles which enchantments land, and tells the area all of it in one message. Only then do
 * costs, broken charges, enchantments, summons and deaths follow. CancelCharge is the other way
 * out of a charge: it stops the timer and gives the MP back.
 */
#include "server/battle/Casts.h"

#include <algorithm>
#include <utility>

#include "network/tcp/BattleFamilies.h"
#include "server/battle/Creature.h"
#include "server/battle/Death.h"
#include "server/battle/Enchantments.h"
#include "server/battle/Hand.h"
#include "server/battle/Rules.h"
#include "server/battle/Servants.h"
#include "server/belongings/Looks.h"
#include "server/belongings/Status.h"
#include "server/field/Realm.h"

namespace Server {

using Platform::Need;

namespace {

constexpr double UnknownShow = 1;  // seconds

// How long the games take to show it. With less time slow ones would leave out the casts of others; but who
// has struck waits for it before his next card.
double ShowTime(Unit& caster, const Cast& cast) {
    const double afterShow = cast.Invoker == SkillInvoker::Weapon ? 0.1 : 0.2;
    const Data::MasterDataTable& rows = Rows();
    const int32_t kit = cast.Skill->VisualKitId;
    const auto id = int32_t(cast.InvokerId);
    // The first entry for the kit counts. One listed with 1.5 seconds takes 1.6 for a weapon and
    // 1.7 for the others, while a kit without an entry takes UnknownShow with nothing added.
    const auto in = [&](const auto& durations) {
        for (const auto& entry : durations) {
            if (entry.SkillVisualKitId == kit) return entry.Duration + afterShow;
        }
        return UnknownShow;
    };
    switch (cast.Invoker) {
        case SkillInvoker::Weapon:
            return in(rows.WeaponInfoTable->FindOrDefault(rows.WeaponTable->FindOrDefault(id).DisplayInfoId)
                          .SkillDurations);
        case SkillInvoker::Unit:
            return in(rows.CreatureInfoTable->FindOrDefault(rows.CreatureTable->FindOrDefault(id).VisualKitId)
                          .SkillDurations);
        case SkillInvoker::Servant:
            return in(
                rows.CreatureInfoTable->FindOrDefault(rows.ExcelServantTable->FindOrDefault(id).VisualKitId)
                    .SkillDurations);
        // Any other invoker needs a hero as caster, since AsHero() is dereferenced here. The time
        // depends on the race of his avatar.
        default: {
            const auto* meal =
                rows.EmotionTable->TryFindEmotionKitData(AvatarOf(caster.AsHero()->Character).Race, kit);
            return meal ? meal->EmotionDuration + afterShow : UnknownShow;
        }
    }
}

// AOE.x is the radius, and its edge still counts as within. The centre is the caster or the main
// target, wherever they stand at the time of the call.
bool IsWithin(Unit& caster, const Cast& cast, const Unit& other) {
    const Unit& centre =
        cast.Skill->BasePoint == SkillBasePoint::Self ? caster : Need(caster.Area->FindUnit(cast.TargetId));
    return Distance(centre.Position(), other.Position()) <= cast.Skill->AOE.x;
}

// The main target first, then those of its side who are within reach.
std::vector<Unit*> Reached(Unit& caster, const Cast& cast) {
    // The main target is taken without a look at its distance, its life or IsInvincible; those
    // checks are for the others only.
    Unit& target = Need(caster.Area->FindUnit(cast.TargetId));
    std::vector<Unit*> reached{&target};
    if (cast.Skill->Scope != SkillTargetScope::Range) return reached;
    for (Unit* other : caster.Area->Units()) {
        // The two negations turn the pointers into "is no hero", so heroes go with heroes and
        // creatures with creatures. The caster himself is reached too if he is on the target's
        // side.
        if (other != &target && !other->AsHero() == !target.AsHero() && other->IsAlive() &&
            !other->IsInvincible && IsWithin(caster, cast, *other))
            reached.push_back(other);
    }
    return reached;
}

std::vector<GmclSkillEffectInfo> Feed(Unit& eater, int64_t foodId) {
    const auto& food = Need(RowOf(Rows().ExcelFoodTable, foodId));
    // What is shown is what he gains.
    const int64_t hp = std::min<int64_t>(food.HealAmount, eater.MaxHp - eater.Hp);
    // Capped like the HP: with 90 of 100 MP, a food of 30 gives 10.
    const int32_t mp = std::min<int32_t>(food.MpHealAmount, eater.MaxMp - eater.Mp);
    eater.Hp += hp;
    eater.Mp += mp;
    std::vector<GmclSkillEffectInfo> effects{{SkillEffectType::Healing, hp}};
    // Depends on what the food offers, not on what was gained, so an eater with full MP is still
    // shown a gain of 0.
    if (food.MpHealAmount > 0) effects.push_back({SkillEffectType::MpHeal, mp});
    return effects;
}

// Enchantments and gifts are kept apart: the first is a plain yes or no, the second a count of the
// hero's passive gifts with this effect. A creature has no gifts.
Help HelpOf(Unit& unit, EnchantEffect effect) {
    Help help{.IsEnchanted = unit.Has(effect)};
    if (const Hero* hero = unit.AsHero()) {
        const auto gifts = GiftsOf(*hero, PassiveTiming::Always, hero->Hand.Main.WeaponId);
        help.Gifts = int32_t(
            std::ranges::count_if(gifts, [&](const auto* gift) { return gift->EnchantEffect == effect; }));
    }
    return help;
}

bool IsDragon(Unit& unit) { return unit.AsCreature() && unit.AsCreature()->Row.Ethnicon1 == "Dragon"; }

// Who is threatened and then raises a shield stops the blow.
bool IsStopped(const Cast& cast, const Unit& target) {
    return cast.Skill->Category == SkillCategory::Attack &&
           std::ranges::any_of(target.Enchantments, [&](const Enchantment& it) {
               // Only a shield younger than the charge stops the blow. With a charge begun at
               // 5000, one raised at 5001 does, and one raised at 4000 or 5000 merely counts as
               // Guard in Hit. A cast that was never charged can't be stopped.
               return it.Row->EnchantEffect == EnchantEffect::DamageReduction && cast.ChargedAt > 0 &&
                      it.BeganAt > cast.ChargedAt;
           });
}

// Chance spares nobody from a blow that can be seen coming, but one can step out of its way. Who holds out
// dodges plain blows from half his HP on.
bool Misses(Unit& caster, const Cast& cast, Unit& target) {
    // Who holds out is judged by this alone. With 100 MaxHp a plain blow hits at 50 HP and misses
    // at 49; other skills hit at any HP.
    if (HoldsOut(target, caster.AsHero()))
        return cast.SkillId == NormalSkillId && target.Hp < target.MaxHp / 2;
    if (!caster.AsCreature()) return false;
    // Reached has just measured the others, so only the main target can turn out to be too far,
    // and only where the skill is centred on the caster.
    return cast.Skill->Scope == SkillTargetScope::Range ? !IsWithin(caster, cast, target)
                                                        : Roll(CreaturesMiss);
}

// Execute reads the first effect without asking whether there is one, so every path must return at
// least one; a flurry therefore needs one strike or more.
std::vector<GmclSkillEffectInfo> Hit(Unit& caster, const Cast& cast, Unit& target) {
    const auto& skill = *cast.Skill;
    if (cast.Invoker == SkillInvoker::Food) return Feed(target, cast.InvokerId);
    // Such a skill changes no HP and can't miss. The single entry makes Execute count the target
    // as struck, so that its enchantments can land.
    if (skill.Category != SkillCategory::Attack && skill.Category != SkillCategory::Healing)
        return {{SkillEffectType::Enchant}};
    if (Misses(caster, cast, target)) return {{SkillEffectType::Miss}};
    if (IsStopped(cast, target)) return {{SkillEffectType::Guard}};
    using enum EnchantEffect;
    const WorldPlan::Flurry* flurry = FirstWith(Plan().Flurries, &WorldPlan::Flurry::Skill, skill.ID);
    const Help luck = HelpOf(caster, Critical);
    // Worked out once for all strikes. Only luck, and what a healed target lacks, change from one
    // strike to the next.
    Circumstances how{.Power = HelpOf(caster, skill.School == SkillSchool::Magic ? MagicAttack : Attack),
                      .Guard = HelpOf(target, DamageReduction),
                      .Hunt = IsDragon(target) ? HelpOf(caster, Killer) : Help(),
                      .SkillLevel = cast.Level,
                      .Strikes = flurry ? flurry->Strikes : 1,
                      .Defence = target.AsCreature() ? target.AsCreature()->Row.Element : Element::Normal};
    const bool heals = skill.Category == SkillCategory::Healing;
    std::vector<GmclSkillEffectInfo> effects;
    for (int32_t i = 0; i < how.Strikes; ++i) {
        how.Luck = RollLuck(cast.Strength.Critical, luck);
        // Taken anew because the strike before has already healed: at 60 of 100 HP it is 40, and
        // after a heal of 25 it is 15.
        if (heals) how.Lacking = target.MaxHp - target.Hp;
        // A reference into the list, so the cap below also lowers the number that the games are
        // shown.
        GmclSkillEffectInfo& effect = effects.emplace_back(EffectOf(skill, cast.Strength, how));
        // Each card is seen to strike.
        if (HoldsOut(target, caster.AsHero()))
            effect.EffectAmount = std::min(effect.EffectAmount, target.Hp / 2);
        ChangeHp(target, heals ? effect.EffectAmount : -effect.EffectAmount, caster.AsHero());
    }
    return effects;
}

// An enchantment whose fate is settled before it takes effect, so that the message and Enchant use
// the same id and the same verdict.
struct Landing {
    Unit* On = nullptr;
    const Data::EnchantTable::Enchant* Row = nullptr;
    int64_t Id = 0;
    bool IsResisted = false;
};

// Only harmful effects are resisted. A shield keeps off all of them, FirmUntil only stuns.
bool Resists(const Unit& unit, EnchantEffect effect) {
    return IsHarmful(effect) && (unit.Has(EnchantEffect::DamageReduction) ||
                                 (effect == EnchantEffect::Stun && Now() < unit.FirmUntil));
}

std::vector<Landing> Landings(Unit& caster, const Cast& cast, const std::vector<Unit*>& struck) {
    std::vector<Landing> landings;
    const bool isAimed = cast.Skill->MainTarget == SkillMainTarget::Enemy;
    for (const int32_t id : cast.Skill->EnchantIds) {
        const auto* row = Rows().EnchantTable->TryFind(id);
        // Rolled once for each enchantment, not for each target: a creature's enchantment comes to
        // all whom it struck, or to none.
        if (!row || (caster.AsCreature() && !Roll(CreaturesEnchant))) continue;
        // The helpful part of a skill aimed at an enemy goes to the caster, once, even if nobody
        // was struck.
        for (Unit* unit : isAimed && !IsHarmful(row->EnchantEffect) ? std::vector{&caster} : struck) {
            // Hit has already taken the HP, so who fell by this very blow gets no enchantment.
            if (unit->IsAlive())
                landings.push_back(
                    {unit, row, caster.Servers.Realm.NewId(), Resists(*unit, row->EnchantEffect)});
        }
    }
    return landings;
}

std::vector<GmclSkillEnchantHitEffectInfo> RecordsOf(const std::vector<Landing>& landings) {
    std::vector<GmclSkillEnchantHitEffectInfo> records;
    for (const Landing& landing : landings) {
        // One record for each target: landings on A, B and A give two records, the first with two
        // entries.
        auto* known = FirstWith(records, &GmclSkillEnchantHitEffectInfo::TargetId, landing.On->Id);
        (known ? *known : records.emplace_back(landing.On->Id))
            .SkillEnchantEffectInfos.push_back(
                {landing.Id, landing.Row->ID, landing.IsResisted ? IsResisted : Lands});
    }
    return records;
}

int64_t In(double seconds) { return Now() + int64_t(seconds * 1000); }

}

void BeginCharge(Unit& caster, const Cast& cast, double seconds) {
    Ids targets;
    // Only for the message. Execute looks again, so who walks in or out during the charge is
    // judged by where he stands at its end.
    for (const Unit* unit : Reached(caster, cast)) targets.push_back(unit->Id);
    caster.Charge = cast;
    caster.Charge->ChargedAt = Now();
    // The charge moves the gauges, but to what the last status said.
    if (cast.PaidMp > 0) caster.TellBattleStatus();
    caster.Area->Tell(caster.Game.Skill->OnBeginSkillChargeNotification, caster.Id, cast.SkillId,
                      cast.Skill->ID, cast.TargetId, cast.Invoker, cast.InvokerId, caster.Status(), targets,
                      In(seconds));
    // Charge is emptied before Execute runs, so nothing that happens there can cancel this cast
    // and refund it.
    caster.ChargeEnd.Start(caster.Servers.Timers, seconds,
                           [&caster] { Execute(caster, *std::exchange(caster.Charge, std::nullopt)); });
}

void Execute(Unit& caster, const Cast& cast) {
    const std::vector<Unit*> reached = Reached(caster, cast);
    // A servant's cast bears another CasterId than its owner. Then hero stays null, and the owner
    // gains no MP, pays nothing, breaks no charge and summons nobody.
    const bool isOwn = cast.CasterId == caster.Id;
    Hero* const hero = isOwn ? caster.AsHero() : nullptr;
    if (hero && cast.SkillId == NormalSkillId) {
        const int32_t gifts = HelpOf(*hero, EnchantEffect::MpRegen).Gifts;
        hero->Mp = std::min(hero->MaxMp, hero->Mp + MpPerBlow + Roll(GiftedMp * gifts));
    }

    GmclSkillHitEffectInfo hit;
    std::vector<Unit*> struck, shaken;
    for (Unit* target : reached) {
        const std::vector<GmclSkillEffectInfo> effects = Hit(caster, cast, *target);
        // The status is taken after Hit and so holds the new HP.
        hit.SkillTargetEffectInfos.push_back({target->Id, target->Status(), effects});
        const SkillEffectType effect = effects[0].EffectType;
        if (effect != SkillEffectType::Miss && effect != SkillEffectType::Guard) struck.push_back(target);
        // Of several strikes only the first decides whether a weakness was hit.
        if (hero && effects[0].AdditionalInfoBitflag & HitsWeakness) shaken.push_back(target);
    }
    // After every Hit, since it leaves out the dead, and before the message, which carries the
    // ids.
    const std::vector<Landing> landings = Landings(caster, cast, struck);
    const double showTime = ShowTime(caster, cast);
    caster.Area->Tell(caster.Game.Skill->OnExecuteSkillResultNotification, cast.CasterId, cast.SkillId,
                      cast.Skill->ID, cast.Level, cast.TargetId, cast.Invoker, cast.InvokerId,
                      isOwn ? caster.Status() : ServantStatus, In(showTime), std::vector{hit},
                      RecordsOf(landings));

    if (hero) Spend(*hero, cast);
    // Who was hit in his weakness loses his charge but gets its MP back.
    for (Unit* unit : shaken) CancelCharge(*unit);
    for (const Landing& landing : landings) {
        if (!landing.IsResisted) Enchant(*landing.On, *landing.Row, landing.Id, caster.Id, cast.Level);
    }
    if (hero) Summon(*hero, cast.Skill->ID);
    // Last, so that the games hear of the blow before the deaths. With showTime, rewards and the
    // creature's going wait until the blow has been seen.
    for (Unit* target : reached) {
        if (!target->IsAlive()) Die(*target, caster.AsHero(), showTime);
    }
}

void CancelCharge(Unit& caster) {
    const std::optional<Cast> cast = std::exchange(caster.Charge, std::nullopt);
    if (!cast) return;
    // Without this the timer would still fire and dereference the Charge that has just been
    // emptied.
    caster.ChargeEnd.Stop();
    // What came in during the charge may leave less room than was paid: with 80 of 100 MP, a
    // refund of 30 gives 20.
    caster.Mp = std::min(caster.MaxMp, caster.Mp + cast->PaidMp);
    if (caster.AsHero()) caster.TellBattleStatus();
    caster.Area->Tell(caster.Game.Skill->OnSkillChargeCancelNotification, caster.Id);
}

void CancelChargesAround(Unit& unit) {
    if (!unit.Area) return;
    for (Unit* other : unit.Area->Units()) {
        if (other == &unit || (other->Charge && other->Charge->TargetId == unit.Id)) CancelCharge(*other);
    }
}

}
