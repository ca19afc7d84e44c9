#include "ui/widgets/Ceiling.h"

#include <algorithm>
#include <vector>

#include "platform/drawing/Camera.h"
#include "platform/scene/ComponentFields.h"
#include "platform/system/Device.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Rectangle.h"

namespace Tovanel::UI {

COMPONENT(Ceiling);

namespace {

std::vector<const Ceiling*> s_ceilings;

}

void Ceiling::OnEnabled() { s_ceilings.push_back(this); }
void Ceiling::OnDisabled() { std::erase(s_ceilings, this); }

float Ceiling::HeightOver(float left, float right) {
    float height = 1;
    for (const Ceiling* ceiling : s_ceilings) {
        // It makes room itself for the information panel.
        const CanvasGroup* const group = ceiling->Object().GetAbove<CanvasGroup>();
        if (group && group->Alpha() == 0) continue;
        const Canvas* const canvas = ceiling->Object().GetAbove<Canvas>();
        const Camera* const camera = canvas ? canvas->TouchCamera() : nullptr;
        const glm::vec2 screen = camera ? glm::vec2(camera->PixelWidth(), camera->PixelHeight())
                                        : glm::vec2(Device::ScreenWidth(), Device::ScreenHeight());
        const auto onScreen = [&](const glm::vec3& corner) {
            return glm::vec2(camera ? camera->ToScreen(corner) : corner) / screen;
        };
        const auto corners = Need(ceiling->Object().Get<Rectangle>()).WorldCorners();
        const glm::vec2 lower = onScreen(corners[0]), upper = onScreen(corners[2]);
        if (lower.x < right && left < upper.x) height = std::min(height, lower.y);
    }
    return height;
}

}
