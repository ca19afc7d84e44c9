#pragma once

#include <vector>

#include "network/records/News.h"

namespace Platform {
class Rectangle;
}

namespace Tovanel::UI {

// In the root GeneralInformationWindow: the lower edge of the panel, below which the telop stays.
struct IAdjusterAnchor {
    virtual Platform::Rectangle& AdjusterAnchor() = 0;
};

// The articles that are not over, by their start. Each is trimmed so that it hides none of a higher rank.
std::vector<Types::TelopArticle> ScheduleTelops(std::vector<Types::TelopArticle> articles, int64_t now);

}
