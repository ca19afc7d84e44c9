/*
 * Fills three volume sliders and three radio groups from the saved options and writes them back.
 * The sliders change the volume data as they move, through the references given to SetupVolume,
 * whereas the radio groups are read only in Save. Save runs in OnEnd and on a quit wish, and
 * finishes by applying the frame rate. Without saved data Setup is skipped and Save returns at
 * once.
 */
#include "app/session/FrameRateController.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "data/savedata/OptionSaveData.h"
#include "data/savedata/SaveDataManager.h"
#include "data/sound/SoundManager.h"
#include "data/sound/SoundOptions.h"
#include "features/menus/options/VolumeSlider.h"
#include "platform/system/System.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/widgets/RadioGroup.h"

namespace Tovanel::UI {

namespace {

using Sound::SoundOptionCategory;

// The player's options. Volumes are heard at once; everything is stored when the window closes, or the game.
class OptionSettingState final : public ModalWindowViewBase, public ICloseTriggerReceiver {
  public:
    bool IsInitialized() const override { return _isInitialized; }
    void OnCloseTriggered() override { CloseWindow(); }

    void OnStart() override {
        Data::SaveDataManager::Get().Load<Data::OptionSaveData>();
        _saveData = Data::SaveDataManager::Get().TryGet<Data::OptionSaveData>();
        if (_saveData) Setup();
        // The handler holds this, so OnEnd has to end the subscription before the window goes.
        _quitting = System::OnQuitWish.Add([this](System::QuitWish&) { Save(); });
        // Set even without saved data, so that the window counts as ready either way.
        _isInitialized = true;
    }

    void OnEnd() override {
        _quitting.End();
        Save();
    }

    FIELDS_AFTER(ModalWindowViewBase, _bgmSlider, _seSlider, _voiceSlider, _characterViewRadioGroup,
                 _fpsRadioGroup, _ditherRadioGroup);

  private:
    void Setup() {
        Data::VolumeConfigData& config = _saveData->VolumeConfig();
        SetupVolume(*_bgmSlider, SoundOptionCategory::Music, config.Music, config.MuteMusic);
        SetupVolume(*_seSlider, SoundOptionCategory::Effects, config.Effects, config.MuteEffects);
        SetupVolume(*_voiceSlider, SoundOptionCategory::Voice, config.Voice, config.MuteVoice);
        // Levels count from 1 and the group's indices from 0: level 3 selects index 2, and Save
        // adds the 1 again.
        _characterViewRadioGroup->Select(_saveData->CharacterViewDisplayLevel() - 1);
        _fpsRadioGroup->Select(_saveData->FpsLevel() - 1);
        _ditherRadioGroup->Select(_saveData->DitherEnable() ? 1 : 0);
    }

    void Save() {
        if (!_saveData) return;
        // Takes no values, as the sliders have already written theirs into this config.
        _saveData->SaveVolumeConfig();
        _saveData->SaveCharacterViewDisplayConfig(_characterViewRadioGroup->SelectedIndex() + 1);
        _saveData->SaveFpsConfig(_fpsRadioGroup->SelectedIndex() + 1);
        _saveData->SaveDitherEnableData(_ditherRadioGroup->SelectedIndex() == 1);
        // Has to follow SaveFpsConfig, because it reads the level back from the saved data.
        ApplyFrameRate();
    }

    // The two values belong to the saved data, which outlives every window.
    static void SetupVolume(VolumeSlider& slider, SoundOptionCategory category, float& volume, bool& mute) {
        slider.Setup(volume, mute, [category, &volume, &mute](float newVolume, bool newMute) {
            volume = newVolume;
            mute = newMute;
            // The new values are kept even where there is no sound manager to adjust.
            if (auto* const sounds = Sound::SoundManager::Get(false))
                Sound::ResetCategoryVolumeWithOptions(*sounds, category);
        });
    }

    void ApplyFrameRate() const {
        const auto* const master = Data::MasterDataTable::Get();
        auto* const controller = App::FrameRateController::Get();
        if (master && controller)
            controller->FPS = float(master->CommonParametersTable->GetFpsLevel(_saveData->FpsLevel()));
    }

    Ref<VolumeSlider> _bgmSlider, _seSlider, _voiceSlider;
    Ref<RadioGroup> _characterViewRadioGroup, _fpsRadioGroup, _ditherRadioGroup;

    Data::OptionSaveData* _saveData = nullptr;
    Subscription _quitting;
    bool _isInitialized = false;
};

COMPONENT(OptionSettingState);

}

}
