/*
 * Tables of the messages about food, gacha, gifts, items, login bonuses, the shop, news and
 * telops, and one balance. All but Shop are in both GAME_FAMILIES and CHAT_FAMILIES, and each
 * contract builder holds its own set, so a handler added on one link doesn't hear what arrives on
 * the other.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "network/records/Decks.h"
#include "network/records/Gachas.h"
#include "network/records/Items.h"
#include "network/records/News.h"
#include "network/records/Obtained.h"
#include "network/records/Shops.h"
#include "network/tcp/Family.h"

namespace Network::Families {

using namespace Types;

template <class Side>
struct FoodProtocol : Side::Family {
    FAMILY(Food, 0x125038A7);
    REQUEST(CreateFood, (int64_t masterFoodRecipeId, int64_t amount),
            (ObtainedItemSet obtainedItemSet, std::vector<FoodMaterial> consumedFoodMaterials,
             int64_t resultCode));
    REQUEST(CreateMaterial, (int64_t masterFoodRecipeId, int64_t amount),
            (ObtainedItemSet obtainedItemSet, std::vector<FoodMaterial> consumedFoodMaterials,
             int64_t resultCode));
    /* Same results as the two above except for the code, which here has a type of its own. */
    REQUEST(CreateFoodRecipe, (std::vector<FoodRecipeSlot> foodRecipeSlots),
            (ObtainedItemSet obtainedItemSet, std::vector<FoodMaterial> consumedFoodMaterials,
             FoodRecipeResearchResult resultCode));
    REQUEST(DeckUpdate, (std::vector<FoodDeckSlotForUpdate> deckSlots), (int64_t result));
    NOTIFICATION(Deck, (GmclFoodDeck deck));
    NOTIFICATION(Consume, (GmclFoodDeckSlot after));
};

template <class Side>
struct GachaProtocol : Side::Family {
    FAMILY(Gacha, 0x68F7D13F);
    /* The optional results are read from the answer whatever the code says, so a receiver must
       test each one before use. */
    REQUEST(Draw,
            (int64_t masterGachaId, GachaConsumedItemCategory gachaConsumedItemCategory,
             std::optional<int64_t> gachaConsumedItemMasterId, int64_t gachaConsumedItemAmount),
            (std::optional<Gacha> gacha, GachaResultCode resultCode,
             std::optional<GachaConsumedItem> gachaConsumedItem, std::optional<int64_t> gachaEffectId));
    /* With an empty argument list the message is just the function id and the request id. */
    REQUEST(HistoryList, (), (std::vector<GachaReceipt> gachaReceipts));
};

template <class Side>
struct GiftProtocol : Side::Family {
    FAMILY(Gift, 0x3195D730);
    REQUEST(Receive, (), (bool giftExists));
};

template <class Side>
struct ItemProtocol : Side::Family {
    FAMILY(Item, 0x5692C2CB);
    NOTIFICATION(Obtain, (ObtainedResult obtainedResult));
};

template <class Side>
struct LoginBonusProtocol : Side::Family {
    FAMILY(LoginBonus, 0xCBD58533);
    /* Has the same function ids as Gift's Receive, since the family's word isn't hashed; the
       contract ids tell the two apart. */
    REQUEST(Receive, (), (std::vector<LoginBonusReceipt> loginBonusReceipts));
};

template <class Side>
struct RozizIvuvoProtocol : Side::Family {
    FAMILY(RozizIvuvo, 0x6A77AACD);
    NOTIFICATION(Update, (int64_t balance));
};

template <class Side>
struct ShopProtocol : Side::Family {
    FAMILY(Shop, 0x5EFCA4B5);
    /* shopContent isn't optional, so the server has to send one with every result code, or the
       answer can't be read. */
    REQUEST(ShopContentPurchase, (int64_t masterShopContentId, ShopConsumedResource shopConsumedResource),
            (ShopResultCode resultCode, std::optional<ShopConsumedResource> resourceResult,
             ShopContent shopContent));
    REQUEST(ShopHistoryList, (), (std::vector<ShopReceipt> shopReceipts));
};

template <class Side>
struct NewsProtocol : Side::Family {
    FAMILY(News, 0x0A2BF879);
    NOTIFICATION(ArticlePublish, (std::optional<int64_t> nextReloadNewsArticlesAt));
};

template <class Side>
struct TelopProtocol : Side::Family {
    FAMILY(Telop, 0xA8A399D9);
    NOTIFICATION(ArticlesPublish, (std::vector<TelopArticle> telopArticles));
};

}

/* Every table above is named here once; COMPILE_FAMILY goes through this list. */
#define ECONOMY_FAMILIES Food, Gacha, Gift, Item, LoginBonus, RozizIvuvo, Shop, News, Telop
