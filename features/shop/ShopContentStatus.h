#pragma once

#include <map>
#include <span>

#include "data/masterdata/Growth.h"
#include "data/masterdata/Shops.h"
#include "platform/core/Delegate.h"
#include "platform/core/Routine.h"

// Whether buying something would be a waste: what grows stops at its last level, and what is counted at the
// most that can be held.
namespace Tovanel::UI {

using namespace Platform;

using SetElement = Data::ShopContentTable::SetElement;

enum class SetElementStatus {
    // Not compared, or the bag can't be had.
    None,
    Available,
    SomeLostPossessionItem,
    SomeLostCollectionBonusLevel,
    ReachedPossessionItem,
    ReachedCollectionBonusLevel,
};

namespace Shop {

struct SetElementStatuesReport {
    int32_t CountAll = 0;
    int32_t CountSomeLostPossessionItem = 0, CountSomeLostCollectionBonusLevel = 0;
    int32_t CountReachedPossessionItem = 0, CountReachedCollectionBonusLevel = 0;
    int32_t CountUnpurchasable = 0;
};

// A single item is a set of one.
std::vector<SetElement> ConvertToSetElements(const Types::ShopContent& src);
SetElementStatuesReport ReportSetElementStatues(std::span<const SetElementStatus> statuses);
// Empty unless all of the element would be lost.
std::string SetElementStatusToString(SetElementStatus status);

}

// Compares wares with what the player holds. It asks for each bag once, so it serves one look at a shop.
class ShopContentStatusCalculator final : public Alive {
  public:
    Routine<SetElementStatus> ShopContentStatus(SetElement src);
    // In the order of its elements.
    Routine<std::vector<SetElementStatus>> ShopContentStatuses(Types::ShopContent content);
    // Which of them the player is known to have. What is counted runs out, and is never had for good.
    Routine<std::vector<bool>> HeldOf(Types::ShopContent content);

    static SetElementStatus CollectionBonusLevelStatus(int32_t useAmount, int32_t obtainAmount);
    static SetElementStatus ReachedPossessionItem(int64_t nowAmount, int64_t addAmount, int64_t maxAmount);

    struct Growth {
        int32_t Level = 0;
        int64_t Experience = 0;
        // One more than there are, if the last level is not reached.
        int32_t UsefulCount = 0;
    };
    // Gives units to an item one by one, each for a level at most. Level 0 is one that is not held. Where the
    // levels end, or lack the item's own, it can't grow.
    static Growth CalcExp(int32_t nowLv, int64_t nowExp, std::span<const Data::ItemGrowthParameter> levels,
                          int32_t valuePerUnit, int32_t amount);

  private:
    struct Held {
        int64_t Level = 0, ExperiencePoint = 0, Amount = 0;
    };
    // By master id.
    using Bag = std::map<int64_t, Held>;

    // None where the bag can't be had.
    Routine<std::optional<Held>> FindHeld(Types::ItemCategory kind, int32_t masterId);
    Routine<> FetchBag(Types::ItemCategory kind);
    Routine<> FetchFoodBags();

    std::map<Types::ItemCategory, std::optional<Bag>> _bags;
};

}
