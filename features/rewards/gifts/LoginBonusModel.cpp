/*
 * Prepares login bonuses for the calendar windows. One function joins the server's receipts with
 * their master rows and sorts them; the other turns a row's rewards into the days of a calendar.
 */
#include "features/rewards/gifts/LoginBonusModel.h"

#include <algorithm>

#include "data/masterdata/MasterDataTable.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"

namespace Tovanel::UI {

using namespace Platform;

std::vector<LoginBonusModel> ToLoginBonusModels(const std::vector<Types::LoginBonusReceipt>& receipts) {
    std::vector<LoginBonusModel> models;
    for (const Types::LoginBonusReceipt& receipt : receipts) {
        if (const auto* row = Data::Master().LoginBonusTable->Find(int32_t(receipt.LoginBonusGroupId))) {
            models.push_back({receipt, row->ViewPriority});
        } else {
            Log::Error(
                Format("Not found LoginBonusData from loginBonusGroupId<{0}>", receipt.LoginBonusGroupId));
        }
    }
    // The negation puts high priorities first, and equal ones go by the lower group ID: priorities
    // 1, 5, 5 with IDs 7, 9, 8 come out as 8, 9, 7. Widening first keeps the smallest 32-bit value
    // from overflowing.
    std::ranges::stable_sort(models, {}, [](const LoginBonusModel& model) {
        return std::pair(-int64_t(model.ViewPriority), model.LoginBonusGroupId);
    });
    return models;
}

std::vector<LoginBonusContentModel> ToLoginBonusContents(
    const Data::LoginBonusTable::LoginBonusRecord& record, int64_t today) {
    std::vector<LoginBonusContentModel> days;
    for (const auto& reward : record.Rewards) {
        // Only a count above the last one kept gets in: 1, 1, 3, 2 leaves days 1 and 3. The -1
        // lets a first count of 0 through.
        if (reward.LoginCount <= (days.empty() ? -1 : days.back().LoginCount)) continue;
        days.push_back({reward.RewardCategory, reward.RewardId, reward.RewardAmount, reward.LoginCount,
                        reward.LoginCount < today});
    }
    return days;
}

}
