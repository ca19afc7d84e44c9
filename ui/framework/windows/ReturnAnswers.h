#pragma once

#include "platform/scene/OptionalRef.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/framework/UIBehaviourHooks.h"

namespace Tovanel::UI {

// Gives a question its main answer at Return, once it could be read.
class ReturnAnswers final : public UIBehaviour, public IUpdatableBehaviour {
  public:
    // A button. Without one Return answers nothing.
    OptionalRef<SceneObject> answer;
    FIELDS_AFTER(UIBehaviour, answer);

    void OnUpdate() override;

  private:
    double _countsFrom = 0;
};

}
