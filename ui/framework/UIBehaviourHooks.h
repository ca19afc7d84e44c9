#pragma once

// What a screen's behaviour may want to hear of: it derives from these beside UIBehaviour.
namespace Tovanel::UI {

#define UI_HOOK(Interface, Hook) \
    class Interface {            \
      public:                    \
        virtual void Hook() = 0; \
                                 \
      protected:                 \
        ~Interface() = default;  \
    }

// While it is started: the back key, the exit button or a tap beside the window; every frame.
UI_HOOK(ICloseTriggerReceiver, OnCloseTriggered);
UI_HOOK(IUpdatableBehaviour, OnUpdate);

// Whenever its node is entered, before it starts.
UI_HOOK(IPresetCaption, SetPresetCaption);

// A window has reached its exit: all its behaviours, then all of its opener's, started or not.
UI_HOOK(ITransitionEndToExitNode, OnTransitionEndToExitNode);
UI_HOOK(ITransitionEndToExitNodeReceiver, OnReceiveTransitionEndToExitNode);

// A window has opened: the stationary behaviours and those of the node that is left, then all of the
// window's.
UI_HOOK(ITransitionEndToSubWindowNode, OnTransitionEndToSubWindowNode);
UI_HOOK(ITransitionEndToSubWindowNodeReceiver, OnReceiveTransitionEndToSubWindowNode);

// A window has closed: the stationary behaviours and those of the node that follows.
UI_HOOK(ITransitionEndFromSubWindowNode, OnTransitionEndFromSubWindowNode);

// A door's window could not be had, and the screen stays where it is: the started behaviours.
UI_HOOK(ISubWindowFailedReceiver, OnSubWindowFailed);

#undef UI_HOOK

}
