#pragma once

#include "platform/ui/Graphic.h"
#include "platform/ui/controls/Slider.h"
#include "platform/ui/controls/Toggle.h"

namespace Tovanel::UI {

using namespace Platform;

// One volume with its mute switch. At zero it is muted, and only the slider brings it back.
class VolumeSlider final : public Component {
  public:
    using VolumeChanged = Delegate<void(float volume, bool mute)>;

    void Setup(float volumeRate, bool mute, VolumeChanged onVolumeChanged);
    bool SliderMute() const { return _volumeToggle->IsOn(); }

    void OnCreated() override;

    FIELDS(_volumeSlider, _volumeToggle, _fillImage, _volumeOff, _volumeOn, _mutedColor);

  private:
    void OnSlide(float value);
    void OnToggle(bool isMute);
    void UpdateView(bool isMute);
    float Rate() const { return _volumeSlider->Value() / _volumeSlider->Max(); }

    Ref<Slider> _volumeSlider;
    Ref<Toggle> _volumeToggle;  // on: muted
    Ref<Graphic> _fillImage;
    Ref<SceneObject> _volumeOff, _volumeOn;
    Color _normalColor, _mutedColor;

    VolumeChanged _onVolumeChanged;
};

}
