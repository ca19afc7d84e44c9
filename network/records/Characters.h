/*
 * Describes characters as plain records: those offered at login, their looks, jobs and weapon
 * decks. Avatar and AvatarSet both build on CharacterShape and the same two lists of worn items.
 * Deck and FavoriteDeck both divide their weapons into main, lead and sub lists, and JobWithDeck
 * joins a job with one deck.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "network/records/Items.h"
#include "platform/core/Enum.h"
#include "platform/core/Fields.h"

namespace Types {

// The body type of a character.
ENUM(Race, (None, 0), (Man, 1), (Woman, 2), (Big, 3), (Small, 4));

// None is 99, so a value-initialised WeaponClass is Sword and not None. A table of 21 entries
// covers 0 to 20 and has no place for None, which must be handled before indexing.
ENUM(WeaponClass, (Sword, 0), (Shield, 1), (Staff, 2), (Mace, 3), (Bow, 4), (Katana, 5), (Wshield, 6),
     (Broom, 7), (Hammer, 8), (Whip, 9), (Gun, 10), (Book, 11), (Gakki, 12), (Doll, 13), (Orb, 14),
     (Ningu, 15), (Gouketsu, 16), (Firearms, 17), (Curse, 18), (Spiritual, 19), (Witchcraft, 20), (None, 99));

// The only slot that a weapon fits.
ENUM(WeaponSlotRegulation, (None, 0), (Main, 1), (Sub, 2));

// What the recommended deck ranks weapons by.
ENUM(DeckRecommendParameter, (None, 0), (Rarity, 1), (Level, 2), (Hp, 3), (Attack, 4), (MagicAttack, 5),
     (Critical, 6), (DamageLimit, 7), (HealLimit, 8));

ENUM(CharacterListResultCode, (Success, 0), (Banned, 1), (Unknown, 2));
ENUM(CharacterLoginCondition, (Normal, 0), (LoginBanned, 101));

// A character offered at login.
struct SelectableCharacter {
    int64_t CharacterId = 0;
    Types::CharacterLoginCondition CharacterLoginCondition{};
    FIELDS(CharacterId, CharacterLoginCondition);
};

struct AccountCharacter {
    // Unsigned here but signed in SelectableCharacter; comparing the two directly converts the
    // signed one, and a negative id would become a huge number.
    uint64_t CharacterId = 0;
    bool IsLogin = false;
    FIELDS(CharacterId, IsLogin);
};

// As chosen when the character was made.
struct CharacterShape {
    int64_t FaceId = 0;
    int64_t EyeColorId = 0;
    int64_t HairId = 0;
    int64_t HairColorId = 0;
    int64_t SkinColorId = 0;
    FIELDS(FaceId, EyeColorId, HairId, HairColorId, SkinColorId);
};

// How a character looks. Equal digests mean equal looks.
struct Avatar {
    Types::Race Race{};
    CharacterShape Shape;
    std::vector<int64_t> MasterArmorIds;
    std::vector<int64_t> MasterAccessoryIds;
    int64_t MasterWeaponId = 0;
    std::string Digest;
    FIELDS(Race, Shape, MasterArmorIds, MasterAccessoryIds, MasterWeaponId, Digest);
};

// A saved outfit.
struct AvatarSet {
    int64_t SetNumber = 0;
    std::string Name;
    Types::Race Race{};
    CharacterShape Shape;
    // There is no weapon and no digest as in Avatar, so whether a set matches an avatar has to be
    // found by comparing race, shape and both lists.
    std::vector<int64_t> MasterArmorIds;
    std::vector<int64_t> MasterAccessoryIds;
    FIELDS(SetNumber, Name, Race, Shape, MasterArmorIds, MasterAccessoryIds);
};

// NgWordName is 1001 here but 1002 in GroupCreateResultCode, so errors about names cannot be
// handled by number across requests.
ENUM(CharacterMakeResultCode, (Success, 0), (Failure, 1000), (NgWordName, 1001), (NameTooLong, 1002));
ENUM(AvatarSetNameUpdateResultCode, (Success, 0), (Failure, 1000), (NgWordName, 1001), (NameTooLong, 1002));

struct Job {
    int64_t MasterJobId = 0;
    int64_t Level = 0;
    int64_t ExperiencePoint = 0;
    // The three counts give the number of slots, while Deck holds the weapons. Neither record
    // checks the lists against the counts.
    int64_t MainDeckSlotCount = 0;
    int64_t LeadDeckSlotCount = 0;
    int64_t SubDeckSlotCount = 0;
    std::vector<WeaponClass> SpecialityWeapons;
    FIELDS(MasterJobId, Level, ExperiencePoint, MainDeckSlotCount, LeadDeckSlotCount, SubDeckSlotCount,
           SpecialityWeapons);
};

struct JobStatus {
    int64_t MasterJobId = 0;
    Types::CollectionBonus CollectionBonus;
    UnitStatus Limit;
    FIELDS(MasterJobId, CollectionBonus, Limit);
};

struct Deck {
    int64_t DeckId = 0;
    int64_t MasterJobId = 0;
    int64_t DeckContentsId = 0;
    std::vector<Weapon> MainWeapons;
    std::vector<Weapon> LeadWeapons;
    std::vector<Weapon> SubWeapons;
    FIELDS(DeckId, MasterJobId, DeckContentsId, MainWeapons, LeadWeapons, SubWeapons);
};

struct JobWithDeck {
    Types::Job Job;
    // Job and Deck each carry a MasterJobId, and nothing here compares them; whoever fills this
    // must pair a deck with its own job.
    Types::Deck Deck;
    FIELDS(Job, Deck);
};

struct FavoriteDeck {
    std::string Name;
    int64_t SlotNumber = 0;
    int64_t MasterJobId = 0;
    // The lists belong to this record and do not point into a Deck, so changing a Deck in memory
    // leaves the favorite as it was.
    std::vector<Weapon> MainWeapons;
    std::vector<Weapon> LeadWeapons;
    std::vector<Weapon> SubWeapons;
    FIELDS(Name, SlotNumber, MasterJobId, MainWeapons, LeadWeapons, SubWeapons);
};

ENUM(FavoriteDeckNameUpdateResultCode, (Success, 0), (Failure, 1000), (NgWordName, 1001),
     (NameTooLong, 1002));

}
