#pragma once

#include "data/savedata/SaveData.h"
#include "platform/core/Event.h"

namespace Data {

// Ratios of the player's volumes.
struct VolumeConfigData {
    float Music = 1;
    float Effects = 1;
    float Voice = 1;
    bool MuteMusic = false;
    bool MuteEffects = false;
    bool MuteVoice = false;
    FIELDS(Music, Effects, Voice, MuteMusic, MuteEffects, MuteVoice);

    // As the master data sets them; 1 before that is loaded.
    static VolumeConfigData GetDefault();
};

// What the player has set on this device, whoever plays.
class OptionSaveData final : public SaveData {
  public:
    static constexpr int32_t DEFAULT_CHARACTER_VIEW_DISPLAY_LEVEL = 3;

    // The usual volumes before the first load. Changed in place, then saved.
    VolumeConfigData& VolumeConfig() { return *_volumeConfig; }
    void SaveVolumeConfig();

    // How many other characters are shown.
    int32_t CharacterViewDisplayLevel() const { return _characterViewDisplayLevel; }
    void SaveCharacterViewDisplayConfig(int32_t level);

    int32_t FpsLevel() const { return _fpsLevel; }
    void SaveFpsConfig(int32_t level);

    bool DitherEnable() const { return _ditherEnable; }
    void SaveDitherEnableData(bool isEnable);

    void Load() override;
    void ResetData() override;

    Platform::Event<> OnSelectingCharacterViewDisplayLevelChanged;
    Platform::Event<> OnDitherEnableChanged;

  private:
    StoredRecord<VolumeConfigData> _volumeConfig{"volumeConfig", StoredRecord<VolumeConfigData>::Of::Device};
    int32_t _characterViewDisplayLevel = 0;
    int32_t _fpsLevel = 0;
    bool _ditherEnable = false;
};

}
