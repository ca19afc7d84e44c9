#pragma once

#include "data/events/DialogEvents.h"
#include "foundation/ManagedBehaviour.h"
#include "world/views/warp/WarpButton.h"
#include "world/views/warp/WarpLine.h"

namespace World {

// The view of a way to another area: a line or a button.
class Warp : public Foundation::ManagedBehaviour {
  public:
    Ref<SceneObject> viewHolder;
    // The dialog of a refusal, without and with a message of the area's own.
    int32_t dialogDefaultId = 30000000, dialogMessageId = 30010000;
    int32_t dialogOKButtonId = Tovanel::Events::CommonButton::Ok;
    FIELDS(viewHolder, dialogDefaultId, dialogMessageId, dialogOKButtonId);

    void SetView(WarpLine& view);
    void SetView(WarpButton& view);
    void SetLine(int64_t warpDestinationArea, const glm::vec3& position, const glm::vec2& size,
                 bool available);
    void SetButton(int64_t warpDestinationArea, const glm::vec3& buttonPosition, Camera* hudCamera,
                   Types::WarpPointType type, bool available);

    bool IsAvailable() const { return _isAvailable; }
    // One that is not available shows its mark anyway.
    void DisplayNoEntry(bool display);
    // Tells which quests must be cleared first. False when there is nothing to tell.
    bool WarpProhibitionDialog() const;

  private:
    void SetDestination(int64_t warpDestinationArea, bool available);

    Ref<WarpLine> _warpLineView;
    Ref<WarpButton> _warpButtonView;
    bool _isAvailable = true, _displaysNoEntry = false;
    int64_t _warpDestinationAreaId = 0;
};

}
