/*
 * Reports what a grant changed by pairing each record as it was with the record as it is now. The
 * pairs are gathered by kind of item in an ObtainedItemSet, which also has the reason, and
 * ObtainedResult joins several sets with the parameters and avatar passives that result. The
 * records are whole and not differences, so a gain has to be worked out: an amount of 3 before and
 * 5 after is a gain of 2, and with nothing before it is 5.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "network/records/Characters.h"
#include "network/records/Items.h"
#include "platform/core/Enum.h"
#include "platform/core/Fields.h"

namespace Types {

// The numbers are part of the protocol, so a new reason gets a free number and the existing ones
// keep theirs. One that is not listed here is read as None.
ENUM(ObtainedReason, (None, 0), (QuestReward, 1), (BattleDrop, 2), (Levelup, 3), (CollectDrop, 4),
     (MissionReward, 5), (CreateFoodMaterial, 6), (CreateFood, 7), (StarterSet, 8), (JobObtain, 9),
     (CreateFoodRecipe, 10), (Gift, 11), (Gacha, 12), (GachaOmake, 13), (RozizIvuvoGachaAppendix, 14),
     (ExperienceMaterial, 15), (MaxLevelWeaponObtain, 16), (StorePurchase, 17), (Shop, 18), (LoginBonus, 19),
     (Subscription, 20), (Debug, 100));

// Without a record before, the holding is new. The same goes for the following ones.
struct ObtainedAccessory {
    std::optional<Accessory> BeforeAccessory;
    Accessory AfterAccessory;
    FIELDS(BeforeAccessory, AfterAccessory);
};

struct ObtainedArmor {
    std::optional<Armor> BeforeArmor;
    Armor AfterArmor;
    FIELDS(BeforeArmor, AfterArmor);
};

struct ObtainedFood {
    std::optional<Food> BeforeFood;
    Food AfterFood;
    // Sent beside the two records because they cannot show it: the amount after the grant is only
    // what was kept.
    int64_t LostAmount = 0;
    FIELDS(BeforeFood, AfterFood, LostAmount);
};

struct ObtainedFoodMaterial {
    std::optional<FoodMaterial> BeforeFoodMaterial;
    FoodMaterial AfterFoodMaterial;
    int64_t LostAmount = 0;
    FIELDS(BeforeFoodMaterial, AfterFoodMaterial, LostAmount);
};

struct ObtainedFoodRecipe {
    std::optional<FoodRecipe> BeforeFoodRecipe;
    FoodRecipe AfterFoodRecipe;
    FIELDS(BeforeFoodRecipe, AfterFoodRecipe);
};

struct ObtainedWeapon {
    std::optional<Weapon> BeforeWeapon;
    Weapon AfterWeapon;
    // Names things by category, master id and amount, not as pairs of before and after, so changes
    // of other holdings are not to be read from it.
    std::vector<DistributableObject> ReplacedItems;
    FIELDS(BeforeWeapon, AfterWeapon, ReplacedItems);
};

struct ObtainedJob {
    std::optional<Job> BeforeJob;
    Job AfterJob;
    FIELDS(BeforeJob, AfterJob);
};

// Coins are a plain total with no record behind them. So there is no optional here, and a player
// without coins has 0 before.
struct ObtainedGuildCoin {
    int64_t BeforeGuildCoin = 0;
    int64_t AfterGuildCoin = 0;
    FIELDS(BeforeGuildCoin, AfterGuildCoin);
};

struct ObtainedTicket {
    std::optional<Ticket> BeforeTicket;
    Ticket AfterTicket;
    FIELDS(BeforeTicket, AfterTicket);
};

struct ObtainedExperienceMaterial {
    std::optional<ExperienceMaterial> BeforeExperienceMaterial;
    ExperienceMaterial AfterExperienceMaterial;
    FIELDS(BeforeExperienceMaterial, AfterExperienceMaterial);
};

// One grant: everything that it changed.
struct ObtainedItemSet {
    // The type is written with its namespace because the member has the same name. The other
    // members named like their types do likewise.
    Types::ObtainedReason ObtainedReason{};
    std::vector<ObtainedAccessory> ObtainedAccessories;
    std::vector<ObtainedArmor> ObtainedArmors;
    std::vector<ObtainedFood> ObtainedFoods;
    std::vector<ObtainedFoodMaterial> ObtainedFoodMaterials;
    std::vector<ObtainedFoodRecipe> ObtainedFoodRecipes;
    std::vector<ObtainedWeapon> ObtainedWeapons;
    std::vector<ObtainedJob> ObtainedJobs;
    // Has the same element type as ObtainedJobs. Nothing here keeps a job from being in both
    // lists, so code that adds them up has to watch for duplicates.
    std::vector<ObtainedJob> ObtainedNewJobs;
    // At most one for each grant, unlike the lists: absent when the grant has nothing to say about
    // coins, which differs from a pair of equal totals.
    std::optional<Types::ObtainedGuildCoin> ObtainedGuildCoin;
    std::vector<ObtainedTicket> ObtainedTickets;
    std::vector<ObtainedExperienceMaterial> ObtainedExperienceMaterials;
    // Absent when no deck is sent with the grant; an empty deck would say something else.
    std::optional<Deck> DeckResult;
    FIELDS(ObtainedReason, ObtainedAccessories, ObtainedArmors, ObtainedFoods, ObtainedFoodMaterials,
           ObtainedFoodRecipes, ObtainedWeapons, ObtainedJobs, ObtainedNewJobs, ObtainedGuildCoin,
           ObtainedTickets, ObtainedExperienceMaterials, DeckResult);
};

// A new avatar passive to show to the player, with the jobs that have it.
struct DisplayAvatarPassive {
    int64_t AvatarPassiveDuplicateId = 0;
    std::vector<int64_t> MasterJobIds;
    FIELDS(AvatarPassiveDuplicateId, MasterJobIds);
};

// How the passive enchantments of the avatar changed.
struct AvatarPassiveResult {
    // Plain ids, while DisplayAvatarPassives below goes by a different id, so the entries cannot
    // be matched by number.
    std::vector<int64_t> SubAvatarPassiveEnchantIds;
    std::vector<int64_t> AddAvatarPassiveEnchantIds;
    std::vector<DisplayAvatarPassive> DisplayAvatarPassives;
    FIELDS(SubAvatarPassiveEnchantIds, AddAvatarPassiveEnchantIds, DisplayAvatarPassives);
};

// The parameters stand once beside all the sets, so they cannot be assigned to a single grant.
struct ObtainedResult {
    Types::CharacterStatus CharacterStatus;
    std::vector<ObtainedItemSet> ObtainedItemSets;
    Types::AvatarPassiveResult AvatarPassiveResult;
    FIELDS(CharacterStatus, ObtainedItemSets, AvatarPassiveResult);
};

struct LoginBonusReceipt {
    int64_t LoginBonusGroupId = 0;
    int64_t NumberOfLoginBonus = 0;
    int64_t StartAt = 0;
    int64_t EndAt = 0;
    // Full item sets, as in ObtainedResult, but without the parameters of the character.
    std::vector<ObtainedItemSet> LatestObtainedItemSets;
    FIELDS(LoginBonusGroupId, NumberOfLoginBonus, StartAt, EndAt, LatestObtainedItemSets);
};

}
