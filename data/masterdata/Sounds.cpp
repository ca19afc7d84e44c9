/*
 * Turns sound rows into text through ToStringBuilder, for a track with the name of its category
 * instead of the number; Volume is not appended.
 */
#include "data/masterdata/Sounds.h"

#include "foundation/bytes/ToStringBuilder.h"

namespace Data {

using Foundation::ToStringBuilder;

std::string MusicTrackTable::MusicTrack::ToString() const {
    return ToStringBuilder(*this)
        .Append("category", Platform::NameOf(Category))
        .Append("priority", Priority)
        .Append("clipPath", ClipPath)
        .ToString();
}

std::string SoundEffectTable::SoundEffect::ToString() const {
    return ToStringBuilder(*this).Append("soundEntryPath", SoundEntryPath).ToString();
}

}
