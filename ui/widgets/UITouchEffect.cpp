/*
 * Answers a press with a burst of particles at the first finger's place. The effect is made from
 * its template on the first press that gives a local point; later presses move that same object
 * and emit from it again.
 */
#include "ui/widgets/UITouchEffect.h"

#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/touch/Pointers.h"

namespace Tovanel::UI {

COMPONENT(UITouchEffect);

void UITouchEffect::OnStart() { Pointers::OnPressed += Bind<&UITouchEffect::OnPressed>(this); }

void UITouchEffect::OnPressed(std::span<const PointerRecord> fingers) {
    if (fingers.empty()) return;
    const auto place = ScreenToLocal(Need(Object().Get<Rectangle>()), fingers.front().Position,
                                     Need(Object().GetAbove<Canvas>()).TouchCamera());
    if (!place) return;
    if (!_effect) _effect = Instantiate(_templateTouchEffect, &Object());
    _effect->SetLocalPosition({*place, 0});
    for (ParticleSystem* sparks : _effect->GetAllBelow<ParticleSystem>()) {
        sparks->simulationSpeed = _simulationSpeed;
        // A tenth of the system's maximum for one press: 100 gives 10.
        sparks->Emit(sparks->maximum / 10);
    }
}

}
