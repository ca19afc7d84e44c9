/*
 * Tracks rating requests by id through two states, from Preparation to Reviewed. ReviewPreparation
 * adds an entry and ReviewEnd closes it, and both save at once through the dirty flag. Load must
 * run before entries can be added.
 */
#include "data/savedata/ReviewGuidanceSaveData.h"

#include <algorithm>

namespace Data {

using namespace Platform;

void ReviewGuidanceSaveData::ReviewPreparation(int32_t masterReviewId) {
    using Entry = ReviewGuidanceData::Data;
    auto& list = _reviewGuidanceData->DataList;
    // An id that is already listed is left alone in either state, so a finished request never goes
    // back to Preparation.
    if (!_isLoaded || std::ranges::count(list, masterReviewId, &Entry::ReviewGuidanceId)) return;
    list.push_back({masterReviewId, ReviewGuidanceData::ReviewState::Preparation});
    _isDirty = true;
    Save();
}

bool ReviewGuidanceSaveData::IsReviewPreparation(int32_t masterReviewId) const {
    return std::ranges::any_of(_reviewGuidanceData->DataList, [&](const auto& entry) {
        return entry.ReviewGuidanceId == masterReviewId &&
               entry.ReviewState == ReviewGuidanceData::ReviewState::Preparation;
    });
}

void ReviewGuidanceSaveData::ReviewEnd(int32_t masterReviewId) {
    for (auto& entry : _reviewGuidanceData->DataList) {
        if (entry.ReviewGuidanceId != masterReviewId) continue;
        entry.ReviewState = ReviewGuidanceData::ReviewState::Reviewed;
        _isDirty = true;
    }
    // Without a matching entry this writes nothing, unless an earlier change is still unsaved.
    Save();
}

void ReviewGuidanceSaveData::Save() {
    if (!_isDirty) return;
    _reviewGuidanceData.Write();
    // Stays dirty after a failed save, so that the next call tries again.
    _isDirty = !Preferences::Save();
}

void ReviewGuidanceSaveData::Load() {
    _reviewGuidanceData.Load();
    _isLoaded = true;
    _isDirty = false;
}

void ReviewGuidanceSaveData::ResetData() {
    _reviewGuidanceData->DataList.clear();
    _reviewGuidanceData.Remove();
    Preferences::Save();
}

}
