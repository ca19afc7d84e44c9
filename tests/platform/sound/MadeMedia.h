#pragma once

#include <memory>
#include <string>

// Sound and film files, written on the spot.
namespace Platform::Tests {

struct Tone {
    double Seconds = 1;
    double Hertz = 440;
    double Amplitude = 0.5;
    int Channels = 1;
    int Rate = 44100;
};

// "wav", "ogg" or "mp3".
std::shared_ptr<const std::string> MakeSound(const std::string& format, const Tone& tone);

// 25 pictures a second, each of one grey: black at first, white at the end. With a tone as its sound track.
std::shared_ptr<const std::string> MakeFilm(int width, int height, const Tone& tone);

}
