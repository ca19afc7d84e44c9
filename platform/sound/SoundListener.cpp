/*
 * Keeps the enabled listeners in the order of their enabling, so that when the last one goes the
 * one before it is heard again.
 */
#include "platform/sound/SoundListener.h"

#include <vector>

#include "platform/scene/ComponentFields.h"

namespace Platform {

COMPONENT(SoundListener);

namespace {

std::vector<SoundListener*> s_enabled;

}

const SoundListener* SoundListener::Heard() { return s_enabled.empty() ? nullptr : s_enabled.back(); }

void SoundListener::OnEnabled() { s_enabled.push_back(this); }

void SoundListener::OnDisabled() { std::erase(s_enabled, this); }

}
