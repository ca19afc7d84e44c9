/*
 * Ties a slider to a mute toggle: a change of either goes through OnToggle, which updates the view
 * and reports rate and mute to the owner.
 */
#include "features/menus/options/VolumeSlider.h"

#include "platform/scene/ComponentFields.h"

namespace Tovanel::UI {

COMPONENT(VolumeSlider);

void VolumeSlider::OnCreated() {
    _volumeSlider->Changed += Bind<&VolumeSlider::OnSlide>(this);
    _volumeToggle->Changed += Bind<&VolumeSlider::OnToggle>(this);
}

void VolumeSlider::Setup(float volumeRate, bool mute, VolumeChanged onVolumeChanged) {
    // An empty callback marks the first Setup, before the fill can have taken the muted color.
    if (!_onVolumeChanged) _normalColor = _fillImage->GetColor();
    _onVolumeChanged = std::move(onVolumeChanged);
    _volumeSlider->SetSilently(_volumeSlider->Max() * volumeRate);
    UpdateView(mute);
}

void VolumeSlider::OnSlide(float value) { OnToggle(value <= 0); }

void VolumeSlider::OnToggle(bool isMute) {
    if (!_onVolumeChanged) return;
    UpdateView(isMute);
    _onVolumeChanged(Rate(), isMute);
}

void VolumeSlider::UpdateView(bool isMute) {
    // Muted at half volume, only the toggle works; muted at zero, only the slider.
    const bool zeroVolume = Rate() <= 0, active = !isMute || zeroVolume;
    _fillImage->SetColor(active ? _normalColor : _mutedColor);
    _volumeSlider->SetInteractable(active);
    _volumeToggle->SetInteractable(!(isMute && zeroVolume));
    _volumeToggle->SetSilently(isMute);
    _volumeOn->SetActive(!isMute);
    _volumeOff->SetActive(isMute);
}

}
