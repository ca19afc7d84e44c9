#pragma once

#include "network/records/Areas.h"
#include "world/views/ViewTypes.h"

namespace Platform {
class Camera;
class Canvas;
class TextElement;
}

namespace Tovanel::UI {
class AssetImage;
class UIButton;
}

namespace World {

// A tap on a warp button asks the player's character to walk there.
class QuestWarpButtonEventTrigger : public Component {
  public:
    Ref<Tovanel::UI::UIButton> button;
    Ref<Canvas> canvas;
    // Seconds until it takes the next tap.
    float eventInterval = 2;
    FIELDS(button, canvas, eventInterval);

    void SetHudCamera(Camera* hudCamera);

    void OnCreated() override;

  private:
    void OnClickOpenNextAreaButton();
};

// A sign in the field that shows the way to another area.
class WarpButton : public Component {
  public:
    Ref<SceneObject> buttonViewRoot;
    Ref<TextElement> warpName;
    Ref<Tovanel::UI::UIButton> button;
    float buttonOffsetY = 0;
    Ref<QuestWarpButtonEventTrigger> questWarpButtonEventTrigger;
    Ref<SceneObject> leftArrow, rightArrow, upArrow, downArrow;
    Ref<Tovanel::UI::AssetImage> areaImage;
    Ref<SceneObject> noEntryMark;
    FIELDS(buttonViewRoot, warpName, button, buttonOffsetY, questWarpButtonEventTrigger, leftArrow,
           rightArrow, upArrow, downArrow, areaImage, noEntryMark);

    void Setup(const std::string& iconPath, const glm::vec3& buttonPosition, const std::string& name,
               Camera* hudCamera, Types::WarpPointType type);
    void DisplayNoEntryMark(bool display) { noEntryMark->SetActive(display); }
};

}
