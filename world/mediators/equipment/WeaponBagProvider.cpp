/*
 * Fetches weapon lists over HTTP and turns server notifications into the weapon events. A grant is
 * used twice: its weapons are relayed to the mediator, and the same sets are reported to the ad
 * SDK. The main deck notification supplies the weapons that the player carries.
 */
#include "app/session/analytics/AdSdk.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Weapons.h"
#include "network/http/HoldingsEndpoints.h"
#include "network/tcp/CharactersFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/equipment/WeaponBagMediator.h"

namespace World {

namespace {

using namespace Data;
using namespace Network;
using namespace Types;

void OnReceiveWeaponBagRequest(int64_t characterId, WeaponBagResponse success, FailedResponse failed) {
    constexpr int32_t priority = 1;
    CharacterWeaponListRequest({characterId}, priority)
        .Send([=](const CharacterWeaponListResponse& response) {
            if (Succeeded(response, failed, "CharacterWeaponListRequest Failed : {0}"))
                success(OrEmpty(response.Data->Weapons));
        });
}

// A weapon with a before value was already held, so its old and new levels are reported, even if
// they are equal. One without is reported as a new item by rarity. Class and rarity come from
// master data, so a weapon without a row is skipped.
void ReportMilestones(const ObtainedItemSet& set) {
    for (const ObtainedWeapon& obtained : set.ObtainedWeapons) {
        const Weapon& after = obtained.AfterWeapon;
        const auto* row = Master().WeaponTable->Find(int32_t(after.MasterWeaponId));
        if (!row) continue;
        if (obtained.BeforeWeapon) {
            App::AdSdk::SendWeaponLevelAchievedEvent(int32_t(row->WeaponClass), obtained.BeforeWeapon->Level,
                                                     after.Level, after.MasterWeaponId);
        } else {
            App::AdSdk::SendRarityItemGetEvent(int32_t(row->Rarity), after.MasterWeaponId);
        }
    }
}

struct WeaponBagProvider : Provider {
    explicit WeaponBagProvider(WeaponBagMediator& mediator) {
        mediator.RequestWeaponBag = OnReceiveWeaponBagRequest;
        Keep(RelayObtained(&ObtainedItemSet::ObtainedWeapons, mediator.NotifyPlayerGetNewWeapons));
        Keep(OnObtainedSet(ReportMilestones));
        Keep(GameServer::Instance().CharacterProtocol().OnMainDeckNotification.Add(
            [&](const JobWithDeck& carried, const GmclActiveDeck&) {
                const Deck& deck = carried.Deck;
                // Copied, because the deck is const and the three groups are joined into one list:
                // main, lead, then sub weapons. Duplicates are not removed, and the groups cannot
                // be told apart afterwards.
                std::vector<Weapon> weapons = deck.MainWeapons;
                weapons.insert(weapons.end(), deck.LeadWeapons.begin(), deck.LeadWeapons.end());
                weapons.insert(weapons.end(), deck.SubWeapons.begin(), deck.SubWeapons.end());
                mediator.NotifyPlayerSyncWeaponBag.Raise(weapons);
            }));
    }
};
PROVIDER(WeaponBagProvider, WeaponBagMediator);

}

}
