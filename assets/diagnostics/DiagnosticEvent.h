#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "assets/diagnostics/DiagnosticEventType.h"

namespace Foundation {

// Throws for a number that is no type. Nothing uses it yet.
std::string GetDisplayName(DiagnosticEventType eventType);

// Ids of what is no operation; theirs begin at 100.
namespace WellKnownDiagnosticEventIds {
constexpr int32_t InstanceCount = 0, Instantiations = 1, FrameRate = 2, HeapSize = 3, QueueSize = 4,
                  EventCount = 5;
}

namespace GraphNames {
constexpr const char* ResourceManager = "ResourceManager";
constexpr const char* InstanceCount = "InstanceCount";
constexpr const char* EventCount = "EventCount";
constexpr const char* FrameCount = "FrameCount";
constexpr const char* QueueCount = "QueueCount";
constexpr const char* MemoryCount = "MemoryCount";
}

// A point in one of the graphs that a profiling tool draws.
struct DiagnosticEvent {
    std::optional<std::vector<int32_t>> Dependencies;
    int32_t ID = 0;
    DiagnosticEventType Stream{};
    int32_t Frame = 0;
    int32_t Value = 0;
    std::string Graph;
    std::string DisplayName;

    std::vector<uint8_t> Serialize() const;
    // Throws for what is cut short.
    static DiagnosticEvent Deserialize(std::vector<uint8_t> bytes);

    std::string ToString() const;
    bool operator==(const DiagnosticEvent&) const = default;
};

}
