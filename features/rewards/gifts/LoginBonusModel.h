#pragma once

#include <vector>

#include "data/masterdata/Shops.h"
#include "network/records/Obtained.h"

namespace Tovanel::UI {

// A campaign of which today's bonus has been received. The window LoginBonusesUI takes a list of them.
struct LoginBonusModel : Types::LoginBonusReceipt {
    int32_t ViewPriority = 0;
};

// In the order in which they are shown, without those that have no master row.
std::vector<LoginBonusModel> ToLoginBonusModels(const std::vector<Types::LoginBonusReceipt>& receipts);

// One day of a calendar.
struct LoginBonusContentModel {
    Types::ItemCategory ItemCategory{};
    int32_t ItemId = 0;
    int64_t Amount = 0;
    int32_t LoginCount = 0;
    // The day has passed before today.
    bool Done = false;
};

// Each day once, with the first of its rewards; a day that is listed after a later one is left out.
std::vector<LoginBonusContentModel> ToLoginBonusContents(
    const Data::LoginBonusTable::LoginBonusRecord& record, int64_t today);

}
