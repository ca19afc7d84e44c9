#pragma once

#include "network/tcp/ContractBuilder.h"
#include "network/tcp/Family.h"

namespace Network {

template <class Family>
std::shared_ptr<Family> ContractBuilder::Make() {
    const auto family = std::make_shared<Family>();
    _families.push_back(family);
    return family;
}

// The game's end of a family. Each table has a .cpp file of its own for this: all of them in one would hold
// up the build.
#define COMPILE_FAMILY(Name) \
    template std::shared_ptr<Families::Name##Protocol<ClientSide>> ContractBuilder::Make();

}
