#pragma once

#include <vector>

#include "platform/core/Fields.h"
#include "platform/scene/OptionalRef.h"
#include "platform/scene/SceneObject.h"

namespace Platform {

class StateBehaviour;

// Where a behaviour can lead: the object of another state. One that is not set leads nowhere.
using StateLink = OptionalRef<SceneObject>;

// Walks a graph of states. A state is an object below the machine's that has state behaviours; these name the
// links to others. state->Get<Connected>() finds a behaviour, state->InstanceId() is the state's number.
class StateMachine : public Component {
  public:
    // The first one when none is named.
    StateLink startState;
    FIELDS(startState);

    // These work from any created hook on.
    std::vector<SceneObject*> States() const;
    SceneObject* StartState() const;
    // The start state until the machine has started.
    SceneObject* Current() const;

    void OnEnabled() override;
    void OnStart() override;
    void OnDisabled() override;
    void OnDestroyed() override;

    // For the frame.
    void Update();
    bool FollowLink();
    void EndTurn() { _followed = 0; }

  private:
    friend class StateBehaviour;

    void Enter(SceneObject* state);
    void Leave();
    void Switch(SceneObject& from, const StateLink& link);

    Ref<SceneObject> _current;
    // Those of the current state that know that it has begun.
    std::vector<Ref<StateBehaviour>> _entered;
    int64_t _enteredFrame = -1;
    StateLink _asked;
    bool _started = false, _leaving = false;
    // Counts every entering and leaving: hooks may lead away from the state whose hooks are running.
    int64_t _visit = 0;
    int _followed = 0;
};

// What a state does. It is a component that is always switched off: only its machine calls it. Its routines
// outlive the state; they end with the object.
class StateBehaviour : public Component {
  public:
    // The state is the current one already.
    virtual void OnEnter() {}
    // Every frame from the next one on.
    void OnUpdate() override {}
    virtual void OnLeave() {}

    StateMachine& Machine() const;

    void OnEnabled() final { SetEnabled(false); }

  protected:
    enum FollowTime { InTurn, Now };
    // Later in this frame, or inside the call. Nothing happens when this state is not the current one, or
    // when the link leads nowhere. Of two links asked for in a frame the first holds, but Now comes before
    // both.
    void Follow(const StateLink& link, FollowTime time = InTurn);
};

}
