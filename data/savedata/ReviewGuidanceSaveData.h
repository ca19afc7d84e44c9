#pragma once

#include <vector>

#include "data/savedata/SaveData.h"
#include "platform/core/Enum.h"

namespace Data {

// The requests for a rating in the store, each made once.
class ReviewGuidanceSaveData final : public SaveData {
  public:
    // Nothing happens before the first load. What changes is saved at once.
    void ReviewPreparation(int32_t masterReviewId);
    bool IsReviewPreparation(int32_t masterReviewId) const;
    void ReviewEnd(int32_t masterReviewId);
    void Save();

    void Load() override;
    void ResetData() override;

  private:
    struct ReviewGuidanceData {
        ENUM(ReviewState, (Preparation, 0), (Reviewed, 1));
        struct Data {
            int32_t ReviewGuidanceId = 0;
            ReviewGuidanceData::ReviewState ReviewState{};
            FIELDS(ReviewGuidanceId, ReviewState);
        };
        std::vector<Data> DataList;
        FIELDS(DataList);
    };

    StoredRecord<ReviewGuidanceData> _reviewGuidanceData{"ReviewGuidanceSaveData"};
    bool _isLoaded = false, _isDirty = false;
};

}
