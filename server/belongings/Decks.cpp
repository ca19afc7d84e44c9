/*
 * Keeps the deck of each job, changes jobs, stores and loads favourite decks, and spends materials
 * to raise weapons. Requests are checked first, changed within hero.Change, answered from the
 * character's own records, and followed after the answer by Refresh or TellJobChange, which tell
 * the new state. IsAllowed judges a deck that was asked for, while FillDeck completes one that has
 * empty slots. Both count copies over the whole deck and rely on each job having a deck, which
 * AddJob sees to.
 */
#include "server/belongings/Decks.h"

#include <algorithm>
#include <tuple>

#include "network/http/HoldingsEndpoints.h"
#include "network/tcp/BattleFamilies.h"
#include "network/tcp/CharactersFamilies.h"
#include "server/Subjects.h"
#include "server/battle/Hand.h"
#include "server/belongings/Grants.h"
#include "server/belongings/Growth.h"
#include "server/belongings/Looks.h"
#include "server/belongings/Status.h"
#include "server/field/Hero.h"
#include "server/people/Words.h"

// Jobs, their decks, the favourite ones, and building weapons up.
namespace Server {

using namespace Network;
using Platform::Need;

namespace {

constexpr int LongestDeckName = 8;

const Data::WeaponTable::Weapon& RowOfWeapon(int64_t id) { return Need(RowOf(Rows().WeaponTable, id)); }

// Counts over main, lead and sub together: a weapon that is the main one and also lies in one sub
// slot has 2 copies.
int64_t CopiesIn(const WeaponDeck& deck, int64_t weaponId) {
    return (deck.Main == weaponId) + std::ranges::count(deck.Lead, weaponId) +
           std::ranges::count(deck.Sub, weaponId);
}

// The limit is looked up for exactly this level; a level without an entry allows one copy.
int64_t MostCopies(const Weapon& weapon) {
    const auto* limit = FirstWith(RowOfWeapon(weapon.MasterWeaponId).WeaponDuplicateLimits,
                                  &Data::WeaponTable::WeaponDuplicateLimit::Level, weapon.Level);
    return limit ? limit->DuplicateLimit : 1;
}

// A weapon whose regulation is neither Main nor Sub passes both this and FitsCard.
bool FitsMain(const Character& character, int64_t jobId, int64_t weaponId) {
    const auto& row = RowOfWeapon(weaponId);
    return row.SlotRegulation != WeaponSlotRegulation::Sub && MayHold(character, jobId, row.WeaponClass);
}

bool FitsCard(int64_t weaponId) { return RowOfWeapon(weaponId).SlotRegulation != WeaponSlotRegulation::Main; }

// The ids must be of weapons that the character has. Repeated ids give repeated records, in the
// same order.
std::vector<Weapon> WeaponsOf(const Character& character, const Ids& ids) {
    std::vector<Weapon> weapons;
    for (const int64_t id : ids) weapons.push_back(Need(character.FindWeapon(id)));
    return weapons;
}

Ids IdsOf(const std::vector<Weapon>& weapons) {
    Ids ids;
    for (const Weapon& weapon : weapons) ids.push_back(weapon.MasterWeaponId);
    return ids;
}

// Slots count from 1. Null for a slot outside the list, which callers take as a refusal.
Character::Favorite* FavoriteAt(Character& character, int64_t slot) {
    return slot >= 1 && slot <= std::ssize(character.Favorites) ? &character.Favorites[size_t(slot - 1)]
                                                                : nullptr;
}

void AnswerLists(Api& api) {
    api.Answer<CharacterJobList>([](Character& character, const auto&, auto& answer) {
        for (const Job& job : character.Jobs) {
            const int64_t id = job.MasterJobId;
            // Worked out for each job with the main weapon of its own deck, not only for the
            // current job.
            const CharacterStatus status = StatusOf(character, id, character.DeckOf(id).Main);
            answer.JobsWithDeck->push_back(JobRecord(character, id));
            answer.AvatarPassives->push_back({id, AvatarPassivesOf(character, id)});
            answer.JobStatuses->push_back({id, status.CollectionBonus, status.Limit});
        }
    });
    api.Answer<CharacterAvatarPassiveGet>([](Character& character, const auto&, auto& answer) {
        answer.AvatarPassive =
            Present(AvatarPassive{character.JobId, AvatarPassivesOf(character, character.JobId)});
    });
    api.Answer<CharacterFavoriteDeckList>([](Character& character, const auto&, auto& answer) {
        // Numbered from 1, as FavoriteAt expects them back.
        int64_t slot = 0;
        for (const Character::Favorite& favorite : character.Favorites) {
            const Deck deck = DeckRecord(character, favorite.Deck);
            answer.FavoriteDecks->push_back({favorite.Name, ++slot, deck.MasterJobId, deck.MainWeapons,
                                             deck.LeadWeapons, deck.SubWeapons});
        }
    });
}

void UpdateDeck(Hero& hero, const Deck& asked, int64_t& result, std::optional<JobWithDeck>& changed,
                std::optional<GmclActiveDeck>&) {
    result = Refused;
    if (asked.MainWeapons.size() != 1) return;
    // Only ids are taken from the request. Levels and all else come from the character's own
    // weapons when JobRecord builds the answer.
    const WeaponDeck deck{asked.MasterJobId, asked.MainWeapons[0].MasterWeaponId, IdsOf(asked.LeadWeapons),
                          IdsOf(asked.SubWeapons)};
    if (!IsAllowed(hero.Character, deck) || !hero.Change([&] { hero.Character.DeckOf(deck.Job) = deck; }))
        return;
    result = 0;
    changed = JobRecord(hero.Character, deck.Job);
    // The deck of another job changes nothing that is in play now, so it needs no new hand or
    // status.
    if (deck.Job == hero.Character.JobId) AfterAnswer([&hero] { Refresh(hero); });
}

void ChangeJob(Hero& hero, int64_t jobId, int64_t& result, Job& job) {
    Character& character = hero.Character;
    const auto change = [&] {
        // A copy, taken before JobId changes: afterwards CurrentJob is the new job.
        const Job former = character.CurrentJob();
        character.JobId = jobId;
        if (former.MasterJobId != Parameters().NoviceJobId()) return;
        // What was reached in that job goes on with the first one. An old favourite may lead back to it: a
        // job that is further by then stays so.
        Job& next = character.JobOf(jobId);
        // Compares the level first and the points only where levels are equal. Coming from level
        // 12 with 300 points, a job at level 1 becomes 12 with 300, while one at 12 with 350 is
        // left alone. Changing from the novice job to itself compares equal and ends here.
        if (std::tie(next.Level, next.ExperiencePoint) >= std::tie(former.Level, former.ExperiencePoint))
            return;
        next.Level = former.Level;
        next.ExperiencePoint = former.ExperiencePoint;
    };
    // The job is looked up before the change, since the change needs it to exist.
    if (!character.FindJob(jobId) || !hero.Change(change)) {
        result = Refused;
        return;
    }
    job = character.CurrentJob();
    AfterAnswer([&hero] { TellJobChange(hero); });
}

// Stores the current job's deck together with its job id, which LoadFavorite uses to switch jobs.
// The result is written only on refusal.
void SaveFavorite(Hero& hero, int64_t slot, int64_t& result) {
    Character& character = hero.Character;
    Character::Favorite* favorite = FavoriteAt(character, slot);
    if (!favorite || !hero.Change([&] { favorite->Deck = character.DeckOf(character.JobId); }))
        result = Refused;
}

void NameFavorite(Hero& hero, int64_t slot, std::string name, FavoriteDeckNameUpdateResultCode& result) {
    Character::Favorite* favorite = FavoriteAt(hero.Character, slot);
    // The name is judged before the slot, so a bad name gets its own code even where there is no
    // such slot.
    result = CheckName<FavoriteDeckNameUpdateResultCode>(hero.Servers.Menus, name, LongestDeckName);
    if (result != FavoriteDeckNameUpdateResultCode::Success) return;
    if (!favorite || !hero.Change([&] { favorite->Name = name; }))
        result = FavoriteDeckNameUpdateResultCode::Failure;
}

void LoadFavorite(Hero& hero, int64_t slot, int64_t& result, JobWithDeck& loaded, GmclActiveDeck&) {
    Character& character = hero.Character;
    const Character::Favorite* favorite = FavoriteAt(character, slot);
    const auto load = [&] {
        character.JobId = favorite->Deck.Job;
        // The assignment yields the character's deck itself, so FillDeck completes that one and
        // not the favourite. This matters when the job has gained slots since the deck was stored.
        FillDeck(character, character.DeckOf(character.JobId) = favorite->Deck);
    };
    if (!favorite || !hero.Change(load)) {
        result = Refused;
        return;
    }
    loaded = JobRecord(character, character.JobId);
    AfterAnswer([&hero] { TellJobChange(hero); });
}

using BuildUpResult = WeaponExperienceMaterialConsumeResultCode;

// Raises one weapon with units of a single material. The caller sends the level and experience it
// expects, and nothing is spent unless the steps here come to the same. The set is filled only on
// success.
BuildUpResult BuildUp(Hero& hero, int64_t weaponId, int64_t expectedExperience, int64_t expectedLevel,
                      const Item& price, std::optional<ObtainedItemSet>& set) {
    const Weapon* held = hero.Character.FindWeapon(weaponId);
    const auto* material = RowOf(Rows().ExperienceMaterialTable, price.Id);
    if (!held) return BuildUpResult::NoWeapon;
    if (!material || price.Amount < 1) return BuildUpResult::Failure;
    const auto& row = RowOfWeapon(weaponId);
    if (!row.CanUseExperienceMaterial) return BuildUpResult::WeaponNotStrengthenable;
    if (material->Rarity != row.Rarity) return BuildUpResult::IncorrectRarity;
    if (held->Level >= LastLevel(row.GrowthType)) return BuildUpResult::AlreadyMaxLevel;
    Grants grants(hero);
    // Asked before the loop below, so its length is bounded by what the character can pay.
    if (!grants.CanPay(price)) return BuildUpResult::LackMaterialAmount;

    // Grown as a copy, so each refusal up to the save leaves the weapon as it was.
    Weapon grown = *held;
    // What it holds to spare counts first.
    Step(grown.Level, grown.ExperiencePoint, 0, row.GrowthType);
    for (int64_t unit = 0; unit < price.Amount; ++unit)
        Step(grown.Level, grown.ExperiencePoint, material->ObtainedExperiencePoint, row.GrowthType);
    if (grown.Level != expectedLevel || grown.ExperiencePoint != expectedExperience)
        return BuildUpResult::ExpectExperienceMismatch;
    // Comes after the comparison, so the expected numbers are held against the steps alone.
    Ripen(grown);
    const bool isSaved = hero.Change([&] {
        grants.Pay(price);
        // Must stand before the next line: held points at the very record that is overwritten
        // there.
        grants.SetOf(ObtainedReason::ExperienceMaterial).ObtainedWeapons = {{*held, grown, {}}};
        *FirstWith(hero.Character.Weapons, &Weapon::MasterWeaponId, weaponId) = grown;
    });
    if (!isSaved) return BuildUpResult::Failure;
    grants.Tell(hero);
    set = grants.SetOf(ObtainedReason::ExperienceMaterial);
    // Only the current job's deck is in play; a weapon outside it needs no refresh.
    if (CopiesIn(hero.Character.DeckOf(hero.Character.JobId), weaponId) > 0)
        AfterAnswer([&hero] { Refresh(hero); });
    return BuildUpResult::Success;
}

}

bool IsAllowed(const Character& character, const WeaponDeck& deck) {
    const Job* job = character.FindJob(deck.Job);
    // The counts must match exactly: too few cards are refused just as too many are.
    if (!job || std::ssize(deck.Lead) != job->LeadDeckSlotCount ||
        std::ssize(deck.Sub) != job->SubDeckSlotCount)
        return false;
    // A deck may keep what it has, also where it would not take so many now.
    const WeaponDeck& former = character.DeckOf(deck.Job);
    // Takes the larger of the limit and what the stored deck has. With a limit of 1 and 2 copies
    // in the former deck, 2 are still allowed and 3 are not.
    const auto isHeld = [&](int64_t id) {
        const Weapon* weapon = character.FindWeapon(id);
        return weapon && CopiesIn(deck, id) <= std::max(MostCopies(*weapon), CopiesIn(former, id));
    };
    const auto isCard = [&](int64_t id) { return isHeld(id) && FitsCard(id); };
    return isHeld(deck.Main) && FitsMain(character, deck.Job, deck.Main) &&
           std::ranges::all_of(deck.Lead, isCard) && std::ranges::all_of(deck.Sub, isCard);
}

// Fills only what is empty. It never takes a card out or replaces a main weapon that is set, so
// calling it on a full deck changes nothing.
void FillDeck(const Character& character, WeaponDeck& deck) {
    const Job& job = Need(character.FindJob(deck.Job));
    const auto isSpeciality = [&](int64_t id) {
        return Contains(job.SpecialityWeapons, RowOfWeapon(id).WeaponClass);
    };
    int64_t main = 0;
    for (const Weapon& weapon : character.Weapons) {
        const int64_t id = weapon.MasterWeaponId;
        // Takes the first weapon that fits, and gives it up only for the first one of the job's
        // speciality. Once such a weapon is found, none replaces it.
        if (FitsMain(character, deck.Job, id) && (!main || (isSpeciality(id) && !isSpeciality(main))))
            main = id;
    }
    if (deck.Main == 0) deck.Main = main;
    // Each round takes the fitting weapon with the fewest copies in this deck, the earlier one on
    // a tie. With A as main, and A, B and C allowed twice each, the slots get B, C, A, B. The
    // slots are part of the deck, so each card added counts in the next round.
    const auto fill = [&](Ids& slots, int64_t count) {
        while (std::ssize(slots) < count) {
            int64_t rarest = 0;
            for (const Weapon& weapon : character.Weapons) {
                const int64_t id = weapon.MasterWeaponId, copies = CopiesIn(deck, id);
                if (FitsCard(id) && copies < MostCopies(weapon) &&
                    (!rarest || copies < CopiesIn(deck, rarest)))
                    rarest = id;
            }
            // Every weapon that fits is at its limit; the slots that remain stay empty.
            if (!rarest) return;
            slots.push_back(rarest);
        }
    };
    // Lead goes first and so has the first choice; sub gets what the limits still leave.
    fill(deck.Lead, job.LeadDeckSlotCount);
    fill(deck.Sub, job.SubDeckSlotCount);
}

// Keeps Jobs sorted by id. Inserting may move the other jobs and decks, so references to them must
// not be held across this call.
void AddJob(Character& character, int64_t jobId) {
    const auto& row = Need(RowOf(Rows().JobTable, jobId));
    // Screens list them as they stand here, whichever came first.
    character.Jobs.insert(std::ranges::lower_bound(character.Jobs, jobId, {}, &Job::MasterJobId),
                          {row.ID, 1, 0, row.InitialMainWeaponSlotCount, row.InitialLeadWeaponSlotCount,
                           row.InitialSubWeaponSlotCount, row.SpecialityWeaponClasses});
    // The job has to be in the list by now, since FillDeck reads its slot counts from there.
    FillDeck(character, character.Decks.emplace_back(WeaponDeck{.Job = jobId}));
}

// A deck has no id of its own: the job's id serves for all three. Its weapons are copied as they
// are now, so a record made earlier does not follow later growth.
Deck DeckRecord(const Character& character, const WeaponDeck& deck) {
    return {.DeckId = deck.Job,
            .MasterJobId = deck.Job,
            .DeckContentsId = deck.Job,
            .MainWeapons = WeaponsOf(character, {deck.Main}),
            .LeadWeapons = WeaponsOf(character, deck.Lead),
            .SubWeapons = WeaponsOf(character, deck.Sub)};
}

JobWithDeck JobRecord(const Character& character, int64_t jobId) {
    return {Need(character.FindJob(jobId)), DeckRecord(character, character.DeckOf(jobId))};
}

// Reads the character as it stands, so it must run after the change is saved. HP is fitted before
// the two status messages are sent, as in Grants::Tell.
void Refresh(Hero& hero) {
    hero.Tell(hero.Game.Character->OnMainDeckNotification, JobRecord(hero.Character, hero.Character.JobId),
              Deal(hero));
    TellLooks(hero);
    hero.FitHp();
    hero.TellBattleStatus();
    hero.TellStatus();
}

// Others nearby learn of the job and its level; the cost corrections and everything in Refresh
// follow for the new deck.
void TellJobChange(Hero& hero) {
    const Job& job = hero.Character.CurrentJob();
    hero.TellAround(hero.Game.Character->OnJobChangeNotification, hero.Id, job.MasterJobId,
                    int32_t(job.Level));
    TellCostCorrections(hero);
    Refresh(hero);
}

void TellCostCorrections(Hero& hero) {
    hero.Tell(hero.Game.Skill->OnUpdateWeaponSkillCostCorrectionNotification,
              CostCorrectionsOf(hero.Character));
}

void AnswerDecks(Servers& servers) {
    AnswerLists(servers.Api);
    auto& character = *servers.Game.Character;
    character.SendDeckUpdateRequest.Serve(UpdateDeck);
    character.SendJobChangeRequest.Serve(ChangeJob);
    character.SendExperienceMaterialWeaponConsumeRequest.Serve(
        [](Hero& hero, int64_t weaponId, int64_t experience, int64_t level,
           const ExperienceMaterial& material, BuildUpResult& result, std::optional<ObtainedItemSet>& set,
           std::optional<ExperienceMaterial>& left) {
            const Item price{ItemCategory::ExperienceMaterial, material.MasterExperienceMaterialId,
                             material.Amount};
            result = BuildUp(hero, weaponId, experience, level, price, set);
            // The set is there only on success, so after a refusal no remaining amount is sent. A
            // new Grants reads the amount that is left after paying.
            if (set) left = {price.Id, Grants(hero).Held(price)};
        });
    auto& favorites = *servers.Game.CharacterDeck;
    favorites.SendFavoriteDeckSaveRequest.Serve(SaveFavorite);
    favorites.SendFavoriteDeckNameUpdateRequest.Serve(NameFavorite);
    favorites.SendFavoriteDeckLoadRequest.Serve(LoadFavorite);
}

}
