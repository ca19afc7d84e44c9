/*
 * Keeps a static list of the ceilings that are enabled and finds the lowest edge among those over
 * a part of the screen. The caller's numbers are fractions of the screen, the places are in its
 * pixels.
 */
#include "ui/widgets/Ceiling.h"

#include <algorithm>
#include <vector>

#include "platform/scene/ComponentFields.h"
#include "platform/system/Device.h"
#include "platform/ui/Sight.h"

namespace Tovanel::UI {

COMPONENT(Ceiling);

namespace {

std::vector<const Ceiling*> s_ceilings;

}

void Ceiling::OnEnabled() { s_ceilings.push_back(this); }
void Ceiling::OnDisabled() { std::erase(s_ceilings, this); }

float Ceiling::HeightOver(float left, float right) {
    const glm::vec2 screen(Device::ScreenWidth(), Device::ScreenHeight());
    float height = 1;
    // On a screen of 1000 by 800, 0.25 to 0.5 spans 250 to 500. A ceiling from 400 to 700 whose
    // lower edge is at 600 gives 0.75; without an overlap it stays 1.
    for (const Ceiling* ceiling : s_ceilings) {
        const auto place = Sight::PlaceOf(ceiling->Object());
        if (place && place->XMin() < right * screen.x && left * screen.x < place->XMax())
            height = std::min(height, place->YMin() / screen.y);
    }
    return height;
}

}
