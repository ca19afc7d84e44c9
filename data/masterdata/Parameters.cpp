/*
 * Holds the lookups that need a fallback or a range check on top of the plain getters.
 */
#include "data/masterdata/Parameters.h"

#include "platform/core/Log.h"

namespace Data {

using namespace Platform;

template <class TextKey>
void ParameterTable<TextKey>::LogMissing(const char* kind, std::string_view key) {
    Log::Error("Failed to load " + std::string(kind) + " key: " + std::string(key));
}

// LogMissing is defined in this file, so each kind of text key in use must be instantiated here.
template class ParameterTable<std::string>;
template class ParameterTable<int32_t>;

int32_t CommonParametersTable::TitleMusicTrackId() const {
    // TryGetId keeps a missing key out of the log.
    const int32_t* const id = TryGetId("TITLE_MUSIC_TRACK_ID");
    return id ? *id : 990000000;
}

int32_t CommonParametersTable::GetCharacterViewDisplayLevel(int32_t level) const {
    if (level < 1 || level > 5) level = 3;
    return GetInt("DISPLAY_CHARACTER_LEVEL_" + std::to_string(level));
}

int32_t CommonParametersTable::GetFpsLevel(int32_t level) const {
    // The default is not checked again: a 7 without a row ends as 30 in GetFps.
    if (level < 1 || level > 3) level = DefaultFpsLevel();
    return GetFps("CLIENT_FRAME_RATE_LEVEL_" + std::to_string(level));
}

int32_t CommonParametersTable::GetFps(std::string_view key) const {
    const int32_t fps = GetInt(key);
    return fps > 0 ? fps : 30;
}

}
