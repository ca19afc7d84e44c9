#pragma once

#include "network/tcp/ContractBuilder.h"
#include "network/tcp/Family.h"

// The game's end of a family. Each table has a .cpp file of its own for this: all of them in one would hold
// up the build.
#define COMPILE_FAMILY(Name)                                                    \
    std::shared_ptr<Families::Name##Protocol<ClientSide>> Families::Make##Name( \
        std::vector<std::shared_ptr<ClientFamily>>& others) {                   \
        const auto family = std::make_shared<Name##Protocol<ClientSide>>();     \
        others.push_back(family);                                               \
        return family;                                                          \
    }
