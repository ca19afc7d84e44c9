/*
 * Filters, trims, fades and scales samples, and packs them as 16-bit WAV. EvenOut is the way for
 * single sounds and MakeLoop for endless ones; both end in Level, which brings them to a common
 * loudness. TrimStart stands apart, for a caller to use before EvenOut. Values of all channels lie
 * interleaved, so cuts are rounded to whole frames, or the channels would change places.
 */
#include "tools/media/SoundLevel.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <cstdint>
#include <numbers>

namespace Media {

namespace {

// Of the loudest fifth of a second.
constexpr float Loudness = 0.12f;
// Peak is the highest value that Level may reach; Silence is a part of the sound's own peak, for
// TrimEnd.
constexpr float Peak = 0.95f, Silence = 0.008f;
// A sound that answers a tap is late while it is fainter than this part of its peak.
constexpr float LeadIn = 0.08f;
// In seconds.
constexpr float EaseIn = 0.001f, EaseOut = 0.05f;
// In hertz: what nobody hears only takes room, and small speakers play little below the second.
constexpr float LowestHeard = 50, LowestOnSmallSpeakers = 200;

// 12 dB less with each octave below.
std::vector<float> WithoutLows(const Samples& sound, float lowest) {
    // A second-order Butterworth high-pass. At 50 Hz and a rate of 44100, turn is about 0.0036 and
    // scale 0.995, so what lies well above passes nearly unchanged.
    const float turn = std::tan(std::numbers::pi_v<float> * lowest / float(sound.Rate));
    const float scale = 1 / (1 + std::numbers::sqrt2_v<float> * turn + turn * turn);
    const float last = 2 * (turn * turn - 1) * scale;
    const float before = (1 - std::numbers::sqrt2_v<float> * turn + turn * turn) * scale;
    const size_t one = size_t(sound.Channels), two = 2 * one;
    const std::vector<float>& from = sound.Values;
    std::vector<float> to(from.size());
    for (size_t i = 0; i < from.size(); ++i) {
        to[i] = from[i] * scale;
        // One frame back is the same channel's value before. What lies before the first frame
        // counts as silence.
        if (i >= one) to[i] -= 2 * from[i - one] * scale + last * to[i - one];
        if (i >= two) to[i] += from[i - two] * scale - before * to[i - two];
    }
    return to;
}

float LoudnessOf(const Samples& sound) {
    const std::vector<float> heard = WithoutLows(sound, LowestOnSmallSpeakers);
    // At 44100 and one channel a window has 8820 values and moves on by 2205, so that a loud spot
    // can't hide by falling across two windows.
    const size_t window = size_t(sound.Rate / 5) * size_t(sound.Channels), step = window / 4;
    double loudest = 0;
    for (size_t start = 0; start < heard.size(); start += step) {
        double sum = 0;
        for (size_t i = start; i < std::min(start + window, heard.size()); ++i)
            sum += double(heard[i]) * heard[i];
        // Divided by the full window even where the sound ends sooner: a steady sound of a
        // twentieth of a second comes out half as loud as a long one.
        loudest = std::max(loudest, sum / double(window));
    }
    return float(std::sqrt(loudest));
}

float PeakOf(const std::vector<float>& values) {
    float peak = 0;
    for (const float value : values) peak = std::max(peak, std::abs(value));
    return peak;
}

auto IsLouder(float part, const std::vector<float>& values) {
    // The peak is taken once, when the test is made. As the comparison is strict, nothing in an
    // all-zero sound is louder.
    return [least = PeakOf(values) * part](float value) { return std::abs(value) > least; };
}

void TrimEnd(Samples& sound) {
    const auto last =
        std::find_if(sound.Values.rbegin(), sound.Values.rend(), IsLouder(Silence, sound.Values)).base();
    const auto channels = std::ptrdiff_t(sound.Channels);
    // Rounded up to a whole frame: with two channels, 5 values become 6. A sound with nothing
    // above the limit gives 0 and is left as it is.
    const std::ptrdiff_t to = (last - sound.Values.begin() + channels - 1) / channels * channels;
    if (to > 0) sound.Values.resize(size_t(to));
}

// A sound that begins or ends in the middle of a wave clicks.
void EaseEnds(Samples& sound) {
    const size_t channels = size_t(sound.Channels), count = sound.Values.size() / channels;
    const float in = EaseIn * float(sound.Rate), out = EaseOut * float(sound.Rate);
    for (size_t i = 0; i < sound.Values.size(); ++i) {
        const size_t place = i / channels;
        // The first and the last frame become 0. At 44100 the rise takes about 44 frames and the
        // fall 2205.
        sound.Values[i] *= std::min({float(place) / in, float(count - 1 - place) / out, 1.0f});
    }
}

void Level(Samples& sound) {
    const float peak = PeakOf(sound.Values);
    // Both quotients below would be infinite, and zero times that is not a number.
    if (peak == 0) return;
    // The smaller gain wins: a loudness of 0.04 asks for 3, but a peak of 0.5 allows only 1.9.
    const float gain = std::min(Loudness / LoudnessOf(sound), Peak / peak);
    for (float& value : sound.Values) value *= gain;
}

void Append(std::string& to, uint32_t value, int bytes) {
    // Lowest byte first, as WAV wants it: 44100 in four bytes is 44 AC 00 00.
    for (int i = 0; i < bytes; ++i) to += char(value >> (8 * i) & 255);
}

}

// The start is looked for in a filtered copy, so that a rumble doesn't count as sound, but cut
// from the values themselves.
void TrimStart(Samples& sound) {
    const std::vector<float> heard = WithoutLows(sound, LowestHeard);
    const std::ptrdiff_t from = std::ranges::find_if(heard, IsLouder(LeadIn, heard)) - heard.begin();
    if (from < std::ssize(heard))
        sound.Values.erase(sound.Values.begin(), sound.Values.begin() + from - from % sound.Channels);
}

// The order matters: an offset or rumble would hide the silent end, the fade needs the final end,
// and the level is measured on what is left.
void EvenOut(Samples& sound) {
    sound.Values = WithoutLows(sound, LowestHeard);
    TrimEnd(sound);
    EaseEnds(sound);
    Level(sound);
}

void MakeLoop(Samples& sound) {
    // Of what lies in the background, one channel at half the rate is enough.
    const size_t channels = size_t(sound.Channels), step = 2 * channels;
    // Each value is the mean of two frames over all channels; a remainder too short for that is
    // dropped.
    std::vector<float> whole(sound.Values.size() / step);
    for (size_t i = 0; i < sound.Values.size() / step * step; ++i)
        whole[i / step] += sound.Values[i] / float(step);
    sound = {sound.Rate / 2, 1, std::move(whole)};
    sound.Values = WithoutLows(sound, LowestHeard);

    // Ten seconds at 22050 have a seam of 22050 values and come out nine seconds long.
    const size_t seam = std::min(size_t(sound.Rate), sound.Values.size() / 2),
                 length = sound.Values.size() - seam;
    for (size_t i = 0; i < seam; ++i) {
        const float part = float(i) / float(seam);
        // The first value becomes the one that followed the last value kept, so the jump back goes
        // unheard. The squares of the two weights add up to 1, which holds the power steady
        // through the seam.
        sound.Values[i] = sound.Values[i] * std::sqrt(part) + sound.Values[length + i] * std::sqrt(1 - part);
    }
    sound.Values.resize(length);
    Level(sound);
}

std::string ToWav(const Samples& sound) {
    const auto size = uint32_t(sound.Values.size() * 2), frame = uint32_t(sound.Channels * 2);
    std::string wav = "RIFF";
    // The size counts what follows this field: 36 bytes of header and the data.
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
        // Negative values keep their two's complement in the lower two bytes: -1 becomes -32767,
        // written as 01 80.
        Append(wav, uint32_t(int32_t(std::lround(std::clamp(value, -1.0f, 1.0f) * 32767))), 2);
    }
    return wav;
}

}
