/*
 * Plays clips through OpenAL, on the system's device or into memory, with one source and a ring of
 * buffers for each channel. Start binds a clip to a channel, fills its first buffers and sets it
 * going; Feed must then be called often enough to take back the played buffers and fill them
 * again. A buffer is either queued at the source or listed in Free, and Feed and Stop rely on that
 * count. A channel is busy as long as it has a Reader. The samples of all channels pass through
 * the one store _samples.
 */
#include "platform/sound/SoundOutput.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <algorithm>
#include <dlfcn.h>

#include "platform/core/Error.h"

namespace Platform {

namespace {

constexpr int DeviceChannels = 64;

// A tenth of a second each. Decoding a clip takes its time, so that its queue grows over some frames.
constexpr int QueueLength = 16;
constexpr int DecodedAtStart = 3;
constexpr int DecodedLater = 2;

ALCdevice* Device(void* device) { return static_cast<ALCdevice*>(device); }
ALCcontext* Context(void* context) { return static_cast<ALCcontext*>(context); }

template <class F>
F Extension(ALCdevice* device, const char* name) {
    return reinterpret_cast<F>(alcGetProcAddress(device, name));
}

void Unheard(const char*, int, const char*, int, const char*, ...) {}

// Without a sound card both libraries fill the terminal with their reasons. The environment is changed before
// there are threads that read it.
[[maybe_unused]] const int s_quiet = setenv("ALSOFT_LOGLEVEL", "0", 0);

// The library is not closed again, so that the handler stays set when the device is opened.
void QuietenAlsa() {
    if (void* alsa = dlopen("libasound.so.2", RTLD_LAZY)) {
        using SetHandler = int (*)(decltype(&Unheard));
        const auto set = reinterpret_cast<SetHandler>(dlsym(alsa, "snd_lib_error_set_handler"));
        if (set) set(&Unheard);
    }
}

}

struct SoundOutput::Channel {
    ALuint Source = 0;
    std::vector<ALuint> Free;
    std::unique_ptr<SoundReader> Reader;
    std::shared_ptr<const SoundClip> Clip;
    Hearing Heard;
    bool Loop = false;
};

std::unique_ptr<SoundOutput> SoundOutput::OpenDevice() {
    QuietenAlsa();
    ALCdevice* device = alcOpenDevice(nullptr);
    if (!device) return nullptr;
    return std::unique_ptr<SoundOutput>(new SoundOutput(device, nullptr, DeviceChannels));
}

std::unique_ptr<SoundOutput> SoundOutput::OpenInMemory(int rate, int channels) {
    const auto open = Extension<LPALCLOOPBACKOPENDEVICESOFT>(nullptr, "alcLoopbackOpenDeviceSOFT");
    ALCdevice* device = open ? open(nullptr) : nullptr;
    if (!device) throw Error("This sound library can't render into memory");
    // Pairs of name and value, ended by a zero. Stereo floats are what Render passes on.
    const int attributes[] = {ALC_FORMAT_CHANNELS_SOFT,
                              ALC_STEREO_SOFT,
                              ALC_FORMAT_TYPE_SOFT,
                              ALC_FLOAT_SOFT,
                              ALC_FREQUENCY,
                              rate,
                              0};
    return std::unique_ptr<SoundOutput>(new SoundOutput(device, attributes, channels));
}

SoundOutput::SoundOutput(void* device, const int* attributes, int channels) : _device(device) {
    _context = alcCreateContext(Device(device), attributes);
    alcMakeContextCurrent(Context(_context));
    // The library must not weaken sounds by distance: Gain is taken as final, and Direction says
    // only where a sound comes from.
    alDistanceModel(AL_NONE);
    for (int i = 0; i < channels; ++i) {
        Channel channel;
        // Clears an older error, so that the check below speaks of this source alone. A device
        // that has fewer sources than asked for ends the loop, and Channels gives the number that
        // was reached.
        alGetError();
        alGenSources(1, &channel.Source);
        if (alGetError() != AL_NO_ERROR) break;
        channel.Free.resize(QueueLength);
        alGenBuffers(QueueLength, channel.Free.data());
        // Positions count from the listener, as Hearing gives them, so the listener itself is
        // never moved.
        alSourcei(channel.Source, AL_SOURCE_RELATIVE, AL_TRUE);
        _channels.push_back(std::move(channel));
    }
}

SoundOutput::~SoundOutput() {
    for (int i = 0; i < Channels(); ++i) {
        // Brings all buffers back into Free, from where they are deleted. The source goes before
        // them, as a buffer in use can't be deleted.
        Stop(i);
        alDeleteSources(1, &_channels[i].Source);
        alDeleteBuffers(QueueLength, _channels[i].Free.data());
    }
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(Context(_context));
    alcCloseDevice(Device(_device));
}

// For a device from OpenInMemory. The library counts in stereo pairs: 960 floats are 480 of them.
void SoundOutput::Render(std::span<float> stereo) {
    const auto render = Extension<LPALCRENDERSAMPLESSOFT>(Device(_device), "alcRenderSamplesSOFT");
    render(Device(_device), stereo.data(), static_cast<ALCsizei>(stereo.size() / 2));
}

bool SoundOutput::IsLost() const {
    // Stays true when the device can't answer, which then counts as not lost.
    ALCint connected = ALC_TRUE;
    alcGetIntegerv(Device(_device), ALC_CONNECTED, 1, &connected);
    return !connected;
}

void SoundOutput::Pause(bool pause) {
    const char* name = pause ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT";
    // Both functions have the same form, so one pointer type serves. Without the extension nothing
    // happens.
    if (const auto change = Extension<LPALCDEVICEPAUSESOFT>(Device(_device), name)) change(Device(_device));
}

int SoundOutput::Channels() const { return static_cast<int>(_channels.size()); }

void SoundOutput::BeginChanges() { alcSuspendContext(Context(_context)); }
void SoundOutput::EndChanges() { alcProcessContext(Context(_context)); }

void SoundOutput::Start(int index, std::shared_ptr<const SoundClip> clip, double seconds, bool loop,
                        const Hearing& hearing) {
    Stop(index);
    Channel& channel = _channels[index];
    channel.Reader = std::make_unique<SoundReader>(clip, seconds);
    channel.Clip = std::move(clip);
    channel.Loop = loop;
    // No real gain is negative, so Change finds a difference and sets everything. Otherwise a
    // first Hearing equal to the defaults, with gain 0, would be passed over while the new source
    // still has the library's gain of 1.
    channel.Heard.Gain = -1;
    Change(index, hearing);
    Fill(channel, channel.Clip->IsStreamed() ? DecodedAtStart : QueueLength);
    alSourcePlay(channel.Source);
}

void SoundOutput::Change(int index, const Hearing& hearing) {
    Channel& channel = _channels[index];
    if (hearing == channel.Heard) return;
    const glm::vec3& direction = hearing.Direction;
    alSourcef(channel.Source, AL_GAIN, hearing.Gain);
    alSourcef(channel.Source, AL_PITCH, hearing.Pitch);
    // This world's z points away from the viewer, the library's towards him.
    alSource3f(channel.Source, AL_POSITION, direction.x, direction.y, -direction.z);
    // Switched on, this places stereo clips too; without a direction the sound goes to the
    // speakers as it is.
    alSourcei(channel.Source, AL_SOURCE_SPATIALIZE_SOFT, direction != glm::vec3(0));
    channel.Heard = hearing;
}

void SoundOutput::Stop(int index) {
    Channel& channel = _channels[index];
    if (!channel.Reader) return;
    channel.Reader = nullptr;
    channel.Clip = nullptr;
    // Stopping marks all queued buffers as played, and only such buffers can be taken from the
    // queue. The loop below needs this to get the full number back.
    alSourceStop(channel.Source);
    for (ALuint buffer = 0; channel.Free.size() < QueueLength; channel.Free.push_back(buffer)) {
        alSourceUnqueueBuffers(channel.Source, 1, &buffer);
    }
}

bool SoundOutput::IsBusy(int index) const { return _channels[index].Reader != nullptr; }

SoundOutput::State SoundOutput::Feed(int index) {
    Channel& channel = _channels[index];
    if (!channel.Reader) return State::Silent;

    ALint state = 0, heard = 0;
    alGetSourcei(channel.Source, AL_SOURCE_STATE, &state);
    alGetSourcei(channel.Source, AL_BUFFERS_PROCESSED, &heard);
    for (; heard > 0; --heard) {
        ALuint buffer = 0;
        alSourceUnqueueBuffers(channel.Source, 1, &buffer);
        channel.Free.push_back(buffer);
    }
    // Filling comes before the verdict on a stopped source. If the clip had more to give, some
    // buffers are queued again and Free is not full: it starved. If Free holds all 16, the clip
    // was over.
    Fill(channel, channel.Clip->IsStreamed() ? DecodedLater : QueueLength);
    if (state != AL_STOPPED) return State::Playing;

    const bool over = channel.Free.size() == QueueLength;
    Stop(index);
    return over ? State::Silent : State::Starved;
}

void SoundOutput::Fill(Channel& channel, int most) {
    const SoundClip& clip = *channel.Clip;
    // At 44100 Hz in stereo this is 4410 samples for each channel, so 8820 values or 17640 bytes a
    // buffer.
    const size_t count = clip.Rate() / 10;
    _samples.resize(count * clip.Channels());
    for (; most > 0 && !channel.Free.empty(); --most) {
        const size_t read = channel.Reader->Read(_samples.data(), count, channel.Loop);
        // The clip is over. The buffer has not left Free yet, so Feed's count stays right.
        if (read == 0) return;
        const ALuint buffer = channel.Free.back();
        channel.Free.pop_back();
        // The library copies the samples, so the store can be used again for the next buffer.
        alBufferData(buffer, clip.Channels() == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, _samples.data(),
                     static_cast<ALsizei>(read * clip.Channels() * sizeof(int16_t)), clip.Rate());
        alSourceQueueBuffers(channel.Source, 1, &buffer);
    }
}

}
