#include "foundation/Reset.h"

#include <ranges>
#include <vector>

namespace Foundation {

namespace {

// Filled by static objects of other files, so it is made on first use.
std::vector<void (*)()>& Resets() {
    static std::vector<void (*)()> resets;
    return resets;
}

}

OnReset::OnReset(void (*reset)()) { Resets().push_back(reset); }

void ResetForTests() {
    for (const auto reset : Resets() | std::views::reverse) reset();
}

}
