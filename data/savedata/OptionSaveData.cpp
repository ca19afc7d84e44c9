/*
 * Holds the volumes, display level, frame rate level and dithering choice, and keeps them in the
 * preferences. Load fills in a default for whatever was never stored, taken partly from the master
 * data. The single values are saved as soon as they are set, while volumes are changed in place
 * and need SaveVolumeConfig.
 */
#include "data/savedata/OptionSaveData.h"

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"

namespace Data {

using namespace Platform;

namespace {

constexpr const char* CharacterViewDisplayLevelKey = "characterViewDisplayLevel";
constexpr const char* FpsLevelKey = "fpsLevel";
constexpr const char* DitherEnableKey = "ditherEnable";

int32_t DefaultFpsLevel() {
    const MasterDataTable* const master = MasterDataTable::Get();
    return master ? master->CommonParametersTable->DefaultFpsLevel() : 2;
}

void SaveInt(const char* key, int32_t value) {
    Preferences::SetInt(key, value);
    Preferences::Save();
}

}

VolumeConfigData VolumeConfigData::GetDefault() {
    const MasterDataTable* const master = MasterDataTable::Get();
    // Without master data the member defaults apply: ratios of 1 and nothing muted.
    if (!master) return {};
    const CommonParametersTable& usual = *master->CommonParametersTable;
    return {.Music = usual.DefaultMusicVolumeRatio(),
            .Effects = usual.DefaultEffectVolumeRatio(),
            .Voice = usual.DefaultVoiceVolumeRatio()};
}

void OptionSaveData::SaveVolumeConfig() {
    _volumeConfig.Write();
    Preferences::Save();
}

void OptionSaveData::SaveCharacterViewDisplayConfig(int32_t level) {
    if (level == _characterViewDisplayLevel) return;
    // The member is assigned before the event is raised, so handlers already read the new level.
    SaveInt(CharacterViewDisplayLevelKey, _characterViewDisplayLevel = level);
    OnSelectingCharacterViewDisplayLevelChanged.Raise();
}

void OptionSaveData::SaveFpsConfig(int32_t level) {
    if (level != _fpsLevel) SaveInt(FpsLevelKey, _fpsLevel = level);
}

// Unlike the two levels above, this saves and raises its event even when the value is unchanged.
void OptionSaveData::SaveDitherEnableData(bool isEnable) {
    SaveInt(DitherEnableKey, _ditherEnable = isEnable);
    OnDitherEnableChanged.Raise();
}

void OptionSaveData::Load() {
    if (!_volumeConfig.Load()) *_volumeConfig = VolumeConfigData::GetDefault();
    _characterViewDisplayLevel =
        Preferences::GetInt(CharacterViewDisplayLevelKey, DEFAULT_CHARACTER_VIEW_DISPLAY_LEVEL);
    // The default is not stored, so a player who never chose a level follows the master data at
    // each load.
    _fpsLevel = Preferences::Has(FpsLevelKey) ? Preferences::GetInt(FpsLevelKey) : DefaultFpsLevel();
    // Stored as 1 or 0. A missing key counts as on, and any number other than 1 as off.
    _ditherEnable = Preferences::GetInt(DitherEnableKey, 1) == 1;
}

// Goes through the save methods, so the defaults are stored and listeners hear of the changes.
void OptionSaveData::ResetData() {
    *_volumeConfig = VolumeConfigData::GetDefault();
    SaveVolumeConfig();
    SaveCharacterViewDisplayConfig(DEFAULT_CHARACTER_VIEW_DISPLAY_LEVEL);
    SaveFpsConfig(DefaultFpsLevel());
    SaveDitherEnableData(true);
}

}
