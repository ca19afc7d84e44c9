#include "world/hud/overhead/NamePlaces.h"

#include <algorithm>

namespace World {

std::vector<std::optional<float>> StepAside(std::span<const NamePlace> names, float highest,
                                            std::vector<Platform::Rect> taken) {
    std::vector<std::optional<float>> rises;
    for (const auto& [name, skill] : names) {
        Platform::Rect place = name;
        const auto isCovered = [&](const Platform::Rect& other) { return other.Overlaps(place); };
        for (auto other = taken.begin(); place.Y - name.Y <= highest && other != taken.end();) {
            other = std::ranges::find_if(taken, isCovered);
            if (other != taken.end()) place.Y = other->YMax();
        }
        const bool hasRoom = place.Y - name.Y <= highest;
        if (hasRoom) {
            taken.push_back(place);
            if (skill) taken.push_back({skill->X, skill->Y + place.Y - name.Y, skill->Width, skill->Height});
        }
        rises.push_back(hasRoom ? std::optional(place.Y - name.Y) : std::nullopt);
    }
    return rises;
}

}
