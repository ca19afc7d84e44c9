/*
 * Describes the calls for gachas, gifts, shops, news and telops as plain types, in the same shape
 * throughout: a path, the fields sent, the fields answered and the errors. Each is passed to
 * ENDPOINT right after its definition. The lists are optional and the single gacha is a pointer,
 * so whoever reads an answer has to allow for either being absent. The calls share no state and
 * can be changed one by one.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "network/http/Endpoint.h"
#include "network/records/Gachas.h"
#include "network/records/News.h"
#include "network/records/Shops.h"

namespace Network {

struct GachaList {
    static constexpr const char* Uri = "/gacha/list";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        std::optional<std::vector<Types::Gacha>> Gachas;
        FIELDS(Gachas);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(GachaList);

/* Takes the id of one gacha besides the character's, where GachaList takes the character alone. */
struct GachaGet {
    static constexpr const char* Uri = "/gacha/get";
    struct Arguments {
        int64_t CharacterId = 0;
        int64_t MasterGachaId = 0;
        FIELDS(CharacterId, MasterGachaId);
    };
    struct ResponseData {
        /* Stands beside Error, not in place of it: an answer can carry a result code of its own.
           The braces start it at 0 rather than at a chance value. */
        Types::GachaGetResultCode ResultCode{};
        /* Null until an answer fills it, so ResultCode alone doesn't prove that there is a gacha
           to read. */
        std::shared_ptr<Types::Gacha> Gacha;
        std::optional<std::vector<Types::GachaPickup>> GachaPickups;
        FIELDS(ResultCode, Gacha, GachaPickups);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(GachaGet);

/* Asks by gacha alone, with no character id, so the request can't tell the server who is looking. */
struct GachaProbabilityList {
    static constexpr const char* Uri = "/gacha/probability/list";
    struct Arguments {
        int64_t MasterGachaId = 0;
        FIELDS(MasterGachaId);
    };
    struct ResponseData {
        Types::GachaProbabilityListResultCode ResultCode{};
        std::optional<std::vector<Types::GachaRarityProbability>> GachaRarityProbabilities;
        FIELDS(ResultCode, GachaRarityProbabilities);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(GachaProbabilityList);

struct GiftBoxCheck {
    static constexpr const char* Uri = "/gift/box/check";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        /* Starts as false, so an answer that was never filled in reads as no gift. */
        bool GiftExists = false;
        FIELDS(GiftExists);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(GiftBoxCheck);

struct GiftHistoryList {
    static constexpr const char* Uri = "/gift/history/list";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        /* An empty list and no list at all are different values here; a reader who wants only the
           receipts has to treat both as none. */
        std::optional<std::vector<Types::GiftReceipt>> GiftReceipts;
        FIELDS(GiftReceipts);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(GiftHistoryList);

struct ShopList {
    static constexpr const char* Uri = "/shop/list";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        std::optional<std::vector<Types::Shop>> Shops;
        FIELDS(Shops);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(ShopList);

/* Needs the shop's id as well as the character's, and unlike ShopList answers with a result code
   beside the list. */
struct ShopContentList {
    static constexpr const char* Uri = "/shop/content/list";
    struct Arguments {
        int64_t CharacterId = 0;
        int64_t MasterShopId = 0;
        FIELDS(CharacterId, MasterShopId);
    };
    struct ResponseData {
        Types::ShopContentListResultCode ResultCode{};
        std::optional<std::vector<Types::ShopContent>> ShopContents;
        FIELDS(ResultCode, ShopContents);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(ShopContentList);

struct NewsArticleList {
    static constexpr const char* Uri = "/news/article/list";
    struct Arguments {
        /* Nothing is sent, yet the empty FIELDS stays, so that Arguments has the same shape as in
           the other calls. */
        FIELDS();
    };
    struct ResponseData {
        std::optional<std::vector<Types::NewsArticle>> NewsArticles;
        /* Optional, so that no reload time can be told from a time of 0. */
        std::optional<int64_t> NextReloadNewsArticlesAt;
        FIELDS(NewsArticles, NextReloadNewsArticlesAt);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(NewsArticleList);

/* Like NewsArticleList it sends nothing, but its answer names no time for the next reload. */
struct TelopArticleList {
    static constexpr const char* Uri = "/telop/article/list";
    struct Arguments {
        FIELDS();
    };
    struct ResponseData {
        std::optional<std::vector<Types::TelopArticle>> TelopArticles;
        FIELDS(TelopArticles);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(TelopArticleList);

}
