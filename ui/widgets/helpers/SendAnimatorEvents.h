#pragma once

#include "platform/animation/Animator.h"

namespace Tovanel::UI {

using namespace Platform;

// What a component beside an animator may want to hear of its states.
struct IAnimatorEvent_OnStateEnter {
    virtual void Animator_OnStateEnter(Animator& animator, int layer, const std::string& name) = 0;
};
struct IAnimatorEvent_OnStateUpdate {
    virtual void Animator_OnStateUpdate(Animator& animator, int layer, const std::string& name) = 0;
};
struct IAnimatorEvent_OnStateExit {
    virtual void Animator_OnStateExit(Animator& animator, int layer, const std::string& name) = 0;
};
struct IAnimatorEvent_OnStateIK {
    virtual void Animator_OnStateIK(Animator& animator, int layer, const std::string& name) = 0;
};

// Tells those components of one state of the animator. Nothing uses it yet.
class SendAnimatorEvents final : public AnimatorBehaviour {
  public:
    // What they are told that it is called; the state's own name where there is none.
    std::string name;
    bool enter = false, update = false, exit = false, iK = false;
    FIELDS_AFTER(AnimatorBehaviour, name, enter, update, exit, iK);

    void OnStateEnter(Animator& animator, int layer) override;
    void OnStateUpdate(Animator& animator, int layer) override;
    void OnStateExit(Animator& animator, int layer) override;
    void OnStateIK(Animator& animator, int layer) override;

  private:
    template <class Receiver>
    void Send(void (Receiver::*hook)(Animator&, int, const std::string&), Animator& animator,
              int layer) const;
};

}
