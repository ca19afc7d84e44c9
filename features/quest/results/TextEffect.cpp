/*
 * Moves and fades a text's corners on each update, working from the layout that Play kept, so that
 * the offsets never add up.
 */
#include "features/quest/results/TextEffect.h"

#include <cmath>

#include "platform/frame/Clock.h"

namespace Tovanel::UI {

COMPONENT(TextEffect);

void TextEffect::Play() {
    _text = Object().Get<TextElement>();
    // Brings the layout up to date first, or the corners could belong to an earlier text.
    _text->UpdateNow();
    _animated = _laidOut = _text->Corners();
}

void TextEffect::OnUpdate() {
    if (!_text || _laidOut.empty()) return;
    const float time = float(Clock::GameTime());
    // The sine is brought from -1..1 to 0..1, so alpha swings between the two blink values.
    const float alpha = std::lerp(blinkAlphaFrom, blinkAlphaTo, std::sin(2 * time / blinkTime) * 0.5f + 0.5f);
    for (size_t corner = 0; corner < _laidOut.size(); ++corner) {
        // Four corners make a character: corners 4 to 7 share character 1 and move as one.
        const size_t character = corner / 4;
        _animated[corner].Place.y =
            _laidOut[corner].Place.y + waveSize * std::sin(time * waveTime + waveInterval * float(character));
        // Only the top byte, the alpha, is replaced; 0.5 becomes 127.
        _animated[corner].Color = (_laidOut[corner].Color & 0x00ffffff) | uint32_t(alpha * 255) << 24;
    }
    _text->SetCorners(_animated);
}

}
