/*
 * Paints a plate and the graphics written on it for a control state. Selected and disabled have
 * colours that replace the plate's own where given; pressed and normal use its own, and pressed
 * also sinks it. Paint remembers the plate's own colours while no others are shown, which is what
 * makes the way back possible.
 */
#include "ui/widgets/StateLook.h"

#include "platform/scene/ComponentFields.h"
#include "platform/ui/LayoutGroup.h"

namespace Tovanel::UI {

COMPONENT(StateLook);

void StateLook::TakeLookOf(const StateLook& other) {
    const Colors* const shown = _other;
    // Goes back to the own colours first, so that the last Paint takes the copied ones as the
    // plate's own. The selected and disabled colours are not copied.
    Paint(nullptr);
    _ink = other._ink;
    Plate* const plate = Object().Get<Plate>();
    if (const Plate* const from = other.Object().Get<Plate>(); plate && from) {
        plate->SetFill(from->Fill());
        plate->SetEdge(from->Edge());
        plate->SetFoot(from->Foot());
    }
    Paint(shown);
}

void StateLook::ShowControlState(ControlState state, bool) {
    Sink(state == ControlState::Pressed);
    Paint(state == ControlState::Selected   ? &_selected
          : state == ControlState::Disabled ? &_disabled
                                            : nullptr);
    for (const Ref<SceneObject>& object : _whileSelected)
        if (object) object->SetActive(state == ControlState::Selected);
}

void StateLook::Paint(const Colors* other) {
    if (Plate* const plate = Object().Get<Plate>()) {
        // Reads the plate only while it shows its own colours; otherwise the selected ones would
        // be kept as its own. The first call always reads, so the values used below are set.
        if (!_other) _own = {plate->Fill(), plate->Edge(), plate->Foot(), _ink};
        const Colors& colors = other ? *other : _own;
        plate->SetFill(colors.fill.value_or(*_own.fill));
        plate->SetEdge(colors.edge.value_or(*_own.edge));
        plate->SetFoot(colors.foot.value_or(*_own.foot));
    }
    _other = other;
    for (const Ref<Graphic>& graphic : _inks)
        if (graphic) graphic->SetColor(other && other->ink ? *other->ink : _ink);
}

void StateLook::Sink(bool sunk) {
    Plate* const plate = Object().Get<Plate>();
    // The padding changes by steps, so a repeated state must stop here or the contents would move
    // twice.
    if (!plate || std::exchange(_isSunk, sunk) == sunk) return;
    plate->SetSunk(sunk);
    plate->SetTint(sunk ? Color(0.92f, 0.92f, 0.92f, 1) : Color(1));
    if (LayoutGroup* const contents = Object().Get<LayoutGroup>()) {
        const float way = sunk ? plate->FootHeight() : -plate->FootHeight();
        // With a foot of 6, top grows by 6 and bottom shrinks by 6: the contents move down while
        // the total height stays. Rising reverses both.
        contents->padding.top += way;
        contents->padding.bottom -= way;
        MarkForLayout(Object());
    }
}

}
