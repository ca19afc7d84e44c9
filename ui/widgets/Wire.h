#pragma once

#include "ui/widgets/UIButton.h"

// Binds a button's click, once, in OnCreated. A button that is not set is left alone.
namespace Tovanel::UI {

inline constexpr double RearmSeconds = 0.2;

// When the button can click again: a moment later, or when somebody calls ResetTrigger.
enum class Rearm { Soon, ByHand };

void Wire(const Ref<UIButton>& button, Delegate<void()> action, Rearm rearm = Rearm::Soon);

// The click starts a routine of the owner, and the button can click again when that has ended, however it
// does.
void WireRoutine(Component& owner, const Ref<UIButton>& button, Delegate<Routine<>()> routine);

}
