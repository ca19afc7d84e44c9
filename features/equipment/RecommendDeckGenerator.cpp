/*
 * Builds a partly random deck for a job from the weapons in a bag. The candidates are worked out
 * once: the bag is filtered by weapon class, ranked, and indexed by element and skill category.
 * The generator then draws from those lists, main weapon first, because the later stages read its
 * element and anima needs. Subs come next, then leads, and a final step trades cards between the
 * two. All stages share one count of placed copies, which keeps the whole deck within each
 * weapon's limit.
 */
#include "features/equipment/RecommendDeckGenerator.h"

#include <algorithm>
#include <tuple>

#include "data/masterdata/MasterDataTable.h"
#include "foundation/collections/EnumerableExtensions.h"
#include "platform/frame/Random.h"

namespace World {

namespace {

using Types::DeckRecommendParameter;
using Types::Element;
using Types::SkillCategory;
using Weapons = RecommendCandidates::Weapons;

// Beside the first copy of a weapon that is drawn.
constexpr int32_t MaxWeaponAddNumPerTime = 3;

// The highest rank first; of equals the higher master id.
template <class Rank>
void SortByRank(Weapons& weapons, Rank rankOf) {
    using Key = std::pair<std::invoke_result_t<Rank, const WeaponInfo&>, int32_t>;
    // Each rank is computed once per weapon, not at every comparison, since some ranks build a
    // vector.
    std::vector<std::pair<Key, std::shared_ptr<WeaponInfo>>> ranked;
    ranked.reserve(weapons.size());
    for (auto& weapon : weapons) {
        // The key has to be made before the pointer is moved away on the next line.
        Key key(rankOf(*weapon), weapon->MasterWeaponId());
        ranked.emplace_back(std::move(key), std::move(weapon));
    }
    std::sort(ranked.begin(), ranked.end(), [](const auto& a, const auto& b) { return a.first > b.first; });
    for (size_t i = 0; i < ranked.size(); ++i) weapons[i] = std::move(ranked[i].second);
}

// Not one of those that every character begins with.
bool IsEarned(const WeaponInfo& weapon) {
    const std::vector<int32_t>& starters = Data::Master().JobTable->defaultWeapons;
    return std::ranges::find(starters, weapon.MasterWeaponId()) == starters.end();
}

int64_t ValueOf(const WeaponInfo& weapon, DeckRecommendParameter parameter) {
    switch (parameter) {
        case DeckRecommendParameter::Rarity:
            return int64_t(weapon.Rarity());
        case DeckRecommendParameter::Level:
            return weapon.Level();
        case DeckRecommendParameter::Hp:
            return weapon.Hp();
        case DeckRecommendParameter::Attack:
            return weapon.Attack();
        case DeckRecommendParameter::MagicAttack:
            return weapon.MagicAttack();
        case DeckRecommendParameter::Critical:
            return weapon.Critical();
        case DeckRecommendParameter::DamageLimit:
            return weapon.DamageLimit();
        case DeckRecommendParameter::HealLimit:
            return weapon.HealLimit();
        // A parameter without a case ties all weapons, so the next parameter or the master id
        // decides.
        default:
            return 0;
    }
}

// Works on its own copy, so the candidates' list stays whole, and keeps the order of what remains.
Weapons NeedingAtMost(int32_t anima, Weapons weapons) {
    std::erase_if(weapons, [=](const auto& weapon) { return weapon->RequireAnimaCount() > anima; });
    return weapons;
}

// The list must not be empty, as even index 0 would then be out of range. The reference lives only
// as long as the list.
const std::shared_ptr<WeaponInfo>& AnyOf(const Weapons& weapons) {
    return weapons[size_t(Random::Range(0, int32_t(weapons.size())))];
}

}

// The number of main candidates follows the size of the whole bag, before the class filter: 40
// weapons give 3, 80 give 4, and 100 or more give 5.
RecommendCandidates::RecommendCandidates(const JobInfo& job, const Data::JobTable::JobRecord& jobData,
                                         const Weapons& bag)
    : MasterJobId(job.MasterJobId),
      Wishes(jobData.RecommendDeck),
      LeadSlotCount(job.LeadDeckSlotCount),
      SubSlotCount(job.SubDeckSlotCount),
      SpecialityClasses(job.SpecialityWeaponClasses),
      MainClasses(job.AdditionMainWeaponClasses),
      SelectCandidateNum(std::clamp<size_t>(bag.size() / 20, 3, 5)) {
    // Must be complete before the sort below, whose rank asks CanBeMain.
    MainClasses.insert(jobData.EquippableMainWeaponClasses.begin(),
                       jobData.EquippableMainWeaponClasses.end());
    const WeaponClasses considered(Wishes.RecommendWeaponClasses.begin(),
                                   Wishes.RecommendWeaponClasses.end());
    for (const auto& weapon : bag) {
        if (!considered.contains(weapon->WeaponClass())) continue;
        // Counts cards, not entries: one weapon allowed 3 times in a deck adds 3 to its element.
        _copies[weapon->Element()] += weapon->MaxCountPerDeck();
        Sorted.push_back(weapon);
    }
    // Costs are negated because the sort puts the highest first: the fewest anima lead, then the
    // lowest EP, then earned weapons before starters.
    SortByRank(Sorted, [&](const WeaponInfo& weapon) {
        return std::tuple(CanBeMain(weapon), -weapon.RequireAnimaCount(), -weapon.RequireEp(),
                          IsEarned(weapon));
    });

    // One copy is held back for the main weapon itself, so an anima count of 3 takes at least 4
    // copies of that element.
    const auto canBeFed = [&](const Data::Anima& anima) {
        return CopiesOf(anima.Element) - 1 >= anima.Count;
    };
    // Walking the sorted list gives Mains its order without another sort; the two maps are ranked
    // anew below.
    for (const auto& weapon : Sorted) {
        if (CanBeMain(*weapon) && std::ranges::all_of(weapon->RequireAnimas(), canBeFed))
            Mains.push_back(weapon);
        if (weapon->Element() != Element::Normal) ByElement[weapon->Element()].push_back(weapon);
        if (weapon->FatalSkillCategory() != SkillCategory::None && weapon->RequireAnimaCount() <= 1) {
            BySkillCategory[weapon->FatalSkillCategory()].push_back(weapon);
        }
    }
    // Cards that need no anima themselves come first here, as they are the ones meant to feed the
    // main weapon.
    for (auto& [element, weapons] : ByElement) {
        SortByRank(weapons, [](const WeaponInfo& weapon) {
            return std::tuple(-weapon.RequireAnimaCount(), weapon.Rarity());
        });
    }
    for (auto& [category, weapons] : BySkillCategory) {
        SortByRank(weapons, [](const WeaponInfo& weapon) { return weapon.Rarity(); });
    }
}

int32_t RecommendCandidates::CopiesOf(Element element) const {
    const auto found = _copies.find(element);
    return found == _copies.end() ? 0 : found->second;
}

std::optional<RecommendDeckError> RecommendDeckGenerator::RandomSelectMainWeapon() {
    // A copy, since the ranking and the cuts below must not touch the shared candidates.
    Weapons best = _candidates->Mains;
    if (best.empty()) return RecommendDeckError::LogicError;

    // Which of the job's parameters counts most changes from one time to the next.
    std::vector<DeckRecommendParameter> parameters = _candidates->Wishes.RecommendParameters;
    Foundation::EnumerableExtensions::Shuffle(parameters);
    SortByRank(best, [&](const WeaponInfo& weapon) {
        // Vectors compare element by element, so an earned weapon precedes any starter, and the
        // first shuffled parameter outweighs the second: {1, 120, 80} beats {1, 120, 60}, which
        // beats {0, 300, 90}.
        std::vector<int64_t> rank{IsEarned(weapon)};
        for (const DeckRecommendParameter parameter : parameters) rank.push_back(ValueOf(weapon, parameter));
        return rank;
    });
    best.resize(std::min(best.size(), _candidates->SelectCandidateNum));
    // What every character begins with is not put back for something stronger that he has won.
    const auto strength = [](const WeaponInfo& weapon) {
        return std::max(weapon.Attack(), weapon.MagicAttack());
    };
    // Stays 0 when no earned weapon made the cut, and then the starters remain. With an earned
    // strength of 300, a starter of 250 goes and one of 320 stays.
    int64_t won = 0;
    for (const auto& weapon : best)
        if (IsEarned(*weapon)) won = std::max(won, strength(*weapon));
    std::erase_if(best, [&](const auto& weapon) { return !IsEarned(*weapon) && strength(*weapon) < won; });
    if (!parameters.empty()) {
        const auto value = [&](const std::shared_ptr<WeaponInfo>& weapon) {
            return ValueOf(*weapon, parameters.front());
        };
        // Only ties for the leading parameter survive: values 40, 40 and 35 leave two weapons to
        // draw from.
        const int64_t highest = value(*std::ranges::max_element(best, {}, value));
        std::erase_if(best, [&](const auto& weapon) { return value(weapon) < highest; });
    }
    SetMain(AnyOf(best));
    return std::nullopt;
}

std::optional<RecommendDeckError> RecommendDeckGenerator::KeepMainWeapon(int32_t masterWeaponId) {
    // Only weapons of the considered classes are searched, so one in the bag of another class also
    // gives LogicError.
    auto* const found = FirstWith(_candidates->Sorted, &WeaponInfo::MasterWeaponId, masterWeaponId);
    if (!found) return RecommendDeckError::LogicError;
    for (const Data::Anima& anima : (*found)->RequireAnimas()) {
        // The comparison counts as 1 when the weapon shares the element, because its own card
        // can't feed it: 4 copies then leave 3.
        const int32_t others = _candidates->CopiesOf(anima.Element) - (anima.Element == (*found)->Element());
        if (others < anima.Count) return RecommendDeckError::NotEnoughAnimaWeapon;
    }
    SetMain(*found);
    return std::nullopt;
}

// The most constrained cards go first: anima for the main weapon, then the wished skills, then
// whatever fits the slots still free.
void RecommendDeckGenerator::RandomSelectSubWeapons() {
    RandomSelectAnimaWeapons();
    // Taken before the categories add cards, so each wish is reduced just by the anima cards that
    // already carry its skill.
    const Weapons animaWeapons = _subs;
    FillSkillCategoryWeapon(SkillCategory::Attack, _candidates->Wishes.AttackSkillNum, animaWeapons);
    FillSkillCategoryWeapon(SkillCategory::Healing, _candidates->Wishes.HealingSkillNum, animaWeapons);
    FillSkillCategoryWeapon(SkillCategory::Support, _candidates->Wishes.SupportSkillNum, animaWeapons);

    Weapons rest = NeedingAtMost(1, _candidates->Sorted);
    // The candidates' order favours cheap main weapons; for filling up, rarity counts first
    // instead.
    SortByRank(rest, [&](const WeaponInfo& weapon) {
        return std::tuple(weapon.Rarity(), -weapon.RequireEp(), _candidates->CanBeMain(weapon),
                          IsEarned(weapon));
    });
    RandomSelect(_subs, rest, FreeSubSlots(), 5, true);
}

// The first hand must be playable without any anima.
void RecommendDeckGenerator::RandomSelectLeadWeapons() {
    Weapons free = NeedingAtMost(0, _candidates->Sorted);
    SortByRank(free, [&](const WeaponInfo& weapon) {
        return std::tuple(weapon.Element() == _main->Element(), weapon.Rarity(), -weapon.RequireEp(),
                          IsEarned(weapon));
    });
    // A pool of one leaves nothing to chance: the best weapon with copies left is taken each time.
    // Copies already used as main or subs are no longer available.
    RandomSelect(_leads, free, _candidates->LeadSlotCount, 1, false);
}

WeaponDeckInfo RecommendDeckGenerator::Complete() {
    // Speciality cards cost no MP: they serve best in the first hand.
    for (auto& lead : _leads) {
        if (IsSpeciality(*lead)) continue;
        // A sub that needs anima is passed over even if it is a speciality, or the first hand
        // would stop being playable without anima.
        const auto better = std::ranges::find_if(
            _subs, [&](const auto& sub) { return IsSpeciality(*sub) && sub->RequireAnimaCount() == 0; });
        // A swap keeps both sizes and the placed counts right. The card sent to the subs is no
        // speciality, so no later lead picks it up.
        if (better != _subs.end()) std::swap(lead, *better);
    }
    // Has to follow the swaps, which put cards in arbitrary places; it also brings copies of a
    // weapon together.
    std::ranges::sort(_subs, std::greater(), &WeaponInfo::MasterWeaponId);
    return {.LeadWeapons = _leads,
            .MainWeapon = _main,
            .MasterJobId = _candidates->MasterJobId,
            .SubWeapons = _subs};
}

void RecommendDeckGenerator::SetMain(const std::shared_ptr<WeaponInfo>& weapon) {
    _main = weapon;
    // The main weapon uses up one of its own copies: with a limit of 3, two are left for subs and
    // leads.
    _placed[weapon->MasterWeaponId()] = 1;
}

bool RecommendDeckGenerator::IsSpeciality(const WeaponInfo& weapon) const {
    return _candidates->SpecialityClasses.contains(weapon.WeaponClass());
}

// Cards of the elements whose anima the main weapon's skill needs.
void RecommendDeckGenerator::RandomSelectAnimaWeapons() {
    int32_t neededLater = 0;
    for (const Data::Anima& anima : _main->RequireAnimas()) {
        // If one needed element has no cards at all, none are placed for the others either, as the
        // skill couldn't be paid for.
        if (!_candidates->ByElement.contains(anima.Element)) return;
        neededLater += anima.Count;
    }
    for (const Data::Anima& anima : _main->RequireAnimas()) {
        const Weapons& weapons = _candidates->ByElement.at(anima.Element);
        // One element must not take the slots that the next ones need.
        neededLater -= anima.Count;
        // With needs of 2 and then 3 and 10 free slots, the first element may take 7. With 4 free
        // slots it still gets its own 2, though that leaves too few for the next.
        const int32_t room = std::min(FreeSubSlots(), std::max(anima.Count, FreeSubSlots() - neededLater));
        // Aims for as many cards as the element has weapons, but no fewer than the anima needed.
        int32_t target = std::max(anima.Count, int32_t(weapons.size()));
        for (int32_t picked = 0; picked < std::min(target, room); ++picked) {
            // Drawing one card per call makes back() the card just added; 0 means that all copies
            // are used up.
            if (RandomSelect(_subs, weapons, 1, 5, true) == 0) break;
            // A card that needs anima itself is made up for by one more draw, as far as the room
            // allows.
            if (_subs.back()->RequireAnimaCount() > 0) ++target;
        }
    }
}

void RecommendDeckGenerator::FillSkillCategoryWeapon(SkillCategory category, int32_t wanted,
                                                     const Weapons& animaWeapons) {
    const auto weapons = _candidates->BySkillCategory.find(category);
    if (weapons == _candidates->BySkillCategory.end()) return;
    const auto there = int32_t(std::ranges::count(animaWeapons, category, &WeaponInfo::FatalSkillCategory));
    // May be zero or negative when the anima cards already meet the wish, and then nothing is
    // drawn. A wish of 4 with 1 there and ample slots draws 3.
    RandomSelect(_subs, weapons->second, std::min(wanted, FreeSubSlots()) - there, 3, false);
}

int32_t RecommendDeckGenerator::RandomSelect(Weapons& to, const Weapons& from, int32_t count, size_t poolSize,
                                             bool feedsMain) {
    int32_t added = 0;
    while (added < count) {
        // Rebuilt for every draw, because the last one may have used up a weapon's copies.
        const Weapons pool = PoolOf(from, poolSize, feedsMain);
        if (pool.empty()) break;
        const std::shared_ptr<WeaponInfo>& weapon = AnyOf(pool);
        // A reference into the map, new entries starting at 0, so the addition below is seen by
        // the next pool and by later stages.
        int32_t& placed = _placed[weapon->MasterWeaponId()];
        // A first draw takes up to 4 copies, a later one up to 3. With a limit of 5 and 10 wanted,
        // a new weapon gives 4, then 1. The pool holds no exhausted weapon, so each round adds at
        // least one card and the loop ends.
        const int32_t copies = std::min(
            {MaxWeaponAddNumPerTime + (placed == 0), weapon->MaxCountPerDeck() - placed, count - added});
        to.insert(to.end(), size_t(copies), weapon);
        placed += copies;
        added += copies;
    }
    return added;
}

// Once the pool has a weapon with a merit, it takes no more that lack it.
Weapons RecommendDeckGenerator::PoolOf(const Weapons& from, size_t size, bool feedsMain) {
    // Single bits, so that a set of merits fits in one number and can be tested with a mask.
    enum Merit { Speciality = 1, AnimaFree = 2, FeedsMain = 4 };
    const std::vector<Data::Anima>& needed = _main->RequireAnimas();
    Weapons pool;
    int required = 0;
    for (const auto& weapon : from) {
        if (pool.size() == size) break;
        const auto placed = _placed.find(weapon->MasterWeaponId());
        if ((placed == _placed.end() ? 0 : placed->second) >= weapon->MaxCountPerDeck()) continue;
        int merits = 0;
        if (IsSpeciality(*weapon)) merits |= Speciality;
        if (weapon->RequireAnimaCount() == 0) merits |= AnimaFree;
        if (feedsMain && std::ranges::count(needed, weapon->Element(), &Data::Anima::Element))
            merits |= FeedsMain;
        // A weapon must have all merits of the last one taken. After one with 1 and one with 3,
        // another 1 is refused while a 7 enters and raises the demand to 7. Weaker ones taken
        // earlier stay in the pool.
        if ((merits & required) != required) continue;
        required = merits;
        pool.push_back(weapon);
    }
    return pool;
}

}
