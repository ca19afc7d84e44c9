/*
 * Writes what the player has as lines of text twice, once from the answers of the game's mediators
 * and once from the account, character and rooms of the servers, and reports the lines that only
 * one side has. Both sides go through the same helpers, and a fact counts as equal only if its
 * kind, id and values give the same text in the same order. So a change to a line on one side
 * needs the same change on the other. The game is asked first, because the list of rooms on the
 * servers' side depends on what the game said.
 */
#include "tests/whole/Ledger.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <set>

#include "app/session/AccountAgent.h"
#include "data/masterdata/AllTables.h"
#include "data/masterdata/MasterDataTable.h"
#include "platform/core/Format.h"
#include "platform/scene/Scene.h"
#include "platform/scene/Search.h"
#include "server/Servers.h"
#include "server/belongings/Character.h"
#include "server/people/Rooms.h"
#include "server/quests/Board.h"
#include "server/quests/Missions.h"
#include "tests/Fixtures.h"
#include "world/ecs/components/JobInfo.h"
#include "world/ecs/components/MissionRecord.h"
#include "world/ecs/components/RelicInfo.h"
#include "world/ecs/components/WeaponDeckInfo.h"
#include "world/ecs/contexts/FieldContext.h"
#include "world/ecs/core/Composition.h"
#include "world/ecs/entities/holdings/WeaponHoldings.h"
#include "world/mediators/currency/PlayerCurrencyBagMediator.h"
#include "world/mediators/equipment/FavoriteDeckWindowMediator.h"
#include "world/mediators/equipment/JobWindowMediator.h"
#include "world/mediators/equipment/PlayerAvatarBagMediator.h"
#include "world/mediators/equipment/PlayerRelicBagMediator.h"
#include "world/mediators/equipment/PlayerWeaponBagMediator.h"
#include "world/mediators/food/FoodOperationMediator.h"
#include "world/mediators/quests/MissionViewMediator.h"
#include "world/mediators/quests/QuestInformationMediator.h"
#include "world/mediators/social/FollowingCharacterMediator.h"
#include "world/mediators/social/GroupCacheMediator.h"
#include "world/mediators/social/NgCharacterMediator.h"
#include "world/mediators/social/PartyCacheMediator.h"
#include "world/mediators/talk/DirectTalkRoomCacheMediator.h"

using namespace Platform;
using Fixtures::AnswerTo;
using Types::ItemCategory;

