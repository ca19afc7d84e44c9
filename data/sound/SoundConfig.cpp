/*
 * Looks up entries of the authored sound lists by name or category, giving null where none fits.
 * The pointers lead into the config's own vectors and hold only while those stay unchanged.
 */
#include "data/sound/SoundConfig.h"

#include <algorithm>
#include <ranges>

#include "platform/core/Words.h"

namespace Tovanel::Sound {

DATA_ASSET(SoundConfig);

namespace {

template <class List, class Test>
auto FirstOf(List&& list, const Test& test) {
    const auto found = std::ranges::find_if(list, test);
    return found == list.end() ? nullptr : &*found;
}

}

const UISoundDef* SoundConfig::FindUISound(std::string_view name) const {
    // Otherwise an entry whose name was left blank would match.
    if (name.empty()) return nullptr;
    return FirstOf(UISoundDefs, [wanted = Platform::LowerAscii(name)](const UISoundDef& def) {
        return Platform::LowerAscii(def.Name) == wanted;
    });
}

const RestrictedSoundDef* SoundConfig::FindRestriction(SoundCategory category) const {
    return FirstOf(RestrictedSoundDefs, [=](const auto& def) { return def.Category == category; });
}

const SoundDuckingCategoryDef* SoundConfig::FindDucking(SoundCategory trigger) const {
    // Read backwards, so of two entries for Voice the second is found.
    return FirstOf(DuckingDefs | std::views::reverse,
                   [=](const auto& def) { return def.TriggerCategory == trigger; });
}

}
