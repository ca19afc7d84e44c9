#pragma once

#include <vector>

#include "network/records/Items.h"
#include "platform/scene/ComponentFields.h"
#include "platform/text/TextElement.h"
#include "platform/ui/CanvasGroup.h"

namespace World {

using namespace Platform;

// How much anima of one element there is: its symbol, a glow that grows with it, and the count. In a change
// the animator beside it leads from the old count in front to the new one behind.
class AnimaGaugeView final : public Component {
  public:
    // What the animator's "isFull" is at this count.
    static float GetFullParameter(int32_t count, int32_t maxAnimaCount);

    Types::Element Element() const { return _element; }
    void UpdateAnimaCount(int32_t count);
    // One that the deck has no use for is dim, and doesn't glow.
    void SetAvailableAnima(bool isAvailableAnima);

    void OnCreated() override;
    void OnEnabled() override { ShowLevel(); }

    FIELDS(_element, _symbol, _backGauge, _frontGauge, _effects);

  private:
    void ShowLevel();

    Types::Element _element{};
    Ref<Graphic> _symbol;
    Ref<TextElement> _backGauge, _frontGauge;
    std::vector<Ref<Graphic>> _effects;
    int32_t _animaCount = 0;
};

}
