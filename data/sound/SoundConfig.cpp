#include "data/sound/SoundConfig.h"

#include <algorithm>
#include <ranges>

namespace Tovanel::Sound {

DATA_ASSET(SoundConfig);

namespace {

char Lower(char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; }

template <class List, class Test>
auto FirstOf(List&& list, const Test& test) {
    const auto found = std::ranges::find_if(list, test);
    return found == list.end() ? nullptr : &*found;
}

}

const UISoundDef* SoundConfig::FindUISound(std::string_view name) const {
    if (name.empty()) return nullptr;
    return FirstOf(UISoundDefs, [name](const UISoundDef& def) {
        return std::ranges::equal(def.Name, name, {}, &Lower, &Lower);
    });
}

const RestrictedSoundDef* SoundConfig::FindRestriction(SoundCategory category) const {
    return FirstOf(RestrictedSoundDefs, [=](const auto& def) { return def.Category == category; });
}

const SoundDuckingCategoryDef* SoundConfig::FindDucking(SoundCategory trigger) const {
    return FirstOf(DuckingDefs | std::views::reverse,
                   [=](const auto& def) { return def.TriggerCategory == trigger; });
}

}
