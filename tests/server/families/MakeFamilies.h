/*
 * Builds a family into the list that owns it, and lets each table's file instantiate this by
 * macro.
 */
#pragma once

#include "tests/server/Wire.h"

namespace Wire {

template <template <class> class Protocol>
Protocol<Side>& Make(Families& families) {
    families.push_back(std::make_unique<Protocol<Side>>());
    return static_cast<Protocol<Side>&>(*families.back());
}

#define COMPILE_FAMILY(Name) template Network::Families::Name##Protocol<Side>& Make(Families& families);

}
