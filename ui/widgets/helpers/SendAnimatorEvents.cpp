/*
 * Forwards the state callbacks of an animator to components on the animator's object. Four flags
 * choose which callbacks go out, and they all pass through one template that finds the receivers
 * anew at each call.
 */
#include "ui/widgets/helpers/SendAnimatorEvents.h"

#include "platform/scene/ComponentFields.h"

namespace Tovanel::UI {

COMPONENT(SendAnimatorEvents);

// The method pointer passed in also settles which interface is searched for, so a component hears
// only of the kinds that it implements.
template <class Receiver>
void SendAnimatorEvents::Send(void (Receiver::*hook)(Animator&, int, const std::string&), Animator& animator,
                              int layer) const {
    for (Receiver* receiver : animator.Object().GetAll<Receiver>())
        (receiver->*hook)(animator, layer, name.empty() ? state : name);
}

void SendAnimatorEvents::OnStateEnter(Animator& animator, int layer) {
    if (enter) Send(&IAnimatorEvent_OnStateEnter::Animator_OnStateEnter, animator, layer);
}

void SendAnimatorEvents::OnStateUpdate(Animator& animator, int layer) {
    if (update) Send(&IAnimatorEvent_OnStateUpdate::Animator_OnStateUpdate, animator, layer);
}

void SendAnimatorEvents::OnStateExit(Animator& animator, int layer) {
    if (exit) Send(&IAnimatorEvent_OnStateExit::Animator_OnStateExit, animator, layer);
}

void SendAnimatorEvents::OnStateIK(Animator& animator, int layer) {
    if (iK) Send(&IAnimatorEvent_OnStateIK::Animator_OnStateIK, animator, layer);
}

}
