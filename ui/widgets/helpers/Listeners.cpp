/*
 * Passes on size changes, switching on and off, and the end of a particle system. Where a listener
 * has both authored calls and a code event, the authored calls run first.
 */
#include "ui/widgets/helpers/Listeners.h"

#include "platform/animation/ParticleSystem.h"
#include "platform/frame/Loop.h"
#include "platform/scene/ComponentFields.h"

namespace Tovanel::UI {

COMPONENT(DimensionsChangeListener);
COMPONENT(EnableListener);
COMPONENT(ParticleSystemStoppedListener);
COMPONENT(OnDropTrigger);

void DimensionsChangeListener::OnSizeChanged() {
    for (const AuthoredCall& call : onDimensionsChange) call.Run();
    OnDimensionsChange.Raise(Need(Object().Get<Rectangle>()));
}

void EnableListener::OnEnabled() {
    for (const AuthoredCall& call : onEnable) call.Run();
    OnEnable.Raise();
}

void EnableListener::OnDisabled() {
    // Being disabled by the end of the game is passed over unless the template asks for it.
    if (Loop::IsQuitting() && !workWithApplicationQuit) return;
    for (const AuthoredCall& call : onDisable) call.Run();
    OnDisable.Raise();
}

void ParticleSystemStoppedListener::OnCreated() {
    Need(Object().Get<ParticleSystem>()).Stopped += Bind<&ParticleSystemStoppedListener::OnStopped>(this);
}

// With `once` the action is taken out of its field before it is called.
void ParticleSystemStoppedListener::OnStopped() { (once ? TakeOut(action) : action)(); }

}
