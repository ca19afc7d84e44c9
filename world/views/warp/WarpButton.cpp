/*
 * Fills in a warp sign standing in the world and turns taps on it into events. Setup places the
 * sign, hands the HUD camera to the trigger's canvas and shows an arrow by type. From then on the
 * trigger works without the sign: it posts its own world position on the event bus.
 */
#include "world/views/warp/WarpButton.h"

#include "data/events/GameEvents.h"
#include "foundation/EventBus.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Layers.h"
#include "platform/text/TextElement.h"
#include "platform/ui/Canvas.h"
#include "ui/widgets/AssetImage.h"
#include "ui/widgets/UIButton.h"
#include "ui/widgets/Wire.h"

namespace World {

COMPONENT(QuestWarpButtonEventTrigger);
COMPONENT(WarpButton);

void QuestWarpButtonEventTrigger::SetHudCamera(Camera* hudCamera) { canvas->SetCamera(hudCamera); }

void QuestWarpButtonEventTrigger::OnCreated() {
    Wire(button, Bind<&QuestWarpButtonEventTrigger::OnClickOpenNextAreaButton>(this),
         Tovanel::UI::Rearm::ByHand);
}

void QuestWarpButtonEventTrigger::OnClickOpenNextAreaButton() {
    // The button is wired to be rearmed by hand, so this comes before the enabled check: a tap
    // ignored while disabled must still start the wait, or the button would stay spent.
    button->ResetTriggerAfter(eventInterval);
    if (IsEnabled())
        Foundation::EventBus::Post(Tovanel::Events::QuestWarpButtonClickEvent{Object().WorldPosition()});
}

void WarpButton::Setup(const std::string& iconPath, const glm::vec3& buttonPosition, const std::string& name,
                       Camera* hudCamera, Types::WarpPointType type) {
    buttonViewRoot->SetWorldPosition(buttonPosition + glm::vec3(0, buttonOffsetY, 0));
    warpName->SetText(name);
    Object().SetName(name);
    Object().SetLayerRecursively(Layers::HUD);
    questWarpButtonEventTrigger->SetHudCamera(hudCamera);
    areaImage->Setup(iconPath);

    // Arrows are only switched on here, so a single one shows only if all four start inactive.
    switch (type) {
        case Types::WarpPointType::ButtonLeft:
            return leftArrow->SetActive(true);
        case Types::WarpPointType::ButtonRignt:
            return rightArrow->SetActive(true);
        case Types::WarpPointType::ButtonUp:
            return upArrow->SetActive(true);
        case Types::WarpPointType::ButtonDown:
            return downArrow->SetActive(true);
        default:
            Log::Error(Format("未対応のボタンタイプです {0}", type));
    }
}

}
