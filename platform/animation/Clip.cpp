/*
 * Loads clips from authored text or from the packed form that Pack writes. ReadClip, registered
 * for "Clip", chooses between them by the mark at the front of the bytes, and refuses a clip that
 * loops with events but has next to no length. OnLoaded sorts keys and events by time and
 * stretches the length to hold them.
 */
#include "platform/animation/Clip.h"

#include <algorithm>

#include "platform/core/PackedLists.h"

namespace Platform {

namespace {

constexpr std::string_view FileMark = "CLIP1";

// Its events would be called without end in a single frame.
bool LoopsOnTheSpot(const Clip& clip) {
    // Written as a negation, so that a length that is not a number counts as too short as well.
    return clip.loop && !clip.events.empty() && !(clip.length >= 0.001f);
}

Result<std::shared_ptr<void>> ReadClip(const std::string& address, std::string_view bytes,
                                       AssetFinder& assets) {
    if (!bytes.starts_with(FileMark)) {
        auto read = ReadDataAsset<Clip>(address, bytes, assets);
        if (read && LoopsOnTheSpot(*std::static_pointer_cast<Clip>(*read)))
            return Failure{address + " loops with events, and has no length"};
        return read;
    }
    // The reads follow the order of the writes in Pack; a field added to one needs the same place
    // in the other.
    PackedReader reader(bytes, FileMark);
    const auto clip = std::make_shared<Clip>();
    uint32_t loop = 0;
    reader.Read(clip->length);
    reader.Read(clip->StepsPerSecond);
    reader.Read(loop);
    clip->loop = loop;
    clip->Bones.resize(reader.Count(4 * sizeof(uint32_t)));
    for (BoneTrack& track : clip->Bones) {
        reader.Read(track.Path);
        reader.Read(track.Positions);
        reader.Read(track.Rotations);
        reader.Read(track.Scales);
    }
    clip->events.resize(reader.Count(3 * sizeof(uint32_t)));
    for (ClipEvent& event : clip->events) {
        reader.Read(event.time);
        reader.Read(event.call);
        reader.Read(event.number);
    }
    // These are calculated with everywhere, so that no damaged number may get that far.
    const auto isWithin = [](float number, float most) { return number >= 0 && number <= most; };
    bool isSound = isWithin(clip->length, 3600) && isWithin(clip->StepsPerSecond, 1000);
    for (const ClipEvent& event : clip->events) isSound = isSound && isWithin(event.time, clip->length);
    if (!reader.IsWhole() || !isSound || LoopsOnTheSpot(*clip))
        return Failure{address + " is no clip, or it is damaged"};
    // No event lies past the length by now, so this sorts them and leaves the length as it was.
    clip->OnLoaded();
    return std::shared_ptr<void>(clip);
}
const RegisterAsset<Clip> s_clip("Clip", &ReadClip);

// The time of the last one.
template <class T>
float Sort(std::vector<T>& list) {
    // Stable, since two keys at one time make a jump and must keep their authored order.
    std::ranges::stable_sort(list, {}, &T::time);
    return list.empty() ? 0 : list.back().time;
}

}

// Fills a value of its own first, so that a failure leaves the target as it was. [1, 2, 3] gives
// Count 3 and a fourth number of 0; an empty list or one of five fails.
bool ReadJson(const JsonValue& from, ClipValue& to) {
    ClipValue read;
    if (from.IsList()) {
        read.Count = int(from.Size());
        if (read.Count < 1 || read.Count > 4) return false;
        for (int i = 0; i < read.Count; ++i)
            if (!from.Element(size_t(i)).Get(read.Numbers[i])) return false;
    } else {
        bool set = false;
        if (!from.Get(read.Numbers.x) && !from.Get(set)) return false;
        if (set) read.Numbers.x = 1;
        read.Count = 1;
    }
    to = read;
    return true;
}

std::string Clip::Pack() const {
    PackedWriter writer(FileMark);
    writer.Put(length);
    writer.Put(StepsPerSecond);
    writer.Put(uint32_t(loop));
    writer.Put(uint32_t(Bones.size()));
    for (const BoneTrack& track : Bones) {
        writer.Put(track.Path);
        writer.Put(track.Positions);
        writer.Put(track.Rotations);
        writer.Put(track.Scales);
    }
    writer.Put(uint32_t(events.size()));
    for (const ClipEvent& event : events) {
        writer.Put(event.time);
        writer.Put(event.call);
        writer.Put(event.number);
    }
    return writer.Take();
}

void Clip::OnLoaded() {
    for (ClipCurve& curve : curves) length = std::max(length, Sort(curve.keys));
    // With no length given, keys until 0.2 and an event at 0.5, the length becomes 0.5; a longer
    // authored one stays.
    length = std::max(length, Sort(events));
    if (LoopsOnTheSpot(*this)) throw ArgumentError("a clip that loops with events needs a length");
}

}
