#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

#include "platform/sound/MediaStream.h"

struct SwrContext;

namespace Platform {

// The sound track of a file as 16-bit samples, one or two channels side by side.
class SoundDecoder {
  public:
    // Throws an Error that names the file when there is no sound in it.
    SoundDecoder(const std::string& name, MediaFile file);
    ~SoundDecoder();

    int Rate() const { return _rate; }
    int Channels() const { return _channels; }

    // Fills in this many samples for every channel; fewer only at the end.
    size_t Read(int16_t* to, size_t count);
    void Seek(double seconds);

    // Reads to the end.
    double MeasureLength() { return _stream.MeasureLength(); }
    int DamagedPackets() const { return _stream.DamagedPackets(); }

  private:
    bool Convert(const AVFrame& frame);

    MediaStream _stream;
    int _rate = 0;
    int _channels = 0;
    SwrContext* _converter = nullptr;
    int _converterRate = 0, _converterFormat = -1, _converterChannels = 0;

    std::vector<int16_t> _ready;
    size_t _taken = 0, _skip = 0;
    double _soughtTime = 0;
};

}
