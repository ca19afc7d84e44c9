#pragma once

#include "network/records/Profiles.h"
#include "ui/cards/sorting/SortFilter.h"

namespace Tovanel::UI {

// A character in a list, with the reasons for being in it.
struct SimpleProfilePlus {
    Types::SimpleProfile Simple;
    bool TagRecommend = false, TagFollow = false, TagArea = false;
    bool Selected = false;
};

// How lists of characters are sorted and filtered.
namespace CharacterCatalog {

using Character = std::shared_ptr<SimpleProfilePlus>;

// The group of the three switches above a list, and its elements.
inline constexpr int32_t TagGroup = 10, TagFollow = 1, TagRecommend = 2, TagArea = 3;

const UI::SortItemFuncs<Character>& SortItemFuncs();
FilterItemFuncs<Character> NewFilterItemFuncs(const std::string& keyFilterGroups);

}

}
