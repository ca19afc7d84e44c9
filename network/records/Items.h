/*
 * Gives a player's items, food, tickets and battle parameters plain shapes that the MessagePack
 * templates can read and write without code for each record. The templates visit the members that
 * FIELDS names, in that order, and derive each map key from the member's name. So renaming a
 * member renames its key, and a member left out of FIELDS is neither read nor sent. Members start
 * at zero, empty or absent, and keep that when their key is missing or its value is nil. An enum
 * number that is not listed is read as 0.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "platform/core/Enum.h"
#include "platform/core/Fields.h"

// Records of the protocol. In all of them times are milliseconds since 1970, and an id that begins with
// Master names a row of the master data.
namespace Types {

// Tells which master table an item's master id belongs to.
ENUM(ItemCategory, (None, 0), (Exp, 1), (Weapon, 3), (Armor, 4), (Accessory, 5), (Food, 6), (FoodMaterial, 7),
     (FoodRecipe, 8), (MainDeckSlot, 9), (LeadDeckSlot, 10), (SubDeckSlot, 11), (Job, 12), (CollectTool, 13),
     (GuildCoin, 14), (Ticket, 15), (SpecialItem, 16), (ExperienceMaterial, 17), (Relic, 18),
     (RozizIvuvo, 19), (WeaponExp, 1000), (CookMasteryLevel, 1001), (Subscription, 1002));

// The numbers are ten apart, so they cannot serve as indexes into a table: Gold is 20, not 2.
ENUM(Rarity, (Common, 0), (Silver, 10), (Gold, 20), (Platinum, 30), (Rainbow, 40));
ENUM(Element, (Normal, 0), (Fire, 1), (Water, 2), (Wind, 3), (Light, 4), (Dark, 5));
ENUM(AccessoryItemKind, (Accessory, 0), (Relic, 1));
ENUM(AccessorySlot, (Head, 0), (Back, 1), (Hip, 2), (Face, 3));
ENUM(ArmorSlot, (Arms, 0), (Boots, 1), (Chest, 2), (Pants, 3));

struct Weapon {
    int64_t Id = 0;
    int64_t MasterWeaponId = 0;
    int64_t Level = 0;
    int64_t ExperiencePoint = 0;
    int64_t ObtainedAt = 0;
    int64_t SkillLevel = 0;
    std::vector<int64_t> MasterPassiveIds;
    FIELDS(Id, MasterWeaponId, Level, ExperiencePoint, ObtainedAt, SkillLevel, MasterPassiveIds);
};

// Unlike a weapon, an armor has no id of its own here. MasterArmorId is all that tells one holding
// from another, and the same goes for an accessory.
struct Armor {
    int64_t MasterArmorId = 0;
    int64_t Level = 0;
    int64_t ExperiencePoint = 0;
    int64_t ObtainedAt = 0;
    FIELDS(MasterArmorId, Level, ExperiencePoint, ObtainedAt);
};

struct Accessory {
    int64_t MasterAccessoryId = 0;
    int64_t Level = 0;
    int64_t ExperiencePoint = 0;
    int64_t ObtainedAt = 0;
    FIELDS(MasterAccessoryId, Level, ExperiencePoint, ObtainedAt);
};

struct ExperienceMaterial {
    int64_t MasterExperienceMaterialId = 0;
    int64_t Amount = 0;
    FIELDS(MasterExperienceMaterialId, Amount);
};

// A code that the server adds has to be listed here too, because the reader turns an unlisted
// number into 0, and 0 is Success.
ENUM(WeaponExperienceMaterialConsumeResultCode, (Success, 0), (Failure, 1000), (LackMaterialAmount, 1001),
     (NoWeapon, 1002), (AlreadyMaxLevel, 1003), (IncorrectRarity, 1004), (ExpectExperienceMismatch, 1005),
     (WeaponNotStrengthenable, 1006));

// There is no name for 0, so a number that is not listed ends up as a value outside the named
// ones. A switch over this enum has to allow for that.
ENUM(FoodCategory, (Grain, 1), (Meat, 2), (Seafood, 3), (Vegetable, 4), (Fruit, 5), (Sweet, 6), (Other, 7),
     (Special, 8));

// The numbers agree with FoodCategory only up to Fruit. 6 is ProcessFood here but Sweet there, so
// one must not be cast to the other. Dividing a FoodMaterialGroup by 1000 leads here: Bean is
// 4005, which gives 4, Vegetable.
ENUM(BaseFoodMaterialGroup, (Grain, 1), (Meat, 2), (Seafood, 3), (Vegetable, 4), (Fruit, 5), (ProcessFood, 6),
     (Other, 7));

// The thousands are the number of the base group.
ENUM(FoodMaterialGroup, (Rice, 1000), (Wheat, 1002), (Corn, 1003), (ChickenMeat, 2000), (ButcherMeat, 2001),
     (DragonMeat, 2002), (WhiteFish, 3000), (RedFish, 3001), (Crustacea, 3002), (Mollusk, 3003),
     (Shellfish, 3004), (FishEgg, 3005), (Potato, 4000), (RootVegetable, 4001), (LeafyVegetable, 4002),
     (FlitVegetable, 4003), (FlowerVegetable, 4004), (Bean, 4005), (Mushroom, 4006), (PomaceousFruit, 5000),
     (StoneFruit, 5001), (Nut, 5002), (Citreae, 5003), (OtherFruit, 5004), (Egg, 6000), (Dairy, 6001),
     (Condiment, 6002));

ENUM(TasteGroup, (Sweet, 1), (Salty, 2), (Sour, 3), (Bitter, 4), (Spicy, 5), (Shibumi, 6), (Umami, 7));

// What a recipe makes.
ENUM(RecipeType, (FoodMaterial, 1), (Food, 2));

// The one negative number is read correctly because the reader extends the sign of short integers.
ENUM(FoodRecipeResearchResult, (UnknownError, -1), (Success, 0), (WellKnownAssortment, 1), (BadAssortment, 2),
     (WrongMixingRatio, 3));

// Used both for a finished food and for its recipe, so a change of these fields alters the format
// of both.
struct FoodRecipeSlot {
    int64_t MasterFoodMaterialId = 0;
    int64_t SlotNumber = 0;
    int64_t Amount = 0;
    FIELDS(MasterFoodMaterialId, SlotNumber, Amount);
};

struct Food {
    int64_t Id = 0;
    int64_t MasterFoodId = 0;
    int64_t Amount = 0;
    int64_t LastObtainedAt = 0;
    // Absent is not the same as 0 here: an absent number is sent as nil, with its key still in the
    // map.
    std::optional<int64_t> ArrangeNumber;
    std::vector<FoodRecipeSlot> FoodRecipeSlots;
    FIELDS(Id, MasterFoodId, Amount, LastObtainedAt, ArrangeNumber, FoodRecipeSlots);
};

struct FoodMaterial {
    int64_t Id = 0;
    int64_t MasterFoodMaterialId = 0;
    int64_t Amount = 0;
    int64_t LastObtainedAt = 0;
    int64_t Level = 0;
    int64_t ExperiencePoint = 0;
    FIELDS(Id, MasterFoodMaterialId, Amount, LastObtainedAt, Level, ExperiencePoint);
};

struct FoodRecipe {
    int64_t Id = 0;
    int64_t MasterFoodRecipeId = 0;
    int64_t Level = 0;
    int64_t ExperiencePoint = 0;
    int64_t ObtainedAt = 0;
    std::optional<int64_t> ArrangeNumber;
    std::vector<FoodRecipeSlot> FoodRecipeSlots;
    int64_t CookMasteryLevel = 0;
    FIELDS(Id, MasterFoodRecipeId, Level, ExperiencePoint, ObtainedAt, ArrangeNumber, FoodRecipeSlots,
           CookMasteryLevel);
};

// A slot of the food deck to be saved; without a food it is emptied.
struct FoodDeckSlotForUpdate {
    int64_t SlotNumber = 0;
    std::optional<int64_t> FoodId;
    FIELDS(SlotNumber, FoodId);
};

ENUM(TicketKind, (Quest, 0), (Continue, 1), (Gacha, 2), (Shop, 3));

struct Ticket {
    int64_t Id = 0;
    int64_t MasterTicketId = 0;
    TicketKind Kind{};
    int64_t Amount = 0;
    // To be tested for presence before it is compared with the clock. Taken as 0 when absent, it
    // would be a moment in 1970 and the ticket would look long expired.
    std::optional<int64_t> ExpireAt;
    FIELDS(Id, MasterTicketId, Kind, Amount, ExpireAt);
};

// Any kind of item with its amount, as prizes, gifts and replacements name it.
struct DistributableObject {
    ItemCategory Category{};
    // Means nothing without Category, since the same number may name rows in several master
    // tables.
    std::optional<int64_t> MasterId;
    int64_t Amount = 0;
    FIELDS(Category, MasterId, Amount);
};

ENUM(ItemLostReason, (None, 0), (ReachCollectionBonusLevelMax, 1), (ReachPossessionLimit, 2));

// One set of battle parameters.
struct UnitStatus {
    int64_t Hp = 0;
    int64_t Attack = 0;
    int64_t MagicAttack = 0;
    int64_t Critical = 0;
    int64_t DamageLimit = 0;
    int64_t HealLimit = 0;
    FIELDS(Hp, Attack, MagicAttack, Critical, DamageLimit, HealLimit);
};

// The level of the collection and the parameters that it adds.
struct CollectionBonus {
    int64_t Level = 0;
    // The member has the same name as its type, so the type is written with its namespace. Without
    // that the name would change its meaning inside the struct, which compilers may reject.
    Types::UnitStatus UnitStatus;
    FIELDS(Level, UnitStatus);
};

// The player's parameters after a change, with their limits.
struct CharacterStatus {
    UnitStatus JobParameter;
    Types::CollectionBonus CollectionBonus;
    UnitStatus Limit;
    UnitStatus CappedUnitStatus;
    int64_t OverallPower = 0;
    FIELDS(JobParameter, CollectionBonus, Limit, CappedUnitStatus, OverallPower);
};

}
