#pragma once

#include "platform/core/Fields.h"
#include "platform/core/Ref.h"
#include "platform/drawing/Renderer.h"

namespace Foundation {

using namespace Platform;

// Gives the renderer of its object a sorting layer and an order. A sprite's renderer keeps its own.
// Nothing uses it yet.
class RendererSortingLayer : public Component {
  public:
    int32_t sortingLayer = 0;
    int32_t sortingOrder = 0;
    FIELDS(sortingLayer, sortingOrder);

    Renderer* GetRenderer() const { return _renderer.Get(); }
    // After a change of the two.
    void Apply();

    void OnCreated() override;

  private:
    Ref<Renderer> _renderer;
};

}
