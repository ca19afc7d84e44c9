#pragma once

#include <string>
#include <vector>

namespace Media {

struct Samples {
    int Rate = 44100, Channels = 1;
    std::vector<float> Values;  // of all channels in turn
};

// Without the silence, or next to it, before it. The rests before a tune are there for its timing.
void TrimStart(Samples& sound);

// Without silence behind it or a click at its ends, and as loud as all others.
void EvenOut(Samples& sound);

// A piece of what goes on for ever, as loud as all others: its end runs into its beginning.
void MakeLoop(Samples& sound);

std::string ToWav(const Samples& sound);

}
