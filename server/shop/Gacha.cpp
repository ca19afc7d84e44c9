/*
 * Draws one weapon for a payment and answers what the game asks about the gachas on the menu. A
 * draw finds the payment that the offer means, checks that it can be paid and rolls; then it pays,
 * counts, grants and writes the receipt within one hero.Change, and tells the game only when that
 * has succeeded. The counts in character.Draws tie the parts together: Draw raises them, while
 * FindPayment and RecordOf read them to see how many draws a payment has left.
 */
#include "server/shop/Gacha.h"

#include <algorithm>

#include "network/http/EconomyEndpoints.h"
#include "network/tcp/EconomyFamilies.h"
#include "platform/core/Format.h"
#include "platform/frame/Random.h"
#include "server/Subjects.h"
#include "server/belongings/Grants.h"
#include "server/content/Menus.h"
#include "server/field/Hero.h"
#include "server/shop/Prices.h"

namespace Server {

using namespace Network;

namespace {

// Under which the draws of one way of paying are counted, in each round anew.
int64_t KeyOf(const Menus::Gacha& gacha, const Menus::Payment& payment) {
    // The last part is the payment's place in the list, so the payment must be an element of this
    // gacha's own Payments, not a copy, and moving it within the list gives it another count. In
    // round 2 the second payment of gacha 7 has (2 * 1000 + 7) * 100 + 1 = 200701. Keys stay
    // distinct while ids are below 1000 and a gacha has at most 100 payments.
    return (gacha.Round() * 1000 + gacha.Id) * 100 + (&payment - gacha.Payments.data());
}

// Without a limit the answer is nullopt, which is not the same as 0, used up; FindPayment refuses
// only the latter.
std::optional<int64_t> DrawsLeft(const Character& character, const Menus::Gacha& gacha,
                                 const Menus::Payment& payment) {
    if (!payment.Limit) return std::nullopt;
    // A limit of 10 with 12 draws counted gives 0, not -2.
    return std::max<int64_t>(0, *payment.Limit - character.Draws.Of(KeyOf(gacha, payment)));
}

// The character matters only for the draws left, so a record holds for the moment at which it is
// made and has to be built again after a draw.
Gacha RecordOf(const Character& character, const Menus::Gacha& gacha) {
    Gacha record{.MasterGachaId = gacha.Id,
                 .GachaName = gacha.Name,
                 .GachaDescription = gacha.Description,
                 .Banner = gacha.Banner,
                 .EventSchedule = gacha.ScheduleRecord(),
                 .ContentStop = gacha.StopRecord(),
                 .SequenceNumber = gacha.Id,
                 .GachaGroup = gacha.Group};
    // What only begins anew doesn't end: counting its last minutes would make players hurry for nothing.
    if (record.EventSchedule && gacha.RoundDays > 0) record.EventSchedule->NoticeDisplay = false;
    for (const Item& item : gacha.Omake) record.OmakeItems.push_back(Distributable(item));
    for (const Menus::Payment& payment : gacha.Payments) {
        record.GachaPayments.push_back({KindOf<GachaConsumedItemCategory>(payment), MasterIdOf(payment),
                                        payment.Amount,
                                        payment.Sale ? GachaCostType::OnSale : GachaCostType::Normal,
                                        payment.Coins > 0 ? std::optional(payment.Coins) : std::nullopt,
                                        DrawsLeft(character, gacha, payment)});
    }
    return record;
}

// The payment that the offer means; of a sale and a plain one the first that can still be used.
GachaResultCode FindPayment(const Character& character, const Menus::Gacha& gacha, const Item& offered,
                            const Menus::Payment*& found) {
    GachaResultCode nearest = GachaResultCode::ConsumeItemMasterIdMismatch;
    for (const Menus::Payment& payment : gacha.Payments) {
        // The id is compared only where MasterIdOf gives one; for other payments the category
        // alone has to match.
        if (payment.Category != offered.Category || (MasterIdOf(payment) && payment.Id != offered.Id))
            continue;
        if (payment.Amount != offered.Amount) {
            // The codes are compared by their numbers, so the order of the enum decides whether
            // this one replaces a reason found earlier.
            nearest = std::max(nearest, GachaResultCode::ConsumeItemAmountMismatch);
        } else if (DrawsLeft(character, gacha, payment) == 0) {
            nearest = GachaResultCode::LackRemainCount;
        } else {
            found = &payment;
            return GachaResultCode::Success;
        }
    }
    return nearest;
}

// The checks come first and change nothing. A refusal leaves left and effectId as they were passed
// in, since both are set only after the change has been saved.
GachaResultCode Draw(Hero& hero, const Menus::Gacha& gacha, const Item& offered,
                     std::optional<GachaConsumedItem>& left, std::optional<int64_t>& effectId) {
    using Code = GachaResultCode;
    Character& character = hero.Character;
    if (!gacha.IsInSchedule()) return Code::OutOfEventSchedule;
    if (gacha.Stopped) return Code::ContentStop;
    const Menus::Payment* payment = nullptr;
    // The pointer stays null unless a payment was found, and the code then tells why.
    if (const Code code = FindPayment(character, gacha, offered, payment); !payment) return code;
    Grants grants(hero);
    if (!grants.CanPay(*payment)) return Lacking<Code>(*payment);

    // Rolled before the change begins, so that rates which make RollWeapon throw leave the payment
    // untouched.
    const Item weapon{ItemCategory::Weapon, RollWeapon(gacha.Rates())};
    const bool isSaved = hero.Change([&] {
        grants.Pay(*payment);
        ++character.Draws[KeyOf(gacha, *payment)];
        // One item goes in, so the first outcome is the weapon's. A weapon that is lost is still
        // paid for and counted; the receipt then says ReachLimit, while the draw itself returns
        // Success.
        const Outcome outcome = grants.Grant(ObtainedReason::Gacha, {weapon})[0];
        if (!gacha.Omake.empty()) grants.Grant(ObtainedReason::GachaOmake, gacha.Omake);
        if (payment->Coins > 0)
            grants.Grant(ObtainedReason::RozizIvuvoGachaAppendix,
                         {{ItemCategory::GuildCoin, 0, payment->Coins}});
        Remember(character.GachaReceipts,
                 GachaReceipt{gacha.Id, gacha.Name, Now(),
                              outcome.Lost ? GachaReceiptResult::ReachLimit : GachaReceiptResult::Success,
                              Distributable(weapon), outcome.ObtainedPart(), outcome.LostPart(),
                              outcome.Replacement(), payment->Coins, RecordOf(character, gacha).OmakeItems});
    });
    if (!isSaved) return Code::Failure;
    grants.Tell(hero);
    left = {KindOf<GachaConsumedItemCategory>(*payment), MasterIdOf(*payment), grants.Held(*payment)};
    // Where several effects are listed for this rarity the last one wins; where there is none,
    // effectId stays as it was.
    for (const Menus::DrawEffect& shown : hero.Servers.Menus.DrawEffects)
        if (shown.Rarity == RowOf(Rows().WeaponTable, weapon.Id)->Rarity) effectId = shown.Effect;
    return Code::Success;
}

template <class Code>
Code StateOf(const Menus::Gacha* gacha) {
    return !gacha ? Code::Failure : gacha->IsInSchedule() ? Code::Success : Code::OutOfEventSchedule;
}

void AnswerLists(Api& api, const Menus& menus) {
    api.Answer<GachaList>([&menus](Character& character, const auto&, auto& answer) {
        for (const Menus::Gacha& gacha : menus.Gachas) answer.Gachas->push_back(RecordOf(character, gacha));
    });
    api.Answer<GachaGet>([&menus](Character& character, const auto& asked, auto& answer) {
        const Menus::Gacha* gacha = FirstWith(menus.Gachas, &Menus::Gacha::Id, asked.MasterGachaId);
        answer.ResultCode = StateOf<GachaGetResultCode>(gacha);
        // A gacha outside its schedule is still described in full; only an unknown id ends here.
        if (!gacha) return;
        answer.Gacha = Present(RecordOf(character, *gacha));
        for (const int64_t id : gacha->Pickups) {
            // The size is read before the element is added, so the sequence starts at 1.
            answer.GachaPickups->push_back(
                {int64_t(ItemCategory::Weapon), id, Platform::Format("Pickup{0}", id),
                 RowOf(Rows().WeaponTable, id)->Description, std::ssize(*answer.GachaPickups) + 1});
        }
    });
    api.Answer<GachaProbabilityList>([&menus](const auto& asked, auto& answer) {
        const Menus::Gacha* gacha = FirstWith(menus.Gachas, &Menus::Gacha::Id, asked.MasterGachaId);
        answer.ResultCode = StateOf<GachaProbabilityListResultCode>(gacha);
        if (gacha) answer.GachaRarityProbabilities = gacha->Rates();
    });
}

}

// Takes each weapon's chance off the number until it falls below zero. With chances of 30 and 70,
// the number 29 gives the first weapon, while 30 becomes 0 there and goes on to the second. A
// weapon with chance 0 is never drawn.
int64_t RollWeapon(const std::vector<GachaRarityProbability>& rates) {
    int64_t number = Platform::Random::Range(int64_t(0), Menus::AllChances);
    for (const GachaRarityProbability& rarity : rates) {
        for (const GachaItemProbability& weapon : rarity.GachaItemProbabilities) {
            if ((number -= weapon.Probability) < 0) return weapon.MasterItemId;
        }
    }
    // Reached when the chances add up to no more than the number rolled, so together they must
    // come to AllChances.
    throw Platform::ArgumentError("These rates leave a chance of nothing");
}

void AnswerGacha(Servers& servers) {
    AnswerLists(servers.Api, servers.Menus);
    servers.Game.Gacha->SendDrawRequest.Serve(
        [](Hero& hero, int64_t gachaId, GachaConsumedItemCategory currency, std::optional<int64_t> ticketId,
           int64_t amount, std::optional<Gacha>& record, GachaResultCode& result,
           std::optional<GachaConsumedItem>& left, std::optional<int64_t>& effectId) {
            const Menus::Gacha* gacha = FirstWith(hero.Servers.Menus.Gachas, &Menus::Gacha::Id, gachaId);
            // Draw has to run before the record is built, so that the draws left in it already
            // count this one.
            result = gacha ? Draw(hero, *gacha, {CurrencyOf(currency), ticketId.value_or(0), amount}, left,
                                  effectId)
                           : GachaResultCode::Failure;
            // The game reads it whatever the result.
            record = gacha ? RecordOf(hero.Character, *gacha) : Gacha{.MasterGachaId = gachaId};
        });
    servers.Game.Gacha->SendHistoryListRequest.Serve(
        [](Hero& hero, std::vector<GachaReceipt>& receipts) { receipts = hero.Character.GachaReceipts; });
}

}
