#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "platform/core/Identified.h"
#include "platform/core/Result.h"
#include "platform/sound/MediaStream.h"

namespace Platform {

class SoundDecoder;

// A sound to play. Short ones are held as samples, longer ones are decoded from their file while they play.
class SoundClip : public Identified {
  public:
    // On any thread. The failure names the file.
    static Result<std::shared_ptr<SoundClip>> Read(const std::string& name, MediaBytes bytes);

    const std::string& Name() const { return _name; }
    double Length() const { return _length; }
    int Rate() const { return _rate; }
    int Channels() const { return _channels; }
    bool IsStreamed() const { return _samples.empty(); }
    // The same file where it stays on the disk, in place of its bytes.
    void ReadFrom(MediaFile file);

  private:
    friend class SoundReader;
    SoundClip(const std::string& name, MediaBytes bytes);

    std::string _name;
    double _length = 0;
    int _rate = 0;
    int _channels = 0;
    std::vector<int16_t> _samples;
    MediaFile _file;
};

// Takes the samples of a clip from a place on, from the start again at the end if it loops.
class SoundReader {
  public:
    SoundReader(std::shared_ptr<const SoundClip> clip, double seconds);
    ~SoundReader();

    // The number of samples filled in for every channel; 0 at the end.
    size_t Read(int16_t* to, size_t count, bool loop);

  private:
    size_t ReadOn(int16_t* to, size_t count);

    std::shared_ptr<const SoundClip> _clip;
    std::unique_ptr<SoundDecoder> _decoder;
    size_t _place = 0;
};

}
