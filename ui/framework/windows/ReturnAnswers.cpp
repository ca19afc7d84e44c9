#include "ui/framework/windows/ReturnAnswers.h"

#include "platform/frame/Clock.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/controls/Selection.h"
#include "ui/framework/overlays/TouchBlocker.h"
#include "ui/framework/overlays/UIBlocker.h"
#include "ui/widgets/input/InputField.h"

namespace Tovanel::UI {

COMPONENT(ReturnAnswers);

namespace {

constexpr double ReadingSeconds = 0.5;

}

// A Return that was meant for a field, or for what was there before, is no answer.
void ReturnAnswers::OnUpdate() {
    const UIBlocker* const blocker = UIBlocker::Get();
    const bool isInFront = blocker && blocker->IsBehind(GetUIParent()) && !TouchBlocker::IsBlocking();
    if (!isInFront || Utility::InputField::IsAnyEdited()) {
        _countsFrom = Clock::RealTime() + ReadingSeconds;
    } else {
        Selection::Select(Clock::RealTime() >= _countsFrom ? answer.Get() : nullptr);
    }
}

}
