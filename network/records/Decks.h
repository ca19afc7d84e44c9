/*
 * Describes the decks used in battle, weapons and food, along with avatar passives and emotions.
 * GmclActiveDeck divides the weapons into main slots, hand slots and stock; a main slot names a
 * normal and a fatal skill, the other two only a fatal one.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "network/records/Items.h"
#include "platform/core/Enum.h"
#include "platform/core/Fields.h"

namespace Types {

struct GmclMainWeaponSlot {
    int64_t SlotNumber = 0;
    Types::Weapon Weapon;
    int64_t NormalSkillId = 0;
    int64_t FatalSkillId = 0;
    FIELDS(SlotNumber, Weapon, NormalSkillId, FatalSkillId);
};

// Slots count from 1.
struct GmclHandWeaponSlot {
    // Slot 3 is at index 2 only if the list is in order and has no gaps, which the record does not
    // ensure. Searching by number avoids that assumption.
    int64_t SlotNumber = 0;
    Types::Weapon Weapon;
    int64_t FatalSkillId = 0;
    FIELDS(SlotNumber, Weapon, FatalSkillId);
};

// A weapon waiting to be drawn.
struct GmclDeckStock {
    Types::Weapon Weapon;
    int64_t FatalSkillId = 0;
    FIELDS(Weapon, FatalSkillId);
};

// The weapon deck in battle.
struct GmclActiveDeck {
    int64_t DeckId = 0;
    std::vector<GmclMainWeaponSlot> MainWeaponSlots;
    std::vector<GmclHandWeaponSlot> HandWeaponSlots;
    std::vector<GmclDeckStock> DeckStock;
    // Only a number: this record has no list of lead weapons to go with it.
    int64_t LeadDeckSlotCount = 0;
    FIELDS(DeckId, MainWeaponSlots, HandWeaponSlots, DeckStock, LeadDeckSlotCount);
};

struct GmclFoodSkill {
    Types::Food Food;
    int64_t SkillId = 0;
    int32_t AvailableCount = 0;
    FIELDS(Food, SkillId, AvailableCount);
};

// Empty without a skill.
struct GmclFoodDeckSlot {
    int32_t SlotNumber = 0;
    // An empty slot keeps its SlotNumber, so it can still be shown in its place.
    std::optional<GmclFoodSkill> FoodSkill;
    FIELDS(SlotNumber, FoodSkill);
};

struct GmclFoodDeck {
    std::vector<GmclFoodDeckSlot> DeckSlots;
    FIELDS(DeckSlots);
};

ENUM(PassiveTiming, (Always, 0), (OnBattleStart, 1), (Draw, 2));

// The passive enchantments that the worn avatar gives a job.
struct AvatarPassive {
    int64_t MasterJobId = 0;
    std::vector<int64_t> MasterAvatarPassiveEnchantIds;
    FIELDS(MasterJobId, MasterAvatarPassiveEnchantIds);
};

ENUM(EmotionLoopType, (None, 0), (Loop, 1));

struct Emotion {
    std::optional<int64_t> Id;
    int64_t MasterEmotionId = 0;
    FIELDS(Id, MasterEmotionId);
};

ENUM(UseEmotionRequestResult, (Success, 0), (NotFound, 1), (Unusable, 2));

}
