/*
 * Builds a character with its starting jobs, items, decks, favourites, avatar sets, tools and
 * gifts, and can mark the tutorial as done. The order in AddCharacter matters: jobs and their
 * planned decks come first, then the items are granted, and only then are decks, sets and food
 * slots filled from what the character owns. SkipTutorial relies on the second job that was added
 * here.
 */
#include "server/belongings/NewCharacter.h"

#include "platform/core/Format.h"
#include "server/Accounts.h"
#include "server/Secrets.h"
#include "server/belongings/Decks.h"
#include "server/belongings/Grants.h"
#include "server/belongings/Looks.h"
#include "server/content/Menus.h"
#include "server/quests/Missions.h"

namespace Server {

namespace {

constexpr int64_t AvatarSetCount = 3, FavoriteCount = 5;

// The game looks for 13 characters; these are digits only, which any keyboard has.
std::string NewSearchCode() {
    // Digits come before letters in ASCII, so one comparison drops the letters; it relies on
    // Secret giving no signs below '0'. One secret may hold too few digits, so more are drawn
    // until there are 13, and any surplus is cut off.
    std::string code;
    while (code.size() < 13) {
        for (const char c : Secret()) {
            if (c <= '9') code += c;
        }
    }
    return code.substr(0, 13);
}

// All others are rewards.
void AddFirstJobs(Character& character) {
    character.JobId = Parameters().NoviceJobId();
    for (const int64_t id : {character.JobId, int64_t(Rows().TutorialParameterTable->FirstJobId())}) {
        AddJob(character, id);
        if (const WeaponDeck* planned = FirstWith(Plan().Starter.Decks, &WeaponDeck::Job, id))
            character.DeckOf(id) = *planned;
    }
}

}

Character& AddCharacter(Account& account, const Menus& menus, int64_t id, std::string name, Race race,
                        const CharacterShape& shape) {
    // The account holds it by shared pointer, so this reference stays good when further characters
    // are added.
    Character& character = *account.Characters.emplace_back(std::make_shared<Character>());
    character.Id = id;
    character.Name = std::move(name);
    character.SearchCode = NewSearchCode();
    AddFirstJobs(character);

    // A copy, because the default weapons are appended to it and the plan is shared by all new
    // characters.
    std::vector<Item> items = Plan().Starter.Items;
    for (const int32_t weapon : Rows().JobTable->defaultWeapons)
        items.push_back({ItemCategory::Weapon, weapon});
    Grants(account, character, menus).Grant(ObtainedReason::StarterSet, items);
    for (WeaponDeck& deck : character.Decks) FillDeck(character, deck);
    // Not the novice's: loading a favourite takes up its job, and nobody returns to that one.
    const WeaponDeck& first = character.DeckOf(Rows().TutorialParameterTable->FirstJobId());
    for (int64_t slot = 1; slot <= FavoriteCount; ++slot)
        character.Favorites.push_back({Platform::Format("デッキ{0}", slot), first});

    // Each set starts with all the armor just granted. This goes past CanWear, so starter items
    // with two armors for one slot would make sets that CanWear refuses.
    AvatarSet set;
    SetBody(set, race, shape);
    for (const Armor& armor : character.Armors) set.MasterArmorIds.push_back(armor.MasterArmorId);
    while (++set.SetNumber <= AvatarSetCount) character.AvatarSets.push_back(set);

    // Stops at the shorter of the two: with five foods and three slots, the first three foods are
    // set.
    for (size_t i = 0; i < character.Foods.size() && i < character.FoodSlots.size(); ++i)
        character.FoodSlots[i] = character.Foods[i].MasterFoodId;
    for (const auto& tool : Rows().ExcelCollectToolTable->items)
        character.Tools.push_back({.MasterCollectToolId = tool.ID, .Durability = tool.Durability});
    for (const Item& item : menus.Welcome.Items) character.Gifts.push_back({menus.Welcome.Message, item});
    BeginMissions(character);
    return character;
}

void SkipTutorial(Character& character) {
    const Data::TutorialParameterTable& tutorial = *Rows().TutorialParameterTable;
    character.Tutorial = TutorialProgress::Completed;
    // AddFirstJobs has already given this job and its deck, so the switch needs nothing more.
    character.JobId = tutorial.FirstJobId();
    character.Clears[tutorial.TutorialStage1MasterQuestId()] = 1;
    character.Clears[tutorial.TutorialStage2MasterQuestId()] = 1;
}

}
