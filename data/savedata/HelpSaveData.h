#pragma once

#include <optional>
#include <vector>

#include "data/savedata/SaveData.h"

namespace Data {

// Which help pages the player has read, and in which state.
class HelpSaveData final : public SaveData {
  public:
    // The page as it is now. Nothing before the first load.
    void Write(int32_t masterHelpUrlId, int64_t updateTime);
    // None for a page that was never read.
    std::optional<int64_t> TryGetUpdateTime(int32_t masterHelpUrlId) const;
    // Writes only what has changed.
    void Save();

    void Load() override;
    void ResetData() override;

  private:
    struct HelpData {
        struct Data {
            int32_t MasterHelpUrlId = 0;
            int64_t UpdateDate = 0;
            FIELDS(MasterHelpUrlId, UpdateDate);
        };
        std::vector<Data> DataList;
        FIELDS(DataList);
    };

    StoredRecord<HelpData> _helpData{"HelpSaveData"};
    bool _isLoaded = false, _isDirty = false;
};

}