namespace {

using Lines = std::set<std::string>;

// For the id of a currency that has none.
constexpr int32_t None = -1;

// Registers in its constructor, so a mediator can be a const local that is ready for requests from
// the line that declares it.
template <class M>
struct Registered : World::Receiver<M> {
    Registered() { this->Register(); }
};

// Empty slots at the end say nothing.
std::string Cards(int64_t main, std::vector<int64_t> lead, std::vector<int64_t> sub) {
    // Main 5, lead {7, 0, 8, 0} and no sub cards give "5 | 7 0 8 |". The gap between 7 and 8
    // stays, because a card in another slot is a difference. The slots come by value, so trimming
    // them leaves the caller's deck alone.
    std::string text = std::to_string(main);
    for (std::vector<int64_t>* slots : {&lead, &sub}) {
        while (!slots->empty() && slots->back() == 0) slots->pop_back();
        // The bar comes even before an empty row, so a lead card can't read like a sub card.
        text += " |";
        for (const int64_t id : *slots) text += " " + std::to_string(id);
    }
    return text;
}

// A slot without a weapon becomes 0, the number that Cards trims from the end of a row.
int64_t IdOf(const std::shared_ptr<World::WeaponInfo>& weapon) {
    return weapon ? weapon->MasterWeaponId() : 0;
}
// Keeps order and gaps: one id for each slot.
std::vector<int64_t> IdsOf(const World::WeaponSlots& weapons) {
    std::vector<int64_t> ids;
    std::ranges::transform(weapons, std::back_inserter(ids), IdOf);
    return ids;
}

// Joins kind, id and values with blanks: a weapon 41 of level 3 with 120 points becomes "Weapon 41
// 3 120". Without values the line ends after the id.
void Add(Lines& lines, const char* kind, int64_t id, const auto&... values) {
    std::string line = Format("{0} {1}", kind, id);
    ((line += Format(" {0}", values)), ...);
    // A set, so a fact that several answers tell still stands there once, and the order of asking
    // doesn't matter.
    lines.insert(line);
}

// The game lists them without the closed ones.
template <class F>
void ForEachMissionGroup(Types::MissionKind kind, F f) {
    // Both sides walk the groups through here, so neither can name a closed group that the other
    // leaves out.
    for (const auto& row : Data::Master().MissionGroupTable->items)
        if (row.MissionKind == kind && !row.CloseFlag) f(row.ID);
}

// Needs the finished lines of the game, since an empty room for two counts only if the game named
// it. If room 12 is such a room and the player is in it, "In 12" is added just when the game has
// that line too, and no difference comes of it.
void AddCirclesOf(int64_t characterId, const Server::Rooms& rooms, const Lines& game, Lines& lines) {
    for (const Server::Room& room : rooms.All()) {
        // The game may pass over a room for two in which nothing has been said yet.
        const bool isKnown = room.Category != Server::ChatCategory::Direct || !room.Posts.empty() ||
                             game.contains(Format("In {0}", room.Id));
        if (isKnown && Server::Contains(room.Members, characterId)) Add(lines, "In", room.Id);
        // Not bound to isKnown: an invitation to a silent room must still show in the game.
        if (room.InvitationOf(characterId)) Add(lines, "Invited to", room.Id);
    }
}

// The kinds and the order of values here must match those in KnownToGame letter by letter. The
// character's missions should be brought up to date before the call, as CompareWithServers does.
Lines KnownToServers(const Server::Account& account, const Server::Character& character) {
    Lines lines;
    // Nothing held gives no line on either side, so an entry with amount 0 equals a missing one.
    const auto addAmount = [&](const char* kind, int64_t id, int64_t amount) {
        if (amount > 0) Add(lines, kind, id, amount);
    };
    // Takes whatever has a Level and an ExperiencePoint, in this order.
    const auto addGrown = [&](const char* kind, int64_t id, const auto& it) {
        Add(lines, kind, id, it.Level, it.ExperiencePoint);
    };
    // The game is asked for one amount, so both parts of the wallet are added up: 10 and 5 give
    // "RozizIvuvo -1 15". The kinds of currencies, tickets and experience materials are plain text
    // here but come from NameOf in the game's lines, so the two have to spell them alike.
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
    for (const auto& it : character.Jobs)
        Add(lines, "Job", it.MasterJobId, it.Level, it.ExperiencePoint, it.LeadDeckSlotCount,
            it.SubDeckSlotCount);
    // The lines count favourites from 1, as DeckSlotNumber does on the game's side: index 0
    // becomes "Favourite 1". Moving an entry within the vector therefore shows as a difference.
    for (size_t i = 0; i < character.Favorites.size(); ++i) {
        const auto& [name, deck] = character.Favorites[i];
        Add(lines, "Favourite", int64_t(i) + 1, name, deck.Job, Cards(deck.Main, deck.Lead, deck.Sub));
    }
    for (const auto& it : character.Decks) Add(lines, "Deck", it.Job, Cards(it.Main, it.Lead, it.Sub));
    Add(lines, "Job now", character.JobId);
    Add(lines, "Outfit now", character.AvatarSetNumber);
    for (const int64_t id : character.Follows) Add(lines, "Follows", id);
    for (const int64_t id : character.Blocks) Add(lines, "Blocks", id);
    // Quests of a group outside ExcelQuestGroupTable are passed over, because the game is asked
    // for records only by the groups of that table.
    for (const Server::QuestRow& quest : Data::Master().QuestTable->items) {
        if (!Data::Master().ExcelQuestGroupTable->Find(quest.QuestGroupId)) continue;
        // The clears may be kept under another row than the quest's own. The line still carries
        // the quest's id, and only the count is read from the played row; without such a row the
        // quest's own id serves for both.
        const auto* const played = Server::PlayedRow(character, quest);
        addAmount("Cleared", quest.ID, character.Clears.Of(played ? played->ID : quest.ID));
    }
    // Counts for each group the missions that are at Achieved or a later state. Two of those and
    // one earlier mission in group 3 make "Missions 3 2".
    std::map<int32_t, int64_t> clears;
    for (const auto& it : character.Missions) {
        const auto& row = Data::Master().MissionTable->FindOrDefault(int32_t(it.MasterMissionId));
        // The comparison adds 1 or 0, so this relies on the order of the values in MissionState.
        clears[row.MissionGroupId] += it.State >= Types::MissionState::Achieved;
        // A mission whose reward was taken gets no line of its own, but it has already been
        // counted for its group above.
        if (it.State != Types::MissionState::RewardReceived)
            Add(lines, "Mission", it.Id, it.State, it.EventProgress.Progress);
    }
    // Has to come after the loop over the missions, when the counts are complete. An open group
    // without a counted mission still gets a line, with 0, and the game must name that 0 too.
    for (const auto kind : {Types::MissionKind::Field, Types::MissionKind::Event})
        ForEachMissionGroup(kind, [&](int32_t id) { Add(lines, "Missions", id, clears[id]); });
    return lines;
}

// The servers strike with a weapon as it is; so a card must show it.
void AddOldCards(const std::vector<std::shared_ptr<World::WeaponInfo>>& weapons, Lines& lines) {
    // Looks through the deck in play, if there is one: hand, stock and main weapon. Without the
    // node there is nothing to compare and no line is added.
    const auto* const node = Need(Platform::Find<World::FieldContext>())
                                 .GetComposition()
                                 .NodesDB()
                                 .TryGetSingletonNode<World::ActiveWeaponDeckNode>();
    if (!node) return;
    // A copy, so that adding the stock and the main weapon doesn't change the hand in play.
    std::vector<World::IActiveWeaponDeckComponent::Card> cards = node->ActiveDeck->Hand;
    cards.insert(cards.end(), node->ActiveDeck->Stock.begin(), node->ActiveDeck->Stock.end());
    cards.push_back(node->ActiveDeck->MainWeapon);
    for (const auto& card : cards) {
        // An empty card is looked up as id 0. The card itself is read only after a weapon was
        // found, so this counts on no weapon in the bag having the id 0.
        const auto weapon = std::ranges::find(weapons, card ? card->MasterWeaponId : 0, IdOf);
        // Only a card that differs from its weapon is written. The servers' side has no lines of
        // this kind, so each one is reported as known only to the game. A card of level 4 for
        // weapon 41, which the bag holds at level 5, gives "Card of the level 4 41".
        if (weapon != weapons.end() && (*weapon)->Level() != card->Level)
            Add(lines, "Card of the level", card->Level, card->MasterWeaponId);
    }
}

// Asks one mediator after the other. A request without an answer adds nothing, so what the servers
// keep of that sort then turns up as known only to them, rather than passing unseen.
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
    const Registered<World::FavoriteDeckWindowMediator> favorites;
    const Registered<World::GroupCacheMediator> groups;
    const Registered<World::PartyCacheMediator> parties;
    const Registered<World::DirectTalkRoomCacheMediator> letters;

