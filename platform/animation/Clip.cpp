#include "platform/animation/Clip.h"

#include <algorithm>

namespace Platform {

namespace {

const RegisterAsset<Clip> s_clip("Clip", &ReadDataAsset<Clip>);

// The time of the last one.
template <class T>
float Sort(std::vector<T>& list) {
    std::ranges::stable_sort(list, {}, &T::time);
    return list.empty() ? 0 : list.back().time;
}

}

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

void Clip::OnLoaded() {
    for (ClipCurve& curve : curves) length = std::max(length, Sort(curve.keys));
    length = std::max(length, Sort(events));
}

}
