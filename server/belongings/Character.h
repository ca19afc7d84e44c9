#pragma once

#include <optional>
#include <string>
#include <vector>

#include "network/records/Characters.h"
#include "network/records/Drops.h"
#include "network/records/Gachas.h"
#include "network/records/Missions.h"
#include "network/records/News.h"
#include "network/records/Profiles.h"
#include "network/records/Quests.h"
#include "network/records/Shops.h"
#include "server/content/World.h"

namespace Server {

// A number for each of some ids; 0 for all others.
struct Tally {
    struct Entry {
        int64_t Id = 0, Number = 0;
        FIELDS(Id, Number);
    };
    std::vector<Entry> Entries;
    FIELDS(Entries);

    int64_t Of(int64_t id) const {
        const Entry* entry = FirstWith(Entries, &Entry::Id, id);
        return entry ? entry->Number : 0;
    }
    int64_t& operator[](int64_t id) {
        Entry* entry = FirstWith(Entries, &Entry::Id, id);
        return (entry ? *entry : Entries.emplace_back(id)).Number;
    }
};

// All that is kept of a character. It is changed through Accounts::Change only.
struct Character {
    struct Favorite {
        std::string Name;
        WeaponDeck Deck;
        FIELDS(Name, Deck);
    };
    struct Gift {
        std::string Message;
        Server::Item Item;
        FIELDS(Message, Item);
    };

    int64_t Id = 0;
    std::string Name, SearchCode;
    TutorialProgress Tutorial{};

    int64_t JobId = 0;
    std::vector<Job> Jobs;
    std::vector<WeaponDeck> Decks;  // one for each job
    std::vector<Favorite> Favorites;
    std::vector<AvatarSet> AvatarSets;
    int64_t AvatarSetNumber = 1;

    std::vector<Weapon> Weapons;
    std::vector<Armor> Armors;
    std::vector<Accessory> Accessories;
    std::vector<Food> Foods;
    std::vector<FoodMaterial> FoodMaterials;
    std::vector<FoodRecipe> Recipes;
    std::vector<ExperienceMaterial> ExperienceMaterials;
    std::vector<Ticket> Tickets;
    int64_t GuildCoins = 0;
    Ids FoodSlots = Ids(3);  // master ids; 0 for an empty one
    std::vector<GmclCollectTool> Tools;

    Tally Clears;                         // by quest
    Tally Lots;                           // by row of the random quests' schedule: the quest that was drawn
    std::optional<AcceptingQuest> Quest;  // to be resumed at the next login
    int64_t QuestCompany = 0;             // the same for all who play it together
    bool HasFallen = false;               // in that quest, and has not got up
    std::vector<ReleasedMission> Missions;
    Tally MissionResets;  // by group: the date of the last one

    Tally Purchases;  // by round and shop content
    Tally Draws;      // by gacha and way of paying
    std::vector<Gift> Gifts;
    // The newest first.
    std::vector<ShopReceipt> ShopReceipts;
    std::vector<GachaReceipt> GachaReceipts;
    std::vector<GiftReceipt> GiftReceipts;
    int64_t LoginDays = 0, LastLoginDay = 0;
    Tally BonusCounts, BonusDays;  // by login bonus: how far it is, and the day on which it came last

    std::string Comment;
    std::vector<ProfileAnswer> Answers;
    Ids Follows, Blocks;
    std::vector<NotificationSettingCategory> Silenced;
    bool WasGreeted = false;

    // Stored by these names, and by those in the records: a field that is renamed stays
    // AS(NewName, "OldName").
    FIELDS(Id, Name, SearchCode, Tutorial, JobId, Jobs, Decks, Favorites, AvatarSets, AvatarSetNumber,
           Weapons, Armors, Accessories, Foods, FoodMaterials, Recipes, ExperienceMaterials, Tickets,
           GuildCoins, FoodSlots, Tools, Clears, Lots, Quest, QuestCompany, HasFallen, Missions,
           MissionResets, Purchases, Draws, Gifts, ShopReceipts, GachaReceipts, GiftReceipts, LoginDays,
           LastLoginDay, BonusCounts, BonusDays, Comment, Answers, Follows, Blocks, Silenced, WasGreeted);

    // Null for what it does not have.
    const Job* FindJob(int64_t id) const { return FirstWith(Jobs, &Job::MasterJobId, id); }
    const Weapon* FindWeapon(int64_t id) const { return FirstWith(Weapons, &Weapon::MasterWeaponId, id); }

    // One of the jobs that it has.
    Job& JobOf(int64_t id) { return Platform::Need(FirstWith(Jobs, &Job::MasterJobId, id)); }
    WeaponDeck& DeckOf(int64_t jobId) { return Platform::Need(FirstWith(Decks, &WeaponDeck::Job, jobId)); }
    const WeaponDeck& DeckOf(int64_t jobId) const {
        return Platform::Need(FirstWith(Decks, &WeaponDeck::Job, jobId));
    }
    const Job& CurrentJob() const { return Platform::Need(FindJob(JobId)); }

    bool IsInTutorial() const { return Tutorial != TutorialProgress::Completed; }
    bool HasCleared(const std::vector<int32_t>& questIds) const {
        for (const int32_t id : questIds) {
            if (Clears.Of(id) == 0) return false;
        }
        return true;
    }
};

// A history holds the last hundred.
template <class Receipt>
void Remember(std::vector<Receipt>& history, Receipt receipt) {
    history.insert(history.begin(), std::move(receipt));
    if (history.size() > 100) history.pop_back();
}

}
