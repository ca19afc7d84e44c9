#pragma once

#include <string>
#include <vector>

#include "ui/cards/sorting/CharacterCatalog.h"

namespace Tovanel::UI {

// Lists share their entries, which carry a tick.
using CharacterList = std::vector<CharacterCatalog::Character>;

CharacterList ListOf(const std::vector<Types::SimpleProfile>& profiles);

// Icons and members, of parties as of groups.
namespace GroupUtility {

int32_t DefaultGroupIconId();
// The default for one that has no row.
int32_t NormalizeGroupIconId(int32_t src);
// Empty for one that has no row.
std::string IconAddress(int64_t iconId);

// Those of `src` with these ids, in the order of the ids.
CharacterList Intersect(const CharacterList& src, const std::vector<int64_t>& characterIds);
std::vector<int64_t> IdsOf(const CharacterList& characters);

}

}
