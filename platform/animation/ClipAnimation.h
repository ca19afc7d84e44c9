#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/animation/Animated.h"
#include "platform/animation/ClipRun.h"

namespace Platform {

struct NamedClip {
    std::string name;
    Asset<Clip> clip;
    FIELDS(name, clip);
};

// Plays the clips of a widget or an effect by their names.
class ClipAnimation : public Animated {
  public:
    Asset<Clip> clip;
    std::vector<NamedClip> clips;
    // Whenever the object appears.
    bool playOnStart = true;
    FIELDS(clip, clips, playOnStart);

    // No name is the default clip. One that is playing already goes on. False when there is no such clip, and
    // for a hidden object.
    bool Play(std::string_view name = {});
    // To the start of what is playing.
    void Rewind() { _run.SetTime(0); }
    // The pose stays.
    void Stop() { _playing = false; }
    // Until a clip that does not loop has shown its last pose.
    bool IsPlaying() const { return _playing; }
    // In seconds; 0 when there is no such clip.
    float Length(std::string_view name = {}) const;

    void OnEnabled() override;
    void OnDisabled() override;
    void Advance(double seconds) override;

  private:
    std::shared_ptr<Clip> Find(std::string_view name) const;

    ClipRun _run;
    bool _playing = false;
};

}
