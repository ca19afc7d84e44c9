#pragma once

#include "platform/ui/controls/ScrollView.h"
#include "platform/ui/touch/Dispatch.h"

namespace Tovanel::UI {

using namespace Platform;

namespace FindInterface {

// With all components of the nearest object above that has any which take the event.
template <class Taker, class Action>
void DoParentEventSystemHandler(const SceneObject& self, const Action& action) {
    Dispatch::Send<Taker>(Dispatch::FindTaker<Taker>(self.Parent()), action);
}

}

// Leaves a drag across its own direction to what scrolls around it. Nothing uses it yet.
class NestedScrollRect final : public ScrollView {
  public:
    void OnPotentialDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;

    FIELDS_AFTER(ScrollView);

  private:
    template <class Taker>
    void PassUp(void (Taker::*hook)(PointerEvent&), PointerEvent& event);

    bool _routeToParent = false;
};

}
