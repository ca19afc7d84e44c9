/*
 * Finds the renderer once, when the component is created, and copies the layer and the order to
 * it.
 */
#include "foundation/RendererSortingLayer.h"

#include "platform/drawing/SpriteRenderer.h"
#include "platform/scene/ComponentFields.h"

namespace Foundation {

COMPONENT(RendererSortingLayer);

void RendererSortingLayer::OnCreated() {
    Renderer* const renderer = Object().Get<Renderer>();
    // This compares the exact type: a class derived from SpriteRenderer would still be taken.
    if (renderer && typeid(*renderer) != typeid(SpriteRenderer)) _renderer = renderer;
    Apply();
}

void RendererSortingLayer::Apply() {
    if (!_renderer) return;
    _renderer->sortingLayer = sortingLayer;
    _renderer->sortingOrder = sortingOrder;
}

}
