/*
 * Describes armor, accessories, materials, special items and tickets as plain rows. A row doesn't
 * hold the rows it refers to: it names them by an ID or by a type string, and whoever needs them
 * looks these up in the other table. Names of types lead to the tables of Growth.h, which differ
 * in how they treat an empty name and a level between two entries.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/masterdata/DataTable.h"
#include "network/records/Items.h"

namespace Data {

// Armor pieces with their game values.
struct ExcelArmorTable : DataTable<ExcelArmorTable> {
    struct Armor {
        int32_t ID = 0;
        int32_t DisplayInfoId = 0;  // row of ArmorTable
        std::string Name;
        Types::Rarity Rarity{};
        int32_t ObtainedExperiencePoint = 0;
        int32_t MaxLevel = 0;
        // An empty name is looked up like any other here. A name without a row makes each level
        // need 0 experience.
        std::string GrowthType;                // type of ItemGrowthTypeTable
        int64_t CollectionRevealDatetime = 0;  // date
        bool CollectionRevealObtained = false;
        // Empty finds no bonus. Between two entries the lower one counts: with entries for 10 and
        // 20, level 15 gets that of 10, and level 5 gets none.
        std::string CollectionBonusParameterType;  // type of CollectionBonusParameterTable
        // Empty finds nothing here too, but between two entries the higher one counts: with
        // entries for 10 and 20, level 15 gets that of 20, and so does level 25.
        std::string AdditionalParameterLimitType;  // type of AdditionalParameterLimitTable
        std::string PassiveEnchantType;            // type of AvatarPassiveTable
        FIELDS(ID, DisplayInfoId, Name, Rarity, ObtainedExperiencePoint, MaxLevel, GrowthType,
               CollectionRevealDatetime, CollectionRevealObtained, CollectionBonusParameterType,
               AdditionalParameterLimitType, PassiveEnchantType);
    };

    std::vector<Armor> items;
    FIELDS(items);
};

// Accessories and relics with their game values; AccessoryItemKind tells them apart.
struct ExcelAccessoryTable : DataTable<ExcelAccessoryTable> {
    struct Accessory {
        int32_t ID = 0;
        Types::AccessoryItemKind AccessoryItemKind{};
        // To be read together with the kind, since the same number can be a row in either table.
        int32_t DisplayInfoId = 0;  // row of AccessoryInfoTable; of RelicInfoTable for a relic
        std::string Name;
        Types::Rarity Rarity{};
        int32_t ObtainedExperiencePoint = 0;
        int32_t MaxLevel = 0;
        std::string GrowthType;                // type of ItemGrowthTypeTable
        int64_t CollectionRevealDatetime = 0;  // date
        bool CollectionRevealObtained = false;
        std::string CollectionBonusParameterType;  // type of CollectionBonusParameterTable
        std::string AdditionalParameterLimitType;  // type of AdditionalParameterLimitTable
        std::string PassiveEnchantType;            // type of AvatarPassiveTable
        FIELDS(ID, AccessoryItemKind, DisplayInfoId, Name, Rarity, ObtainedExperiencePoint, MaxLevel,
               GrowthType, CollectionRevealDatetime, CollectionRevealObtained, CollectionBonusParameterType,
               AdditionalParameterLimitType, PassiveEnchantType);
    };

    std::vector<Accessory> items;
    FIELDS(items);
};

// Materials that give a weapon experience.
struct ExperienceMaterialTable : DataTable<ExperienceMaterialTable> {
    struct ExperienceMaterial {
        int32_t ID = 0;
        std::string Name;
        std::string Description;
        std::string Icon;
        Types::Rarity Rarity{};
        int32_t ObtainedExperiencePoint = 0;
        FIELDS(ID, Name, Description, Icon, Rarity, ObtainedExperiencePoint);
    };

    std::vector<ExperienceMaterial> items;
    FIELDS(items);
};

// Has neither texts nor a rarity beside the name, unlike a ticket.
struct ExcelSpecialItemTable : DataTable<ExcelSpecialItemTable> {
    struct SpecialItem {
        int32_t ID = 0;
        std::string Name;
        int32_t VisualKitId = 0;
        FIELDS(ID, Name, VisualKitId);
    };

    std::vector<SpecialItem> items;
    FIELDS(items);
};

// Icons are kept apart in TicketIconTable, so that several tickets can share one row of them.
struct TicketTable : DataTable<TicketTable> {
    struct Ticket {
        int32_t ID = 0;
        std::string Name;
        std::string Description;
        int32_t VisualKitId = 0;  // row of TicketIconTable
        Types::Rarity Rarity{};
        FIELDS(ID, Name, Description, VisualKitId, Rarity);
    };

    std::vector<Ticket> items;
    FIELDS(items);
};

// Both sizes are paths in plain text, so reading the table fetches no picture.
struct TicketIconTable : DataTable<TicketIconTable> {
    struct TicketIcon {
        int32_t ID = 0;
        std::string BigIconSpritePath;
        std::string SmallIconSpritePath;
        FIELDS(ID, BigIconSpritePath, SmallIconSpritePath);
    };

    std::vector<TicketIcon> items;
    FIELDS(items);
};

}
