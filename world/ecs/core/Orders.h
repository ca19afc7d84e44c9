#pragma once

#include <span>
#include <string_view>

#include "world/ecs/core/EngineId.h"

// What each of the two worlds has beside its engines, and in which order.
namespace World::Orders {

// Traits of mediators.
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

    bool IsIn(WorldKind kind) const { return World::IsIn(kind, Worlds); }
    bool IsPublishedIn(WorldKind kind) const {
        return IsIn(kind) && (Traits & Published || (Traits & PublishedInMain && kind == WorldKind::Main));
    }
};

// In the order in which their providers are made.
std::span<const Row> Mediators();
// In the order in which their graphs are set up.
std::span<const Row> Sequencers();
std::span<const Row> Factories();

}
