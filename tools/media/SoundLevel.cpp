#include "tools/media/SoundLevel.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <cstdint>

namespace Media {

namespace {

// Of the loudest fifth of a second.
constexpr float Loudness = 0.12f;
constexpr float Peak = 0.95f, Silence = 0.008f;
constexpr float EaseIn = 0.001f, EaseOut = 0.015f;

float LoudnessOf(const Samples& sound) {
    const size_t window = size_t(sound.Rate / 5) * size_t(sound.Channels), step = window / 4;
    double loudest = 0;
    for (size_t start = 0; start < sound.Values.size(); start += step) {
        double sum = 0;
        for (size_t i = start; i < std::min(start + window, sound.Values.size()); ++i)
            sum += double(sound.Values[i]) * sound.Values[i];
        loudest = std::max(loudest, sum / double(window));
    }
    return float(std::sqrt(loudest));
}

float PeakOf(const std::vector<float>& values) {
    float peak = 0;
    for (const float value : values) peak = std::max(peak, std::abs(value));
    return peak;
}

void Trim(Samples& sound) {
    const float least = PeakOf(sound.Values) * Silence;
    const auto isHeard = [least](float value) { return std::abs(value) > least; };
    const auto first = std::ranges::find_if(sound.Values, isHeard);
    if (first == sound.Values.end()) return;
    const auto last = std::find_if(sound.Values.rbegin(), sound.Values.rend(), isHeard).base();
    const auto channels = std::ptrdiff_t(sound.Channels);
    const std::ptrdiff_t from = (first - sound.Values.begin()) / channels * channels;
    const std::ptrdiff_t to = (last - sound.Values.begin() + channels - 1) / channels * channels;
    sound.Values = {sound.Values.begin() + from, sound.Values.begin() + to};
}

// A sound that begins or ends in the middle of a wave clicks.
void EaseEnds(Samples& sound) {
    const size_t channels = size_t(sound.Channels), count = sound.Values.size() / channels;
    const float in = EaseIn * float(sound.Rate), out = EaseOut * float(sound.Rate);
    for (size_t i = 0; i < sound.Values.size(); ++i) {
        const size_t place = i / channels;
        sound.Values[i] *= std::min({float(place) / in, float(count - 1 - place) / out, 1.0f});
    }
}

void Append(std::string& to, uint32_t value, int bytes) {
    for (int i = 0; i < bytes; ++i) to += char(value >> (8 * i) & 255);
}

}

void EvenOut(Samples& sound) {
    Trim(sound);
    EaseEnds(sound);
    const float peak = PeakOf(sound.Values);
    if (peak == 0) return;
    const float gain = std::min(Loudness / LoudnessOf(sound), Peak / peak);
    for (float& value : sound.Values) value *= gain;
}

std::string ToWav(const Samples& sound) {
    const auto size = uint32_t(sound.Values.size() * 2), frame = uint32_t(sound.Channels * 2);
    std::string wav = "RIFF";
    Append(wav, 36 + size, 4);
    wav += "WAVEfmt ";
    Append(wav, 16, 4);
    Append(wav, 1, 2);
    Append(wav, uint32_t(sound.Channels), 2);
    Append(wav, uint32_t(sound.Rate), 4);
    Append(wav, uint32_t(sound.Rate) * frame, 4);
    Append(wav, frame, 2);
    Append(wav, 16, 2);
    wav += "data";
    Append(wav, size, 4);
    for (const float value : sound.Values) {
        Append(wav, uint32_t(int32_t(std::lround(std::clamp(value, -1.0f, 1.0f) * 32767))), 2);
    }
    return wav;
}

}
