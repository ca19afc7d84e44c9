#include "world/hud/overhead/NamePlaces.h"

#include <algorithm>

namespace World {

std::vector<std::optional<float>> StepAside(std::span<const Platform::Rect> names, float highest) {
    std::vector<std::optional<float>> rises;
    std::vector<Platform::Rect> placed;
    for (const Platform::Rect& name : names) {
        Platform::Rect place = name;
        const auto isCovered = [&](const Platform::Rect& other) { return other.Overlaps(place); };
        for (auto other = placed.begin(); place.Y - name.Y <= highest && other != placed.end();) {
            other = std::ranges::find_if(placed, isCovered);
            if (other != placed.end()) place.Y = other->YMax();
        }
        const bool hasRoom = place.Y - name.Y <= highest;
        if (hasRoom) placed.push_back(place);
        rises.push_back(hasRoom ? std::optional(place.Y - name.Y) : std::nullopt);
    }
    return rises;
}

}
