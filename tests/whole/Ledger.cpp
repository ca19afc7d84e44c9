#include "tests/whole/Ledger.h"

#include <algorithm>
#include <iterator>
#include <set>

#include "app/session/AccountAgent.h"
#include "data/masterdata/AllTables.h"
#include "data/masterdata/MasterDataTable.h"
#include "platform/core/Format.h"
#include "platform/scene/Scene.h"
#include "server/Servers.h"
#include "server/belongings/Character.h"
#include "tests/Fixtures.h"
#include "world/ecs/components/JobInfo.h"
#include "world/ecs/components/MissionRecord.h"
#include "world/ecs/components/RelicInfo.h"
#include "world/ecs/components/WeaponDeckInfo.h"
#include "world/mediators/currency/PlayerCurrencyBagMediator.h"
#include "world/mediators/equipment/JobWindowMediator.h"
#include "world/mediators/equipment/PlayerAvatarBagMediator.h"
#include "world/mediators/equipment/PlayerRelicBagMediator.h"
#include "world/mediators/equipment/PlayerWeaponBagMediator.h"
#include "world/mediators/food/FoodOperationMediator.h"
#include "world/mediators/quests/MissionViewMediator.h"
#include "world/mediators/quests/QuestInformationMediator.h"
#include "world/mediators/social/FollowingCharacterMediator.h"
#include "world/mediators/social/NgCharacterMediator.h"

using namespace Platform;
using Fixtures::AnswerTo;
using Types::ItemCategory;

