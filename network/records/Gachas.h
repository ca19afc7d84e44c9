/*
 * Describes gachas as plain records: the offer with its ways to pay, the prizes with their odds,
 * and the history of draws. A Gacha lists several GachaPayment entries, while GachaConsumedItem
 * tells what is left after paying. Odds come in two levels, a rarity and the items within it. A
 * GachaReceipt is complete in itself, with the name and the items of the draw.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "network/records/Items.h"
#include "network/records/Schedules.h"
#include "platform/core/Enum.h"
#include "platform/core/Fields.h"

namespace Types {

// The tab on which a gacha is offered.
ENUM(GachaGroup, (RozizIvuvo, 1), (GuildCoin, 2), (GachaTicket, 3));
// The names and numbers match GachaGroup, but the two are separate enumerations. Both begin at 1,
// so a value-initialised one is 0 and matches no entry until it is filled.
ENUM(GachaConsumedItemCategory, (RozizIvuvo, 1), (GuildCoin, 2), (GachaTicket, 3));
ENUM(GachaCostType, (Normal, 0), (OnSale, 1));

// One way to pay for a draw.
struct GachaPayment {
    Types::GachaConsumedItemCategory GachaConsumedItemCategory{};
    std::optional<int64_t> GachaConsumedItemMasterId;
    int64_t GachaConsumedItemAmount = 0;
    Types::GachaCostType GachaCostType{};
    std::optional<int64_t> ObtainedGuildCoin;
    // Absent and 0 differ: 0 is a count with none left, absent means that no count is given.
    std::optional<int64_t> RemainCount;
    FIELDS(GachaConsumedItemCategory, GachaConsumedItemMasterId, GachaConsumedItemAmount, GachaCostType,
           ObtainedGuildCoin, RemainCount);
};

struct Gacha {
    int64_t MasterGachaId = 0;
    std::string GachaName;
    std::string GachaDescription;
    std::string Banner;
    std::vector<DistributableObject> OmakeItems;
    std::optional<Types::EventSchedule> EventSchedule;
    Types::ContentStop ContentStop;
    std::vector<GachaPayment> GachaPayments;
    int64_t SequenceNumber = 0;
    Types::GachaGroup GachaGroup{};
    FIELDS(MasterGachaId, GachaName, GachaDescription, Banner, OmakeItems, EventSchedule, ContentStop,
           GachaPayments, SequenceNumber, GachaGroup);
};

// What a draw was paid with. Amount is what is left of it afterwards, not the price.
struct GachaConsumedItem {
    Types::GachaConsumedItemCategory GachaConsumedItemCategory{};
    std::optional<int64_t> MasterId;
    // With 300 owned and a price of 100 this is 200, so it replaces the shown balance and is not
    // subtracted from it.
    int64_t Amount = 0;
    FIELDS(GachaConsumedItemCategory, MasterId, Amount);
};

ENUM(GachaResultCode, (Success, 0), (Failure, 1000), (LackRozizIvuvo, 1001), (LackGuildCoin, 1002),
     (LackGachaTicket, 1003), (ConsumeItemMasterIdMismatch, 1004), (ConsumeItemMasterIdNotFound, 1005),
     (ConsumeItemAmountMismatch, 1006), (LackRemainCount, 1007), (OutOfEventSchedule, 1090),
     (ContentStop, 1100));

// A prize that a gacha puts forward.
struct GachaPickup {
    // A plain number here, while GachaItemProbability uses Types::ItemCategory; comparing the two
    // may need a conversion.
    int64_t ItemCategory = 0;
    int64_t MasterItemId = 0;
    std::string Detail;
    std::string Message;
    int64_t SequenceNumber = 0;
    FIELDS(ItemCategory, MasterItemId, Detail, Message, SequenceNumber);
};

// How many of 1,000,000 draws give this.
struct GachaItemProbability {
    Types::ItemCategory ItemCategory{};
    int64_t MasterItemId = 0;
    // Divide by 10,000 for percent: 25,000 is 2.5 percent.
    int64_t Probability = 0;
    FIELDS(ItemCategory, MasterItemId, Probability);
};

// How many of 1,000,000 draws give this.
struct GachaRarityProbability {
    Types::Rarity Rarity{};
    // Counted over all draws, as are the items below. If a rarity has 30,000 and one of its items
    // 15,000, the item comes in 1.5 percent of all draws; multiplying the two would be wrong.
    int64_t Probability = 0;
    std::vector<GachaItemProbability> GachaItemProbabilities;
    FIELDS(Rarity, Probability, GachaItemProbabilities);
};

ENUM(GachaGetResultCode, (Success, 0), (Failure, 1000), (OutOfEventSchedule, 1090));
ENUM(GachaProbabilityListResultCode, (Success, 0), (Failure, 1000), (OutOfEventSchedule, 1090));
// ReachLimit is 2, and no entry has the number 1.
ENUM(GachaReceiptResult, (Success, 0), (ReachLimit, 2));

// One draw in the history.
struct GachaReceipt {
    int64_t MasterGachaId = 0;
    std::string GachaName;
    int64_t ReceivedAt = 0;
    GachaReceiptResult Result{};
    DistributableObject GachaDrawItem;
    // Obtained, Lost and Replaced are separate from GachaDrawItem and can each be absent, so what
    // was drawn does not by itself tell what was received.
    std::optional<DistributableObject> Obtained;
    std::optional<DistributableObject> Lost;
    std::optional<DistributableObject> Replaced;
    int64_t ObtainedGuildCoin = 0;
    std::vector<DistributableObject> ObtainedOmakeItems;
    FIELDS(MasterGachaId, GachaName, ReceivedAt, Result, GachaDrawItem, Obtained, Lost, Replaced,
           ObtainedGuildCoin, ObtainedOmakeItems);
};

}
