/*
 * Describes music tracks and sound effects as rows that refer to their sounds by path. Both can
 * describe themselves as text.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/masterdata/DataTable.h"
#include "data/sound/SoundCategory.h"

namespace Data {

struct MusicTrackTable : DataTable<MusicTrackTable> {
    struct MusicTrack {
        int32_t ID = 0;
        // Starts as the enum's value 0, whether or not a category has that number.
        Tovanel::Sound::SoundCategory Category{};
        int32_t Priority = 0;
        std::string ClipPath;
        float Volume = 0;
        FIELDS(ID, Category, Priority, ClipPath, Volume);

        std::string ToString() const;
    };

    std::vector<MusicTrack> items;
    FIELDS(items);
};

// Has no category, priority or volume of its own, unlike a music track.
struct SoundEffectTable : DataTable<SoundEffectTable> {
    struct SoundEffect {
        int32_t ID = 0;
        std::string SoundEntryPath;
        FIELDS(ID, SoundEntryPath);

        // Nothing uses it yet.
        std::string ToString() const;
    };

    std::vector<SoundEffect> items;
    FIELDS(items);
};

}
