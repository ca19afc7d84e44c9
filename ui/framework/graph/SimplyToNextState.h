#pragma once

#include "ui/framework/UIBehaviour.h"

namespace Tovanel::UI {

// A node that only leads on: as soon as it starts or, if it is manual, when it is asked to.
class SimplyToNextState : public UIBehaviourWithEnvet {
  public:
    void RequestTransition();

    void OnStart() override;

    UITransitionDestination toNext;
    bool atEndOfFrame = false;
    bool isManual = false;
    FIELDS_AFTER(UIBehaviourWithEnvet, toNext, atEndOfFrame, isManual);
    CALLS(RequestTransition);

  private:
    Routine<> LeadOnAtEndOfFrame();
};

}
