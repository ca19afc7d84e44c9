/*
 * Leads on to the next node at start or on request, either at once or from a routine that first
 * waits for the frame to end.
 */
#include "ui/framework/graph/SimplyToNextState.h"

#include "platform/core/Waits.h"

namespace Tovanel::UI {

COMPONENT(SimplyToNextState);

void SimplyToNextState::OnStart() {
    UIBehaviourWithEnvet::OnStart();
    if (!isManual) RequestTransition();
}

void SimplyToNextState::RequestTransition() {
    if (!atEndOfFrame) return Transition(toNext);
    Start(LeadOnAtEndOfFrame());
}

Routine<> SimplyToNextState::LeadOnAtEndOfFrame() {
    co_await EndOfFrame();
    Transition(toNext);
}

}
