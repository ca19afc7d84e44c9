#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <typeinfo>
#include <vector>

namespace World {

class Composition;
class Engine;
enum class EngineId : int32_t;  // a row in EngineId.h

template <class Payload>
class IStep {
  public:
    // What is changed in the payload, later receivers and the raiser see.
    virtual void Step(Payload& token, int condition) = 0;

  protected:
    ~IStep() = default;
};

// A base of the engines that receive these payloads.
template <class... Payload>
class Steps : public IStep<Payload>... {};

// Engines never call one another. One raises a step on the sequencer of a flow, whose graph says who gets it
// and in which order.
class Sequencer {
  public:
    Sequencer();
    Sequencer(const Sequencer&) = delete;
    virtual ~Sequencer();

    // All receivers have run when it returns. It never throws: a step that the graph lacks is logged, and so
    // is a receiver's exception, after which the rest are left out.
    template <class Payload>
    void Next(const Engine* source, Payload&& payload, int condition = 0) {
        Next(IdOf(source), payload, condition);
    }
    template <class Payload>
    void Next(EngineId source, Payload&& payload, int condition = 0) {
        Dispatch(source, PayloadTypeOf<std::remove_reference_t<Payload>>, &payload, condition);
    }

  private:
    struct PayloadType {
        std::string Name() const;

        const std::type_info& step;  // a payload itself may be only declared
        void (*call)(void* step, void* payload, int condition);
    };
    template <class Payload>
    static constexpr PayloadType PayloadTypeOf = {
        typeid(IStep<Payload>),
        [](void* step, void* payload, int condition) {
            static_cast<IStep<Payload>*>(step)->Step(*static_cast<Payload*>(payload), condition);
        },
    };

  protected:
    using Receivers = std::initializer_list<EngineId>;

    // The branches of one source and payload. Engines that this kind of world lacks drop out.
    class Branches {
      public:
        Branches& On(int condition, Receivers receivers);
        Branches& On(std::initializer_list<int> conditions, Receivers receivers);
        // The only branch of a flow without conditions.
        void To(Receivers receivers) { On(0, receivers); }

        Sequencer& sequencer;
        EngineId source;
        const PayloadType& payload;
        void* (*stepOf)(Engine&);
    };

    virtual void Setup() = 0;
    template <class Payload, class E = Engine>
    Branches From(EngineId source) {
        return {*this, source, PayloadTypeOf<Payload>,
                [](E& engine) -> void* { return dynamic_cast<IStep<Payload>*>(&engine); }};
    }
    bool IsTutorial() const;

  private:
    friend class Composition;
    struct Branch;

    static EngineId IdOf(const Engine* engine);
    void Dispatch(EngineId source, const PayloadType& type, void* payload, int condition) const;
    [[noreturn]] void ThrowNoBranch(EngineId source, const PayloadType& type, int condition) const;

    Composition* _world = nullptr;  // none before the graph is set up
    bool _isAbsent = false;         // of a flow that this world lacks: steps go nowhere
    std::vector<Branch> _branches;
};

}
