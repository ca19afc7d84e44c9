/*
 * Collects clearing functions and runs them in the order they came when tests ask for a reset.
 */
#include "foundation/EventBus.h"

namespace Foundation::EventBus {

namespace {

std::vector<void (*)()>& Clearings() {
    static std::vector<void (*)()> clearings;
    return clearings;
}

}

void Details::OnReset(void (*clear)()) { Clearings().push_back(clear); }

void ResetForTests() {
    for (const auto clear : Clearings()) clear();
}

}
