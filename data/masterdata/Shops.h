#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/masterdata/DataTable.h"
#include "network/records/Items.h"
#include "network/records/Shops.h"

namespace Data {

// Shops and the groups they are listed in.
struct ShopTable : DataTable<ShopTable> {
    struct ShopRecord {
        int32_t ID = 0;
        std::string Name;
        int32_t ViewPriority = 0;
        std::string Banner;  // the name of a picture in the shop banner folder
        int32_t ShopGroupId = 0;
        std::string Description;
        FIELDS(ID, Name, ViewPriority, Banner, ShopGroupId, Description);
    };

    struct ShopGroupRecord {
        int32_t ID = 0;
        std::string Name;
        int32_t ViewPriority = 0;
        FIELDS(ID, Name, ViewPriority);
    };

    std::vector<ShopRecord> items;
    std::vector<ShopGroupRecord> shopGroupItems;
    FIELDS(items, shopGroupItems);

    // Here -1 is an id like any other.
    const ShopGroupRecord* TryFindShopGroup(int32_t id) const {
        return FirstWith(shopGroupItems, &ShopGroupRecord::ID, id);
    }
};

// What the shops sell, and the groups it is listed in.
struct ShopContentTable : DataTable<ShopContentTable> {
    struct SetElement {
        Types::ItemCategory ItemCategory{};
        int32_t ItemId = 0;
        int32_t Amount = 0;
        FIELDS(ItemCategory, ItemId, Amount);
    };

    struct ContentRecord {
        int32_t ID = 0;
        std::string Name;
        Types::ShopItemCategory ItemCategory{};
        int32_t ItemId = 0;
        std::string Description;
        int32_t ContentGroupId = 0;
        int32_t ViewPriority = 0;
        std::string Thumbnail;  // the name of a picture in the shop thumbnail folder
        Types::ShopResourceKind ResourcesKind{};
        int32_t ResourcesId = 0;
        int32_t Cost = 0;
        std::vector<SetElement> SetElemnts;  // spelled so
        FIELDS(ID, Name, ItemCategory, ItemId, Description, ContentGroupId, ViewPriority, Thumbnail,
               ResourcesKind, ResourcesId, Cost, SetElemnts);
    };

    struct ContentGroup {
        int32_t Id = 0;
        std::string Name;
        int32_t ViewPriority = 0;
        FIELDS(Id, Name, ViewPriority);
    };

    std::vector<ContentRecord> items;
    std::vector<ContentGroup> groups;
    FIELDS(items, groups);
};

// Movie sequences from which a gacha presentation is drawn.
struct GachaEffectSequenceTable : DataTable<GachaEffectSequenceTable> {
    struct Sequence {
        int32_t Weight = 0;  // the chance relative to the other sequences of the group
        std::vector<std::string> Files;
        uint32_t SpecialBits = 0;  // bit i set: file i is no movie but an ID of GachaSpecialEffectTable,
                                   // written with underscores
        std::string Rarity;        // the asset key of a timeline template, or empty
        FIELDS(Weight, Files, SpecialBits, Rarity);
    };

    struct Group {
        int32_t ID = 0;
        std::vector<Sequence> Sequences;
        FIELDS(ID, Sequences);
    };

    std::vector<Group> items;
    FIELDS(items);
};

// Movies from which a special-effect slot of a gacha presentation is drawn.
struct GachaSpecialEffectTable : DataTable<GachaSpecialEffectTable> {
    struct Group {
        int32_t ID = 0;
        std::vector<int32_t> Weights;
        std::vector<std::string> Files;  // parallel to Weights
        FIELDS(ID, Weights, Files);
    };

    std::vector<Group> items;
    FIELDS(items);
};

// Login bonus campaigns with the reward of each day.
struct LoginBonusTable : DataTable<LoginBonusTable> {
    struct LoginBonusReward {
        int32_t Id = 0;
        int32_t LoginCount = 0;  // the login day on which it is given
        Types::ItemCategory RewardCategory{};
        int32_t RewardId = 0;
        int32_t RewardAmount = 0;
        FIELDS(Id, LoginCount, RewardCategory, RewardId, RewardAmount);
    };

    struct LoginBonusRecord {
        int32_t ID = 0;
        std::string Name;
        std::string Caption;
        int32_t ViewPriority = 0;
        std::string BackgroundImage;  // the name of a picture in the login bonus folder
        std::vector<LoginBonusReward> Rewards;
        FIELDS(ID, Name, Caption, ViewPriority, BackgroundImage, Rewards);
    };

    std::vector<LoginBonusRecord> items;
    FIELDS(items);
};

}