namespace {

using Lines = std::set<std::string>;

// For the id of a currency that has none.
constexpr int32_t None = -1;

template <class M>
struct Registered : World::Receiver<M> {
    Registered() { this->Register(); }
};

// Empty slots at the end say nothing.
std::string Cards(int64_t main, std::vector<int64_t> lead, std::vector<int64_t> sub) {
    std::string text = std::to_string(main);
    for (std::vector<int64_t>* slots : {&lead, &sub}) {
        while (!slots->empty() && slots->back() == 0) slots->pop_back();
        text += " |";
        for (const int64_t id : *slots) text += " " + std::to_string(id);
    }
    return text;
}

int64_t IdOf(const std::shared_ptr<World::WeaponInfo>& weapon) {
    return weapon ? weapon->MasterWeaponId() : 0;
}
std::vector<int64_t> IdsOf(const World::WeaponSlots& weapons) {
    std::vector<int64_t> ids;
    std::ranges::transform(weapons, std::back_inserter(ids), IdOf);
    return ids;
}

void Add(Lines& lines, const char* kind, int64_t id, const auto&... values) {
    std::string line = Format("{0} {1}", kind, id);
    ((line += Format(" {0}", values)), ...);
    lines.insert(line);
}

Lines KnownToServers(const Server::Account& account, const Server::Character& character) {
    Lines lines;
    const auto addAmount = [&](const char* kind, int64_t id, int64_t amount) {
        if (amount > 0) Add(lines, kind, id, amount);
    };
    const auto addGrown = [&](const char* kind, int64_t id, const auto& it) {
        Add(lines, kind, id, it.Level, it.ExperiencePoint);
    };
    addAmount("RozizIvuvo", None, account.Wallet.HardPoint + account.Wallet.SoftPoint);
    addAmount("GuildCoin", None, character.GuildCoins);
    for (const auto& it : character.Tickets) addAmount("Ticket", it.MasterTicketId, it.Amount);
    for (const auto& it : character.ExperienceMaterials)
        addAmount("ExperienceMaterial", it.MasterExperienceMaterialId, it.Amount);
    for (const auto& it : character.Foods) addAmount("Food", it.MasterFoodId, it.Amount);
    for (const auto& it : character.FoodMaterials)
        addAmount("FoodMaterial", it.MasterFoodMaterialId, it.Amount);
    for (const auto& it : character.Weapons) addGrown("Weapon", it.MasterWeaponId, it);
    for (const auto& it : character.Armors) addGrown("Armor", it.MasterArmorId, it);
    for (const auto& it : character.Accessories) addGrown("Accessory", it.MasterAccessoryId, it);
    for (const auto& it : character.Recipes) addGrown("Recipe", it.MasterFoodRecipeId, it);
    for (const auto& it : character.Jobs) addGrown("Job", it.MasterJobId, it);
    for (const auto& it : character.Decks) Add(lines, "Deck", it.Job, Cards(it.Main, it.Lead, it.Sub));
    Add(lines, "Job now", character.JobId);
    Add(lines, "Outfit now", character.AvatarSetNumber);
    for (const int64_t id : character.Follows) Add(lines, "Follows", id);
    for (const int64_t id : character.Blocks) Add(lines, "Blocks", id);
    for (const auto& it : character.Clears.Entries) addAmount("Cleared", it.Id, it.Number);
    for (const auto& it : character.Missions) {
        const auto& row = Data::Master().MissionTable->FindOrDefault(int32_t(it.MasterMissionId));
        if (row.MissionKind == Types::MissionKind::Player && it.State != Types::MissionState::RewardReceived)
            Add(lines, "Mission", it.Id, it.State, it.EventProgress.Progress);
    }
    return lines;
}

Lines KnownToGame() {
    const Registered<World::PlayerCurrencyBagMediator> currencies;
    const Registered<World::PlayerWeaponBagMediator> weapons;
    const Registered<World::PlayerAvatarBagMediator> clothes;
    const Registered<World::PlayerRelicBagMediator> relics;
    const Registered<World::FoodOperationMediator> pantry;
    const Registered<World::JobWindowMediator> jobs;
    const Registered<World::FollowingCharacterMediator> following;
    const Registered<World::NgCharacterMediator> blocking;
    const Registered<World::QuestInformationMediator> quests;
    const Registered<World::MissionViewMediator> missions;

    Lines lines;
    const auto addAmount = [&](const char* kind, int64_t id, int64_t amount) {
        if (amount > 0) Add(lines, kind, id, amount);
    };
    const auto addHeld = [&](ItemCategory category, int32_t id) {
        if (auto held = AnswerTo(currencies->RequestPlayerCurrencyItem, category, id))
            addAmount(NameOf(category).c_str(), id, held.Value<0>());
    };
    addHeld(ItemCategory::RozizIvuvo, None);
    addHeld(ItemCategory::GuildCoin, None);
    for (const auto& row : Data::Master().TicketTable->items) addHeld(ItemCategory::Ticket, row.ID);
    for (const auto& row : Data::Master().ExperienceMaterialTable->items)
        addHeld(ItemCategory::ExperienceMaterial, row.ID);

    if (const auto bag = AnswerTo(weapons->RequestPlayerWeaponBag))
        for (const auto& it : *bag)
            Add(lines, "Weapon", it->MasterWeaponId(), it->Level(), it->ExperiencePoint());
    if (const auto bags = AnswerTo(clothes->RequestPlayerAvatarBag)) {
        const auto& [outfit, outfits, weapon, armors, accessories] = *bags;
        Add(lines, "Outfit now", outfit);
        for (const auto& it : armors) Add(lines, "Armor", it.MasterArmorId, it.Level, it.ExperiencePoint);
        for (const auto& it : accessories)
            Add(lines, "Accessory", it.MasterAccessoryId, it.Level, it.ExperiencePoint);
    }
    if (const auto bag = AnswerTo(relics->RequestPlayerRelicBag))
        for (const auto& it : *bag) Add(lines, "Accessory", it->Id(), it->Level(), it->ExperiencePoint());
    if (const auto bags = AnswerTo(pantry->RequestFoodOperationInformation)) {
        const auto& [foods, materials, recipes] = *bags;
        for (const auto& it : foods) addAmount("Food", it.MasterFoodId, it.Amount);
        for (const auto& it : materials) addAmount("FoodMaterial", it.MasterFoodMaterialId, it.Amount);
        for (const auto& it : recipes)
            Add(lines, "Recipe", it.MasterFoodRecipeId, it.Level, it.ExperiencePoint);
    }
    if (const auto answer = AnswerTo(jobs->RequestPlayerJobInformation)) {
        const auto& [current, all, limit] = *answer;
        Add(lines, "Job now", current);
        for (const auto& it : all) {
            Add(lines, "Job", it->MasterJobId, it->Level, it->ExperiencePoint);
            if (it->DeckInfo)
                Add(lines, "Deck", it->MasterJobId,
                    Cards(IdOf(it->MainWeapon()), IdsOf(it->LeadWeapons()), IdsOf(it->SubWeapons())));
        }
    }
    if (auto list = AnswerTo(following->RequestFollowingList))
        for (const auto& it : list.Value<0>()) Add(lines, "Follows", it.CharacterId);
    if (const auto list = AnswerTo(blocking->RequestNgCharacterList))
        for (const int64_t id : *list) Add(lines, "Blocks", id);
    for (const auto& group : Data::Master().ExcelQuestGroupTable->items) {
        if (const auto records = AnswerTo(quests->RequestQuestRecords, group.ID))
            for (const auto& it : *records) addAmount("Cleared", it.MasterQuestId, it.ClearCount);
    }
    if (auto list = AnswerTo(missions->RequestPlayerMissionRecords, true))
        for (const auto& it : list.Value<0>()) Add(lines, "Mission", it->Id, it->State, it->Progress);
    return lines;
}

}

std::string CompareWithServers(Server::Servers& servers) {
    const int64_t id = App::AccountAgent::CurrentCharacterId();
    const Lines game = KnownToGame();
    const Lines kept = KnownToServers(Need(servers.Accounts.OfCharacter(id)), servers.Stage.Of(id));
    Lines onlyGame, onlyKept;
    std::ranges::set_difference(game, kept, std::inserter(onlyGame, onlyGame.end()));
    std::ranges::set_difference(kept, game, std::inserter(onlyKept, onlyKept.end()));
    std::string text;
    for (const std::string& line : onlyGame) text += "Only the game: " + line + "\n";
    // The tutorial's world knows only a part of it.
    if (Platform::ActiveScene()->Name() == "Tutorial") return text;
    for (const std::string& line : onlyKept) text += "Only the servers: " + line + "\n";
    return text;
}
