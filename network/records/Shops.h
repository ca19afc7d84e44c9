/*
 * Records for the two kinds of selling: shops whose contents are paid for with game resources, and
 * products bought through an app store, with the receipts that purchases and gifts leave behind. A
 * Shop and its ShopContents are tied by ids alone, and each carries its own stop. Every struct
 * repeats its members in FIELDS, and code that walks a record, such as TcpCodec, sees just the
 * members listed there, in that order. A new member therefore needs its place in FIELDS too.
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

// Numbering starts at 1, so the zero in a fresh ShopConsumedResource names no kind at all.
ENUM(ShopResourceKind, (RozizIvuvo, 1), (GuildCoin, 2), (Ticket, 3));

// Ticket and GuildCoin are 8 and 9 here but 3 and 2 in ShopResourceKind, so never cast one enum to
// the other.
ENUM(ShopItemCategory, (SetItem, 1), (Weapon, 2), (Armor, 3), (Accessory, 4), (Food, 5), (FoodMaterial, 6),
     (FoodRecipe, 7), (Ticket, 8), (GuildCoin, 9), (ExperienceMaterial, 10));

// The numbers have a gap: the All codes are 2 and 3, their Some counterparts 1001 and 1002.
// Compare by name and don't use the value as an index.
ENUM(ShopContentStatusCode, (Available, 0), (SoldOut, 1), (ReachedCollectionBonusLevelAll, 2),
     (ReachedPossessionItemAll, 3), (ReachedCollectionBonusLevelSome, 1001),
     (ReachedPossessionItemSome, 1002));

// Two separate things can shut a shop: a time outside its schedule, and a stop. The result codes
// below keep them apart as OutOfEventSchedule and ContentStopShop.
struct Shop {
    int64_t MasterShopId = 0;
    // The type is written with its namespace because the member has the same name, which would
    // otherwise change its meaning within the struct.
    std::optional<Types::EventSchedule> EventSchedule;
    Types::ContentStop ContentStop;
    FIELDS(MasterShopId, EventSchedule, ContentStop);
};

// What something on sale is paid with. Amount is its price, but in the answer to a purchase what is left
// afterwards.
struct ShopConsumedResource {
    ShopResourceKind Kind{};
    std::optional<int64_t> MasterId;
    int64_t Amount = 0;
    FIELDS(Kind, MasterId, Amount);
};

// Something on sale in a shop.
struct ShopContent {
    int64_t MasterShopContentId = 0;
    int64_t PaymentCount = 0;
    int64_t PaymentCountLimit = 0;
    Types::ShopContentStatusCode ShopContentStatusCode{};
    Types::ShopConsumedResource ShopConsumedResource;
    // Stops this one content while the shop itself may stay open; ShopResultCode has
    // ContentStopShopContents for it.
    Types::ContentStop ContentStop;
    FIELDS(MasterShopContentId, PaymentCount, PaymentCountLimit, ShopContentStatusCode, ShopConsumedResource,
           ContentStop);
};

// Each Lack code is 1000 plus the ShopResourceKind that ran short: GuildCoin is 2 there, so its
// lack is 1002.
ENUM(ShopResultCode, (Success, 0), (Failure, 1000), (LackRozizIvuvo, 1001), (LackGuildCoin, 1002),
     (LackTicket, 1003), (ConsumeItemMasterIdMismatch, 1004), (ConsumeItemMasterIdNotFound, 1005),
     (ConsumeItemAmountMismatch, 1006), (ReachedPaymentCount, 1007), (ReachedCollectionBonusMax, 1008),
     (OutOfEventSchedule, 1090), (ContentStopShop, 1100), (ContentStopShopContents, 1110));

// These four names have the same numbers as in ShopResultCode; keep the two enums in step.
ENUM(ShopContentListResultCode, (Success, 0), (Failure, 1000), (OutOfEventSchedule, 1090),
     (ContentStopShop, 1100));

ENUM(ShopContentItemPurchaseResult, (Success, 0), (LostSome, 1), (LostAll, 2));

// Nothing here checks LostAmount, ItemLostReason and PurchaseResult against each other, so code
// that fills in one must set the other two to match.
struct ShopReceiptItem {
    Types::ItemCategory ItemCategory{};
    std::optional<int64_t> MasterId;
    int64_t Amount = 0;
    int64_t LostAmount = 0;
    Types::ItemLostReason ItemLostReason{};
    ShopContentItemPurchaseResult PurchaseResult{};
    FIELDS(ItemCategory, MasterId, Amount, LostAmount, ItemLostReason, PurchaseResult);
};

// One purchase in the history.
struct ShopReceipt {
    int64_t MasterShopId = 0;
    int64_t MasterShopContentId = 0;
    std::vector<ShopReceiptItem> ReceiptItems;
    int64_t PurchasedAt = 0;
    FIELDS(MasterShopId, MasterShopContentId, ReceiptItems, PurchasedAt);
};

// Debug is 0, so a value-initialised StoreType means Debug until a real store is set.
ENUM(StoreType, (Debug, 0), (AppStore, 1), (GooglePlay, 2));

// Where the player opened the purchase window.
ENUM(PurchaseRoute, (Debug, 0), (Profile, 1), (Gacha, 2), (GeneralInformation, 3), (Shop, 4));

// Premium currency.
struct RozizIvuvo {
    int64_t HardPoint = 0;
    int64_t SoftPoint = 0;
    FIELDS(HardPoint, SoftPoint);
};

struct ProductPurchaseCountLimit {
    int64_t Count = 0;
    int64_t MaxCount = 0;
    std::optional<int64_t> NextResetAt;
    FIELDS(Count, MaxCount, NextResetAt);
};

// What comes with a product.
struct ProductPurchaseBonus {
    std::vector<DistributableObject> Items;
    int64_t IconVisualKitId = 0;
    FIELDS(Items, IconVisualKitId);
};

// Both ends are plain numbers, so a term can't be left open on one side. A product without a term
// leaves Product::SalesTerm empty.
struct ProductSalesTerm {
    int64_t StartAt = 0;
    int64_t EndAt = 0;
    FIELDS(StartAt, EndAt);
};

struct ProductSubscription {
    int64_t MasterSubscriptionId = 0;
    std::optional<int64_t> ExpireAt;
    FIELDS(MasterSubscriptionId, ExpireAt);
};

// A pack of premium currency sold through the store.
struct Product {
    std::string Id;
    std::string Name;
    std::string Description;
    int64_t Price = 0;
    int64_t Order = 0;
    int64_t IconVisualKitId = 0;
    Types::RozizIvuvo RozizIvuvo;
    std::optional<ProductPurchaseCountLimit> PurchaseCountLimit;
    std::optional<ProductPurchaseBonus> PurchaseBonus;
    std::optional<ProductSalesTerm> SalesTerm;
    std::optional<ProductSubscription> Subscription;
    Types::ContentStop ContentStop;
    // AS pairs the member with the name money_stone for code that goes by field names. TcpCodec
    // ignores names, so there only the position counts.
    FIELDS(Id, Name, Description, Price, Order, IconVisualKitId, AS(RozizIvuvo, "money_stone"),
           PurchaseCountLimit, PurchaseBonus, SalesTerm, Subscription, ContentStop);
};

ENUM(GiftReceiptResult, (Success, 0), (Expired, 1), (ReachLimit, 2));

// One gift in the history.
struct GiftReceipt {
    int64_t GiftId = 0;
    int64_t ReceivedAt = 0;
    GiftReceiptResult Result{};
    std::string GiftMessage;
    DistributableObject GiftItem;
    // What became of GiftItem. The three are optional independently of each other, so test each
    // one, whatever Result says.
    std::optional<DistributableObject> Obtained;
    std::optional<DistributableObject> Lost;
    std::optional<DistributableObject> Replaced;
    FIELDS(GiftId, ReceivedAt, Result, GiftMessage, GiftItem, Obtained, Lost, Replaced);
};

}
