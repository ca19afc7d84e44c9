#pragma once

#include "platform/text/TextElement.h"

namespace Tovanel::UI {

using namespace Platform;

// Lets the characters of the text beside it wave and shimmer.
class TextEffect final : public Component {
  public:
    // With the text as it is now.
    void Play();
    void OnUpdate() override;

    float waveSize = 5, waveTime = 5, waveInterval = 1;
    float blinkAlphaFrom = 0.5f, blinkAlphaTo = 1, blinkTime = 0.5f;
    FIELDS(waveSize, waveTime, waveInterval, blinkAlphaFrom, blinkAlphaTo, blinkTime);

  private:
    Ref<TextElement> _text;
    std::vector<TextCorner> _laidOut, _animated;
};

}
