/*
 * Shows and hides the shadow through its renderer alone, so its object stays active and can still
 * be moved.
 */
#include "world/views/skeleton/ShadowView.h"

#include "foundation/numbers/VectorExtensions.h"
#include "platform/drawing/SpriteRenderer.h"
#include "platform/scene/ComponentFields.h"

namespace World {

COMPONENT(ShadowView);

bool ShadowView::IsActive() const { return shadow->IsEnabled(); }

void ShadowView::SetActive(bool active) { shadow->SetEnabled(active); }

void ShadowView::SetPositionX(float x) {
    // World y and z stay as they are.
    Object().SetWorldPosition(Foundation::WithX(Object().WorldPosition(), x));
}

}
