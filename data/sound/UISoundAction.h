#pragma once

#include <string>

#include "platform/scene/Calls.h"
#include "platform/scene/Component.h"
#include "platform/scene/Validated.h"

namespace Tovanel::Sound {

using namespace Platform;

// Lets buttons and animations play a sound of the interface. Nothing uses it yet.
class UISoundAction final : public Component, public Validated {
  public:
    std::string SoundName;
    FIELDS(SoundName);

    void PlaySound() { Play(SoundName); }
    void PlaySound(const std::string& soundName);

    // An authored call without a text is the first of the two.
    template <class Self, class Visitor>
    static void VisitCalls(Visitor& visit) {
        visit("PlaySound", &Self::PlayAuthored);
    }

    std::string Validate(const std::string& name) const override {
        return SoundName.empty() ? name + ": SoundName is null or empty." : "";
    }

  private:
    void PlayAuthored(const std::string& text) { Play(text.empty() ? SoundName : text); }
    static void Play(const std::string& soundName);
};

}
