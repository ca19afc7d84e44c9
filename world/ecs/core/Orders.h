#pragma once

#include <span>
#include <string_view>

#include "world/ecs/core/EngineId.h"

namespace World {

enum class WorldKind { Main, Tutorial };

}

// What each of the two worlds consists of, and in which order.
namespace World::Orders {

enum class In { Main, Tutorial, Both };

// Of mediators.
enum Trait : unsigned {
    Published = 1,  // screens can register with it
    PublishedInMain = 2,
    OwnProvider = 4,    // made when the world starts; without one an engine provides
    EarlyProvider = 8,  // made with the world, so that it hears the chat server connect
};

struct Row {
    std::string_view Name;
    In Worlds;
    unsigned Traits = 0;

    bool IsIn(WorldKind kind) const {
        return Worlds == In::Both || (Worlds == In::Main) == (kind == WorldKind::Main);
    }
    bool IsPublishedIn(WorldKind kind) const {
        return IsIn(kind) && (Traits & Published || (Traits & PublishedInMain && kind == WorldKind::Main));
    }
};

// In the order of their making.
std::span<const EngineId> Engines(WorldKind kind);
// In the order in which their providers are made.
std::span<const Row> Mediators();
// In the order in which their graphs are set up.
std::span<const Row> Sequencers();
std::span<const Row> Factories();

}
