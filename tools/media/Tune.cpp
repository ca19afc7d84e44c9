/*
 * Synthesises short tunes from text. PlayTune reads the instrument and the step, then the notes,
 * which Pitch turns into hertz and Play adds to one growing buffer. As notes are added and not
 * appended, they ring on over the next ones and sound together in chords.
 */
#include "tools/media/Tune.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>
#include <sstream>
#include <string>

#include "platform/core/Error.h"

namespace Media {

using Platform::Error;

namespace {

// A tone whose phase is shaken by a second one. Times are seconds, the longer ones to about a third.
struct Instrument {
    std::string_view Name;
    float Attack, Decay;
    float Ratio, Depth, DepthDecay;  // of the second tone
    float Bend, BendDecay;           // how far above its pitch a note begins
    float Breath;                    // how much of it is noise
};

// The decays are divisors, so they must not be 0 even where the bend or depth beside them is.
constexpr Instrument s_instruments[] = {
    {"bell", 0.002f, 0.35f, 3.5f, 1.1f, 0.12f, 0, 1, 0},
    {"chime", 0.004f, 0.4f, 2, 0.5f, 0.3f, 0, 1, 0},
    {"pluck", 0.002f, 0.14f, 1, 1.8f, 0.05f, 0, 1, 0},
    {"drop", 0.002f, 0.05f, 1, 0.3f, 0.02f, 0.8f, 0.015f, 0},
    {"knock", 0.001f, 0.025f, 1.41f, 2.5f, 0.01f, 0.5f, 0.01f, 0.2f},
    {"drum", 0.002f, 0.18f, 1, 0.8f, 0.03f, 1.5f, 0.03f, 0.05f},
    {"horn", 0.04f, 0.4f, 1, 1.6f, 0.5f, -0.03f, 0.03f, 0},
    {"wind", 0.06f, 0.09f, 1, 0, 1, -0.6f, 0.1f, 1},
    {"surf", 1.3f, 0.5f, 1, 0, 1, -0.3f, 1, 1},
    {"pad", 0.5f, 1.6f, 1, 0.6f, 1.5f, 0, 1, 0},
};

constexpr float Turn = 2 * std::numbers::pi_v<float>;

// "C#4": A4 has 440 Hz.
float Pitch(const std::string& note) {
    // The place in this text is the number of semitones above C: D is 2, F is 5, B is 11. The
    // blanks are the sharps, which is why a blank is refused as a note.
    constexpr std::string_view steps = "C D EF G A B";
    const size_t step = note.empty() ? steps.npos : steps.find(note[0]);
    const bool isSharp = note.size() == 3 && note[1] == '#';
    const char octave = note.empty() ? ' ' : note.back();
    if (step == steps.npos || note[0] == ' ' || octave < '0' || octave > '9' ||
        note.size() != (isSharp ? 3u : 2u)) {
        throw Error('"' + note + "\" is no note");
    }
    // Semitones above A4: C#4 is 0 + 1 + 0 - 9 = -8, which gives about 277 Hz.
    const int above = int(step) + isSharp + 12 * (octave - '4') - 9;
    return 440 * std::exp2(float(above) / 12);
}

void Play(const Instrument& on, float pitch, float start, std::vector<float>& to) {
    // After six decays a note is down to a four-hundredth. A bell lasts about 2.1 seconds, however
    // short the step is.
    const auto first = size_t(start * TuneRate), length = size_t((on.Attack + on.Decay * 6) * TuneRate);
    if (to.size() < first + length) to.resize(first + length);
    // The same start for each note, so the same tune always gives the same samples.
    uint32_t noise = 1;
    float phase = 0, low = 0, band = 0;
    for (size_t i = 0; i < length; ++i) {
        const float time = float(i) / TuneRate;
        const float bent = pitch * (1 + on.Bend * std::exp(-time / on.BendDecay));
        // Counted in turns, and wrapped so that a float keeps its fine steps. 64 turns are whole,
        // and at a ratio of 3.5 the second tone has made 224, so neither jumps.
        phase = std::fmod(phase + bent / TuneRate, 64.0f);
        const float depth = on.Depth * std::exp(-time / on.DepthDecay);
        const float tone = std::sin(Turn * phase + depth * std::sin(Turn * phase * on.Ratio));

        // Noise that rings at the pitch.
        noise = noise * 1664525 + 1013904223;
        // The cap holds tuning just under 1, where the filter stays steady however high the pitch
        // is.
        const float tuning = 2 * std::sin(std::numbers::pi_v<float> * std::min(bent / TuneRate, 0.16f));
        low += tuning * band;
        // The upper 24 bits give noise from -1 to just under 1. A part of band is taken back each
        // time, so that the ringing dies away.
        band += tuning * (float(noise >> 8) / float(1 << 23) - 1 - low - 0.4f * band);

        // The last sixth leads to silence.
        const float end = std::min(float(length - i) / (float(length) / 6), 1.0f);
        const float level =
            std::min(time / on.Attack, 1.0f) * std::exp(-std::max(time - on.Attack, 0.0f) / on.Decay);
        to[first + i] += level * end * (tone * (1 - on.Breath) + band * on.Breath);
    }
}

}

std::vector<float> PlayTune(std::string_view notes) {
    std::istringstream words{std::string(notes)};
    std::string name, word;
    float step = 0, time = 0;
    words >> name >> step;
    const auto instrument = std::ranges::find(s_instruments, name, &Instrument::Name);
    // The stream has failed if either word is absent or the second is no number.
    if (!words || instrument == std::end(s_instruments)) {
        throw Error('"' + std::string(notes) + "\" does not begin with an instrument and a time");
    }
    std::vector<float> samples;
    // In "bell 0.08 E5 A5 C6+E6" the notes begin at 0, 0.08 and twice at 0.16. A dash only moves
    // the time on, so rests at the end add no samples.
    for (; words >> word; time += step) {
        std::istringstream together(word);
        for (std::string note; word != "-" && std::getline(together, note, '+');) {
            Play(*instrument, Pitch(note), time, samples);
        }
    }
    return samples;
}

}
