#pragma once

#include "server/Family.h"
#include "server/Gate.h"

namespace Server {

template <class T>
std::shared_ptr<T> Gate::Make() {
    auto family = std::make_shared<T>();
    _families.emplace(family->Id, family);
    return family;
}

// The servers' end of a family, in a .cpp file for each table.
#define COMPILE_FAMILY(Name) \
    template std::shared_ptr<Network::Families::Name##Protocol<ServerSide>> Gate::Make();

}
