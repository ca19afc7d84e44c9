/*
 * Keeps at most one listener switched on among the enabled switches, by choosing again whenever a
 * switch comes or goes.
 */
#include "data/sound/AudioListenerSwitch.h"

#include <algorithm>
#include <vector>

#include "platform/scene/ComponentFields.h"

namespace Tovanel::Sound {

COMPONENT(AudioListenerSwitch);

namespace {

std::vector<AudioListenerSwitch*> s_enabled;

// Of equal priorities the one enabled first wins. With no switch left, first is the end, but the
// loop then never reads it.
void Select() {
    const auto first = std::ranges::max_element(s_enabled, {}, &AudioListenerSwitch::Priority);
    for (AudioListenerSwitch* each : s_enabled) {
        if (each->AudioListener) each->AudioListener->SetEnabled(each == *first);
    }
}

}

void AudioListenerSwitch::OnEnabled() {
    s_enabled.push_back(this);
    Select();
}

void AudioListenerSwitch::OnDisabled() {
    // Select no longer reaches this switch once it is erased, so its listener goes off here.
    if (AudioListener) AudioListener->SetEnabled(false);
    std::erase(s_enabled, this);
    Select();
}

}
