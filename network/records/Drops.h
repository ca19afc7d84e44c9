/*
 * Describes what can be gained from the field: experience balls and treasure boxes from creatures,
 * and harvest points with the tools for them. A harvest point carries its own position and the
 * rectangle from which it is reached. Beginning and ending a harvest have separate result
 * enumerations.
 */
#pragma once

#include <cstdint>
#include <optional>

#include "network/records/Areas.h"
#include "network/records/Items.h"
#include "platform/core/Enum.h"
#include "platform/core/Fields.h"

namespace Types {

// The numbers leap from 2 to 10, so they serve as keys and not as indexes. From Silver on they
// agree with the two enumerations below, but 0 is Blue here and Common there.
ENUM(DropExperienceBallRarity, (Blue, 0), (Green, 1), (Red, 2), (Silver, 10), (Gold, 20), (Platinum, 30),
     (Rainbow, 40));

ENUM(DropExperienceAmountRarity, (Common, 0), (Silver, 10), (Gold, 20), (Platinum, 30), (Rainbow, 40));
ENUM(DropTreasureBoxRarity, (Common, 0), (Silver, 10), (Gold, 20), (Platinum, 30), (Rainbow, 40));

// What the draw for a creature's drop can yield.
ENUM(LotCategory, (None, 0), (Exp, 1), (Mile, 2), (Weapon, 3), (Avatar, 4), (FoodMaterial, 5),
     (FoodRecipe, 6), (Ticket, 7), (GuildCoin, 8), (Food, 9), (Mixed, 10));

// An experience ball that a defeated creature leaves.
struct GmclDropExperience {
    DropExperienceBallRarity ExperienceBallRarity{};
    int64_t Amount = 0;
    DropExperienceAmountRarity ExperienceAmountRarity{};
    FIELDS(ExperienceBallRarity, Amount, ExperienceAmountRarity);
};

// A treasure box that a defeated creature leaves.
struct GmclDropItem {
    int64_t TreasureBoxVisualKitId = 0;
    std::optional<int64_t> OverwriteDropIconId;
    Types::ItemCategory ItemCategory{};
    int64_t MasterItemId = 0;
    int64_t Amount = 0;
    FIELDS(TreasureBoxVisualKitId, OverwriteDropIconId, ItemCategory, MasterItemId, Amount);
};

ENUM(CollectMethod, (Pick, 0), (Fishing, 1));

// The ground from which a harvest point can be reached.
struct GmclCollectRect {
    // Without a Y the rectangle lies flat, so Height is its extent along Z and not upwards.
    float X = 0;
    float Z = 0;
    float Width = 0;
    float Height = 0;
    FIELDS(X, Z, Width, Height);
};

struct CollectJackpot {
    bool IsJackpot = false;
    int64_t HitCharactorId = 0;
    int64_t EndTime = 0;
    FIELDS(IsJackpot, HitCharactorId, EndTime);
};

// A harvest point.
struct GmclAppearCollectObject {
    int64_t Id = 0;
    GmclPosition Position;
    GmclCollectRect Rect;
    int64_t MasterCollectObjectId = 0;
    // There are two ways to have no jackpot: the optional is absent, or it is present with
    // IsJackpot false. Check both before using the other members.
    std::optional<CollectJackpot> Jackpot;
    FIELDS(Id, Position, Rect, MasterCollectObjectId, Jackpot);
};

// A harvesting tool; its durability recovers with time.
struct GmclCollectTool {
    int64_t MasterCollectToolId = 0;
    int64_t Durability = 0;
    // This and the four members below can each be absent, so a calculation of recovered durability
    // must first test every one it uses.
    std::optional<int64_t> LastUsedAt;
    std::optional<int64_t> RecoverAt;
    std::optional<int64_t> LastRecoveredAt;
    std::optional<int64_t> RecoverInterval;
    std::optional<int64_t> RecoverAmount;
    FIELDS(MasterCollectToolId, Durability, LastUsedAt, RecoverAt, LastRecoveredAt, RecoverInterval,
           RecoverAmount);
};

// Failure is 1000 here but 1 in CollectEndRequestResult, so the two results need separate
// handling.
ENUM(CollectBeginRequestResult, (Success, 0), (Failure, 1000), (ObjectNotFound, 1001), (UnusableTool, 1002),
     (OutOfCollectRange, 1003), (Moving, 1004), (Battling, 1005), (Dying, 1006), (SystemInvincible, 1007));

ENUM(CollectEndRequestResult, (Success, 0), (Failure, 1));

}
