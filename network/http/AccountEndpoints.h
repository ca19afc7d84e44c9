/*
 * Describes the calls for accounts, logins, tutorial progress, channels and purchasable products
 * as plain types. Each one joins a path to the fields that are sent and those that are answered,
 * and is passed to ENDPOINT right after its definition. A member has to be named in FIELDS as well
 * as declared, so a new one needs both.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "network/http/Endpoint.h"
#include "network/records/Channels.h"
#include "network/records/Schedules.h"
#include "network/records/Shops.h"

namespace Network {

struct StartupAccountCreate {
    static constexpr const char* Uri = "/startup/account/create";
    struct Arguments {
        std::string LinkSessionToken;
        FIELDS(LinkSessionToken);
    };
    struct ResponseData {
        bool Ok = false;
        FIELDS(Ok);
    };
    /* Codes above the common ones belong to their endpoint: 1002 is AlreadyCreatedAccount here but
       AccountNotFound in LoginSessionTokenCreate, so a number can't be read without knowing the
       call. */
    ENUM(Error, COMMON_ERRORS, (LinkAccountNotFound, 1001), (AlreadyCreatedAccount, 1002));
};
ENDPOINT(StartupAccountCreate);

struct LoginSessionTokenCreate {
    static constexpr const char* Uri = "/login/session_token/create";
    struct Arguments {
        std::string LinkSessionToken;
        FIELDS(LinkSessionToken);
    };
    struct ResponseData {
        std::string SessionToken;
        /* Null until an answer fills it, so it has to be checked before use. */
        std::shared_ptr<Types::SocketAddress> Proxy;
        FIELDS(SessionToken, Proxy);
    };
    ENUM(Error, COMMON_ERRORS, (LinkAccountNotFound, 1001), (AccountNotFound, 1002),
         (ProxyServerNotFound, 1003));
};
ENDPOINT(LoginSessionTokenCreate);

/* Sends the same token as LoginSessionTokenCreate, but answers with a chat server instead of a
   proxy and adds no error codes of its own. */
struct ChatLoginSessionTokenCreate {
    static constexpr const char* Uri = "/chat/login/session_token/create";
    struct Arguments {
        std::string LinkSessionToken;
        FIELDS(LinkSessionToken);
    };
    struct ResponseData {
        std::string SessionToken;
        std::shared_ptr<Types::SocketAddress> ChatServer;
        FIELDS(SessionToken, ChatServer);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(ChatLoginSessionTokenCreate);

struct TutorialProgressGet {
    static constexpr const char* Uri = "/tutorial/progress/get";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        /* The braces give it the value 0 until an answer sets it; without them it could hold
           anything. */
        Types::TutorialProgress Progress{};
        FIELDS(Progress);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(TutorialProgressGet);

/* The one call here that declares no Error of its own. */
struct ChannelSelectionList {
    static constexpr const char* Uri = "/channel/selection/list";
    struct Arguments {
        int64_t CharacterId = 0;
        int64_t MasterFieldId = 0;
        FIELDS(CharacterId, MasterFieldId);
    };
    struct ResponseData {
        int64_t MaximumNumberOfConnections = 0;
        std::shared_ptr<Types::Channel> OwnChannel;
        /* Optional, so that a list that is absent can be told from one that is empty. */
        std::optional<std::vector<Types::Channel>> Channels;
        std::optional<std::vector<Types::CharacterWithPosition>> FollowedCharacters;
        std::optional<std::vector<Types::CharacterWithPosition>> RecommendedCharacters;
        FIELDS(MaximumNumberOfConnections, OwnChannel, Channels, FollowedCharacters, RecommendedCharacters);
    };
};
ENDPOINT(ChannelSelectionList);

struct PurchaseProductList {
    static constexpr const char* Uri = "/purchase/product/list";
    struct Arguments {
        int64_t CharacterId = 0;
        /* The member bears the name of its type, so the type is written with Types:: in front. */
        Types::StoreType StoreType{};
        FIELDS(CharacterId, StoreType);
    };
    struct ResponseData {
        std::optional<std::vector<Types::Product>> Products;
        FIELDS(Products);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(PurchaseProductList);

}
