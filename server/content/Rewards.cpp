#include "server/content/Rewards.h"

#include "server/content/Reading.h"

namespace Server {

using namespace Platform;

Result<> CheckRewards() {
    const Data::MasterDataTable& rows = Rows();
    Faults faults;
    const auto expect = [&](const char* table, int32_t row, const auto& reward) {
        faults.ExpectItems({ItemOfReward(reward)}, Format("{0}, row {1}: ", table, row));
    };
    for (const auto& quest : rows.QuestRewardTable->items)
        for (const auto& clear : quest.ClearRewards)
            for (const auto& reward : clear.Rewards) expect("QuestRewardTable", quest.ID, reward);
    for (const auto& reward : rows.RandomQuestRewardTable->items)
        expect("RandomQuestRewardTable", reward.ID, reward);
    for (const auto& reward : rows.ExcelMissionRewardTable->items)
        expect("ExcelMissionRewardTable", reward.ID, reward);
    for (const auto& job : rows.JobLevelUpRewardTable->items)
        for (const auto& level : job.Levels)
            for (const auto& reward : level.Rewards) expect("JobLevelUpRewardTable", job.ID, reward);
    for (const auto& campaign : rows.LoginBonusTable->items)
        for (const auto& reward : campaign.Rewards) expect("LoginBonusTable", campaign.ID, reward);
    if (!faults.Text().empty()) return Failure{"masterdata.asset:" + faults.Text()};
    return {};
}

}
