#pragma once

#include <atomic>
#include <cstdint>

namespace ixengine::foundation {

// What an entity does in one of its states. A state holds no data and lives as long as the program.
template <class EntityType>
class IState {
  public:
    virtual void Enter(EntityType&) const {}
    virtual void Execute(EntityType&) const {}
    virtual void Exit(EntityType&) const {}
    virtual int32_t GetStateId() const = 0;

  protected:
    ~IState() = default;
};

// Any thread may ask for a change and for the state; the thread that updates makes the change. Of several
// asked for between two updates the last one counts.
template <class EntityType>
class StateMachine {
  public:
    StateMachine(EntityType& entity, const IState<EntityType>& current)
        : _entity(entity), _current(&current) {
        current.Enter(entity);
    }

    void ChangeState(const IState<EntityType>& next) { _next = &next; }

    // Either changes the state or executes the current one.
    void Update() {
        const IState<EntityType>* current = _current;
        const IState<EntityType>* next = _next.exchange(nullptr);
        if (next && next->GetStateId() != current->GetStateId()) {
            current->Exit(_entity);
            _current = next;
            next->Enter(_entity);
        } else {
            current->Execute(_entity);
        }
    }

    int32_t GetStateId() const { return _current.load()->GetStateId(); }
    bool IsMatchState(int32_t stateId) const { return GetStateId() == stateId; }

  private:
    EntityType& _entity;
    std::atomic<const IState<EntityType>*> _current;
    std::atomic<const IState<EntityType>*> _next = nullptr;
};

}
