/*
 * Describes the calls that fetch what a character has: equipment, avatars, jobs with their decks,
 * materials, foods and recipes, tickets and guild coins. Each asks with a CharacterId alone and
 * covers one kind, so a full picture takes several requests. WebApi runs these side by side up to
 * its limit and their answers may come in any order, so a callback should not count on another
 * call having ended. Lists are optional and single records are shared pointers, while plain
 * numbers start at 0.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "network/http/Endpoint.h"
#include "network/records/Characters.h"
#include "network/records/Decks.h"
#include "network/records/Items.h"

namespace Network {

struct CharacterWeaponList {
    static constexpr const char* Uri = "/character/weapon/list";
    struct Arguments {
        /* Send does not check this: a request made without arguments goes out asking for character
           0. */
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        /* None and empty differ: an empty list is an answer without weapons, none means that no
           list came. Code that replaces a stored list should do so only for the first. */
        std::optional<std::vector<Types::Weapon>> Weapons;
        FIELDS(Weapons);
    };
    ENUM(Error, COMMON_ERRORS);
};
/* This has to follow the whole struct, as the macro names CharacterWeaponList::ResponseData, which
   must be known by then. */
ENDPOINT(CharacterWeaponList);

struct CharacterArmorList {
    static constexpr const char* Uri = "/character/armor/list";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        std::optional<std::vector<Types::Armor>> Armors;
        FIELDS(Armors);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(CharacterArmorList);

struct CharacterAccessoryList {
    static constexpr const char* Uri = "/character/accessory/list";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        std::optional<std::vector<Types::Accessory>> Accessories;
        FIELDS(Accessories);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(CharacterAccessoryList);

struct CharacterAvatarGet {
    static constexpr const char* Uri = "/character/avatar/get";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        /* Two pointers are passed to get here, Data and then Avatar, and either can be none. */
        std::shared_ptr<Types::Avatar> Avatar;
        FIELDS(Avatar);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(CharacterAvatarGet);

struct CharacterAvatarSetList {
    static constexpr const char* Uri = "/character/avatar_set/list";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        /* A plain number cannot show that it was left out: it is then 0, just as if 0 had been
           sent. AvatarSets can tell the two apart. */
        int64_t AvatarSetNumber = 0;
        std::optional<std::vector<Types::AvatarSet>> AvatarSets;
        FIELDS(AvatarSetNumber, AvatarSets);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(CharacterAvatarSetList);

struct CharacterAvatarPassiveGet {
    static constexpr const char* Uri = "/character/avatar_passive/get";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        /* One record here, where CharacterJobList brings a list of the same type. */
        std::shared_ptr<Types::AvatarPassive> AvatarPassive;
        FIELDS(AvatarPassive);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(CharacterAvatarPassiveGet);

struct CharacterJobList {
    static constexpr const char* Uri = "/character/job/list";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        /* The three lists are optional one by one, so one may be none while the others are filled.
           Nothing here promises that they have the same length or order, so do not walk them with
           one index. */
        std::optional<std::vector<Types::JobWithDeck>> JobsWithDeck;
        std::optional<std::vector<Types::AvatarPassive>> AvatarPassives;
        std::optional<std::vector<Types::JobStatus>> JobStatuses;
        FIELDS(JobsWithDeck, AvatarPassives, JobStatuses);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(CharacterJobList);

struct CharacterFavoriteDeckList {
    static constexpr const char* Uri = "/character/favorite_deck/list";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        std::optional<std::vector<Types::FavoriteDeck>> FavoriteDecks;
        FIELDS(FavoriteDecks);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(CharacterFavoriteDeckList);

struct CharacterExperienceMaterialList {
    static constexpr const char* Uri = "/character/experience_material/list";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        std::optional<std::vector<Types::ExperienceMaterial>> ExperienceMaterials;
        FIELDS(ExperienceMaterials);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(CharacterExperienceMaterialList);

struct CharacterFoodList {
    static constexpr const char* Uri = "/character/food/list";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        std::optional<std::vector<Types::Food>> Foods;
        /* The records are of the same type as in Foods and only the field tells the two lists
           apart; joining them loses that. */
        std::optional<std::vector<Types::Food>> ArrangeFoods;
        FIELDS(Foods, ArrangeFoods);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(CharacterFoodList);

struct CharacterFoodMaterialList {
    static constexpr const char* Uri = "/character/food_material/list";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        std::optional<std::vector<Types::FoodMaterial>> FoodMaterials;
        FIELDS(FoodMaterials);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(CharacterFoodMaterialList);

struct CharacterFoodRecipeList {
    static constexpr const char* Uri = "/character/food_recipe/list";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        std::optional<std::vector<Types::FoodRecipe>> FoodRecipes;
        /* Kept apart from FoodRecipes in the same way as the two lists of CharacterFoodList, and
           each can be none without the other. */
        std::optional<std::vector<Types::FoodRecipe>> ArrangeFoodRecipes;
        FIELDS(FoodRecipes, ArrangeFoodRecipes);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(CharacterFoodRecipeList);

struct TicketList {
    static constexpr const char* Uri = "/ticket/list";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        std::optional<std::vector<Types::Ticket>> Tickets;
        FIELDS(Tickets);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(TicketList);

struct GuildCoinGet {
    static constexpr const char* Uri = "/guild_coin/get";
    struct Arguments {
        int64_t CharacterId = 0;
        FIELDS(CharacterId);
    };
    struct ResponseData {
        /* The three numbers stay 0 until the answer sets them. A call without a body leaves Data
           none, so check that first, or a failed call looks like a character without coins. */
        int64_t GuildCoin = 0;
        int64_t NextRevokingGuildCoin = 0;
        /* As 0 is also the starting value, a 0 here does not prove that a time was sent. */
        int64_t NextExpireAt = 0;
        FIELDS(GuildCoin, NextRevokingGuildCoin, NextExpireAt);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(GuildCoinGet);

}