    Lines lines;
    const auto addAmount = [&](const char* kind, int64_t id, int64_t amount) {
        if (amount > 0) Add(lines, kind, id, amount);
    };
    // Currencies are asked for one by one, with None where the category has no ids.
    const auto addHeld = [&](ItemCategory category, int32_t id) {
        if (auto held = AnswerTo(currencies->RequestPlayerCurrencyItem, category, id))
            addAmount(NameOf(category).c_str(), id, held.Value<0>());
    };
    addHeld(ItemCategory::RozizIvuvo, None);
    addHeld(ItemCategory::GuildCoin, None);
    // The ids come from the master tables, so a ticket that the servers keep under an id outside
    // the table is never asked for and shows as a difference.
    for (const auto& row : Data::Master().TicketTable->items) addHeld(ItemCategory::Ticket, row.ID);
    for (const auto& row : Data::Master().ExperienceMaterialTable->items)
        addHeld(ItemCategory::ExperienceMaterial, row.ID);

    if (const auto bag = AnswerTo(weapons->RequestPlayerWeaponBag)) {
        for (const auto& it : *bag)
            Add(lines, "Weapon", it->MasterWeaponId(), it->Level(), it->ExperiencePoint());
        // Uses the levels of the bag just received, so the cards are measured against what the
        // game itself shows.
        AddOldCards(*bag, lines);
    }
    if (const auto bags = AnswerTo(clothes->RequestPlayerAvatarBag)) {
        const auto& [outfit, outfits, weapon, armors, accessories] = *bags;
        Add(lines, "Outfit now", outfit);
        for (const auto& it : armors) Add(lines, "Armor", it.MasterArmorId, it.Level, it.ExperiencePoint);
        for (const auto& it : accessories)
            Add(lines, "Accessory", it.MasterAccessoryId, it.Level, it.ExperiencePoint);
    }
    // Relics and the accessories of the avatar bag share one kind, since the servers keep both in
    // one list. One that is in both answers with the same values counts once.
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
            Add(lines, "Job", it->MasterJobId, it->Level, it->ExperiencePoint, it->LeadDeckSlotCount,
                it->SubDeckSlotCount);
            // A job without DeckInfo gets no "Deck" line, so the servers may not keep a deck for
            // it either.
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
    // The answers below may name the same mission; equal lines fall together, but a different
    // state or progress in one of them leaves an extra line.
    const auto addMissions = [&](const auto& list) {
        for (const auto& it : list) Add(lines, "Mission", it->Id, it->State, it->Progress);
    };
    if (auto list = AnswerTo(missions->RequestPlayerMissionRecords, true)) addMissions(list.Value<0>());
    // Pairs each kind with its own request, so both kinds run through the same code. These are the
    // two kinds for which the servers' side counts groups.
    for (const auto& [kind, ask] :
         {std::pair(Types::MissionKind::Field, &missions->RequestFieldMissionRecords),
          {Types::MissionKind::Event, &missions->RequestEventMissionRecords}})
        ForEachMissionGroup(kind, [&, &ask = ask](int32_t id) {
            // The return leaves only the lambda, so a group without an answer doesn't keep the
            // next ones from being asked.
            auto list = AnswerTo(*ask, id);
            if (!list) return;
            addMissions(list.template Value<0>());
            // The count comes from the group's record. If the answer has no record, the line is
            // missing here, while the servers' side writes one for every open group.
            if (const auto& group = list.template Value<1>()) Add(lines, "Missions", id, group->ClearCount);
        });

