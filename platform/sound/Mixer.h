#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>
#include <memory>
#include <optional>
#include <vector>

#include "platform/sound/SoundClip.h"
#include "platform/sound/SoundOutput.h"

namespace Platform {

class Voice;

// Plays voices through the channels of a device, the loudest first. Time is the clock's, not the device's: it
// goes on in silence for a voice without a channel, and with no device at all.
class Mixer {
  public:
    struct Listener {
        glm::vec3 Position = {};
        glm::quat Rotation = glm::identity<glm::quat>();
    };

    // Once a frame, after everything has moved. Nothing is heard without a listener.
    void Update(const std::optional<Listener>& listener);

    // While paused all voices stand still and count as playing.
    void Pause(bool pause);

    // Takes the place of the former device; what plays goes on where it is by now. Null for none.
    void SetOutput(std::unique_ptr<SoundOutput> output);
    SoundOutput* Output() const { return _output.get(); }

    // Unscaled time without the pauses.
    double Now() const;

  private:
    friend class Voice;
    struct Channel {
        Voice* Owner = nullptr;  // none, too, for the last moment of a sound that is over by the clock
        bool Loop = false;
    };

    void HandOutChannels();
    void PlayOn(int channel);
    int FreeChannel();
    void TakeChannel(Voice& voice);

    std::unique_ptr<SoundOutput> _output;
    std::vector<Channel> _channels;
    std::vector<Voice*> _playing;
    bool _paused = false;
    double _pausedAt = 0;
    double _pauses = 0;
};

// One sound at a time and how it is to be heard, which may change at any moment.
class Voice {
  public:
    float Volume = 1;
    float Pitch = 1;
    bool Loop = false;

    // 0 is heard alike everywhere, 1 from its place, falling straight from full volume to none.
    float SpatialBlend = 0;
    glm::vec3 Position = {};
    float MinDistance = 5;
    float MaxDistance = 25;

    explicit Voice(Mixer& mixer) : _mixer(mixer) {}
    virtual ~Voice() { Stop(); }
    Voice(const Voice&) = delete;
    Voice& operator=(const Voice&) = delete;

    // From so many seconds into the clip.
    void Play(std::shared_ptr<const SoundClip> clip, double from = 0);
    void Stop();
    bool IsPlaying() const;

  protected:
    // The mixer is about to read how this is to be heard.
    virtual void BeforeHearing() {}

  private:
    friend class Mixer;
    double Place() const;
    double PlayedPitch() const;

    Mixer& _mixer;
    std::shared_ptr<const SoundClip> _clip;
    double _place = 0;  // seconds into the clip, at the time _since
    double _since = 0;
    int _channel = -1;
    SoundOutput::Hearing _hearing;
};

}
