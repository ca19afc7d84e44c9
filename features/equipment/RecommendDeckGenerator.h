#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "data/masterdata/Jobs.h"
#include "world/ecs/components/JobInfo.h"
#include "world/ecs/components/WeaponDeckInfo.h"
#include "world/mediators/equipment/WeaponDeckEditWindowMediator.h"

namespace World {

// The player's weapons, sorted for one job's recommendations. It serves any number of them.
struct RecommendCandidates {
    using Weapons = std::vector<std::shared_ptr<WeaponInfo>>;

    RecommendCandidates(const JobInfo& job, const Data::JobTable::JobRecord& jobData, const Weapons& bag);

    bool CanBeMain(const WeaponInfo& weapon) const { return MainClasses.contains(weapon.WeaponClass()); }
    // How many cards of the element a deck could hold.
    int32_t CopiesOf(Types::Element element) const;

    int32_t MasterJobId;
    Data::JobTable::RecommendDeck Wishes;
    int32_t LeadSlotCount, SubSlotCount;
    WeaponClasses SpecialityClasses, MainClasses;
    // Among how many of the best the main weapon is drawn.
    size_t SelectCandidateNum;

    // All are of the classes that the job's recommendation considers, the best first.
    Weapons Sorted, Mains;
    std::map<Types::Element, Weapons> ByElement;
    std::map<Types::SkillCategory, Weapons> BySkillCategory;

  private:
    std::map<Types::Element, int32_t> _copies;
};

// Puts one deck together, in stages that may each take a frame, in this order.
class RecommendDeckGenerator {
  public:
    explicit RecommendDeckGenerator(std::shared_ptr<const RecommendCandidates> candidates)
        : _candidates(std::move(candidates)) {}

    // One of these two; they give what stands in the way, if anything.
    std::optional<RecommendDeckError> RandomSelectMainWeapon();
    std::optional<RecommendDeckError> KeepMainWeapon(int32_t masterWeaponId);

    void RandomSelectSubWeapons();
    void RandomSelectLeadWeapons();
    // With few weapons it is shorter than the job's slots; it is never longer.
    WeaponDeckInfo Complete();

  private:
    using Weapons = RecommendCandidates::Weapons;

    void SetMain(const std::shared_ptr<WeaponInfo>& weapon);
    int32_t FreeSubSlots() const { return _candidates->SubSlotCount - int32_t(_subs.size()); }
    bool IsSpeciality(const WeaponInfo& weapon) const;
    void RandomSelectAnimaWeapons();
    void FillSkillCategoryWeapon(Types::SkillCategory category, int32_t wanted, const Weapons& animaWeapons);
    // Adds up to so many cards, each drawn among the first few that are left. Gives how many it added.
    int32_t RandomSelect(Weapons& to, const Weapons& from, int32_t count, size_t poolSize, bool feedsMain);
    Weapons PoolOf(const Weapons& from, size_t size, bool feedsMain);

    const std::shared_ptr<const RecommendCandidates> _candidates;
    std::shared_ptr<WeaponInfo> _main;
    Weapons _subs, _leads;
    std::map<int32_t, int32_t> _placed;  // copies, by master id
};

}