    if (auto list = AnswerTo(favorites->RequestPlayerFavoriteDeckList))
        for (const auto& it : list.Value<1>())
            Add(lines, "Favourite", it->DeckSlotNumber, it->DeckName, it->MasterJobId,
                Cards(IdOf(it->MainWeapon), IdsOf(it->LeadWeapons), IdsOf(it->SubWeapons)));
    // Groups, the party and rooms for two all become "In", because the servers keep them together
    // as rooms.
    if (const auto list = AnswerTo(groups->RequestGroupList))
        for (const auto& it : *list) Add(lines, "In", it.Id);
    // An answer may also hold no party, so both the answer and what it points to are tested.
    if (const auto party = AnswerTo(parties->RequestPartyMyAffiliation); party && *party)
        Add(lines, "In", (*party)->Id);
    if (const auto list = AnswerTo(letters->RequestDirectTalkList))
        for (const auto& it : *list) Add(lines, "In", it.Id);
    if (const auto list = AnswerTo(groups->RequestGroupInvitationList))
        for (const auto& it : *list) Add(lines, "Invited to", it.Id);
    if (auto list = AnswerTo(parties->RequestPartyInvitationList, false))
        for (const auto& it : list.Value<0>()) Add(lines, "Invited to", it.PartyGroup.Id);
    return lines;
}

}

std::string CompareWithServers(Server::Servers& servers) {
    const int64_t id = App::AccountAgent::CurrentCharacterId();
    // Has to be complete before AddCirclesOf looks into it.
    const Lines game = KnownToGame();
    // Held as a local object, so the update of the missions below works on this one and comparing
    // leaves the servers' own character as it was.
    Server::Character character = servers.Stage.Of(id);
    // They answer with what this finds, and save it with the next change.
    Server::UpdateMissions(character);
    Lines kept = KnownToServers(Need(servers.Accounts.OfCharacter(id)), character);
    AddCirclesOf(id, servers.Rooms, game, kept);
    Lines onlyGame, onlyKept;
    // Needs both ranges in the same order, which std::set gives. A value that differs shows up
    // from both sides: level 3 in the game and 4 on the servers gives one line here and one in the
    // other direction.
    std::ranges::set_difference(game, kept, std::inserter(onlyGame, onlyGame.end()));
    std::ranges::set_difference(kept, game, std::inserter(onlyKept, onlyKept.end()));
    std::string text;
    for (const std::string& line : onlyGame) text += "Only the game: " + line + "\n";
    // The tutorial's world knows only a part of it.
    if (Platform::ActiveScene()->Name() == "Tutorial") return text;
    for (const std::string& line : onlyKept) text += "Only the servers: " + line + "\n";
    return text;
}
