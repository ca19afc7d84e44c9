#pragma once

#include <optional>

#include "platform/ui/Plate.h"
#include "ui/widgets/ControlState.h"

namespace Tovanel::UI {

using namespace Platform;

// Shows the state of a button or tab on the plate beside it and on what is written on that. Pressed, it sinks
// into its foot with its row of contents.
class StateLook final : public Component, public ShowsControlState {
  public:
    // What is left out stays as in the normal state.
    struct Colors {
        std::optional<Shades> fill, edge;
        std::optional<Color> foot, ink;
        FIELDS(fill, edge, foot, ink);
    };

    // For a button whose kind is known only to code: it takes that one's colours.
    void TakeLookOf(const StateLook& other);

    void ShowControlState(ControlState state, bool instant) override;
    void OnCreated() override { Paint(_other); }

    FIELDS(_inks, _ink, _selected, _disabled, _whileSelected);

  private:
    void Paint(const Colors* other);
    void Sink(bool sunk);

    std::vector<Ref<Graphic>> _inks;
    Color _ink{1, 1, 1, 1};
    Colors _selected, _disabled;
    std::vector<Ref<SceneObject>> _whileSelected;

    const Colors* _other = nullptr;  // that are shown in place of the plate's own
    Colors _own;
    bool _isSunk = false;
};

}
