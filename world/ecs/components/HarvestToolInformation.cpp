/*
 * Works out a tool's present durability from the last status the server sent and the time since
 * then. RecoveryCount gives the number of whole intervals passed, and Durability and
 * NextRecoveredAt build on it. The results are not stored, so they move with the clock.
 */
#include "world/ecs/components/HarvestToolInformation.h"

#include <algorithm>

#include "data/masterdata/Harvesting.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/MasterIdUtility.h"
#include "network/ServerTime.h"
#include "platform/core/Log.h"

namespace World {

using namespace Platform;

HarvestToolInformation::HarvestToolInformation(int32_t masterHarvestToolId,
                                               const Types::GmclCollectTool& status)
    : MasterHarvestToolId(masterHarvestToolId), _status(status) {
    const auto* row = Data::Master().ExcelCollectToolTable->Find(masterHarvestToolId);
    // Without a row MaxDurability stays 0, and the rate is then 0 as well.
    if (!row) {
        Log::Error("採取ツールデータ<" + Data::MasterIdUtility::MasterIdToString(masterHarvestToolId) +
                   ">が見つかりません。CollectTool.xlsxを確認してください。");
        return;
    }
    VisualKitId = row->VisualKitId;
    Method = row->Method;
    MaxDurability = row->Durability;
}

void HarvestToolInformation::UpdateHarvestToolStatus(int32_t masterHarvestToolId,
                                                     const Types::GmclCollectTool& status) {
    if (masterHarvestToolId == MasterHarvestToolId) _status = status;
}

int64_t HarvestToolInformation::RecoveryCount() const {
    // An interval that is missing or not positive counts as no recovery, and is never divided by.
    if (!LastRecoveredAt() || RecoverInterval().value_or(0) <= 0) return 0;
    const int64_t now = App::ServerNow();
    // Last recovered at 1000 with an interval of 300, a clock at 1700 gives 2; a clock that is
    // behind gives 0.
    return std::max<int64_t>(0, (now - *LastRecoveredAt()) / *RecoverInterval());
}

int32_t HarvestToolInformation::Durability() const {
    const int32_t reported = int32_t(_status.Durability);
    if (!LastRecoveredAt() || !RecoverAmount()) return reported;
    // Both factors within 32 bits, so that no pause is long enough to overflow.
    const int64_t recovered = std::min<int64_t>(RecoveryCount(), INT32_MAX) * int32_t(*RecoverAmount());
    // With 10 reported and two recoveries of 5 this is 20, or 18 where the maximum is 18.
    return int32_t(std::min<int64_t>(MaxDurability, reported + recovered));
}

float HarvestToolInformation::CurrentDurabilityRate() const {
    return MaxDurability > 0 ? float(Durability()) / float(MaxDurability) : 0;
}

std::optional<int64_t> HarvestToolInformation::NextRecoveredAt() const {
    if (!LastRecoveredAt() || !RecoverInterval()) return std::nullopt;
    // With 1000, 300 and two recoveries passed, the next is at 1000 + 3 * 300 = 1900.
    return *LastRecoveredAt() + (RecoveryCount() + 1) * *RecoverInterval();
}

}
