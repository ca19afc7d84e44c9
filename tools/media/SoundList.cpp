/*
 * Turns a JSON list of recipes into sound clips for a bundle. MakeSounds reads each recipe and
 * MakeSound makes its bytes, from a media file where there is one and otherwise from notes.
 * Streamed music that doesn't loop is passed on as it is or cut short; all else becomes samples
 * that are levelled and written as WAV.
 */
#include "platform/sound/SoundClip.h"
#include "platform/system/Files.h"
#include "platform/system/Json.h"
#include "tools/media/MediaFiles.h"
#include "tools/media/MediaLists.h"
#include "tools/media/Music.h"
#include "tools/media/SoundLevel.h"
#include "tools/media/Tune.h"

namespace Media {

using namespace Platform;

namespace {

struct Recipe {
    std::string file, notes;
    double length = 0;
    bool loops = false;
    FIELDS(file, notes, length, loops);
};

std::string MakeSound(const Recipe& recipe) {
    // Played before the file is looked for, so a recipe needs valid notes even if its file is
    // there.
    Samples sound{TuneRate, 1, PlayTune(recipe.notes)};
    if (auto bytes = recipe.file.empty() ? std::nullopt : ReadMedia(recipe.file)) {
        // The clip gets a copy, so that the bytes can still be moved out below.
        const auto clip = SoundClip::Read(recipe.file, std::make_shared<const std::string>(*bytes));
        if (!clip) throw Error(clip.Error());
        // Music stays as loud as it is: its volume is in the master data.
        if ((*clip)->IsStreamed() && !recipe.loops)
            return recipe.length > 0 ? ShortenMusic(MediaPath(recipe.file), recipe.length)
                                     : std::move(*bytes);
        const double length = recipe.length > 0 ? recipe.length : (*clip)->Length();
        // Half a second at 22050 with two channels asks for 11026 frames, which are 22052 values.
        // Read counts in frames, and what it didn't fill is cut off.
        std::vector<int16_t> samples(size_t(length * (*clip)->Rate() + 1) * size_t((*clip)->Channels()));
        const size_t count =
            SoundReader(*clip, 0).Read(samples.data(), samples.size() / size_t((*clip)->Channels()), false);
        samples.resize(count * size_t((*clip)->Channels()));
        sound = {(*clip)->Rate(), (*clip)->Channels(), {}};
        for (const int16_t value : samples) sound.Values.push_back(float(value) / 32768);
        // Not for loops, nor for tunes, whose rests at the start must stay.
        if (!recipe.loops) TrimStart(sound);
    }
    if (recipe.loops) {
        MakeLoop(sound);
    } else {
        EvenOut(sound);
    }
    return ToWav(sound);
}

}

Result<std::vector<BundleItem>> MakeSounds(const std::string& file, const std::string& address) {
    const auto text = Files::ReadAll(file);
    if (!text) return Failure{text.Error()};
    const JsonText json(*text);
    if (!json.Error().empty()) return Failure{json.Error()};
    std::vector<BundleItem> made;
    for (const std::string& name : json.Root().Names()) {
        try {
            Recipe recipe;
            if (!ReadJson(json.Root().Member(name), recipe))
                throw Error("\"file\" and \"notes\" were expected");
            made.push_back({address + '/' + name, "SoundClip", MakeSound(recipe)});
        } catch (const Error& error) {
            // Names the recipe at fault; the sounds already made are dropped with it.
            return Failure{name + ": " + error.what()};
        }
    }
    return made;
}

}
