#include "tools/live/Books.h"

#include <algorithm>

#include "app/session/AccountAgent.h"
#include "platform/core/Format.h"
#include "platform/system/Files.h"
#include "platform/system/Folders.h"
#include "server/Accounts.h"
#include "server/belongings/Character.h"
#include "server/belongings/Growth.h"

namespace Scripts {

using namespace Platform;
using namespace Server;

namespace {

// A weapon that comes again makes the first one grow.
int64_t CountWeapons(const Character& character) {
    int64_t count = 0;
    for (const Weapon& weapon : character.Weapons) {
        const auto& row = Need(RowOf(Rows().WeaponTable, weapon.MasterWeaponId));
        int64_t level = 1, experience = 0;
        for (++count; std::pair(level, experience) < std::pair(weapon.Level, weapon.ExperiencePoint); ++count)
            Step(level, experience, row.ObtainedExperiencePoint, row.GrowthType);
    }
    return count;
}

std::string Listed(const auto& records, auto id, auto amount) {
    std::string text;
    for (const auto& record : records) text += Format(" {0}×{1}", record.*id, record.*amount);
    return text;
}

std::string Listed(const Tally& tally) {
    return Listed(tally.Entries, &Tally::Entry::Id, &Tally::Entry::Number);
}

// Its file is there from the first charge on, and holds what is still to be delivered.
const char* StateOfTheStore() {
    const auto purchases = Files::ReadAll(Folders::Data() + "/store/purchases.json");
    return !purchases ? "unused" : *purchases == "[]" ? "settled" : "owing";
}

}

std::string ReadTheBooks() {
    Accounts accounts(Folders::Data() + "/servers/accounts");
    const int64_t id = App::AccountAgent::CurrentCharacterId();
    const Account& account = Need(accounts.OfCharacter(id));
    const Character& kept = *account.Find(id);
    const auto orders = std::ranges::count_if(account.Link.Orders, &LinkAccount::Order::DeliveredAt);
    return Format("{0} of {1} characters; ", kept.Name, accounts.Characters().size()) +
           Format("tutorial {0}; job {1}; clears{2}; ", NameOf(kept.Tutorial), kept.JobId,
                  Listed(kept.Clears)) +
           Format("bonuses{0}; gifts {1}; ", Listed(kept.BonusCounts), kept.Gifts.size()) +
           Format("store {0}; orders {1}; ", StateOfTheStore(), orders) +
           Format("bought{0}; drawn{1}; ", Listed(kept.Purchases), Listed(kept.Draws)) +
           Format("gems {0}+{1}; ", account.Wallet.HardPoint, account.Wallet.SoftPoint) +
           Format("weapons {0}; tickets{1}; foods{2}; stones{3}; ", CountWeapons(kept),
                  Listed(kept.Tickets, &Ticket::MasterTicketId, &Ticket::Amount),
                  Listed(kept.Foods, &Food::MasterFoodId, &Food::Amount),
                  Listed(kept.ExperienceMaterials, &ExperienceMaterial::MasterExperienceMaterialId,
                         &ExperienceMaterial::Amount)) +
           Format("coins {0}", kept.GuildCoins);
}

}
