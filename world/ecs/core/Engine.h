#pragma once

#include <any>
#include <stop_token>

#include "foundation/tasks/Task.h"
#include "world/ecs/core/Entities.h"
#include "world/ecs/core/Factory.h"
#include "world/ecs/core/Sequencer.h"
#include "world/mediators/Mediator.h"

namespace World {

using Foundation::Task;

class Composition;

// How a world is asked for its mediators, sequencers and factories. Each is made when it is first asked for.
class IWorldParts {
  public:
    // Of a mediator that this world lacks it is one that nobody else has, of such a sequencer one whose steps
    // go nowhere.
    template <class T>
    T& Get();
    // Null where this world has none.
    template <class T>
    T* Find() {
        return Has(typeid(T)) ? &Get<T>() : nullptr;
    }

  protected:
    ~IWorldParts() = default;

    virtual bool Has(const std::type_info& type) const = 0;
    virtual Mediator& GetMediator(const MediatorType& type) = 0;
    virtual Sequencer& GetSequencer(const std::type_info& type, Sequencer* (*make)()) = 0;
    virtual Factory& GetFactory(const std::type_info& type, Factory* (*make)(Composition&)) = 0;
};

// One piece of a world's logic. It is one .cpp file that ends in ENGINE(…): it follows nodes, receives steps
// and serves mediators, and nobody calls it. Its hooks run in the order of EngineId.
class Engine : public Alive {
  public:
    // Only references are taken here.
    explicit Engine(Composition& world);
    Engine(const Engine&) = delete;
    virtual ~Engine();

    EngineId Id() const { return _id; }

    // Assigns the requests that it answers and adds itself to the notifications that it hears.
    virtual void RegisterMediators() {}
    // Mediators are wired, graphs set up, persistent assets loaded.
    virtual void OnFrameworkInitialized() {}
    // An exception ends this frame's tick.
    virtual void Update() {}
    virtual void OnLowMemory() {}
    // Its tasks have ended and its mediators are unwired; the nodes are still there.
    virtual void Dispose() {}

  protected:
    template <class T>
    T& Get() {
        T& part = _parts.Get<T>();
        if constexpr (std::derived_from<T, Mediator>) part.TakeReceiver();
        return part;
    }

    // The unit of the character that is played here.
    static int64_t PlayerId();
    bool IsTutorial() const;

    // It takes its first step at the end of the next tick, and ends with the world without a word.
    Task StartTask(Routine<> routine);
    Task StartTask(Routine<> routine, std::any userData);
    Task StartTask(Routine<> routine, std::stop_token cancelToken, std::any userData);
    // This one runs among the tasks of the whole game, ticked or not.
    Task StartTask(Routine<> routine, std::stop_token cancelToken);

    // Unloads what nothing uses, unless that is under way.
    void CleanUpMemory();

    Entities& nodesDB;

  private:
    friend class EnginesRoot;

    Composition& _world;
    IWorldParts& _parts;
    EngineId _id{};
};

// ENGINE(MpGaugeEngine); below the class, in its namespace. It finds its row by name, so that a new row
// does not build every engine anew.
#define ENGINE(E)                                    \
    [[maybe_unused]] static const bool s_engine##E = \
        ::World::EngineType::Of<E>(::World::EngineIdOf(#E)).Register()

// Without a row the program ends at its start.
EngineId EngineIdOf(std::string_view name);

struct EngineType {
    template <class E>
    static EngineType Of(EngineId id) {
        return {id, [](Composition& world) -> Engine* { return new E(world); }};
    }
    bool Register() const;
    static const std::vector<EngineType>& All();

    EngineId id;
    Engine* (*make)(Composition&);
};

template <class T>
T& IWorldParts::Get() {
    if constexpr (std::derived_from<T, Mediator>) {
        return static_cast<T&>(GetMediator(MediatorTypeOf<T>));
    } else if constexpr (std::derived_from<T, Sequencer>) {
        return static_cast<T&>(GetSequencer(typeid(T), []() -> Sequencer* { return new T; }));
    } else {
        static_assert(std::derived_from<T, Factory>, "A world has mediators, sequencers and factories");
        return static_cast<T&>(
            GetFactory(typeid(T), [](Composition& world) -> Factory* { return new T(world); }));
    }
}

}
