#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "platform/sound/MediaStream.h"

struct SwsContext;

namespace Platform {

// The pictures of a film file, one after another. For one thread at a time.
class FilmDecoder {
  public:
    struct Shot {
        double Time = 0;              // seconds from the start of the film
        std::vector<uint8_t> Pixels;  // red, green, blue, alpha; from the bottom row up
    };

    // Throws an Error that names the file when there are no pictures in it.
    FilmDecoder(const std::string& name, MediaBytes bytes);
    ~FilmDecoder();

    // The next picture, scaled whole to this size; none at the end. Passes over pictures whose time is long
    // gone at `now`, but the last: a slow machine shows fewer pictures, not a slower film.
    std::optional<Shot> Next(int width, int height, double now);
    // To that time, or to the last picture before it that can be decoded by itself.
    void Seek(double seconds) { _stream.Seek(seconds); }
    double ShotLength() const { return _stream.FrameLength(); }

    int DamagedPackets() const { return _stream.DamagedPackets(); }

  private:
    Shot Convert(const AVFrame& frame, int width, int height);
    void SetUpScaler(const AVFrame& frame, int width, int height);

    MediaStream _stream;
    AVFrame* _late;
    SwsContext* _scaler = nullptr;
    std::array<int, 6> _scalerForm = {};
    std::vector<uint8_t> _rows;
};

}
