#pragma once

#include <string>
#include <vector>

namespace Media {

struct Samples {
    int Rate = 44100, Channels = 1;
    std::vector<float> Values;  // of all channels in turn
};

// Without silence or a click before and after it, and as loud as all others.
void EvenOut(Samples& sound);

std::string ToWav(const Samples& sound);

}
