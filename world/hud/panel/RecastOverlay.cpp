/*
 * Shows the time left until a moment on the server's clock as a shrinking shade and, where there
 * is a text, as a number.
 */
#include "world/hud/panel/RecastOverlay.h"

#include "network/ServerTime.h"

namespace World {

COMPONENT(RecastOverlay);

// The panel outlives the connection by a few frames.
int64_t ServerTime() { return App::TryServerNow().value_or(0); }

bool RecastOverlay::Play(int64_t reusableTime) {
    const int64_t left = reusableTime - ServerTime();
    if (left <= 0) return false;
    _reusableTime = reusableTime;
    // The longest wait stays the full measure: with a total of 8000, a new time that is 4000 away
    // fills half the shade.
    _total = std::max(_total, left);
    Show(left);
    return true;
}

void RecastOverlay::Stop() {
    _total = 0;
    Show(0);
}

void RecastOverlay::OnUpdate() {
    if (!IsRunning()) return;
    if (const int64_t left = _reusableTime - ServerTime(); left > 0) return Show(left);
    // Stopping comes first, so that OnFinished can call Play again without its new run being wiped
    // out.
    Stop();
    OnFinished();
}

void RecastOverlay::Show(int64_t left) {
    if (_cooldownImage) _cooldownImage->SetFill(left > 0 ? std::min(1.0f, float(left) / float(_total)) : 0);
    if (!_seconds) return;
    // Rounded up, so 1 ms reads 0.1, 9900 ms reads 9.9 and 9901 ms reads 10.
    const int64_t tenths = (left + 99) / 100;
    std::string text;
    if (tenths >= 100) {
        text = std::to_string((tenths + 9) / 10);
    } else if (tenths > 0) {
        text = {char('0' + tenths / 10), '.', char('0' + tenths % 10)};
    }
    _seconds->SetText(std::move(text));
}

}
