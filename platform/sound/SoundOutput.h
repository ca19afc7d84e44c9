#pragma once

#include <cstddef>
#include <glm/vec3.hpp>
#include <memory>
#include <span>
#include <vector>

#include "platform/sound/SoundClip.h"

namespace Platform {

// A sound device with a fixed number of channels, each fed with a second and a half of samples ahead.
// A process has one at a time.
class SoundOutput {
  public:
    struct Hearing {
        float Gain = 0;
        float Pitch = 1;
        // Where it comes from as the listener sees it: right, up, ahead. Zero is no direction.
        glm::vec3 Direction = {};
        bool operator==(const Hearing&) const = default;
    };

    // The system's device, null without one. Looking for it can take a while: call it on a worker.
    static std::unique_ptr<SoundOutput> OpenDevice();
    // A device that is heard only through Render, stereo samples from -1 to 1.
    static std::unique_ptr<SoundOutput> OpenInMemory(int rate, int channels);
    ~SoundOutput();

    void Render(std::span<float> stereo);

    bool IsLost() const;
    void Pause(bool pause);

    int Channels() const;

    // What is set between the two is heard at the same moment.
    void BeginChanges();
    void EndChanges();

    void Start(int channel, std::shared_ptr<const SoundClip> clip, double seconds, bool loop,
               const Hearing& hearing);
    void Change(int channel, const Hearing& hearing);
    void Stop(int channel);
    bool IsBusy(int channel) const;

    enum class State { Silent, Playing, Starved };
    // Refills the channel. Starved: it fell silent before its clip was over, since nobody fed it for too
    // long.
    State Feed(int channel);

  private:
    struct Channel;
    SoundOutput(void* device, const int* attributes, int channels);
    void Fill(Channel& channel, int most);

    void* _device;
    void* _context = nullptr;
    std::vector<Channel> _channels;
    std::vector<int16_t> _samples;
};

}
