/*
 * Reads the account of the character now playing from the servers' folder and turns it into one
 * line of text. ReadTheBooks works on a copy of the character: it brings the missions up to date,
 * reads from them how many slimes and dishes there were, and takes their yield out of coins,
 * ingredients, foods and experience. The small helpers above it write out the lists. Weapons are
 * given as a bare number of pieces, since which ones came is a matter of chance. The state of the
 * store comes from a file of its own.
 */
#include "tools/live/Books.h"

#include <algorithm>

#include "app/session/AccountAgent.h"
#include "platform/core/Format.h"
#include "platform/system/Folders.h"
#include "platform/system/KeptFile.h"
#include "server/Accounts.h"
#include "server/belongings/Character.h"
#include "server/belongings/Growth.h"
#include "server/quests/Missions.h"

namespace Scripts {

using namespace Platform;
using namespace Server;

namespace {

// A weapon that comes again makes the first one grow.
int64_t CountWeapons(const Character& character) {
    int64_t count = 0;
    for (const Weapon& weapon : character.Weapons) {
        const auto& row = Need(RowOf(Rows().WeaponTable, weapon.MasterWeaponId));
        // The growth is played again from level 1 with no points, one copy at a time, until it is
        // no longer behind the weapon; levels are compared first, then points. The first copy
        // counts too, so a weapon that took two steps counts as 3. A step must move forward, or
        // the loop would not end.
        int64_t level = 1, experience = 0;
        for (++count; std::pair(level, experience) < std::pair(weapon.Level, weapon.ExperiencePoint); ++count)
            Step(level, experience, row.ObtainedExperiencePoint, row.GrowthType);
    }
    return count;
}

// An entry brings its own leading space, so the formats below put none before a list, and an empty
// list leaves no trace. Id 3 with amount 2 becomes " 3×2". Amounts of zero are left out, so a
// thing used up reads like one never owned.
std::string Listed(const auto& records, auto id, auto amount) {
    std::string text;
    for (const auto& record : records) {
        if (record.*amount != 0) text += Format(" {0}×{1}", record.*id, record.*amount);
    }
    return text;
}

std::string Listed(const Tally& tally) {
    return Listed(tally.Entries, &Tally::Entry::Id, &Tally::Entry::Number);
}

// Unlike Listed it leaves nothing out: id 5 at level 2 with 40 points becomes " 5×2.40".
std::string Grown(const auto& records, auto id) {
    std::string text;
    for (const auto& record : records)
        text += Format(" {0}×{1}.{2}", record.*id, record.Level, record.ExperiencePoint);
    return text;
}

int64_t ExperienceOf(const Character& character) {
    int64_t sum = 0;
    for (const Job& job : character.Jobs) {
        const auto& levels = Need(RowOf(Rows().JobTable, job.MasterJobId)).jobLevelInformation;
        // The points of a job are counted from the start of its level, so that start is added: a
        // level that begins at 300, with 20 points more, gives 320.
        sum += levels.at(size_t(job.Level)).StartExperiencePoint + job.ExperiencePoint;
    }
    return sum;
}

// Missions count what is partly chance: how many slimes fall in a fight, and how many dishes turn out well.
// No round comes as far as they count.
constexpr int64_t TenSlimes = 101, FiveDishes = 2001;
int64_t CountOf(int64_t mission, const Character& character) {
    return Need(FirstWith(character.Missions, &ReleasedMission::Id, mission)).EventProgress.Progress;
}

// What slimes have left. Some of it they drop only now and then.
void TakeAway(int64_t slimes, const WorldPlan::Creature& slime, Character& character) {
    for (const Item& drop : slime.Drops) {
        // Counted as if no slime had failed to drop it: 7 slimes at 2 apiece make 14. The player
        // may hold less, so ingredients stop at zero.
        const int64_t most = slimes * drop.Amount;
        if (drop.Category == ItemCategory::GuildCoin) character.GuildCoins -= most;
        FoodMaterial* const held =
            FirstWith(character.FoodMaterials, &FoodMaterial::MasterFoodMaterialId, drop.Id);
        if (held) held->Amount = std::max<int64_t>(held->Amount - most, 0);
    }
}

// Its file is there from the first charge on, and holds what is still to be delivered.
const char* StateOfTheStore() {
    const auto purchases = *KeptFile::Read(Folders::Data() + "/store/purchases.json");
    return !purchases ? "unused" : *purchases == "[]" ? "settled" : "owing";
}

}

std::string ReadTheBooks() {
    Accounts accounts(Folders::Data() + "/servers/accounts");
    const int64_t id = App::AccountAgent::CurrentCharacterId();
    const Account& account = Need(accounts.OfCharacter(id));
    // A copy, so that the corrections below stay out of the account, from which wallet and orders
    // are read.
    Character kept = *account.Find(id);
    const auto orders = std::ranges::count_if(account.Link.Orders, &LinkAccount::Order::DeliveredAt);
    // As the game is told of them.
    UpdateMissions(kept);
    std::string missions;
    for (const ReleasedMission& it : kept.Missions) missions += Format(" {0} {1}", it.Id, NameOf(it.State));

    constexpr int64_t Slime = 1, Sandwich = 1;
    // The same number lowers the experience in the line below: 7 slimes worth 10 points turn 500
    // into 430.
    const int64_t slimes = CountOf(TenSlimes, kept);
    const auto& slime = Need(FirstWith(Plan().Creatures, &WorldPlan::Creature::Id, Slime));
    TakeAway(slimes, slime, kept);
    // With 12 sandwiches held and 8 dishes counted, 4 are told. At exactly zero Listed drops the
    // entry.
    Need(FirstWith(kept.Foods, &Food::MasterFoodId, Sandwich)).Amount -= CountOf(FiveDishes, kept);

    // A tap on the way may have met a bush.
    const bool hasGathered = std::ranges::any_of(
        kept.Tools, [](const GmclCollectTool& tool) { return tool.LastUsedAt.has_value(); });

    return Format("{0} of {1} characters; ", kept.Name, accounts.Characters().size()) +
           Format("tutorial {0}; clears{1}; missions{2}; ", NameOf(kept.Tutorial), Listed(kept.Clears),
                  missions) +
           Format("job {0}; experience {1}; cards{2}; ", kept.JobId, ExperienceOf(kept) - slimes * slime.Exp,
                  Listed(kept.Jobs, &Job::MasterJobId, &Job::LeadDeckSlotCount)) +
           Format("bonuses{0}; gifts {1}, received {2}; ", Listed(kept.BonusCounts), kept.Gifts.size(),
                  kept.GiftReceipts.size()) +
           Format("store {0}; orders {1}; ", StateOfTheStore(), orders) +
           Format("bought{0}; drawn{1}; ", Listed(kept.Purchases), Listed(kept.Draws)) +
           Format("gems {0}+{1}; coins {2}; ", account.Wallet.HardPoint, account.Wallet.SoftPoint,
                  kept.GuildCoins) +
           Format("weapons {0}; armour{1}; accessories{2}; recipes{3}; ", CountWeapons(kept),
                  Grown(kept.Armors, &Armor::MasterArmorId),
                  Grown(kept.Accessories, &Accessory::MasterAccessoryId),
                  Grown(kept.Recipes, &FoodRecipe::MasterFoodRecipeId)) +
           Format("tickets{0}; stones{1}; ", Listed(kept.Tickets, &Ticket::MasterTicketId, &Ticket::Amount),
                  Listed(kept.ExperienceMaterials, &ExperienceMaterial::MasterExperienceMaterialId,
                         &ExperienceMaterial::Amount)) +
           Format("foods{0}; {1}ingredients{2}", Listed(kept.Foods, &Food::MasterFoodId, &Food::Amount),
                  hasGathered ? "gathered " : "",
                  Listed(kept.FoodMaterials, &FoodMaterial::MasterFoodMaterialId, &FoodMaterial::Amount));
}

}
