#include "world/hud/overhead/NamePlaces.h"

#include <array>

namespace World {

namespace {

using Platform::Rect;

Rect Raised(Rect place, float rise) {
    place.Y += rise;
    return place;
}

// How far these have to rise together so that none of them covers what is taken.
std::optional<float> RiseOver(const std::vector<Rect>& taken, std::span<const Rect> places, float highest) {
    float rise = 0;
    for (bool isCovered = true; isCovered && rise <= highest;) {
        isCovered = false;
        for (const Rect& other : taken) {
            for (const Rect& place : places) {
                // Rounded, it may still touch what it has just risen over.
                const float over = other.YMax() - place.Y;
                if (over <= rise || !other.Overlaps(Raised(place, rise))) continue;
                rise = over;
                isCovered = true;
            }
        }
    }
    return rise <= highest ? std::optional(rise) : std::nullopt;
}

}

std::vector<std::optional<float>> StepAside(std::span<const NamePlace> names, float highest,
                                            std::vector<Rect> taken) {
    std::vector<std::optional<float>> rises;
    for (const auto& [name, skill] : names) {
        std::optional<float> rise;
        // For the moment that it is shown, a skill's name may go higher.
        if (skill) rise = RiseOver(taken, std::array{name, *skill}, 2 * highest);
        if (!rise) rise = RiseOver(taken, std::array{name}, highest);
        if (rise) {
            taken.push_back(Raised(name, *rise));
            if (skill) taken.push_back(Raised(*skill, *rise));
        }
        rises.push_back(rise);
    }
    return rises;
}

}
