#pragma once

#include <string_view>
#include <vector>

namespace Media {

inline constexpr int TuneRate = 44100;

// Plays notes on an instrument that is made up here: "bell 0.08 E5 A5 C6+E6". The number is the time from one
// note to the next, a dash a rest. Throws where there is no such instrument or note.
std::vector<float> PlayTune(std::string_view notes);

}
